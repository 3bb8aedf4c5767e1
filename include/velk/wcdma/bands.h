// The later generations calibrate up to five (V3) or eight bands of the WCDMA radio in one run
// (FHC): ask the target for the points of each band, run them, and fetch what it has measured.
//
// The number of bands in a result is the target's own: of a larger one only as many are there as
// the array holds.
#ifndef VELK_WCDMA_BANDS_H
#define VELK_WCDMA_BANDS_H

#include "velk/wcdma/cal_data.h"

// --- The points

typedef struct URfTestCmdGetCalInfoV3 {
  uint8_t cal_band_number;  // up to 5
  uint8_t cal_band[5];
} URfTestCmdGetCalInfoV3;

typedef struct URfTestCmdGetCalInfoV5 {
  uint8_t cal_band_number;  // up to 8
  uint8_t cal_band[8];
} URfTestCmdGetCalInfoV5;
typedef URfTestCmdGetCalInfoV5 URfTestCmdGetCalInfoV7;

typedef struct URfCalBandInfoV3 {
  uint8_t band;
  uint8_t rx_elna_mode;
  uint8_t rxd_elna_mode;
  uint8_t cal_point_hpm;
  uint8_t cal_point_lpm;
  uint8_t rx_cal_sequency[11];
  uint8_t rx_elna_bypass[11];
  uint8_t rxd_elna_bypass[11];
  int16_t rx_cal_dl_power_min[11];
  int16_t rx_cal_dl_power_max[11];
  int16_t rx_cal_dl_power[11];
} URfCalBandInfoV3;

typedef struct URfCalBandInfoV5 {
  uint8_t band;
  uint8_t rx_elna_mode;
  uint8_t rxd_elna_mode;
  uint8_t cal_point_hpm;
  uint8_t cal_point_lpm;
  uint8_t rx_cal_sequency[14];
  uint8_t rx_elna_bypass[14];
  uint8_t rxd_elna_bypass[14];
  int16_t rx_cal_dl_power_min[14];
  int16_t rx_cal_dl_power_max[14];
  int16_t rx_cal_dl_power[14];
  uint8_t rx_lna_mode[14];
  uint8_t rxd_lna_mode[14];
  uint8_t rx_location_idx[14];
  uint8_t rxd_location_idx[14];
  uint8_t rx_gain_table;
  uint8_t rxd_gain_table;
} URfCalBandInfoV5;

typedef struct URfCalBandInfoV7 {
  uint8_t band;
  uint8_t cal_point_hpm;
  uint8_t cal_point_lpm;
  uint8_t cal_point_tkm;
  uint8_t rx_cal_sequency[14];
  int16_t rx_cal_dl_power_min[14];
  int16_t rx_cal_dl_power_max[14];
  int16_t rx_cal_dl_power[14];
  uint8_t rx_lna_mode[14];
  uint8_t rx_location_idx[14];
  uint8_t rxloss_usage[3][8];
} URfCalBandInfoV7;

typedef struct URfTestResultGetCalInfoV3 {
  uint16_t support_band_number;
  URfCalBandInfoV3 band_info_v3[5];
} URfTestResultGetCalInfoV3;

typedef struct URfTestResultGetCalInfoV5 {
  uint16_t support_band_number;
  URfCalBandInfoV5 band_info_v5[8];
} URfTestResultGetCalInfoV5;

typedef struct URfTestResultGetCalInfoV7 {
  uint16_t support_band_number;
  URfCalBandInfoV7 band_info_v7[8];
} URfTestResultGetCalInfoV7;

VELK_API VELK_RESULT VELK_3Grf_GetCalInfoV3(unsigned ms_timeout, const URfTestCmdGetCalInfoV3* req,
                                            URfTestResultGetCalInfoV3* cnf);
VELK_API VELK_RESULT VELK_3Grf_GetCalInfoV3_r(int handle, unsigned ms_timeout,
                                              const URfTestCmdGetCalInfoV3* req,
                                              URfTestResultGetCalInfoV3* cnf);
