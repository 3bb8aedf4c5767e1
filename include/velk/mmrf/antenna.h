// Antennas from V7 on: the states of the transmit antenna switch (TAS), and what is connected in
// each.
#ifndef VELK_MMRF_ANTENNA_H
#define VELK_MMRF_ANTENNA_H

#include "velk/mmrf/types.h"

#define MMRF_MAX_TAS_ELEMENT_NUM 500
#define MMTST_MAX_TRX_CARKIT_DATA_NUM_V9 512

// --- States of the switch

typedef struct MMRfTasStateV7 {
  uint8_t tx_tas_state;
  uint8_t rx_tas_state;
} MMRfTasStateV7;

typedef struct MMRfTasStateConfigV7 {
  uint16_t band;
  MMRfTasStateV7 cal_default_state;
  uint8_t valid_state_num;
  MMRfTasStateV7 valid_state_list[64];
} MMRfTasStateConfigV7;

typedef struct MMRfTestCmdGetTasStateCfgV7 {
  uint16_t rat_idx;
} MMRfTestCmdGetTasStateCfgV7;

typedef struct MMRfTestResultGetTasStateCfgV7 {
  uint16_t rat_idx;
  uint16_t band_cnt;  // may be more than there is room for
  uint8_t current_forced_flag;
  uint8_t current_tx_state;
  uint8_t current_rx_state;
  MMRfTasStateConfigV7 tas_state_cfg[32];
} MMRfTestResultGetTasStateCfgV7;

typedef struct MMRfTestCmdForceTasStateV7 {
  uint16_t rat_idx;
  uint8_t forced_enable;
  uint8_t tx_tas_state;
  uint8_t rx_tas_state;
} MMRfTestCmdForceTasStateV7;

typedef struct MMRfTestResultForceTasStateV7 {
  uint16_t rat_idx;
} MMRfTestResultForceTasStateV7;

VELK_API VELK_RESULT VELK_MMRf_GetTasStateCfg_V7_r(int handle, uint32_t ms_timeout,
                                                   const MMRfTestCmdGetTasStateCfgV7* req,
                                                   MMRfTestResultGetTasStateCfgV7* cnf);
VELK_API VELK_RESULT VELK_MMRf_ForceTasState_V7_r(int handle, uint32_t ms_timeout,
                                                  const MMRfTestCmdForceTasStateV7* req,
                                                  MMRfTestResultForceTasStateV7* cnf);

// --- The routes and states that a test of the switch should verify

typedef struct MMRfTasPortMapping {
  uint8_t path_logic;
  uint8_t ant_idx;
  uint8_t carkit_idx;
} MMRfTasPortMapping;

typedef struct MMRfTasVerifyListV7Element {
  uint16_t band;
  uint16_t tx_route_idx;
  uint16_t rx_route_idx;
  MMRfTasStateV7 forced_state;
  MMRfTasPortMapping tx_mapping;
  MMRfTasPortMapping rxm_mapping;
  MMRfTasPortMapping rxd_mapping;
} MMRfTasVerifyListV7Element;

// Counts and lists are those of GSM, TD-SCDMA, CDMA2000, WCDMA, LTE and NR, in this order.
typedef struct MMRfTestResultQueryTasVerifyListV7 {
  uint8_t status;
  uint16_t count[6];
  MMRfTasVerifyListV7Element list[6][MMRF_MAX_TAS_ELEMENT_NUM];
} MMRfTestResultQueryTasVerifyListV7;

typedef struct MMRfTestResult_EN_QueryTasVerifyListV7_DynSize_Cnt_T {
  uint32_t count[6];
} MMRfTestResult_EN_QueryTasVerifyListV7_DynSize_Cnt_T;

typedef struct MMRfTestResult_EN_QueryTasVerifyListV7_DynSize_DataPtr_T {
  uint8_t status;
  MMRfTasVerifyListV7Element* list[6];
} MMRfTestResult_EN_QueryTasVerifyListV7_DynSize_DataPtr_T;

VELK_API VELK_RESULT VELK_MMRf_QueryTasVerifyList_V7_r(int handle, uint32_t ms_timeout,
                                                       MMRfTestResultQueryTasVerifyListV7* cnf);
VELK_API VELK_RESULT VELK_MMRf_EN_QueryTasVerifyListV7_DQ_cnt_r(
    int handle, uint32_t ms_timeout, MMTST_RAT_E rat,
    MMRfTestResult_EN_QueryTasVerifyListV7_DynSize_Cnt_T* cnt);
