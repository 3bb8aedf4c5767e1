// Test transmissions of the WCDMA radio, and the power that they reach.
#ifndef VELK_WCDMA_TRANSMISSION_H
#define VELK_WCDMA_TRANSMISSION_H

#include "velk/rf_types.h"

// The target's verdict, where there is nothing else to tell.
typedef struct URfTestResultOk {
  bool ok;
} URfTestResultOk;

typedef struct URfTestCmdTxAccess {
  uint16_t ul_uarfcn;
  uint16_t dl_uarfcn;
  uint16_t dl_psc;
  uint16_t signature;
  uint8_t pa_mode;
  int8_t init_power;
  uint8_t power_step;
  uint8_t max_retrans;
  uint8_t asc;
} URfTestCmdTxAccess;

typedef struct URfTestCmdTxDpch {
  uint16_t ul_freq;
  int16_t psc;
  uint32_t sc_code;
  uint8_t power_ctrl_mode;
  uint8_t pa_mode;
  uint16_t idx;
  uint16_t afc_dac;
  uint8_t dpcch_pwr;
  uint8_t dpdch_pwr;
  uint8_t rf_band;
  uint8_t vm1;
  uint8_t vm2;
  uint16_t dc2dc_dac;
  uint16_t vbias_dac;
  uint8_t pwr_det;
  uint16_t apc_dac;
} URfTestCmdTxDpch;

typedef struct URfTestCmdDpchTxFixPga {
  uint8_t fix_pga_gain;
} URfTestCmdDpchTxFixPga;

typedef struct URfTestCmdTxPaApc {
  int8_t m_cRfBand;
  uint16_t m_u2Idx;
  uint8_t m_ucPaMode;
  uint8_t m_ucVm1;
  uint8_t m_ucVm2;
  uint16_t m_u2DC2DC_Dac;
  uint16_t m_u2Vbias_Dac;
  uint16_t m_u2ApcDac;
} URfTestCmdTxPaApc;

VELK_API VELK_RESULT VELK_3Grf_TxAccess(unsigned ms_timeout, const URfTestCmdTxAccess* req,
                                        URfTestResultOk* cnf);
VELK_API VELK_RESULT VELK_3Grf_TxAccess_r(int handle, unsigned ms_timeout,
                                          const URfTestCmdTxAccess* req, URfTestResultOk* cnf);
VELK_API VELK_RESULT VELK_3Grf_TxDpch(unsigned ms_timeout, const URfTestCmdTxDpch* req,
                                      URfTestResultOk* cnf);
VELK_API VELK_RESULT VELK_3Grf_TxDpch_r(int handle, unsigned ms_timeout,
                                        const URfTestCmdTxDpch* req, URfTestResultOk* cnf);
VELK_API VELK_RESULT VELK_3Grf_TxDpchFixGain(unsigned ms_timeout,
                                             const URfTestCmdDpchTxFixPga* req);
VELK_API VELK_RESULT VELK_3Grf_TxDpchFixGain_r(int handle, unsigned ms_timeout,
                                               const URfTestCmdDpchTxFixPga* req);
VELK_API VELK_RESULT VELK_3Grf_Set_Tx_PaApc(unsigned ms_timeout, const URfTestCmdTxPaApc* req);
VELK_API VELK_RESULT VELK_3Grf_Set_Tx_PaApc_r(int handle, unsigned ms_timeout,
                                              const URfTestCmdTxPaApc* req);
VELK_API VELK_RESULT VELK_3Grf_SetPowerControlMode(unsigned ms_timeout, const uint8_t* mode);
VELK_API VELK_RESULT VELK_3Grf_SetPowerControlMode_r(int handle, unsigned ms_timeout,
                                                     const uint8_t* mode);
// Only the lowest byte of the flag counts.
VELK_API VELK_RESULT VELK_3Grf_SetTxPaDriftCompEnable(unsigned ms_timeout, uint32_t on);
VELK_API VELK_RESULT VELK_3Grf_SetTxPaDriftCompEnable_r(int handle, unsigned ms_timeout,
                                                        uint32_t on);
VELK_API VELK_RESULT VELK_3Grf_TestStop(unsigned ms_timeout, URfTestResultOk* cnf);
VELK_API VELK_RESULT VELK_3Grf_TestStop_r(int handle, unsigned ms_timeout, URfTestResultOk* cnf);

