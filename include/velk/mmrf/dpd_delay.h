// The search for the delay of the pre-distortion path ("tr"), V1 to V3.
#ifndef VELK_MMRF_DPD_DELAY_H
#define VELK_MMRF_DPD_DELAY_H

#include "velk/mmrf/radios.h"

// --- V1

typedef struct MMRfTestCmdDpdPathDelayStartSetting {
  uint16_t rat_idx;
  uint16_t band;
  uint16_t subband_freq;
  uint16_t cbw_idx;
  int16_t tr_value;
  uint16_t signal_path;
} MMRfTestCmdDpdPathDelayStartSetting;

// Names only the radio. The result brings its bands together, so the caller picks out the one that
// it started.
typedef struct MMRfTestCmdDpdPathDelayCheckResult {
  uint16_t rat_idx;
} MMRfTestCmdDpdPathDelayCheckResult;

// An entry for each band.
typedef struct MMRfTestResultDpdPathDelayCheckResult {
  uint32_t dpd_cal_done_flag[31];
  // The four arrays share their first index, and this one gives the band's number. Entry 3 is thus
  // the band in `band[3]`, not band 3.
  uint16_t band[31];
  struct {
    uint16_t tr[5][6];
  } tr_init[31][2];
  // Parallel to `tr_init`: the delay in `tr_init[b][s].tr[i][j]` belongs to the frequency in
  // `subband_freq[b][s].freq[i][j]`. That makes 2 * 5 * 6 = 60 pairs for a band.
  struct {
    uint16_t freq[5][6];
  } subband_freq[31][2];
} MMRfTestResultDpdPathDelayCheckResult;

VELK_API VELK_RESULT VELK_MMRf_StartDpdPathDelaySearch(
    uint32_t ms_timeout, const MMRfTestCmdDpdPathDelayStartSetting* req);
VELK_API VELK_RESULT VELK_MMRf_StartDpdPathDelaySearch_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdDpdPathDelayStartSetting* req);
VELK_API VELK_RESULT VELK_MMRf_GetDpdPathDelayCheckResult(
    uint32_t ms_timeout, const MMRfTestCmdDpdPathDelayCheckResult* req,
    MMRfTestResultDpdPathDelayCheckResult* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetDpdPathDelayCheckResult_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdDpdPathDelayCheckResult* req,
    MMRfTestResultDpdPathDelayCheckResult* cnf);

// --- V2 and V3: write the setting, start, read the result.
//
// The bits of `rat_idx` choose the arm of each union: LTE before WCDMA before CDMA2000, which only
// V3 serves. Without any of them a call gives VELK_INVALID_ARGUMENTS.

typedef struct MMRfTestCmdSetLteDpdPathDelaySearchRouteInfoV2 {
  uint16_t rf_band;
  uint16_t comp_route;
  uint16_t path_select;
  uint16_t subband_freq[15];
  // The first index is that of `subband_freq`, so each frequency has six delays. WCDMA below has a
  // single delay for each.
  int16_t dpd_tr[15][6];
} MMRfTestCmdSetLteDpdPathDelaySearchRouteInfoV2;

typedef struct MMRfTestCmdSetWcdmaDpdPathDelaySearchBandInfoV2 {
  uint16_t rf_band;
  uint16_t subband_freq[15];
  int16_t dpd_tr[15];
} MMRfTestCmdSetWcdmaDpdPathDelaySearchBandInfoV2;

// CDMA2000 has 16 subbands, one more than the other two radios, and an 8-bit band. A loop to 15
// taken from the other arms would miss the last subband.
typedef struct MMRfTestCmdSetC2kDpdPathDelaySearchBandInfoV3 {
  uint8_t rf_band;
  uint16_t subband_freq[16];
  int16_t dpd_tr[16];
} MMRfTestCmdSetC2kDpdPathDelaySearchBandInfoV3;

// A count of 0 gives VELK_INVALID_ARGUMENTS. One above its array is sent as it is, and the entries
// that the array lacks are zeros.
typedef struct MMRfTestCmdSetDpdPathDelaySearchV2 {
  // A call carries one radio only. With the bits of LTE and WCDMA both set, the LTE arm is read
  // and the WCDMA one isn't, so each radio needs its own call.
  uint16_t rat_idx;
  union {
    struct {
      // Keep it from 1 to 210. With 212, the count goes out as 212 and the last two routes as
      // zeros.
      uint16_t route_num;
      MMRfTestCmdSetLteDpdPathDelaySearchRouteInfoV2 route_info[210] VELK_UNUSED;
    } lte_dpd_delay_req;
    struct {
      uint16_t band_num;
      MMRfTestCmdSetWcdmaDpdPathDelaySearchBandInfoV2 band_info[5] VELK_UNUSED;
    } wcdma_dpd_delay_req;
    struct {
      uint8_t rf_mode;
      uint8_t band_num;
      // Parallel to `band_info`: both have 22 entries, which `band_num` counts.
      uint8_t band_class[22];
      MMRfTestCmdSetC2kDpdPathDelaySearchBandInfoV3 band_info[22] VELK_UNUSED;
    } c2k_dpd_delay_req;
  } mm_dpd_delay_req;
} MMRfTestCmdSetDpdPathDelaySearchV2;

