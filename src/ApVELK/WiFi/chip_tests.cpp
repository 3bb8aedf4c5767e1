// The exports of sp_velk/wifi_chip.h: each is one operation of the handle's adapter.
#include "ApVELK/WiFi/WPDNIC/qx2730.h"
#include "ApVELK/WiFi/handle_adapter.h"
#include "VelkHandle/handle_table.h"

// --- Both chips

VELK_RESULT SP_VELK_WiFi_setTestMode_r(int handle, unsigned ms_timeout) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setTestMode);
}

VELK_RESULT SP_VELK_WiFi_setStandBy_r(int handle, unsigned ms_timeout) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setStandBy);
}

VELK_RESULT SP_VELK_WiFi_setNormalMode_r(int handle, unsigned ms_timeout) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setNormalMode);
}

VELK_RESULT SP_VELK_WiFi_setPnpPower_r(int handle, unsigned ms_timeout, int32_t state) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setPnpPower, state);
}

VELK_RESULT SP_VELK_WiFi_setChannel_r(int handle, unsigned ms_timeout, int32_t channel) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setChannel, channel);
}

VELK_RESULT SP_VELK_WiFi_getChannel_r(int handle, unsigned ms_timeout, int32_t* khz) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::getChannel, khz);
}

VELK_RESULT SP_VELK_WiFi_switchAntenna_r(int handle, unsigned ms_timeout, uint32_t antenna) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::switchAntenna, antenna);
}

VELK_RESULT SP_VELK_WiFi_setPacketTxEx_r(int handle, unsigned ms_timeout,
                                         const WIFI_TX_PARAM_T* param) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setPacketTxEx, param);
}

VELK_RESULT SP_VELK_WiFi_setOutputPower_r(int handle, unsigned ms_timeout, WIFI_TX_PARAM_T* param) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setOutputPower, param);
}

VELK_RESULT SP_VELK_WiFi_setCarrierSuppression_r(int handle, unsigned ms_timeout,
                                                 const WIFI_TX_PARAM_T* param) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setCarrierSuppression, param);
}

VELK_RESULT SP_VELK_WiFi_setLocalFrequecy_r(int handle, unsigned ms_timeout, int32_t gain,
                                            int32_t select) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setLocalFrequecy, gain, select);
}

VELK_RESULT SP_VELK_WiFi_getPacketRxStatus_r(int handle, unsigned ms_timeout,
                                             WIFI_RXSTATUS_T* status) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::getPacketRxStatus, status);
}

VELK_RESULT SP_VELK_WiFi_readMCR32_r(int handle, unsigned ms_timeout, uint32_t address,
                                     uint32_t* value) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::readMCR32, address, value);
}

VELK_RESULT SP_VELK_WiFi_writeMCR32_r(int handle, unsigned ms_timeout, uint32_t address,
                                      uint32_t value) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::writeMCR32, address, value);
}

VELK_RESULT SP_VELK_WiFi_GetATParam_r(int handle, unsigned ms_timeout, uint32_t index,
                                      uint32_t* value) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::getATParam, index, value);
}

VELK_RESULT SP_VELK_WiFi_SetATParam_r(int handle, unsigned ms_timeout, uint32_t index,
                                      uint32_t value) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setATParam, index, value);
}

VELK_RESULT SP_VELK_WiFi_queryThermoInfo_r(int handle, unsigned ms_timeout, int32_t* enabled,
                                           uint32_t* value) {
  return WithAdapter(handle, __func__, ms_timeout, true,
                     [&](CAdapter& adapter) { return adapter.queryThermoInfo(enabled, value); });
}

VELK_RESULT SP_VELK_WiFi_QueryConfig_r(int handle, unsigned ms_timeout, CFG_SRC_TYPE_T* source) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::queryConfig, source);
}

VELK_RESULT SP_VELK_WiFi_ReadConfigData_r(int handle, unsigned ms_timeout, uint32_t index,
                                          uint32_t* value, CFG_SRC_TYPE_T source) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::readConfigData, index, value, source);
}

VELK_RESULT SP_VELK_WiFi_WriteConfigData_r(int handle, unsigned ms_timeout, uint32_t index,
                                           uint32_t value, CFG_SRC_TYPE_T source) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::writeConfigData, index, value, source);
}

VELK_RESULT SP_VELK_WiFi_eepromReadByteStr_r(int handle, unsigned ms_timeout, uint32_t offset,
                                             uint32_t count, char* text) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::eepromReadByteStr, offset, count, text,
                   CFG_SRC_CHOSEN);
}

