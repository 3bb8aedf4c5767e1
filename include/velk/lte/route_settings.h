// Calibration data that the LTE radio has for each route of its front end. There are three kinds:
// RX type 1, RX type 2 and TX type 1. All that one call carries must fit into a frame of some
// 65,000 bytes, so a whole record takes several.
#ifndef VELK_LTE_ROUTE_SETTINGS_H
#define VELK_LTE_ROUTE_SETTINGS_H

#include "velk/types.h"

// --- Second generation

typedef struct ERfRxType1Setting {
  uint16_t reserved1;
  uint16_t route_index;
  uint8_t reserved2[766];
} ERfRxType1Setting;

typedef struct ERfRxType2Setting {
  uint16_t reserved1;
  uint16_t route_index;
  uint8_t reserved2[10126];
} ERfRxType2Setting;

typedef struct ERfTxType1Setting {
  uint16_t reserved1;
  uint16_t route_index;
  uint8_t reserved2[1572];
} ERfTxType1Setting;

// The lists of routes repeat each entry's route_index. A read fills them; a write ignores them.
typedef struct ERfTestCmdRxTxSetting {
  uint16_t rx_type1_route_num;
  uint16_t rx_type2_route_num;
  uint16_t tx_type1_route_num;
  uint16_t rx_type1_route_index[65];
  uint16_t rx_type2_route_index[5];
  uint16_t tx_type1_route_index[32];
  ERfRxType1Setting rx_type1[65] VELK_COUNTED_BY(rx_type1_route_num);
  ERfRxType2Setting rx_type2[5] VELK_COUNTED_BY(rx_type2_route_num);
  ERfTxType1Setting tx_type1[32] VELK_COUNTED_BY(tx_type1_route_num);
} ERfTestCmdRxTxSetting;

typedef struct ERfTxRoutePath {
  uint16_t route_index;
  uint16_t path_select;
} ERfTxRoutePath;

typedef struct ERfTestCmdGetRxTxSettingReqParam_T {
  uint16_t rx_type1_route_num;
  uint16_t rx_type2_route_num;
  uint16_t tx_type1_route_num;
  uint16_t rx_type1_route_index[65] VELK_COUNTED_BY(rx_type1_route_num);
  uint16_t rx_type2_route_index[5] VELK_COUNTED_BY(rx_type2_route_num);
  ERfTxRoutePath tx_type1_route_index[32] VELK_COUNTED_BY(tx_type1_route_num);
} ERfTestCmdGetRxTxSettingReqParam_T;

// The first two members are also filled when the target refuses.
typedef struct ERfTestResultSetRxTxSettingCnfParam_T {
  uint32_t accepted VELK_UNUSED;  // 1 when the target took the request
  uint32_t set_status;            // 1 when it has set them
  uint16_t rx_type1_result_count;
  uint16_t rx_type2_result_count;
  uint16_t tx_type1_result_count;
  uint32_t rx_type1_result[65] VELK_COUNTED_BY(rx_type1_result_count);
  uint32_t rx_type2_result[5] VELK_COUNTED_BY(rx_type2_result_count);
  uint32_t tx_type1_result[32] VELK_COUNTED_BY(tx_type1_result_count);
} ERfTestResultSetRxTxSettingCnfParam_T;

// VELK_COMMUNICATION_ERROR also when the target lacks a member of the request, and when the request
// of the read counts more routes than its lists hold.
VELK_API VELK_RESULT VELK_ERf_GetRxTxSetting(const ERfTestCmdGetRxTxSettingReqParam_T* req,
                                             uint32_t ms_timeout, ERfTestCmdRxTxSetting* result);
VELK_API VELK_RESULT VELK_ERf_GetRxTxSetting_r(int handle,
                                               const ERfTestCmdGetRxTxSettingReqParam_T* req,
                                               uint32_t ms_timeout, ERfTestCmdRxTxSetting* result);
