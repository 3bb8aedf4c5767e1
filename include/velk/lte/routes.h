// The routes through the front end (FE) of the LTE radio.
#ifndef VELK_LTE_ROUTES_H
#define VELK_LTE_ROUTES_H

#include "velk/mmrf/config_items.h"
#include "velk/rf_en.h"

// --- Those that the target would take for some carriers

typedef struct ERfTestCmdGetTxRxRouteInfo {
  uint8_t rx_cc_num;
  uint16_t rx_freq[4];
  uint16_t rx_band[4];
  uint32_t rx_bw[4] VELK_LOW_BYTES;
  uint8_t tx_cc_num;
  uint16_t tx_freq[2];
  uint16_t tx_band[2];
  uint32_t tx_bw[2] VELK_LOW_BYTES;
} ERfTestCmdGetTxRxRouteInfo;

typedef struct ERfTxRouteInfo {
  uint16_t total_route_idx;
  uint16_t comp_route_idx;
  uint16_t FE_route_idx;
  uint8_t port[8];
  uint8_t stx;
} ERfTxRouteInfo;

typedef struct ERfRxRouteInfo {
  uint16_t total_route_idx;
  uint16_t comp_route_idx;
  uint16_t FE_route_idx;
  uint8_t port[2][8];
  uint8_t srx;
} ERfRxRouteInfo;

typedef struct ERfTestResultGetTxRxRouteInfoCnfPdu {
  uint8_t get_status;  // the target's; the library doesn't judge it
  ERfTxRouteInfo tx_route_info[2];
  ERfRxRouteInfo rx_route_info[4];
} ERfTestResultGetTxRxRouteInfoCnfPdu;

typedef struct ERfTestCmd_GetTxRxRouteInfoV5_ReqParam {
  uint8_t rx_cc_num;
  uint16_t rx_freq[4];
  uint16_t rx_band[4];
  uint32_t rx_bw[4] VELK_LOW_BYTES;
  uint32_t rx_mimo_layer[4] VELK_LOW_BYTES;
  uint8_t tx_cc_num;
  uint16_t tx_freq[3];
  uint16_t tx_band[3];
  uint32_t tx_bw[3] VELK_LOW_BYTES;
} ERfTestCmd_GetTxRxRouteInfoV5_ReqParam;

typedef struct ERfTxRouteInfoV5 {
  uint16_t comp_route_idx;
  uint16_t FE_route_idx;
  uint8_t port[16];
  uint8_t stx;
} ERfTxRouteInfoV5;

typedef struct ERfRxRouteInfoV5 {
  uint16_t comp_route_idx;
  uint16_t FE_route_idx;
  uint8_t port[2][16];
  uint8_t elna[2];
  uint8_t srx;
} ERfRxRouteInfoV5;

typedef struct ERfTestCmd_GetTxRxRouteInfoV5_CnfPdu {
  uint8_t get_status;  // likewise
  ERfTxRouteInfoV5 tx_route_info[3];
  ERfRxRouteInfoV5 rx_route_info[4][2];
} ERfTestCmd_GetTxRxRouteInfoV5_CnfPdu;

VELK_API VELK_RESULT VELK_ERf_GetTxRxRouteInfo(uint32_t ms_timeout,
                                               const ERfTestCmdGetTxRxRouteInfo* cmd,
                                               ERfTestResultGetTxRxRouteInfoCnfPdu* result);
VELK_API VELK_RESULT VELK_ERf_GetTxRxRouteInfo_r(int handle, uint32_t ms_timeout,
                                                 const ERfTestCmdGetTxRxRouteInfo* cmd,
                                                 ERfTestResultGetTxRxRouteInfoCnfPdu* result);
VELK_API VELK_RESULT VELK_ERf_GetTxRxRouteInfoV5(uint32_t ms_timeout,
                                                 const ERfTestCmd_GetTxRxRouteInfoV5_ReqParam* req,
                                                 ERfTestCmd_GetTxRxRouteInfoV5_CnfPdu* cnf);
VELK_API VELK_RESULT VELK_ERf_GetTxRxRouteInfoV5_r(
    int handle, uint32_t ms_timeout, const ERfTestCmd_GetTxRxRouteInfoV5_ReqParam* req,
    ERfTestCmd_GetTxRxRouteInfoV5_CnfPdu* cnf);

