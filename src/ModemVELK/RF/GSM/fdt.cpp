// The calibration lists that the GSM radio runs by itself.
#include <string>

#include "ModemVELK/Platform/Connection/control_buffer.h"
#include "ModemVELK/RF/GSM/gsm.h"
#include "ModemVELK/RF/GSM/unexported.h"
#include "VelkHandle/handle_table.h"
#include "VelkHandle/trace_table.h"
#include "messages/modem/link.h"
#include "velk/gsm/fdt.h"

namespace {

constexpr Message FdtCommand(std::uint32_t code) {
  Message message = GsmCommand(code);
  message.handler = "FDT";
  return message;
}

// --- The trace has the path losses of the long lists.

constexpr char kTitle[] =
    "------------------------------PathLoss information table------------------------------";
constexpr char kEnd[] =
    "--------------------------------------------------------------------------------";

void TracePathLosses(const HandleTrace&, const RfFdtPathLossResult50P&) {}
void TracePathLosses(const HandleTrace&, const RfFdtPathLossResult100P&) {}

void TracePathLosses(const HandleTrace& trace, const RfFdtPathLossResult512P& told) {
  TraceTable(trace, {kTitle, "Index, Power, Valid_sample", kEnd}, told.power, std::size(told.power),
             [&](const HandleTrace::Line& line, std::int32_t power, int i) {
               line.Print(" %d, %d, %d", i, power, told.valid_sample[i]);
             });
}

void TracePathLosses(const HandleTrace& trace, const RfFdtPathLossResultV5& told) {
  TraceTable(trace, {kTitle, "Index, Power(M), Power(D), Valid_sample(M), Valid_sample(D)", kEnd},
             told.power[0], std::size(told.power[0]),
             [&](const HandleTrace::Line& line, std::int32_t power, int i) {
               line.Print("%5d,%9d,%9d,%16d,%16d", i, power, told.power[1][i],
                          told.valid_sample[0][i], told.valid_sample[1][i]);
             });
}

// --- The three ways of a list

template <class Result>
VELK_RESULT ReadResult(Exchange& exchange, const char* struct_name, VELK_RESULT unfinished,
                       Result* cnf) {
  *cnf = {};
  const bool is_told = exchange.answer().Get("param.dts_get_result_status", &cnf->status);
  if (!is_told || cnf->status != 0) return GsmVerdict(exchange, false, unfinished);
  return exchange.GetPeer(struct_name, cnf).Then([&] {
    TracePathLosses(exchange.trace(), cnf->PLResult);
  });
}

// The caller's result is written only when there is one.
template <class Result>
VELK_RESULT Run(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                const char* list_struct, const Source& req, const char* result_struct,
                Result* cnf) {
  Result told;
  return Exchange(call, FdtCommand(code))
      .NeedFirst(req.data(), cnf)
      .PutPeer(list_struct, {}, req, {LeftOut("Antenna")})
      .Wait(Effective(ms_timeout))
      .Then(ReadResult<Result>, result_struct, VELK_FAILED, &told)
      .Then([&] { *cnf = told; });
}

VELK_RESULT Start(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                  const char* struct_name, const Source& req) {
  return Exchange(call, FdtCommand(code))
      .NeedFirst(req.data())
      .PutPeer(struct_name, req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectGsmOk);
}

template <class Result>
VELK_RESULT Fetch(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                  const char* struct_name, Result* cnf,
                  VELK_RESULT unfinished = VELK_RF_NOT_FINISHED) {
  return Exchange(call, FdtCommand(code))
      .Need(cnf)
      .Wait(Effective(ms_timeout))
      .Then(ReadResult<Result>, struct_name, unfinished, cnf);
}

}  // namespace

// --- Downlink

VELK_RESULT VELK_Rf_StartFdtDL_r(int handle, unsigned ms_timeout, const Rf_DTS_REQ_T* req,
                                 Rf_DTS_CNF_T* cnf) {
  return Run({handle, __func__}, ms_timeout, RF_TEST_CMD_START_FDT_DL_WAIT_RESULT_50P,
             "RFTestCmdDTS_50P", req, "RfTestResultDTS_50P", cnf);
}

