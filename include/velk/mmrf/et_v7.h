// The factory calibration of the envelope tracking (ET) of LTE and NR, V7: read the capability,
// start, read the results, and write them back adjusted.
//
// Tables travel whole, with one block of data for each entry of the request, in the same order. The
// statuses are the caller's to judge. "Ext", V7_2 and V7_3 are other layouts of the blocks.
#ifndef VELK_MMRF_ET_V7_H
#define VELK_MMRF_ET_V7_H

#include "velk/mmrf/et_blocks_v7.h"

// --- The routes that can be calibrated

typedef struct MMET_ROUTE_INFO_T {
  uint16_t band;
  uint16_t comp_route;
  uint16_t oa_route;
  uint16_t fe_route;
  uint16_t bw_segment;  // entries in use of the three arrays
  // Entry i here belongs to the same segment as entry i of the two arrays below. With `bw_segment`
  // at 2, indexes 0 and 1 count and the rest don't.
  uint16_t blk_num[4];
  // Bandwidths are in kHz and need 32 bits: 100 MHz is 100000, which is more than the 65535 of a
  // 16-bit value.
  uint32_t bw_boundary_khz[4];
  uint32_t et_switch_on[4];
} MMET_ROUTE_INFO_T;

typedef struct MMET_CAPABILITY_INFO_T {
  // This is the target's count and can be above 100, in which case the call fails but still fills
  // the table. A count of 120 leaves 100 entries to read, so bound loops by the array as well.
  uint16_t total_route_num;
  MMET_ROUTE_INFO_T et_info[100];
} MMET_CAPABILITY_INFO_T;

typedef union MMET_EtCapability_V7_PeerInfo {
  // With a single member, the union has the layout of that member and adds just a level to the
  // access path.
  MMET_CAPABILITY_INFO_T mm_peer_info;
} MMET_EtCapability_V7_PeerInfo;

typedef struct MMTST_TRX_ROUTE_PARING_INFO_T {
  // An entry pairs a transmit route with a receive route, both within this one band.
  uint16_t band;
  uint16_t tx_comp_route;
  uint16_t rx_comp_route;
} MMTST_TRX_ROUTE_PARING_INFO_T;

typedef struct MMET_TX_TO_RX_ROUTE_INFO {
  uint16_t tx_comp_route_used;
  MMTST_TRX_ROUTE_PARING_INFO_T info[500];
} MMET_TX_TO_RX_ROUTE_INFO;

typedef struct MMET_CAPABILITY_INFO_2_T {
  uint16_t total_route_num;
  // There is room for 500 routes here against 100 in the first form, and the pairing table
  // follows. The two results therefore can't stand in for each other, though their entries have
  // the same type.
  MMET_ROUTE_INFO_T et_info[500];
  MMET_TX_TO_RX_ROUTE_INFO trx_route_info;
} MMET_CAPABILITY_INFO_2_T;

typedef struct MMET_EtCapability_V7_2_PeerInfo {
  MMET_CAPABILITY_INFO_2_T mm_peer_info;
} MMET_EtCapability_V7_2_PeerInfo;

// VELK_FAILED, with the result filled, when it counts more routes or segments than it holds.
VELK_API VELK_RESULT VELK_MMRf_GetEtRfCapability_V7_r(int handle, uint32_t ms_timeout,
                                                      uint16_t rat_idx,
                                                      MMET_EtCapability_V7_PeerInfo* cnf);
// `rat_idx` is 32 bits wide here and 16 in the form above, so a function pointer type can't serve
// both.
VELK_API VELK_RESULT VELK_MMRf_GetEtRfCapability_V7_2_r(int handle, uint32_t ms_timeout,
                                                        uint32_t rat_idx,
                                                        MMET_EtCapability_V7_2_PeerInfo* cnf);

// --- Starting

typedef struct MMET_FACTORY_CAL_CONTROL_INFO_T {
  uint16_t delay_K_trial;
  uint16_t delay_K_step;
  uint16_t delay_K_cbw_bitmap;
  uint16_t etdpd_alg_ctrl;
} MMET_FACTORY_CAL_CONTROL_INFO_T;

