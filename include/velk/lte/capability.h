// What the LTE radio of a target can do, and on which bands.
#ifndef VELK_LTE_CAPABILITY_H
#define VELK_LTE_CAPABILITY_H

#include "velk/mmrf/config_items.h"

// How many bytes the caller's record has for each table.
typedef struct ERfTestCmdRfCapabilityReq {
  uint32_t capabilityItemsSize;
  uint32_t calibrationItemsSize;
} ERfTestCmdRfCapabilityReq;

typedef struct ERfTestCmdRfCapabilityCnf {
  uint32_t done;  // 1 when the target has answered
  // 1: the target has told more than there is room for; 2: the caller has room for less than the
  // library knows of; 4: for more.
  uint32_t sizeFlags;
  uint32_t rfId;  // VELK_ERf_GetRfChipIdName names it
  uint32_t capabilityItems[14];
  uint32_t calibrationItems[67];
} ERfTestCmdRfCapabilityCnf;

typedef struct ERfTestResultGetDpdRfCapabilityV5 {
  uint8_t reserved[1458];
} ERfTestResultGetDpdRfCapabilityV5;

typedef struct ERfTestCmdGetPaBiasBandInfoCnf {
  uint8_t reserved[2802];
} ERfTestCmdGetPaBiasBandInfoCnf;

// `request_length` is the size of the request; any other gives VELK_INVALID_ARGUMENTS. The first
// `response_length` bytes at `cnf` are cleared, and nothing is written behind them.
VELK_API VELK_RESULT VELK_ERf_GetRfCapability(uint32_t ms_timeout,
                                              const ERfTestCmdRfCapabilityReq* req,
                                              uint32_t request_length,
                                              ERfTestCmdRfCapabilityCnf* cnf,
                                              uint32_t response_length);
VELK_API VELK_RESULT VELK_ERf_GetRfCapability_r(int handle, uint32_t ms_timeout,
                                                const ERfTestCmdRfCapabilityReq* req,
                                                uint32_t request_length,
                                                ERfTestCmdRfCapabilityCnf* cnf,
                                                uint32_t response_length);
VELK_API VELK_RESULT VELK_ERf_GetDpdRfCapability_V5(uint32_t ms_timeout,
                                                    ERfTestResultGetDpdRfCapabilityV5* result);
VELK_API VELK_RESULT VELK_ERf_GetDpdRfCapability_V5_r(int handle, uint32_t ms_timeout,
                                                      ERfTestResultGetDpdRfCapabilityV5* result);
VELK_API VELK_RESULT VELK_ERf_GetPaBiasBandInfo(uint32_t ms_timeout,
                                                ERfTestCmdGetPaBiasBandInfoCnf* result);
VELK_API VELK_RESULT VELK_ERf_GetPaBiasBandInfo_r(int handle, uint32_t ms_timeout,
                                                  ERfTestCmdGetPaBiasBandInfoCnf* result);

// "Unknown ID" for an unknown one.
VELK_API const char* VELK_ERf_GetRfChipIdName(uint32_t id);

// --- Bands with MIMO

typedef struct ERfTestCmd_GetMimoBandInfo_CnfParam {
  uint8_t band_num;
  uint16_t band[50];
  uint8_t rx_type[50];  // 0 for 2x2, 1 for 4x4
} ERfTestCmd_GetMimoBandInfo_CnfParam;

typedef struct ERfTestCmd_GetMIMOBandInfo_DynSize_Cnt_T {
  uint8_t count;
} ERfTestCmd_GetMIMOBandInfo_DynSize_Cnt_T;

typedef struct ERfTestCmd_GetMIMOBandInfoV7_DynSize_DataPtr_T {
  MMTST_LTE_MIMO_BAND_INFO_T* bands;  // the caller's room for as many as were counted
} ERfTestCmd_GetMIMOBandInfoV7_DynSize_DataPtr_T;

VELK_API VELK_RESULT VELK_ERf_GetMIMOBandInfo_V7_r(int handle, uint32_t ms_timeout,
                                                   ERfTestCmd_GetMimoBandInfo_CnfParam* result);
VELK_API VELK_RESULT VELK_ERf_GetMIMOBandInfo_V7_DQ_cnt_r(
    int handle, uint32_t ms_timeout, ERfTestCmd_GetMIMOBandInfo_DynSize_Cnt_T* cnt);
VELK_API VELK_RESULT VELK_ERf_GetMIMOBandInfo_V7_DQ_data_r(
    int handle, uint32_t ms_timeout, ERfTestCmd_GetMIMOBandInfoV7_DynSize_DataPtr_T* data);

#endif
