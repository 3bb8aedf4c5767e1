// Test transmissions of the WCDMA radio, and the power that they reach.
#include "ModemVELK/RF/WCDMA/urf.h"

VELK_RESULT VELK_3Grf_TxAccess_r(int handle, unsigned ms_timeout, const URfTestCmdTxAccess* req,
                                 URfTestResultOk* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_TXACCESS))
      .NeedFirst(req)
      .Need(cnf)
      .Put("param.txaccess", req)
      .Wait(Effective(ms_timeout))
      .Get("param", cnf);
}

VELK_RESULT VELK_3Grf_TxDpch_r(int handle, unsigned ms_timeout, const URfTestCmdTxDpch* req,
                               URfTestResultOk* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_TX_DPCH))
      .Need(cnf)
      .Put("param.txdpch", req)
      .Put("param.txdpch.no_loop_ctrl", std::uint8_t{1})
      .Wait(Effective(ms_timeout))
      .Get("param", cnf);
}

VELK_RESULT VELK_3Grf_TxDpchFixGain_r(int handle, unsigned ms_timeout,
                                      const URfTestCmdDpchTxFixPga* req) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_TX_DPCH_FIX_PGA_GAIN))
      .PutPeer("URfTestCmdDpchTxFixPga", req)
      .Wait(Effective(ms_timeout))
      .ExpectSet("param.ok", kUrfRefused);
}

VELK_RESULT VELK_3Grf_Set_Tx_PaApc_r(int handle, unsigned ms_timeout,
                                     const URfTestCmdTxPaApc* req) {
  return VELK_3Grf_SetInternal_r({handle, __func__}, ms_timeout, URF_TEST_CMD_TX_PAAPC,
                                 "param.m_rTxPaApc", req, kUrfBadStatus);
}

VELK_RESULT VELK_3Grf_SetPowerControlMode_r(int handle, unsigned ms_timeout, const uint8_t* mode) {
  return VELK_3Grf_SetInternal_r({handle, __func__}, ms_timeout, URF_TEST_CMD_SET_PWR_CTRL_MODE,
                                 "param.m_u1PwrCtrlMode", mode, kUrfRefused);
}

VELK_RESULT VELK_3Grf_SetTxPaDriftCompEnable_r(int handle, unsigned ms_timeout, uint32_t on) {
  return VELK_3Grf_SetInternal_r({handle, __func__}, ms_timeout,
                                 URF_TEST_CMD_SET_TX_PA_DRIFT_COMPENSATION, "param.is_PaDrift",
                                 static_cast<std::uint8_t>(on));
}

VELK_RESULT VELK_3Grf_TestStop_r(int handle, unsigned ms_timeout, URfTestResultOk* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_STOP))
      .Need(cnf)
      .Wait(Effective(ms_timeout))
      .Get("param", cnf);
}

VELK_RESULT VELK_3Grf_GetPwrDtStep_r(int handle, unsigned ms_timeout, uint16_t* step) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_GET_PWR_DT_STEP))
      .Need(step)
      .Wait(Effective(ms_timeout))
      .Get("param.pwr_dt_step.m_u1Result", step);
}

VELK_RESULT VELK_3Grf_GetPwrDtDac_r(int handle, unsigned ms_timeout, uint16_t* dac) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_GET_PWR_DT_DAC))
      .Need(dac)
      .Wait(Effective(ms_timeout))
      .Get("param.pwr_dt_dac.m_u2Result", dac);
}

VELK_RESULT VELK_3Grf_GetPwrDtDefaultThr_r(int handle, unsigned ms_timeout, const uint8_t* rf_band,
                                           uint8_t* threshold) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_GET_PWR_DT_DEFAULT_THR))
      .Need(threshold)
      .Put("param.m_rGetPwrThr.rf_band", rf_band)
      .Wait(Effective(ms_timeout))
      .Get("param.pwr_dt_default_thr.m_u1Result", threshold);
}

VELK_RESULT VELK_3Grf_GetPwrDtMeasureResult_r(int handle, unsigned ms_timeout,
                                              const uint16_t* tx_pcl_index, int16_t* result) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_GET_PWR_DET_MEASURE_RES))
      .Need(result)
      .Put("param.m_u2TxPclIndex", tx_pcl_index)
      .Wait(Effective(ms_timeout))
      .Get("param.m_s2PwrDetResult", result);
}
