// Test transmissions of the LTE radio.
#include "ModemVELK/RF/LTE/erf.h"

namespace {

VELK_RESULT StartPusch(const CVELKFunLogSentry& call, const ERfTestCmdPuschTx* cmd,
                       std::uint32_t ms_timeout, std::uint32_t* l1_status) {
  return Exchange(call, ErfCommand(ERF_TEST_CMD_START_PUSCH_TX))
      .Put("param.puschTxParam", cmd)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::GetPuschTxMessageHandler, l1_status);
}

}  // namespace

VELK_RESULT VELK_ERf_TxPusch_r(int handle, const ERfTestCmdPuschTx* cmd, uint32_t ms_timeout) {
  return StartPusch({handle, __func__}, cmd, ms_timeout, nullptr);
}

VELK_RESULT VELK_ERf_StartTraditionalTxNSFT_r(int handle, const ERfTestCmdPuschTx* cmd,
                                              uint32_t ms_timeout, uint32_t* l1_status) {
  return StartPusch({handle, __func__}, cmd, ms_timeout, l1_status);
}

VELK_RESULT VELK_ERf_TxPucch_r(int handle, const ERfTestCmdPucchTx* cmd, uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_START_PUCCH_TX))
      .Put("param.pucchTxParam", cmd)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_TxPrach_r(int handle, const ERfTestCmdPrachTx* cmd, uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_START_PRACH_TX))
      .Put("param.prachTxParam", cmd)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_TxSrs_r(int handle, const ERfTestCmdSrsTx* cmd, uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_START_SRS_TX))
      .Put("param.srsTxParam", cmd)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_AfcSingleToneTx_r(int handle, const ERfTestCmdAfcSingleToneTx* cmd,
                                       uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_START_AFC_SINGLE_TONE_TX))
      .Put("param.afcSingleToneTxParam", cmd)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_ApcSingleToneTx_r(int handle, const ERfTestCmdTpcSingleToneTx* cmd,
                                       uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_START_TPC_SINGLE_TONE_TX))
      .Put("param.tpcSingleToneTxParam", cmd)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_UpdateRunTimePaGains_r(int handle, const ERfTestCmdSetTpcPaGain* gains,
                                            uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_SET_TPC_PA_GAIN))
      .Put("param.tpcPaGainSetting", gains)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_GetPowerDectorValue_r(int handle, uint32_t ms_timeout, int16_t* value) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout,
                                     ERF_TEST_CMD_GET_POWER_DETECTOR_VALUE, ErfResult::kInMessage,
                                     value, "ERfTestResultPowerDetector");
}