VELK_API VELK_RESULT VELK_3Grf_GetCalInfoV5(unsigned ms_timeout, const URfTestCmdGetCalInfoV5* req,
                                            URfTestResultGetCalInfoV5* cnf);
VELK_API VELK_RESULT VELK_3Grf_GetCalInfoV5_r(int handle, unsigned ms_timeout,
                                              const URfTestCmdGetCalInfoV5* req,
                                              URfTestResultGetCalInfoV5* cnf);
VELK_API VELK_RESULT VELK_3Grf_GetCalInfoV7_r(int handle, unsigned ms_timeout,
                                              const URfTestCmdGetCalInfoV7* req,
                                              URfTestResultGetCalInfoV7* cnf);

// --- The run. A `cal_band_number` above the array is sent as it is, with empty bands for the rest.

typedef struct URfFhcBandParamV3 {
  uint8_t band;
  uint8_t freq_count;
  uint8_t pwr_count;
  uint8_t hpm_cal_point;
  uint8_t lpm_cal_point;
  uint8_t rx_elna_mode;
  uint8_t rxd_elna_mode;
  uint8_t is_lpm[13];
  uint8_t rx_elna_bypass[13];
  uint8_t rxd_elna_bypass[13];
  uint8_t rx_cal_sequency[13];
  uint8_t fix_pga_gain[13];
  uint8_t pa_mode[13];
  uint8_t vga_dac_tpc_idx[13];
  uint8_t pa_section[13];
  uint16_t pa_gain[13];
  int16_t rx_cal_dl_power[13];
  uint16_t dl_uarfcn[15];
  uint16_t ul_uarfcn[15];
  URfTestTXDataItem tx_cal_data_info;
  URfPathlossV3 rxm_cal_data_info;
  URfPathlossV3 rxd_cal_data_info;
} URfFhcBandParamV3;

typedef struct URfFhcBandParamV5 {
  uint8_t band;
  uint8_t freq_count;
  uint8_t pwr_count;
  uint8_t hpm_cal_point;
  uint8_t lpm_cal_point;
  uint8_t rx_elna_mode;
  uint8_t rxd_elna_mode;
  uint8_t is_lpm[14];
  uint8_t rx_elna_bypass[14];
  uint8_t rxd_elna_bypass[14];
  uint8_t rx_cal_sequency[14];
  uint8_t pa_mode[14];
  uint8_t vga_dac_tpc_idx[14];
  uint8_t pa_section[14];
  uint16_t pa_gain[14];
  int16_t rx_cal_dl_power[14];
  uint16_t dl_uarfcn[15];
  uint16_t ul_uarfcn[15];
  uint8_t rx_gain_table;
  uint8_t rxd_gain_table;
  URfTestTXDataItem tx_cal_data_info;
  URfPathlossV3 rxm_cal_data_info;
  URfPathlossV3 rxd_cal_data_info;
} URfFhcBandParamV5;

typedef struct URfFhcBandParamV7 {
  uint8_t band;
  uint8_t freq_count;
  uint8_t pwr_count;
  uint8_t hpm_cal_point;
  uint8_t lpm_cal_point;
  uint8_t tkm_cal_point;
  uint8_t pwr_mode[14];
  uint8_t rx_cal_sequency[14];
  uint8_t pa_mode[14];
  uint8_t vga_dac_tpc_idx[14];
  uint8_t pa_section[14];
  uint16_t pa_gain[14];
  int16_t rx_cal_dl_power[14];
  uint16_t dl_uarfcn[15];
  uint16_t ul_uarfcn[15];
  URfTestTXDataItem tx_cal_data_info;
  struct {
    int16_t temper_offset[8];
  } rxm_cal_data_info, rxd_cal_data_info;
} URfFhcBandParamV7;

typedef struct URfTestCmdFhcV3 {
  uint8_t cal_band_number;
  uint8_t cal_band[5];
  uint8_t antenna_setting;
  uint8_t step_duration;
  URfFhcBandParamV3 band_param[5] VELK_CAPPED_BY(cal_band_number);
} URfTestCmdFhcV3;

