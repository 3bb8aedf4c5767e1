// The crystal oscillator that all radios of a target use.
#include "ModemVELK/RF/MMRF/mmrf.h"

VELK_RESULT VELK_MMRf_GetAfcSetting_r(int handle, uint32_t ms_timeout,
                                      MMRfTestResultGetAfcSetting* result) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_GET_AFC_SETTING, "GetAfcSettingMessageHandler"))
      .Wait(Effective(ms_timeout))
      .Update("param.getAfcSetting", result);
}

VELK_RESULT VELK_MMRf_SetAfcSetting_r(int handle, uint32_t ms_timeout,
                                      const MMRfTestResultGetAfcSetting* setting) {
  return Exchange(handle, __func__, MmrfCommand(MMRF_TEST_CMD_SET_AFC_SETTING))
      .Put("param.setAfcSetting", setting)
      .Wait(Effective(ms_timeout));
}

VELK_RESULT VELK_MMRf_GetAfcSettingV2_r(int handle, uint32_t ms_timeout,
                                        MMRfTestResultGetAfcSettingV2* result) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_GET_AFC_SETTING_V2, "GetAfcSettingV2MessageHandler"))
      .Wait(Effective(ms_timeout))
      .Update("param.getAfcSettingV2", result);
}

VELK_RESULT VELK_MMRf_SetAfcSettingV2_r(int handle, uint32_t ms_timeout,
                                        const MMRfTestResultGetAfcSettingV2* setting) {
  return Exchange(handle, __func__, MmrfCommand(MMRF_TEST_CMD_SET_AFC_SETTING_V2))
      .Put("param.setAfcSettingV2", setting)
      .Wait(Effective(ms_timeout));
}

VELK_RESULT VELK_MMRf_GetAfcSettingV3_r(int handle, uint32_t ms_timeout,
                                        MMRfTestResultGetAfcSettingV3* result) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_GET_AFC_SETTING_V3, "GetAfcSettingV3MessageHandler"))
      .Wait(Effective(ms_timeout))
      .Update("param.getAfcSettingV3", result);
}

VELK_RESULT VELK_MMRf_SetAfcSettingV3_r(int handle, uint32_t ms_timeout,
                                        const MMRfTestResultGetAfcSettingV3* setting) {
  return Exchange(handle, __func__, MmrfCommand(MMRF_TEST_CMD_SET_AFC_SETTING_V3))
      .Put("param.setAfcSettingV3", setting)
      .Wait(Effective(ms_timeout));
}

VELK_RESULT VELK_MMRf_AfcAacCal_r(int handle, uint32_t ms_timeout,
                                  MMRfTestResultAfcAacCal* result) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_AFC_AAC_CAL, "AfcAacCalMessageHandler"))
      .Wait(Effective(ms_timeout))
      .Update("param.afcAacCal", result);
}

VELK_RESULT VELK_MMRf_XtalTmsCalibrated_r(int handle, uint32_t ms_timeout,
                                          MMRfTestResultXtalTmsCalibrated* result) {
  return Exchange(
             handle, __func__,
             MmrfCommand(MMRF_TEST_CMD_XTAL_TMS_CALIBRATED, "GetXtalTmsCalibratedMessageHandler"))
      .Wait(Effective(ms_timeout))
      .Update("param.xtalTmsCalibrated", result);
}

VELK_RESULT VELK_MMRf_GetCoTmsData_r(int handle, uint32_t ms_timeout,
                                     MMRfTestResultGetCoTmsData* result) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_GET_COTMS_DATA, "GetCoTmsDataMessageHandler"))
      .Wait(Effective(ms_timeout))
      .Update("param.getCoTmsData", result);
}

VELK_RESULT VELK_MMRf_SetCoTmsData_r(int handle, uint32_t ms_timeout,
                                     const MMRfTestCmdSetCoTmsData* data) {
  return Exchange(handle, __func__, MmrfCommand(MMRF_TEST_CMD_SET_COTMS_DATA))
      .Put("param.setCoTmsData", data)
      .Wait(Effective(ms_timeout));
}

VELK_RESULT VELK_MMRf_GetCoTmsDataV3_r(int handle, uint32_t ms_timeout,
                                       MMRfTestResultGetCoTmsDataV3* result) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_GET_COTMS_DATA_V3, "GetCoTmsDataV3MessageHandler"))
      .Wait(Effective(ms_timeout))
      .Update("param.getCoTmsDataV3", result);
}

VELK_RESULT VELK_MMRf_SetCoTmsDataV3_r(int handle, uint32_t ms_timeout,
                                       const MMRfTestCmdSetCoTmsDataV3* data) {
  return Exchange(handle, __func__, MmrfCommand(MMRF_TEST_CMD_SET_COTMS_DATA_V3))
      .Put("param.setCoTmsDataV3", data)
      .Wait(Effective(ms_timeout));
}

VELK_RESULT VELK_MMRf_HeaterControl_r(int handle, uint32_t ms_timeout,
                                      const MMRfTestCmdHeaterControl* control) {
  return Exchange(handle, __func__, MmrfCommand(MMRF_TEST_CMD_HEATER_CONTROL))
      .Put("param.heaterControl", control)
      .Wait(Effective(ms_timeout));
}
