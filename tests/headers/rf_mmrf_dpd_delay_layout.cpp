#include "velk/mmrf/dpd_delay.h"

static_assert(sizeof(MMRfTestCmdDpdPathDelayStartSetting) == 12);
static_assert(offsetof(MMRfTestCmdDpdPathDelayStartSetting, band) == 2);
static_assert(offsetof(MMRfTestCmdDpdPathDelayStartSetting, subband_freq) == 4);
static_assert(offsetof(MMRfTestCmdDpdPathDelayStartSetting, cbw_idx) == 6);
static_assert(offsetof(MMRfTestCmdDpdPathDelayStartSetting, tr_value) == 8);
static_assert(sizeof(MMRfTestResultDpdPathDelayCheckResult) == 7628);
static_assert(offsetof(MMRfTestResultDpdPathDelayCheckResult, band) == 124);
static_assert(offsetof(MMRfTestResultDpdPathDelayCheckResult, tr_init) == 186);
static_assert(offsetof(MMRfTestResultDpdPathDelayCheckResult, subband_freq) == 3906);

static_assert(sizeof(MMRfTestCmdSetLteDpdPathDelaySearchRouteInfoV2) == 216);
static_assert(offsetof(MMRfTestCmdSetLteDpdPathDelaySearchRouteInfoV2, subband_freq) == 6);
static_assert(offsetof(MMRfTestCmdSetLteDpdPathDelaySearchRouteInfoV2, dpd_tr) == 36);
static_assert(sizeof(MMRfTestCmdSetWcdmaDpdPathDelaySearchBandInfoV2) == 62);
static_assert(offsetof(MMRfTestCmdSetWcdmaDpdPathDelaySearchBandInfoV2, dpd_tr) == 32);
static_assert(sizeof(MMRfTestCmdSetC2kDpdPathDelaySearchBandInfoV3) == 66);
static_assert(offsetof(MMRfTestCmdSetC2kDpdPathDelaySearchBandInfoV3, subband_freq) == 2);
static_assert(offsetof(MMRfTestCmdSetC2kDpdPathDelaySearchBandInfoV3, dpd_tr) == 34);

static_assert(offsetof(MMRfTestCmdSetDpdPathDelaySearchV2,
                       mm_dpd_delay_req.lte_dpd_delay_req.route_info) == 4);
static_assert(offsetof(MMRfTestCmdSetDpdPathDelaySearchV2,
                       mm_dpd_delay_req.wcdma_dpd_delay_req.band_info) == 4);
static_assert(offsetof(MMRfTestCmdSetDpdPathDelaySearchV2,
                       mm_dpd_delay_req.c2k_dpd_delay_req.band_num) == 3);
static_assert(offsetof(MMRfTestCmdSetDpdPathDelaySearchV2,
                       mm_dpd_delay_req.c2k_dpd_delay_req.band_info) == 26);

static_assert(sizeof(MMRfTestCmdStartDpdPathDelayV2) == 74);
static_assert(offsetof(MMRfTestCmdStartDpdPathDelayV2, mm_req.lte_info.search_band) == 4);
static_assert(sizeof(MMRfTestCmdStartDpdPathDelayV3) == 74);
static_assert(offsetof(MMRfTestCmdStartDpdPathDelayV3,
                       mm_dpd_delay_req.lte_dpd_delay_req.search_ca_cbw) == 54);
static_assert(offsetof(MMRfTestCmdStartDpdPathDelayV3,
                       mm_dpd_delay_req.c2k_dpd_delay_req.test_times) == 3);
static_assert(offsetof(MMRfTestCmdStartDpdPathDelayV3,
                       mm_dpd_delay_req.c2k_dpd_delay_req.search_band) == 5);

static_assert(sizeof(MMRfTestCmdGetDpdPathDelaySearchV2) == 1044);
static_assert(sizeof(MMRfTestCmdGetDpdPathDelaySearchV3) == 1044);
static_assert(offsetof(MMRfTestCmdGetDpdPathDelaySearchV3,
                       mm_dpd_delay_req.c2k_dpd_delay_req.band_class) == 4);
static_assert(sizeof(MMRfLteDpdDelayOfRoute) == 186);
static_assert(offsetof(MMRfLteDpdDelayOfRoute, dpd_tr) == 6);
static_assert(sizeof(MMRfWcdmaDpdDelayOfBand) == 32);
static_assert(offsetof(MMRfTestResultGetDpdPathDelaySearchV3, lte.route_info) == 6);
static_assert(offsetof(MMRfTestResultGetDpdPathDelaySearchV3, wcdma.band_info) == 6);
static_assert(offsetof(MMRfTestResultGetDpdPathDelaySearchV3, c2k.band_info) == 2);
