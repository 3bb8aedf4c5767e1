// What the NR radio of a target can do, on which bands and over which routes.
#ifndef VELK_NR_CAPABILITY_H
#define VELK_NR_CAPABILITY_H

#include "velk/mmrf/config_items.h"
#include "velk/rf_en.h"

// The words of NRfTestCmdRfCapabilityCnf.calibrationItems.
typedef enum NRfCalibrationItem VELK_ENUM {
  NRF_ITEM_GENERATION_VERSION = 0,
  NRF_ITEM_FHC_SW_TIME = 1,
  NRF_ITEM_FHC_RX_MEASUREMENT_INFO = 2,
  NRF_ITEM_FHC_TX_MEASUREMENT_INFO = 3,
  NRF_ITEM_USED_CC_NUM_INFO = 4,
  NRF_ITEM_DPD_SUPPORT_INFO = 5,
  NRF_ITEM_ET_SUPPORT_INFO = 6,
  NRF_ITEM_DPD_PERFORMANCE_CHECK_SUPPORT_INFO = 7,
  NRF_ITEM_ET_SPECIAL_FUNCTION_BITMAP = 8,
  NRF_ITEM_SENSITIVITY_CAL_DL_POWER = 9,
  NRF_ITEM_NR_SYNC_FREE_NSFT_INFO = 10,
  NRF_ITEM_DPD_SPECIAL_FUNCTION_BITMAP = 11,
  NRF_ITEM_RX_ANT_MASK_UPDT_INFO = 12,
  NRF_ITEM_FR2_RF_SELF_CAL = 13,
  NRF_ITEM_FR2_SUPPORT = 14,
  NRF_ITEM_FR2_DPD_SUPPORT_INFO = 15,
  NRF_ITEM_NR_TX_SFFT_VERSION_INFO = 16,
  NRF_ITEM_NR_RX_SFFT_VERSION_INFO = 17,
  NRF_ITEM_NR_FR2_ANTENNA_CHAR_SUPPORT = 18,
  NRF_ITEM_NR_MULTI_CLUSTER_PUSCH_TX = 19,
  NRF_ITEM_SUPPORT_ENDC_RF_SCAN_CMD_DYN_STRUCT = 20,
  NRF_ITEM_FR2_SFFT_SUPPORT = 21,
  NRF_ITEM_NR_CMDLINE_LIST_MODE_SUPPORT = 22,
  NRF_ITEM_ET_SPECIAL_FUNCTION_BITMAP_V8 = 23,
  NRF_ITEM_DPD_SPECIAL_FUNCTION_BITMAP_V8 = 24,
  NRF_ITEM_NR_DPD_OTFC_CAPABILITY = 25,
  NRF_ITEM_FR2_TX_BEAM_INDEX_CONVERSION_SUPPORT = 26,
  NRF_ITEM_NR_ATC_SUPPORT = 27,
  NRF_ITEM_NR_FR2_BW_SCS_SPECIAL_HANDLE = 28,
  NRF_ITEM_NR_GET_DS_ENDC_PD_RPT_V8 = 29,
  NRF_ITEM_NR_MULTICARRIER_CMD_SUPPORT = 30,
} NRfCalibrationItem;

typedef struct NRfTestCmdRfCapabilityReq {
  uint32_t reserved;
  uint32_t calibrationItemsSize;  // how many bytes the caller's record has for them
} NRfTestCmdRfCapabilityReq;

typedef struct NRfTestCmdRfCapabilityCnf {
  uint32_t done;  // 1 when the target has answered
  // 1: the target has told more than there is room for; 2: the caller has room for less than the
  // library knows of; 4: for more.
  uint32_t sizeFlags;
  uint32_t rfId;  // VELK_NRf_GetRfChipIdName_r names it
  uint32_t calibrationItems[31];
} NRfTestCmdRfCapabilityCnf;

