// Where targets expect the members of the records that travel as they are.
#include "velk/rf_mmrf.h"

static_assert(sizeof(MMRfTestResultGetAfcSetting) == 12);
static_assert(offsetof(MMRfTestResultGetAfcSetting, SlopeInv) == 4);
static_assert(offsetof(MMRfTestResultGetAfcSetting, CapId) == 8);
static_assert(sizeof(MMRfTestResultGetAfcSettingV2) == 16);
static_assert(offsetof(MMRfTestResultGetAfcSettingV2, cload_freq_offset) == 12);
static_assert(sizeof(MMRfTestResultGetAfcSettingV3) == 16);
static_assert(offsetof(MMRfTestResultGetAfcSettingV3, aac) == 2);
static_assert(sizeof(MMRfTestResultAfcAacCal) == 1);
static_assert(sizeof(MMRfTestResultXtalTmsCalibrated) == 36);
static_assert(offsetof(MMRfTestResultXtalTmsCalibrated, xtal_cal_data) == 4);
static_assert(offsetof(MMRfTestResultXtalTmsCalibrated, tms_cal_data) == 20);
static_assert(sizeof(MMRfTestResultGetCoTmsData) == 8);
static_assert(sizeof(MMRfTestResultGetCoTmsDataV3) == 16);
static_assert(sizeof(MMRfTestCmdSetCoTmsData) == 16);
static_assert(offsetof(MMRfTestCmdSetCoTmsData, fixed_C0) == 8);
static_assert(sizeof(MMRfTestCmdSetCoTmsDataV3) == 32);
static_assert(offsetof(MMRfTestCmdSetCoTmsDataV3, fixed_C0) == 16);
static_assert(sizeof(MMRfTestCmdHeaterControl) == 1);

static_assert(sizeof(MMRfTestCmd_En_SartTxCwToneV7) == 28);
static_assert(offsetof(MMRfTestCmd_En_SartTxCwToneV7, band) == 4);
static_assert(offsetof(MMRfTestCmd_En_SartTxCwToneV7, routeidx) == 6);
static_assert(offsetof(MMRfTestCmd_En_SartTxCwToneV7, afcdac) == 8);
static_assert(offsetof(MMRfTestCmd_En_SartTxCwToneV7, txPowerValue) == 10);
static_assert(offsetof(MMRfTestCmd_En_SartTxCwToneV7, ul_freq_khz) == 12);
static_assert(offsetof(MMRfTestCmd_En_SartTxCwToneV7, agg_bw_khz) == 16);
static_assert(offsetof(MMRfTestCmd_En_SartTxCwToneV7, ul_freq_offset) == 20);
static_assert(offsetof(MMRfTestCmd_En_SartTxCwToneV7, afcDataType) == 24);

static_assert(sizeof(MMRfTestCmd_En_GetRxGainInfoV7) == 20);
static_assert(offsetof(MMRfTestCmd_En_GetRxGainInfoV7, powermode) == 4);
static_assert(offsetof(MMRfTestCmd_En_GetRxGainInfoV7, rxInfoType) == 8);
static_assert(offsetof(MMRfTestCmd_En_GetRxGainInfoV7, input) == 12);
static_assert(sizeof(MMRfTestResult_En_GetRxGainInfoV7) == 28);
static_assert(offsetof(MMRfTestResult_En_GetRxGainInfoV7, rx_struct_type) == 4);
static_assert(offsetof(MMRfTestResult_En_GetRxGainInfoV7, output) == 8);
static_assert(sizeof(MMRfRxGainsSc) == 8 && sizeof(MMRfRxGainsGbg) == 20);

static_assert(sizeof(MMRfTestCmd_En_RssiV7) == 60);
static_assert(offsetof(MMRfTestCmd_En_RssiV7, dl_freq) == 8);
static_assert(offsetof(MMRfTestCmd_En_RssiV7, band) == 28);
static_assert(offsetof(MMRfTestCmd_En_RssiV7, routeidx) == 30);
static_assert(offsetof(MMRfTestCmd_En_RssiV7, is_partialon) == 32);
static_assert(offsetof(MMRfTestCmd_En_RssiV7, num_freq) == 33);
static_assert(offsetof(MMRfTestCmd_En_RssiV7, partialon_path) == 36);
static_assert(offsetof(MMRfTestCmd_En_RssiV7, input) == 40);
static_assert(sizeof(MMRfTestCmd_En_RssiV8) == 64);
static_assert(offsetof(MMRfTestCmd_En_RssiV8, band) == 28);
static_assert(offsetof(MMRfTestCmd_En_RssiV8, input) == 40);
static_assert(offsetof(MMRfTestCmd_En_RssiV8, is_ghl_using_flag) == 60);
static_assert(offsetof(MMRfTestCmd_En_RssiV8, is_bypass_pathloss_flag) == 62);
static_assert(sizeof(MMRfTestResult_En_RssiV7) == 76);
static_assert(offsetof(MMRfTestResult_En_RssiV7, rx_struct_type) == 4);
static_assert(offsetof(MMRfTestResult_En_RssiV7, dl_freq) == 8);
static_assert(offsetof(MMRfTestResult_En_RssiV7, output) == 28);
static_assert(sizeof(MMRfRssiSc) == 24 && sizeof(MMRfRssiGbg) == 46);

static_assert(sizeof(MMRfTestCmd_En_SartCwContRxV7) == 40);
static_assert(offsetof(MMRfTestCmd_En_SartCwContRxV7, bw) == 8);
static_assert(offsetof(MMRfTestCmd_En_SartCwContRxV7, band) == 12);
static_assert(offsetof(MMRfTestCmd_En_SartCwContRxV7, routeidx) == 14);
static_assert(offsetof(MMRfTestCmd_En_SartCwContRxV7, is_partialon) == 16);
static_assert(offsetof(MMRfTestCmd_En_SartCwContRxV7, partialon_path) == 20);
static_assert(offsetof(MMRfTestCmd_En_SartCwContRxV7, input) == 24);
static_assert(offsetof(MMRfTestCmd_En_SartCwContRxV7, dl_freq) == 36);
