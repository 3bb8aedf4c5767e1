// Tests and calibrates the CDMA2000 radio of a multi-mode front end, on any connected modem handle.
//
// Beside the usual results the commands give VELK_NO_RESPONSE when the time is up, VELK_FAILED or
// VELK_NOT_IMPLEMENTED when the target says so, and VELK_BUFFER_SIZE_MISMATCH for an answer that is
// too short. A `double` travels in steps of 1/32, as the low 16 bits of that number.
#ifndef VELK_C2K_MULTIMODE_H
#define VELK_C2K_MULTIMODE_H

#include "velk/c2k_multimode_types.h"

// Only checks the handle: no command needs it.
VELK_API VELK_RESULT VELK_MMC2K_RegisterHandler_r(int handle);
// 0 at first. With 1 the agent of velk/c2k.h reads and writes the identity by the commands here.
VELK_API VELK_RESULT VELK_MMC2K_SetTargetGenType_r(int handle, int type);
VELK_API VELK_RESULT VELK_MMC2K_GetTargetGenType_r(int handle, int* type);

// Any command, with up to 16,384 bytes.
VELK_API VELK_RESULT VELK_MMC2K_SendCommand_r(int handle, unsigned ms_timeout, uint16_t reqId,
                                              const void* req, unsigned reqLength, void* cnf,
                                              unsigned cnfLength);
VELK_API VELK_RESULT VELK_MMC2K_QueryTargetCapability_r(int handle, unsigned ms_timeout,
                                                        MMC2K_CAPABILITY* cnf);
VELK_API VELK_RESULT VELK_MMC2K_InitRfDriver_r(int handle, unsigned ms_timeout);
// The target is only told whether the mode is 0.
VELK_API VELK_RESULT VELK_MMC2K_UbinModeSetup_r(int handle, unsigned ms_timeout, uint8_t mode);
VELK_API VELK_RESULT VELK_MMC2K_SetMeid_r(int handle, unsigned ms_timeout, const MMC2K_MEID* req);
VELK_API VELK_RESULT VELK_MMC2K_GetMeid_r(int handle, unsigned ms_timeout, MMC2K_MEID* cnf);

// --- Buses

VELK_API VELK_RESULT VELK_MMC2K_SetMIPICodeWord_r(int handle, unsigned ms_timeout,
                                                  const MMC2K_MIPI_WRITE_REQ* req);
VELK_API VELK_RESULT VELK_MMC2K_GetMIPICodeWord_r(int handle, unsigned ms_timeout,
                                                  const MMC2K_MIPI_READ_REQ* req,
                                                  uint32_t* mipiData);
VELK_API VELK_RESULT VELK_MMC2K_SetBSI_r(int handle, unsigned ms_timeout,
                                         const MMC2K_BSI_WRITE_REQ* req);
VELK_API VELK_RESULT VELK_MMC2K_GetBSI_r(int handle, unsigned ms_timeout,
                                         const MMC2K_BSI_READ_REQ* req, uint32_t* bsiData);
VELK_API VELK_RESULT VELK_MMC2K_SetBpiData_r(int handle, unsigned ms_timeout,
                                             const MMC2K_BPI_WRITE_REQ* req);
VELK_API VELK_RESULT VELK_MMC2K_GetBpiData_r(int handle, unsigned ms_timeout,
                                             const MMC2K_RF_MODE_REQ* req, uint32_t* bpiData);

// --- The radio

VELK_API VELK_RESULT VELK_MMC2K_TxControl_r(int handle, unsigned ms_timeout,
                                            const MMC2K_TX_CONTROL_REQ* req);
VELK_API VELK_RESULT VELK_MMC2K_TxAgcConfig_r(int handle, unsigned ms_timeout,
                                              const MMC2K_TX_AGC_REQ* req);
VELK_API VELK_RESULT VELK_MMC2K_GetPowerDetectorResult_r(int handle, unsigned ms_timeout,
                                                         double* power);