typedef struct MMET_VELK_LAB_ETM_CONFIG_INI_T {
  // The first three settings have two entries, while the four after them are single bytes. All are
  // unsigned, with 255 as the largest value.
  uint8_t etm_ldo_pavcc1[2];
  uint8_t vpa_max[2];
  uint8_t vpa_min[2];
  uint8_t vset_max;
  uint8_t vset_min;
  uint8_t vab_max;
  uint8_t vab_min;
} MMET_VELK_LAB_ETM_CONFIG_INI_T;

typedef struct MMET_BW_INFO_T {
  // The same record serves the start request, the answer of a read and the request of a write, so
  // entries can be carried from one to the next unchanged.
  uint8_t is_et_pa_temp_compensate_optimized;
  uint8_t pa_section_used;
  uint16_t et_mode_threhold;
  uint16_t band;
  // Together with `band` and `agg_bw_khz` this is what a read request names a block by, so these
  // three values can be taken over from here when the results are fetched.
  uint16_t comp_route;
  uint16_t blk_num;
  uint16_t EtCalDoneFlag;
  uint32_t agg_bw_khz;
  MMET_FACTORY_CAL_CONTROL_INFO_T control_info;
  MMET_VELK_LAB_ETM_CONFIG_INI_T etm_data;
} MMET_BW_INFO_T;

typedef struct MMRfTestCmd_StartEtFacCal_V7_ReqInfo {
  // At most 44, the room of `bw_control_data` and of the block tables that go with it. A whole
  // read returns 22 blocks, so results for 44 take two reads.
  uint16_t num_of_bw;
  uint16_t set_cmd_done;
  uint16_t performance_check_switch_bitmap;
  uint16_t etk_type;
  // Entry i here and entry i of the `ini_info` table describe the same block. Sorting or filtering
  // one without the other would calibrate blocks with the wrong data.
  MMET_BW_INFO_T bw_control_data[44];
} MMRfTestCmd_StartEtFacCal_V7_ReqInfo;

typedef struct MMRfTestCmd_StartEtFacCalV7_ReqParam {
  uint16_t rat_idx;
  MMRfTestCmd_StartEtFacCal_V7_ReqInfo start_info;
} MMRfTestCmd_StartEtFacCalV7_ReqParam;

typedef struct MMET_CAL_ERROR_FULL_MSG_T {
  uint8_t subband_idx;
  uint8_t block_idx;
  uint8_t cbw_idx;
  uint8_t edge_loop_idx;
  uint8_t pa_lv_loop_idx;
  uint8_t rf_gain_loop_idx;
  uint16_t band;
  uint16_t comp_route;
  uint16_t oa_route;
  // The four parameters are signed, while the indexes above are unsigned bytes.
  int16_t parameter0;
  int16_t parameter1;
  int16_t parameter2;
  int16_t parameter3;
  uint32_t agg_bw_khz;
} MMET_CAL_ERROR_FULL_MSG_T;

typedef struct MMRfTestCmd_StartEtFacCal_V7_CnfInfo {
  // The declaration doesn't promise a terminating zero within the 16 characters, so limit the
  // length when it is printed or copied.
  char status_msg[16];
  // A byte can count to 255 but the table ends at 60, so a loop needs both limits.
  uint8_t err_num;  // entries in use
  MMET_CAL_ERROR_FULL_MSG_T full_msg[60];
} MMRfTestCmd_StartEtFacCal_V7_CnfInfo;

typedef struct MMRfTestCmd_StartEtFacCalV7_CnfParam {
  uint16_t rat_idx;
  // This verdict is separate from the return value: a call can succeed while the calibration it
  // ran did not pass.
  uint8_t is_et_cal_pass;
  MMRfTestCmd_StartEtFacCal_V7_CnfInfo et_error_msg;
} MMRfTestCmd_StartEtFacCalV7_CnfParam;

typedef struct MMRfTestCmd_StartETFacCal_V7_peer {
  // The four tables of this kind have 44 entries and differ in the type of the entry. Their
  // strides needn't agree, so don't cast one table to another.
  MMET_BLK_INI_INFO_T ini_info[44];
} MMRfTestCmd_StartETFacCal_V7_peer;

typedef struct MMRfTestCmd_StartETFacCal_V7_peer_Ext {
  MMET_BLK_INI_INFO_T_Ext ini_info[44];
} MMRfTestCmd_StartETFacCal_V7_peer_Ext;

typedef struct MMRfTestCmd_StartETFacCal_V7_2_peer {
  MMET_BLK_INI_INFO_V7_2_T ini_info[44];
} MMRfTestCmd_StartETFacCal_V7_2_peer;

