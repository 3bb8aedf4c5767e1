// Tests of a phone's Wi-Fi chip, a QX2080 or a QX2730. Call SP_VELK_WiFi_GetChipVersion first:
// until then all others give VELK_FAILED. Call it again after each connect: the chip of the last
// phone stays chosen.
//
// Most are several requests, each of which may take `ms_timeout`. The first that fails ends the
// call, and what was done until then stays. Calls on one handle take turns. On a chip that lacks
// it, a setting does nothing and succeeds, and a reading gives VELK_NOT_IMPLEMENTED.
#ifndef SP_VELK_WIFI_CHIP_H
#define SP_VELK_WIFI_CHIP_H

#include "velk/plain_forms.h"
#include "velk/types.h"

typedef struct WIFI_TX_PARAM_T {
  uint32_t packet_length;  // in bytes; not 0 where packets are sent
  uint32_t preamble;
  // A QX2730 gets it as it is. For a QX2080 it depends on the command:
  //   setPacketTxEx          0 to 11 for 1, 2, 5.5, 11, 6, 9, 12, 18, 24, 36, 48, 54 Mbit/s
  //   setOutputPower         one of these in 500 kbit/s, plus 200 for a short preamble; the call
  //                          takes the 200 off again
  //   setCarrierSuppression  0 or another number, for its two modes
  uint32_t rate;
  uint32_t packet_count;
  uint32_t unused4;
  uint32_t is_gain_given;  // else packets are sent with the chip's usual gain
  uint32_t gain;
  uint32_t at_9;  // of the QX2080's packet generator: its test parameter 9
  uint32_t unused8;
  uint32_t unused9;
  uint32_t at_5;  // the same for 5; bit 0 also counts for its other signals
} WIFI_TX_PARAM_T;

// Of the driver's twelve counters, counted from 0: 4 minus 5; 5; 8 to 11.
typedef struct WIFI_RXSTATUS_T {
  uint32_t words[6];
} WIFI_RXSTATUS_T;

// Where configuration data lie.
typedef enum _ENUM_CFG_SRC_TYPE_T VELK_ENUM {
  CFG_SRC_0 = 0,
  CFG_SRC_1 = 1,
  CFG_SRC_CHOSEN = 3,  // as any other number: the one of these that QueryConfig has found
} CFG_SRC_TYPE_T;

// 0x2730 and 0x0200 are a QX2730. All others count as a QX2080, and so does a chip that doesn't
// tell, since an old one may refuse: the version is 0 then, and the call fails.
VELK_API VELK_RESULT SP_VELK_WiFi_GetChipVersion(unsigned ms_timeout, uint32_t* version);
VELK_API VELK_RESULT SP_VELK_WiFi_GetChipVersion_r(int handle, unsigned ms_timeout,
                                                   uint32_t* version);

// --- Both chips

