// What a target has logged while it calibrated its envelope tracking.
#ifndef VELK_MMRF_ET_LOG_H
#define VELK_MMRF_ET_LOG_H

#include "velk/mmrf/types.h"

// --- V5, for routes of LTE. Here and in V7 a log that the answer counts but lacks gives
// VELK_FAILED; the rest of the table is 0.

typedef struct ERfTest_EtCalLogRouteInfo {
  uint16_t band;
  uint16_t comp_route;
  uint16_t path_select;
} ERfTest_EtCalLogRouteInfo;

typedef struct ERfTestCmd_GetEtCalLog_ReqInfo {
  uint16_t total_route_num;
  ERfTest_EtCalLogRouteInfo route_info[250];
} ERfTestCmd_GetEtCalLog_ReqInfo;

typedef union MMRfTestCmd_GetEtCalLog_ReqInfo {
  ERfTestCmd_GetEtCalLog_ReqInfo lte_et_cal_log_info;
} MMRfTestCmd_GetEtCalLog_ReqInfo;

typedef struct MMRfTestCmd_GetEtCalLog_ReqParam {
  uint16_t rat_idx;
  MMRfTestCmd_GetEtCalLog_ReqInfo et_cal_log_info;
} MMRfTestCmd_GetEtCalLog_ReqParam;

typedef struct ERfTestCmd_GetEtCalLog_CnfInfo {
  uint16_t total_route_num;
  uint16_t status_msg;
} ERfTestCmd_GetEtCalLog_CnfInfo;

typedef union MMRfTestCmd_GetEtCalLog_CnfInfo {
  ERfTestCmd_GetEtCalLog_CnfInfo lte_cnf_info;
} MMRfTestCmd_GetEtCalLog_CnfInfo;

typedef struct MMRfTestCmd_GetEtCalLog_CnfParam {
  uint16_t rat_idx;
  MMRfTestCmd_GetEtCalLog_CnfInfo cnf_info;
} MMRfTestCmd_GetEtCalLog_CnfParam;

typedef struct ERF_LTE_ET_VPALUT_CAL_LOG_T {
  int16_t target_power;
  uint16_t subband_freq;
  int16_t pa_gain;
} ERF_LTE_ET_VPALUT_CAL_LOG_T;

typedef struct ERF_LTE_ET_DPDLUT_CAL_LOG_T {
  int16_t target_power;
  uint16_t subband_freq;
  int32_t mse_value;
} ERF_LTE_ET_DPDLUT_CAL_LOG_T;

typedef struct ERF_LTE_ET_CAL_LOG_INFO_T {
  uint8_t total_pwr_num;
  ERF_LTE_ET_VPALUT_CAL_LOG_T vpa_lut_log[2][8];
  ERF_LTE_ET_DPDLUT_CAL_LOG_T dpd_lut_log[2][8];
} ERF_LTE_ET_CAL_LOG_INFO_T;

typedef struct ERfTestCmd_GetEtCalLog_peer {
  ERF_LTE_ET_CAL_LOG_INFO_T route_info[250];
} ERfTestCmd_GetEtCalLog_peer;

VELK_API VELK_RESULT VELK_MMRf_GetEtCalibrationLog_V5_r(int handle, uint32_t ms_timeout,
                                                        const MMRfTestCmd_GetEtCalLog_ReqParam* req,
                                                        MMRfTestCmd_GetEtCalLog_CnfParam* cnf,
                                                        ERfTestCmd_GetEtCalLog_peer* cnf_pdu);

// --- V7, for blocks

typedef struct MMRfTest_EtCalLogRouteInfo {
  uint16_t band;
  uint16_t comp_route;
  uint16_t blk_idx;
  uint16_t vpa_lut_number;
  uint16_t delay_number;
  uint16_t dpd_lut_number;
  uint32_t agg_bw_khz;
} MMRfTest_EtCalLogRouteInfo;

typedef struct MMRfTestCmd_GetEtCalLogV2_ReqInfo {
  uint16_t total_blk_num;
  MMRfTest_EtCalLogRouteInfo blk_info[4];
} MMRfTestCmd_GetEtCalLogV2_ReqInfo;

typedef struct MMRfTestCmd_GetEtCalLogV7_ReqParam {
  uint16_t rat_idx;
  MMRfTestCmd_GetEtCalLogV2_ReqInfo et_cal_log_info;
} MMRfTestCmd_GetEtCalLogV7_ReqParam;

typedef struct MMRfTestCmd_GetEtCalLogV2_CnfInfo {
  char status_msg[32];
  uint16_t total_blk_num;  // entries in use, also of blk_result
  MMRfTest_EtCalLogRouteInfo blk_info[4];
} MMRfTestCmd_GetEtCalLogV2_CnfInfo;

typedef struct MMRfTestCmd_GetEtCalLogV7_CnfParam {
  uint16_t rat_idx;
  MMRfTestCmd_GetEtCalLogV2_CnfInfo cnf_info;
} MMRfTestCmd_GetEtCalLogV7_CnfParam;

typedef struct MMRF_ET_VPALUT_LOG_T {
  uint8_t vpa_lut[16];
  uint32_t waterfall[88];
  uint32_t subbandfreq;
} MMRF_ET_VPALUT_LOG_T;

typedef struct MMRF_ET_PA_RELATED_LOG_T {
  int8_t temperature;
  int16_t temp_gain_comp;
  int16_t pa_gain;
  uint32_t subbandfreq;
} MMRF_ET_PA_RELATED_LOG_T;

typedef struct MMRF_ET_VPALUT_CAL_LOG_T {
  int16_t target_power;
  MMRF_ET_VPALUT_LOG_T lut_log[8];
  MMRF_ET_PA_RELATED_LOG_T pa_log[16];
} MMRF_ET_VPALUT_CAL_LOG_T;

