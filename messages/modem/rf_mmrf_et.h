// Envelope tracking up to V5, where the messages differ from what callers pass.
#pragma once

#include "messages/modem/rf_mmrf_dpd.h"
#include "velk/mmrf/et.h"
#include "velk/mmrf/et_v3.h"
#include "velk/mmrf/et_v5.h"

namespace modem {

// --- V1

struct MMRfEtModeReq {
  uint16_t rat_idx, et_mode;
  // The union takes its full room whatever et_mode is, so the request has one length for all
  // modes.
  union {
    MMRfEtForcedSetting force_et_setting;
  } et_setting;
};

struct MMRfEtStartRpt {
  uint16_t et_cal_start_status, et_cal_start_error_code;
  MMRfRatDim et_cal_start_dim;
};
struct MMRfEtGetRpt {
  uint16_t et_cal_get_status, et_cal_get_error_code;
  MMRfTestCmdGetEtCalSetting et_cal_set_get_dim;
};
struct MMRfEtSetRpt {
  uint16_t et_cal_set_status, et_cal_set_error_code;
  // This is the type that MMRfEtGetRpt repeats too, so the two reports have the same layout and
  // differ in their names.
  MMRfTestCmdGetEtCalSetting et_cal_set_get_dim;
};
struct MMRfEtDelayCheckRpt {
  uint16_t et_path_delay_check_status, et_path_delay_check_error_code;
  MMRfRatDim et_path_delay_check_dim;
};
struct MMRfEtDelayStartRpt {
  uint16_t et_path_delay_start_status, et_path_delay_start_error_code;
  MMRfTestCmdEtPathDelayStartSetting et_path_delay_start_dim;
};
struct MMRfEtModeRpt {
  // Nothing of the request is repeated, so a caller has to remember which mode it asked for.
  uint16_t et_status, et_error_code;
};
struct MMRfToolUsageRpt {
  uint16_t set_tool_usage_to_l1_status, set_tool_usage_to_l1_error_code;
  MMRfTestCmdEtSetToolUsage set_tool_usage_to_l1_dim;
};

// Callers know their request by this name.
using MMRfTestCmdEtPathDelayCheckResult = MMRfTestResultEtPathDelayCheckResult;

// --- V2

struct MMRfEtStartDimV2 {
  uint16_t rat_idx, route_num, cmd_set_done;
};
struct MMRfEtGetDimV2 {
  uint16_t route_num;
  MMRfRoutePath route_info[15];
};
struct MMRfEtSetDimV2 {
  uint16_t rat_idx, route_num;
};

struct MMRfEtStartRptV2 {
  uint8_t et_status, et_error_code;
  // Status and error code are bytes in V2, so the echo begins at offset 2, where V1 has it at 4.
  // The report is 2 + 6 = 8 bytes long.
  MMRfEtStartDimV2 et_dim_v2;
};
struct MMRfEtGetRptV2 {
  // A byte of padding follows, because route_num needs an even offset.
  uint8_t get_status;
  uint16_t route_num;
};
struct MMRfEtSetRptV2 {
  uint16_t route_num;
  // The array begins at offset 3 and fills the record to 2 + 1 + 13 = 16 bytes. It has 13 places
  // where MMRfEtGetDimV2 has 15, so an index that is valid there can run past the end here.
  uint8_t coarse_status, route_status[13];
};
struct MMRfEtDelayCheckRptV2 {
  uint8_t et_path_delay_check_status, et_path_delay_check_error_code;
  uint16_t rat_idx;
};
struct MMRfEtDelayStartRptV2 {
  uint8_t et_path_delay_start_status, et_path_delay_start_error_code;
  MMRfTestCmdEtPathDelayStartSettingV2 et_path_delay_start_dim_v2;
};
struct MMRfEtPaGainAdjustRpt {
  uint8_t pa_gain_adjust_status, pa_gain_adjust_error_code;
};
using MMRfTestEtPaGainAdjustRpt = MMRfEtPaGainAdjustRpt;

// --- V3 and V5. Each has a union for the radios, of which only LTE is served.

struct MMRfEtStartReqV3 {
  uint16_t rat_idx;
  union {
    struct {
      // The bands stand between the count and cmd_set_done, which therefore lies at offset 4 + 25
      // * 2 = 54 of the request.
      uint16_t route_num, cal_band[25], cmd_set_done;
    } lte_start_info;
  } start_info;
};
struct MMRfEtStartReqV5 {
  uint16_t rat_idx;
  union {
    struct {
      // Without the bands cmd_set_done moves up to offset 4, so a V3 request can't be sent as V5
      // by cutting it short. Fields have to be copied by name.
      uint16_t route_num, cmd_set_done, etk_type;
    } lte_start_info;
  } start_info;
};
struct MMRfEtStartCnf {
  uint16_t et_rat_idx;
  union {
    struct {
      // A byte of padding follows, and band begins at offset 4 of the record.
      uint8_t status;
      uint16_t band, route, subband;
    } lte_et_error_msg;
  } et_error_msg;
};

struct MMRfEtGetReqV3 {
  uint16_t rat_idx;
  union {
    struct {
      uint16_t route_num;
      MMRfRoutePath route_info[40];
    } lte_get_req_info;
  } get_req_info;
};
struct MMRfEtGetReqV5 {
  // This flag tells which half of get_req_info counts, and rat_idx then tells the radio within it.
  // Both have to be set before the union can be read rightly.
  uint8_t is_get_all;
  uint16_t rat_idx;
  union {
    union {
      struct {
        uint16_t route_num;
        MMRfRoutePath route_info[43];
      } lte_get_req_info;
    } get_partial_req_info;
    // This form holds 27 routes and the partial one 43. They share their memory, so the larger one
    // sets the length of the request, and the limit for route_num depends on is_get_all.
    union {
      struct {
        uint16_t route_num;
        MMRfRoutePath route_info[27];
      } lte_get_req_info;
    } get_all_req_info;
  } get_req_info;
};
union MMRfEtGetCnfInfo {
  struct {
    uint16_t route_num;
    uint8_t get_status;
  } lte_get_cnf_info;
};
struct MMRfEtGetCnfV3 {
  uint16_t rat_idx;
  MMRfEtGetCnfInfo get_cnf_info;
};
struct MMRfEtGetCnfV5 {
  uint8_t is_get_all;
  uint16_t rat_idx;
  // The flag and its padding push this to offset 4, where V3 has it at 2.
  MMRfEtGetCnfInfo get_cnf_info;
};

struct MMRfEtSetReq {
  uint16_t rat_idx;
  union {
    struct {
      uint16_t route_num;
    } lte_set_req_info;
  } set_req_info;
};
struct MMRfEtSetCnfV3 {
  uint16_t rat_idx;
  union {
    struct {
      uint16_t route_num;
      uint8_t route_status[40];
    } lte_set_cnf_info;
  } set_cnf_info;
};
struct MMRfEtSetCnfV5 {
  uint16_t rat_idx;
  union {
    struct {
      uint16_t route_num;
      // There are 28 places here and 40 in V3, so route_num needs a different bound for each
      // version.
      uint8_t route_status[28];
    } lte_set_cnf_info;
  } set_cnf_info;
};

struct MMRfEtDelayStartReqV3 {
  uint16_t rat_idx;
  union {
    struct {
      uint16_t band, route_idx, path_select, SubbandFreq, RbIdx;
      // The offset is signed, unlike the fields before it, so it must not pass through an unsigned
      // type that is wider.
      int16_t Offset;
    } lte_delay_search_info;
  } delay_search_info;
};
struct MMRfEtDelayStartCnfV3 {
  uint16_t rat_idx;
  union {
    // The status is one byte at offset 2. The alignment of rat_idx adds another byte behind it, so
    // the record is 4 bytes long.
    uint8_t lte_et_path_delay_start_status;
  } et_path_delay_start_status;
};
struct MMRfEtDelayCheckCnfV3 {
  uint16_t rat_idx;
  union {
    uint8_t lte_et_path_delay_check_status;
  } et_path_delay_check_status;
};
struct MMRfEtLabTuningInfoCnfV5 {
  uint16_t rat_idx;
  union {
    // The union has the same name as in MMRfEtDelayCheckCnfV3, but its member is called
    // differently, so code for one doesn't compile for the other.
    uint8_t lte_status;
  } et_path_delay_check_status;
};
struct MMRfEtPaParameterSearchCnf {
  uint8_t status;
};

}  // namespace modem
