#include "velk/mmrf/dpd_v9.h"

static_assert(sizeof(MMDPD_BW_INFO_V9_T) == 12);
static_assert(sizeof(MMTST_DPD_CAL_DATA_CONTROL_V9_T) == 116);
static_assert(sizeof(MMTST_DPD_CAL_DATA_PA_GAIN_V9_T) == 126);
static_assert(sizeof(MMTST_DPD_CAL_DATA_DPD_LUT_V9_T) == 1904);
static_assert(sizeof(MMTST_DPD_CAL_DATA_CHEQ_V9_T) == 1540);
static_assert(sizeof(MMDPD_TUNING_DATABASE_V99R2_T) == 200);
static_assert(sizeof(MMDPD_CAL_DATABASE_V99R2_T) == 110);
static_assert(sizeof(MMDPD_CHEQ_TUNING_DATABASE_V99R2_T) == 4);
static_assert(sizeof(MMDPD_CHEQ_CAL_DATABASE_V99R2_T) == 3844);
static_assert(offsetof(MMRfTestCmd_DpdDataV9_DynSize_T, items) == 61440);
static_assert(sizeof(MMRfTestCmd_SetDpdV9_CnfParam) == 36);
static_assert(sizeof(MMRfTestCmd_GetDpdV9_ReqParam) == 12);
static_assert(offsetof(MMRfTestCmd_GetDpdV9_ReqParam, dpd_cal_data_bitmap) == 4);
static_assert(offsetof(MMRfTestCmd_GetDpdV9_ReqParam, num_of_bw) == 8);
static_assert(sizeof(MMRfTestCmd_SetDpdPatternV9_ReqParam) == 16);
static_assert(offsetof(MMRfTestCmd_SetDpdPatternV9_ReqParam, current_pack_size) == 4);
static_assert(sizeof(MMRfTestCmd_StartDpdFacCalV9_ReqParam) == 12);
static_assert(sizeof(MMRFTestCmd_EnQuerySmartCharDbV9_ReqParam) == 12);
static_assert(offsetof(MMRFTestCmd_EnQuerySmartCharDbV9_ReqParam, blank_query_num) == 6);
static_assert(sizeof(MMTST_SC_BLANK_INPUT_V9_T) == 36);
static_assert(sizeof(MMTST_SC_BLANK_OUTPUT_V9_T) == 68);
static_assert(sizeof(MMRfTestCmd_EnQuerySmartCharDbV9_CnfParam) == 3);
static_assert(sizeof(MMRfTestCmd_EnQuerySmartCharDbV9_ReqPdu) == 21600);
static_assert(sizeof(MMRfTestCmd_EnQuerySmartCharDbV9_CnfPdu) == 47500);
static_assert(offsetof(MMRfTestCmd_EnQuerySmartCharDbV9_CnfPdu, blank_output) == 6700);