typedef struct MMRfTestCmd_StartETFacCal_V7_3_peer {
  MMET_BLK_INI_INFO_V7_3_T ini_info[44];
} MMRfTestCmd_StartETFacCal_V7_3_peer;

VELK_API VELK_RESULT VELK_MMRf_StartEtCalibration_V7_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_StartEtFacCalV7_ReqParam* req,
    const MMRfTestCmd_StartETFacCal_V7_peer* req_pdu, MMRfTestCmd_StartEtFacCalV7_CnfParam* cnf);
// The parameters and the answer are those of the plain V7 form, and just the type of the blocks
// changes. The calls that read and write results below come without an "Ext" form.
VELK_API VELK_RESULT VELK_MMRf_StartEtCalibration_V7_Ext_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_StartEtFacCalV7_ReqParam* req,
    const MMRfTestCmd_StartETFacCal_V7_peer_Ext* req_pdu,
    MMRfTestCmd_StartEtFacCalV7_CnfParam* cnf);
VELK_API VELK_RESULT VELK_MMRf_StartEtCalibration_V7_2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_StartEtFacCalV7_ReqParam* req,
    const MMRfTestCmd_StartETFacCal_V7_2_peer* req_pdu, MMRfTestCmd_StartEtFacCalV7_CnfParam* cnf);
VELK_API VELK_RESULT VELK_MMRf_StartEtCalibration_V7_3_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_StartEtFacCalV7_ReqParam* req,
    const MMRfTestCmd_StartETFacCal_V7_3_peer* req_pdu, MMRfTestCmd_StartEtFacCalV7_CnfParam* cnf);

// --- Reading. `is_get_all` chooses the member of all three unions: with 0, up to 40 blocks are
// read, otherwise up to 22, and with them what the lab has tuned.

typedef struct MMRfTest_EtRouteInfo {
  // The three values name a block. They have the types that they have in MMET_BW_INFO_T, so they
  // can be assigned without conversion.
  uint16_t band;
  uint16_t comp_route;
  uint32_t agg_bw_khz;
} MMRfTest_EtRouteInfo;

typedef struct MMRfTestCmd_GetEtCalResult_V7_Partial_ReqInfo {
  uint16_t num_of_bw;
  MMRfTest_EtRouteInfo bw_info[40];
} MMRfTestCmd_GetEtCalResult_V7_Partial_ReqInfo;

typedef struct MMRfTestCmd_GetEtCalResult_V7_All_ReqInfo {
  uint16_t num_of_bw;
  MMRfTest_EtRouteInfo bw_info[22];
} MMRfTestCmd_GetEtCalResult_V7_All_ReqInfo;

typedef union MMRfTestCmd_GetEtCalResult_V7_ReqInfo {
  // Both members start with the count and go on with the same type of entry, so what differs is
  // the limit. A list of 30 entries suits the partial read, but with `is_get_all` set it goes past
  // the 22 of the other member.
  MMRfTestCmd_GetEtCalResult_V7_Partial_ReqInfo get_partial_req_info;
  MMRfTestCmd_GetEtCalResult_V7_All_ReqInfo get_all_req_info;
} MMRfTestCmd_GetEtCalResult_V7_ReqInfo;

typedef struct MMRfTestCmd_GetEtCalResultV7_ReqParam {
  uint8_t is_get_all;
  uint16_t rat_idx;
  MMRfTestCmd_GetEtCalResult_V7_ReqInfo get_req_info;
} MMRfTestCmd_GetEtCalResultV7_ReqParam;

typedef struct MMRfTestCmd_GetEtCalResult_V7_Partial_CnfInfo {
  // The answer has no count of its own, so keep `num_of_bw` from the request to know how many
  // entries to look at.
  MMET_BW_INFO_T bw_info[40];
} MMRfTestCmd_GetEtCalResult_V7_Partial_CnfInfo;

typedef struct MMRfTestCmd_GetEtCalResult_V7_All_CnfInfo {
  MMET_BW_INFO_T bw_info[22];
} MMRfTestCmd_GetEtCalResult_V7_All_CnfInfo;

