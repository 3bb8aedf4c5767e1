// Tables that the GSM radio takes in the form in which NVRAM stores them.
//
// The NVRAM database tells that form, so it must be loaded. Without it, or when it doesn't know
// the record, a write gives VELK_INTERNAL_DB_ERROR and the read VELK_FAILED; the trace says why.
#ifndef VELK_GSM_RECORDS_H
#define VELK_GSM_RECORDS_H

#include "velk/gsm/types.h"
#include "velk/nvram_gsm_types.h"

VELK_API VELK_RESULT VELK_Rf_SetRampTable(unsigned ms_timeout, FrequencyBand band,
                                          const l1cal_rampTable_T* table);
VELK_API VELK_RESULT VELK_Rf_SetRampTable_r(int handle, unsigned ms_timeout, FrequencyBand band,
                                            const l1cal_rampTable_T* table);
VELK_API VELK_RESULT VELK_Rf_SetRampTable_Ex(unsigned ms_timeout, FrequencyBand band,
                                             const l1cal_rampTable_T_Ex* table);
VELK_API VELK_RESULT VELK_Rf_SetRampTable_Ex_r(int handle, unsigned ms_timeout, FrequencyBand band,
                                               const l1cal_rampTable_T_Ex* table);
VELK_API VELK_RESULT VELK_Rf_SetRampTable_Ex2(unsigned ms_timeout, FrequencyBand band,
                                              const l1cal_rampTable_T_Ex2* table);
VELK_API VELK_RESULT VELK_Rf_SetRampTable_Ex2_r(int handle, unsigned ms_timeout, FrequencyBand band,
                                                const l1cal_rampTable_T_Ex2* table);
VELK_API VELK_RESULT VELK_Rf_EPSK_SetRampTable(unsigned ms_timeout, FrequencyBand band,
                                               const l1cal_rampTable_T* table);
VELK_API VELK_RESULT VELK_Rf_EPSK_SetRampTable_r(int handle, unsigned ms_timeout,
                                                 FrequencyBand band,
                                                 const l1cal_rampTable_T* table);

VELK_API VELK_RESULT VELK_Rf_SetTXPowerRollbackTableGMSK(unsigned ms_timeout,
                                                         const l1cal_tx_power_rollback_T* table);
VELK_API VELK_RESULT VELK_Rf_SetTXPowerRollbackTableGMSK_r(int handle, unsigned ms_timeout,
                                                           const l1cal_tx_power_rollback_T* table);
VELK_API VELK_RESULT VELK_Rf_SetTXPowerRollbackTableEPSK(unsigned ms_timeout,
                                                         const l1cal_tx_power_rollback_T* table);
VELK_API VELK_RESULT VELK_Rf_SetTXPowerRollbackTableEPSK_r(int handle, unsigned ms_timeout,
                                                           const l1cal_tx_power_rollback_T* table);

// --- The special coefficients of a transceiver

VELK_API VELK_RESULT VELK_Rf_SKY74045_SetSpecialCoef(unsigned ms_timeout,
                                                     const RF_SKY74045_Coef_T* coef);
VELK_API VELK_RESULT VELK_Rf_SKY74045_SetSpecialCoef_r(int handle, unsigned ms_timeout,
                                                       const RF_SKY74045_Coef_T* coef);
VELK_API VELK_RESULT VELK_Rf_SKY74117_SetSpecialCoef(unsigned ms_timeout,
                                                     const RF_SKY74117_Coef_T* coef);
VELK_API VELK_RESULT VELK_Rf_SKY74117_SetSpecialCoef_r(int handle, unsigned ms_timeout,
                                                       const RF_SKY74117_Coef_T* coef);
VELK_API VELK_RESULT VELK_Rf_QX2090B_SetSpecialCoef(unsigned ms_timeout,
                                                    const RF_QX2090B_Coef_T* coef);
VELK_API VELK_RESULT VELK_Rf_QX2090B_SetSpecialCoef_r(int handle, unsigned ms_timeout,
                                                      const RF_QX2090B_Coef_T* coef);
VELK_API VELK_RESULT VELK_Rf_BRIGHT5P_SetSpecialCoef(unsigned ms_timeout,
                                                     const RF_BRIGHT5P_Coef_T* coef);
VELK_API VELK_RESULT VELK_Rf_BRIGHT5P_SetSpecialCoef_r(int handle, unsigned ms_timeout,
                                                       const RF_BRIGHT5P_Coef_T* coef);
// `buf` is a whole record (VELK_NVRAM_RFSpecialCoef_Len). It is sent with the coefficients in it.
VELK_API VELK_RESULT VELK_Rf_AD6546_SetSpecialCoef(unsigned ms_timeout, const ad6546tx* coef,
                                                   const char* buf, int buf_len);
VELK_API VELK_RESULT VELK_Rf_AD6546_SetSpecialCoef_r(int handle, unsigned ms_timeout,
                                                     const ad6546tx* coef, const char* buf,
                                                     int buf_len);

// `rf_id` is that of VELK_Rf_GetRFID. VELK_FAILED for a chip without such weights: they came with
// 0x10000009 and 0x1000000A, and all from 0x1000000F on have them.
VELK_API VELK_RESULT VELK_Rf_GetSpecialCoef(unsigned ms_timeout, uint32_t rf_id,
                                            RF_AvgW_Coef_T* coef);
VELK_API VELK_RESULT VELK_Rf_GetSpecialCoef_r(int handle, unsigned ms_timeout, uint32_t rf_id,
                                              RF_AvgW_Coef_T* coef);

#endif