// Power detection.
VELK_API VELK_RESULT VELK_3Grf_GetPwrDtStep(unsigned ms_timeout, uint16_t* step);
VELK_API VELK_RESULT VELK_3Grf_GetPwrDtStep_r(int handle, unsigned ms_timeout, uint16_t* step);
VELK_API VELK_RESULT VELK_3Grf_GetPwrDtDac(unsigned ms_timeout, uint16_t* dac);
VELK_API VELK_RESULT VELK_3Grf_GetPwrDtDac_r(int handle, unsigned ms_timeout, uint16_t* dac);
VELK_API VELK_RESULT VELK_3Grf_GetPwrDtDefaultThr(unsigned ms_timeout, const uint8_t* rf_band,
                                                  uint8_t* threshold);
VELK_API VELK_RESULT VELK_3Grf_GetPwrDtDefaultThr_r(int handle, unsigned ms_timeout,
                                                    const uint8_t* rf_band, uint8_t* threshold);
VELK_API VELK_RESULT VELK_3Grf_GetPwrDtMeasureResult(unsigned ms_timeout,
                                                     const uint16_t* tx_pcl_index, int16_t* result);
VELK_API VELK_RESULT VELK_3Grf_GetPwrDtMeasureResult_r(int handle, unsigned ms_timeout,
                                                       const uint16_t* tx_pcl_index,
                                                       int16_t* result);

// --- The later generations

typedef struct URfTestCmdLowPowerCalV3 {
  uint8_t fix_pga_gain;
  uint8_t is_calibrated;
} URfTestCmdLowPowerCalV3;

typedef struct URfTestCmdSetTxPowerOffsetV5 {
  uint8_t updatenvram;
  uint8_t band;
  uint16_t ul_uarfcn;
  int16_t offset;
} URfTestCmdSetTxPowerOffsetV5;

typedef struct URfTestResultGetTxPowerOffsetV5 {
  uint8_t band;
  int16_t offset;
} URfTestResultGetTxPowerOffsetV5;

// It travels as it is.
typedef struct URfTestCmdTxDPChV7 {
  uint16_t ul_freq;
  int16_t psc;
  uint32_t sc_code;
  uint8_t power_ctrl_mode;
  uint8_t pa_mode;
  int16_t prf;
  uint16_t afc_dac;
  uint8_t dpcch_pwr;
  uint8_t dpdch_pwr;
  uint8_t rf_band;
  uint8_t vm1;
  uint8_t vm2;
  uint16_t dc2dc_dac;
  uint16_t vbias_dac;
  uint8_t pwr_det;
  uint16_t apc_dac;
} URfTestCmdTxDPChV7;

// An answer as the target has laid it out. Bytes behind its end stay as they were, but an empty one
// is not `ok`.
typedef union URfTestResultParam {
  uint8_t ok;
  uint8_t bytes[3448];
} URfTestResultParam;

VELK_API VELK_RESULT VELK_3Grf_LowPowerCalV3(unsigned ms_timeout,
                                             const URfTestCmdLowPowerCalV3* req);
VELK_API VELK_RESULT VELK_3Grf_LowPowerCalV3_r(int handle, unsigned ms_timeout,
                                               const URfTestCmdLowPowerCalV3* req);
VELK_API VELK_RESULT VELK_3Grf_SetTxPowerOffsetV5(unsigned ms_timeout,
                                                  const URfTestCmdSetTxPowerOffsetV5* req);
VELK_API VELK_RESULT VELK_3Grf_SetTxPowerOffsetV5_r(int handle, unsigned ms_timeout,
                                                    const URfTestCmdSetTxPowerOffsetV5* req);
VELK_API VELK_RESULT VELK_3Grf_GetTxPowerOffsetV5(unsigned ms_timeout, const uint8_t* band,
                                                  URfTestResultGetTxPowerOffsetV5* cnf);
VELK_API VELK_RESULT VELK_3Grf_GetTxPowerOffsetV5_r(int handle, unsigned ms_timeout,
                                                    const uint8_t* band,
                                                    URfTestResultGetTxPowerOffsetV5* cnf);
VELK_API VELK_RESULT VELK_3Grf_TxPowerAdjustmentV7_r(int handle, unsigned ms_timeout,
                                                     const int8_t* adjust_power,
                                                     int16_t* current_power);
// Waits just as long as it is told, and succeeds with any answer.
VELK_API VELK_RESULT VELK_3Grf_TxDpchV7_r(int handle, unsigned ms_timeout,
                                          const URfTestCmdTxDPChV7* req, URfTestResultParam* cnf);

#endif
