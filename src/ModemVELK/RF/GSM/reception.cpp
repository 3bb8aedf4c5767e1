// Measurements of what the GSM radio receives, and of its crystal.
#include "ModemVELK/RF/GSM/gsm.h"

namespace {

// Older targets tell no verdict: all went well when they tell the measurement.
void ReadOk(const Answer& answer, std::string_view path, bool measured, std::uint8_t* ok) {
  if (!answer.Get(path, ok)) *ok = measured;
}

RfPm_Cnf ReadPm(const Answer& answer) {
  RfPm_Cnf cnf{};
  bool measured = answer.Get("param.pm.power", &cnf.power);
  measured &= answer.Get("param.pm.deviation", &cnf.deviation);
  measured &= answer.Get("param.pm.usedGain", &cnf.usedGain);
  ReadOk(answer, "param.pm.ok", measured, &cnf.ok);
  cnf.iqOffsetValid = answer.Get("param.pm.iOffset", &cnf.iOffset);
  cnf.iqOffsetValid &= answer.Get("param.pm.qOffset", &cnf.qOffset);
  cnf.iqOffsetValid &= answer.Get("param.pm.validSamples", &cnf.validSamples);
  return cnf;
}

RfAfc_Cnf ReadAfc(const Answer& answer) {
  RfAfc_Cnf cnf{};
  bool measured = answer.Get("param.afc.fcb_ok_number", &cnf.fcb_ok_number);
  measured &= answer.Get("param.afc.freqOffset", &cnf.freqOffset);
  measured &= answer.Get("param.afc.deviation", &cnf.deviation);
  ReadOk(answer, "param.afc.ok", measured, &cnf.ok);
  return cnf;
}

}  // namespace

VELK_RESULT VELK_Rf_PM_r(int handle, const RfPm_Req* req, VELK_RfPmCallback callback,
                         int16_t* token, void* user) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_PM))
      .NeedFirst(req)
      .Put("param.pm", req)
      .Post(CallBack<ReadPm>(callback, user), token);
}

VELK_RESULT VELK_Rf_AFC_r(int handle, const RfAfc_Req* req, VELK_RfAfcCallback callback,
                          int16_t* token, void* user) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_AFC))
      .NeedFirst(req)
      .Put("param.afc", req)
      .Post(CallBack<ReadAfc>(callback, user), token);
}

VELK_RESULT VELK_Rf_CONTINUE_RX_r(int handle, const RfCnRx_Req* req, VELK_RfOkCallback callback,
                                  int16_t* token, void* user) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_CONTINUOUS_RX))
      .NeedFirst(req)
      .Put("param.contRx", req)
      .Post(CallBack(callback, user), token);
}

VELK_RESULT VELK_Rf_SetAfcDacValue_r(int handle, const RfSetAfcDacValue_Req* req,
                                     VELK_RfOkCallback callback, int16_t* token, void* user) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_SET_AFCDACVALUE))
      .NeedFirst(req)
      .Put("param.setAfcDacValue", req)
      .Post(CallBack(callback, user), token);
}

VELK_RESULT VELK_Rf_SetAfcSinWaveDetection_r(int handle, unsigned ms_timeout,
                                             AFC_SINWAVE_DETECTION_E mode) {
  return VELK_RF_InternalGeneralFunction_r(
      {handle, __func__}, ms_timeout, RF_TEST_CMD_SET_AFC_SINWAVE_DETECTION,
      "param.setAfcSinWave.is_sinwave", static_cast<std::uint8_t>(mode));
}

VELK_RESULT VELK_Rf_SetCrystalCapId_r(int handle, unsigned ms_timeout,
                                      const RfSetCrystalCfg_Req* req) {
  const CVELKFunLogSentry call(handle, __func__);
  if (req == nullptr) return VELK_INVALID_ARGUMENTS;
  return VELK_RF_InternalGeneralFunction_r(call, ms_timeout, RF_TEST_CMD_SET_CRYSTAL_CFG,
                                           "param.setCrystalCfg", req);
}