VELK_API VELK_RESULT VELK_MMC2K_GetTxGainSetting_r(int handle, unsigned ms_timeout,
                                                   const MMC2K_RF_MODE_REQ* req,
                                                   MMC2K_TX_GAIN_CNF* cnf);
VELK_API VELK_RESULT VELK_MMC2K_AfcConfig_r(int handle, unsigned ms_timeout,
                                            const MMC2K_AFC_CONFIG_REQ* req);
VELK_API VELK_RESULT VELK_MMC2K_RxControl_r(int handle, unsigned ms_timeout,
                                            const MMC2K_RX_CONTROL_REQ* req);
VELK_API VELK_RESULT VELK_MMC2K_RxAgcConfig_r(int handle, unsigned ms_timeout,
                                              const MMC2K_RX_AGC_REQ* req);
VELK_API VELK_RESULT VELK_MMC2K_RxAgcConfigV7_r(int handle, unsigned ms_timeout,
                                                const MMC2K_RX_AGC_V7_REQ* req);
VELK_API VELK_RESULT VELK_MMC2K_SetRxAntennaMode_r(int handle, unsigned ms_timeout, unsigned mode);
// The request may be null.
VELK_API VELK_RESULT VELK_MMC2K_Rssi_r(int handle, unsigned ms_timeout, const MMC2K_WORD_REQ* req,
                                       MMC2K_RSSI_CNF* cnf);
VELK_API VELK_RESULT VELK_MMC2K_GetRxLnaConfig_r(int handle, unsigned ms_timeout,
                                                 const MMC2K_RX_LNA_REQ* req,
                                                 MMC2K_RX_LNA_CNF* cnf);
VELK_API VELK_RESULT VELK_MMC2K_GetRxGainSetting_r(int handle, unsigned ms_timeout,
                                                   const MMC2K_RX_GAIN_REQ* req,
                                                   MMC2K_RX_GAIN_CNF* cnf);
VELK_API VELK_RESULT VELK_MMC2K_StartFhc_r(int handle, unsigned ms_timeout,
                                           const MMC2K_FHC_REQ* req, MMC2K_FHC_CNF* cnf);

// --- I/Q dumps: one of the first three tells the size and the blocks that the last one fetches.

VELK_API VELK_RESULT VELK_MMC2K_ConfigRxIqDumpV7_r(int handle, unsigned ms_timeout,
                                                   const MMC2K_RX_IQ_DUMP_REQ* req,
                                                   MMC2K_IQ_DUMP_CNF* cnf);
VELK_API VELK_RESULT VELK_MMC2K_ConfigTxIqDumpV7_r(int handle, unsigned ms_timeout,
                                                   const MMC2K_TX_IQ_DUMP_REQ* req,
                                                   MMC2K_IQ_DUMP_CNF* cnf);
VELK_API VELK_RESULT VELK_MMC2K_ConfigTxkIqDumpV7_r(int handle, unsigned ms_timeout,
                                                    const MMC2K_TX_IQ_DUMP_REQ* req,
                                                    MMC2K_IQ_DUMP_CNF* cnf);
// The time-out is that of each block.
VELK_API VELK_RESULT VELK_MMC2K_DumpIqDataV7_r(int handle, unsigned ms_timeout, unsigned blockNum,
                                               void* buffer, unsigned bufferSize);

// --- Calibration data. A path is 0, 1 or 2.

VELK_API VELK_RESULT VELK_MMC2K_SetAfcData_r(int handle, unsigned ms_timeout, uint8_t updateNvram,
                                             const MMC2K_AFC_DATA* req);
VELK_API VELK_RESULT VELK_MMC2K_GetAfcData_r(int handle, unsigned ms_timeout, MMC2K_AFC_DATA* cnf);
VELK_API VELK_RESULT VELK_MMC2K_SetTxData_r(int handle, unsigned ms_timeout, uint8_t updateNvram,
                                            uint8_t band, uint8_t rfMode, const MMC2K_TX_DATA* req);
