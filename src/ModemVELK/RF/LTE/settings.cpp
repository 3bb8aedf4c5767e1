// Calibration data that the LTE radio works with.
#include <cstring>

#include "ModemVELK/RF/LTE/erf.h"
#include "messages/modem/rf_lte.h"

namespace {

constexpr int kRoomTemperature = 3;  // the row of the power detector's tables

void ERF_GetTpcSettingBc(const modem::ERfTestCmdGetSetTpcSetting_Bc& compact,
                         ERfTestCmdGetSetTpcSetting* setting) {
  const auto copy = [](const auto& from, auto& to) {
    static_assert(sizeof from == sizeof to);
    std::memcpy(&to, &from, sizeof to);
  };
  const auto widen = [](std::int16_t hysteresis) {
    return static_cast<std::int16_t>(hysteresis * 32);
  };
  setting->paControlLevel = compact.paControlLevel;
  setting->calRoomTempIdx = kRoomTemperature;
  setting->hysteresisStart0 = widen(compact.hysteresisStart0);
  setting->hysteresisEnd0 = widen(compact.hysteresisEnd0);
  setting->hysteresisStart1 = widen(compact.hysteresisStart1);
  setting->hysteresisEnd1 = widen(compact.hysteresisEnd1);
  copy(compact.paMode, setting->paMode);
  copy(compact.pRf, setting->pRf);
  copy(compact.paGain, setting->paGain);
  copy(compact.dc2dcLevel, setting->dc2dcLevel);
  copy(compact.vBiasDac, setting->vBiasDac);
  copy(compact.vm0, setting->vm0);
  copy(compact.vm1, setting->vm1);
  copy(compact.ulFrequency, setting->ulFrequency);
  copy(compact.paGainHigh, setting->paGainHigh);
  copy(compact.paGainMiddle, setting->paGainMiddle);
  copy(compact.paGainLow, setting->paGainLow);
  setting->couplerLossHigh = compact.couplerLossHigh;
  setting->couplerLossMiddle = compact.couplerLossMiddle;
  setting->couplerLossLow = compact.couplerLossLow;
  copy(compact.powerDetectorHigh, setting->powerDetectorHigh[kRoomTemperature]);
  copy(compact.powerDetectorMiddle, setting->powerDetectorMiddle[kRoomTemperature]);
  copy(compact.powerDetectorLow, setting->powerDetectorLow[kRoomTemperature]);
}

// Only its length tells which form the target has sent.
VELK_RESULT ERF_GetTpcSetting(Exchange& exchange, ERfTestCmdGetSetTpcSetting* setting) {
  modem::ERfTestCmdGetSetTpcSetting_Bc compact;
  const std::size_t size = exchange.answer().payload().size();
  if (size == sizeof *setting) return exchange.GetPeerBytes(setting);
  if (size != sizeof compact) return exchange.RefusePeer(sizeof *setting);
  const VELK_RESULT result = exchange.GetPeerBytes(&compact);
  if (result == VELK_SUCCESS) ERF_GetTpcSettingBc(compact, setting);
  return result;
}

}  // namespace

VELK_RESULT VELK_ERf_GetTpcSetting_r(int handle, uint8_t band_index, uint32_t ms_timeout,
                                     ERfTestCmdGetSetTpcSetting* result) {
  return Exchange(handle, __func__,
                  ErfCommand(ERF_TEST_CMD_GET_TX_TPC_SETTING,
                             "VELK_ERFCMD_CNF::GetTpcSettingConfirmMessageHandler"))
      .Need(result)
      .Require(band_index != 0)
      .Put("param.tpcSettingBandIndex", band_index)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler)
      .Then(ERF_GetTpcSetting, result);
}

VELK_RESULT VELK_ERf_SetTpcSetting_r(int handle, uint8_t band_index,
                                     ERfTestCmdGetSetTpcSetting* setting, uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_SET_TX_TPC_SETTING))
      .Require(band_index != 0)
      .PutPeer("ERfTestCmdGetSetTpcSetting", setting)
      .Put("param.tpcSettingBandIndex", band_index)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_SetPathLossSetting_r(int handle, uint8_t band_index,
                                          const ERfRSSIBandGainTable* table, uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_SET_RSSI_SETTING))
      .PutPeer("ERfRSSIBandGainTable", table)
      .Put("param.rxRSSITableBandIndex", band_index)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_GetAfcSetting_r(int handle, uint32_t ms_timeout, ERfFreqAdjustTable* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout, ERF_TEST_CMD_GET_AFC_SETTING,
                                     ErfResult::kBehindMessage, result);
}

VELK_RESULT VELK_ERf_SetAfcSetting_r(int handle, const ERfFreqAdjustTable* table,
                                     uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_SET_AFC_SETTING))
      .PutPeer("ERfFreqAdjustTable", table)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_GetTadcSetting_r(int handle, uint32_t ms_timeout, ERfTadcSetting* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout, ERF_TEST_CMD_GET_TADC_SETTING,
                                     ErfResult::kBehindMessage, result);
}

VELK_RESULT VELK_ERf_GetTemperatureInfo_r(int handle, uint32_t ms_timeout,
                                          VELK_Rf_TemperatureInfo_T* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout,
                                     ERF_TEST_CMD_GET_TEMPERATURE_INFO, ErfResult::kInMessage,
                                     result, "ERfTestResultRfTemperatureInfo");
}

VELK_RESULT VELK_ERf_GetCoTmsData_r(int handle, uint32_t ms_timeout, ERfCoTmsData* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout,
                                     ERF_TEST_CMD_GET_GPS_CO_CLOCK_DATA, ErfResult::kInMessage,
                                     result);
}

VELK_RESULT VELK_ERf_SetPathFlag_r(int handle, uint32_t ms_timeout) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout,
                                     ERF_TEST_CMD_SET_FILTER_PATH_FLAG);
}

VELK_RESULT VELK_ERf_SetHrmFlag_r(int handle, uint32_t ms_timeout) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout, ERF_TEST_CMD_SET_HRM_FLAG);
}

VELK_RESULT VELK_ERf_ResetCounter_r(int handle, uint32_t ms_timeout) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout, ERF_TEST_CMD_RESET_COUNTER);
}

VELK_RESULT VELK_ERf_StopTestMode_r(int handle, uint32_t ms_timeout) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout, ERF_TEST_CMD_STOP_TEST_MODE);
}
