// The CDMA2000 agent: tests and calibrates a CDMA2000 modem over a virtual channel.
//
// A tool connects a modem handle through a tunnel, and then initialises and connects the agent of
// the same number. The commands of a handle run one at a time, and one that waits for its response
// discards all others that it finds. Only a loopback test also discards the reports of a
// non-signalling test. Beside the usual results they give VELK_NO_RESPONSE when the time is up,
// VELK_BUFFER_SIZE_MISMATCH for a response that is too short, and VELK_FAILED without a tunnel or a
// connect.
//
// A response doesn't tell which request it answers. So when one didn't come in time, a loopback
// goes ahead of the next request of that kind: what comes before its echo is late, and dropped.
//
// A `double` travels in steps of 1/32, as the low 16 bits of that number.
#ifndef VELK_C2K_H
#define VELK_C2K_H

#include "velk/c2k_nvram.h"
#include "velk/c2k_types.h"

// --- The agent itself

// Occupies the agent, before or after its modem handle is taken. VELK_INVALID_HANDLE when it is
// occupied already.
VELK_API VELK_RESULT VELK_C2K_Init(int handle, const C2K_LIB_CONFIG* libConfig, uint32_t reserved);
VELK_API VELK_RESULT VELK_C2K_InitW(int handle, const C2K_LIB_CONFIG_W* libConfig,
                                    uint32_t reserved);
// Frees it, and doesn't disconnect.
VELK_API VELK_RESULT VELK_C2K_DeInit(int handle);

// Takes that virtual channel, and opens log and relay. It ends with the modem's connection.
VELK_API VELK_RESULT VELK_C2K_ConnectWithTarget(int channel, const C2K_CONNECT_REQ* connectReq);
VELK_API VELK_RESULT VELK_C2K_ConnectWithTarget_r(int handle, int channel,
                                                  const C2K_CONNECT_REQ* connectReq);
// Waits up to 20 s for a crash dump that is still arriving, and switches the log off.
VELK_API VELK_RESULT VELK_C2K_DisconnectWithTarget(void);
VELK_API VELK_RESULT VELK_C2K_DisconnectWithTarget_r(int handle);

// The binary log of all handles, from their next connect on. Crash dumps go into its folder.
VELK_API VELK_RESULT VELK_C2K_DebugOn_With_FilePath(const char* filename);
VELK_API VELK_RESULT VELK_C2K_DebugOn_With_FilePathW(const wchar_t* filename);
// From the next connect on, a logging tool gets all that the modem sends in the shared slot
// "VELK_HOV_0", and sends through "HOV_VELK_0". Each has 131,070 bytes.
VELK_API VELK_RESULT VELK_C2K_SetLoggingRelay_r(int handle, uint8_t enable);
// Sends the message of each line like "Raw Tx: Len=3, 0x64 0x00 0x01". Tells the first failure.
VELK_API VELK_RESULT VELK_C2K_LoadLogFilter(const char* path);
VELK_API VELK_RESULT VELK_C2K_LoadLogFilter_r(int handle, const char* path);
VELK_API VELK_RESULT VELK_C2K_LoadLogFilter_rW(int handle, const wchar_t* PathName);

// The text of the handle's last result.
VELK_API const char* VELK_C2K_GetErrorString(int handle);
// The text for an unknown chip lasts until this thread asks again.
VELK_API const char* VELK_C2K_GetRfChipIdName(unsigned rfId);
// The library's version. Each pointer may be null. Always 0.
VELK_API int VELK_C2K_GetDLLVer(unsigned* major, unsigned* minor, unsigned* build,
                                unsigned* revision);

// These do nothing.
VELK_API VELK_RESULT VELK_C2K_LoadMessage(const void* unused);
VELK_API VELK_RESULT VELK_C2K_LoadMessage_r(int handle, const void* unused);
VELK_API VELK_RESULT VELK_C2K_ChangeBaudrate_r(int handle, unsigned baudrate);

// --- The modem

// Another byte that comes back is no failure. The first test after a connect also sends the modem
// its start-up messages. A tool that may follow one that was stopped begins with it, as the modem
// answers that one's requests first.
VELK_API VELK_RESULT VELK_C2K_LoopbackTest_r(int handle, unsigned ms_timeout, uint8_t value);
// The agent remembers the chip, for which some commands have a shorter form, and the bands. The
// chip also outlasts a new connect on an open port: ask again if that leads to another phone.
VELK_API VELK_RESULT VELK_C2K_QueryTargetCapability(unsigned ms_timeout,
                                                    C2K_MS_CAPABILITY* msCapability);
