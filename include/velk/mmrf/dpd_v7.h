// The factory calibration of the digital pre-distortion (DPD) of LTE and NR, V7: read the
// capability, start, read all results, and write them back adjusted.
//
// Tables travel whole; `num_of_bw` tells how many entries are in use. There is one block of data
// for each `bw_info`, in the same order. The statuses are the caller's to judge. An "Ext" function
// sends the command of its twin with a longer record.
#ifndef VELK_MMRF_DPD_V7_H
#define VELK_MMRF_DPD_V7_H

#include "velk/mmrf/types.h"

// --- The routes that can be calibrated

typedef struct MMDPD_ROUTE_INFO_T {
  uint16_t band;
  uint16_t comp_route;
  uint16_t bw_segment;  // entries in use of the three arrays
  uint16_t blk_num[4];
  uint32_t bw_boundary_khz[4];
  uint32_t dpd_switch_on[4];
} MMDPD_ROUTE_INFO_T;

typedef struct MMDPD_CAPABILITY_INFO_T {
  uint16_t total_route_num;
  MMDPD_ROUTE_INFO_T dpd_info[100];
} MMDPD_CAPABILITY_INFO_T;

typedef union MMDPD_DpdCapability_V7_PeerInfo {
  MMDPD_CAPABILITY_INFO_T mm_peer_info;
} MMDPD_DpdCapability_V7_PeerInfo;

typedef struct MMRfTestCmd_GetDpdRfCapabilityV7_CnfPdu {
  MMDPD_DpdCapability_V7_PeerInfo peer_info;
} MMRfTestCmd_GetDpdRfCapabilityV7_CnfPdu;

typedef struct MMDPD_CAPABILITY_INFO_2_T {
  uint16_t total_route_num;
  MMDPD_ROUTE_INFO_T dpd_info[500];
} MMDPD_CAPABILITY_INFO_2_T;

typedef union MMDPD_DpdCapability_V7_2_PeerInfo {
  MMDPD_CAPABILITY_INFO_2_T mm_peer_info;
} MMDPD_DpdCapability_V7_2_PeerInfo;

VELK_API VELK_RESULT
VELK_MMRf_GetDpdRfCapability_V7_r(int handle, uint32_t ms_timeout, uint16_t rat_idx,
                                  MMRfTestCmd_GetDpdRfCapabilityV7_CnfPdu* cnf);
// VELK_FAILED, with the result filled, when it counts more routes or segments than it holds.
VELK_API VELK_RESULT VELK_MMRf_GetDpdRfCapability_V7_2_r(int handle, uint32_t ms_timeout,
                                                         uint16_t rat_idx,
                                                         MMDPD_DpdCapability_V7_2_PeerInfo* cnf);

// --- Starting. The answer comes when the target is done, and tells how far it got.

typedef struct MMDPD_BW_General_Config_T {
  uint16_t band;
  uint16_t comp_route;
  uint16_t blk_num;
  int16_t tpc_wanted_p_offset;
  uint32_t agg_bw_khz;
  uint32_t apt_ref_channel;
} MMDPD_BW_General_Config_T;

typedef struct MMRfTestCmd_StartNRLTEDpd_ReqInfo_V7 {
  uint8_t set_cmd_done;
  uint16_t num_of_bw;
  MMDPD_BW_General_Config_T bw_control_data[90];
} MMRfTestCmd_StartNRLTEDpd_ReqInfo_V7;

typedef struct MMRfTestCmd_StartDpdFacCalV7_ReqParam {
  uint16_t rat_idx;
  MMRfTestCmd_StartNRLTEDpd_ReqInfo_V7 mm_dpd_info;
} MMRfTestCmd_StartDpdFacCalV7_ReqParam;

typedef struct MMRfTestCmd_StartNRLTEDpd_ReqInfo_V7_Ext {
  uint8_t set_cmd_done;
  uint16_t num_of_bw;
  MMDPD_BW_General_Config_T bw_control_data[90];
  uint16_t performance_check_switch_bitmap;
} MMRfTestCmd_StartNRLTEDpd_ReqInfo_V7_Ext;

typedef struct MMRfTestCmd_StartDpdFacCalV7_ReqParam_Ext {
  uint16_t rat_idx;
  MMRfTestCmd_StartNRLTEDpd_ReqInfo_V7_Ext mm_dpd_info;
} MMRfTestCmd_StartDpdFacCalV7_ReqParam_Ext;

typedef struct MMRfTestCmd_StartNRLTEDpd_CnfInfo_V7 {
  char status_msg[32];
  uint16_t curr_band_num;
  uint16_t curr_route;
  uint16_t curr_blk_num;
  uint16_t curr_bw_num;
  int16_t pa_gain;
  uint32_t curr_subband_idx;
  uint32_t curr_gain_idx;
} MMRfTestCmd_StartNRLTEDpd_CnfInfo_V7;

