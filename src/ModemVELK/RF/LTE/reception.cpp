// Measurements of what the LTE radio receives, and continuous reception.
#include "ModemVELK/RF/LTE/erf.h"
#include "ModemVELK/RF/sensitivity.h"

namespace {

using VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler;

// The arms of a request's and its result's union.
struct GainForm {
  // The names that go together for one kind of route: the arm to send in a request, the arm to
  // expect in its result, and the result's arm of the opposite form. FormOf fills them as one set,
  // so a request in the gbg form can't be paired with a result read in the sc form.
  const char* input;
  const char* output;
  // Needed because VELK_ERf_GetRxGainInfoV5_r names the arm to leave out, while the V3 calls name
  // the arm that is read.
  const char* other_output;
};

// The gbg form needs three things at once: a request, a route index at or above the first
// gain-by-gain route, and is_partialon equal to 0. If the first such route were 100, index 100
// with is_partialon 0 would give gbg_rxinput, while index 99, or index 100 with is_partialon 1,
// would give sc_rxinput. The threshold is a parameter because V3 and V5 have their own constants.
template <class Request>
GainForm FormOf(const Request* req, int first_gain_by_gain_route) {
  // The null test has to stay first, since the other two conditions read through the pointer.
  if (req != nullptr && req->routeidx >= first_gain_by_gain_route && req->is_partialon == 0) {
    return {"gbg_rxinput", "gbg_rxoutput", "sc_rxoutput"};
  }
  // A null request also ends here, which lets callers work out the form before their exchange has
  // looked at the request.
  return {"sc_rxinput", "sc_rxoutput", "gbg_rxoutput"};
}

// Adapts FormOf to the shape ArmBy is given, a function from a structure to an arm's name. Such a
// function has no room for a second argument, so the threshold is a template parameter.
template <int kFirstGainByGainRoute, class Request>
const char* InputOf(const Request& req) {
  return FormOf(&req, kFirstGainByGainRoute).input;
}

// A step for the chains of the two gain queries, placed after Wait and before the result is read.
// Only the value 1 passes; any other is traced together with the handler's name and ends as
// VELK_FAILED.
VELK_RESULT CheckGainStatus(const Exchange& exchange) {
  std::int32_t status;
  exchange.answer().Get("param.getRxGainInfoV3Result.get_status", &status);
  if (status == 1) return VELK_SUCCESS;
  exchange.trace().Error().Print("%s() get_status(%d)", exchange.handler(), status);
  return VELK_FAILED;
}

// Kept apart from ModeOf because the V2 request spells its arm "forcemode", without the d that the
// later requests have. Merging the two would name an arm wrongly for one of the generations.
const char* ModeOfV2(const ERfTestCmdContRxV2& cmd) {
  return cmd.is_forcedmode != 0 ? "forcemode" : "normalmode";
}

// Serves the V3 and V5 requests. Any nonzero is_forcedmode selects the forced arm, not just 1.
template <class Request>
const char* ModeOf(const Request& req) {
  return req.is_forcedmode != 0 ? "forcedmode" : "normalmode";
}

// Puts a request that has one choice inside another: contrx_param by the mode, and cont_rx_input
// by the route. With is_forcedmode 1, a route index at the threshold and is_partialon 0, the arms
// are forcedmode and gbg_rxinput. The choices are handed over as functions, so this code itself
// reads nothing from req; the decltype is not evaluated and is harmless for a null pointer.
template <int kFirstGainByGainRoute, class Request>
VELK_RESULT PutContRx(Exchange& exchange, std::string_view path, const Request* req) {
  using Forced = decltype(req->contrx_param.forcedmode);
  // The outer selector takes the whole request, while the inner one is instantiated for the type
  // of forcedmode, because routeidx and is_partialon are read from that inner structure.
  return exchange.Put(path, req,
                      {ArmBy("contrx_param", ModeOf<Request>),
                       ArmBy("cont_rx_input", InputOf<kFirstGainByGainRoute, Forced>)});
}

}  // namespace