// V3 adds this answer but takes the request of V2. The CDMA2000 arm of that request is for V3
// only: with no other radio's bit set, the V2 call gives VELK_INVALID_ARGUMENTS.
typedef struct MMRfTestResultSetDpdPathDelaySearchV3 {
  uint16_t rat_idx;
} MMRfTestResultSetDpdPathDelaySearchV3;

VELK_API VELK_RESULT VELK_MMRf_SetDpdPathDelaySearchSettingV2(
    uint32_t ms_timeout, const MMRfTestCmdSetDpdPathDelaySearchV2* req);
VELK_API VELK_RESULT VELK_MMRf_SetDpdPathDelaySearchSettingV2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdSetDpdPathDelaySearchV2* req);
VELK_API VELK_RESULT VELK_MMRf_SetDpdPathDelaySearchSettingV3(
    uint32_t ms_timeout, const MMRfTestCmdSetDpdPathDelaySearchV2* req,
    MMRfTestResultSetDpdPathDelaySearchV3* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetDpdPathDelaySearchSettingV3_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdSetDpdPathDelaySearchV2* req,
    MMRfTestResultSetDpdPathDelaySearchV3* cnf);

typedef struct MMRfWcdmaDpdDelaySearch {
  uint16_t test_times;
  uint16_t search_band[5];
} MMRfWcdmaDpdDelaySearch;

typedef struct MMRfTestCmdStartDpdPathDelayV2 {
  uint16_t rat_idx;
  union {
    struct {
      uint16_t test_times;
      // V3 divides these 35 entries into 25 bands and 10 values of `search_ca_cbw`. The size is
      // the same, but what V2 has in `search_band[25]` is the first of the ten in V3, so a request
      // can't be passed from one version to the other.
      uint16_t search_band[35];
    } lte_info;
    MMRfWcdmaDpdDelaySearch wcdma_info;
  } mm_req;
} MMRfTestCmdStartDpdPathDelayV2;

typedef struct MMRfTestCmdStartDpdPathDelayV3 {
  uint16_t rat_idx;
  union {
    struct {
      uint16_t test_times;
      uint16_t search_band[25];
      uint16_t search_ca_cbw[10];
    } lte_dpd_delay_req;
    MMRfWcdmaDpdDelaySearch wcdma_dpd_delay_req;
    struct {
      uint8_t rf_mode;
      uint8_t test_times;
      uint8_t band_num;
      uint8_t search_band[22];
    } c2k_dpd_delay_req;
  } mm_dpd_delay_req;
} MMRfTestCmdStartDpdPathDelayV3;

// Any but the valid one gives VELK_FAILED.
typedef enum MMRfDpdDelayStatus VELK_ENUM {
  MMRF_DPD_DELAY_INVALID = 0,
  // The only status that counts as success. A zeroed confirmation reads as invalid, so it can't be
  // mistaken for a good one.
  MMRF_DPD_DELAY_VALID = 1,
  MMRF_DPD_DELAY_TIMEOUT = 2,
  MMRF_DPD_DELAY_FAIL = 3,
} MMRfDpdDelayStatus;

typedef struct MMRfTestResultStartDpdPathDelayV2 {
  uint16_t status;  // MMRfDpdDelayStatus
} MMRfTestResultStartDpdPathDelayV2;

// The status comes second here, behind `rat_idx`, while it is the only field of the V2
// confirmation.
typedef struct MMRfTestResultStartDpdPathDelayV3 {
  uint16_t rat_idx;
  uint16_t status;
} MMRfTestResultStartDpdPathDelayV3;

VELK_API VELK_RESULT VELK_MMRf_StartDpdPathDelaySearchV2(uint32_t ms_timeout,
                                                         const MMRfTestCmdStartDpdPathDelayV2* req,
                                                         MMRfTestResultStartDpdPathDelayV2* cnf);
VELK_API VELK_RESULT VELK_MMRf_StartDpdPathDelaySearchV2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdStartDpdPathDelayV2* req,
    MMRfTestResultStartDpdPathDelayV2* cnf);
VELK_API VELK_RESULT VELK_MMRf_StartDpdPathDelaySearchV3(uint32_t ms_timeout,
                                                         const MMRfTestCmdStartDpdPathDelayV3* req,
                                                         MMRfTestResultStartDpdPathDelayV3* cnf);
