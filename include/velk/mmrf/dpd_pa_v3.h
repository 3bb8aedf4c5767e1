// The calibration of power amplifier and pre-distortion in one, V3 and V5. What dpd_pa.h
// says of V2 holds here too, but that V3 also serves CDMA2000, and that for LTE in V5 a status
// other than 1 gives VELK_FAILED.
//
// The "all" records of LTE and WCDMA travel as they are. Writing them gives VELK_INTERNAL_DB_ERROR
// when the target's have another size.
#ifndef VELK_MMRF_DPD_PA_V3_H
#define VELK_MMRF_DPD_PA_V3_H

#include "velk/mmrf/dpd_pa_records.h"
#include "velk/mmrf/radios.h"

// --- Start

typedef struct ERfTestCmdAptRefChannelOneRouteV3 {
  uint16_t comp_route;
  uint16_t path_select;
  uint16_t apt_ref_channel;
  int16_t tpc_wanted_p_offset;
} ERfTestCmdAptRefChannelOneRouteV3;

typedef struct URfTestCmdAptRefChannelOneBandV3 {
  uint16_t band_num;
  uint16_t apt_ref_channel;
  int16_t tpc_wanted_p_offset;
} URfTestCmdAptRefChannelOneBandV3;

typedef struct C2kTestCmdAptRefChannelOneBandV3 {
  uint16_t apt_ref_channel;
  int16_t tpc_wanted_p_offset;
} C2kTestCmdAptRefChannelOneBandV3;

typedef union MMRfDpdStartInfoV3 {
  struct {
    uint16_t num_of_route_and_ps;  // counts the records
    uint16_t num_of_band;
    uint16_t cal_band[25];
  } lte_dpd_req;
  struct {
    uint16_t num_of_band;
    uint16_t cal_band[5] VELK_COUNTED_BY(num_of_band);
  } wcdma_dpd_req;
  struct {
    uint8_t tempIdx;
    uint8_t rfMode;
    uint8_t num_of_band;
    uint8_t cal_band[22] VELK_COUNTED_BY(num_of_band);
  } c2k_dpd_req;
} MMRfDpdStartInfoV3;

typedef struct MMRfTestCmdStartDpdPaAndDpdFacCalReqV3 {
  uint16_t rat_idx;
  MMRfDpdStartInfoV3 mm_dpd_info;
  union {
    ERfTestCmdAptRefChannelOneRouteV3 lte[MMRF_ROOM_FOR(ERfTestCmdAptRefChannelOneRouteV3)];
    URfTestCmdAptRefChannelOneBandV3 wcdma[MMRF_ROOM_FOR(URfTestCmdAptRefChannelOneBandV3)];
    C2kTestCmdAptRefChannelOneBandV3 c2k[MMRF_ROOM_FOR(C2kTestCmdAptRefChannelOneBandV3)];
  } records VELK_UNUSED;
} MMRfTestCmdStartDpdPaAndDpdFacCalReqV3;

typedef union MMRfDpdStartInfoV5 {
  struct {
    uint16_t num_of_band;
    uint16_t cal_band[8] VELK_COUNTED_BY(num_of_band);
  } wcdma_dpd_req;
} MMRfDpdStartInfoV5;

// For WCDMA alone.
typedef struct MMRfTestCmdStartDpdPaAndDpdFacCalReqV5 {
  uint16_t rat_idx;
  MMRfDpdStartInfoV5 mm_dpd_info;
  union {
    URfTestCmdAptRefChannelOneBandV3 wcdma[MMRF_ROOM_FOR(URfTestCmdAptRefChannelOneBandV3)];
  } records VELK_UNUSED;
} MMRfTestCmdStartDpdPaAndDpdFacCalReqV5;

// How far the calibration has come.
typedef struct MMRfDpdProgressV3 {
  uint8_t status;
  uint16_t curr_band_num;
  uint32_t curr_subband_idx;
  uint32_t curr_gain_idx;
  int16_t pa_gain;
} MMRfDpdProgressV3;

typedef struct MMRfC2kDpdProgressV3 {
  uint8_t bandNum;
  uint8_t reserved[22] VELK_UNUSED;
  uint8_t status;
  uint8_t curr_band_num;
  uint16_t curr_channel;
  uint16_t curr_pa_idx;
  int16_t pa_gain;
} MMRfC2kDpdProgressV3;

typedef struct MMRfTestResultStartDpdPaAndDpdFacCalCnfV3 {
  uint16_t rat_idx;
  union {
    MMRfDpdProgressV3 lte_dpd_status;
    MMRfDpdProgressV3 wcdma_dpd_status;
    MMRfC2kDpdProgressV3 c2k_dpd_status;
  } mm_dpd_cnf;
} MMRfTestResultStartDpdPaAndDpdFacCalCnfV3;

