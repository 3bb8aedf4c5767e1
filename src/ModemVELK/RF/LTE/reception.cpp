// Measurements of what the LTE radio receives.
#include "ModemVELK/RF/LTE/erf.h"

VELK_RESULT VELK_ERf_StartMixRx_r(int handle, const ERfTestCmdMixRx* cmd, uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_START_MIX_RX))
      .Put("param.mixRxParam", cmd)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::GeneralResultConfirmMessageHandler, nullptr);
}

VELK_RESULT VELK_ERf_StartMixRx_CaMode_r(int handle, const ERfTestCmdMixRx_CaMode* cmd,
                                         uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_START_MIX_RX_CA_Mode))
      .Put("param.mixRxParamCaMode", cmd)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::GeneralResultConfirmMessageHandler, nullptr);
}

VELK_RESULT VELK_ERf_GetMixRxReport_r(int handle, uint32_t ms_timeout,
                                      ERfTestCmdGetMixRxRpt* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout, ERF_TEST_CMD_GET_MIX_RX_RPT,
                                     ErfResult::kInMessage, result);
}

VELK_RESULT VELK_ERf_GetMixRxReport_CaMode_r(int handle, uint32_t ms_timeout,
                                             ERfTestCmdGetMixRxRpt_CaMode* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout,
                                     ERF_TEST_CMD_GET_MIX_RX_CA_MODE_RPT, ErfResult::kInMessage,
                                     result);
}

VELK_RESULT VELK_ERf_GetMixRxReport_CaMode_V2_r(int handle, uint32_t ms_timeout,
                                                ERfTestCmdGetMixRxRpt_CaMode_V2* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout, ERF_TEST_CMD_GET_MIX_RX_RPT_V2,
                                     ErfResult::kInMessage, result);
}

VELK_RESULT VELK_ERf_GetMixRxReport_CaMode_V3_r(int handle, uint32_t ms_timeout,
                                                ERfTestCmdGetMixRxRpt_CaMode_V2* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout,
                                     ERF_TEST_CMD_GET_MIX_RX_CA_RPT_V3, ErfResult::kInMessage,
                                     result);
}

VELK_RESULT VELK_ERf_GetMixRxReport_CaMode_V5_r(int handle, uint32_t ms_timeout,
                                                ERfTestResultGetMixRxRpt_CaMode_V5* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout,
                                     ERF_TEST_CMD_GET_MIX_RX_CA_RPT_V5, ErfResult::kInMessage,
                                     result);
}

VELK_RESULT VELK_ERf_SetRxAntenna_r(int handle, uint32_t ms_timeout,
                                    const ERfTestAntSel* selection) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_RX_ANT_PATH_SEL))
      .Put("param", selection)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_Rssi_r(int handle, const ERfTestCmdRSSI* cmd, uint32_t ms_timeout,
                            ERfTestResultRSSI* result) {
  return Exchange(
             handle, __func__,
             ErfCommand(ERF_TEST_CMD_START_RSSI, "VELK_ERFCMD_CNF::GetRxRssiConfirmMessageHandler"))
      .Need(cmd, result)
      .Put("param.rssiRxParam", cmd)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler)
      .GetPeer("ERfTestResultRSSI", result);
}

VELK_RESULT VELK_ERf_Rssi_CaMode_r(int handle, const ERfTestCmdRSSI_CaMode* cmd,
                                   uint32_t ms_timeout, ERfTestResultRSSI_CaMode* result) {
  return Exchange(handle, __func__,
                  ErfCommand(ERF_TEST_CMD_START_RSSI_CA_MODE,
                             "VELK_ERFCMD_CNF::GetRxRssiCAModeConfirmMessageHandler"))
      .Need(cmd, result)
      .Put("param.rssiRxParamCaMode", cmd)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler)
      .GetPeer("ERfTestResultRSSI_CaMode", result);
}