typedef struct MMRF_ET_DELAY_SUBBAND_LOG_T {
  int8_t delay_delta[7];
  uint16_t aclr[7];
  uint32_t mse[7];
  uint32_t subbandfreq;
} MMRF_ET_DELAY_SUBBAND_LOG_T;

typedef struct MMRF_ET_DELAY_CBW_LOG_T {
  uint8_t subband_number;
  uint16_t cbw;
  MMRF_ET_DELAY_SUBBAND_LOG_T subband_log[8];
} MMRF_ET_DELAY_CBW_LOG_T;

typedef struct MMRF_ET_DELAY_CAL_LOG_T {
  uint8_t cbw_number;
  int16_t target_power;
  MMRF_ET_DELAY_CBW_LOG_T cbw_log[6];
} MMRF_ET_DELAY_CAL_LOG_T;

typedef struct MMRF_ET_DPDLUT_SUBBAND_LOG_T {
  uint8_t dpd_am[3][16];
  int8_t dpd_pm[3][16];
  uint32_t mse;
  uint32_t subbandfreq;
} MMRF_ET_DPDLUT_SUBBAND_LOG_T;

typedef struct MMRF_ET_NORMAL_DPD_LOG_T {
  uint8_t subband_number;
  MMRF_ET_DPDLUT_SUBBAND_LOG_T subband_log[8];
} MMRF_ET_NORMAL_DPD_LOG_T;

typedef struct MMRF_ET_EDGE_DPD_LOG_T {
  uint8_t subband_number;
  MMRF_ET_DPDLUT_SUBBAND_LOG_T subband_log[6];
} MMRF_ET_EDGE_DPD_LOG_T;

typedef struct MMRF_ET_DPDLUT_CAL_LOG_T {
  int16_t target_power;
  MMRF_ET_NORMAL_DPD_LOG_T normal_log;
  MMRF_ET_EDGE_DPD_LOG_T edge_log;
} MMRF_ET_DPDLUT_CAL_LOG_T;

typedef struct MMRF_ET_CAL_LOG_RESULT_T {
  MMRF_ET_VPALUT_CAL_LOG_T vpa_lut_log[2];
  MMRF_ET_DELAY_CAL_LOG_T delay_log[2];
  MMRF_ET_DPDLUT_CAL_LOG_T dpd_lut_log[2];
} MMRF_ET_CAL_LOG_RESULT_T;

typedef struct MMRfTestCmd_GetEtCalLogV7_CnfPdu {
  MMRF_ET_CAL_LOG_RESULT_T blk_result[4];
} MMRfTestCmd_GetEtCalLogV7_CnfPdu;

VELK_API VELK_RESULT VELK_MMRf_GetEtCalibrationLog_V7_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetEtCalLogV7_ReqParam* req,
    MMRfTestCmd_GetEtCalLogV7_CnfParam* cnf, MMRfTestCmd_GetEtCalLogV7_CnfPdu* cnf_pdu);

// --- V8 and V9. The layout of reserved bytes is the target's.

typedef struct MMRfTestCmd_GetEtCalLogV8_ReqInfo {
  uint16_t total_blk_num;
  MMRfTest_EtCalLogRouteInfo blk_info[3];
} MMRfTestCmd_GetEtCalLogV8_ReqInfo;

typedef struct MMRfTestCmd_GetEtCalLogV8_ReqParam {
  uint16_t rat_idx;
  MMRfTestCmd_GetEtCalLogV8_ReqInfo et_cal_log_info;
} MMRfTestCmd_GetEtCalLogV8_ReqParam;

typedef struct MMRfTestCmd_GetEtCalLogV8_CnfInfo {
  char status_msg[32];
  uint16_t total_blk_num;
  MMRfTest_EtCalLogRouteInfo blk_info[3];
} MMRfTestCmd_GetEtCalLogV8_CnfInfo;

typedef struct MMRfTestCmd_GetEtCalLogV8_CnfParam {
  uint16_t rat_idx;
  MMRfTestCmd_GetEtCalLogV8_CnfInfo cnf_info;
} MMRfTestCmd_GetEtCalLogV8_CnfParam;

typedef struct MMRfTestCmd_GetEtCalLogV8_CnfPdu {
  uint8_t reserved[53892];
} MMRfTestCmd_GetEtCalLogV8_CnfPdu;

VELK_API VELK_RESULT VELK_MMRf_GetEtCalibrationLog_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetEtCalLogV8_ReqParam* req,
    MMRfTestCmd_GetEtCalLogV8_CnfParam* cnf, MMRfTestCmd_GetEtCalLogV8_CnfPdu* cnf_pdu);

typedef struct MMRfTestCmd_GetEtCalLogV9_ReqParam {
  uint8_t reserved[56];
} MMRfTestCmd_GetEtCalLogV9_ReqParam;

typedef struct MMRfTestCmd_GetEtCalLogV9_CnfParam {
  uint8_t reserved[88];
} MMRfTestCmd_GetEtCalLogV9_CnfParam;

typedef struct MMRfTestCmd_GetEtCalLogV9_CnfPdu {
  uint8_t reserved[53892];
} MMRfTestCmd_GetEtCalLogV9_CnfPdu;

VELK_API VELK_RESULT VELK_MMRf_GetEtCalibrationLog_V9_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetEtCalLogV9_ReqParam* req,
    MMRfTestCmd_GetEtCalLogV9_CnfParam* cnf, MMRfTestCmd_GetEtCalLogV9_CnfPdu* cnf_pdu);

#endif
