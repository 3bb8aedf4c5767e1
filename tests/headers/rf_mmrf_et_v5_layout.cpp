#include "velk/mmrf/et_v5.h"

static_assert(sizeof(ERfTestEtOneRouteAllDataV5) == 2172);
static_assert(offsetof(ERfTestEtOneRouteAllDataV5, EtCalDoneFlag) == 8);
static_assert(offsetof(ERfTestEtOneRouteAllDataV5, labk_result) == 1372);
static_assert(offsetof(ERfTestEtOneRouteAllDataV5, labk_result.GroupDelay) == 1396);
static_assert(offsetof(ERfTestEtOneRouteAllDataV5, labk_gain_idx) == 2100);
static_assert(offsetof(ERfTestEtOneRouteAllDataV5, control_data) == 2124);
static_assert(offsetof(ERfTestEtOneRouteAllDataV5, control_data.step2_define_cal_dly) == 2140);
static_assert(offsetof(ERfTestEtOneRouteAllDataV5, control_data.step2_define_cal_cbw) == 2152);
static_assert(offsetof(ERfTestEtOneRouteAllDataV5, control_data.ETK_algorithm) == 2168);
static_assert(offsetof(ERfTestEtOneRouteAllDataV5, cal_result.PathDelay) == 12);
static_assert(offsetof(ERfTestEtOneRouteAllDataV5, cal_result.VinVpaLut_subband) == 92);
static_assert(offsetof(ERfTestEtOneRouteAllDataV5, cal_result.etdpd_subband) == 476);
static_assert(offsetof(ERfTestEtOneRouteAllDataV5, cal_result.etdpd_subband[0].etdpd_hp_srb) ==
              536);
static_assert(offsetof(ERfTestEtOneRouteAllDataV5, cal_result.etdpd_subband[0].etdpd_norm) == 556);
static_assert(offsetof(ERfTestEtOneRouteAllDataV5, cal_result.Pout_max_subband) == 1276);
static_assert(offsetof(ERfTestEtOneRouteAllDataV5, cal_result.PaGainFineTune_subband) == 1324);

static_assert(sizeof(ERfTestStartEtCalOneRouteV5) == 808);
static_assert(offsetof(ERfTestStartEtCalOneRouteV5, labk_result) == 6);
static_assert(offsetof(ERfTestStartEtCalOneRouteV5, labk_gain_idx) == 734);
static_assert(offsetof(ERfTestStartEtCalOneRouteV5, control_data) == 760);
static_assert(offsetof(MMRfTestCmdStartEtCalReqV5, route_num) == 4);
static_assert(offsetof(MMRfTestCmdStartEtCalReqV5, etk_type) == 8);
static_assert(offsetof(MMRfTestCmdStartEtCalReqV5, routes) == 12);
static_assert(sizeof(MMRfTestResultStartEtCalCnfV5) == 10);
static_assert(offsetof(MMRfTestResultStartEtCalCnfV5, status) == 2);
static_assert(offsetof(MMRfTestResultStartEtCalCnfV5, band) == 4);
static_assert(offsetof(MMRfTestCmdGetEtCalResultReqV5, rat_idx) == 2);
static_assert(offsetof(MMRfTestCmdGetEtCalResultReqV5, route_info) == 6);
static_assert(sizeof(MMRfTestResultGetEtCalResultCnfV5) == 59004);
static_assert(offsetof(MMRfTestResultGetEtCalResultCnfV5, route_num) == 4);
static_assert(offsetof(MMRfTestResultGetEtCalResultCnfV5, get_status) == 6);
static_assert(offsetof(MMRfTestResultGetEtCalResultCnfV5, routes) == 8);
static_assert(offsetof(MMRfTestCmdSetEtCalResultReqV5, routes) == 4);
static_assert(sizeof(MMRfTestResultSetEtCalResultCnfV5) == 32);
static_assert(offsetof(MMRfTestResultSetEtCalResultCnfV5, route_status) == 4);
static_assert(sizeof(MMRfTestResultGetEtLabTuningRouteTestInfoCnfV5) == 4504);
static_assert(offsetof(MMRfTestResultGetEtLabTuningRouteTestInfoCnfV5, bands.Tx_rb_num) == 4);
static_assert(offsetof(MMRfTestResultGetEtLabTuningRouteTestInfoCnfV5, bands.Tx_power) == 304);
static_assert(offsetof(MMRfTestResultGetEtLabTuningRouteTestInfoCnfV5, bands.SubbandFreq) == 454);
static_assert(offsetof(MMRfTestResultGetEtLabTuningRouteTestInfoCnfV5, bands.Band_array) == 4454);
