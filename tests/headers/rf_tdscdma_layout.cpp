// Where tools that were built with older headers expect the members.
#include "velk/rf_tdscdma.h"

static_assert(sizeof(T_AST_RF_TEMPERATURE) == 8);
static_assert(offsetof(T_AST_RF_TEMPERATURE, sum) == 4);
static_assert(sizeof(T_AST_TEMPERATURE_INFO) == 8);
static_assert(sizeof(T_AST_RF_CAPABILITY) == 48);
static_assert(offsetof(T_AST_RF_CAPABILITY, calibration_items) == 12);

static_assert(sizeof(T_AST_LIST_MODE_START) == 116);
static_assert(offsetof(T_AST_LIST_MODE_START, switch_band_timedelay) == 4);
static_assert(offsetof(T_AST_LIST_MODE_START, afc_dac) == 10);
static_assert(offsetof(T_AST_LIST_MODE_START, segment) == 12);
static_assert(offsetof(T_AST_LIST_MODE_START, segment[0].b_stage1_valid) == 20);
static_assert(offsetof(T_AST_LIST_MODE_START, segment[0].sync_info) == 24);
static_assert(offsetof(T_AST_LIST_MODE_START, segment[0].sync_info.sync_freq) == 38);
static_assert(offsetof(T_AST_LIST_MODE_START, segment[0].stage1_info) == 40);
static_assert(offsetof(T_AST_LIST_MODE_START, segment[0].stage2_info) == 68);
static_assert(offsetof(T_AST_LIST_MODE_START, segment[0].stage2_info.ul_timeslot_stage2) == 92);
static_assert(offsetof(T_AST_LIST_MODE_START, segment[0].stage2_info.ul_code_stage1) == 96);
static_assert(offsetof(T_AST_LIST_MODE_START, segment[0].stage3_info) == 104);
static_assert(offsetof(T_AST_LIST_MODE_START, segment[0].stage3_info.ul_code_stage3) == 112);
static_assert(sizeof(T_AST_LIST_MODE_GETBER_RES) == 28);
static_assert(offsetof(T_AST_LIST_MODE_GETBER_RES, rscp) == 16);

static_assert(sizeof(T_FTA_RFCAL_NVRAM_READ) == 8);
static_assert(sizeof(T_FTA_RFCAL_NVRAM_WRITE_RES) == 8);
static_assert(sizeof(T_FTA_RFCAL_NVRAM_WRITE) == 222);
static_assert(offsetof(T_FTA_RFCAL_NVRAM_WRITE, agc_nvram_v1.compByFreq) == 38);
static_assert(offsetof(T_FTA_RFCAL_NVRAM_WRITE, agc_nvram_v1.compByTemp) == 158);
static_assert(sizeof(T_FTA_RFCAL_NVRAM_WRITE_8LEVEL) == 406);
static_assert(offsetof(T_FTA_RFCAL_NVRAM_WRITE_8LEVEL, agc_nvram_v1.compByTemp) == 278);
static_assert(sizeof(T_FTA_RFCAL_NVRAM_TXPDDATA_RES) == 44);
static_assert(offsetof(T_FTA_RFCAL_NVRAM_TXPDDATA_RES, pdCompByFreq) == 14);
static_assert(sizeof(T_FTA_RFCAL_NVRAM_TXDAC_DATA_RES) == 240);
static_assert(offsetof(T_FTA_RFCAL_NVRAM_TXDAC_DATA_RES, paPower) == 32);
static_assert(offsetof(T_FTA_RFCAL_NVRAM_TXDAC_DATA_RES, freqTable) == 56);
static_assert(offsetof(T_FTA_RFCAL_NVRAM_TXDAC_DATA_RES, compByFreq) == 86);
static_assert(offsetof(T_FTA_RFCAL_NVRAM_TXDAC_DATA_RES, compByTemp) == 176);
static_assert(offsetof(T_FTA_RFCAL_NVRAM_TXDAC_DATA_RES, paSwitch) == 224);
static_assert(offsetof(T_FTA_RFCAL_NVRAM_TXDAC_DATA_RES, maxPaPower) == 232);
static_assert(sizeof(T_FTA_RFCAL_GET_INF) == 808);
static_assert(sizeof(T_FTA_RFCAL_GET_INF_RSSI) == 216);
static_assert(offsetof(T_FTA_RFCAL_GET_INF_RSSI, rssi_cal_mode_num_nromal) == 8);
static_assert(offsetof(T_FTA_RFCAL_GET_INF_RSSI, rssi_p_dl_normal) == 24);
static_assert(offsetof(T_FTA_RFCAL_GET_INF_RSSI, rssi_gain_index_normal) == 120);
