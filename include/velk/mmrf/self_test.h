// The radio looks at itself: the analyzer, its temperature, and the checksum of its calibration.
#ifndef VELK_MMRF_SELF_TEST_H
#define VELK_MMRF_SELF_TEST_H

#include "velk/mmrf/radios.h"

// --- The analyzer

typedef struct MMRfTestCmdStartRFSelfTestAnalyzer {
  int32_t opt_code;
  int32_t opt_code2;
  int32_t rat_idx;
  int32_t ca_band[5];
  int32_t meas_band_index;
  int32_t test_idx;
  int32_t test_item;
  int32_t mode_idx;
  int32_t cbw_idx;
  int32_t dump_cfg[2];
  int32_t reserve[8];
} MMRfTestCmdStartRFSelfTestAnalyzer;

// Of the positive and the negative side; by gain, then by tone.
typedef struct MMRfSelfTestTables {
  int32_t Gain_Pos[8][28];
  int32_t Gain_Neg[8][28];
  int32_t Phase_Pos[8][28];
  int32_t Phase_Neg[8][28];
  int32_t Pos_RE[8][28];
  int32_t Pos_IM[8][28];
  int32_t Neg_RE[8][28];
  int32_t Neg_IM[8][28];
} MMRfSelfTestTables;

typedef struct MMRfSelfTestPostResult {
  int32_t opt_code;
  int32_t opt_code2;
  int32_t n_tone;
  int32_t n_gain;
  int32_t tone_freq[28];
  MMRfSelfTestTables tables;
  int16_t dump_i[8192];
  int16_t dump_q[8192];
  int32_t fs_rate;  // the sampling rate
  int32_t reserve[4999];
  int32_t status;
} MMRfSelfTestPostResult;

typedef struct MMRfTestResultStartRFSelfTestAnalyzerRpt {
  MMRfSelfTestPostResult post_result;
} MMRfTestResultStartRFSelfTestAnalyzerRpt;

// The report's status decides: with any but 1 it is delivered and traced, and gives VELK_FAILED.
VELK_API VELK_RESULT VELK_MMRf_StartSelfTestAnalyzer(uint32_t ms_timeout,
                                                     const MMRfTestCmdStartRFSelfTestAnalyzer* req,
                                                     MMRfTestResultStartRFSelfTestAnalyzerRpt* cnf);
VELK_API VELK_RESULT VELK_MMRf_StartSelfTestAnalyzer_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdStartRFSelfTestAnalyzer* req,
    MMRfTestResultStartRFSelfTestAnalyzerRpt* cnf);

// --- Temperature. TADC is the converter that measures it.

typedef struct MMRfTestCmdSetTadcSetting {
  uint16_t temp_dac[8][8];
} MMRfTestCmdSetTadcSetting;

typedef struct MMRfTestResultGetTadcSetting {
  int16_t temp_degree[8];
  uint16_t temp_dac[8][8];
} MMRfTestResultGetTadcSetting;

typedef struct MMRfTestCmdGetRfTemp {
  uint16_t measure_count;
} MMRfTestCmdGetRfTemp;

typedef struct MMRfTestResultGetRfTemp {
  uint32_t sum[8];  // of the raw measurements
} MMRfTestResultGetRfTemp;

// An entry for each sensor.
typedef struct MMRfTestResultGetTemperatureInfo {
  int16_t status[8];
  int16_t tadc_dac[8];
  int16_t temperature[8];
  int16_t temp_idx[8];
} MMRfTestResultGetTemperatureInfo;

VELK_API VELK_RESULT VELK_MMRf_GetTadcSetting(uint32_t ms_timeout,
                                              MMRfTestResultGetTadcSetting* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetTadcSetting_r(int handle, uint32_t ms_timeout,
                                                MMRfTestResultGetTadcSetting* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetTadcSetting(uint32_t ms_timeout,
                                              const MMRfTestCmdSetTadcSetting* req);
VELK_API VELK_RESULT VELK_MMRf_SetTadcSetting_r(int handle, uint32_t ms_timeout,
                                                const MMRfTestCmdSetTadcSetting* req);
VELK_API VELK_RESULT VELK_MMRf_GetRfTemp(uint32_t ms_timeout, const MMRfTestCmdGetRfTemp* req,
                                         MMRfTestResultGetRfTemp* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetRfTemp_r(int handle, uint32_t ms_timeout,
                                           const MMRfTestCmdGetRfTemp* req,
                                           MMRfTestResultGetRfTemp* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetTemperatureInfo(uint32_t ms_timeout,
                                                  MMRfTestResultGetTemperatureInfo* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetTemperatureInfo_r(int handle, uint32_t ms_timeout,
                                                    MMRfTestResultGetTemperatureInfo* cnf);

// --- The checksum, in halves of 32 bits

typedef struct MMRfTestResultCalcCheckSumCal {
  uint32_t total_chksum_cal_lsb;
  uint32_t total_chksum_cal_msb;
} MMRfTestResultCalcCheckSumCal;

// The one that is stored, and that of the data as they are now. The caller compares them.
typedef struct MMRfTestResulVerifyCheckSum {
  uint32_t total_chksum_cal_lsb;
  uint32_t total_chksum_cal_msb;
  uint32_t total_chksum_curr_cal_lsb;
  uint32_t total_chksum_curr_cal_msb;
} MMRfTestResulVerifyCheckSum;

VELK_API VELK_RESULT VELK_MMRf_CalcCalItemsCheckSum(uint32_t ms_timeout,
                                                    MMRfTestResultCalcCheckSumCal* cnf);
VELK_API VELK_RESULT VELK_MMRf_CalcCalItemsCheckSum_r(int handle, uint32_t ms_timeout,
                                                      MMRfTestResultCalcCheckSumCal* cnf);
VELK_API VELK_RESULT VELK_MMRf_VerifyCheckSum(uint32_t ms_timeout,
                                              MMRfTestResulVerifyCheckSum* cnf);
VELK_API VELK_RESULT VELK_MMRf_VerifyCheckSum_r(int handle, uint32_t ms_timeout,
                                                MMRfTestResulVerifyCheckSum* cnf);

#endif