// Asks anew, for arrays with room for as many as were counted. VELK_FAILED when there are more.
VELK_API VELK_RESULT VELK_MMRf_EN_QueryTasVerifyListV7_DQ_data_r(
    int handle, uint32_t ms_timeout, MMTST_RAT_E rat,
    MMRfTestResult_EN_QueryTasVerifyListV7_DynSize_DataPtr_T* data);

// --- What the target knows of its antennas. Reserved bytes travel as they are.

typedef struct MMRfTestCmd_En_Query_ATC_ReqParam {
  uint32_t reserved[2];
  uint32_t is_rx;  // 0 for the transmit antennas
} MMRfTestCmd_En_Query_ATC_ReqParam;

typedef struct MMRfTestCmd_En_Query_ATC_CnfParam {
  uint8_t status;  // 1 is success
  uint8_t reserved;
  uint16_t entry_cnt;
} MMRfTestCmd_En_Query_ATC_CnfParam;

typedef struct MMTST_VELK_QUERY_ATC_DATA_CNF_T {
  uint8_t reserved[20];
} MMTST_VELK_QUERY_ATC_DATA_CNF_T;

typedef struct MMRfTestCmd_QueryAtcInfo_DataPtr_T {
  MMTST_VELK_QUERY_ATC_DATA_CNF_T* entries;
} MMRfTestCmd_QueryAtcInfo_DataPtr_T;

VELK_API VELK_RESULT VELK_MMRf_QueryAtcInfo_DQ_cnt_r(int handle, uint32_t ms_timeout,
                                                     const MMRfTestCmd_En_Query_ATC_ReqParam* req,
                                                     MMRfTestCmd_En_Query_ATC_CnfParam* cnf);
// Asks anew, for an array with room for as many as were counted. VELK_FAILED when there are more.
VELK_API VELK_RESULT VELK_MMRf_QueryAtcInfo_DQ_data_r(int handle, uint32_t ms_timeout,
                                                      const MMRfTestCmd_En_Query_ATC_ReqParam* req,
                                                      MMRfTestCmd_QueryAtcInfo_DataPtr_T* data);

typedef struct MMTST_VELK_QUERY_CARKIT_DATA_REQ_IND_T {
  uint8_t reserved_1[6];
  uint8_t kind;  // 0: transmit, 1: receive
  uint8_t reserved_2;
} MMTST_VELK_QUERY_CARKIT_DATA_REQ_IND_T;

typedef struct MMTST_VELK_QUERY_CARKIT_DATA_TX_CNF_T {
  uint32_t reserved[30];
} MMTST_VELK_QUERY_CARKIT_DATA_TX_CNF_T;

typedef struct MMTST_VELK_QUERY_CARKIT_DATA_RX_CNF_T {
  uint32_t reserved[30];
} MMTST_VELK_QUERY_CARKIT_DATA_RX_CNF_T;

// By the kind of the unit that it answers.
typedef union MMTST_VELK_QUERY_CARKIT_DATA_CNF_U {
  MMTST_VELK_QUERY_CARKIT_DATA_TX_CNF_T tx;
  MMTST_VELK_QUERY_CARKIT_DATA_RX_CNF_T rx;
} MMTST_VELK_QUERY_CARKIT_DATA_CNF_U;

typedef struct MMRfTestCmd_En_Query_Ant_Info_Request {
  uint8_t selector;  // the target's affair
  uint16_t unit_cnt;
  MMTST_VELK_QUERY_CARKIT_DATA_REQ_IND_T units[MMTST_MAX_TRX_CARKIT_DATA_NUM_V9];
} MMRfTestCmd_En_Query_Ant_Info_Request;

typedef struct MMRfTestCmd_En_Query_Ant_Info_Cnfirm {
  uint8_t confirm_data[128];
  uint16_t unit_cnt;
  MMTST_VELK_QUERY_CARKIT_DATA_CNF_U units[MMTST_MAX_TRX_CARKIT_DATA_NUM_V9];
} MMRfTestCmd_En_Query_Ant_Info_Cnfirm;

// VELK_INTERNAL_DB_ERROR for more units than the request holds.
VELK_API VELK_RESULT VELK_MMRf_QueryAntInfo_r(int handle, uint32_t ms_timeout,
                                              const MMRfTestCmd_En_Query_Ant_Info_Request* req,
                                              MMRfTestCmd_En_Query_Ant_Info_Cnfirm* cnf);

#endif