// The command is put under its path, the answer awaited, and the return code checked before the
// result is read. That order has to stay: the answer's fields mean nothing until Wait has run, and
// the return code decides whether there is a measurement to read.
VELK_RESULT VELK_ERf_Rssi_r(int handle, const ERfTestCmdRSSI* cmd, uint32_t ms_timeout,
                            ERfTestResultRSSI* result) {
  return Exchange(
             handle, __func__,
             ErfCommand(ERF_TEST_CMD_START_RSSI, "VELK_ERFCMD_CNF::GetRxRssiConfirmMessageHandler"))
      .Need(cmd, result)
      .Put("param.rssiRxParam", cmd)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler)
      .GetPeer("ERfTestResultRSSI", result);
}

// Takes the same steps as VELK_ERf_Rssi_r, with its own operation, path and result structure.
// These three belong together and must be changed together.
VELK_RESULT VELK_ERf_Rssi_CaMode_r(int handle, const ERfTestCmdRSSI_CaMode* cmd,
                                   uint32_t ms_timeout, ERfTestResultRSSI_CaMode* result) {
  return Exchange(handle, __func__,
                  ErfCommand(ERF_TEST_CMD_START_RSSI_CA_MODE,
                             "VELK_ERFCMD_CNF::GetRxRssiCAModeConfirmMessageHandler"))
      .Need(cmd, result)
      .Put("param.rssiRxParamCaMode", cmd)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler)
      .GetPeer("ERfTestResultRSSI_CaMode", result);
}

// Only the result is listed in Need; cmd goes straight to Put. There is no return code step here,
// so the outcome comes from the exchange and from reading the result.
VELK_RESULT VELK_ERf_Rssi_V2_r(int handle, uint32_t ms_timeout, const ERfTestCmdRSSIV2* cmd,
                               ERfTestResultRSSIV2CnfPdu* result) {
  return Exchange(handle, __func__,
                  ErfCommand(ERF_TEST_CMD_START_RSSI_V2,
                             "VELK_ERFCMD_CNF::GetRSSIV2ConfirmMessageHandler"))
      .Need(result)
      .Put("param.rssiRxV2Param", cmd)
      .Wait(Effective(ms_timeout))
      .GetPeer("ERfTestResultRSSIV2CnfPdu", result);
}

// One GainForm serves both directions, so a request sent as gbg_rxinput is matched by a result
// read as gbg_rxoutput, and sc_rxinput by sc_rxoutput.
VELK_RESULT VELK_ERf_StartRssiV3_r(int handle, uint32_t ms_timeout,
                                   const ERfTestCmd_StartRssiV3_ReqParam_T* req,
                                   ERfTestCmd_StartRssiV3_CnfPdu_T* result) {
  // Runs before the chain has checked anything, which is fine only because FormOf accepts a null
  // request.
  const GainForm form = FormOf(req, ERF_FIRST_GBG_ROUTE_V3);
  return Exchange(handle, __func__,
                  ErfCommand(ERF_TEST_CMD_START_RSSI_V3,
                             "VELK_ERFCMD_CNF::GetStartRssiV3ConfirmMessageHandler"))
      .Need(result)
      .Put("param.startRssiV3", req, {Arm("rssi_start_input", form.input)})
      .Wait(Effective(ms_timeout))
      .GetPeer("ERfTestCmd_StartRssiV3_CnfPdu_T", result, {Arm("StartRssi_output", form.output)});
}

// Works like VELK_ERf_StartRssiV3_r, with CheckGainStatus added between the wait and the reading,
// so the status is judged before the gain values are taken.
VELK_RESULT VELK_ERf_GetRxGainInfoV3_r(int handle, uint32_t ms_timeout,
                                       const ERfTestCmd_GetRxGainInfoV3_ReqParam_T* req,
                                       ERfTestCmd_GetRxGainInfoV3_CnfPdu_T* result) {
  const GainForm form = FormOf(req, ERF_FIRST_GBG_ROUTE_V3);
  return Exchange(handle, __func__,
                  ErfCommand(ERF_TEST_CMD_GET_RX_GAIN_INFO_V3,
                             "VELK_ERFCMD_CNF::GetGetRxGainInfoV3ConfirmMessageHandler"))
      .Need(result)
      .Put("param.getRxGainInfoV3", req, {Arm("rxgaininfo_input", form.input)})
      .Wait(Effective(ms_timeout))
      .Then(CheckGainStatus)
      .GetPeer("ERfTestCmd_GetRxGainInfoV3_CnfPdu_T", result,
               {Arm("rxgaininfo_output", form.output)});
}