VELK_API VELK_RESULT VELK_C2K_QueryTargetCapability_r(int handle, unsigned ms_timeout,
                                                      C2K_MS_CAPABILITY* msCapability);
// All is empty for C2K_RF_QX2110.
VELK_API VELK_RESULT VELK_C2K_GetTargetVerInfo_r(int handle, unsigned ms_timeout,
                                                 C2K_TARGET_VER_INFO* verInfo);
VELK_API VELK_RESULT VELK_C2K_PsPower(unsigned ms_timeout, uint8_t enable);
VELK_API VELK_RESULT VELK_C2K_PsPower_r(int handle, unsigned ms_timeout, uint8_t enable);
VELK_API VELK_RESULT VELK_C2K_MPATestRelease(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_C2K_MPATestRelease_r(int handle, unsigned ms_timeout);
// The modem has one answer for both.
VELK_API VELK_RESULT VELK_C2K_CheckSIM1Inserted(unsigned ms_timeout, uint8_t* inserted);
VELK_API VELK_RESULT VELK_C2K_CheckSIM1Inserted_r(int handle, unsigned ms_timeout,
                                                  uint8_t* inserted);
VELK_API VELK_RESULT VELK_C2K_CheckSIM2Inserted(unsigned ms_timeout, uint8_t* inserted);
VELK_API VELK_RESULT VELK_C2K_CheckSIM2Inserted_r(int handle, unsigned ms_timeout,
                                                  uint8_t* inserted);
VELK_API VELK_RESULT VELK_C2K_SetCalibrationFlag_r(int handle, unsigned ms_timeout, uint8_t flag);
VELK_API VELK_RESULT VELK_C2K_GetCalibrationFlag_r(int handle, unsigned ms_timeout, uint32_t* flag);
// Up to 989 characters, without the end of the line. The answers are the responses 23297. The log
// has the command only up to a "=" or "**", as a PIN may follow.
VELK_API VELK_RESULT VELK_C2K_SendATCommand_r(int handle, unsigned ms_timeout, const char* atCmd);
// Any message, of up to 992 bytes. Responses with its id are kept until another one is sent so.
VELK_API VELK_RESULT VELK_C2K_SendCommand_r(int handle, uint16_t msgId, const void* buffer,
                                            uint32_t size);
// The first `size` bytes of the next response with that id. After VELK_NO_RESPONSE a loopback test
// discards one that is late.
VELK_API VELK_RESULT VELK_C2K_WaitResponse_r(int handle, unsigned ms_timeout, uint16_t rspId,
                                             void* buffer, uint32_t size);

// --- Registers and sensors

VELK_API VELK_RESULT VELK_C2K_SetSpi(unsigned ms_timeout, uint8_t spiType, uint32_t spiAddress,
                                     uint32_t spiData);
VELK_API VELK_RESULT VELK_C2K_SetSpi_r(int handle, unsigned ms_timeout, uint8_t spiType,
                                       uint32_t spiAddress, uint32_t spiData);
VELK_API VELK_RESULT VELK_C2K_GetSpi(unsigned ms_timeout, uint8_t spiType, uint32_t spiAddress,
                                     uint32_t* spiData);
VELK_API VELK_RESULT VELK_C2K_GetSpi_r(int handle, unsigned ms_timeout, uint8_t spiType,
                                       uint32_t spiAddress, uint32_t* spiData);
VELK_API VELK_RESULT VELK_C2K_WriteMipi_r(int handle, unsigned ms_timeout, uint8_t type,
                                          uint8_t mipiPort, uint32_t mipiUsid, uint32_t mipiAddress,
                                          uint32_t mipiData);
VELK_API VELK_RESULT VELK_C2K_ReadMipi_r(int handle, unsigned ms_timeout, uint8_t type,
                                         uint8_t mipiPort, uint32_t mipiUsid, uint32_t mipiAddress,
                                         uint32_t* mipiData);
VELK_API VELK_RESULT VELK_C2K_LogIq(unsigned ms_timeout, const C2K_LOG_IQ_REQ* req);
VELK_API VELK_RESULT VELK_C2K_LogIq_r(int handle, unsigned ms_timeout, const C2K_LOG_IQ_REQ* req);
VELK_API VELK_RESULT VELK_C2K_GetTemperatureAdc(unsigned ms_timeout, uint16_t* adcValue);
VELK_API VELK_RESULT VELK_C2K_GetTemperatureAdc_r(int handle, unsigned ms_timeout,
                                                  uint16_t* adcValue);
VELK_API VELK_RESULT VELK_C2K_GetTemperatureAdcEx_r(int handle, unsigned ms_timeout,
                                                    uint8_t selector, uint16_t* adcValue);
VELK_API VELK_RESULT VELK_C2K_ReadCurrentTemperature_r(int handle, unsigned ms_timeout,
                                                       uint8_t txPath, uint16_t* temperature);

// --- The radio. What changes its transmitter, its crystal or a gain returns 30 to 60 ms later.

VELK_API VELK_RESULT VELK_C2K_TransmitterCtrl(unsigned ms_timeout, uint8_t enable, uint8_t rfMode,
                                              uint8_t band, uint16_t channel);
VELK_API VELK_RESULT VELK_C2K_TransmitterCtrl_r(int handle, unsigned ms_timeout, uint8_t enable,
                                                uint8_t rfMode, uint8_t band, uint16_t channel);
// The target tells the frequency that it took.
VELK_API VELK_RESULT VELK_C2K_TxTone(unsigned ms_timeout, uint8_t enable, uint32_t* frequencyHz);
VELK_API VELK_RESULT VELK_C2K_TxTone_r(int handle, unsigned ms_timeout, uint8_t enable,
                                       uint32_t* frequencyHz);
VELK_API VELK_RESULT VELK_C2K_TxCdma(unsigned ms_timeout, uint8_t enable, uint8_t rfMode);
VELK_API VELK_RESULT VELK_C2K_TxCdma_r(int handle, unsigned ms_timeout, uint8_t enable,
                                       uint8_t rfMode);
VELK_API VELK_RESULT VELK_C2K_TxAgcConfig(unsigned ms_timeout, const C2K_TX_AGC_REQ* req);
VELK_API VELK_RESULT VELK_C2K_TxAgcConfig_r(int handle, unsigned ms_timeout,
                                            const C2K_TX_AGC_REQ* req);
VELK_API VELK_RESULT VELK_C2K_ReadCurrentTxPower(unsigned ms_timeout, double* pdPower);
VELK_API VELK_RESULT VELK_C2K_ReadCurrentTxPower_r(int handle, unsigned ms_timeout,
                                                   double* pdPower);
VELK_API VELK_RESULT VELK_C2K_ReadCurrentTxPowerEx_r(int handle, unsigned ms_timeout,
                                                     uint8_t rfMode, double* pdPower);
VELK_API VELK_RESULT VELK_C2K_PocCalibration_r(int handle, unsigned ms_timeout, uint8_t calFlag,
                                               uint32_t* pocDataSize);

VELK_API VELK_RESULT VELK_C2K_AfcConfig(unsigned ms_timeout, uint8_t rfMode, uint8_t ctrlMode,
                                        uint8_t capIdValid, uint16_t capId, uint8_t dacValid,
                                        uint16_t initDac);
VELK_API VELK_RESULT VELK_C2K_AfcConfig_r(int handle, unsigned ms_timeout, uint8_t rfMode,
                                          uint8_t ctrlMode, uint8_t capIdValid, uint16_t capId,
                                          uint8_t dacValid, uint16_t initDac);
VELK_API VELK_RESULT VELK_C2K_AfcConfigEx_r(int handle, unsigned ms_timeout,
                                            const C2K_AFC_CONFIG_EX_REQ* req);
VELK_API VELK_RESULT VELK_C2K_AfcGetParam(unsigned ms_timeout, uint8_t rfMode, uint16_t* value1,
                                          uint16_t* value2);
VELK_API VELK_RESULT VELK_C2K_AfcGetParam_r(int handle, unsigned ms_timeout, uint8_t rfMode,
                                            uint16_t* value1, uint16_t* value2);

VELK_API VELK_RESULT VELK_C2K_ReceiverCtrl(unsigned ms_timeout, uint8_t enable, uint8_t rfMode,
                                           uint8_t rxPathBitmap, uint8_t band, uint16_t channel);
VELK_API VELK_RESULT VELK_C2K_ReceiverCtrl_r(int handle, unsigned ms_timeout, uint8_t enable,
                                             uint8_t rfMode, uint8_t rxPathBitmap, uint8_t band,
                                             uint16_t channel);
VELK_API VELK_RESULT VELK_C2K_RxAgcSetGain(unsigned ms_timeout, uint8_t ctrlMode, uint8_t rfMode,
                                           uint8_t rxPathBitmap, uint8_t lnaMode, double gain);
VELK_API VELK_RESULT VELK_C2K_RxAgcSetGain_r(int handle, unsigned ms_timeout, uint8_t ctrlMode,
                                             uint8_t rfMode, uint8_t rxPathBitmap, uint8_t lnaMode,
                                             double gain);
VELK_API VELK_RESULT VELK_C2K_EnableRxTxSpy(unsigned ms_timeout, uint8_t enable);
VELK_API VELK_RESULT VELK_C2K_EnableRxTxSpy_r(int handle, unsigned ms_timeout, uint8_t enable);
// Collects 0 to 100 of the reports that a running receiver sends: the last ones that have come,
// then new ones. The time-out is that of each.
VELK_API VELK_RESULT VELK_C2K_Rssi(unsigned ms_timeout, int rssiCount, C2K_RSSI_CNF* rssiCnf);
VELK_API VELK_RESULT VELK_C2K_Rssi_r(int handle, unsigned ms_timeout, int rssiCount,
                                     C2K_RSSI_CNF* rssiCnf);

// The time-out is that of each message with results. After a failure, those that came stay.
VELK_API VELK_RESULT VELK_C2K_FhcStart(unsigned ms_timeout, const C2K_FHC_REQ* fhcReq,
                                       C2K_FHC_CNF* fhcCnf);
VELK_API VELK_RESULT VELK_C2K_FhcStart_r(int handle, unsigned ms_timeout, const C2K_FHC_REQ* fhcReq,
                                         C2K_FHC_CNF* fhcCnf);

// --- The non-signalling test

VELK_API VELK_RESULT VELK_C2K_NsftSetTestMode(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_C2K_NsftSetTestMode_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT VELK_C2K_NsftExitTestMode(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_C2K_NsftExitTestMode_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT VELK_C2K_NsftPowerUp(unsigned ms_timeout, uint8_t band, uint16_t channel,
                                          uint8_t walshCode, uint8_t rc, uint16_t numFrames,
                                          uint8_t afcEnable);
VELK_API VELK_RESULT VELK_C2K_NsftPowerUp_r(int handle, unsigned ms_timeout, uint8_t band,
                                            uint16_t channel, uint8_t walshCode, uint8_t rc,
                                            uint16_t numFrames, uint8_t afcEnable);
// Waits for the report on the frames of the last power-up.
VELK_API VELK_RESULT VELK_C2K_NsftGetFer(unsigned ms_timeout, uint32_t* badFrames,
                                         uint32_t* totalFrames);
VELK_API VELK_RESULT VELK_C2K_NsftGetFer_r(int handle, unsigned ms_timeout, uint32_t* badFrames,
                                           uint32_t* totalFrames);
VELK_API VELK_RESULT VELK_C2K_NsftTxTrafficChannel(unsigned ms_timeout, uint8_t rc,
                                                   uint8_t powerCtrlMode, double txPower);
VELK_API VELK_RESULT VELK_C2K_NsftTxTrafficChannel_r(int handle, unsigned ms_timeout, uint8_t rc,
                                                     uint8_t powerCtrlMode, double txPower);
VELK_API VELK_RESULT VELK_C2K_NsftRssi_r(int handle, unsigned ms_timeout, uint8_t band,
                                         uint16_t channel, C2K_NSFT_RSSI_CNF* cnf);

VELK_API VELK_RESULT VELK_C2K_NsftListModeSetPower_r(int handle, unsigned ms_timeout,
                                                     const C2K_NSFT_LIST_MODE_POWER_REQ* req);
VELK_API VELK_RESULT VELK_C2K_NsftListModeStart(unsigned ms_timeout,
                                                const C2K_NSFT_LIST_MODE_PARAM* listModeParam);
VELK_API VELK_RESULT VELK_C2K_NsftListModeStart_r(int handle, unsigned ms_timeout,
                                                  const C2K_NSFT_LIST_MODE_PARAM* listModeParam);
// Both wait for reports on the list that was started. Each array has C2K_LIST_STEPS entries.
VELK_API VELK_RESULT VELK_C2K_NsftListModeGetFer(unsigned ms_timeout, uint32_t* count,
                                                 uint32_t* badFrames, uint32_t* totalFrames);
VELK_API VELK_RESULT VELK_C2K_NsftListModeGetFer_r(int handle, unsigned ms_timeout, uint32_t* count,
                                                   uint32_t* badFrames, uint32_t* totalFrames);
VELK_API VELK_RESULT VELK_C2K_NsftListModeRssi_r(int handle, unsigned ms_timeout,
                                                 C2K_NSFT_LIST_MODE_RSSI_CNF* cnf);

#endif