typedef union MMRfTestCmd_StartMmDpd_CnfInfo_V7 {
  MMRfTestCmd_StartNRLTEDpd_CnfInfo_V7 mm_dpd_status;
} MMRfTestCmd_StartMmDpd_CnfInfo_V7;

typedef struct MMRfTestCmd_StartDpdFacCalV7_CnfParam {
  uint16_t rat_idx;
  MMRfTestCmd_StartMmDpd_CnfInfo_V7 mm_dpd_cnf;
} MMRfTestCmd_StartDpdFacCalV7_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_StartDpdPaAndDpdFacCal_V7_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_StartDpdFacCalV7_ReqParam* req,
    MMRfTestCmd_StartDpdFacCalV7_CnfParam* cnf);
VELK_API VELK_RESULT VELK_MMRf_StartDpdPaAndDpdFacCal_V7_Ext_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_StartDpdFacCalV7_ReqParam_Ext* req,
    MMRfTestCmd_StartDpdFacCalV7_CnfParam* cnf);

// --- The data of a block: power control, and tables for the sub-bands and the edges of the band

typedef struct MMDPD_BW_INFO_T {
  uint8_t pa_section_used;
  uint16_t dpd_mode_threhold;
  uint16_t band;
  uint16_t comp_route;
  uint16_t blk_num;
  uint16_t dpd_cal_done;
  uint32_t agg_bw_khz;
} MMDPD_BW_INFO_T;

typedef struct MMDPD_VELK_PA_LEVHANDLE {
  uint8_t dc2dc_lvl;
  uint16_t prf;
  uint16_t pa_gain;
} MMDPD_VELK_PA_LEVHANDLE;

typedef struct MMETDPD_VELK_TPC_PA_COMP {
  int16_t pa_sub_compensate_value[16];
  int16_t pa_temp_compensate_value[8];
} MMETDPD_VELK_TPC_PA_COMP;

typedef struct MMDPD_BLK_TPC_CAL_DATA_T {
  MMDPD_VELK_PA_LEVHANDLE pa_level_handle[6];
  MMETDPD_VELK_TPC_PA_COMP pa_sb_comp;
} MMDPD_BLK_TPC_CAL_DATA_T;

typedef struct MMDPD_VELK_NORM_SUBBAND_T {
  int16_t norm[6];
} MMDPD_VELK_NORM_SUBBAND_T;

typedef struct MMETDPD_POLY_T {
  uint32_t dpd_p;
  uint32_t dpd_i;
  uint32_t dpd_q;
} MMETDPD_POLY_T;

typedef struct MMETDPD_DEPTH_T {
  MMETDPD_POLY_T dpd_poly_depth[3];
} MMETDPD_DEPTH_T;

typedef struct MMDPD_VELK_LUT_SUBBAND_T {
  MMETDPD_DEPTH_T dpd_lut[6];
} MMDPD_VELK_LUT_SUBBAND_T;

typedef struct MMDPD_BLK_FAC_CAL_DATA_T {
  MMDPD_VELK_NORM_SUBBAND_T norm_subband[8];
  MMDPD_VELK_LUT_SUBBAND_T dpd_lut_subband[8];
  int16_t tr_value_subband[8];
} MMDPD_BLK_FAC_CAL_DATA_T;

typedef struct MMDPD_BLK_BAND_EDGE_CBW_T {
  MMDPD_VELK_NORM_SUBBAND_T norm_edge[2];
  MMDPD_VELK_LUT_SUBBAND_T dpd_lut_edge[2];
  int16_t tr_value_edge[2];
} MMDPD_BLK_BAND_EDGE_CBW_T;

typedef struct MMDPD_BLK_FAC_CAL_DATA_EDGE_T {
  MMDPD_BLK_BAND_EDGE_CBW_T fac_edge_cbw[3];
} MMDPD_BLK_FAC_CAL_DATA_EDGE_T;

typedef struct MMDPD_BLK_CAL_DATA_T {
  MMDPD_BLK_TPC_CAL_DATA_T fac_tpc_result;
  MMDPD_BLK_FAC_CAL_DATA_T fac_lut_result;
  MMDPD_BLK_FAC_CAL_DATA_EDGE_T fac_edge_result;
} MMDPD_BLK_CAL_DATA_T;

// The power control alone.
typedef struct MMDPD_BLK_CAL_PARTIAL_DATA_T {
  MMDPD_BLK_TPC_CAL_DATA_T fac_tpc_result;
} MMDPD_BLK_CAL_PARTIAL_DATA_T;

