// Pre-distortion up to V5, where the messages differ from what callers pass.
#pragma once

#include "velk/mmrf/dpd.h"
#include "velk/mmrf/dpd_delay.h"
#include "velk/mmrf/dpd_pa.h"
#include "velk/mmrf/dpd_pa_v3.h"

namespace modem {

// All that many requests say, and that their reports repeat.
struct MMRfRatDim {
  // Reports that repeat nothing of their request but the radio embed this struct. It is two bytes
  // long, so it fits behind a pair of 16-bit status words without padding.
  uint16_t rat_idx;
};

// --- V1

struct MMRfDpdStartRpt {
  uint16_t dpd_status, dpd_error_code;
  // The request's parameters come back behind the two status words, so a reader can tell which
  // start the report answers.
  MMRfTestCmdDpdFacStartReq dpd_start_dim;
};
struct MMRfDpdSetGetRpt {
  uint16_t dpd_status, dpd_error_code;
  // The echo has the type of the get request. Whatever a set request holds beyond that type is not
  // repeated here.
  MMRfTestDpdGetFacParamReq dpd_set_get_dim;
};
struct MMRfDpdEnDisRpt {
  uint16_t dpd_status, dpd_error_code;
  MMRfTestDpdFacEnDisReq dpd_switch_cmd;
};

struct MMRfCim3StartRpt {
  uint16_t cim3_status, cim3_error_code;
  MMRfTestCmdCim3FacStartReq cim3_start_dim;
};
struct MMRfCim3SetGetRpt {
  uint16_t cim3_status, cim3_error_code;
  MMRfTestCim3GetFacParamReq cim3_set_get_dim;
};
struct MMRfCim3EnDisRpt {
  uint16_t cim3_status, cim3_error_code;
  MMRfTestCim3FacEnDisReq cim3_switch_cmd;
};

struct MMRfPaProfileStartRpt {
  uint16_t dpd_pa_status, dpd_pa_error_code;
  MMRfTestCmdDpdPaProfileFacStartReq dpd_pa_start_dim;
};
struct MMRfPaProfileSetGetRpt {
  uint16_t dpd_pa_status, dpd_pa_error_code;
  MMRfTestDpdGetPaProfileFacParamReq dpd_pa_set_get_dim;
};

struct MMRfLutConfigRpt {
  // Status and error code have 32 bits here and take 8 bytes, against 4 in the reports above, so
  // this record can't be read through one of those.
  int32_t get_config_status, get_config_error_code;
  MMRfTestCmdGetLUTConfig config;
};

// --- With the power amplifier. The records follow the message.

struct MMRfDpdPaStartReqV2 {
  uint16_t rat_idx;
  // The alignment of this member decides whether padding stands behind rat_idx: none for 2, two
  // bytes for 4. A change to the included record can therefore move it within the message.
  MMRfDpdStartInfoV2 mm_dpd_info;
};
struct MMRfDpdPaStartReqV3 {
  uint16_t rat_idx;
  MMRfDpdStartInfoV3 mm_dpd_info;
};
struct MMRfDpdPaStartReqV5 {
  uint16_t rat_idx;
  MMRfDpdStartInfoV5 mm_dpd_info;
};
struct MMRfDpdPaSetReqV2 {
  uint16_t rat_idx;
  MMRfDpdWriteInfoV2 mm_dpd_info;
};
struct MMRfDpdPaSetReqV3 {
  uint16_t rat_idx;
  MMRfDpdWriteInfoV3 mm_dpd_info;
};
struct MMRfDpdPaSetReqV5 {
  uint16_t rat_idx;
  MMRfDpdWriteInfoV5 mm_dpd_info;
};
struct MMRfDpdPaGetCnfV2 {
  uint16_t rat_idx;
  MMRfDpdReadStatusV2 mm_dpd_cnf;
};
struct MMRfDpdPaGetCnfV3 {
  uint16_t rat_idx;
  MMRfDpdReadStatusV3 mm_dpd_cnf;
};
struct MMRfDpdPaGetCnfV5 {
  uint16_t rat_idx;
  MMRfDpdReadStatusV5 mm_dpd_cnf;
};

using MMRfTestResultGetLteDpdPaAndDpdFacCalAllOneRoute =
    MMRfTestCmdSetLteDpdPaAndDpdFacCalAllOneRoute;
struct MMRfTestResultGetDpdPaAndDpdFacCalAllCnfPeer {
  // There is room for six routes. The element is an alias of the set command's record, so a route
  // that was read back can be set again without conversion.
  MMRfTestResultGetLteDpdPaAndDpdFacCalAllOneRoute cnfPeer[6];
};
using MMRfTestResultGetWcdmaDpdPaAndDpdFacCalAllOneBand =
    MMRfTestCmdSetWcdmaDpdPaAndDpdFacCalAllOneBand;
using C2kTestResultGetDpdPaAndDpdFacCalAllOneBandV3 = C2kTestCmdSetDpdPaAndDpdFacCalAllOneBandV3;

// --- The path delay

struct MMRfDpdDelayStartRpt {
  uint16_t dpd_path_delay_start_status, dpd_path_delay_start_error_code;
  MMRfTestCmdDpdPathDelayStartSetting dpd_path_delay_start_set;
};
struct MMRfDpdDelayCheckRpt {
  uint16_t dpd_path_delay_check_status, dpd_path_delay_check_error_code;
  MMRfRatDim dpd_path_delay_check_dim;
};
// Callers know their request by this name.
using MMRfTestCmdDpdPathDelayCheckResult = MMRfTestResultDpdPathDelayCheckResult;

struct MMRfDpdDelaySetReqV2 {
  uint16_t rat_idx;
  // Nothing in the union tells which member was filled, so rat_idx has to be read first. Both
  // members are one 16-bit count in the same place, which makes the request 4 bytes long for
  // either radio.
  union {
    struct {
      uint16_t route_num;
    } lte_info;
    struct {
      uint16_t band_num;
    } wcdma_info;
  } mm_req;
};
struct MMRfDpdDelaySetReqV3 {
  uint16_t rat_idx;
  // C2K makes the union 1 + 1 + 22 = 24 bytes long and the record 26, for the other radios too,
  // though they fill just the first two bytes of the union. Clear the record first, or the rest
  // holds whatever was in memory.
  union {
    struct {
      uint16_t route_num;
    } lte_dpd_delay_req;
    struct {
      uint16_t band_num;
    } wcdma_dpd_delay_req;
    struct {
      // These are bytes where the other radios have a 16-bit count. Read through the wrong member,
      // rf_mode 1 and band_num 2 become 0x0201, or 513, on a little-endian machine.
      uint8_t rf_mode, band_num, band_class[22];
    } c2k_dpd_delay_req;
  } mm_dpd_delay_req;
};

struct MMRfLteDpdDelaySetRpt {
  uint16_t route_num, coarse_status;
  // The 210 places match the routes that MMRfTestCmdSetLteDpdPathDelaySearchInfoPeerV2 can bring.
  uint16_t route_status[210];
};
struct MMRfWcdmaDpdDelaySetRptV2 {
  uint16_t band_num, coarse_status;
  // V2 has a status for single bands. MMRfWcdmaDpdDelaySetRptV3 has one status in all, so code
  // that looks up a band works with V2 alone.
  uint16_t band_status[5];
};
struct MMRfWcdmaDpdDelaySetRptV3 {
  uint16_t band_num, status;
};
struct MMRfC2kDpdDelaySetRpt {
  uint8_t band_num, set_status;
};
struct MMRfDpdDelaySetCnfV2 {
  uint16_t rat_idx;
  // LTE sets the size: 4 + 210 * 2 = 424 bytes, and 426 with rat_idx. WCDMA uses 14 bytes of the
  // union.
  union {
    MMRfLteDpdDelaySetRpt lte_rpt;
    MMRfWcdmaDpdDelaySetRptV2 wcdma_rpt;
  } mm_cnf;
};
struct MMRfDpdDelaySetCnfV3 {
  uint16_t rat_idx;
  union {
    MMRfLteDpdDelaySetRpt lte_dpd_delay_cnf;
    MMRfWcdmaDpdDelaySetRptV3 wcdma_dpd_delay_cnf;
    MMRfC2kDpdDelaySetRpt c2k_dpd_delay_cnf;
  } mm_dpd_delay_cnf;
};

struct MMRfDpdDelayStartCnfV2 {
  uint16_t rat_idx;
  // Both names stand for the same 16-bit word, so the status can be read without a look at
  // rat_idx.
  union {
    uint16_t lte_dpd_delay_status, wcdma_dpd_delay_status;
  } mm_cnf;
};
struct MMRfDpdDelayStartCnfV3 {
  uint16_t rat_idx;
  union {
    uint16_t lte_dpd_delay_status, wcdma_dpd_delay_status, c2k_dpd_delay_status;
  } mm_dpd_delay_cnf;
};

struct MMRfLteDpdDelayGetRpt {
  uint16_t route_num, get_status;
};
struct MMRfWcdmaDpdDelayGetRpt {
  uint16_t band_num, get_status;
};
struct MMRfC2kDpdDelayGetRpt {
  uint8_t band_num, get_status;
};
struct MMRfDpdDelayGetCnfV2 {
  uint16_t rat_idx;
  union {
    MMRfLteDpdDelayGetRpt lte_rpt;
    MMRfWcdmaDpdDelayGetRpt wcdma_rpt;
  } mm_cnf;
};
struct MMRfDpdDelayGetCnfV3 {
  uint16_t rat_idx;
  // The status stands at offset 4 of the record for LTE and WCDMA, but at offset 3 for C2K, whose
  // two fields are bytes.
  union {
    MMRfLteDpdDelayGetRpt lte_dpd_delay_cnf;
    MMRfWcdmaDpdDelayGetRpt wcdma_dpd_delay_cnf;
    MMRfC2kDpdDelayGetRpt c2k_dpd_delay_cnf;
  } mm_dpd_delay_cnf;
};

// Data, which end behind the entries that are counted.
struct MMRfTestCmdSetLteDpdPathDelaySearchInfoPeerV2 {
  MMRfTestCmdSetLteDpdPathDelaySearchRouteInfoV2 route_info[210];
};
struct MMRfTestCmdSetWcdmaDpdPathDelaySearchInfoPeerV2 {
  MMRfTestCmdSetWcdmaDpdPathDelaySearchBandInfoV2 band_info[5];
};
struct MMRfTestCmdSetC2kDpdPathDelaySearchInfoPeerV3 {
  MMRfTestCmdSetC2kDpdPathDelaySearchBandInfoV3 band_info[22];
};
struct MMRfTestResultGetLteDpdPathDelaySearchRptPeerV2 {
  // Results have room for 260 routes and settings for 210, so one limit can't serve both arrays.
  MMRfLteDpdDelayOfRoute route_info[260];
};
struct MMRfTestResultGetWcdmaDpdPathDelaySearchRptPeerV2 {
  MMRfWcdmaDpdDelayOfBand band_info[5];
};
struct MMRfTestResultGetC2kDpdPathDelaySearchRptPeerV3 {
  MMRfC2kDpdDelayOfBand band_info[22];
};

}  // namespace modem
