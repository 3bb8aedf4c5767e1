// The crystal oscillator as the WCDMA radio sees it, and temperatures.
#ifndef VELK_WCDMA_CRYSTAL_H
#define VELK_WCDMA_CRYSTAL_H

#include "velk/rf_types.h"

typedef struct URfTestCmdAFC {
  int16_t dl_freq;
  int16_t afc_dac;
  uint8_t hwAGC;
  uint8_t mode;
  int16_t gain;
  uint8_t LNAmode;
  uint16_t pga;
} URfTestCmdAFC;

typedef struct URfTestCmdAFCV3 {
  int16_t dl_freq;
  int16_t afc_dac;
} URfTestCmdAFCV3;

typedef struct URfTestResultAFC {
  bool ok;
  uint16_t psc;
  int32_t tm;
  bool sttd;
  uint8_t rscp_sum;
  int16_t freq_error;
} URfTestResultAFC;

typedef struct URfTestResultAFCEx {
  bool ok;
  uint16_t psc;
  int32_t tm;
  bool sttd;
  uint8_t rscp_sum;
  int32_t freq_error;
} URfTestResultAFCEx;

typedef struct URfTestResultRfTemperature {
  bool ok;
  uint32_t sum;
} URfTestResultRfTemperature;

VELK_API VELK_RESULT VELK_3Grf_AFC(unsigned ms_timeout, const URfTestCmdAFC* req,
                                   URfTestResultAFC* cnf);
VELK_API VELK_RESULT VELK_3Grf_AFC_r(int handle, unsigned ms_timeout, const URfTestCmdAFC* req,
                                     URfTestResultAFC* cnf);
VELK_API VELK_RESULT VELK_3Grf_AFC_Ex(unsigned ms_timeout, const URfTestCmdAFC* req,
                                      URfTestResultAFCEx* cnf);
VELK_API VELK_RESULT VELK_3Grf_AFC_Ex_r(int handle, unsigned ms_timeout, const URfTestCmdAFC* req,
                                        URfTestResultAFCEx* cnf);
VELK_API VELK_RESULT VELK_3Grf_AfcV3(unsigned ms_timeout, const URfTestCmdAFCV3* req,
                                     URfTestResultAFCEx* cnf);
VELK_API VELK_RESULT VELK_3Grf_AfcV3_r(int handle, unsigned ms_timeout, const URfTestCmdAFCV3* req,
                                       URfTestResultAFCEx* cnf);
VELK_API VELK_RESULT VELK_3Grf_SetCapId(unsigned ms_timeout, uint32_t cap_id);
VELK_API VELK_RESULT VELK_3Grf_SetCapId_r(int handle, unsigned ms_timeout, uint32_t cap_id);
VELK_API VELK_RESULT VELK_3Grf_GetMaxCapId(unsigned ms_timeout, uint32_t* cap_id);
VELK_API VELK_RESULT VELK_3Grf_GetMaxCapId_r(int handle, unsigned ms_timeout, uint32_t* cap_id);
// Only the lower 16 bits of the count matter.
VELK_API VELK_RESULT VELK_3Grf_GetRfTemperature(unsigned ms_timeout, uint32_t measure_count,
                                                URfTestResultRfTemperature* cnf);
VELK_API VELK_RESULT VELK_3Grf_GetRfTemperature_r(int handle, unsigned ms_timeout,
                                                  uint32_t measure_count,
                                                  URfTestResultRfTemperature* cnf);
VELK_API VELK_RESULT VELK_3Grf_GetTemperatureInfo(unsigned ms_timeout,
                                                  VELK_Rf_TemperatureInfo_T* cnf);
VELK_API VELK_RESULT VELK_3Grf_GetTemperatureInfo_r(int handle, unsigned ms_timeout,
                                                    VELK_Rf_TemperatureInfo_T* cnf);

#endif
