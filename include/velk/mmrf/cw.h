// Continuous waves of the LTE and the NR radio.
#ifndef VELK_MMRF_CW_H
#define VELK_MMRF_CW_H

#include "velk/mmrf/types.h"

// Which member of a union holds the values of a receiver: "sc" for a single carrier, or "gbg", gain
// by gain.
typedef enum MMTST_RX_STRUCTURE_TYPE_E VELK_ENUM {
  MMTST_RX_STRUCTURE_TYPE_SC = 0,
  MMTST_RX_STRUCTURE_TYPE_GBG = 1,
} MMTST_RX_STRUCTURE_TYPE_E;

typedef enum MMTST_RX_PARTIAL_ON_PATH_E VELK_ENUM {
  MMTST_RX_PARTIAL_ON_PATH0 = 0,
  MMTST_RX_PARTIAL_ON_PATH1 = 1,
} MMTST_RX_PARTIAL_ON_PATH_E;

// In kHz, from -540 to 540 in steps of 90.
typedef enum MMTST_TTG_FERQ_OFFSET_E VELK_ENUM {
  // The only offset with a name. The others are passed as their number of kHz, so 90 means 90 kHz
  // and not an index; 13 values fit the range.
  MMTST_TTG_FERQ_OFFSET_ZERO = 0,
} MMTST_TTG_FERQ_OFFSET_E;

typedef enum MMTST_AFC_DATA_TYPE_E VELK_ENUM {
  MMTST_AFC_DATA_TYPE_USED_CAL_RESULT = 0,
  MMTST_AFC_DATA_TYPE_USED_UI_SETTING = 1,
} MMTST_AFC_DATA_TYPE_E;

typedef struct MMRfTestCmd_En_SartTxCwToneV7 {
  MMTST_RAT_E rat;
  uint16_t band;
  uint16_t routeidx;
  uint16_t afcdac;
  int16_t txPowerValue;
  uint32_t ul_freq_khz;
  uint32_t agg_bw_khz;
  MMTST_TTG_FERQ_OFFSET_E ul_freq_offset;
  MMTST_AFC_DATA_TYPE_E afcDataType;
} MMRfTestCmd_En_SartTxCwToneV7;

typedef struct MMRfRxLnaModesSc {
  uint8_t elna_mode[2];
  uint8_t ilna_mode[2];
} MMRfRxLnaModesSc;

// Only `ilna_mode` gets a second dimension here; `elna_mode` stays at one value for each of its
// two places. The arms therefore differ in size, 4 bytes against 6, and have to be filled field by
// field.
typedef struct MMRfRxLnaModesGbg {
  uint8_t elna_mode[2];
  uint8_t ilna_mode[2][2];
} MMRfRxLnaModesGbg;

typedef struct MMRfRxGainsSc {
  int16_t rf_gain[2];
  int16_t digital_gain[2];
} MMRfRxGainsSc;

typedef struct MMRfRxGainsGbg {
  uint8_t rf_gain_idx[2][2];
  int16_t rf_gain[2][2];
  int16_t digital_gain[2][2];
} MMRfRxGainsGbg;

// The answer to the gain query and the input of the V7 and V8 RSSI requests share this type, so
// gains that were read can be assigned to the next request as a whole. The arms overlap:
// `sc.rf_gain` lies on the four bytes of `gbg.rf_gain_idx`, so reading the wrong arm turns indices
// into gains.
typedef union MMRfRxGains {
  MMRfRxGainsSc sc;
  MMRfRxGainsGbg gbg;
} MMRfRxGains;

typedef struct MMRfTestCmd_En_GetRxGainInfoV7 {
  MMTST_RAT_E rat;
  MMTST_PWR_MODE_E powermode;
  // Says which arm of `input` is filled. The result names its own arm in `rx_struct_type`.
  MMTST_RX_STRUCTURE_TYPE_E rxInfoType;
  union {
    MMRfRxLnaModesSc sc;
    MMRfRxLnaModesGbg gbg;
  } input;
} MMRfTestCmd_En_GetRxGainInfoV7;

typedef struct MMRfTestResult_En_GetRxGainInfoV7 {
  int16_t dl_power;
  uint32_t rx_struct_type;  // one of MMTST_RX_STRUCTURE_TYPE_E
  MMRfRxGains output;
} MMRfTestResult_En_GetRxGainInfoV7;