VELK_RESULT VELK_Rf_StartFdtDL_Big_r(int handle, unsigned ms_timeout, const Rf_DTS_REQ_BIG_T* req,
                                     Rf_DTS_CNF_BIG_T* cnf) {
  return Run({handle, __func__}, ms_timeout, RF_TEST_CMD_START_FDT_DL_WAIT_RESULT_100P,
             "RFTestCmdDTS_100P", req, "RfTestResultDTS_100P", cnf);
}

VELK_RESULT VELK_Rf_StartFdtDL_Lpm_512p_r(int handle, unsigned ms_timeout,
                                          const Rf_DTS_REQ_512P_T* req, Rf_DTS_CNF_512P_T* cnf) {
  return Run({handle, __func__}, ms_timeout, RF_TEST_CMD_START_FDT_DL_WAIT_RESULT_LPM_512P,
             "RFTestCmdDTS_Lpm_512P", req, "RfTestResultDTS_Lpm_512P", cnf);
}

VELK_RESULT VELK_Rf_StartFdtDL_Lpm_512p(unsigned ms_timeout, const Rf_DTS_REQ_512P_T* req,
                                        Rf_DTS_CNF_512P_T* cnf) {
  return VELK_Rf_StartFdtDL_Lpm_512p_r(g_DefaultHandle, ms_timeout, req, cnf);
}

VELK_RESULT VELK_Rf_StartFdtDLWaitResult_Lpm_512p_V5_r(int handle, unsigned ms_timeout,
                                                       const Rf_DTS_REQ_512P_V5_T* req,
                                                       Rf_DTS_CNF_512P_V5_T* cnf) {
  return Run({handle, __func__}, ms_timeout, RF_TEST_CMD_START_FDT_DL_WAIT_RESULT_LPM_512P_V5,
             "RFTestCmdDTS_Lpm_512P_V5", req, "RFTestResultDTS_Lpm_512P_V5", cnf);
}

VELK_RESULT VELK_Rf_StartFdtDLNotWaitResult_r(int handle, unsigned ms_timeout,
                                              const Rf_DTS_REQ_T* req) {
  return Start({handle, __func__}, ms_timeout, RF_TEST_CMD_START_FDT_DL_NOT_WAIT_RESULT_50P,
               "RFTestCmdDTS_50P", req);
}

