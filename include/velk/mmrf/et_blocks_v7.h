// The data of one block of envelope tracking (ET), V7.
//
// There are three layouts. V7_2 adds de-trough values to what the lab has tuned, and moves the gain
// indices into the results; V7_3 compensates the amplifier's gain for each sub-band.
#ifndef VELK_MMRF_ET_BLOCKS_V7_H
#define VELK_MMRF_ET_BLOCKS_V7_H

#include "velk/mmrf/dpd_v7.h"

// --- What a calibration starts from: the power control, and what the lab has tuned ("labk")

typedef struct MMET_VELK_PA_LEVHANDLE {
  uint16_t prf;
  uint16_t pa_gain;
} MMET_VELK_PA_LEVHANDLE;

typedef struct MMET_BLK_TPC_CAL_DATA_T {
  MMET_VELK_PA_LEVHANDLE pa_level_handle[2];
  MMETDPD_VELK_TPC_PA_COMP pa_sb_comp;
} MMET_BLK_TPC_CAL_DATA_T;

typedef struct MMET_VELK_GC_SUBBAND_T {
  int8_t gaincomp_db[2];
} MMET_VELK_GC_SUBBAND_T;

typedef struct MMET_VELK_LAB_GC_INI_T {
  MMET_VELK_GC_SUBBAND_T gaincomp_db_subband[8];
} MMET_VELK_LAB_GC_INI_T;

typedef struct MMET_VELK_GROUP_DELAY_SET_T {
  int16_t group_delay[34];
} MMET_VELK_GROUP_DELAY_SET_T;

typedef struct MMET_VELK_GROUP_DELAY_SUBBAND_T {
  MMET_VELK_GROUP_DELAY_SET_T group_delay_set[2];
} MMET_VELK_GROUP_DELAY_SUBBAND_T;

typedef struct MMET_VELK_LAB_DELAY_INI_T {
  MMET_VELK_GROUP_DELAY_SUBBAND_T group_delay_subband[8];
} MMET_VELK_LAB_DELAY_INI_T;

typedef struct MMET_VELK_TXRF_GAIN_IDX_SUBBAND_T {
  uint8_t txrf_gain_idx[2];
} MMET_VELK_TXRF_GAIN_IDX_SUBBAND_T;

typedef struct MMET_VELK_LAB_RFGAINIDX_INI_T {
  MMET_VELK_TXRF_GAIN_IDX_SUBBAND_T txrf_gain_idx_subband[8];
} MMET_VELK_LAB_RFGAINIDX_INI_T;

typedef struct MMET_BLK_LABK_INFO_T {
  uint8_t rg_la_zero_bw[8];
  MMET_VELK_LAB_GC_INI_T gainComp;
  MMET_VELK_LAB_DELAY_INI_T group_delay;
  MMET_VELK_LAB_RFGAINIDX_INI_T rf_gain_index;
  uint32_t etdpd_alg_param_0[8];
  uint32_t etdpd_alg_param_1[8];
} MMET_BLK_LABK_INFO_T;

typedef struct MMET_BLK_INI_INFO_T {
  MMET_BLK_TPC_CAL_DATA_T fack_tpc_result;
  MMET_BLK_LABK_INFO_T labk_result;
} MMET_BLK_INI_INFO_T;

typedef struct MMET_BLK_INI_INFO_T_Ext {
  MMET_BLK_TPC_CAL_DATA_T fack_tpc_result;
  MMET_BLK_LABK_INFO_T labk_result;
  int16_t tr_value_subband[8];
  int16_t tr_value_edge[3][2];
} MMET_BLK_INI_INFO_T_Ext;

typedef struct MMET_DETROUGH_SUBBAND_INFO_T {
  uint16_t detrough[2];
} MMET_DETROUGH_SUBBAND_INFO_T;

