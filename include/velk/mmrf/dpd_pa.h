// The calibration of power amplifier and pre-distortion in one, V2, for LTE and WCDMA.
//
// `rat_idx` chooses the arm of each union; that of another radio gives VELK_FAILED, and a count of
// bands above its array VELK_INTERNAL_DB_ERROR. The statuses in an answer don't decide the result:
// the caller must look at them, and 1 is good.
#ifndef VELK_MMRF_DPD_PA_H
#define VELK_MMRF_DPD_PA_H

#include "velk/mmrf/dpd_pa_records.h"
#include "velk/mmrf/radios.h"

// --- Start

typedef struct MMRfTestCmdLteAptRefChannelOneRoute {
  uint16_t comp_route;
  uint16_t path_select;
  uint16_t apt_ref_channel;
} MMRfTestCmdLteAptRefChannelOneRoute;

typedef struct MMRfTestCmdWcdmaAptRefChannelOneBand {
  uint16_t rf_band;
  uint16_t apt_ref_channel;
  int16_t tpc_wanted_p_offset;
} MMRfTestCmdWcdmaAptRefChannelOneBand;

typedef union MMRfDpdStartInfoV2 {
  struct {
    uint16_t route_ps_num;
  } lte_dpd_req;
  struct {
    uint16_t num_of_band;
    uint16_t cal_rf_band[5] VELK_COUNTED_BY(num_of_band);
  } wcdma_dpd_req;
} MMRfDpdStartInfoV2;

typedef struct MMRfTestCmdStartDpdPaAndDpdFacCalReq {
  uint16_t rat_idx;
  MMRfDpdStartInfoV2 mm_dpd_info;
  union {
    MMRfTestCmdLteAptRefChannelOneRoute lte[MMRF_ROOM_FOR(MMRfTestCmdLteAptRefChannelOneRoute)];
    MMRfTestCmdWcdmaAptRefChannelOneBand wcdma[MMRF_ROOM_FOR(MMRfTestCmdWcdmaAptRefChannelOneBand)];
  } records VELK_UNUSED;
} MMRfTestCmdStartDpdPaAndDpdFacCalReq;

typedef struct MMRfTestResultStartDpdPaAndDpdFacCalCnf {
  uint16_t rat_idx;
  union {
    uint16_t lte_dpd_status;
    struct {
      uint16_t wcdma_dpd_status;
      uint16_t curr_rf_band;
      uint16_t curr_subband_idx;
      uint16_t curr_gain_idx;
      int16_t pa_gain;
    } wcdma_dpd_status;
  } mm_dpd_cnf;
} MMRfTestResultStartDpdPaAndDpdFacCalCnf;

VELK_API VELK_RESULT VELK_MMRf_StartDpdPaAndDpdFacCal_V2(
    uint32_t ms_timeout, const MMRfTestCmdStartDpdPaAndDpdFacCalReq* req,
    MMRfTestResultStartDpdPaAndDpdFacCalCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_StartDpdPaAndDpdFacCal_V2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdStartDpdPaAndDpdFacCalReq* req,
    MMRfTestResultStartDpdPaAndDpdFacCalCnf* cnf);

// --- Read

typedef struct MMRfTestCmdGetDpdPaAndDpdFacCalAllReq {
  uint16_t rat_idx;
  union {
    struct {
      uint16_t route_num;
      MMRfRoutePath route_info[6];
    } lte_dpd_req;
    struct {
      uint16_t num_of_band;
      uint16_t rf_band[5] VELK_COUNTED_BY(num_of_band);
    } wcdma_dpd_req;
  } mm_dpd_req;
} MMRfTestCmdGetDpdPaAndDpdFacCalAllReq;

typedef union MMRfDpdReadStatusV2 {
  struct {
    uint16_t route_num;
    uint16_t get_status;
  } lte_dpd_cnf;
  struct {
    uint16_t num_of_band;
    uint16_t get_status;
  } wcdma_dpd_cnf;
} MMRfDpdReadStatusV2;

typedef struct MMRfTestResultGetDpdPaAndDpdFacCalAllCnf {
  uint16_t rat_idx;
  MMRfDpdReadStatusV2 mm_dpd_cnf;
  union {
    MMRfTestResultGetLteDpdPaAndDpdFacCalAllOneRoute lte[6];
    MMRfTestResultGetWcdmaDpdPaAndDpdFacCalAllOneBand wcdma[6];
  } records VELK_UNUSED;
} MMRfTestResultGetDpdPaAndDpdFacCalAllCnf;

