// How the front end realises the routes of LTE and NR.
//
// "srx" and "stx" name a path of the transceiver. Names of ports needn't end in a zero; of two, the
// first is that of the main receiver and the second that for diversity.
#ifndef VELK_MMRF_ROUTES_H
#define VELK_MMRF_ROUTES_H

#include "velk/mmrf/types.h"

// --- The routes for a set of carriers

// A bandwidth in kHz, and a number of MIMO layers, as the target numbers them.
typedef int32_t MMTST_BW_KHZ_E;
typedef int32_t MMTST_MIMO_LAYER_E;

typedef struct MMRfTestCmd_En_TrxRouteCalculatorV7 {
  MMTST_RAT_E rat;
  uint8_t rx_cc_num;
  uint32_t rx_freq[6];
  uint16_t rx_band[6];
  MMTST_BW_KHZ_E rx_bw[6];
  MMTST_MIMO_LAYER_E rx_mimo_layer[6];
  uint8_t tx_cc_num;
  uint32_t tx_freq[4];
  uint16_t tx_band[4];
  MMTST_BW_KHZ_E tx_bw[4];
} MMRfTestCmd_En_TrxRouteCalculatorV7;

typedef struct MMTST_TX_ROUTE_INFO_T {
  uint16_t comp_route;
  uint16_t FE_route;
  uint8_t port[16];
  uint8_t stx;
} MMTST_TX_ROUTE_INFO_T;

typedef struct MMTST_RX_ROUTE_INFO_T {
  uint16_t comp_route;
  uint16_t FE_route;
  uint8_t port[2][16];
  uint8_t srx;
} MMTST_RX_ROUTE_INFO_T;

typedef struct MMRfTestResult_En_TrxRouteCalculatorV7 {
  uint8_t status;  // 1 is success. The caller must look
  uint8_t status_msg[64];
  MMTST_TX_ROUTE_INFO_T tx_route_info[4];
  MMTST_RX_ROUTE_INFO_T rx_route_info[6][2];
} MMRfTestResult_En_TrxRouteCalculatorV7;

VELK_API VELK_RESULT VELK_MMRf_EN_TRxRouteCalculator_V7_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_En_TrxRouteCalculatorV7* req,
    MMRfTestResult_En_TrxRouteCalculatorV7* cnf);

// --- The hardware behind routes (V7) and verify indices (V8). The result repeats the request's
// lists, and has a setting for each of their entries.

typedef struct MMTST_TX_PARAM_INFO_T {
  uint16_t route_idx;
  uint32_t agg_bw_khz;
} MMTST_TX_PARAM_INFO_T;

typedef struct MMRfTestCmd_EnQueryTrxRouteHwSettingV7 {
  MMTST_RAT_E rat;
  uint8_t rx_t1_access_route_num;
  uint8_t rx_t2_access_route_num;
  uint8_t tx_access_route_num;
  uint16_t rx_t1_route_idx[1181];
  uint16_t rx_t2_route_idx[1181];
  MMTST_TX_PARAM_INFO_T tx_route_idx[1706];
} MMRfTestCmd_EnQueryTrxRouteHwSettingV7;

typedef struct MMTST_QUERY_RX_T1_ROUTE_INFO_T {
  uint32_t ant_mask;
  uint16_t fe_route_idx;
  uint8_t port[2][16];
  uint8_t srx;
  uint8_t mimo_pair_route_num;
  uint16_t mimo_comp_route_pair[5];
} MMTST_QUERY_RX_T1_ROUTE_INFO_T;

typedef struct MMTST_QUERY_RX_T2_ROUTE_INFO_T {
  uint32_t ant_mask;
  uint16_t fe_route_idx;
  uint8_t port[2][16];
  uint8_t srx[2];  // of each path
  uint8_t mimo_pair_route_num;
  uint16_t mimo_comp_route_pair[5];
} MMTST_QUERY_RX_T2_ROUTE_INFO_T;

typedef struct MMTST_QUERY_TX_ROUTE_INFO_T {
  uint32_t ant_mask;
  uint16_t fe_route_idx;
  uint8_t port[16];
  uint8_t stx;
  uint8_t mimo_pair_route_num;
  uint16_t mimo_comp_route_pair[5];
} MMTST_QUERY_TX_ROUTE_INFO_T;

typedef struct MMRfTestResult_EnQueryTrxRouteHwSettingV7 {
  uint8_t rx_t1_access_route_num;
  uint8_t rx_t2_access_route_num;
  uint8_t tx_access_route_num;
  uint16_t rx_t1_route_idx[1181];
  uint16_t rx_t2_route_idx[1181];
  MMTST_TX_PARAM_INFO_T tx_route_idx[1706];
  MMTST_QUERY_RX_T1_ROUTE_INFO_T rx_t1_route_info[1181];
  MMTST_QUERY_RX_T2_ROUTE_INFO_T rx_t2_route_info[1181];
  MMTST_QUERY_TX_ROUTE_INFO_T tx_route_info[1706];
} MMRfTestResult_EnQueryTrxRouteHwSettingV7;