VELK_API VELK_RESULT SP_VELK_WiFi_setTestMode(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WiFi_setTestMode_r(int handle, unsigned ms_timeout);
// The QX2080 writes back the registers that setTestMode has saved, if it has.
VELK_API VELK_RESULT SP_VELK_WiFi_setStandBy(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WiFi_setStandBy_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WiFi_setNormalMode(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WiFi_setNormalMode_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WiFi_setPnpPower(unsigned ms_timeout, int32_t state);
VELK_API VELK_RESULT SP_VELK_WiFi_setPnpPower_r(int handle, unsigned ms_timeout, int32_t state);
// The QX2080 takes the centre frequency in kHz.
VELK_API VELK_RESULT SP_VELK_WiFi_setChannel(unsigned ms_timeout, int32_t channel);
VELK_API VELK_RESULT SP_VELK_WiFi_setChannel_r(int handle, unsigned ms_timeout, int32_t channel);
VELK_API VELK_RESULT SP_VELK_WiFi_getChannel(unsigned ms_timeout, int32_t* khz);
VELK_API VELK_RESULT SP_VELK_WiFi_getChannel_r(int handle, unsigned ms_timeout, int32_t* khz);
VELK_API VELK_RESULT SP_VELK_WiFi_switchAntenna(unsigned ms_timeout, uint32_t antenna);
VELK_API VELK_RESULT SP_VELK_WiFi_switchAntenna_r(int handle, unsigned ms_timeout,
                                                  uint32_t antenna);
// The transmitter stays on after these four. setStandBy stops a QX2730; setNormalMode stops the
// packets of both chips.
VELK_API VELK_RESULT SP_VELK_WiFi_setPacketTxEx(unsigned ms_timeout, const WIFI_TX_PARAM_T* param);
VELK_API VELK_RESULT SP_VELK_WiFi_setPacketTxEx_r(int handle, unsigned ms_timeout,
                                                  const WIFI_TX_PARAM_T* param);
VELK_API VELK_RESULT SP_VELK_WiFi_setOutputPower(unsigned ms_timeout, WIFI_TX_PARAM_T* param);
VELK_API VELK_RESULT SP_VELK_WiFi_setOutputPower_r(int handle, unsigned ms_timeout,
                                                   WIFI_TX_PARAM_T* param);
VELK_API VELK_RESULT SP_VELK_WiFi_setCarrierSuppression(unsigned ms_timeout,
                                                        const WIFI_TX_PARAM_T* param);
VELK_API VELK_RESULT SP_VELK_WiFi_setCarrierSuppression_r(int handle, unsigned ms_timeout,
                                                          const WIFI_TX_PARAM_T* param);
VELK_API VELK_RESULT SP_VELK_WiFi_setLocalFrequecy(unsigned ms_timeout, int32_t gain,
                                                   int32_t select);
VELK_API VELK_RESULT SP_VELK_WiFi_setLocalFrequecy_r(int handle, unsigned ms_timeout, int32_t gain,
                                                     int32_t select);
VELK_API VELK_RESULT SP_VELK_WiFi_getPacketRxStatus(unsigned ms_timeout, WIFI_RXSTATUS_T* status);
VELK_API VELK_RESULT SP_VELK_WiFi_getPacketRxStatus_r(int handle, unsigned ms_timeout,
                                                      WIFI_RXSTATUS_T* status);
VELK_API VELK_RESULT SP_VELK_WiFi_readMCR32(unsigned ms_timeout, uint32_t address, uint32_t* value);
VELK_API VELK_RESULT SP_VELK_WiFi_readMCR32_r(int handle, unsigned ms_timeout, uint32_t address,
                                              uint32_t* value);
VELK_API VELK_RESULT SP_VELK_WiFi_writeMCR32(unsigned ms_timeout, uint32_t address, uint32_t value);
VELK_API VELK_RESULT SP_VELK_WiFi_writeMCR32_r(int handle, unsigned ms_timeout, uint32_t address,
                                               uint32_t value);
// The driver's numbered test parameters: 1 the command (0 stops, 1 sends packets, 2 receives), 2
// the gain, 3 the rate, 4 the preamble, 6 the packets' length, 7 their count, 23 the antenna. A
// read tells the QX2730 what `value` holds.
VELK_API VELK_RESULT SP_VELK_WiFi_GetATParam(unsigned ms_timeout, uint32_t index, uint32_t* value);
VELK_API VELK_RESULT SP_VELK_WiFi_GetATParam_r(int handle, unsigned ms_timeout, uint32_t index,
                                               uint32_t* value);
VELK_API VELK_RESULT SP_VELK_WiFi_SetATParam(unsigned ms_timeout, uint32_t index, uint32_t value);
VELK_API VELK_RESULT SP_VELK_WiFi_SetATParam_r(int handle, unsigned ms_timeout, uint32_t index,
                                               uint32_t value);
// A QX2080 tells whether its thermometer is on, and 0 to 63, or 0xFFFFFFFF when that stays busy;
// either pointer may be NULL. A QX2730 needs `value`, and leaves `enabled` alone.
VELK_API VELK_RESULT SP_VELK_WiFi_queryThermoInfo(unsigned ms_timeout, int32_t* enabled,
                                                  uint32_t* value);
VELK_API VELK_RESULT SP_VELK_WiFi_queryThermoInfo_r(int handle, unsigned ms_timeout,
                                                    int32_t* enabled, uint32_t* value);

// Puts the number of the driver's sources into `source`, and chooses one for CFG_SRC_CHOSEN:
// CFG_SRC_0 when that number is 0, else CFG_SRC_1. A QX2730 has none before.
VELK_API VELK_RESULT SP_VELK_WiFi_QueryConfig(unsigned ms_timeout, CFG_SRC_TYPE_T* source);
VELK_API VELK_RESULT SP_VELK_WiFi_QueryConfig_r(int handle, unsigned ms_timeout,
                                                CFG_SRC_TYPE_T* source);
// Words 0 to 255. Of a value the low 16 bits are written.
VELK_API VELK_RESULT SP_VELK_WiFi_ReadConfigData(unsigned ms_timeout, uint32_t index,
                                                 uint32_t* value, CFG_SRC_TYPE_T source);
VELK_API VELK_RESULT SP_VELK_WiFi_ReadConfigData_r(int handle, unsigned ms_timeout, uint32_t index,
                                                   uint32_t* value, CFG_SRC_TYPE_T source);
VELK_API VELK_RESULT SP_VELK_WiFi_WriteConfigData(unsigned ms_timeout, uint32_t index,
                                                  uint32_t value, CFG_SRC_TYPE_T source);
VELK_API VELK_RESULT SP_VELK_WiFi_WriteConfigData_r(int handle, unsigned ms_timeout, uint32_t index,
                                                    uint32_t value, CFG_SRC_TYPE_T source);
// 1 to 255 of the 512 bytes of CFG_SRC_CHOSEN, each as two hexadecimal digits. A read adds a NUL. A
// write that fails leaves what it has written until then.
VELK_API VELK_RESULT SP_VELK_WiFi_eepromReadByteStr(unsigned ms_timeout, uint32_t offset,
                                                    uint32_t count, char* text);
VELK_API VELK_RESULT SP_VELK_WiFi_eepromReadByteStr_r(int handle, unsigned ms_timeout,
                                                      uint32_t offset, uint32_t count, char* text);
VELK_API VELK_RESULT SP_VELK_WiFi_eepromWriteByteStr(unsigned ms_timeout, uint32_t offset,
                                                     uint32_t count, const char* text);
VELK_API VELK_RESULT SP_VELK_WiFi_eepromWriteByteStr_r(int handle, unsigned ms_timeout,
                                                       uint32_t offset, uint32_t count,
                                                       const char* text);

// --- Settings of the QX2730

VELK_API VELK_RESULT SP_VELK_WiFi_setRate(unsigned ms_timeout, uint32_t rate);
VELK_API VELK_RESULT SP_VELK_WiFi_setRate_r(int handle, unsigned ms_timeout, uint32_t rate);
VELK_API VELK_RESULT SP_VELK_WiFi_setModeSelect(unsigned ms_timeout, uint32_t mode);
VELK_API VELK_RESULT SP_VELK_WiFi_setModeSelect_r(int handle, unsigned ms_timeout, uint32_t mode);
VELK_API VELK_RESULT SP_VELK_WiFi_setGuardinterval(unsigned ms_timeout, uint32_t interval);
VELK_API VELK_RESULT SP_VELK_WiFi_setGuardinterval_r(int handle, unsigned ms_timeout,
                                                     uint32_t interval);
VELK_API VELK_RESULT SP_VELK_WiFi_setBandwidth(unsigned ms_timeout, uint32_t bandwidth);
VELK_API VELK_RESULT SP_VELK_WiFi_setBandwidth_r(int handle, unsigned ms_timeout,
                                                 uint32_t bandwidth);
VELK_API VELK_RESULT SP_VELK_WiFi_setBandwidthEx(unsigned ms_timeout, uint32_t channel_bandwidth,
                                                 uint32_t data_bandwidth, uint32_t primary);
VELK_API VELK_RESULT SP_VELK_WiFi_setBandwidthEx_r(int handle, unsigned ms_timeout,
                                                   uint32_t channel_bandwidth,
                                                   uint32_t data_bandwidth, uint32_t primary);
// Of the second TX path.
VELK_API VELK_RESULT SP_VELK_WiFi_setTX1Channel(unsigned ms_timeout, int32_t channel);
VELK_API VELK_RESULT SP_VELK_WiFi_setTX1Channel_r(int handle, unsigned ms_timeout, int32_t channel);
VELK_API VELK_RESULT SP_VELK_WiFi_setTXPath(unsigned ms_timeout, uint32_t path);
VELK_API VELK_RESULT SP_VELK_WiFi_setTXPath_r(int handle, unsigned ms_timeout, uint32_t path);
VELK_API VELK_RESULT SP_VELK_WiFi_setRXPath(unsigned ms_timeout, uint32_t path);
VELK_API VELK_RESULT SP_VELK_WiFi_setRXPath_r(int handle, unsigned ms_timeout, uint32_t path);
VELK_API VELK_RESULT SP_VELK_WiFi_setNss(unsigned ms_timeout, int32_t streams);
VELK_API VELK_RESULT SP_VELK_WiFi_setNss_r(int handle, unsigned ms_timeout, int32_t streams);
VELK_API VELK_RESULT SP_VELK_WiFi_setJMode(unsigned ms_timeout, uint32_t mode);
VELK_API VELK_RESULT SP_VELK_WiFi_setJMode_r(int handle, unsigned ms_timeout, uint32_t mode);
VELK_API VELK_RESULT SP_VELK_WiFi_SetAntSwap(unsigned ms_timeout, uint32_t swap);
VELK_API VELK_RESULT SP_VELK_WiFi_SetAntSwap_r(int handle, unsigned ms_timeout, uint32_t swap);
VELK_API VELK_RESULT SP_VELK_WiFi_setTSSIEnableorDisable(unsigned ms_timeout, uint32_t on);
VELK_API VELK_RESULT SP_VELK_WiFi_setTSSIEnableorDisable_r(int handle, unsigned ms_timeout,
                                                           uint32_t on);
VELK_API VELK_RESULT SP_VELK_WiFi_setCWMode(unsigned ms_timeout, int32_t rate, int32_t tone);
VELK_API VELK_RESULT SP_VELK_WiFi_setCWMode_r(int handle, unsigned ms_timeout, int32_t rate,
                                              int32_t tone);
// Sends packets for 200 ms, then a continuous wave.
VELK_API VELK_RESULT SP_VELK_WiFi_setDutyCycle(unsigned ms_timeout, const WIFI_TX_PARAM_T* param,
                                               int32_t duty);
VELK_API VELK_RESULT SP_VELK_WiFi_setDutyCycle_r(int handle, unsigned ms_timeout,
                                                 const WIFI_TX_PARAM_T* param, int32_t duty);
VELK_API VELK_RESULT SP_VELK_WiFi_setRxTest(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WiFi_setRxTest_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WiFi_setTxRxIQCalibration(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WiFi_setTxRxIQCalibration_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WiFi_setDPDCalibration(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WiFi_setDPDCalibration_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WiFi_TSSICalibration(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WiFi_TSSICalibration_r(int handle, unsigned ms_timeout);
// Addresses 0 to 0xFFFF.
VELK_API VELK_RESULT SP_VELK_WiFi_writeEFuseAddr(unsigned ms_timeout, uint32_t address,
                                                 uint32_t value);
VELK_API VELK_RESULT SP_VELK_WiFi_writeEFuseAddr_r(int handle, unsigned ms_timeout,
                                                   uint32_t address, uint32_t value);
// The forms without a handle take one all the same, and ignore it.
VELK_API VELK_RESULT SP_VELK_WiFi_SetDBDCIndex(int ignored, unsigned ms_timeout,
                                               uint32_t band) VELK_HAND_WRITTEN;
VELK_API VELK_RESULT SP_VELK_WiFi_SetDBDCIndex_r(int handle, unsigned ms_timeout, uint32_t band);
VELK_API VELK_RESULT SP_VELK_WiFi_SetDBDCEnable(int ignored, unsigned ms_timeout,
                                                uint32_t on) VELK_HAND_WRITTEN;
VELK_API VELK_RESULT SP_VELK_WiFi_SetDBDCEnable_r(int handle, unsigned ms_timeout, uint32_t on);

// --- Readings of the QX2730

VELK_API VELK_RESULT SP_VELK_WiFi_QueryAntSwap(unsigned ms_timeout, uint32_t* swap);
VELK_API VELK_RESULT SP_VELK_WiFi_QueryAntSwap_r(int handle, unsigned ms_timeout, uint32_t* swap);
VELK_API VELK_RESULT SP_VELK_WiFi_readTxPower(unsigned ms_timeout, uint32_t* power);
VELK_API VELK_RESULT SP_VELK_WiFi_readTxPower_r(int handle, unsigned ms_timeout, uint32_t* power);
VELK_API VELK_RESULT SP_VELK_WiFi_ReceivedOKCount(unsigned ms_timeout, uint32_t* packets);
VELK_API VELK_RESULT SP_VELK_WiFi_ReceivedOKCount_r(int handle, unsigned ms_timeout,
                                                    uint32_t* packets);
VELK_API VELK_RESULT SP_VELK_WiFi_ReceivedErrorCount(unsigned ms_timeout, uint32_t* packets);
VELK_API VELK_RESULT SP_VELK_WiFi_ReceivedErrorCount_r(int handle, unsigned ms_timeout,
                                                       uint32_t* packets);
// -255 to 0, of antenna 0 and 1.
VELK_API VELK_RESULT SP_VELK_WiFi_ReceivedRSSI(unsigned ms_timeout, int32_t* rssi);
VELK_API VELK_RESULT SP_VELK_WiFi_ReceivedRSSI_r(int handle, unsigned ms_timeout, int32_t* rssi);
VELK_API VELK_RESULT SP_VELK_WiFi_ReceivedRSSI1(unsigned ms_timeout, int32_t* rssi);
VELK_API VELK_RESULT SP_VELK_WiFi_ReceivedRSSI1_r(int handle, unsigned ms_timeout, int32_t* rssi);
VELK_API VELK_RESULT SP_VELK_WiFi_getTemperatureSensorResult(unsigned ms_timeout, uint32_t* value);
VELK_API VELK_RESULT SP_VELK_WiFi_getTemperatureSensorResult_r(int handle, unsigned ms_timeout,
                                                               uint32_t* value);
VELK_API VELK_RESULT SP_VELK_WiFi_getVoltageSensorResult(unsigned ms_timeout, uint32_t* value);
VELK_API VELK_RESULT SP_VELK_WiFi_getVoltageSensorResult_r(int handle, unsigned ms_timeout,
                                                           uint32_t* value);
VELK_API VELK_RESULT SP_VELK_WiFi_getTSSICalibrationResult(unsigned ms_timeout, uint32_t* value);
VELK_API VELK_RESULT SP_VELK_WiFi_getTSSICalibrationResult_r(int handle, unsigned ms_timeout,
                                                             uint32_t* value);
VELK_API VELK_RESULT SP_VELK_WiFi_getResultInformation(unsigned ms_timeout, uint32_t selector,
                                                       uint32_t* value);
VELK_API VELK_RESULT SP_VELK_WiFi_getResultInformation_r(int handle, unsigned ms_timeout,
                                                         uint32_t selector, uint32_t* value);
VELK_API VELK_RESULT SP_VELK_WiFi_getCalResult(unsigned ms_timeout, uint32_t item,
                                               uint32_t selector, uint32_t* value);
VELK_API VELK_RESULT SP_VELK_WiFi_getCalResult_r(int handle, unsigned ms_timeout, uint32_t item,
                                                 uint32_t selector, uint32_t* value);
VELK_API VELK_RESULT SP_VELK_WiFi_readEFuseAddr(unsigned ms_timeout, uint32_t address,
                                                uint32_t* value);
VELK_API VELK_RESULT SP_VELK_WiFi_readEFuseAddr_r(int handle, unsigned ms_timeout, uint32_t address,
                                                  uint32_t* value);

// --- The QX2080

VELK_API VELK_RESULT SP_VELK_WiFi_setPacketRx(unsigned ms_timeout, int32_t filter, int32_t ignored);
VELK_API VELK_RESULT SP_VELK_WiFi_setPacketRx_r(int handle, unsigned ms_timeout, int32_t filter,
                                                int32_t ignored);
// Pins 0 to 2, 4, 5, 7, 8, 11 to 14, 19 and 20.
VELK_API VELK_RESULT SP_VELK_WiFi_setOutputPin(unsigned ms_timeout, int32_t pin, int32_t level);
VELK_API VELK_RESULT SP_VELK_WiFi_setOutputPin_r(int handle, unsigned ms_timeout, int32_t pin,
                                                 int32_t level);
// The low 7 bits count.
VELK_API VELK_RESULT SP_VELK_WiFi_setXtalTrimToCr(unsigned ms_timeout, uint32_t trim);
VELK_API VELK_RESULT SP_VELK_WiFi_setXtalTrimToCr_r(int handle, unsigned ms_timeout, uint32_t trim);
// Only 1 switches it on.
VELK_API VELK_RESULT SP_VELK_WiFi_setThermoEn(unsigned ms_timeout, int32_t on);
VELK_API VELK_RESULT SP_VELK_WiFi_setThermoEn_r(int handle, unsigned ms_timeout, int32_t on);
// The three bytes for a channel of 2.4 GHz and a rate in 500 kbit/s. Beware: a frequency that is no
// channel's centre isn't refused, and reads the bytes before those of channel 1.
VELK_API VELK_RESULT SP_VELK_WiFi_readTxPowerFromEEPromEx(unsigned ms_timeout, int32_t khz,
                                                          int32_t rate, int32_t* first,
                                                          int32_t* second, int32_t* third);
VELK_API VELK_RESULT SP_VELK_WiFi_readTxPowerFromEEPromEx_r(int handle, unsigned ms_timeout,
                                                            int32_t khz, int32_t rate,
                                                            int32_t* first, int32_t* second,
                                                            int32_t* third);

// --- Without an adapter

// Marks on the host that a phone's eFuses were saved; it saves nothing itself. The file's name is
// the prefix, the phone's chip id in hexadecimal digits, and ".txt"; it holds "#*#*". Without the
// chip id there is no file.
VELK_API VELK_RESULT SP_VELK_BackupEFuseToFile(unsigned ms_timeout, const char* prefix);
VELK_API VELK_RESULT SP_VELK_BackupEFuseToFile_r(int handle, unsigned ms_timeout,
                                                 const char* prefix);

#endif