typedef struct MMDPD_BLK_CAL_PARTIAL_DATA_T_Ext {
  MMDPD_BLK_TPC_CAL_DATA_T fac_tpc_result;
  int16_t tr_value_subband[8];
  int16_t tr_value_edge[3][2];
} MMDPD_BLK_CAL_PARTIAL_DATA_T_Ext;

// --- Writing

typedef struct MMRfTestCmd_SetDpdAll_ReqInfo_V7 {
  uint16_t num_of_bw;
  MMDPD_BW_INFO_T bw_info[17];
} MMRfTestCmd_SetDpdAll_ReqInfo_V7;

typedef union MMRfTestCmd_SetMmDpdAll_ReqInfo_V7 {
  MMRfTestCmd_SetDpdAll_ReqInfo_V7 mm_dpd_req;
} MMRfTestCmd_SetMmDpdAll_ReqInfo_V7;

typedef struct MMRfTestCmd_SetDpdFacCalAllV7_ReqParam {
  uint16_t rat_idx;
  MMRfTestCmd_SetMmDpdAll_ReqInfo_V7 mm_dpd_info;
} MMRfTestCmd_SetDpdFacCalAllV7_ReqParam;

typedef union MMDPD_SetDpdFacCalAll_V7_PeerInfo {
  MMDPD_BLK_CAL_DATA_T mm_set_peer_info[17];
} MMDPD_SetDpdFacCalAll_V7_PeerInfo;

typedef struct MMRfTestCmd_SetDpdFacCalAll_OneRoute_V7 {
  MMDPD_SetDpdFacCalAll_V7_PeerInfo set_peer_info;
} MMRfTestCmd_SetDpdFacCalAll_OneRoute_V7;

typedef struct MMRfTestCmd_SetDpdPartial_ReqInfo_V7 {
  uint16_t num_of_bw;
  MMDPD_BW_INFO_T bw_info[40];
} MMRfTestCmd_SetDpdPartial_ReqInfo_V7;

typedef union MMRfTestCmd_SetMmDpdPartial_ReqInfo_V7 {
  MMRfTestCmd_SetDpdPartial_ReqInfo_V7 mm_dpd_req;
} MMRfTestCmd_SetMmDpdPartial_ReqInfo_V7;

typedef struct MMRfTestCmd_SetDpdFacCalPartialV7_ReqParam {
  uint16_t rat_idx;
  MMRfTestCmd_SetMmDpdPartial_ReqInfo_V7 mm_dpd_info;
} MMRfTestCmd_SetDpdFacCalPartialV7_ReqParam;

typedef union MMDPD_SetDpdFacCalPartial_V7_PeerInfo {
  MMDPD_BLK_CAL_PARTIAL_DATA_T mm_set_peer_info[40];
} MMDPD_SetDpdFacCalPartial_V7_PeerInfo;

typedef struct MMRfTestCmd_SetDpdFacCalPartial_OneRoute_V7 {
  MMDPD_SetDpdFacCalPartial_V7_PeerInfo set_peer_info;
} MMRfTestCmd_SetDpdFacCalPartial_OneRoute_V7;

typedef union MMDPD_SetDpdFacCalPartial_V7_PeerInfo_Ext {
  MMDPD_BLK_CAL_PARTIAL_DATA_T_Ext mm_set_peer_info[40];
} MMDPD_SetDpdFacCalPartial_V7_PeerInfo_Ext;

typedef struct MMRfTestCmd_SetDpdFacCalPartial_OneRoute_V7_Ext {
  MMDPD_SetDpdFacCalPartial_V7_PeerInfo_Ext set_peer_info;
} MMRfTestCmd_SetDpdFacCalPartial_OneRoute_V7_Ext;

typedef struct MMRfTestCmd_SetNRLTEDpdAll_CnfInfo_V7 {
  uint16_t num_of_bw;
  uint8_t coarse_status[32];
} MMRfTestCmd_SetNRLTEDpdAll_CnfInfo_V7;

typedef union MMRfTestCmd_SetDpdAll_CnfInfo_V7 {
  MMRfTestCmd_SetNRLTEDpdAll_CnfInfo_V7 mm_dpd_cnf;
} MMRfTestCmd_SetDpdAll_CnfInfo_V7;

typedef struct MMRfTestCmd_SetDpdFacCalAllV7_CnfParam {
  uint16_t rat_idx;
  MMRfTestCmd_SetDpdAll_CnfInfo_V7 dpd_cnf;
} MMRfTestCmd_SetDpdFacCalAllV7_CnfParam;

typedef struct MMRfTestCmd_SetNRLTEDpdPartial_CnfInfo_V7 {
  uint16_t num_of_bw;
  uint8_t coarse_status[32];
} MMRfTestCmd_SetNRLTEDpdPartial_CnfInfo_V7;