VELK_API VELK_RESULT VELK_MMRf_EN_QueryTxRxRouteHwSetting_V7_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnQueryTrxRouteHwSettingV7* req,
    MMRfTestResult_EnQueryTrxRouteHwSettingV7* cnf);

typedef struct MMRfTestCmd_EnQueryTrxVerifyIdxHwSettingV8 {
  MMTST_RAT_E rat;
  uint16_t rx_t1_access_verify_num;
  uint16_t rx_t2_access_verify_num;
  uint16_t tx_access_verify_num;
  uint16_t rx_t1_verify_idx[1536];
  uint16_t rx_t2_verify_idx[1536];
  uint16_t tx_verify_idx[1397];
} MMRfTestCmd_EnQueryTrxVerifyIdxHwSettingV8;

typedef struct MMTST_QUERY_RX_T1_VERIFY_INFO_V8_T {
  uint32_t ant_mask;
  uint16_t fe_route_idx;
  uint8_t port[2][16];
  uint8_t srx;
} MMTST_QUERY_RX_T1_VERIFY_INFO_V8_T;

typedef struct MMTST_QUERY_RX_T2_VERIFY_INFO_V8_T {
  uint32_t ant_mask;
  uint16_t fe_route_idx;
  uint8_t port[2][16];
  uint8_t srx[2];
} MMTST_QUERY_RX_T2_VERIFY_INFO_V8_T;

typedef struct MMTST_QUERY_TX_VERIFY_INFO_V8_T {
  uint32_t ant_mask;
  uint16_t fe_route_idx;
  uint8_t port[16];
  uint8_t stx;
  uint8_t bw_number;
  uint32_t bw_khz[5];
} MMTST_QUERY_TX_VERIFY_INFO_V8_T;

typedef struct MMRfTestResult_EnQueryTrxVerifyIdxHwSettingV8 {
  uint16_t rx_t1_access_verify_num;
  uint16_t rx_t2_access_verify_num;
  uint16_t tx_access_verify_num;
  uint16_t rx_t1_verify_idx[1536];
  uint16_t rx_t2_verify_idx[1536];
  uint16_t tx_verify_idx[1397];
  MMTST_QUERY_RX_T1_VERIFY_INFO_V8_T rx_t1_verify_info[1536];
  MMTST_QUERY_RX_T2_VERIFY_INFO_V8_T rx_t2_verify_info[1536];
  MMTST_QUERY_TX_VERIFY_INFO_V8_T tx_verify_info[1397];
} MMRfTestResult_EnQueryTrxVerifyIdxHwSettingV8;

// Takes a handle, although its name has no "_r".
VELK_API VELK_RESULT VELK_MMRf_EN_QueryTxRxRouteHwSetting_V8(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnQueryTrxVerifyIdxHwSettingV8* req,
    MMRfTestResult_EnQueryTrxVerifyIdxHwSettingV8* cnf);

// --- Routes that LTE and NR share

typedef struct MMRfTestCmd_EnShareRouteTable_CnfParam {
  int16_t route_count;
} MMRfTestCmd_EnShareRouteTable_CnfParam;

typedef struct MMRfShareRouteInfo {
  uint16_t band;
  uint16_t rx_t1_shared_route[2];
  uint16_t nr_index;
} MMRfShareRouteInfo;

typedef struct MMRfTestResult_EnShareRouteTableV7 {
  MMRfTestCmd_EnShareRouteTable_CnfParam cnf;
  MMRfShareRouteInfo routes[512];
} MMRfTestResult_EnShareRouteTableV7;

// The buffer gets MMRfShareRouteInfo entries, and zeros behind them. VELK_FAILED when it is too
// small.
VELK_API VELK_RESULT VELK_MMRf_GetShareRouteInfo_r(int handle, uint32_t ms_timeout,
                                                   MMRfTestCmd_EnShareRouteTable_CnfParam* cnf,
                                                   void* buffer, uint32_t buffer_length);
VELK_API VELK_RESULT VELK_MMRf_GetShareRouteInfo_V7_r(int handle, uint32_t ms_timeout,
                                                      MMRfTestResult_EnShareRouteTableV7* result);

// --- The carrier aggregations in which a route is used

typedef struct MMRfTestCmd_QueryCompRouteCAUsage_ReqParam {
  uint8_t en_rat;
  uint8_t trx;
  uint16_t band;
  uint16_t comp_route;
} MMRfTestCmd_QueryCompRouteCAUsage_ReqParam;

