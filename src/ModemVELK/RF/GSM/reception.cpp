// Measurements of what the GSM radio receives, and of its crystal.
#include "ModemVELK/RF/GSM/gsm.h"

VELK_RESULT VELK_Rf_PM_r(int handle, const RfPm_Req* req, VELK_RfPmCallback callback,
                         int16_t* token, void* user) {
  return Exchange(handle, __func__, GsmCommand(0))
      .Put("param.pm", req)
      .Post(CallBack(callback, user), token);
}

VELK_RESULT VELK_Rf_AFC_r(int handle, const RfAfc_Req* req, VELK_RfAfcCallback callback,
                          int16_t* token, void* user) {
  return Exchange(handle, __func__, GsmCommand(1))
      .Put("param.afc", req)
      .Post(CallBack(callback, user), token);
}

VELK_RESULT VELK_Rf_CONTINUE_RX_r(int handle, const RfCnRx_Req* req, VELK_RfOkCallback callback,
                                  int16_t* token, void* user) {
  return Exchange(handle, __func__, GsmCommand(3))
      .Put("param.contRx", req)
      .Post(CallBack(callback, user), token);
}

VELK_RESULT VELK_Rf_SetAfcDacValue_r(int handle, const RfSetAfcDacValue_Req* req,
                                     VELK_RfOkCallback callback, int16_t* token, void* user) {
  return Exchange(handle, __func__, GsmCommand(10))
      .Put("param.setAfcDacValue", req)
      .Post(CallBack(callback, user), token);
}

VELK_RESULT VELK_Rf_SetAfcSinWaveDetection_r(int handle, unsigned ms_timeout,
                                             AFC_SINWAVE_DETECTION_E mode) {
  return Exchange(handle, __func__, GsmCommand(17))
      .Put("param.setAfcSinWave.is_sinwave", static_cast<std::uint8_t>(mode))
      .Wait(Effective(ms_timeout))
      .ExpectSet("param.ok");
}

VELK_RESULT VELK_Rf_SetCrystalCapId_r(int handle, unsigned ms_timeout,
                                      const RfSetCrystalCfg_Req* req) {
  return Exchange(handle, __func__, GsmCommand(13))
      .Put("param.setCrystalCfg", req)
      .Wait(Effective(ms_timeout))
      .ExpectSet("param.ok");
}