// VELK_FAILED, and no record, when the target counts more than it sends or the array holds.
VELK_API VELK_RESULT VELK_MMRf_GetDpdPaAndDpdFacCalAll_V2(
    uint32_t ms_timeout, const MMRfTestCmdGetDpdPaAndDpdFacCalAllReq* req,
    MMRfTestResultGetDpdPaAndDpdFacCalAllCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetDpdPaAndDpdFacCalAll_V2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdGetDpdPaAndDpdFacCalAllReq* req,
    MMRfTestResultGetDpdPaAndDpdFacCalAllCnf* cnf);

// --- Write

typedef union MMRfDpdWriteInfoV2 {
  struct {
    uint16_t route_num;
  } lte_dpd_req;
  struct {
    uint16_t num_of_band;
  } wcdma_dpd_req;
} MMRfDpdWriteInfoV2;

typedef struct MMRfTestSetDpdPaAndDpdFacCalAllReq {
  uint16_t rat_idx;
  MMRfDpdWriteInfoV2 mm_dpd_info;
  union {
    MMRfTestCmdSetLteDpdPaAndDpdFacCalAllOneRoute
        lte[MMRF_ROOM_FOR(MMRfTestCmdSetLteDpdPaAndDpdFacCalAllOneRoute)];
    MMRfTestCmdSetWcdmaDpdPaAndDpdFacCalAllOneBand
        wcdma[MMRF_ROOM_FOR(MMRfTestCmdSetWcdmaDpdPaAndDpdFacCalAllOneBand)];
  } records VELK_UNUSED;
} MMRfTestSetDpdPaAndDpdFacCalAllReq;

typedef struct MMRfTestCmdSetDpdPaAndDpdFacCalPartialReq {
  uint16_t rat_idx;
  MMRfDpdWriteInfoV2 mm_dpd_info;
  union {
    MMRfTestCmdSetLteDpdPaAndDpdFacCalPartialOneRoute
        lte[MMRF_ROOM_FOR(MMRfTestCmdSetLteDpdPaAndDpdFacCalPartialOneRoute)];
    MMRfTestCmdSetWcdmaDpdPaAndDpdFacCalPartialOneBand
        wcdma[MMRF_ROOM_FOR(MMRfTestCmdSetWcdmaDpdPaAndDpdFacCalPartialOneBand)];
  } records VELK_UNUSED;
} MMRfTestCmdSetDpdPaAndDpdFacCalPartialReq;

typedef struct MMRfWcdmaDpdWriteStatusV2 {
  uint16_t num_of_band;
  uint16_t status;
} MMRfWcdmaDpdWriteStatusV2;

typedef struct MMRfTestSetDpdPaAndDpdFacCalAllCnf {
  uint16_t rat_idx;
  union {
    struct {
      uint16_t route_num;
      uint16_t coarse_status;
      uint16_t route_status[6];
    } lte_dpd_cnf;
    MMRfWcdmaDpdWriteStatusV2 wcdma_dpd_cnf;
  } mm_dpd_cnf;
} MMRfTestSetDpdPaAndDpdFacCalAllCnf;

typedef struct MMRfTestResultSetDpdPaAndDpdFacCalPartialCnf {
  uint16_t rat_idx;
  union {
    struct {
      uint16_t route_num;
      uint16_t coarse_status;
      uint16_t route_status[63];
    } lte_dpd_cnf;
    MMRfWcdmaDpdWriteStatusV2 wcdma_dpd_cnf;
  } mm_dpd_cnf;
} MMRfTestResultSetDpdPaAndDpdFacCalPartialCnf;

VELK_API VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalAll_V2(
    uint32_t ms_timeout, const MMRfTestSetDpdPaAndDpdFacCalAllReq* req,
    MMRfTestSetDpdPaAndDpdFacCalAllCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalAll_V2_r(
    int handle, uint32_t ms_timeout, const MMRfTestSetDpdPaAndDpdFacCalAllReq* req,
    MMRfTestSetDpdPaAndDpdFacCalAllCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V2(
    uint32_t ms_timeout, const MMRfTestCmdSetDpdPaAndDpdFacCalPartialReq* req,
    MMRfTestResultSetDpdPaAndDpdFacCalPartialCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdSetDpdPaAndDpdFacCalPartialReq* req,
    MMRfTestResultSetDpdPaAndDpdFacCalPartialCnf* cnf);

#endif