VELK_RESULT VELK_Rf_GetFdtDL_r(int handle, unsigned ms_timeout, Rf_DTS_CNF_T* cnf) {
  return Fetch({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_FDT_RESULT_50P,
               "RfTestResultDTS_50P", cnf);
}

VELK_RESULT VELK_Rf_StartFdtDLNotWaitResult_Ex_r(int handle, unsigned ms_timeout,
                                                 const Rf_DTS_REQ_EX_T* req) {
  return Start({handle, __func__}, ms_timeout, RF_TEST_CMD_START_FDT_DL_NOT_WAIT_RESULT_LPM_50P,
               "RFTestCmdDTS_Lpm_50P", req);
}

VELK_RESULT VELK_Rf_GetFdtDL_Ex_r(int handle, unsigned ms_timeout, Rf_DTS_CNF_EX_T* cnf) {
  return Fetch({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_FDT_RESULT_LPM_50P,
               "RfTestResultDTS_Lpm_50P", cnf);
}

VELK_RESULT VELK_Rf_StartFdtDLNotWaitResult_Big_r(int handle, unsigned ms_timeout,
                                                  const Rf_DTS_REQ_BIG_T* req) {
  return Start({handle, __func__}, ms_timeout, RF_TEST_CMD_START_FDT_DL_NOT_WAIT_RESULT_100P,
               "RFTestCmdDTS_100P", req);
}

VELK_RESULT VELK_Rf_GetFdtDL_Big_r(int handle, unsigned ms_timeout, Rf_DTS_CNF_BIG_T* cnf) {
  return Fetch({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_FDT_RESULT_100P,
               "RfTestResultDTS_100P", cnf);
}

VELK_RESULT VELK_Rf_StartFdtDLNotWaitResult_Big_Ex_r(int handle, unsigned ms_timeout,
                                                     const Rf_DTS_REQ_BIG_EX_T* req) {
  return Start({handle, __func__}, ms_timeout, RF_TEST_CMD_START_FDT_DL_NOT_WAIT_RESULT_LPM_100P,
               "RFTestCmdDTS_Lpm_100P", req);
}

VELK_RESULT VELK_Rf_GetFdtDL_Big_Ex_r(int handle, unsigned ms_timeout, Rf_DTS_CNF_BIG_EX_T* cnf) {
  return Fetch({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_FDT_RESULT_LPM_100P,
               "RfTestResultDTS_Lpm_100P", cnf);
}

VELK_RESULT VELK_Rf_StartFdtDLNotWaitResult_Lpm_512p_r(int handle, unsigned ms_timeout,
                                                       const Rf_DTS_REQ_512P_T* req) {
  return Start({handle, __func__}, ms_timeout, RF_TEST_CMD_START_FDT_DL_NOT_WAIT_RESULT_LPM_512P,
               "RFTestCmdDTS_Lpm_512P", req);
}

VELK_RESULT VELK_Rf_GetFdtDL_Lpm_512p_r(int handle, unsigned ms_timeout, Rf_DTS_CNF_512P_T* cnf) {
  return Fetch({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_FDT_RESULT_EX_BIG_V2,
               "RfTestResultDTS_Lpm_512P", cnf);
}

VELK_RESULT VELK_Rf_StartFdtDLNotWaitResult_Lpm_512p_V3_r(int handle, unsigned ms_timeout,
                                                          const Rf_DTS_REQ_512P_T* req) {
  return Start({handle, __func__}, ms_timeout, RF_TEST_CMD_START_FDT_DL_NOT_WAIT_RESULT_LPM_512P_V3,
               "RFTestCmdDTS_Lpm_512P_V3", req);
}

VELK_RESULT VELK_Rf_GetFdtDL_Lpm_512p_V3_r(int handle, unsigned ms_timeout,
                                           Rf_DTS_CNF_512P_T* cnf) {
  return Fetch({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_FDT_RESULT_LPM_512P_V3,
               "RfTestResultDTS_Lpm_512P", cnf);
}

VELK_RESULT VELK_Rf_StartFdtDLNotWaitResult_Lpm_512p_V5_r(int handle, unsigned ms_timeout,
                                                          const Rf_DTS_REQ_512P_V5_T* req) {
  return Start({handle, __func__}, ms_timeout, RF_TEST_CMD_START_FDT_DL_NOT_WAIT_RESULT_LPM_512P_V5,
               "RFTestCmdDTS_Lpm_512P_V5", req);
}

VELK_RESULT VELK_Rf_GetFdtDL_Lpm_512p_V5_r(int handle, unsigned ms_timeout,
                                           Rf_DTS_CNF_512P_V5_T* cnf) {
  return Fetch({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_FDT_RESULT_LPM_512P_V5,
               "RFTestResultDTS_Lpm_512P_V5", cnf, VELK_FAILED);
}

// --- Uplink

VELK_RESULT VELK_Rf_StartFdtUL_r(int handle, unsigned ms_timeout, const Rf_UTS_REQ_T* req) {
  return Start({handle, __func__}, ms_timeout, RF_TEST_CMD_START_FDT_UL_50P, "RfTestCmdUTS_50P",
               req);
}

VELK_RESULT VELK_Rf_StartFdtUL_Big_r(int handle, unsigned ms_timeout, const Rf_UTS_REQ_BIG_T* req) {
  Exchange exchange(handle, __func__, FdtCommand(RF_TEST_CMD_START_FDT_UL_100P));
  const auto put = [&](RequestData& data) {
    data.Append("RfTestCmdUTS_100P", req);
    const std::uint32_t room = exchange.call().handle()->Get<ControlBuffer>().size();
    if (sizeof(modem::peer_buff_struct) + data.size() <= room) return;
    exchange.trace().Error().Print("%s(): %u bytes don't fit into the target's buffer of %u",
                                   exchange.function(), data.size(), room);
    data.Fail(VELK_FAILED);
  };
  return exchange.NeedFirst(req).PutData(put).Wait(Effective(ms_timeout)).Then(ExpectGsmOk);
}

VELK_RESULT VELK_Rf_StartFdtUL_512p_r(int handle, unsigned ms_timeout,
                                      const Rf_UTS_REQ_512P_T* req) {
  return Start({handle, __func__}, ms_timeout, RF_TEST_CMD_START_FDT_UL_512P, "RfTestCmdUTS_512P",
               req);
}