typedef union MMRfTestCmd_GetEtCalResult_V7_CnfInfo {
  // The member names say "req" in the answer too, although these are the records that the target
  // returns.
  MMRfTestCmd_GetEtCalResult_V7_Partial_CnfInfo get_partial_req_info;
  MMRfTestCmd_GetEtCalResult_V7_All_CnfInfo get_all_req_info;
} MMRfTestCmd_GetEtCalResult_V7_CnfInfo;

typedef struct MMRfTestCmd_GetEtCalResultV7_CnfParam {
  // Check it before touching the unions of the answer or of the block table, as neither union
  // tells which of its members was filled.
  uint8_t is_get_all;
  uint8_t is_et_get_pass;
  // Like the status text of the calibration, it is 16 characters with no promise of a terminating
  // zero.
  char get_status[16];
  uint16_t rat_idx;
  MMRfTestCmd_GetEtCalResult_V7_CnfInfo get_cnf_info;
} MMRfTestCmd_GetEtCalResultV7_CnfParam;

typedef struct MMET_GetEtCalResult_V7_Partial_PeerInfo {
  // Entry i holds the data of the block that entry i of `bw_info` in the answer describes.
  MMET_BLK_PARTIAL_CAL_DATA_T partial_cal_result[40];
} MMET_GetEtCalResult_V7_Partial_PeerInfo;

typedef struct MMET_GetEtCalResult_V7_All_PeerInfo {
  MMET_BLK_ALL_CAL_DATA_T all_cal_result[22];
} MMET_GetEtCalResult_V7_All_PeerInfo;

typedef union MMET_EtCalResult_V7_PeerInfo {
  // The two members share storage but hold different types of block. Apart from the start of the
  // table, reading through the wrong one gives data from the middle of other blocks.
  MMET_GetEtCalResult_V7_Partial_PeerInfo get_partial_peer_info;
  MMET_GetEtCalResult_V7_All_PeerInfo get_all_peer_info;
} MMET_EtCalResult_V7_PeerInfo;

typedef struct MMRfTestCmdEtCalResult_V7_peer {
  // A whole block is reached as get_peer_info.get_all_peer_info.all_cal_result[i]. The peers for
  // V7_2 and V7_3 keep these names, so code can be shared as a template or macro.
  MMET_EtCalResult_V7_PeerInfo get_peer_info;
} MMRfTestCmdEtCalResult_V7_peer;

typedef struct MMET_GetEtCalResult_V7_2_Partial_PeerInfo {
  MMET_BLK_PARTIAL_CAL_DATA_V7_2_T partial_cal_result[40];
} MMET_GetEtCalResult_V7_2_Partial_PeerInfo;

typedef struct MMET_GetEtCalResult_V7_2_All_PeerInfo {
  MMET_BLK_ALL_CAL_DATA_V7_2_T all_cal_result[22];
} MMET_GetEtCalResult_V7_2_All_PeerInfo;

typedef union MMET_EtCalResult_V7_2_PeerInfo {
  MMET_GetEtCalResult_V7_2_Partial_PeerInfo get_partial_peer_info;
  MMET_GetEtCalResult_V7_2_All_PeerInfo get_all_peer_info;
} MMET_EtCalResult_V7_2_PeerInfo;

typedef struct MMRfTestCmdEtCalResult_V7_2_peer {
  MMET_EtCalResult_V7_2_PeerInfo get_peer_info;
} MMRfTestCmdEtCalResult_V7_2_peer;

typedef struct MMET_GetEtCalResult_V7_3_Partial_PeerInfo {
  MMET_BLK_PARTIAL_CAL_DATA_V7_3_T partial_cal_result[40];
} MMET_GetEtCalResult_V7_3_Partial_PeerInfo;

typedef struct MMET_GetEtCalResult_V7_3_All_PeerInfo {
  MMET_BLK_ALL_CAL_DATA_V7_3_T all_cal_result[22];
} MMET_GetEtCalResult_V7_3_All_PeerInfo;

typedef union MMET_EtCalResult_V7_3_PeerInfo {
  MMET_GetEtCalResult_V7_3_Partial_PeerInfo get_partial_peer_info;
  MMET_GetEtCalResult_V7_3_All_PeerInfo get_all_peer_info;
} MMET_EtCalResult_V7_3_PeerInfo;

typedef struct MMRfTestCmdEtCalResult_V7_3_peer {
  MMET_EtCalResult_V7_3_PeerInfo get_peer_info;
} MMRfTestCmdEtCalResult_V7_3_peer;

