// Single measurements and transmissions of the TD-SCDMA radio, and what it says of itself.
#ifndef VELK_TDSCDMA_TESTS_H
#define VELK_TDSCDMA_TESTS_H

#include "velk/plain_forms.h"
#include "velk/types.h"

typedef enum AST_RESULT VELK_ENUM {
  AST_SUCCESS = 0,
  AST_FAILED = 1,             // the trace says why
  AST_INVALID_ARGUMENTS = 2,  // nothing was sent
} AST_RESULT;

// --- The radio itself

typedef enum AST_CAPABILITY_BIT VELK_ENUM {
  AST_CAPABILITY_FHC = 0x0001,
  AST_CAPABILITY_NSFT = 0x0002,
  AST_CAPABILITY_CO_CRYSTAL = 0x0004,
  AST_CAPABILITY_CO_TEMP_CAL = 0x0008,
  AST_CAPABILITY_QUERY_EX_API = 0x0010,
  AST_CAPABILITY_LIST_MODE = 0x0020,
  AST_CAPABILITY_PATHLOSS_RSCP = 0x0040,
  AST_CAPABILITY_PD_CHECK = 0x0080,
  AST_CAPABILITY_AGC_EXT_LEVEL = 0x0100,
} AST_CAPABILITY_BIT;

typedef struct T_AST_CALIBRATION_ITEMS {
  uint32_t tadc;
  uint32_t multi_rat_tadc_bitmap;
  uint32_t multi_rat_afc_bitmap;
  uint32_t apc_cal;
  uint32_t temperature_info;
  uint32_t ex_temp_sensor_info;
  uint32_t ubin_info;
  uint32_t Nvram_ver_Access_Con;
  uint32_t elna_info;
} T_AST_CALIBRATION_ITEMS;

// What the target doesn't tell is 0.
typedef struct T_AST_RF_CAPABILITY {
  uint32_t capability_item_offset;  // where the items stood in the target's answer
  uint32_t calibration_item_offset;
  uint32_t capability_item;
  T_AST_CALIBRATION_ITEMS calibration_items;
} T_AST_RF_CAPABILITY;

typedef struct T_AST_RF_TEMPERATURE {
  uint8_t ok;
  uint8_t reserved[3] VELK_UNUSED;
  int32_t sum;
} T_AST_RF_TEMPERATURE;

typedef struct T_AST_TEMPERATURE_INFO {
  int16_t status;
  int16_t tadc_dac;
  int16_t temperature;
  int16_t temp_idx;
} T_AST_TEMPERATURE_INFO;

// The version of these functions; AST_FAILED for a null pointer.
VELK_API AST_RESULT AST_CAL_get_verion(unsigned* version);
// AST_SUCCESS when the target knows the command behind a function, else AST_FAILED. The name may
// lack its "_r", and its case doesn't count.
VELK_API AST_RESULT AST_CAL_QueryAPISupported(unsigned ms_timeout, const char* func_name)
    VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_CAL_QueryAPISupported_r(int handle, unsigned ms_timeout,
                                                const char* func_name);
VELK_API AST_RESULT AST_CAL_get_chipid(unsigned ms_timeout, uint16_t* bb_chip_id,
                                       uint16_t* rf_chip_id) VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_CAL_get_chipid_r(int handle, unsigned ms_timeout, uint16_t* bb_chip_id,
                                         uint16_t* rf_chip_id);
// The capability is of AST_CAPABILITY_BIT.
VELK_API AST_RESULT AST_CAL_get_capability(unsigned ms_timeout, uint16_t* capability,
                                           uint16_t* band_support) VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_CAL_get_capability_r(int handle, unsigned ms_timeout, uint16_t* capability,
                                             uint16_t* band_support);
// `res_length` is the size of the record. With the right one, the record is 0 after a failure.
VELK_API AST_RESULT AST_GetRfCapability(unsigned ms_timeout, T_AST_RF_CAPABILITY* res,
                                        int res_length) VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_GetRfCapability_r(int handle, unsigned ms_timeout, T_AST_RF_CAPABILITY* res,
                                          int res_length);
VELK_API AST_RESULT AST_GetRfTemperature(unsigned ms_timeout, uint16_t measure_count,
                                         T_AST_RF_TEMPERATURE* res) VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_GetRfTemperature_r(int handle, unsigned ms_timeout, uint16_t measure_count,
                                           T_AST_RF_TEMPERATURE* res);
