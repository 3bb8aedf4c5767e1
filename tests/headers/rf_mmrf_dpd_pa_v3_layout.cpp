#include "velk/mmrf/dpd_pa_v3.h"

static_assert(offsetof(MMRfTestCmdStartDpdPaAndDpdFacCalReqV3, records) == 56);
static_assert(offsetof(MMRfTestCmdStartDpdPaAndDpdFacCalReqV3, mm_dpd_info.lte_dpd_req.cal_band) ==
              6);
static_assert(offsetof(MMRfTestCmdStartDpdPaAndDpdFacCalReqV3,
                       mm_dpd_info.c2k_dpd_req.num_of_band) == 4);
static_assert(offsetof(MMRfTestCmdStartDpdPaAndDpdFacCalReqV5, records) == 20);

static_assert(sizeof(MMRfTestResultStartDpdPaAndDpdFacCalCnfV3) == 36);
static_assert(offsetof(MMRfTestResultStartDpdPaAndDpdFacCalCnfV3,
                       mm_dpd_cnf.lte_dpd_status.status) == 4);
static_assert(offsetof(MMRfTestResultStartDpdPaAndDpdFacCalCnfV3,
                       mm_dpd_cnf.lte_dpd_status.curr_band_num) == 6);
static_assert(offsetof(MMRfTestResultStartDpdPaAndDpdFacCalCnfV3,
                       mm_dpd_cnf.lte_dpd_status.curr_subband_idx) == 8);
static_assert(offsetof(MMRfTestResultStartDpdPaAndDpdFacCalCnfV3,
                       mm_dpd_cnf.lte_dpd_status.curr_gain_idx) == 12);
static_assert(offsetof(MMRfTestResultStartDpdPaAndDpdFacCalCnfV3,
                       mm_dpd_cnf.lte_dpd_status.pa_gain) == 16);
static_assert(offsetof(MMRfTestResultStartDpdPaAndDpdFacCalCnfV3,
                       mm_dpd_cnf.c2k_dpd_status.bandNum) == 4);
static_assert(offsetof(MMRfTestResultStartDpdPaAndDpdFacCalCnfV3,
                       mm_dpd_cnf.c2k_dpd_status.status) == 27);
static_assert(offsetof(MMRfTestResultStartDpdPaAndDpdFacCalCnfV3,
                       mm_dpd_cnf.c2k_dpd_status.curr_band_num) == 28);
static_assert(offsetof(MMRfTestResultStartDpdPaAndDpdFacCalCnfV3,
                       mm_dpd_cnf.c2k_dpd_status.curr_channel) == 30);
static_assert(offsetof(MMRfTestResultStartDpdPaAndDpdFacCalCnfV3,
                       mm_dpd_cnf.c2k_dpd_status.curr_pa_idx) == 32);
static_assert(offsetof(MMRfTestResultStartDpdPaAndDpdFacCalCnfV3,
                       mm_dpd_cnf.c2k_dpd_status.pa_gain) == 34);

static_assert(sizeof(MMRfTestCmdGetDpdPaAndDpdFacCalAllReqV3) == 48);
static_assert(sizeof(MMRfTestCmdGetDpdPaAndDpdFacCalAllReqV5) == 48);
static_assert(sizeof(MMRfTestResultGetDpdPaAndDpdFacCalAllCnfV3) == 150576);
static_assert(offsetof(MMRfTestResultGetDpdPaAndDpdFacCalAllCnfV3, records) == 8);
static_assert(offsetof(MMRfTestResultGetDpdPaAndDpdFacCalAllCnfV3,
                       mm_dpd_cnf.lte_dpd_cnf.get_status) == 4);
static_assert(offsetof(MMRfTestResultGetDpdPaAndDpdFacCalAllCnfV3,
                       mm_dpd_cnf.c2k_dpd_cnf.get_status) == 3);
static_assert(sizeof(MMRfTestResultGetDpdPaAndDpdFacCalAllCnfV5) == 55668);
static_assert(offsetof(MMRfTestResultGetDpdPaAndDpdFacCalAllCnfV5, records) == 8);
static_assert(offsetof(MMRfTestResultGetDpdPaAndDpdFacCalAllCnfV5,
                       mm_dpd_cnf.lte_dpd_cnf.get_status) == 2);
static_assert(offsetof(MMRfTestResultGetDpdPaAndDpdFacCalAllCnfV5,
                       mm_dpd_cnf.wcdma_dpd_cnf.num_of_band) == 4);

static_assert(offsetof(MMRfTestSetDpdPaAndDpdFacCalAllReqV3, records) == 28);
static_assert(offsetof(MMRfTestCmdSetDpdPaAndDpdFacCalPartialReqV3, records) == 28);
static_assert(sizeof(MMRfTestSetDpdPaAndDpdFacCalAllCnfV3) == 16);
static_assert(offsetof(MMRfTestSetDpdPaAndDpdFacCalAllCnfV3, mm_dpd_cnf.lte_dpd_cnf.route_status) ==
              5);
static_assert(sizeof(MMRfTestResultSetDpdPaAndDpdFacCalPartialCnfV3) == 68);
static_assert(offsetof(MMRfTestCmdSetDpdPaAndDpdFacCalAllReqV5, records) == 4);
static_assert(offsetof(MMRfTestCmdSetDpdPaAndDpdFacCalPartialReqV5, records) == 4);
static_assert(sizeof(MMRfTestResultSetDpdPaAndDpdFacCalAllCnfV5) == 16);
static_assert(sizeof(MMRfTestResultSetDpdPaAndDpdFacCalPartialCnfV5) == 126);