// --- The TX routes of each RX route

typedef struct ERfTestCmd_GetTxRouteByRxCnfV7 {
  uint16_t rx_route_num;
  RfTxRoutesOfRxRoute rx_routes[100] VELK_COUNTED_BY(rx_route_num);
} ERfTestCmd_GetTxRouteByRxCnfV7;

typedef struct ERfTestCmd_GetTxRouteByRxCnfExV7 {
  uint16_t rx_route_num;
  RfTxRoutesOfRxRoute rx_routes[350] VELK_COUNTED_BY(rx_route_num);
} ERfTestCmd_GetTxRouteByRxCnfExV7;

// RX routes for which the result has no room are left out. VELK_FAILED when one has more than 100
// TX routes; VELK_COMMUNICATION_ERROR when no answer comes, for whatever reason.
VELK_API VELK_RESULT VELK_ERf_GetTxRouteByRx_V7_r(int handle, uint32_t ms_timeout,
                                                  ERfTestCmd_GetTxRouteByRxCnfV7* cnf);
VELK_API VELK_RESULT VELK_ERf_GetTxRouteByRxEx_V7_r(int handle, uint32_t ms_timeout,
                                                    ERfTestCmd_GetTxRouteByRxCnfExV7* cnf);
VELK_API VELK_RESULT VELK_ERf_GetTxRouteList_V7_DQ_cnt_r(
    int handle, uint32_t ms_timeout, MMRfTestCmd_GetTxRouteListV7_DynSize_Cnt_T* cnt);
VELK_API VELK_RESULT VELK_ERf_GetTxRouteList_V7_DQ_data_r(
    int handle, uint32_t ms_timeout, MMRfTestCmd_GetTxRouteListV7_DynSize_DataPtr_T* data);

// --- Those that cover only a part of their band

typedef struct ERfPartialRouteInfo {
  uint16_t band;
  uint16_t comp_route;
  uint16_t start_freq;
  uint16_t end_freq;
} ERfPartialRouteInfo;

typedef struct ERfTestResultPartialBandInfo {
  uint16_t rx_info_num;
  uint16_t tx_info_num;
  ERfPartialRouteInfo rx_info[64] VELK_COUNTED_BY(rx_info_num);
  ERfPartialRouteInfo tx_info[64] VELK_COUNTED_BY(tx_info_num);
} ERfTestResultPartialBandInfo;

VELK_API VELK_RESULT VELK_ERf_GetPartialBandInfo(uint32_t ms_timeout,
                                                 ERfTestResultPartialBandInfo* cnf);
VELK_API VELK_RESULT VELK_ERf_GetPartialBandInfo_r(int handle, uint32_t ms_timeout,
                                                   ERfTestResultPartialBandInfo* cnf);

// --- Those for high power (HPUE)

typedef struct ERfTestResultHpueRouteInfo {
  uint8_t reserved[130];
} ERfTestResultHpueRouteInfo;

typedef struct ERfTestCmd_GetHpueRouteInfo_DynSize_Cnt_T {
  uint8_t count;
} ERfTestCmd_GetHpueRouteInfo_DynSize_Cnt_T;

typedef struct ERfTestCmd_GetHpueRouteInfo_DynSize_DataPtr_T {
  MMTST_HPUE_ROUTE_INFO_T* routes;  // the caller's room for as many as were counted
} ERfTestCmd_GetHpueRouteInfo_DynSize_DataPtr_T;

VELK_API VELK_RESULT VELK_ERf_GetHpueRouteInfo(uint32_t ms_timeout,
                                               ERfTestResultHpueRouteInfo* result);
VELK_API VELK_RESULT VELK_ERf_GetHpueRouteInfo_r(int handle, uint32_t ms_timeout,
                                                 ERfTestResultHpueRouteInfo* result);
VELK_API VELK_RESULT VELK_ERf_GetHpueRouteInfo_DQ_cnt_r(
    int handle, uint32_t ms_timeout, ERfTestCmd_GetHpueRouteInfo_DynSize_Cnt_T* cnt);
VELK_API VELK_RESULT VELK_ERf_GetHpueRouteInfo_DQ_data_r(
    int handle, uint32_t ms_timeout, ERfTestCmd_GetHpueRouteInfo_DynSize_DataPtr_T* data);

#endif