VELK_API VELK_RESULT VELK_ERf_SetRxTxSetting(bool update_to_nvram,
                                             const ERfTestCmdRxTxSetting* setting,
                                             uint32_t ms_timeout,
                                             ERfTestResultSetRxTxSettingCnfParam_T* result);
VELK_API VELK_RESULT VELK_ERf_SetRxTxSetting_r(int handle, bool update_to_nvram,
                                               const ERfTestCmdRxTxSetting* setting,
                                               uint32_t ms_timeout,
                                               ERfTestResultSetRxTxSettingCnfParam_T* result);

// --- Third generation

typedef struct ERfRxType1SettingV3 {
  uint16_t reserved1;
  uint16_t route_index;
  uint8_t reserved2[886];
} ERfRxType1SettingV3;

typedef struct ERfRxType2SettingV3 {
  uint16_t reserved1;
  uint16_t route_index;
  uint8_t reserved2[13486];
} ERfRxType2SettingV3;

typedef struct ERfTxType1SettingV3 {
  uint16_t reserved1;
  uint16_t route_index;
  uint8_t reserved2[1556];
} ERfTxType1SettingV3;

// The keys repeat each entry's route_index.
typedef struct ERfTestCmdRxTxSettingV3 {
  uint16_t rx_type1_num;
  uint16_t rx_type2_num;
  uint16_t tx_type1_num;
  uint16_t rx_type1_key[57];
  uint16_t rx_type2_key[3];
  uint16_t tx_type1_key[32];
  ERfRxType1SettingV3 rx_type1_data[57] VELK_COUNTED_BY(rx_type1_num);
  ERfRxType2SettingV3 rx_type2_data[3] VELK_COUNTED_BY(rx_type2_num);
  ERfTxType1SettingV3 tx_type1_data[32] VELK_COUNTED_BY(tx_type1_num);
} ERfTestCmdRxTxSettingV3;

// Selects the routes.
typedef struct ERfTestCmdGetRxTxSettingV3ReqParam_T {
  uint8_t reserved[254];
} ERfTestCmdGetRxTxSettingV3ReqParam_T;

typedef struct ERfTestResultSetRxTxSettingV3CnfParam_T {
  uint32_t accepted VELK_UNUSED;
  uint32_t set_status;
  uint16_t rx_type1_result_count;
  uint16_t rx_type2_result_count;
  uint16_t tx_type1_result_count;
  uint32_t rx_type1_result[57] VELK_COUNTED_BY(rx_type1_result_count);
  uint32_t rx_type2_result[3] VELK_COUNTED_BY(rx_type2_result_count);
  uint32_t tx_type1_result[32] VELK_COUNTED_BY(tx_type1_result_count);
} ERfTestResultSetRxTxSettingV3CnfParam_T;

// VELK_COMMUNICATION_ERROR for whatever goes wrong once the arguments are good.
VELK_API VELK_RESULT VELK_ERf_GetRxTxSettingV3(const ERfTestCmdGetRxTxSettingV3ReqParam_T* req,
                                               uint32_t ms_timeout,
                                               ERfTestCmdRxTxSettingV3* setting);
VELK_API VELK_RESULT VELK_ERf_GetRxTxSettingV3_r(int handle,
                                                 const ERfTestCmdGetRxTxSettingV3ReqParam_T* req,
                                                 uint32_t ms_timeout,
                                                 ERfTestCmdRxTxSettingV3* setting);
VELK_API VELK_RESULT VELK_ERf_SetRxTxSettingV3(bool update_to_nvram,
                                               const ERfTestCmdRxTxSettingV3* setting,
                                               uint32_t ms_timeout,
                                               ERfTestResultSetRxTxSettingV3CnfParam_T* result);
VELK_API VELK_RESULT VELK_ERf_SetRxTxSettingV3_r(int handle, bool update_to_nvram,
                                                 const ERfTestCmdRxTxSettingV3* setting,
                                                 uint32_t ms_timeout,
                                                 ERfTestResultSetRxTxSettingV3CnfParam_T* result);

#endif