typedef struct MMET_DETROUGH_INFO_T {
  MMET_DETROUGH_SUBBAND_INFO_T detrough_subband[8];
} MMET_DETROUGH_INFO_T;

typedef struct MMET_BLK_LABK_INFO_V7_2_T {
  uint8_t rg_la_zero_bw[8];
  MMET_VELK_LAB_GC_INI_T gainComp;
  MMET_VELK_LAB_DELAY_INI_T group_delay;
  MMET_DETROUGH_INFO_T detrough;
  uint32_t etdpd_alg_param_0[8];
  uint32_t etdpd_alg_param_1[8];
} MMET_BLK_LABK_INFO_V7_2_T;

typedef struct MMET_BLK_INI_INFO_V7_2_T {
  MMET_BLK_TPC_CAL_DATA_T fack_tpc_result;
  MMET_BLK_LABK_INFO_V7_2_T labk_result;
  int16_t tr_value_subband[8];
  int16_t tr_value_edge[3][2];
} MMET_BLK_INI_INFO_V7_2_T;

typedef struct MMET_PA_GAIN_COMPENSATION_SUBBAND_T {
  int16_t pa_gain_sub_comp_lut[2];
} MMET_PA_GAIN_COMPENSATION_SUBBAND_T;

typedef struct MMET_PA_GAIN_COMPENSATION_T {
  MMET_PA_GAIN_COMPENSATION_SUBBAND_T pa_gain_sub_comp_subband[16];
} MMET_PA_GAIN_COMPENSATION_T;

typedef struct MMETDPD_VELK_TPC_PA_COMP_V7_3_T {
  MMET_PA_GAIN_COMPENSATION_T pa_sub_compensate_value;
  int16_t pa_temp_compensate_value[8];
} MMETDPD_VELK_TPC_PA_COMP_V7_3_T;

typedef struct MMET_BLK_TPC_CAL_DATA_V7_3_T {
  MMET_VELK_PA_LEVHANDLE pa_level_handle[2];
  MMETDPD_VELK_TPC_PA_COMP_V7_3_T pa_sb_comp;
} MMET_BLK_TPC_CAL_DATA_V7_3_T;

typedef struct MMET_BLK_INI_INFO_V7_3_T {
  MMET_BLK_TPC_CAL_DATA_V7_3_T fack_tpc_result;
  MMET_BLK_LABK_INFO_V7_2_T labk_result;
  int16_t tr_value_subband[8];
  int16_t tr_value_edge[3][2];
} MMET_BLK_INI_INFO_V7_3_T;

// --- What it finds in the factory ("fack"). The "ALL" forms have the lab's data too.

typedef struct MMET_VELK_PATH_DELAY_SET_T {
  int8_t pathdelay[6];
} MMET_VELK_PATH_DELAY_SET_T;

typedef struct MMET_VELK_PATH_DELAY_SUBBAND_T {
  MMET_VELK_PATH_DELAY_SET_T pathdelay_set[2];
} MMET_VELK_PATH_DELAY_SUBBAND_T;

typedef struct MMET_VELK_VPALUT_SET_T {
  uint8_t vpalut[16];
} MMET_VELK_VPALUT_SET_T;

typedef struct MMET_VELK_VPALUT_SUBBAND_T {
  MMET_VELK_VPALUT_SET_T vpalut_set[2];
} MMET_VELK_VPALUT_SUBBAND_T;

typedef struct MMET_VELK_POUT_SUBBAND_T {
  int16_t poutmax[2];
} MMET_VELK_POUT_SUBBAND_T;

typedef struct MMET_DPD_VELK_LUT_SUBBAND_T {
  MMETDPD_DEPTH_T etdpd_lut[2];
} MMET_DPD_VELK_LUT_SUBBAND_T;

