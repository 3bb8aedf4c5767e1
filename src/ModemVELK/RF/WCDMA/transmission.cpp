// Test transmissions of the WCDMA radio, and the power that they reach.
#include <string>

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
      .ExpectSet("param.ok", kUrfFailed);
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
      .Get("param", cnf, {MayBeMissing("ok")});  // a target without a verdict has stopped, too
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

// --- The later generations

VELK_RESULT VELK_3Grf_LowPowerCalV3_r(int handle, unsigned ms_timeout,
                                      const URfTestCmdLowPowerCalV3* req) {
  return VELK_3Grf_SetInternal_r({handle, __func__}, ms_timeout, URF_TEST_CMD_LOW_POWER_CAL_V3,
                                 "param.low_power_cal_v3", req, kUrfFailed);
}

VELK_RESULT VELK_3Grf_SetTxPowerOffsetV5_r(int handle, unsigned ms_timeout,
                                           const URfTestCmdSetTxPowerOffsetV5* req) {
  return VELK_3Grf_SetInternal_r({handle, __func__}, ms_timeout,
                                 URF_TEST_CMD_SET_TX_POWER_OFFSET_V5, "param.setTxPowerOffsetv5",
                                 req, kUrfFailed);
}

VELK_RESULT VELK_3Grf_GetTxPowerOffsetV5_r(int handle, unsigned ms_timeout, const uint8_t* band,
                                           URfTestResultGetTxPowerOffsetV5* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_GET_TX_POWER_OFFSET_V5))
      .Need(cnf)
      .Put("param.getTxPowerOffsetv5.band", band)
      .Wait(Effective(ms_timeout))
      .Get("param.getTxPowerOffsetv5", cnf);
}

VELK_RESULT VELK_3Grf_TxPowerAdjustmentV7_r(int handle, unsigned ms_timeout,
                                            const int8_t* adjust_power, int16_t* current_power) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_TX_POWER_ADJUST_V7))
      .Need(current_power)
      .Put("param.adjustPower", adjust_power)
      .Wait(Effective(ms_timeout))
      .ExpectSet("param.txPowerAdjustv7.ok", kUrfFailed)
      .Get("param.txPowerAdjustv7.current_power", current_power);
}

VELK_RESULT VELK_3Grf_TxDpchV7_r(int handle, unsigned ms_timeout, const URfTestCmdTxDPChV7* req,
                                 URfTestResultParam* cnf) {
  Message message = UrfCommand(URF_TEST_CMD_TX_DPCH_V7);
  message.pads_param = true;
  return Exchange(handle, __func__, message)
      .Need(req, cnf)
      .PutParam(req)
      .Wait(Exactly(ms_timeout))
      .Then([&](const Exchange& exchange) {
        cnf->ok = 0;  // that of the call before, if the answer has none
        exchange.answer().param().copy(reinterpret_cast<char*>(cnf), sizeof *cnf);
      });
}

// --- Power control by the hardware

VELK_RESULT VELK_3Grf_ConfigHWTPC_r(int handle, unsigned ms_timeout,
                                    const UL1D_RF_HWTPC_CONFIG_REQ_T* req) {
  // The target has an array for each part of a frame.
  const auto put = [&](RequestData& data) {
    constexpr char kStruct[] = "UL1D_RF_HWTPC_CONFIG_REQ_T";
    data.Append(kStruct, req, {LeftOut("frame")});
    for (std::size_t i = 0; i < std::size(req->frame); ++i) {
      const URfHwtpcFrame& frame = req->frame[i];
      const std::string index = "[" + std::to_string(i) + "]";
      data.Put({kStruct, "frame_info" + index}, frame.frame_info);
      data.Put({kStruct, "frame_info_r5r6_common" + index}, frame.frame_info_r5r6_common);
      data.Put({kStruct, "frame_info_r5r6" + index}, frame.frame_info_r5r6);
    }
  };
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_CONFIG_HWTPC))
      .Need(req)
      .PutData(put)
      .Wait(Effective(ms_timeout))
      .ExpectSet("param.ok", kUrfBadStatus);
}