// `request_length` is the size of the request; any other gives VELK_INVALID_ARGUMENTS. The first
// `response_length` bytes at `cnf` are cleared, and nothing is written behind them.
VELK_API VELK_RESULT VELK_NRf_GetRfCapability_r(int handle, uint32_t ms_timeout,
                                                const NRfTestCmdRfCapabilityReq* req,
                                                uint32_t request_length,
                                                NRfTestCmdRfCapabilityCnf* cnf,
                                                uint32_t response_length);
// "Unknown ID" for an unknown one. Any handle will do.
VELK_API const char* VELK_NRf_GetRfChipIdName_r(int handle, uint32_t id);

// --- Bands with MIMO

typedef struct NRfTestResult_GetMimoBandCnfV7 {
  uint8_t bandCount;
  uint16_t band[25];
  uint8_t tx_band_type[25];  // 0 for 1x1 and 1 for 2x2
  uint8_t rx_band_type[25];  // 0 for 2x2 and 1 for 4x4
} NRfTestResult_GetMimoBandCnfV7;
typedef NRfTestResult_GetMimoBandCnfV7 NRfTestCmd_GetMimoBandCnfV7;

typedef struct NRfTestCmd_GetMIMOBandInfo_DynSize_Cnt_T {
  uint8_t count;
} NRfTestCmd_GetMIMOBandInfo_DynSize_Cnt_T;

typedef struct NRfTestCmd_GetMIMOBandInfoV7_DynSize_DataPtr_T {
  MMTST_NR_MIMO_BAND_INFO_T* bands;  // the caller's room for as many as were counted
} NRfTestCmd_GetMIMOBandInfoV7_DynSize_DataPtr_T;

VELK_API VELK_RESULT VELK_NRf_GetMIMOBandInfo_V7_r(int handle, uint32_t ms_timeout,
                                                   NRfTestCmd_GetMimoBandCnfV7* cnf);
VELK_API VELK_RESULT VELK_NRf_GetMIMOBandInfo_V7_DQ_cnt_r(
    int handle, uint32_t ms_timeout, NRfTestCmd_GetMIMOBandInfo_DynSize_Cnt_T* cnt);
VELK_API VELK_RESULT VELK_NRf_GetMIMOBandInfo_V7_DQ_data_r(
    int handle, uint32_t ms_timeout, NRfTestCmd_GetMIMOBandInfoV7_DynSize_DataPtr_T* data);

// --- The TX routes of each RX route

typedef struct NRfTestCmd_GetTxRouteByRxCnfV7 {
  uint16_t rx_route_num;
  RfTxRoutesOfRxRoute rx_routes[100] VELK_COUNTED_BY(rx_route_num);
} NRfTestCmd_GetTxRouteByRxCnfV7;

typedef struct NRfTestCmd_GetTxRouteByRxCnfV7Ex {
  uint16_t rx_route_num;
  RfTxRoutesOfRxRoute rx_routes[350] VELK_COUNTED_BY(rx_route_num);
} NRfTestCmd_GetTxRouteByRxCnfV7Ex;

// RX routes for which the result has no room are left out. VELK_FAILED when one has more than 100
// TX routes.
VELK_API VELK_RESULT VELK_NRf_GetTxRouteByRx_V7_r(int handle, uint32_t ms_timeout,
                                                  NRfTestCmd_GetTxRouteByRxCnfV7* cnf);
VELK_API VELK_RESULT VELK_NRf_GetTxRouteByRx_V7_Ex_r(int handle, uint32_t ms_timeout,
                                                     NRfTestCmd_GetTxRouteByRxCnfV7Ex* cnf);
VELK_API VELK_RESULT VELK_NRf_GetTxRouteList_V7_DQ_cnt_r(
    int handle, uint32_t ms_timeout, MMRfTestCmd_GetTxRouteListV7_DynSize_Cnt_T* cnt);
VELK_API VELK_RESULT VELK_NRf_GetTxRouteList_V7_DQ_data_r(
    int handle, uint32_t ms_timeout, MMRfTestCmd_GetTxRouteListV7_DynSize_DataPtr_T* data);

#endif