typedef struct URfTestCmdFhcV5 {
  uint8_t cal_band_number;
  uint8_t cal_band[8];
  uint8_t antenna_setting;
  uint8_t step_duration;
  URfFhcBandParamV5 band_param[8] VELK_CAPPED_BY(cal_band_number);
} URfTestCmdFhcV5;

typedef struct URfTestCmdFhcV7 {
  uint8_t cal_band_number;
  uint8_t cal_band[8];
  uint8_t antenna_setting;
  uint8_t step_duration;
  URfFhcBandParamV7 band_param[8] VELK_CAPPED_BY(cal_band_number);
} URfTestCmdFhcV7;

// --- What was measured

typedef struct URfFhcPdResult {
  uint16_t ul_uarfcn;
  int16_t pd_value_h;
  int16_t pd_value_m;
  int16_t pd_value_l;
} URfFhcPdResult;

typedef struct URfFhcBandReportV3 {
  uint8_t band;
  URfFhcPdResult pd_result[15];
  struct {
    uint16_t dl_uarfcn;
    int16_t hpm_rssi[7];
    int16_t lpm_rssi[4];
  } rx_rssi_result[15], rxd_rssi_result[15];
} URfFhcBandReportV3;

typedef struct URfFhcBandReportV5 {
  uint8_t band;
  URfFhcPdResult pd_result[15];
  struct {
    uint16_t dl_uarfcn;
    int16_t hpm_rssi[7];
    int16_t lpm_rssi[7];
  } rx_rssi_result[15], rxd_rssi_result[15];
} URfFhcBandReportV5;

typedef struct URfFhcBandReportV7 {
  uint8_t band;
  URfFhcPdResult pd_result[15];
  struct {
    uint16_t dl_uarfcn;
    int16_t hpm_rssi[8];
    int16_t lpm_rssi[5];
    int16_t tkm_rssi[1];
  } rx_rssi_result[15], rxd_rssi_result[15];
} URfFhcBandReportV7;

typedef struct URfTestResultFhcV3 {
  uint8_t ok;
  uint8_t band_number;
  URfFhcBandReportV3 band_report[5];
} URfTestResultFhcV3;

typedef struct URfTestResultFhcV5 {
  uint8_t ok;
  uint8_t band_number;
  URfFhcBandReportV5 band_report[8];
} URfTestResultFhcV5;

typedef struct URfTestResultFhcV7 {
  uint8_t ok;  // always 0: the verdict is the function's result
  uint8_t band_number;
  URfFhcBandReportV7 band_report[8];
} URfTestResultFhcV7;

// The result is fetched afterwards; VELK_FAILED while the target has none.
VELK_API VELK_RESULT VELK_3Grf_FhcV3(unsigned ms_timeout, const URfTestCmdFhcV3* req);
VELK_API VELK_RESULT VELK_3Grf_FhcV3_r(int handle, unsigned ms_timeout, const URfTestCmdFhcV3* req);
VELK_API VELK_RESULT VELK_3Grf_GetFhcResultV3(unsigned ms_timeout, URfTestResultFhcV3* cnf);
VELK_API VELK_RESULT VELK_3Grf_GetFhcResultV3_r(int handle, unsigned ms_timeout,
                                                URfTestResultFhcV3* cnf);
VELK_API VELK_RESULT VELK_3Grf_FhcV5(unsigned ms_timeout, const URfTestCmdFhcV5* req);
VELK_API VELK_RESULT VELK_3Grf_FhcV5_r(int handle, unsigned ms_timeout, const URfTestCmdFhcV5* req);
VELK_API VELK_RESULT VELK_3Grf_GetFhcResultV5(unsigned ms_timeout, URfTestResultFhcV5* cnf);
VELK_API VELK_RESULT VELK_3Grf_GetFhcResultV5_r(int handle, unsigned ms_timeout,
                                                URfTestResultFhcV5* cnf);
// Returns when the run has ended.
VELK_API VELK_RESULT VELK_3Grf_FhcV7_r(int handle, unsigned ms_timeout, const URfTestCmdFhcV7* req,
                                       URfTestResultFhcV7* cnf);

#endif
