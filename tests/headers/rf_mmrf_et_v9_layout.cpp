#include "velk/mmrf/et_v9.h"

static_assert(sizeof(MMET_BW_INFO_V9_T) == 12);
static_assert(sizeof(MMET_FAC_CAL_INFO_V9_T) == 44);
static_assert(sizeof(MMET_CAL_CONTROL_DATA_V9_T) == 1316);
static_assert(sizeof(MMET_ETM_VPA_CONFIG_V9_T) == 11);
static_assert(sizeof(MMET_TPC_CAL_DATA_V9_T) == 78);
static_assert(sizeof(MMET_CAL_DATA_V9_T) == 1344);
static_assert(sizeof(MMET_FAC_CAL_INFO_V99R_T) == 44);
static_assert(sizeof(MMET_CAL_CONTROL_DATA_V99R_T) == 616);
static_assert(sizeof(MMET_ETM_VPA_CONFIG_V99R_T) == 6);
static_assert(sizeof(MMET_TPC_CAL_DATA_V99R_T) == 94);
static_assert(sizeof(MMET_FAC_CAL_DATA_V99R_T) == 640);
static_assert(sizeof(MMET_TUNING_DATABASE_V99R2_T) == 1884);
static_assert(sizeof(MMET_CAL_DATABASE_V99R2_T) == 1086);
static_assert(sizeof(MMET_FAC_DPD_LUT_V99R2_T) == 580);
static_assert(sizeof(MMET_TUNING_DATABASE_V99R3_T) == 1276);
static_assert(offsetof(MMRfTestCmd_EtDataV9_DynSize_T, items) == 61440);
static_assert(sizeof(MMRfTestCmd_SetEtV9_CnfParam) == 36);
static_assert(sizeof(MMRfTestCmd_GetEtV9_ReqParam) == 12);
static_assert(offsetof(MMRfTestCmd_GetEtV9_ReqParam, et_cal_data_bitmap) == 4);
static_assert(offsetof(MMRfTestCmd_GetEtV9_ReqParam, num_of_bw) == 8);
static_assert(sizeof(MMRfTestCmd_StartEtFacCalV9_ReqParam) == 12);
static_assert(sizeof(MMRfTestCmd_StartEtFacCalV9_CnfParam) == 1464);
static_assert(sizeof(MMET_LAB_GC_V99R2_T) == 48);
static_assert(sizeof(MMET_INITIAL_DELAY_INFO_V99R_T) == 42);
static_assert(sizeof(MMET_FINAL_DELAY_INFO_V99R_T) == 24);
static_assert(sizeof(MMET_LABTUNING_LOG_INFO_V99R_T) == 13440);
static_assert(sizeof(MMRfTestCmd_GetEtDelayTuningRpt_V99R_CnfPdu) == 61440);