VELK_API VELK_RESULT VELK_MMRf_StartDpdPathDelaySearchV3_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdStartDpdPathDelayV3* req,
    MMRfTestResultStartDpdPathDelayV3* cnf);

// A read takes up to 260 routes, but a setting only 210. A full list that was read doesn't fit
// into one request to write: 50 routes would be left over.
typedef struct MMRfLteDpdDelayRoutes {
  uint16_t route_num;
  MMRfCompRoutePath route_info[260];
} MMRfLteDpdDelayRoutes;

typedef struct MMRfTestCmdGetDpdPathDelaySearchV2 {
  uint16_t rat_idx;
  union {
    MMRfLteDpdDelayRoutes lte_info;
    struct {
      // V2 gives only the number of bands, whereas V3 also lists them in `rf_band_info`.
      uint16_t band_num;
    } wcdma_info;
  } mm_req;
} MMRfTestCmdGetDpdPathDelaySearchV2;

typedef struct MMRfTestCmdGetDpdPathDelaySearchV3 {
  uint16_t rat_idx;
  union {
    MMRfLteDpdDelayRoutes lte_dpd_delay_req;
    struct {
      uint16_t band_num;
      uint16_t rf_band_info[5];
    } wcdma_dpd_delay_req;
    struct {
      uint8_t rf_mode;
      uint8_t band_num;
      uint8_t band_class[22];
    } c2k_dpd_delay_req;
  } mm_dpd_delay_req;
} MMRfTestCmdGetDpdPathDelaySearchV3;

// Has no frequencies, only the delays by subband. To know which frequency a row is for, keep the
// `subband_freq` that was sent with the setting. `rf_band`, `comp_route` and `path_select`
// identify the route.
typedef struct MMRfLteDpdDelayOfRoute {
  uint16_t rf_band;
  uint16_t comp_route;
  uint16_t path_select;
  int16_t dpd_tr[15][6];
} MMRfLteDpdDelayOfRoute;

typedef struct MMRfWcdmaDpdDelayOfBand {
  uint16_t rf_band;
  int16_t dpd_tr[15];
} MMRfWcdmaDpdDelayOfBand;
// Reuses the entry of the setting, so for CDMA2000 the frequencies do come back with the delays.
typedef MMRfTestCmdSetC2kDpdPathDelaySearchBandInfoV3 MMRfC2kDpdDelayOfBand;

// In both results only the entries that the target reports are written, as far as the array goes;
// also with a bad status, which gives VELK_FAILED.
typedef union MMRfTestResultGetDpdPathDelaySearchV2 {
  struct {
    MMRfLteDpdDelayOfRoute route_info[260];
  } lte;
  struct {
    MMRfWcdmaDpdDelayOfBand band_info[5];
  } wcdma;
} MMRfTestResultGetDpdPathDelaySearchV2;

// Nothing in it tells the arm or the number of entries: the caller goes by its own request, and
// clears the union first to recognise entries that weren't written. The entries start behind the
// reserved fields, at byte 6 for LTE and WCDMA and at byte 2 for CDMA2000, while in V2 they start
// at 0.
typedef union MMRfTestResultGetDpdPathDelaySearchV3 {
  struct {
    uint16_t reserved[3];
    MMRfLteDpdDelayOfRoute route_info[260];
  } lte;
  struct {
    uint16_t reserved[3];
    MMRfWcdmaDpdDelayOfBand band_info[5];
  } wcdma;
  struct {
    uint16_t reserved;
    MMRfC2kDpdDelayOfBand band_info[22];
  } c2k;
} MMRfTestResultGetDpdPathDelaySearchV3;

// Reads what a search has found, after the Start call has returned a valid status. On VELK_FAILED
// the result may already be partly overwritten, so don't keep earlier delays in it.
VELK_API VELK_RESULT VELK_MMRf_GetDpdPathDelaySearchResultV2(
    uint32_t ms_timeout, const MMRfTestCmdGetDpdPathDelaySearchV2* req,
    MMRfTestResultGetDpdPathDelaySearchV2* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetDpdPathDelaySearchResultV2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdGetDpdPathDelaySearchV2* req,
    MMRfTestResultGetDpdPathDelaySearchV2* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetDpdPathDelaySearchResultV3(
    uint32_t ms_timeout, const MMRfTestCmdGetDpdPathDelaySearchV3* req,
    MMRfTestResultGetDpdPathDelaySearchV3* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetDpdPathDelaySearchResultV3_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdGetDpdPathDelaySearchV3* req,
    MMRfTestResultGetDpdPathDelaySearchV3* cnf);

#endif
