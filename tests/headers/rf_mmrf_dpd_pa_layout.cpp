#include "velk/mmrf/dpd_pa.h"

static_assert(offsetof(MMRfTestCmdStartDpdPaAndDpdFacCalReq, records) == 14);
static_assert(sizeof(MMRfTestResultStartDpdPaAndDpdFacCalCnf) == 12);
static_assert(offsetof(MMRfTestResultStartDpdPaAndDpdFacCalCnf,
                       mm_dpd_cnf.wcdma_dpd_status.curr_rf_band) == 4);
static_assert(offsetof(MMRfTestResultStartDpdPaAndDpdFacCalCnf,
                       mm_dpd_cnf.wcdma_dpd_status.curr_subband_idx) == 6);
static_assert(offsetof(MMRfTestResultStartDpdPaAndDpdFacCalCnf,
                       mm_dpd_cnf.wcdma_dpd_status.curr_gain_idx) == 8);
static_assert(offsetof(MMRfTestResultStartDpdPaAndDpdFacCalCnf,
                       mm_dpd_cnf.wcdma_dpd_status.pa_gain) == 10);

static_assert(sizeof(MMRfTestCmdGetDpdPaAndDpdFacCalAllReq) == 28);
static_assert(sizeof(MMRfTestResultGetDpdPaAndDpdFacCalAllCnf) == 55148);
static_assert(offsetof(MMRfTestResultGetDpdPaAndDpdFacCalAllCnf,
                       mm_dpd_cnf.lte_dpd_cnf.get_status) == 4);
static_assert(offsetof(MMRfTestResultGetDpdPaAndDpdFacCalAllCnf, records) == 8);
static_assert(offsetof(MMRfTestSetDpdPaAndDpdFacCalAllReq, records) == 4);
static_assert(offsetof(MMRfTestCmdSetDpdPaAndDpdFacCalPartialReq, records) == 4);
static_assert(sizeof(MMRfTestSetDpdPaAndDpdFacCalAllCnf) == 18);
static_assert(sizeof(MMRfTestResultSetDpdPaAndDpdFacCalPartialCnf) == 132);