VELK_API AST_RESULT AST_GetTemperatureInfo(unsigned ms_timeout, T_AST_TEMPERATURE_INFO* res)
    VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_GetTemperatureInfo_r(int handle, unsigned ms_timeout,
                                             T_AST_TEMPERATURE_INFO* res);
VELK_API AST_RESULT AST_CAL_read_abb_reg(unsigned ms_timeout, uint16_t addr, uint16_t* val)
    VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_CAL_read_abb_reg_r(int handle, unsigned ms_timeout, uint16_t addr,
                                           uint16_t* val);
VELK_API AST_RESULT AST_CAL_write_abb_reg(unsigned ms_timeout, uint16_t addr, uint16_t val)
    VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_CAL_write_abb_reg_r(int handle, unsigned ms_timeout, uint16_t addr,
                                            uint16_t val);
VELK_API AST_RESULT AST_CAL_tl1_reset(unsigned ms_timeout) VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_CAL_tl1_reset_r(int handle, unsigned ms_timeout);
// Any value but 0 enters the mode, 0 leaves it.
VELK_API AST_RESULT AST_UBIN_MODE_SETUP(unsigned ms_timeout, const uint16_t* ubin_tdd_mode_init)
    VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_UBIN_MODE_SETUP_r(int handle, unsigned ms_timeout,
                                          const uint16_t* ubin_tdd_mode_init);

// --- Calibration. Of `pa_mode` and `agc_mode` only the lowest byte counts.

VELK_API AST_RESULT AST_CAL_afc_start(unsigned ms_timeout, uint16_t freq, uint16_t afc_dac,
                                      int pa_mode, uint16_t apc_data, uint16_t cap_id)
    VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_CAL_afc_start_r(int handle, unsigned ms_timeout, uint16_t freq,
                                        uint16_t afc_dac, int pa_mode, uint16_t apc_data,
                                        uint16_t cap_id);
VELK_API AST_RESULT AST_CAL_agc(unsigned ms_timeout, uint16_t freq, uint16_t afc_dac, int agc_mode,
                                uint8_t rf_gain, uint8_t bTracking, int8_t* rssi, uint16_t* power,
                                uint8_t* used_gain) VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_CAL_agc_r(int handle, unsigned ms_timeout, uint16_t freq, uint16_t afc_dac,
                                  int agc_mode, uint8_t rf_gain, uint8_t bTracking, int8_t* rssi,
                                  uint16_t* power, uint8_t* used_gain);
// `rssi_ex` is in eighths.
VELK_API AST_RESULT AST_CAL_agc_ex(unsigned ms_timeout, uint16_t freq, uint16_t afc_dac,
                                   int agc_mode, uint8_t rf_gain, uint8_t bTracking,
                                   int16_t* rssi_ex, uint16_t* power, uint8_t* used_gain)
    VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_CAL_agc_ex_r(int handle, unsigned ms_timeout, uint16_t freq,
                                     uint16_t afc_dac, int agc_mode, uint8_t rf_gain,
                                     uint8_t bTracking, int16_t* rssi_ex, uint16_t* power,
                                     uint8_t* used_gain);
VELK_API AST_RESULT AST_CAL_apc_start(unsigned ms_timeout, uint16_t freq, uint16_t afc_dac,
                                      int pa_mode, uint16_t apc_data, uint8_t ts_bmp,
                                      uint8_t mod_bmp) VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_CAL_apc_start_r(int handle, unsigned ms_timeout, uint16_t freq,
                                        uint16_t afc_dac, int pa_mode, uint16_t apc_data,
                                        uint8_t ts_bmp, uint8_t mod_bmp);
VELK_API AST_RESULT AST_CAL_apc_start_ex(unsigned ms_timeout, uint16_t freq, uint16_t afc_dac,
                                         int pa_mode, uint16_t apc_data, uint8_t ts_bmp,
                                         uint8_t mod_bmp, uint8_t powerfix, int8_t power)
    VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_CAL_apc_start_ex_r(int handle, unsigned ms_timeout, uint16_t freq,
                                           uint16_t afc_dac, int pa_mode, uint16_t apc_data,
                                           uint8_t ts_bmp, uint8_t mod_bmp, uint8_t powerfix,
                                           int8_t power);
