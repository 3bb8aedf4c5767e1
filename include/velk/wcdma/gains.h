// The WCDMA receivers of the later generations: levels, the gains to measure them with, samples
// and the equaliser. Members with "rxd" are of the receiver for diversity.
#ifndef VELK_WCDMA_GAINS_H
#define VELK_WCDMA_GAINS_H

#include "velk/rf_types.h"

// --- Levels

typedef struct URfTestCmdGetRssiV3 {
  uint8_t hwAGC;
  uint8_t rx_elna_bypass;
  uint8_t rxd_elna_bypass;
  uint8_t conti_rssi;
  uint8_t rx_elna_mode;
  uint8_t rxd_elna_mode;
  uint8_t temperature;
  uint8_t antenna_path;
  uint8_t lpm_mode;
  uint16_t uarfcn;
  uint16_t rx_gain;
  uint16_t rxd_gain;
  uint16_t rx_digital_gain;
  uint16_t rxd_digital_gain;
} URfTestCmdGetRssiV3;

typedef struct URfTestCmdGetRssiV5 {
  uint8_t hwAGC;
  uint8_t rx_elna_bypass;
  uint8_t rxd_elna_bypass;
  uint8_t conti_rssi;
  uint8_t rx_elna_mode;
  uint8_t rxd_elna_mode;
  uint8_t temperature;
  uint8_t antenna_path;
  uint8_t lpm_mode;
  uint16_t uarfcn;
  uint16_t rx_gain;
  uint16_t rxd_gain;
  uint16_t rx_digital_gain;
  uint16_t rxd_digital_gain;
  uint8_t rx_gain_table;
  uint8_t rxd_gain_table;
} URfTestCmdGetRssiV5;

typedef struct URfTestCmdGetRssiV7 {
  uint8_t hwAGC;
  uint8_t conti_rssi;
  uint8_t temperature;
  uint8_t antenna_path;
  uint8_t power_mode;
  uint16_t uarfcn;
  uint16_t rx_gain;
  uint16_t rxd_gain;
  uint16_t rx_digital_gain;
  uint16_t rxd_digital_gain;
} URfTestCmdGetRssiV7;

typedef struct URfTestResultGetRssiV3 {
  uint8_t ok;
  uint8_t rx_elna_bypass;
  uint8_t rxd_elna_bypass;
  uint8_t rx_lna_mode;
  uint8_t rxd_lna_mode;
  uint16_t uarfcn;
  int16_t rx_rssi;
  int16_t rxd_rssi;
  uint16_t rx_used_gain;
  uint16_t rxd_used_gain;
} URfTestResultGetRssiV3;
typedef URfTestResultGetRssiV3 URfTestResultGetRssiV5;

typedef struct URfTestResultGetRssiV7 {
  uint8_t ok;
  uint8_t rx_lna_mode;
  uint8_t rxd_lna_mode;
  uint16_t uarfcn;
  int16_t rx_rssi;
  int16_t rxd_rssi;
  uint16_t rx_used_gain;
  uint16_t rxd_used_gain;
} URfTestResultGetRssiV7;

VELK_API VELK_RESULT VELK_3Grf_GetRssiV3(unsigned ms_timeout, const URfTestCmdGetRssiV3* req,
                                         URfTestResultGetRssiV3* cnf);
VELK_API VELK_RESULT VELK_3Grf_GetRssiV3_r(int handle, unsigned ms_timeout,
                                           const URfTestCmdGetRssiV3* req,
                                           URfTestResultGetRssiV3* cnf);
VELK_API VELK_RESULT VELK_3Grf_GetRssiV5(unsigned ms_timeout, const URfTestCmdGetRssiV5* req,
                                         URfTestResultGetRssiV5* cnf);
VELK_API VELK_RESULT VELK_3Grf_GetRssiV5_r(int handle, unsigned ms_timeout,
                                           const URfTestCmdGetRssiV5* req,
                                           URfTestResultGetRssiV5* cnf);
