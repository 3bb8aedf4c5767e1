// Lists that the TD-SCDMA radio runs by itself: the calibration over many frequencies (FHC), and
// the final test in list mode.
#ifndef VELK_TDSCDMA_LISTS_H
#define VELK_TDSCDMA_LISTS_H

#include "velk/tdscdma/tests.h"

// --- FHC. A list whose count is 0 may be null. Of modes only the lowest byte counts.

typedef struct T_AST_FHC_START {
  uint8_t freq_num;  // up to 30
  const uint16_t* freq_list;
  uint8_t agc_freq_retune_num;
  uint8_t agc_step_num;  // up to 3
  const int32_t* agc_mode_list;
  uint8_t apc_freq_retune_num;
  uint8_t apc_step_num;  // up to 12, of both lists behind it
  const int32_t* pa_mode_list;
  const uint16_t* apc_data_list;
} T_AST_FHC_START;

typedef struct T_AST_FHC_START_EX {
  uint8_t freq_num;  // up to 40
  const uint16_t* freq_list;
  uint8_t agc_freq_retune_num;
  uint8_t agc_step_num;  // of both lists behind it: up to 9, for AST_FHC_start_ex3 up to 32
  const int32_t* agc_mode_list;
  const uint8_t* rf_gain_list;
  uint8_t apc_freq_retune_num;
  uint8_t pow_step_num;  // up to 12
  const int8_t* pow_list;
} T_AST_FHC_START_EX;

// The target decides how many values there are: have room for 90, for AST_FHC_get_result_ex 360.
typedef struct T_AST_FHC_RESULT {
  int16_t* rssi_list;
} T_AST_FHC_RESULT;

// Have room for 360 values in each list.
typedef struct T_AST_FHC_RESULT_EX2 {
  uint8_t freq_num;
  uint8_t agc_step_num;
  uint8_t pow_step_num;
  int16_t* rssi_list;      // agc_step_num * freq_num values
  int16_t* pd_value_list;  // pow_step_num * freq_num values
} T_AST_FHC_RESULT_EX2;

VELK_API AST_RESULT AST_FHC_start(unsigned ms_timeout, const T_AST_FHC_START* req)
    VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_FHC_start_r(int handle, unsigned ms_timeout, const T_AST_FHC_START* req);
VELK_API AST_RESULT AST_FHC_start_ex(unsigned ms_timeout, const T_AST_FHC_START_EX* req)
    VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_FHC_start_ex_r(int handle, unsigned ms_timeout,
                                       const T_AST_FHC_START_EX* req);
VELK_API AST_RESULT AST_FHC_start_ex2(unsigned ms_timeout, const T_AST_FHC_START_EX* req)
    VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_FHC_start_ex2_r(int handle, unsigned ms_timeout,
                                        const T_AST_FHC_START_EX* req);
VELK_API AST_RESULT AST_FHC_start_ex3(unsigned ms_timeout, const T_AST_FHC_START_EX* req)
    VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_FHC_start_ex3_r(int handle, unsigned ms_timeout,
                                        const T_AST_FHC_START_EX* req);
// While the list runs it gives AST_FAILED, and `done` is 0.
VELK_API AST_RESULT AST_FHC_check(unsigned ms_timeout, uint8_t* done) VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_FHC_check_r(int handle, unsigned ms_timeout, uint8_t* done);
VELK_API AST_RESULT AST_FHC_get_result(unsigned ms_timeout, T_AST_FHC_RESULT* res)
    VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_FHC_get_result_r(int handle, unsigned ms_timeout, T_AST_FHC_RESULT* res);
VELK_API AST_RESULT AST_FHC_get_result_ex(unsigned ms_timeout, T_AST_FHC_RESULT* res)
    VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_FHC_get_result_ex_r(int handle, unsigned ms_timeout, T_AST_FHC_RESULT* res);
VELK_API AST_RESULT AST_FHC_get_result_ex2_r(int handle, unsigned ms_timeout,
                                             T_AST_FHC_RESULT_EX2* res);

// --- List mode

typedef struct T_AST_LIST_MODE_SEGMENT {
  uint32_t freq_num;  // up to 2
  uint16_t uarfcn[2];
  uint8_t b_stage1_valid;
  uint8_t b_stage2_valid;
  uint8_t b_stage3_valid;
  struct {
    uint32_t subfn_length;
    uint32_t ul_pwr;
    uint32_t ul_code;
    uint8_t timeslot;
    uint16_t sync_freq;
  } sync_info;
  struct {
    uint32_t subfn_length;
    uint32_t dl_rscp;
    uint32_t dl_timeslot_stage1;
    uint32_t dl_code_stage1;
    uint32_t ul_timeslot_stage1;
    uint32_t ul_code_stage1;
    uint32_t ul_pwr;
  } stage1_info;
  struct {
    uint32_t subfn_length;
    uint32_t dl_rscp[3];
    uint32_t dl_timeslot_stage1;
    uint32_t dl_code_stage1;
    uint8_t ul_timeslot_stage2;
    uint32_t ul_code_stage1;
    uint32_t ul_pwr;
  } stage2_info;
  struct {
    uint32_t subfn_length;
    uint8_t ul_timeslot_stage1;
    uint32_t ul_code_stage3;
  } stage3_info;
} T_AST_LIST_MODE_SEGMENT;

typedef struct T_AST_LIST_MODE_START {
  uint16_t cp_id;  // selects the midamble
  uint8_t dl_k;
  uint8_t ul_k;
  uint32_t switch_band_timedelay;
  uint8_t b_afc_dac_valid;
  uint16_t afc_dac;
  T_AST_LIST_MODE_SEGMENT segment[1];
} T_AST_LIST_MODE_START;

typedef struct T_AST_LIST_MODE_GETBER_RES {
  uint32_t total_bits[2];
  uint32_t error_bits[2];
  int16_t rscp[2][3];
} T_AST_LIST_MODE_GETBER_RES;

// Resets the radio first, and returns when the list has run.
VELK_API AST_RESULT AST_LIST_MODE_start(unsigned ms_timeout, const T_AST_LIST_MODE_START* req,
                                        T_AST_LIST_MODE_GETBER_RES* res) VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_LIST_MODE_start_r(int handle, unsigned ms_timeout,
                                          const T_AST_LIST_MODE_START* req,
                                          T_AST_LIST_MODE_GETBER_RES* res);

#endif