// VELK_FAILED when a block that was asked for is missing. What the target leaves out behind them is
// 0.
VELK_API VELK_RESULT VELK_MMRf_GetEtCalibrationResult_V7_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetEtCalResultV7_ReqParam* req,
    MMRfTestCmd_GetEtCalResultV7_CnfParam* cnf, MMRfTestCmdEtCalResult_V7_peer* cnf_pdu);
// The request and the answer parameters are shared by the three forms, so nothing in them tells
// which layout `cnf_pdu` has. The caller must pair the function with its type of table.
VELK_API VELK_RESULT VELK_MMRf_GetEtCalibrationResult_V7_2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetEtCalResultV7_ReqParam* req,
    MMRfTestCmd_GetEtCalResultV7_CnfParam* cnf, MMRfTestCmdEtCalResult_V7_2_peer* cnf_pdu);
VELK_API VELK_RESULT VELK_MMRf_GetEtCalibrationResult_V7_3_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetEtCalResultV7_ReqParam* req,
    MMRfTestCmd_GetEtCalResultV7_CnfParam* cnf, MMRfTestCmdEtCalResult_V7_3_peer* cnf_pdu);

// --- Writing

typedef struct MMRfTestCmd_SetEtCalResult_V7_ReqInfo {
  // At most 22, as in a whole read, so one such read can be written back with one call. A table of
  // 40 partial blocks has another type and can't be passed.
  uint16_t bw_num;
  MMET_BW_INFO_T bw_info[22];
} MMRfTestCmd_SetEtCalResult_V7_ReqInfo;

typedef struct MMRfTestCmd_SetEtCalResultV7_ReqParam {
  uint16_t rat_idx;
  MMRfTestCmd_SetEtCalResult_V7_ReqInfo set_req_info;
} MMRfTestCmd_SetEtCalResultV7_ReqParam;

typedef struct MMET_SetEtCalResult_V7_PeerInfo {
  // The spelling of this member is the same for V7_2 but differs in V7_3, so code written once for
  // all three layouts fails to compile on this name.
  MMET_BLK_ALL_CAL_DATA_T all_cal_resuilt[22];
} MMET_SetEtCalResult_V7_PeerInfo;

typedef struct MMET_SetEtCalResult_V7_2_PeerInfo {
  MMET_BLK_ALL_CAL_DATA_V7_2_T all_cal_resuilt[22];
} MMET_SetEtCalResult_V7_2_PeerInfo;

typedef struct MMET_SetEtCalResult_V7_3_PeerInfo {
  MMET_BLK_ALL_CAL_DATA_V7_3_T all_cal_result[22];
} MMET_SetEtCalResult_V7_3_PeerInfo;

typedef struct MMRfTestCmd_SetEtCalResult_V7_CnfInfo {
  // There are 16 bytes here while a request can carry 22 blocks, so `bw_num` isn't a sufficient
  // bound for reading this array.
  uint8_t bw_status[16];
  uint16_t bw_num;
} MMRfTestCmd_SetEtCalResult_V7_CnfInfo;

typedef struct MMRfTestCmd_SetEtCalResultV7_CnfParam {
  uint16_t rat_idx;
  uint8_t is_et_set_pass;
  MMRfTestCmd_SetEtCalResult_V7_CnfInfo set_cnf_info;
} MMRfTestCmd_SetEtCalResultV7_CnfParam;

// `req` and `req_pdu` go together by index: `bw_info` entry i describes the data in block i. After
// a whole read, copy both or neither when blocks are dropped from the list.
VELK_API VELK_RESULT VELK_MMRf_SetEtCalibrationResult_V7_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetEtCalResultV7_ReqParam* req,
    const MMET_SetEtCalResult_V7_PeerInfo* req_pdu, MMRfTestCmd_SetEtCalResultV7_CnfParam* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetEtCalibrationResult_V7_2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetEtCalResultV7_ReqParam* req,
    const MMET_SetEtCalResult_V7_2_PeerInfo* req_pdu, MMRfTestCmd_SetEtCalResultV7_CnfParam* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetEtCalibrationResult_V7_3_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetEtCalResultV7_ReqParam* req,
    const MMET_SetEtCalResult_V7_3_PeerInfo* req_pdu, MMRfTestCmd_SetEtCalResultV7_CnfParam* cnf);

#endif
