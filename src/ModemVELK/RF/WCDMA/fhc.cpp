// The first generations of the WCDMA radio's frequency-hopping calibration.
#include "ModemVELK/RF/WCDMA/urf.h"
#include "velk/log.h"

namespace {

constexpr char kList[] = "UL1D_RF_FHC_REQ_T";
constexpr char kResult[] = "UL1D_RF_FHC_CNF_T";

bool IsDone(const Exchange& exchange) {
  std::uint32_t ok;
  exchange.answer().Get("param.ok", &ok);
  return ok != 0;
}

VELK_RESULT ExpectFinished(const Exchange& exchange) {
  if (IsDone(exchange)) return VELK_SUCCESS;
  exchange.trace().Warning().Print("%s(token=%d): %s", exchange.function(),
                                   exchange.answer().confirm().token,
                                   VELK_GetErrorString(VELK_URF_NOT_FINISHED));
  return VELK_URF_NOT_FINISHED;
}

VELK_RESULT GetResultIfDone(Exchange& exchange, UL1D_RF_FHC_CNF_T* cnf) {
  *cnf = {};
  return IsDone(exchange) ? exchange.GetPeer(kResult, cnf) : exchange;
}

// The size of the data tells the form. The short one is the beginning of the long one.
VELK_RESULT GetResultEx(Exchange& exchange, UL1D_RF_FHC_EX2_CNF_T* cnf) {
  return exchange.GetData([&](AnswerData& data) {
    constexpr char kLongForm[] = "UL1D_RF_FHC_EX2_CNF_T";
    const std::size_t long_size = data.SizeOf(kLongForm);
    if (data.size() == long_size) return data.Get(kLongForm, cnf);
    const std::size_t short_size = data.SizeOf("UL1D_RF_FHC_EX_CNF_T");
    if (data.size() == short_size) {
      return data.Get(kLongForm, cnf,
                      {LeftOut("Gbb_Offset"), LeftOut("rxd_lna_mode"), LeftOut("rxd_rssi")});
    }
    exchange.trace().Error().Print(
        "FHC() extract FHC result fail: peer_data(%p), peer_data_len(%zu), struct_size(%zu or %zu)",
        static_cast<const void*>(data.bytes().data()), data.size(), short_size, long_size);
    data.Fail(VELK_FAILED);
  });
}

VELK_RESULT Start(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                  const char* struct_name, const Source& req) {
  return Exchange(call, UrfCommand(code))
      .Need(req.data())
      .PutPeer(struct_name, req)
      .Wait(Effective(ms_timeout))
      .ExpectSet("param.ok", kUrfFailed);
}

}  // namespace

VELK_RESULT VELK_3Grf_FHC_Start_r(int handle, unsigned ms_timeout, const UL1D_RF_FHC_REQ_T* req,
                                  UL1D_RF_FHC_CNF_T* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_START_FHC, "FHC"))
      .Need(req, cnf)
      .PutPeer(kList, req)
      .Wait(Effective(ms_timeout))
      .Then(GetResultIfDone, cnf);
}

VELK_RESULT VELK_3Grf_FHC_NoWaitResult_r(int handle, unsigned ms_timeout,
                                         const UL1D_RF_FHC_REQ_T* req) {
  return Start({handle, __func__}, ms_timeout, URF_TEST_CMD_START_FHC_NO_WAIT, kList, req);
}

VELK_RESULT VELK_3Grf_QueryFHCResult_r(int handle, unsigned ms_timeout, UL1D_RF_FHC_CNF_T* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_GET_FHC_RESULT, "FHC"))
      .Need(cnf)
      .Wait(Effective(ms_timeout))
      .Then(ExpectFinished)
      .GetPeer(kResult, cnf);
}

VELK_RESULT VELK_3Grf_FHC_StartEx_r(int handle, unsigned ms_timeout,
                                    const UL1D_RF_FHC_EX_REQ_T* req) {
  return Start({handle, __func__}, ms_timeout, URF_TEST_CMD_START_FHC_EX, "UL1D_RF_FHC_EX_REQ_T",
               req);
}

VELK_RESULT VELK_3Grf_FHC_ELNA_r(int handle, unsigned ms_timeout,
                                 const UL1D_RF_FHC_ELNA_REQ_T* req) {
  return Start({handle, __func__}, ms_timeout, URF_TEST_CMD_FHC_ELNA, "UL1D_RF_FHC_ELNA_REQ_T",
               req);
}

VELK_RESULT VELK_3Grf_QueryFHCExResult_r(int handle, unsigned ms_timeout,
                                         UL1D_RF_FHC_EX2_CNF_T* cnf) {
  if (cnf != nullptr) *cnf = {};
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_GET_FHC_EX_RESULT))
      .NeedFirst(cnf)
      .Wait(Effective(ms_timeout))
      .Then(ExpectFinished)
      .Then(GetResultEx, cnf);
}
