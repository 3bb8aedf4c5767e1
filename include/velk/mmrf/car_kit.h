// Car kits (a vehicle's external antenna and RF paths), and which of them each band and route uses.
#ifndef VELK_MMRF_CAR_KIT_H
#define VELK_MMRF_CAR_KIT_H

#include "velk/types.h"

typedef struct MMRfTestCmdQueryCarKitMappingInfoReq {
  uint8_t is_query_all_rat_default;
  uint8_t rat_bitmap;        // the radios to report on
  uint8_t forced_tas_state;  // the state of the antenna switch to report for
} MMRfTestCmdQueryCarKitMappingInfoReq;

typedef struct MMRfTestParamCarKintNameMapping {
  uint8_t carkit_enum;
  char carkit_name[16];  // needn't end in a zero
} MMRfTestParamCarKintNameMapping;

typedef struct MMRfTestParamCmrInfo {
  uint8_t is_before_switch;  // the V7 queries leave it alone
  uint32_t support_carkit_num;
  MMRfTestParamCarKintNameMapping carkit_info[32] VELK_COUNTED_BY(support_carkit_num);
} MMRfTestParamCmrInfo;

// GSM, TD-SCDMA, CDMA2000 and WCDMA. "rxm" is the main receiver, "rxd" that for diversity.
typedef struct MMRfCarKitOfBand {
  uint8_t band;
  uint8_t rxm_carkit;
  uint8_t rxd_carkit;
  uint8_t tx_carkit;
} MMRfCarKitOfBand;

// LTE and NR.
typedef struct MMRfCarKitOfTxRoute {
  uint16_t route;
  uint16_t band;
  uint8_t tx_carkit;
  uint8_t reserved;
} MMRfCarKitOfTxRoute;

typedef struct MMRfCarKitOfRxRoute {
  uint16_t route;
  uint16_t band;
  uint8_t rxm_carkit;
  uint8_t rxd_carkit;
} MMRfCarKitOfRxRoute;

typedef struct MMRfTestCmdQueryCarKitMappingInfoCnf {
  uint8_t status;
  MMRfTestParamCmrInfo common_info;
  uint8_t gsm_count;
  MMRfCarKitOfBand gsm[5];
  uint8_t tdscdma_count;
  MMRfCarKitOfBand tdscdma[6];
  uint8_t c2k_count;
  MMRfCarKitOfBand c2k[22];
  uint8_t wcdma_count;
  MMRfCarKitOfBand wcdma[19];
  uint16_t lte_tx_count;
  MMRfCarKitOfTxRoute lte_tx[300];
  uint16_t lte_rx_count;
  MMRfCarKitOfRxRoute lte_rx[300];
} MMRfTestCmdQueryCarKitMappingInfoCnf;

// VELK_FAILED, and no table, when one is longer than its array.
VELK_API VELK_RESULT VELK_MMRf_QueryCarKitMappingInfo(
    uint32_t ms_timeout, const MMRfTestCmdQueryCarKitMappingInfoReq* req,
    MMRfTestCmdQueryCarKitMappingInfoCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_QueryCarKitMappingInfo_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdQueryCarKitMappingInfoReq* req,
    MMRfTestCmdQueryCarKitMappingInfoCnf* cnf);

typedef struct MMRfTestCmdQueryCarKitMappingInfoCnfV7 {
  uint8_t status;
  MMRfTestParamCmrInfo common_info;
  uint16_t gsm_count;
  MMRfCarKitOfBand gsm[5];
  uint16_t tdscdma_count;
  MMRfCarKitOfBand tdscdma[6];
  uint16_t c2k_count;
  MMRfCarKitOfBand c2k[22];
  uint16_t wcdma_count;
  MMRfCarKitOfBand wcdma[19];
  uint16_t lte_tx_count;
  MMRfCarKitOfTxRoute lte_tx[300];
  uint16_t lte_rx_count;
  MMRfCarKitOfRxRoute lte_rx[300];
  uint16_t nr_tx_count;
  MMRfCarKitOfTxRoute nr_tx[300];
  uint16_t nr_rx_count;
  MMRfCarKitOfRxRoute nr_rx[300];
} MMRfTestCmdQueryCarKitMappingInfoCnfV7;

// VELK_FAILED when a table is longer than its array. The result is written only on success.
VELK_API VELK_RESULT VELK_MMRf_QueryCarKitMappingInfoV7_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdQueryCarKitMappingInfoReq* req,
    MMRfTestCmdQueryCarKitMappingInfoCnfV7* cnf);

// --- Tables of any length: count, allocate, and fetch with those counts.

typedef struct MMRfTestCmdQueryCarKitMappingInfoCnfV7_DS_Cnt_T {
  uint32_t gsm;
  uint32_t tdscdma;
  uint32_t c2k;
  uint32_t wcdma;
  uint32_t lte_tx;
  uint32_t lte_rx;
  uint32_t nr_tx;
  uint32_t nr_rx;
} MMRfTestCmdQueryCarKitMappingInfoCnfV7_DS_Cnt_T;

typedef struct MMRfTestCmdQueryCarKitMappingInfoReq_DS_T {
  MMRfTestCmdQueryCarKitMappingInfoReq req;
  MMRfTestCmdQueryCarKitMappingInfoCnfV7_DS_Cnt_T cnt;
} MMRfTestCmdQueryCarKitMappingInfoReq_DS_T;

// The pointer of an empty table may be null.
typedef struct MMRfTestCmdQueryCarKitMappingInfoCnfV7_DS_DataPtr_T {
  uint8_t* status;
  MMRfTestParamCmrInfo* common_info;
  MMRfCarKitOfBand* gsm;
  MMRfCarKitOfBand* tdscdma;
  MMRfCarKitOfBand* c2k;
  MMRfCarKitOfBand* wcdma;
  MMRfCarKitOfTxRoute* lte_tx;
  MMRfCarKitOfRxRoute* lte_rx;
  MMRfCarKitOfTxRoute* nr_tx;
  MMRfCarKitOfRxRoute* nr_rx;
} MMRfTestCmdQueryCarKitMappingInfoCnfV7_DS_DataPtr_T;

VELK_API VELK_RESULT VELK_MMRf_QueryCarKitMappingInfoV7_DS_cnt_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdQueryCarKitMappingInfoReq* req,
    MMRfTestCmdQueryCarKitMappingInfoCnfV7_DS_Cnt_T* cnt);
// VELK_FAILED, and nothing written, when the target now has other counts.
VELK_API VELK_RESULT VELK_MMRf_QueryCarKitMappingInfoV7_DS_DataPtr_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdQueryCarKitMappingInfoReq_DS_T* req,
    MMRfTestCmdQueryCarKitMappingInfoCnfV7_DS_DataPtr_T* data);

#endif