VELK_RESULT SP_VELK_WiFi_eepromWriteByteStr_r(int handle, unsigned ms_timeout, uint32_t offset,
                                              uint32_t count, const char* text) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::eepromWriteByteStr, offset, count, text,
                   CFG_SRC_CHOSEN);
}

// --- Settings of the QX2730

VELK_RESULT SP_VELK_WiFi_setRate_r(int handle, unsigned ms_timeout, uint32_t rate) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setStep, qx2730::setRate(rate));
}

VELK_RESULT SP_VELK_WiFi_setModeSelect_r(int handle, unsigned ms_timeout, uint32_t mode) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setStep, qx2730::setModeSelect(mode));
}

VELK_RESULT SP_VELK_WiFi_setGuardinterval_r(int handle, unsigned ms_timeout, uint32_t interval) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setStep,
                   qx2730::setGuardinterval(interval));
}

VELK_RESULT SP_VELK_WiFi_setBandwidth_r(int handle, unsigned ms_timeout, uint32_t bandwidth) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setStep,
                   qx2730::setBandwidth(bandwidth));
}

VELK_RESULT SP_VELK_WiFi_setBandwidthEx_r(int handle, unsigned ms_timeout,
                                          uint32_t channel_bandwidth, uint32_t data_bandwidth,
                                          uint32_t primary) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setBandwidthEx, channel_bandwidth,
                   data_bandwidth, primary);
}

VELK_RESULT SP_VELK_WiFi_setTX1Channel_r(int handle, unsigned ms_timeout, int32_t channel) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setStep,
                   qx2730::setTX1Channel(channel));
}

VELK_RESULT SP_VELK_WiFi_setTXPath_r(int handle, unsigned ms_timeout, uint32_t path) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setStep, qx2730::setTXPath(path));
}

VELK_RESULT SP_VELK_WiFi_setRXPath_r(int handle, unsigned ms_timeout, uint32_t path) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setStep, qx2730::setRXPath(path));
}

VELK_RESULT SP_VELK_WiFi_setNss_r(int handle, unsigned ms_timeout, int32_t streams) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setStep, qx2730::setNss(streams));
}

VELK_RESULT SP_VELK_WiFi_setJMode_r(int handle, unsigned ms_timeout, uint32_t mode) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setStep, qx2730::setJMode(mode));
}

VELK_RESULT SP_VELK_WiFi_SetAntSwap_r(int handle, unsigned ms_timeout, uint32_t swap) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setStep, qx2730::setAntSwap(swap));
}

VELK_RESULT SP_VELK_WiFi_setTSSIEnableorDisable_r(int handle, unsigned ms_timeout, uint32_t on) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setStep,
                   qx2730::setTSSIEnableorDisable(on));
}

VELK_RESULT SP_VELK_WiFi_setCWMode_r(int handle, unsigned ms_timeout, int32_t rate, int32_t tone) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setCWMode, rate, tone);
}

VELK_RESULT SP_VELK_WiFi_setDutyCycle_r(int handle, unsigned ms_timeout,
                                        const WIFI_TX_PARAM_T* param, int32_t duty) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setDutyCycle, param, duty);
}

VELK_RESULT SP_VELK_WiFi_setRxTest_r(int handle, unsigned ms_timeout) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setStep, qx2730::setRxTest);
}

VELK_RESULT SP_VELK_WiFi_setTxRxIQCalibration_r(int handle, unsigned ms_timeout) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setStep, qx2730::setTxRxIQCalibration);
}

VELK_RESULT SP_VELK_WiFi_setDPDCalibration_r(int handle, unsigned ms_timeout) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setStep, qx2730::setDPDCalibration);
}

VELK_RESULT SP_VELK_WiFi_TSSICalibration_r(int handle, unsigned ms_timeout) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setStep, qx2730::tssiCalibration);
}

// A longer address would be cut, and burn another fuse.
VELK_RESULT SP_VELK_WiFi_writeEFuseAddr_r(int handle, unsigned ms_timeout, uint32_t address,
                                          uint32_t value) {
  return WithAdapter(handle, __func__, ms_timeout, address <= UINT16_MAX, [&](CAdapter& adapter) {
    return adapter.setStep(qx2730::writeEFuseAddr(static_cast<std::uint16_t>(address), value));
  });
}

VELK_RESULT SP_VELK_WiFi_SetDBDCIndex_r(int handle, unsigned ms_timeout, uint32_t band) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setStep, qx2730::setDBDCIndex(band));
}