VELK_API VELK_RESULT VELK_MMRf_StartDpdPaAndDpdFacCal_V3(
    uint32_t ms_timeout, const MMRfTestCmdStartDpdPaAndDpdFacCalReqV3* req,
    MMRfTestResultStartDpdPaAndDpdFacCalCnfV3* cnf);
VELK_API VELK_RESULT VELK_MMRf_StartDpdPaAndDpdFacCal_V3_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdStartDpdPaAndDpdFacCalReqV3* req,
    MMRfTestResultStartDpdPaAndDpdFacCalCnfV3* cnf);
VELK_API VELK_RESULT VELK_MMRf_StartDpdPaAndDpdFacCal_V5(
    uint32_t ms_timeout, const MMRfTestCmdStartDpdPaAndDpdFacCalReqV5* req,
    MMRfTestResultStartDpdPaAndDpdFacCalCnfV3* cnf);
VELK_API VELK_RESULT VELK_MMRf_StartDpdPaAndDpdFacCal_V5_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdStartDpdPaAndDpdFacCalReqV5* req,
    MMRfTestResultStartDpdPaAndDpdFacCalCnfV3* cnf);

// --- Read

typedef struct MMRfLteDpdRoutesV3 {
  uint16_t num_of_route_and_ps;  // in V5 more than 11 give VELK_INTERNAL_DB_ERROR
  MMRfCompRoutePath route_info[11];
} MMRfLteDpdRoutesV3;

typedef struct MMRfTestCmdGetDpdPaAndDpdFacCalAllReqV3 {
  uint16_t rat_idx;
  union {
    MMRfLteDpdRoutesV3 lte_dpd_req;
    struct {
      uint16_t num_of_band;
      uint16_t band_num[5];
    } wcdma_dpd_req;
    struct {
      uint8_t rfMode;
      uint8_t num_of_band;
      uint8_t bandClass[22];
    } c2k_dpd_req;
  } mm_dpd_req;
} MMRfTestCmdGetDpdPaAndDpdFacCalAllReqV3;

typedef struct MMRfTestCmdGetDpdPaAndDpdFacCalAllReqV5 {
  uint16_t rat_idx;
  union {
    MMRfLteDpdRoutesV3 lte_dpd_req;
    struct {
      uint16_t num_of_band;
      uint16_t band_num[8];
    } wcdma_dpd_req;
  } mm_dpd_req;
} MMRfTestCmdGetDpdPaAndDpdFacCalAllReqV5;

typedef union MMRfDpdReadStatusV3 {
  struct {
    uint16_t num_of_route_and_ps;
    uint8_t get_status;
  } lte_dpd_cnf;
  struct {
    uint16_t num_of_band;
    uint8_t get_status;
  } wcdma_dpd_cnf;
  struct {
    uint8_t num_of_band;
    uint8_t get_status;
  } c2k_dpd_cnf;
} MMRfDpdReadStatusV3;

typedef struct MMRfTestResultGetDpdPaAndDpdFacCalAllCnfV3 {
  uint16_t rat_idx;
  MMRfDpdReadStatusV3 mm_dpd_cnf;
  union {
    ERfTestCmdSetDpdPaAndDpdFacCalAllOneRouteV3 lte[28];
    URfTestCmdSetDpdPaAndDpdFacCalAllOneBandV3 wcdma[32];
    C2kTestResultGetDpdPaAndDpdFacCalAllOneBandV3 c2k[22];
  } records VELK_UNUSED;
} MMRfTestResultGetDpdPaAndDpdFacCalAllCnfV3;

typedef union MMRfDpdReadStatusV5 {
  struct {
    uint8_t get_status;
    uint16_t num_of_route_and_ps;
  } lte_dpd_cnf;
  struct {
    uint8_t get_status;
    uint16_t num_of_band;
  } wcdma_dpd_cnf;
} MMRfDpdReadStatusV5;

typedef struct MMRfTestResultGetDpdPaAndDpdFacCalAllCnfV5 {
  uint16_t rat_idx;
  MMRfDpdReadStatusV5 mm_dpd_cnf;
  union {
    ERfTestCmdSetDpdPaAndDpdFacCalAllOneRouteV5 lte[11];
    URfTestCmdSetDpdPaAndDpdFacCalAllOneBandV3 wcdma[12];
  } records VELK_UNUSED;
} MMRfTestResultGetDpdPaAndDpdFacCalAllCnfV5;

