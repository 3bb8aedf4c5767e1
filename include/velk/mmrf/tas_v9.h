// Writing and reading the calibration of each car kit, V9.
//
// Indicator n says where item n belongs. The transmit items of LTE and NR are laid out alike. A
// count beyond its array gives VELK_INVALID_ARGUMENTS, a write of more than 61,440 bytes, the whole
// tables of indicators included, VELK_INTERNAL_DB_ERROR. The status text needn't end in a zero.
#ifndef VELK_MMRF_TAS_V9_H
#define VELK_MMRF_TAS_V9_H

#include "velk/mmrf/trx_blocks.h"
#include "velk/mmrf/types.h"

typedef struct MMTST_VELK_SET_GET_TX_CARKIT_IND_T {
  uint8_t carkit_idx;
  uint8_t bw_idx;
  uint16_t base_comp_index;
} MMTST_VELK_SET_GET_TX_CARKIT_IND_T;

typedef struct MMTST_VELK_SET_GET_RX_CARKIT_IND_T {
  uint8_t band_idx;
  uint16_t base_comp_index;
} MMTST_VELK_SET_GET_RX_CARKIT_IND_T;

typedef struct MMRfTestCmd_En_Get_Tas_CalData_V9 {
  MMTST_RAT_E rat;
  uint16_t tx_tas_raw_data_num;
  uint16_t rx_tas_raw_data_num;
  MMTST_VELK_SET_GET_TX_CARKIT_IND_T tx_ind[468];
  MMTST_VELK_SET_GET_RX_CARKIT_IND_T rx_ind[108];
} MMRfTestCmd_En_Get_Tas_CalData_V9;

typedef struct MMRfTestCmd_En_Get_Tas_CalData_V9_Confirm {
  char status_code[128];
  MMTST_LTE_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_T tx_data[468];
  MMTST_VELK_RX_CARKIT_CALDATA_T rx_data[108];
} MMRfTestCmd_En_Get_Tas_CalData_V9_Confirm;

typedef struct MMRfTestCmd_En_Set_Tas_CalData_V9 {
  MMTST_RAT_E rat;
  uint16_t tx_tas_raw_data_num;
  uint16_t rx_tas_raw_data_num;
  MMTST_VELK_SET_GET_TX_CARKIT_IND_T tx_ind[468];
  MMTST_VELK_SET_GET_RX_CARKIT_IND_T rx_ind[108];
  MMTST_LTE_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_T tx_data[468];
  MMTST_VELK_RX_CARKIT_CALDATA_T rx_data[108];
} MMRfTestCmd_En_Set_Tas_CalData_V9;

typedef struct MMRfTestCmd_En_Set_Tas_CalData_V9_Confirm {
  char status_code[128];
} MMRfTestCmd_En_Set_Tas_CalData_V9_Confirm;

VELK_API VELK_RESULT VELK_MMRf_EN_SetTasSetting_V9_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_En_Set_Tas_CalData_V9* req,
    MMRfTestCmd_En_Set_Tas_CalData_V9_Confirm* cnf);
VELK_API VELK_RESULT VELK_MMRf_EN_GetTasSetting_V9_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_En_Get_Tas_CalData_V9* req,
    MMRfTestCmd_En_Get_Tas_CalData_V9_Confirm* cnf);

// --- MRx10

typedef struct MMTST_VELK_SET_GET_TX_CARKIT_IND_V9R_T {
  uint8_t carkit_idx;
  uint8_t bw_idx;
  uint16_t base_comp_index;
} MMTST_VELK_SET_GET_TX_CARKIT_IND_V9R_T;

typedef struct MMTST_VELK_SET_GET_RX_CARKIT_IND_V9R_T {
  uint8_t band_idx;
  uint16_t base_comp_index;
} MMTST_VELK_SET_GET_RX_CARKIT_IND_V9R_T;

typedef struct MMRfTestCmd_En_Get_Tas_CalData_V9r {
  MMTST_RAT_E rat;
  uint16_t tx_tas_raw_data_num;
  uint16_t rx_tas_raw_data_num;
  MMTST_VELK_SET_GET_TX_CARKIT_IND_V9R_T tx_ind[375];
  MMTST_VELK_SET_GET_RX_CARKIT_IND_V9R_T rx_ind[286];
} MMRfTestCmd_En_Get_Tas_CalData_V9r;

typedef struct MMRfTestCmd_En_Get_Tas_CalData_V9r_Confirm {
  char status_code[128];
  MMTST_LTE_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_PD_EXT1_T tx_data[375];
  MMTST_VELK_RX_CARKIT_CALDATA_V9R_T rx_data[286];
} MMRfTestCmd_En_Get_Tas_CalData_V9r_Confirm;

typedef struct MMRfTestCmd_En_Set_Tas_CalData_V9r {
  MMTST_RAT_E rat;
  uint16_t tx_tas_raw_data_num;
  uint16_t rx_tas_raw_data_num;
  MMTST_VELK_SET_GET_TX_CARKIT_IND_V9R_T tx_ind[375];
  MMTST_VELK_SET_GET_RX_CARKIT_IND_V9R_T rx_ind[286];
  MMTST_LTE_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_PD_EXT1_T tx_data[375];
  MMTST_VELK_RX_CARKIT_CALDATA_V9R_T rx_data[286];
} MMRfTestCmd_En_Set_Tas_CalData_V9r;

typedef MMRfTestCmd_En_Set_Tas_CalData_V9_Confirm MMRfTestCmd_En_Set_Tas_CalData_V9r_Confirm;

VELK_API VELK_RESULT VELK_MMRf_EN_SetTasSetting_MRx10_V9_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_En_Set_Tas_CalData_V9r* req,
    MMRfTestCmd_En_Set_Tas_CalData_V9r_Confirm* cnf);
VELK_API VELK_RESULT VELK_MMRf_EN_GetTasSetting_MRx10_V9_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_En_Get_Tas_CalData_V9r* req,
    MMRfTestCmd_En_Get_Tas_CalData_V9r_Confirm* cnf);

#endif