typedef struct MMET_BLK_FAC_CAL_DATA_T {
  MMET_VELK_PATH_DELAY_SUBBAND_T pathdelay_subband[8];
  MMET_VELK_VPALUT_SUBBAND_T vpalut_subband[8];
  MMET_VELK_POUT_SUBBAND_T poutmax_subband[8];
  MMET_DPD_VELK_LUT_SUBBAND_T etdpd_subband[8];
  int16_t tr_value_subband[8];
} MMET_BLK_FAC_CAL_DATA_T;

typedef struct MMET_BLK_BAND_EDGE_CBW_T {
  MMET_DPD_VELK_LUT_SUBBAND_T etdpdd_lut_edge_bw[2];
  int16_t tr_value_edge[2];
} MMET_BLK_BAND_EDGE_CBW_T;

typedef struct MMET_BLK_FAC_CAL_DATA_EDGE_T {
  MMET_BLK_BAND_EDGE_CBW_T et_cal_data_edge_bw[3];
} MMET_BLK_FAC_CAL_DATA_EDGE_T;

typedef struct MMET_BLK_PARTIAL_CAL_DATA_T {
  MMET_BLK_FAC_CAL_DATA_T fack_lut_result;
  MMET_BLK_FAC_CAL_DATA_EDGE_T fack_edge_result;
  MMET_BLK_TPC_CAL_DATA_T fack_tpc_result;
} MMET_BLK_PARTIAL_CAL_DATA_T;

typedef struct MMET_BLK_ALL_CAL_DATA_T {
  MMET_BLK_LABK_INFO_T labk_result;
  MMET_BLK_FAC_CAL_DATA_T fack_lut_result;
  MMET_BLK_FAC_CAL_DATA_EDGE_T fack_edge_result;
  MMET_BLK_TPC_CAL_DATA_T fack_tpc_result;
} MMET_BLK_ALL_CAL_DATA_T;

typedef struct MMET_BLK_PARTIAL_CAL_DATA_V7_2_T {
  MMET_BLK_FAC_CAL_DATA_T fack_lut_result;
  MMET_BLK_FAC_CAL_DATA_EDGE_T fack_edge_result;
  MMET_BLK_TPC_CAL_DATA_T fack_tpc_result;
  MMET_VELK_LAB_RFGAINIDX_INI_T rf_gain_index;
} MMET_BLK_PARTIAL_CAL_DATA_V7_2_T;

typedef struct MMET_BLK_ALL_CAL_DATA_V7_2_T {
  MMET_BLK_LABK_INFO_V7_2_T labk_result;
  MMET_BLK_FAC_CAL_DATA_T fack_lut_result;
  MMET_BLK_FAC_CAL_DATA_EDGE_T fack_edge_result;
  MMET_BLK_TPC_CAL_DATA_T fack_tpc_result;
  MMET_VELK_LAB_RFGAINIDX_INI_T rf_gain_index;
} MMET_BLK_ALL_CAL_DATA_V7_2_T;

typedef struct MMET_BLK_PARTIAL_CAL_DATA_V7_3_T {
  MMET_BLK_FAC_CAL_DATA_T fack_lut_result;
  MMET_BLK_FAC_CAL_DATA_EDGE_T fack_edge_result;
  MMET_BLK_TPC_CAL_DATA_V7_3_T fack_tpc_result;
  MMET_VELK_LAB_RFGAINIDX_INI_T rf_gain_index;
} MMET_BLK_PARTIAL_CAL_DATA_V7_3_T;

typedef struct MMET_BLK_ALL_CAL_DATA_V7_3_T {
  MMET_BLK_LABK_INFO_V7_2_T labk_result;
  MMET_BLK_FAC_CAL_DATA_T fack_lut_result;
  MMET_BLK_FAC_CAL_DATA_EDGE_T fack_edge_result;
  MMET_BLK_TPC_CAL_DATA_V7_3_T fack_tpc_result;
  MMET_VELK_LAB_RFGAINIDX_INI_T rf_gain_index;
} MMET_BLK_ALL_CAL_DATA_V7_3_T;

#endif
