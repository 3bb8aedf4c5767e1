// The final test of the WCDMA radio without signalling.
#include "ModemVELK/RF/WCDMA/urf.h"

namespace {

constexpr char kSettings[] = "UL1D_RF_NSFT_REQ_T";
constexpr char kHspaSettings[] = "URfTestCmdHspaNsft";

VELK_RESULT StartLink(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                      const char* struct_name, const Source& req, URfNsftLinkStatusReport* cnf) {
  return Exchange(call, UrfCommand(code))
      .Need(req.data(), cnf)
      .PutPeer(struct_name, req)
      .Wait(Effective(ms_timeout))
      .Get("param.m_rNSFTLinkStatusReport", cnf)
      .ExpectSet("param.m_rNSFTLinkStatusReport.ok", "velk_3grf_cnf.m_bOk == false fail! ");
}

// Targets with one receiver end before the levels of the second.
void GetListResult(AnswerData& data, URfNsftListModeCnf* cnf) {
  constexpr char kStruct[] = "URfNsftListModeCnf";
  if (data.size() == data.SizeOf(kStruct)) return data.Get(kStruct, cnf);
  data.Get(kStruct, cnf, {LeftOut("rssi_rxd")});
}

void TraceListResult(const Exchange& exchange, const URfNsftListModeCnf* cnf) {
  const auto line = exchange.trace().Info();
  line.Print("rfListModecnf->status =%x. ", cnf->status);
  line.Print("rfListModecnf->current_idx =%x. ", cnf->current_idx);
  line.Print(" rfListModecnf->total_bits[0][0] =%x. ", cnf->total_bits[0][0]);
  line.Print(" rfListModecnf->error_bits[0][0] =%x. ", cnf->error_bits[0][0]);
  line.Print(" rfListModecnf->rssi[0][0] =%x. ", cnf->rssi[0][0]);
  line.Print(" rfListModecnf->rssi_rxd[0][0] =%x. ", cnf->rssi_rxd[0][0]);
}

}  // namespace

VELK_RESULT VELK_3Grf_NSFT_Start_r(int handle, unsigned ms_timeout, const UL1D_RF_NSFT_REQ_T* req) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_START_NSFT))
      .Need(req)
      .PutPeer(kSettings, req)
      .Wait(Effective(ms_timeout))
      .ExpectSet("param.ok", kUrfRefused);
}

VELK_RESULT VELK_3Grf_NSFT_StartEx_r(int handle, unsigned ms_timeout, const UL1D_RF_NSFT_REQ_T* req,
                                     URfNsftLinkStatusReport* cnf) {
  return StartLink({handle, __func__}, ms_timeout, URF_TEST_CMD_START_NSFT_EX, kSettings, req, cnf);
}

VELK_RESULT VELK_3Grf_HsdpaNsftStart_r(int handle, unsigned ms_timeout,
                                       const URfTestCmdHspaNsft* req,
                                       URfNsftLinkStatusReport* cnf) {
  return StartLink({handle, __func__}, ms_timeout, URF_TEST_CMD_START_HSDPA_NSFT, kHspaSettings,
                   req, cnf);
}

VELK_RESULT VELK_3Grf_HsupaNsftStart_r(int handle, unsigned ms_timeout,
                                       const URfTestCmdHspaNsft* req,
                                       URfNsftLinkStatusReport* cnf) {
  return StartLink({handle, __func__}, ms_timeout, URF_TEST_CMD_START_HSUPA_NSFT, kHspaSettings,
                   req, cnf);
}

VELK_RESULT VELK_3Grf_NSFT_SetILPCStep_r(int handle, unsigned ms_timeout, uint32_t step) {
  return VELK_3Grf_SetInternal_r({handle, __func__}, ms_timeout, URF_TEST_CMD_NSFT_SET_ILPC_STEP,
                                 "param.m_u1ILPCStep", static_cast<std::uint8_t>(step));
}

VELK_RESULT VELK_3Grf_NSFT_GetBitCountForSingleEndedBER_r(int handle, unsigned ms_timeout,
                                                          URfNsftBerResult* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_GET_BIT_COUNT_FOR_SINGLE_ENDED_BER))
      .Need(cnf)
      .Wait(Effective(ms_timeout))
      .Get("param.m_rNSFTBERResult", cnf);
}

VELK_RESULT VELK_3Grf_NSFT_Reset_BER_Result_r(int handle, unsigned ms_timeout,
                                              URfNsftResetBerResult* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_NSFT_RESET_BER_RESULT))
      .Need(cnf)
      .Wait(Effective(ms_timeout))
      .Get("param.resetBERResult", cnf)
      .ExpectSet("param.resetBERResult.ok", kUrfBadStatus);
}

VELK_RESULT VELK_3Grf_QueryNsftRssi_r(int handle, unsigned ms_timeout, URfNsftRssiResult* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_NSFT_GET_RSSI))
      .Need(cnf)
      .Wait(Effective(ms_timeout))
      .Get("param.rssi_nsft", cnf)
      .ExpectSet("param.rssi_nsft.ok", kUrfBadStatus);
}

VELK_RESULT VELK_3Grf_NSFT_List_Mode_Start_r(int handle, unsigned ms_timeout,
                                             const URfNsftListModeReq* req,
                                             URfNsftListModeCnf* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_START_NSFT_LIST_MODE))
      .Need(req, cnf)
      .PutPeer("URfNsftListModeReq", req)
      .Wait(Effective(ms_timeout))
      .GetData([&](AnswerData& data) { GetListResult(data, cnf); })
      .Then(TraceListResult, cnf);
}
