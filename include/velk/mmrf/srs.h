// The calibration of the sounding reference signal (SRS), which a route sends through several car
// kits. A count beyond its array gives VELK_INVALID_ARGUMENTS.
#ifndef VELK_MMRF_SRS_H
#define VELK_MMRF_SRS_H

#include "velk/mmrf/types.h"

// --- Which routes take part

typedef struct MMRfSrsCalInfoByRoute {
  uint16_t route_idx;
  uint16_t band;
  uint16_t route_idx_in_band;
  uint8_t used_carkit_number;
  uint8_t padding;
  uint8_t used_carkit_idx[12];
  uint8_t used_state_idx[12];
} MMRfSrsCalInfoByRoute;

typedef struct MMRfTestResultEnQuerySrsCalInfo {
  uint16_t access_route_num;
  MMRfSrsCalInfoByRoute route_info[500];
} MMRfTestResultEnQuerySrsCalInfo;

VELK_API VELK_RESULT VELK_MMRf_EnQuerySrsTxCalInfo_V7_r(int handle, uint32_t ms_timeout,
                                                        MMTST_RAT_E rat,
                                                        MMRfTestResultEnQuerySrsCalInfo* cnf);
VELK_API VELK_RESULT VELK_MMRf_EnQuerySrsTxCalInfo_V8_r(int handle, uint32_t ms_timeout,
                                                        MMTST_RAT_E rat,
                                                        MMRfTestResultEnQuerySrsCalInfo* cnf);

// --- Running it

typedef struct MMRfSrsCalCmdCommon {
  uint32_t rat;  // one of MMTST_RAT_E
  uint16_t access_route_num;
  uint8_t switch_time;
  uint8_t padding;
} MMRfSrsCalCmdCommon;

typedef struct MMRfSrsCalCmdTxInfo {
  uint16_t band;
  uint16_t route_idx;
  uint8_t freq_num;
  uint8_t used_carkit_number;
  uint8_t padding[2];
  int16_t prf;
  int16_t max_power;
} MMRfSrsCalCmdTxInfo;

typedef struct MMRfSrsCalCmdTxRaw {
  uint32_t ul_freq_khz[3];
  uint8_t used_carkit_idx[12];
  uint8_t used_state_idx[12];
} MMRfSrsCalCmdTxRaw;

typedef struct MMRfSrsCalCmdTxRoute {
  MMRfSrsCalCmdTxInfo info;
  MMRfSrsCalCmdTxRaw raw;
} MMRfSrsCalCmdTxRoute;

typedef struct MMRfTestCmdEnSrsTxCal {
  MMRfSrsCalCmdCommon common;
  MMRfSrsCalCmdTxRoute routes[1280];
} MMRfTestCmdEnSrsTxCal;

VELK_API VELK_RESULT VELK_MMRf_EnSrsTxCal_V7_r(int handle, uint32_t ms_timeout,
                                               const MMRfTestCmdEnSrsTxCal* req);

// --- Its results, at a low, a middle and a high frequency

typedef struct MMRfSrsCalCompForCarkit {
  int16_t power_diff_L;
  int16_t power_diff_M;
  int16_t power_diff_H;
  uint8_t padding[2];
} MMRfSrsCalCompForCarkit;

typedef struct MMRfSetSrsCalTpcForRoute {
  uint16_t route_idx;
  uint8_t padding[2];
  uint16_t band;
  uint16_t max_power;
  uint32_t frequency_L;
  uint32_t frequency_M;
  uint32_t frequency_H;
  MMRfSrsCalCompForCarkit power_diff[12];
} MMRfSetSrsCalTpcForRoute;

typedef struct MMRfTestCmdSetGetSrsCalTpc {
  MMRfSetSrsCalTpcForRoute routes[500];
} MMRfTestCmdSetGetSrsCalTpc;

typedef struct MMRfTestCmdSetGetSrsCalTpc_DynSize {
  const MMRfSetSrsCalTpcForRoute* routes;
  uint32_t count;
} MMRfTestCmdSetGetSrsCalTpc_DynSize;

typedef struct MMRfTestCmdSetSrsCalReq {
  uint32_t rat;
  uint16_t access_route_num;
  uint8_t padding[2];
} MMRfTestCmdSetSrsCalReq;

typedef struct MMRfGetSrsCalOneRoute {
  uint16_t route_idx;
  uint8_t padding[2];
} MMRfGetSrsCalOneRoute;

typedef struct MMRfTestCmdGetSrsCalReq {
  uint32_t rat;
  uint16_t access_route_num;
  MMRfGetSrsCalOneRoute routes[500];
} MMRfTestCmdGetSrsCalReq;

VELK_API VELK_RESULT VELK_MMRf_EnSetSrsTxCal_V7_r(int handle, uint32_t ms_timeout,
                                                  const MMRfTestCmdSetSrsCalReq* req,
                                                  const MMRfTestCmdSetGetSrsCalTpc* tpc);
// Sends the whole list, whatever the request counts.
VELK_API VELK_RESULT VELK_MMRf_EnSetSrsTxCal_V7_DQ_cnt_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdSetSrsCalReq* req,
    const MMRfTestCmdSetGetSrsCalTpc_DynSize* tpc);
VELK_API VELK_RESULT VELK_MMRf_EnGetSrsTxCal_V7_r(int handle, uint32_t ms_timeout,
                                                  const MMRfTestCmdGetSrsCalReq* req,
                                                  MMRfTestCmdSetGetSrsCalTpc* tpc);

#endif
