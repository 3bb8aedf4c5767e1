// The crystal oscillator that all radios of a target use.
#include "ModemVELK/RF/MMRF/mmrf.h"

VELK_RESULT VELK_MMRf_GetAfcSetting_r(int handle, uint32_t ms_timeout,
                                      MMRfTestResultGetAfcSetting* result) {
  return Exchange(handle, __func__, MmrfCommand(56, "GetAfcSettingMessageHandler"))
      .Wait(Effective(ms_timeout))
      .Update("param.getAfcSetting", result);
}

VELK_RESULT VELK_MMRf_SetAfcSetting_r(int handle, uint32_t ms_timeout,
                                      const MMRfTestResultGetAfcSetting* setting) {
  return Exchange(handle, __func__, MmrfCommand(57))
      .Put("param.setAfcSetting", setting)
      .Wait(Effective(ms_timeout));
}

VELK_RESULT VELK_MMRf_GetAfcSettingV2_r(int handle, uint32_t ms_timeout,
                                        MMRfTestResultGetAfcSettingV2* result) {
  return Exchange(handle, __func__, MmrfCommand(75, "GetAfcSettingV2MessageHandler"))
      .Wait(Effective(ms_timeout))
      .Update("param.getAfcSettingV2", result);
}

VELK_RESULT VELK_MMRf_SetAfcSettingV2_r(int handle, uint32_t ms_timeout,
                                        const MMRfTestResultGetAfcSettingV2* setting) {
  return Exchange(handle, __func__, MmrfCommand(76))
      .Put("param.setAfcSettingV2", setting)
      .Wait(Effective(ms_timeout));
}

VELK_RESULT VELK_MMRf_GetAfcSettingV3_r(int handle, uint32_t ms_timeout,
                                        MMRfTestResultGetAfcSettingV3* result) {
  return Exchange(handle, __func__, MmrfCommand(89, "GetAfcSettingV3MessageHandler"))
      .Wait(Effective(ms_timeout))
      .Update("param.getAfcSettingV3", result);
}

VELK_RESULT VELK_MMRf_SetAfcSettingV3_r(int handle, uint32_t ms_timeout,
                                        const MMRfTestResultGetAfcSettingV3* setting) {
  return Exchange(handle, __func__, MmrfCommand(90))
      .Put("param.setAfcSettingV3", setting)
      .Wait(Effective(ms_timeout));
}

VELK_RESULT VELK_MMRf_AfcAacCal_r(int handle, uint32_t ms_timeout,
                                  MMRfTestResultAfcAacCal* result) {
  return Exchange(handle, __func__, MmrfCommand(88, "AfcAacCalMessageHandler"))
      .Wait(Effective(ms_timeout))
      .Update("param.afcAacCal", result);
}

VELK_RESULT VELK_MMRf_XtalTmsCalibrated_r(int handle, uint32_t ms_timeout,
                                          MMRfTestResultXtalTmsCalibrated* result) {
  return Exchange(handle, __func__, MmrfCommand(77, "GetXtalTmsCalibratedMessageHandler"))
      .Wait(Effective(ms_timeout))
      .Update("param.xtalTmsCalibrated", result);
}

VELK_RESULT VELK_MMRf_GetCoTmsData_r(int handle, uint32_t ms_timeout,
                                     MMRfTestResultGetCoTmsData* result) {
  return Exchange(handle, __func__, MmrfCommand(85, "GetCoTmsDataMessageHandler"))
      .Wait(Effective(ms_timeout))
      .Update("param.getCoTmsData", result);
}

VELK_RESULT VELK_MMRf_SetCoTmsData_r(int handle, uint32_t ms_timeout,
                                     const MMRfTestCmdSetCoTmsData* data) {
  return Exchange(handle, __func__, MmrfCommand(86))
      .Put("param.setCoTmsData", data)
      .Wait(Effective(ms_timeout));
}

VELK_RESULT VELK_MMRf_GetCoTmsDataV3_r(int handle, uint32_t ms_timeout,
                                       MMRfTestResultGetCoTmsDataV3* result) {
  return Exchange(handle, __func__, MmrfCommand(93, "GetCoTmsDataV3MessageHandler"))
      .Wait(Effective(ms_timeout))
      .Update("param.getCoTmsDataV3", result);
}

VELK_RESULT VELK_MMRf_SetCoTmsDataV3_r(int handle, uint32_t ms_timeout,
                                       const MMRfTestCmdSetCoTmsDataV3* data) {
  return Exchange(handle, __func__, MmrfCommand(94))
      .Put("param.setCoTmsDataV3", data)
      .Wait(Effective(ms_timeout));
}

VELK_RESULT VELK_MMRf_HeaterControl_r(int handle, uint32_t ms_timeout,
                                      const MMRfTestCmdHeaterControl* control) {
  return Exchange(handle, __func__, MmrfCommand(92))
      .Put("param.heaterControl", control)
      .Wait(Effective(ms_timeout));
}