VELK_API VELK_RESULT VELK_MMC2K_GetTxData_r(int handle, unsigned ms_timeout, uint8_t band,
                                            uint8_t rfMode, MMC2K_TX_DATA* cnf);
VELK_API VELK_RESULT VELK_MMC2K_SetRxData_r(int handle, unsigned ms_timeout, uint8_t updateNvram,
                                            uint8_t band, unsigned path, const MMC2K_RX_DATA* req);
VELK_API VELK_RESULT VELK_MMC2K_GetRxData_r(int handle, unsigned ms_timeout, uint8_t band,
                                            unsigned path, MMC2K_RX_DATA* cnf);
VELK_API VELK_RESULT VELK_MMC2K_SetPaBias_r(int handle, unsigned ms_timeout, uint8_t updateNvram,
                                            uint8_t band, uint8_t rfMode, const MMC2K_PA_BIAS* req);
VELK_API VELK_RESULT VELK_MMC2K_GetPaBias_r(int handle, unsigned ms_timeout, uint8_t band,
                                            uint8_t rfMode, MMC2K_PA_BIAS* cnf);
VELK_API VELK_RESULT VELK_MMC2K_SetDpdCalibrationFlag_r(int handle, unsigned ms_timeout,
                                                        const MMC2K_DPD_FLAG_REQ* req);
VELK_API VELK_RESULT VELK_MMC2K_GetDpdCalibrationFlag_r(int handle, unsigned ms_timeout,
                                                        const MMC2K_WORD_REQ* req,
                                                        uint32_t* dpdFlag);

// No target has commands for these four. They check their arguments, and send and write nothing.
VELK_API VELK_RESULT VELK_MMC2K_SetDpdPaData_r(int handle, unsigned ms_timeout, uint8_t updateNvram,
                                               uint8_t band, uint8_t rfMode, const void* data);
VELK_API VELK_RESULT VELK_MMC2K_GetDpdPaData_r(int handle, unsigned ms_timeout, uint8_t band,
                                               uint8_t rfMode, void* data);
VELK_API VELK_RESULT VELK_MMC2K_SetDpdAmPmData_r(int handle, unsigned ms_timeout,
                                                 uint8_t updateNvram, uint8_t band,
                                                 const void* data);
VELK_API VELK_RESULT VELK_MMC2K_GetDpdAmPmData_r(int handle, unsigned ms_timeout, uint8_t band,
                                                 void* data);

// --- The non-signalling test

VELK_API VELK_RESULT VELK_MMC2K_NsftEnterTestMode_r(int handle, unsigned ms_timeout,
                                                    const MMC2K_WORD_REQ* req, uint32_t* status);
VELK_API VELK_RESULT VELK_MMC2K_NsftExitTestMode_r(int handle, unsigned ms_timeout,
                                                   const MMC2K_WORD_REQ* req, uint32_t* status);
VELK_API VELK_RESULT VELK_MMC2K_NsftPowerUp_r(int handle, unsigned ms_timeout,
                                              const MMC2K_NSFT_POWER_UP_REQ* req, uint32_t* status);
VELK_API VELK_RESULT VELK_MMC2K_NsftSetTxPower_r(int handle, unsigned ms_timeout,
                                                 const MMC2K_NSFT_TX_POWER_REQ* req,
                                                 uint32_t* status);
VELK_API VELK_RESULT VELK_MMC2K_NsftGetFer_r(int handle, unsigned ms_timeout,
                                             const MMC2K_NSFT_FER_REQ* req,
                                             MMC2K_NSFT_FER_CNF* cnf);
VELK_API VELK_RESULT VELK_MMC2K_NsftGetRssi_r(int handle, unsigned ms_timeout,
                                              const MMC2K_NSFT_RSSI_REQ* req,
                                              MMC2K_NSFT_RSSI_CNF* cnf);
VELK_API VELK_RESULT VELK_MMC2K_NsftListMode_r(int handle, unsigned ms_timeout,
                                               const MMC2K_NSFT_LIST_REQ* req,
                                               MMC2K_NSFT_LIST_CNF* cnf);

#endif