VELK_API AST_RESULT AST_CAL_get_pastage(unsigned ms_timeout, uint16_t* stage) VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_CAL_get_pastage_r(int handle, unsigned ms_timeout, uint16_t* stage);
VELK_API AST_RESULT AST_CAL_get_pdmeasurement(unsigned ms_timeout, int16_t* pd) VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_CAL_get_pdmeasurement_r(int handle, unsigned ms_timeout, int16_t* pd);
VELK_API AST_RESULT AST_CAL_stop(unsigned ms_timeout) VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_CAL_stop_r(int handle, unsigned ms_timeout);

VELK_API AST_RESULT AST_RFTEST_RXOn(unsigned ms_timeout, uint16_t freq, uint8_t bOn)
    VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_RFTEST_RXOn_r(int handle, unsigned ms_timeout, uint16_t freq, uint8_t bOn);
VELK_API AST_RESULT AST_RFTEST_TXOn(unsigned ms_timeout, uint16_t freq, uint8_t bOn)
    VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_RFTEST_TXOn_r(int handle, unsigned ms_timeout, uint16_t freq, uint8_t bOn);

// --- The final test without signalling. A start resets the radio first. `cp_id` selects the
// midamble.

VELK_API AST_RESULT AST_NSFT_Start(unsigned ms_timeout, uint16_t dpch_freq, uint16_t cp_id,
                                   uint8_t dl_timeslot, int dl_code, uint8_t ul_timeslot,
                                   int ul_code, uint8_t single_end_loop_enable,
                                   uint8_t b_afc_dac_valid, uint16_t afc_dac, uint8_t loopback_type,
                                   uint8_t b_bit_pattern_allzero, int8_t ul_dpdch_pwr,
                                   uint8_t ul_ma) VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_NSFT_Start_r(int handle, unsigned ms_timeout, uint16_t dpch_freq,
                                     uint16_t cp_id, uint8_t dl_timeslot, int dl_code,
                                     uint8_t ul_timeslot, int ul_code,
                                     uint8_t single_end_loop_enable, uint8_t b_afc_dac_valid,
                                     uint16_t afc_dac, uint8_t loopback_type,
                                     uint8_t b_bit_pattern_allzero, int8_t ul_dpdch_pwr,
                                     uint8_t ul_ma);
// `extension` is a flag in its lowest byte.
VELK_API AST_RESULT AST_NSFT_Start_Ex(unsigned ms_timeout, uint16_t dpch_freq, uint16_t cp_id,
                                      uint8_t dl_timeslot, int dl_code, uint8_t ul_timeslot,
                                      int ul_code, uint8_t single_end_loop_enable,
                                      uint8_t b_afc_dac_valid, uint16_t afc_dac,
                                      uint8_t loopback_type, uint8_t b_bit_pattern_allzero,
                                      int8_t ul_dpdch_pwr, uint8_t ul_ma, int extension)
    VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_NSFT_Start_Ex_r(int handle, unsigned ms_timeout, uint16_t dpch_freq,
                                        uint16_t cp_id, uint8_t dl_timeslot, int dl_code,
                                        uint8_t ul_timeslot, int ul_code,
                                        uint8_t single_end_loop_enable, uint8_t b_afc_dac_valid,
                                        uint16_t afc_dac, uint8_t loopback_type,
                                        uint8_t b_bit_pattern_allzero, int8_t ul_dpdch_pwr,
                                        uint8_t ul_ma, int extension);
VELK_API AST_RESULT AST_NSFT_Modify(unsigned ms_timeout, int8_t ul_dpdch_pwr, uint8_t ul_tpc_step)
    VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_NSFT_Modify_r(int handle, unsigned ms_timeout, int8_t ul_dpdch_pwr,
                                      uint8_t ul_tpc_step);
VELK_API AST_RESULT AST_NSFT_GetBitCount(unsigned ms_timeout, uint32_t* total_bits,
                                         uint32_t* error_bits) VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_NSFT_GetBitCount_r(int handle, unsigned ms_timeout, uint32_t* total_bits,
                                           uint32_t* error_bits);
VELK_API AST_RESULT AST_NSFT_GetRscp(unsigned ms_timeout, int16_t* rscp) VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_NSFT_GetRscp_r(int handle, unsigned ms_timeout, int16_t* rscp);
VELK_API AST_RESULT AST_NSFT_Stop(unsigned ms_timeout) VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_NSFT_Stop_r(int handle, unsigned ms_timeout);

#endif