VELK_API VELK_RESULT VELK_3Grf_GetRssiV7_r(int handle, unsigned ms_timeout,
                                           const URfTestCmdGetRssiV7* req,
                                           URfTestResultGetRssiV7* cnf);

// --- The gains for a power

typedef struct URfTestCmdPowerToGainV3 {
  uint8_t rx_elna_bypass;
  uint8_t rxd_elna_bypass;
  uint8_t antenna_path;
  uint8_t lpm_mode;
  uint8_t rx_elna_mode;
  uint8_t rxd_elna_mode;
  uint8_t rx_cal_sequency;
  int16_t rx_dl_power;
} URfTestCmdPowerToGainV3;

typedef struct URfTestCmdPowerToGainV5 {
  uint8_t rx_elna_bypass;
  uint8_t rxd_elna_bypass;
  uint8_t antenna_path;
  uint8_t lpm_mode;
  uint8_t rx_elna_mode;
  uint8_t rxd_elna_mode;
  uint8_t rx_cal_sequency;
  int16_t rx_dl_power;
  uint8_t rx_gain_table;
  uint8_t rxd_gain_table;
} URfTestCmdPowerToGainV5;

typedef struct URfTestCmdPowerToGainV7 {
  uint8_t antenna_path;
  uint8_t power_mode;
  uint8_t rx_cal_sequency;
  int16_t rx_dl_power;
} URfTestCmdPowerToGainV7;

typedef struct URfTestResultPowerToGain {
  uint8_t ok;
  uint16_t rx_digital_gain;
  uint16_t rxd_digital_gain;
  uint16_t rx_rf_gain;
  uint16_t rxd_rf_gain;
} URfTestResultPowerToGain;

VELK_API VELK_RESULT VELK_3Grf_GainSelectFromPowerV3(unsigned ms_timeout,
                                                     const URfTestCmdPowerToGainV3* req,
                                                     URfTestResultPowerToGain* cnf);
VELK_API VELK_RESULT VELK_3Grf_GainSelectFromPowerV3_r(int handle, unsigned ms_timeout,
                                                       const URfTestCmdPowerToGainV3* req,
                                                       URfTestResultPowerToGain* cnf);
VELK_API VELK_RESULT VELK_3Grf_GainSelectFromPowerV5(unsigned ms_timeout,
                                                     const URfTestCmdPowerToGainV5* req,
                                                     URfTestResultPowerToGain* cnf);
VELK_API VELK_RESULT VELK_3Grf_GainSelectFromPowerV5_r(int handle, unsigned ms_timeout,
                                                       const URfTestCmdPowerToGainV5* req,
                                                       URfTestResultPowerToGain* cnf);
VELK_API VELK_RESULT VELK_3Grf_GainSelectFromPowerV7_r(int handle, unsigned ms_timeout,
                                                       const URfTestCmdPowerToGainV7* req,
                                                       URfTestResultPowerToGain* cnf);

// --- The gains and the power for a mode of the amplifier (LNA)

typedef struct URfTestCmdLnaToGainV3 {
  uint8_t rx_elna_bypass;
  uint8_t rxd_elna_bypass;
  uint8_t band;
  uint8_t antenna_path;
  uint8_t lpm_mode;
  uint8_t rx_lna_mode;
  uint8_t rxd_lna_mode;
  uint8_t rx_elna_mode;
  uint8_t rxd_elna_mode;
} URfTestCmdLnaToGainV3;

typedef struct URfTestCmdLnaToGainV5 {
  uint8_t rx_elna_bypass;
  uint8_t rxd_elna_bypass;
  uint8_t band;
  uint8_t antenna_path;
  uint8_t lpm_mode;
  uint8_t rx_lna_mode;
  uint8_t rxd_lna_mode;
  uint8_t rx_elna_mode;
  uint8_t rxd_elna_mode;
  uint8_t rx_gain_table;
  uint8_t rxd_gain_table;
} URfTestCmdLnaToGainV5;