typedef struct MMRfTestCmd_En_RssiV7 {
  MMTST_RAT_E rat;
  MMTST_PWR_MODE_E powermode;
  uint32_t dl_freq[5];
  uint16_t band;
  uint16_t routeidx;  // from 512 on, a whole route gives its gains one by one
  // A switch of its own is needed because `partialon_path` has no value for "none": a zeroed field
  // there reads as path 0.
  uint8_t is_partialon;
  uint8_t num_freq;
  MMTST_RX_PARTIAL_ON_PATH_E partialon_path;
  MMRfRxGains input;
} MMRfTestCmd_En_RssiV7;

// Has the fields of the V7 request in the same order, with the flags added behind `input`. Like V7
// it has no field for the structure type, so the arm of `input` has to agree with the route.
typedef struct MMRfTestCmd_En_RssiV8 {
  MMTST_RAT_E rat;
  MMTST_PWR_MODE_E powermode;
  uint32_t dl_freq[5];
  uint16_t band;
  uint16_t routeidx;
  uint8_t is_partialon;
  uint8_t num_freq;
  MMTST_RX_PARTIAL_ON_PATH_E partialon_path;
  MMRfRxGains input;
  uint8_t is_ghl_using_flag[2];
  uint8_t is_bypass_pathloss_flag;
} MMRfTestCmd_En_RssiV8;

typedef struct MMRfRssiSc {
  // The first index is that of the frequency: `rssi[2]` belongs to `dl_freq[2]` of the result.
  int16_t rssi[5][2];
  uint8_t elna_mode[2];
  uint8_t ilna_mode[2];
} MMRfRssiSc;

typedef struct MMRfRssiGbg {
  int16_t rssi[5][2][2];
  uint8_t elna_mode[2];
  uint8_t ilna_mode[2][2];
} MMRfRssiGbg;

// Read `rx_struct_type` before touching `output`, and let `num_freq` bound the loops over
// `dl_freq` and `rssi`, which have room for five frequencies.
typedef struct MMRfTestResult_En_RssiV7 {
  uint8_t num_freq;
  uint32_t rx_struct_type;
  uint32_t dl_freq[5];
  union {
    MMRfRssiSc sc;
    MMRfRssiGbg gbg;
  } output;
} MMRfTestResult_En_RssiV7;
// The result didn't change with V8, so code that evaluates a V7 result serves both.
typedef MMRfTestResult_En_RssiV7 MMRfTestResult_En_RssiV8;

typedef struct MMRfTestCmd_En_SartCwContRxV7 {
  MMTST_RAT_E rat;
  MMTST_PWR_MODE_E powermode;
  uint32_t bw;
  uint16_t band;
  uint16_t routeidx;
  uint8_t is_partialon;
  MMTST_RX_PARTIAL_ON_PATH_E partialon_path;
  // Not a MMRfRxGains, since continuous reception takes no digital gain. Gains from the query
  // can't be assigned whole; copy `rf_gain`, and for "gbg" `rf_gain_idx` too.
  union {
    struct {
      int16_t rf_gain[2];
    } sc;
    struct {
      uint8_t rf_gain_idx[2][2];
      int16_t rf_gain[2][2];
    } gbg;
  } input;
  uint32_t dl_freq;
} MMRfTestCmd_En_SartCwContRxV7;

// Takes the radio by itself, the same value that the requests for the tone and for continuous
// reception have in `rat`.
VELK_API VELK_RESULT VELK_MMRf_EN_TestStop_V7_r(int handle, uint32_t ms_timeout, MMTST_RAT_E rat);
VELK_API VELK_RESULT VELK_MMRf_EN_StartSingleToneTx_V7_r(int handle, uint32_t ms_timeout,
                                                         const MMRfTestCmd_En_SartTxCwToneV7* req);
VELK_API VELK_RESULT VELK_MMRf_EN_FetchTxPdValue_V7_r(int handle, uint32_t ms_timeout,
                                                      MMTST_RAT_E rat, int16_t* value);
VELK_API VELK_RESULT VELK_MMRf_EN_GetRxGainInfo_V7_r(int handle, uint32_t ms_timeout,
                                                     const MMRfTestCmd_En_GetRxGainInfoV7* req,
                                                     MMRfTestResult_En_GetRxGainInfoV7* result);
VELK_API VELK_RESULT VELK_MMRf_EN_Rssi_V7_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_En_RssiV7* req,
                                            MMRfTestResult_En_RssiV7* result);
VELK_API VELK_RESULT VELK_MMRf_EN_Rssi_V8_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_En_RssiV8* req,
                                            MMRfTestResult_En_RssiV8* result);
VELK_API VELK_RESULT VELK_MMRf_EN_ContRx_V7_r(int handle, uint32_t ms_timeout,
                                              const MMRfTestCmd_En_SartCwContRxV7* req);

#endif