typedef union MMRfTestCmd_SetMmDpdPartial_CnfInfo_V7 {
  MMRfTestCmd_SetNRLTEDpdPartial_CnfInfo_V7 mm_dpd_cnf;
} MMRfTestCmd_SetMmDpdPartial_CnfInfo_V7;

typedef struct MMRfTestCmd_SetDpdFacCalPartialV7_CnfParam {
  uint16_t rat_idx;
  MMRfTestCmd_SetMmDpdPartial_CnfInfo_V7 dpd_cnf;
} MMRfTestCmd_SetDpdFacCalPartialV7_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalAll_V7_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetDpdFacCalAllV7_ReqParam* req,
    const MMRfTestCmd_SetDpdFacCalAll_OneRoute_V7* req_pdu,
    MMRfTestCmd_SetDpdFacCalAllV7_CnfParam* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V7_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetDpdFacCalPartialV7_ReqParam* req,
    const MMRfTestCmd_SetDpdFacCalPartial_OneRoute_V7* req_pdu,
    MMRfTestCmd_SetDpdFacCalPartialV7_CnfParam* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V7_Ext_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetDpdFacCalPartialV7_ReqParam* req,
    const MMRfTestCmd_SetDpdFacCalPartial_OneRoute_V7_Ext* req_pdu,
    MMRfTestCmd_SetDpdFacCalPartialV7_CnfParam* cnf);

// --- Reading

typedef struct MMRfTest_DpdRouteInfo {
  uint16_t band;
  uint16_t comp_route;
  uint32_t agg_bw_khz;
} MMRfTest_DpdRouteInfo;

typedef struct MMRfTestCmd_GetNRLTEDpdAll_ReqInfo_V7 {
  uint16_t num_of_bw;
  MMRfTest_DpdRouteInfo bw_info[17];
} MMRfTestCmd_GetNRLTEDpdAll_ReqInfo_V7;

typedef union MMRfTestCmd_GetMmDpdAll_ReqInfo_V7 {
  MMRfTestCmd_GetNRLTEDpdAll_ReqInfo_V7 mm_dpd_req;
} MMRfTestCmd_GetMmDpdAll_ReqInfo_V7;

typedef struct MMRfTestCmd_GetDpdFacCalAllV7_ReqParam {
  uint16_t rat_idx;
  MMRfTestCmd_GetMmDpdAll_ReqInfo_V7 dpd_req;
} MMRfTestCmd_GetDpdFacCalAllV7_ReqParam;

typedef struct MMRfTestCmd_GetNRLTEDpdAll_CnfInfo_V7 {
  char get_status[32];
  uint16_t num_of_bw;
  MMDPD_BW_INFO_T bw_info[17];
} MMRfTestCmd_GetNRLTEDpdAll_CnfInfo_V7;

typedef union MMRfTestCmd_GetMmDpdAll_CnfInfo_V7 {
  MMRfTestCmd_GetNRLTEDpdAll_CnfInfo_V7 mm_dpd_cnf;
} MMRfTestCmd_GetMmDpdAll_CnfInfo_V7;

typedef struct MMRfTestCmd_GetDpdFacCalAllV7_CnfParam {
  uint16_t rat_idx;
  MMRfTestCmd_GetMmDpdAll_CnfInfo_V7 get_dpd_cnf;
} MMRfTestCmd_GetDpdFacCalAllV7_CnfParam;

typedef union MMDPD_GetDpdFacCalAll_V7_PeerInfo {
  MMDPD_BLK_CAL_DATA_T mm_get_peer_info[17];
} MMDPD_GetDpdFacCalAll_V7_PeerInfo;

typedef struct MMRfTestCmd_GetDpdFacCalAll_OneRoute_V7 {
  MMDPD_GetDpdFacCalAll_V7_PeerInfo get_peer_info;
} MMRfTestCmd_GetDpdFacCalAll_OneRoute_V7;

typedef struct MMRfTestCmd_GetDpdFacCalAllV7_CnfLocalPeer {
  MMRfTestCmd_GetDpdFacCalAllV7_CnfParam cnfLocal;
  MMRfTestCmd_GetDpdFacCalAll_OneRoute_V7 cnfPeer;
} MMRfTestCmd_GetDpdFacCalAllV7_CnfLocalPeer;

// An incomplete answer gives VELK_FAILED and a result of zeros.
VELK_API VELK_RESULT VELK_MMRf_GetDpdPaAndDpdFacCalAll_V7_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetDpdFacCalAllV7_ReqParam* req,
    MMRfTestCmd_GetDpdFacCalAllV7_CnfLocalPeer* cnf);

#endif
