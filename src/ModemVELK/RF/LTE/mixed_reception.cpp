// Receptions of a cell, in which the LTE radio measures levels and counts blocks.
#include <algorithm>

#include "ModemVELK/RF/LTE/erf.h"
#include "messages/modem/rf_lte.h"

namespace {

constexpr char kNormalMode[] = "mix_rx_dl_ul_ca_normal_mode";
constexpr char kForceMode[] = "mix_rx_force_mode";
constexpr char kTxForceMode[] = "mix_rx_tx_force_mode";

const char* ModeOf(const ERfTestCmdMixRx_CaMode_V2& cmd) {
  return cmd.opMode == 0 ? kNormalMode : kForceMode;
}
const char* ModeOf(const ERfTestCmdMixRx_CaMode_V3& cmd) {
  return cmd.opMode == 0 ? kNormalMode : cmd.opMode == 2 ? kTxForceMode : kForceMode;
}
const char* ModeOfV5(const ERFTestCmd_StartMixRxCaV5_ReqParam& req) {
  return req.opMode == 0 ? kNormalMode : kTxForceMode;
}

// Callers needn't fill the uplink of a carrier that has none.
template <class Command>
VELK_RESULT PutCarriers(Exchange& exchange, std::string_view path, const Command* cmd) {
  Command sent = *cmd;
  if (sent.opMode == 0) {
    for (ERfMixRxCarrier& carrier :
         sent.reqParam.mix_rx_dl_ul_ca_normal_mode.mix_rx_dl_ul_ca_normal_mode_param) {
      if (carrier.hasUl != 0) continue;
      carrier.ulFrequency = carrier.txPowerValue = 0;
      carrier.vrbStart = carrier.vrbLength = carrier.mcsMode = 0;
    }
  }
  return exchange.Put(path, sent, {Arm("reqParam", ModeOf(sent))});
}

VELK_RESULT JudgeRxUpdate(Exchange& exchange) {
  constexpr const char* kTexts[] = {"DUT return fail", "DUT return success",
                                    "DUT supported update rx cfg", "Unknown error"};
  modem::ERfTestCmd_DefaultCnfParam told;
  if (exchange.GetParam(&told) != VELK_SUCCESS || told.result == 1) return exchange;
  exchange.trace().Error().Print("%s(): Get cnf result(%d). %s.", exchange.function(),
                                 static_cast<int>(told.result), kTexts[std::min(told.result, 3u)]);
  return VELK_FAILED;
}

}  // namespace

VELK_RESULT VELK_ERf_StartMixRx_r(int handle, const ERfTestCmdMixRx* cmd, uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_START_MIX_RX))
      .Put("param.mixRxParam", cmd)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::GeneralResultConfirmMessageHandler, nullptr);
}

VELK_RESULT VELK_ERf_GetMixRxReport_r(int handle, uint32_t ms_timeout,
                                      ERfTestCmdGetMixRxRpt* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout, ERF_TEST_CMD_GET_MIX_RX_RPT,
                                     ErfResult::kInMessage, result);
}

VELK_RESULT VELK_ERf_StartMixRx_CaMode_r(int handle, const ERfTestCmdMixRx_CaMode* cmd,
                                         uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_START_MIX_RX_CA_Mode))
      .Put("param.mixRxParamCaMode", cmd)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::GeneralResultConfirmMessageHandler, nullptr);
}

VELK_RESULT VELK_ERf_GetMixRxReport_CaMode_r(int handle, uint32_t ms_timeout,
                                             ERfTestCmdGetMixRxRpt_CaMode* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout,
                                     ERF_TEST_CMD_GET_MIX_RX_CA_MODE_RPT, ErfResult::kInMessage,
                                     result);
}

VELK_RESULT VELK_ERf_ResetCounter_r(int handle, uint32_t ms_timeout) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout, ERF_TEST_CMD_RESET_COUNTER);
}

VELK_RESULT VELK_ERf_StartMixRx_CaMode_V2_r(int handle, uint32_t ms_timeout,
                                            const ERfTestCmdMixRx_CaMode_V2* cmd) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_START_MIX_RX_V2))
      .Need(cmd)
      .Then(PutCarriers<ERfTestCmdMixRx_CaMode_V2>, "param.startMixRxParamV2", cmd)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::GeneralResultConfirmMessageHandler, nullptr);
}

VELK_RESULT VELK_ERf_GetMixRxReport_CaMode_V2_r(int handle, uint32_t ms_timeout,
                                                ERfTestCmdGetMixRxRpt_CaMode_V2* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout, ERF_TEST_CMD_GET_MIX_RX_RPT_V2,
                                     ErfResult::kInMessage, result);
}

VELK_RESULT VELK_ERf_StartMixRx_CaMode_V3_r(int handle, uint32_t ms_timeout,
                                            ERfTestCmdMixRx_CaMode_V3* cmd) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_START_MIX_RX_CA_V3))
      .Need(cmd)
      .Then(PutCarriers<ERfTestCmdMixRx_CaMode_V3>, "param.startMixRxParamV3", cmd)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::GeneralResultConfirmMessageHandler, nullptr);
}

VELK_RESULT VELK_ERf_GetMixRxReport_CaMode_V3_r(int handle, uint32_t ms_timeout,
                                                ERfTestCmdGetMixRxRpt_CaMode_V2* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout,
                                     ERF_TEST_CMD_GET_MIX_RX_CA_RPT_V3, ErfResult::kInMessage,
                                     result);
}

VELK_RESULT VELK_ERf_StartMixRx_CaMode_V5_r(int handle, uint32_t ms_timeout,
                                            const ERFTestCmd_StartMixRxCaV5_ReqParam* req) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_START_MIX_RX_CA_V5))
      .Put("param.startMixRxParamV5", req, {ArmBy("reqParam", ModeOfV5)})
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::GeneralResultConfirmMessageHandler, nullptr);
}

VELK_RESULT VELK_ERf_GetMixRxReport_CaMode_V5_r(int handle, uint32_t ms_timeout,
                                                ERfTestResultGetMixRxRpt_CaMode_V5* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout,
                                     ERF_TEST_CMD_GET_MIX_RX_CA_RPT_V5, ErfResult::kInMessage,
                                     result);
}

VELK_RESULT VELK_ERf_StartMixRxNormalCA_V7_r(int handle, uint32_t ms_timeout,
                                             const ERfTestCmd_StartMixRxNormalCaV7_ReqParam* req) {
  modem::ERfTestCmdGeneralResult told;
  return Exchange(handle, __func__, VELK_ERF_TRANSACTION(ERF_TEST_CMD_START_MIX_RX_NORMAL_CA_V7))
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .GetParam(&told)
      .Then([&] { return told.result != 0 && told.l1cStatus == 0 ? VELK_SUCCESS : VELK_FAILED; });
}

VELK_RESULT VELK_ERf_TrxCfgUpdateRxCfg_r(int handle, uint32_t ms_timeout,
                                         const ERfTestCmd_SetRxCfg_ReqParam* req) {
  return Exchange(handle, __func__, VELK_ERF_TRANSACTION(ERF_TEST_CMD_RX_CFG_UPDT))
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .Then(JudgeRxUpdate);
}
