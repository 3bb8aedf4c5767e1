// The blocks in which a target keeps the calibration of its LTE and NR paths: the loss of a receive
// path ("PL") and the control of the transmit power ("TPC").
//
// Their layouts are the target's. Here are only the members that tell one block from another;
// reserved bytes travel as they are. Of an array of one element only the first is known.
#ifndef VELK_MMRF_TRX_BLOCKS_H
#define VELK_MMRF_TRX_BLOCKS_H

#include "velk/types.h"

// --- V7 and V8

typedef struct MMTST_RX_PL_T1_V7_FOR_BLK_T {
  uint16_t bandIndex;
  uint32_t subbandFrequency[1];
  uint8_t reserved[1100];
} MMTST_RX_PL_T1_V7_FOR_BLK_T;

typedef struct MMTST_RX_PL_T2_V7_FOR_BLK_T {
  uint16_t bandIndex;
  uint32_t subbandFrequency[1];
  uint8_t reserved[18252];
} MMTST_RX_PL_T2_V7_FOR_BLK_T;

typedef struct MMTST_TX_TPC_V7_FOR_BLK_T {
  uint16_t bandIndex;
  uint8_t reserved_1[90];
  uint32_t subband_freq_khz[1];
  uint8_t reserved_2[356];
} MMTST_TX_TPC_V7_FOR_BLK_T;

typedef struct MMTST_RX_PL_T1_V8_FOR_BLK_T {
  uint16_t bandIndex;
  uint32_t subbandFrequency[1];
  uint8_t reserved[1356];
} MMTST_RX_PL_T1_V8_FOR_BLK_T;

typedef struct MMTST_RX_PL_T2_V8_FOR_BLK_T {
  uint16_t bandIndex;
  uint8_t reserved_1[6];
  uint32_t subbandFrequency[1];
  uint8_t reserved_2[21068];
} MMTST_RX_PL_T2_V8_FOR_BLK_T;

typedef struct MMTST_TX_TPC_V8_FOR_BLK_T {
  uint16_t bandIndex;
  uint8_t calRoomTempIdx;
  uint8_t pa_section_used;
  uint8_t pa_mode_used;
  uint8_t reserved_1[87];
  uint32_t subband_freq_khz[1];
  uint8_t reserved_2[356];
} MMTST_TX_TPC_V8_FOR_BLK_T;

// --- V9. The "V9R" and "PD_EXT1" forms are those of the MRx10 functions.

typedef struct MMTST_RX_PL_BS_V9_FOR_BLK_T {
  uint16_t bandIndex;
  uint32_t base_rf_route;
  uint32_t subbandFrequency[16];
  uint8_t path_loss[1040];
} MMTST_RX_PL_BS_V9_FOR_BLK_T;

// What another synthesizer adds to the base loss: in the low, middle and high bands, and in those
// of CB and LAA.
typedef struct MMTST_RX_PL_SX_OFFSET_LMHB_PATH_V9_T {
  uint8_t sub_freq_idx[1];
  uint8_t reserved[31];
} MMTST_RX_PL_SX_OFFSET_LMHB_PATH_V9_T;

typedef struct MMTST_RX_PL_SX_OFFSET_LMHB_GROUP_V9_T {
  uint16_t band_index;
  uint8_t reserved[2];
  MMTST_RX_PL_SX_OFFSET_LMHB_PATH_V9_T sx_offset_path[3];
} MMTST_RX_PL_SX_OFFSET_LMHB_GROUP_V9_T;

typedef struct MMTST_RX_PL_SX_OFFSET_CB_LAA_PATH_V9_T {
  uint8_t sub_freq_idx[2];
  uint8_t reserved[54];
} MMTST_RX_PL_SX_OFFSET_CB_LAA_PATH_V9_T;

typedef struct MMTST_RX_PL_SX_OFFSET_CB_LAA_GROUP_V9_T {
  uint16_t band_index;
  uint16_t cid;
  MMTST_RX_PL_SX_OFFSET_CB_LAA_PATH_V9_T sx_offset_path[3];
} MMTST_RX_PL_SX_OFFSET_CB_LAA_GROUP_V9_T;

typedef struct MMTST_TX_TPC_V9_FOR_BLK_T {
  uint16_t bandIndex;
  uint8_t calRoomTempIdx;
  uint8_t pa_section_used;
  uint8_t pa_mode_used;
  uint8_t reserved;
  uint8_t pa_table[80];
  uint8_t coupler_table[6];
  uint32_t subband_freq_khz[16];
  uint8_t compensation[296];
} MMTST_TX_TPC_V9_FOR_BLK_T;

typedef struct MMTST_TX_TPC_V9R_FOR_BLK_T {
  uint16_t bandIndex;
  uint8_t calRoomTempIdx;
  uint8_t pa_section_used;
  uint8_t pa_mode_used;
  uint8_t reserved;
  uint8_t pa_table[80];
  uint8_t coupler_table[22];
  uint32_t subband_freq_khz[16];
  uint8_t compensation[344];
} MMTST_TX_TPC_V9R_FOR_BLK_T;

// --- V9, for each car kit

typedef struct MMTST_LTE_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_T {
  uint16_t band;
  uint8_t switch_cal;
  uint8_t reserved[123];
} MMTST_LTE_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_T;

typedef MMTST_LTE_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_T
    MMTST_NR_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_T;

typedef struct MMTST_LTE_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_PD_EXT1_T {
  uint16_t band;
  uint8_t switch_cal;
  uint8_t reserved[153];
} MMTST_LTE_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_PD_EXT1_T;

typedef MMTST_LTE_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_PD_EXT1_T
    MMTST_NR_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_PD_EXT1_T;

typedef struct MMTST_VELK_RX_CARKIT_CALDATA_T {
  uint16_t band_index;
  uint32_t subband_frequency[16];
  uint8_t reserved[476];
} MMTST_VELK_RX_CARKIT_CALDATA_T;

typedef struct MMTST_VELK_RX_CARKIT_CALDATA_V9R_T {
  uint16_t band_index;
  uint32_t subband_frequency[16];
  uint8_t reserved[136];
} MMTST_VELK_RX_CARKIT_CALDATA_V9R_T;

// --- Those that only the "Multi" functions move

typedef struct MMTST_TX_TPC_CYS1_FOR_BLK_T {
  uint8_t reserved[268];
} MMTST_TX_TPC_CYS1_FOR_BLK_T;

typedef struct MMTST_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_CYS1_T {
  uint8_t reserved[152];
} MMTST_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_CYS1_T;

typedef struct MMTST_EN_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_T {
  uint8_t reserved[128];
} MMTST_EN_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_T;

typedef struct MMTST_EN_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_PD_EXT1_T {
  uint8_t reserved[156];
} MMTST_EN_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_PD_EXT1_T;

typedef struct MMTST_RX_PL_BS_CYS1_FOR_BLK_T {
  uint8_t reserved[1028];
} MMTST_RX_PL_BS_CYS1_FOR_BLK_T;

typedef struct MMTST_VELK_RX_CARKIT_CALDATA_CYS1_T {
  uint8_t reserved[136];
} MMTST_VELK_RX_CARKIT_CALDATA_CYS1_T;

#endif