// Uses the V5 threshold, so the same route index may take a different form than in the V3 query.
// The result is described by the arm to leave out: for a request sent as sc_rxinput that is
// gbg_rxoutput, and the reverse for gbg_rxinput.
VELK_RESULT VELK_ERf_GetRxGainInfoV5_r(int handle, uint32_t ms_timeout,
                                       const ERfTestCmd_GetRxGainInfoV5_ReqParam* req,
                                       ERfTestCmd_GetRxGainInfoV5_CnfPdu* result) {
  const GainForm form = FormOf(req, ERF_FIRST_GBG_ROUTE_V5);
  return Exchange(handle, __func__,
                  ErfCommand(ERF_TEST_CMD_GET_RX_GAIN_INFO_V5,
                             "VELK_ERFCMD_CNF::GetRxGainInfoV5ConfirmMessageHandler"))
      .Need(result)
      .Put("param.getRxGainInfoV5", req, {Arm("rxgaininfo_input", form.input)})
      .Wait(Effective(ms_timeout))
      .Then(CheckGainStatus)
      .GetPeer("ERfTestCmd_GetRxGainInfoV5_CnfPdu", result, {LeftOut(form.other_output)});
}

// Starting reception brings back no structure, so the return code handler is the last step and
// gives the call's result.
VELK_RESULT VELK_ERf_ContRx_r(int handle, const ERfTestCmdContRx* cmd, uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_START_CONT_RX))
      .Put("param.contRxParam", cmd)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

// Differs from VELK_ERf_ContRx_r in its operation and path, and likewise reports just the return
// code.
VELK_RESULT VELK_ERf_ContRx_CaMode_r(int handle, const ERfTestCmdContRx_CaMode* cmd,
                                     uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_START_CONT_RX_CA_MODE))
      .Put("param.contRxParamCaMode", cmd)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

// This request has a single choice to make, the mode, so it needs one selector and not the nested
// pair of PutContRx.
VELK_RESULT VELK_ERf_ContRx_V2_r(int handle, uint32_t ms_timeout, const ERfTestCmdContRxV2* cmd) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_START_CONT_RX_V2))
      .Put("param.contRxParamV2", cmd, {ArmBy("contrx_param", ModeOfV2)})
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

// The request is put through a Then step because PutContRx needs both selectors; Then supplies the
// exchange and passes on the path and req. The template arguments are written out since a template
// handed over by name has no call from which to deduce them.
VELK_RESULT VELK_ERf_StartContRxV3_r(int handle, uint32_t ms_timeout,
                                     const ERfTestCmd_StartContRxV3_ReqParam_T* req) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_START_CONT_RX_V3))
      .Then(PutContRx<ERF_FIRST_GBG_ROUTE_V3, ERfTestCmd_StartContRxV3_ReqParam_T>,
            "param.startContRxV3", req)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

// Here the verdict comes from ReadRouteStatus, which is also given the place for cnf->get_status.
// The lambda delays forming that address until the step runs, after Need(cnf); as a plain argument
// of Then it would be formed even for a null cnf.
VELK_RESULT VELK_ERf_StartContRxV5_r(int handle, uint32_t ms_timeout,
                                     const ERfTestCmd_StartContRxV5_ReqParam* req,
                                     ERfTestCmd_StartContRxV5_Cnf* cnf) {
  return Exchange(handle, __func__,
                  ErfCommand(ERF_TEST_CMD_START_CONT_RX_V5,
                             "VELK_ERFCMD_CNF::StartContRxV5ConfirmMessageHandler"))
      .Need(cnf)
      .Then(PutContRx<ERF_FIRST_GBG_ROUTE_V5, ERfTestCmd_StartContRxV5_ReqParam>,
            "param.startContRxV5", req)
      .Wait(Effective(ms_timeout))
      .Then([=](const Exchange& exchange) { return ReadRouteStatus(exchange, &cnf->get_status); });
}