typedef struct URfTestCmdLnaToGainV7 {
  uint8_t band;
  uint8_t antenna_path;
  uint8_t power_mode;
  uint8_t rx_lna_mode;
  uint8_t rxd_lna_mode;
} URfTestCmdLnaToGainV7;

typedef struct URfTestResultLnaToGain {
  uint8_t ok;
  uint16_t rx_digital_gain;
  uint16_t rxd_digital_gain;
  uint16_t rx_rf_gain;
  uint16_t rxd_rf_gain;
  int16_t dl_power;
} URfTestResultLnaToGain;

VELK_API VELK_RESULT VELK_3Grf_GainSelectFromLnaModeV3(unsigned ms_timeout,
                                                       const URfTestCmdLnaToGainV3* req,
                                                       URfTestResultLnaToGain* cnf);
VELK_API VELK_RESULT VELK_3Grf_GainSelectFromLnaModeV3_r(int handle, unsigned ms_timeout,
                                                         const URfTestCmdLnaToGainV3* req,
                                                         URfTestResultLnaToGain* cnf);
VELK_API VELK_RESULT VELK_3Grf_GainSelectFromLnaModeV5(unsigned ms_timeout,
                                                       const URfTestCmdLnaToGainV5* req,
                                                       URfTestResultLnaToGain* cnf);
VELK_API VELK_RESULT VELK_3Grf_GainSelectFromLnaModeV5_r(int handle, unsigned ms_timeout,
                                                         const URfTestCmdLnaToGainV5* req,
                                                         URfTestResultLnaToGain* cnf);
VELK_API VELK_RESULT VELK_3Grf_GainSelectFromLnaModeV7_r(int handle, unsigned ms_timeout,
                                                         const URfTestCmdLnaToGainV7* req,
                                                         URfTestResultLnaToGain* cnf);

// --- Samples and the equaliser

typedef struct URfTestCmdTriggerIqDumpV3 {
  uint16_t enable_iq_dump;
  uint16_t ant_idx;
} URfTestCmdTriggerIqDumpV3;

typedef struct URfIqSample {
  int16_t i_data;
  int16_t q_data;
} URfIqSample;

typedef struct URfTestResultIqDumpV3 {
  uint16_t data_section_length;  // as the target tells it; no more than 20,000 samples are there
  URfIqSample iq_dump_result[20000];
} URfTestResultIqDumpV3;

typedef struct URfEqSubbandData {
  uint16_t band;
  uint16_t subband_idx;
  uint16_t max_uarfcn;
  uint8_t ant_idx;
  uint8_t rfeq_enable;
  int16_t rfeq_coef_real[7];
  int16_t rfeq_coef_imag[7];
} URfEqSubbandData;

typedef struct URfTestCmdSetRfEqV3 {
  uint16_t rfeq_set_num;  // up to 150
  URfEqSubbandData rfEqData[150] VELK_COUNTED_BY(rfeq_set_num);
} URfTestCmdSetRfEqV3;

VELK_API VELK_RESULT VELK_3Grf_TriggerIqDumpModeV3(unsigned ms_timeout,
                                                   const URfTestCmdTriggerIqDumpV3* req);
VELK_API VELK_RESULT VELK_3Grf_TriggerIqDumpModeV3_r(int handle, unsigned ms_timeout,
                                                     const URfTestCmdTriggerIqDumpV3* req);
// VELK_FAILED while the samples aren't ready.
VELK_API VELK_RESULT VELK_3Grf_GetIqDumpResultV3(unsigned ms_timeout, URfTestResultIqDumpV3* cnf);
VELK_API VELK_RESULT VELK_3Grf_GetIqDumpResultV3_r(int handle, unsigned ms_timeout,
                                                   URfTestResultIqDumpV3* cnf);
VELK_API VELK_RESULT VELK_3Grf_SetRfEqSubbandResultV3(unsigned ms_timeout,
                                                      const URfTestCmdSetRfEqV3* req);
VELK_API VELK_RESULT VELK_3Grf_SetRfEqSubbandResultV3_r(int handle, unsigned ms_timeout,
                                                        const URfTestCmdSetRfEqV3* req);

#endif