VELK_RESULT SP_VELK_WiFi_SetDBDCIndex(int /*ignored*/, unsigned ms_timeout, uint32_t band) {
  return SP_VELK_WiFi_SetDBDCIndex_r(g_DefaultHandle, ms_timeout, band);
}

VELK_RESULT SP_VELK_WiFi_SetDBDCEnable_r(int handle, unsigned ms_timeout, uint32_t on) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setStep, qx2730::setDBDCEnable(on));
}

VELK_RESULT SP_VELK_WiFi_SetDBDCEnable(int /*ignored*/, unsigned ms_timeout, uint32_t on) {
  return SP_VELK_WiFi_SetDBDCEnable_r(g_DefaultHandle, ms_timeout, on);
}

// --- Readings of the QX2730

VELK_RESULT SP_VELK_WiFi_QueryAntSwap_r(int handle, unsigned ms_timeout, uint32_t* swap) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::queryAntSwap, swap);
}

VELK_RESULT SP_VELK_WiFi_readTxPower_r(int handle, unsigned ms_timeout, uint32_t* power) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::getStep, qx2730::readTxPower, power);
}

VELK_RESULT SP_VELK_WiFi_ReceivedOKCount_r(int handle, unsigned ms_timeout, uint32_t* packets) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::getStep, qx2730::receivedOKCount,
                   packets);
}

VELK_RESULT SP_VELK_WiFi_ReceivedErrorCount_r(int handle, unsigned ms_timeout, uint32_t* packets) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::getStep, qx2730::receivedErrorCount,
                   packets);
}

VELK_RESULT SP_VELK_WiFi_ReceivedRSSI_r(int handle, unsigned ms_timeout, int32_t* rssi) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::receivedRSSI, 0, rssi);
}

VELK_RESULT SP_VELK_WiFi_ReceivedRSSI1_r(int handle, unsigned ms_timeout, int32_t* rssi) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::receivedRSSI, 1, rssi);
}

VELK_RESULT SP_VELK_WiFi_getTemperatureSensorResult_r(int handle, unsigned ms_timeout,
                                                      uint32_t* value) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::getStep,
                   qx2730::getTemperatureSensorResult, value);
}

VELK_RESULT SP_VELK_WiFi_getVoltageSensorResult_r(int handle, unsigned ms_timeout,
                                                  uint32_t* value) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::getStep, qx2730::getVoltageSensorResult,
                   value);
}

VELK_RESULT SP_VELK_WiFi_getTSSICalibrationResult_r(int handle, unsigned ms_timeout,
                                                    uint32_t* value) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::getStep,
                   qx2730::getTSSICalibrationResult, value);
}

VELK_RESULT SP_VELK_WiFi_getResultInformation_r(int handle, unsigned ms_timeout, uint32_t selector,
                                                uint32_t* value) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::getCalResult,
                   qx2730::getResultInformation, selector, value);
}

VELK_RESULT SP_VELK_WiFi_getCalResult_r(int handle, unsigned ms_timeout, uint32_t item,
                                        uint32_t selector, uint32_t* value) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::getCalResult, item, selector, value);
}

VELK_RESULT SP_VELK_WiFi_readEFuseAddr_r(int handle, unsigned ms_timeout, uint32_t address,
                                         uint32_t* value) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::getCalResult, qx2730::readEFuseAddr,
                   address, value);
}

// --- The QX2080

VELK_RESULT SP_VELK_WiFi_setPacketRx_r(int handle, unsigned ms_timeout, int32_t filter,
                                       int32_t /*ignored*/) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setPacketRx, filter);
}

VELK_RESULT SP_VELK_WiFi_setOutputPin_r(int handle, unsigned ms_timeout, int32_t pin,
                                        int32_t level) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setOutputPin, pin, level);
}

VELK_RESULT SP_VELK_WiFi_setXtalTrimToCr_r(int handle, unsigned ms_timeout, uint32_t trim) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setXtalTrimToCr, trim);
}

VELK_RESULT SP_VELK_WiFi_setThermoEn_r(int handle, unsigned ms_timeout, int32_t on) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::setThermoEn, on);
}

VELK_RESULT SP_VELK_WiFi_readTxPowerFromEEPromEx_r(int handle, unsigned ms_timeout, int32_t khz,
                                                   int32_t rate, int32_t* first, int32_t* second,
                                                   int32_t* third) {
  return OnAdapter(handle, __func__, ms_timeout, &CAdapter::readTxPowerFromEEPromEx, khz, rate,
                   first, second, third);
}