// The path is "param" itself and names no member below it, unlike the other calls that put a
// request by path here.
VELK_RESULT VELK_ERf_SetRxAntenna_r(int handle, uint32_t ms_timeout,
                                    const ERfTestAntSel* selection) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_RX_ANT_PATH_SEL))
      .Put("param", selection)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

// The configuration goes under tas_cfg, and the return code is the whole answer.
VELK_RESULT VELK_ERf_ForceTasSwitch_r(int handle, uint32_t ms_timeout,
                                      const ERfTestCmdTasCfg* cfg) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_FORCE_TAS))
      .Put("param.tas_cfg", cfg)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

// The timeout is the last parameter here, as in the older calls above, whereas the neighbouring
// antenna and TAS calls take it right after the handle.
VELK_RESULT VELK_ERf_SetLnaSrx_r(int handle, const ERfTestCmdSetRxCommonCfg* cfg,
                                 uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_SET_LNA_SRX))
      .Put("param.setRxCommonParam", cfg)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

// PutParam and GetParam take no path, so the request and the confirmation each stand for the
// parameter as a whole. Their structures must therefore match what the operation exchanges. Only
// cnf is listed in Need.
VELK_RESULT VELK_ERf_SetRxDefaultAntMask_r(int handle, uint32_t ms_timeout,
                                           ERFTestCmd_DefaultRxAntMask_ReqParam* req,
                                           ERFTestCmd_DefaultCnfParam* cnf) {
  return Exchange(handle, __func__, VELK_ERF_TRANSACTION(ERF_TEST_CMD_DEFAULT_RX_MASK))
      .Need(cnf)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .GetParam(cnf);
}

// The handle and __func__ are paired here because inside QuerySensitivity __func__ would name the
// helper and not the call that was made.
VELK_RESULT VELK_ERf_StartSensRx_V7_r(int handle, uint32_t ms_timeout,
                                      const ERfTestCmd_SensitivityQuery_ReqParam* req,
                                      ERfTestCmd_SensitivityQuery_CnfParam* cnf) {
  return QuerySensitivity({handle, __func__},
                          VELK_ERF_TRANSACTION(ERF_TEST_CMD_SENSITIVITY_QUERY_V2), ms_timeout, req,
                          cnf, "ERfTestCmdSensitivityCnfPdu");
}

// Shares the confirmation type and structure name with VELK_ERf_StartSensRx_V7_r; what changes is
// the operation and the request's type, and those two must be kept in step.
VELK_RESULT VELK_ERf_StartSensRxEx_V7_r(int handle, uint32_t ms_timeout,
                                        const ERfTestCmd_SensitivityQueryEx_ReqParam* req,
                                        ERfTestCmd_SensitivityQuery_CnfParam* cnf) {
  return QuerySensitivity({handle, __func__},
                          VELK_ERF_TRANSACTION(ERF_TEST_CMD_SENSITIVITY_QUERY_V3), ms_timeout, req,
                          cnf, "ERfTestCmdSensitivityCnfPdu");
}

// Passes on two outputs, cnf and pdu, and leaves the whole exchange to DumpSnrJudgement.
VELK_RESULT VELK_ERf_DumpSnrJudgement_V7_r(int handle, uint32_t ms_timeout,
                                           const ERfTestCmd_DumpSnrJudgement_ReqParam* req,
                                           ERfTestCmd_DumpSnrJudgement_CnfParam* cnf,
                                           ERfTestCmd_DumpSnrJudgement_CnfPdu* pdu) {
  return DumpSnrJudgement({handle, __func__}, VELK_ERF_TRANSACTION(ERF_TEST_CMD_DUMP_SNR_JUDGEMENT),
                          ms_timeout, req, cnf, pdu);
}