typedef struct MMRfTestCmd_QueryCompRouteCAUsage_CnfParam {
  uint16_t ca_usage_num_by_comp_route;
} MMRfTestCmd_QueryCompRouteCAUsage_CnfParam;

typedef struct MMTST_TRX_CC_INFO {
  uint8_t rat;
  uint8_t group;
  uint16_t band;
} MMTST_TRX_CC_INFO;

typedef MMTST_TRX_CC_INFO MMTST_SUL_CC_INFO;

typedef struct MMTST_CA_USAGE_INFO_BY_ROUTE {
  uint16_t fe_route;
  uint8_t pa_bias_idx;
  uint8_t etm_bias_idx;
  uint8_t switch_network;
  uint8_t reserve1;
  uint8_t reserve2;
  MMTST_TRX_CC_INFO rx_cc_info[6];
  MMTST_TRX_CC_INFO tx_cc_info[2];
  MMTST_SUL_CC_INFO sul_cc_info[2];
} MMTST_CA_USAGE_INFO_BY_ROUTE;

typedef struct MMRfTestCmd_QueryCompRouteCAUsage_CnfPdu {
  MMTST_CA_USAGE_INFO_BY_ROUTE ca_usage[800];
} MMRfTestCmd_QueryCompRouteCAUsage_CnfPdu;

VELK_API VELK_RESULT VELK_MMRf_EnQueryCaUsageByRoute_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_QueryCompRouteCAUsage_ReqParam* req,
    MMRfTestCmd_QueryCompRouteCAUsage_CnfParam* cnf,
    MMRfTestCmd_QueryCompRouteCAUsage_CnfPdu* cnf_pdu);

// --- For tests without signalling (NSFT): how routes are related

typedef struct MMRfTestCmd_EN_QueryNsftRouteRelation_Req {
  uint32_t rat;
  uint32_t trx;
  uint32_t query_type;
} MMRfTestCmd_EN_QueryNsftRouteRelation_Req;

typedef struct MMTST_NSFT_ROUTE_RELATION_INFO_T {
  uint16_t comp_route_idx;
  uint16_t band_idx;
  uint16_t fe_route_idx;
  uint16_t sx_idx;
  uint16_t parent_comp_route;
  uint8_t duplicate;
} MMTST_NSFT_ROUTE_RELATION_INFO_T;

typedef struct MMRfTestCmd_EN_QueryNsftRouteRelation_Cnf {
  uint16_t total_route_num;  // as the target counts
  uint16_t entry_cnt;        // that it has sent
  MMTST_NSFT_ROUTE_RELATION_INFO_T entries[5460];
} MMRfTestCmd_EN_QueryNsftRouteRelation_Cnf;

typedef struct MMRfTestCmd_EN_QueryNsftRouteRelation_DynSize_DataPtr_T {
  uint16_t entry_cnt;  // that were copied
  MMTST_NSFT_ROUTE_RELATION_INFO_T* entries;
} MMRfTestCmd_EN_QueryNsftRouteRelation_DynSize_DataPtr_T;

VELK_API VELK_RESULT VELK_MMRf_EN_QueryNsftRouteRelation_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryNsftRouteRelation_Req* req,
    MMRfTestCmd_EN_QueryNsftRouteRelation_Cnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_EN_QueryNsftRouteRelation_DQ_cnt_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryNsftRouteRelation_Req* req,
    uint16_t* cnt);
// Asks anew, for an array with room for as many as were counted. VELK_FAILED when there are more.
VELK_API VELK_RESULT VELK_MMRf_EN_QueryNsftRouteRelation_DQ_data_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryNsftRouteRelation_Req* req,
    MMRfTestCmd_EN_QueryNsftRouteRelation_DynSize_DataPtr_T* data);

// --- For the SFFT test: the downlink on which each uplink band synchronises

typedef struct MMTST_SfftSyncFreqInfo {
  uint16_t ul_test_band;
  uint16_t dl_sync_band;
  uint32_t dl_sync_freq_khz;
} MMTST_SfftSyncFreqInfo;

typedef struct MMRfTestCmd_EnQuerySfftSyncDlfreqCnfParam {
  uint8_t band_num;  // 255 gives VELK_FAILED
  MMTST_SfftSyncFreqInfo freq_info[255];
} MMRfTestCmd_EnQuerySfftSyncDlfreqCnfParam;

VELK_API VELK_RESULT VELK_MMRf_GetSfftSyncDlFreq_r(int handle, uint32_t ms_timeout, MMTST_RAT_E rat,
                                                   uint32_t bypass_band_count,
                                                   const uint32_t* bypass_bands,
                                                   MMRfTestCmd_EnQuerySfftSyncDlfreqCnfParam* cnf);

#endif