VELK_API VELK_RESULT VELK_MMRf_GetDpdPaAndDpdFacCalAll_V3(
    uint32_t ms_timeout, const MMRfTestCmdGetDpdPaAndDpdFacCalAllReqV3* req,
    MMRfTestResultGetDpdPaAndDpdFacCalAllCnfV3* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetDpdPaAndDpdFacCalAll_V3_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdGetDpdPaAndDpdFacCalAllReqV3* req,
    MMRfTestResultGetDpdPaAndDpdFacCalAllCnfV3* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetDpdPaAndDpdFacCalAll_V5(
    uint32_t ms_timeout, const MMRfTestCmdGetDpdPaAndDpdFacCalAllReqV5* req,
    MMRfTestResultGetDpdPaAndDpdFacCalAllCnfV5* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetDpdPaAndDpdFacCalAll_V5_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdGetDpdPaAndDpdFacCalAllReqV5* req,
    MMRfTestResultGetDpdPaAndDpdFacCalAllCnfV5* cnf);

// --- Write, V3

typedef union MMRfDpdWriteInfoV3 {
  struct {
    uint16_t num_of_route_and_ps;
  } lte_dpd_req;
  struct {
    uint16_t num_of_band;
  } wcdma_dpd_req;
  struct {
    uint8_t updateNvram;
    uint8_t rfMode;
    uint8_t num_of_band;
    uint8_t bandClass[22];
  } c2k_dpd_req;
} MMRfDpdWriteInfoV3;

typedef struct MMRfTestSetDpdPaAndDpdFacCalAllReqV3 {
  uint16_t rat_idx;
  MMRfDpdWriteInfoV3 mm_dpd_info;
  union {
    ERfTestCmdSetDpdPaAndDpdFacCalAllOneRouteV3
        lte[MMRF_ROOM_FOR(ERfTestCmdSetDpdPaAndDpdFacCalAllOneRouteV3)];
    URfTestCmdSetDpdPaAndDpdFacCalAllOneBandV3
        wcdma[MMRF_ROOM_FOR(URfTestCmdSetDpdPaAndDpdFacCalAllOneBandV3)];
    C2kTestCmdSetDpdPaAndDpdFacCalAllOneBandV3
        c2k[MMRF_ROOM_FOR(C2kTestCmdSetDpdPaAndDpdFacCalAllOneBandV3)];
  } records VELK_UNUSED;
} MMRfTestSetDpdPaAndDpdFacCalAllReqV3;

typedef struct MMRfTestCmdSetDpdPaAndDpdFacCalPartialReqV3 {
  uint16_t rat_idx;
  MMRfDpdWriteInfoV3 mm_dpd_info;
  union {
    ERfTestCmdSetDpdPaAndDpdFacCalPartialOneRouteV3
        lte[MMRF_ROOM_FOR(ERfTestCmdSetDpdPaAndDpdFacCalPartialOneRouteV3)];
    URfTestCmdSetDpdPaAndDpdFacCalPartialOneBandV3
        wcdma[MMRF_ROOM_FOR(URfTestCmdSetDpdPaAndDpdFacCalPartialOneBandV3)];
    C2kTestCmdSetDpdPaAndDpdFacCalPartialOneBandV3
        c2k[MMRF_ROOM_FOR(C2kTestCmdSetDpdPaAndDpdFacCalPartialOneBandV3)];
  } records VELK_UNUSED;
} MMRfTestCmdSetDpdPaAndDpdFacCalPartialReqV3;

typedef struct MMRfLteDpdWriteAllStatusV3 {
  uint16_t num_of_route_and_ps;
  uint8_t coarse_status;
  uint8_t route_status[11] VELK_COUNTED_BY(num_of_route_and_ps);
} MMRfLteDpdWriteAllStatusV3;

typedef struct MMRfWcdmaDpdWriteStatusV3 {
  uint16_t num_of_band;
  uint8_t status;
} MMRfWcdmaDpdWriteStatusV3;

typedef struct MMRfC2kDpdWriteStatusV3 {
  uint8_t num_of_band;
  uint8_t status;
} MMRfC2kDpdWriteStatusV3;

typedef struct MMRfTestSetDpdPaAndDpdFacCalAllCnfV3 {
  uint16_t rat_idx;
  union {
    MMRfLteDpdWriteAllStatusV3 lte_dpd_cnf;
    MMRfWcdmaDpdWriteStatusV3 wcdma_dpd_cnf;
    MMRfC2kDpdWriteStatusV3 c2k_dpd_cnf;
  } mm_dpd_cnf;
} MMRfTestSetDpdPaAndDpdFacCalAllCnfV3;

typedef struct MMRfTestResultSetDpdPaAndDpdFacCalPartialCnfV3 {
  uint16_t rat_idx;
  union {
    struct {
      uint16_t num_of_route_and_ps;
      uint8_t coarse_status;
      uint8_t route_status[63] VELK_COUNTED_BY(num_of_route_and_ps);
    } lte_dpd_cnf;
    MMRfWcdmaDpdWriteStatusV3 wcdma_dpd_cnf;
    MMRfC2kDpdWriteStatusV3 c2k_dpd_cnf;
  } mm_dpd_cnf;
} MMRfTestResultSetDpdPaAndDpdFacCalPartialCnfV3;

VELK_API VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalAll_V3(
    uint32_t ms_timeout, const MMRfTestSetDpdPaAndDpdFacCalAllReqV3* req,
    MMRfTestSetDpdPaAndDpdFacCalAllCnfV3* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalAll_V3_r(
    int handle, uint32_t ms_timeout, const MMRfTestSetDpdPaAndDpdFacCalAllReqV3* req,
    MMRfTestSetDpdPaAndDpdFacCalAllCnfV3* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V3(
    uint32_t ms_timeout, const MMRfTestCmdSetDpdPaAndDpdFacCalPartialReqV3* req,
    MMRfTestResultSetDpdPaAndDpdFacCalPartialCnfV3* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V3_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdSetDpdPaAndDpdFacCalPartialReqV3* req,
    MMRfTestResultSetDpdPaAndDpdFacCalPartialCnfV3* cnf);

// --- Write, V5

typedef union MMRfDpdWriteInfoV5 {
  struct {
    uint16_t num_of_route_and_ps;
  } lte_dpd_req;
  struct {
    uint16_t num_of_band;
  } wcdma_dpd_req;
} MMRfDpdWriteInfoV5;

typedef struct MMRfTestCmdSetDpdPaAndDpdFacCalAllReqV5 {
  uint16_t rat_idx;
  MMRfDpdWriteInfoV5 mm_dpd_info;
  union {
    ERfTestCmdSetDpdPaAndDpdFacCalAllOneRouteV5
        lte[MMRF_ROOM_FOR(ERfTestCmdSetDpdPaAndDpdFacCalAllOneRouteV5)];
    URfTestCmdSetDpdPaAndDpdFacCalAllOneBandV3
        wcdma[MMRF_ROOM_FOR(URfTestCmdSetDpdPaAndDpdFacCalAllOneBandV3)];
  } records VELK_UNUSED;
} MMRfTestCmdSetDpdPaAndDpdFacCalAllReqV5;

typedef struct MMRfTestCmdSetDpdPaAndDpdFacCalPartialReqV5 {
  uint16_t rat_idx;
  MMRfDpdWriteInfoV5 mm_dpd_info;
  union {
    ERfTestCmdSetDpdPaAndDpdFacCalPartialOneRouteV5
        lte[MMRF_ROOM_FOR(ERfTestCmdSetDpdPaAndDpdFacCalPartialOneRouteV5)];
    URfTestCmdSetDpdPaAndDpdFacCalPartialOneBandV3
        wcdma[MMRF_ROOM_FOR(URfTestCmdSetDpdPaAndDpdFacCalPartialOneBandV3)];
  } records VELK_UNUSED;
} MMRfTestCmdSetDpdPaAndDpdFacCalPartialReqV5;

typedef struct MMRfTestResultSetDpdPaAndDpdFacCalAllCnfV5 {
  uint16_t rat_idx;
  union {
    MMRfLteDpdWriteAllStatusV3 lte_dpd_cnf;
    MMRfWcdmaDpdWriteStatusV3 wcdma_dpd_cnf;
  } mm_dpd_cnf;
} MMRfTestResultSetDpdPaAndDpdFacCalAllCnfV5;

typedef struct MMRfTestResultSetDpdPaAndDpdFacCalPartialCnfV5 {
  uint16_t rat_idx;
  union {
    struct {
      uint16_t num_of_route_and_ps;
      uint8_t coarse_status;
      uint8_t route_status[120] VELK_COUNTED_BY(num_of_route_and_ps);
    } lte_dpd_cnf;
    MMRfWcdmaDpdWriteStatusV3 wcdma_dpd_cnf;
  } mm_dpd_cnf;
} MMRfTestResultSetDpdPaAndDpdFacCalPartialCnfV5;

VELK_API VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalAll_V5(
    uint32_t ms_timeout, const MMRfTestCmdSetDpdPaAndDpdFacCalAllReqV5* req,
    MMRfTestResultSetDpdPaAndDpdFacCalAllCnfV5* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalAll_V5_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdSetDpdPaAndDpdFacCalAllReqV5* req,
    MMRfTestResultSetDpdPaAndDpdFacCalAllCnfV5* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V5(
    uint32_t ms_timeout, const MMRfTestCmdSetDpdPaAndDpdFacCalPartialReqV5* req,
    MMRfTestResultSetDpdPaAndDpdFacCalPartialCnfV5* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V5_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdSetDpdPaAndDpdFacCalPartialReqV5* req,
    MMRfTestResultSetDpdPaAndDpdFacCalPartialCnfV5* cnf);

#endif
