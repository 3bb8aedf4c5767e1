// The parameters of the commands from V7 on that move blocks: of routes, of hopping plans, and the
// items of DPD and ET.
#pragma once

#include "messages/modem/rf_mmrf_queries.h"

namespace modem {

// --- Routes of V7 and V8

struct MMTST_TRX_SETIING_ENTRY_T {
  // Counts routes, not bytes. Together with the offset it describes a block that lies outside this
  // record, so both must be set to agree with the data that goes along.
  uint16_t route_count;
  // Only 16 bits wide, so an offset above 65535 would be cut off without notice when stored.
  uint16_t raw_data_offset;
};

using MMTST_TRX_SETIING_ENTRY_V8_T = MMTST_TRX_SETIING_ENTRY_T;

// Sends routes back to the target: the record names the radio and describes three blocks, and the
// routes lie in the data. After `last_cal_data` at 4 comes one unused byte, because the entries
// need even addresses; they stand at 6, 10 and 14. The end at 18 is rounded up to 20 because `rat`
// needs 4-byte alignment.
struct MMRfTestCmd_EN_SetTRxSettingV7 {
  MMTST_RAT_E rat;
  uint8_t last_cal_data;
  MMTST_TRX_SETIING_ENTRY_T rx_t1_entry;
  MMTST_TRX_SETIING_ENTRY_T rx_t2_entry;
  MMTST_TRX_SETIING_ENTRY_T tx_entry;
};

using MMRfTestCmd_EnSetTrxSetting_V8_ReqParam = MMRfTestCmd_EN_SetTRxSettingV7;

// Asks for routes by number only. It needs no offsets because the lists in the data are arrays of
// fixed length at fixed places. A count must not exceed its array: 55, 3 and 135 in V7's data, 43,
// 2 and 131 in V8's.
struct MMRfTestCmd_EnGetTrxSetting_V8_ReqParam {
  MMTST_RAT_E rat;
  uint8_t rx_t1_access_route_num;
  uint8_t rx_t2_access_route_num;
  uint8_t tx_access_route_num;
};

// The lists that the counts refer to. Elements take 4, 12 and 8 bytes, so `rx_t2` starts at 55 * 4
// = 220 and `tx` at 220 + 3 * 12 = 256, however few elements are in use. Packing the used ones
// together would put them where the layout doesn't have them.
struct MMRfTestCmd_EnGetTrxSetting_ReqPdu {
  MMTST_RX_T1_GET_DATA_INFO_BY_ROUTE_T rx_t1[55];
  MMTST_RX_T2_GET_DATA_INFO_BY_ROUTE_T rx_t2[3];
  MMTST_TX_GET_DATA_INFO_BY_ROUTE_T tx[135];
};

// Elements have the same sizes as in V7 but the arrays are shorter, which moves the later lists:
// 43 * 4 = 172 for `rx_t2` and 172 + 2 * 12 = 196 for `tx`. Data laid out for V7 can't be sent for
// V8.
struct MMRfTestCmd_EnGetTrxSetting_V8_ReqPdu {
  MMTST_RX_T1_GET_DATA_INFO_BY_ROUTE_V8_T rx_t1[43];
  MMTST_RX_T2_GET_DATA_INFO_BY_ROUTE_V8_T rx_t2[2];
  MMTST_TX_GET_DATA_INFO_BY_ROUTE_V8_T tx[131];
};

// A status, a text for each kind of route, and where the blocks are. Nothing in the record ensures
// that a text ends in a zero, so reading must stop at 64 bytes.
struct MMRfTestCmd_EnGetTrxSetting_CnfParam {
  uint8_t status;
  char rx_t1_status_code[64];
  char rx_t2_status_code[64];
  char tx_status_code[64];
  MMTST_TRX_SETIING_ENTRY_T rx_t1_entry;
  MMTST_TRX_SETIING_ENTRY_T rx_t2_entry;
  MMTST_TRX_SETIING_ENTRY_T tx_entry;
};

// Differs from V7 only in the length of the texts, but that moves the entries: 1 + 3 * 128 = 385,
// rounded up to 386, against 194. Read as V7's record, the entries would be filled from the middle
// of a text.
struct MMRfTestCmd_EnGetTrxSetting_V8_CnfParam {
  uint8_t status;
  char rx_t1_status_code[128];
  char rx_t2_status_code[128];
  char tx_status_code[128];
  MMTST_TRX_SETIING_ENTRY_T rx_t1_entry;
  MMTST_TRX_SETIING_ENTRY_T rx_t2_entry;
  MMTST_TRX_SETIING_ENTRY_T tx_entry;
};

// One offset serves the three numbers, so the parts of the block have no start of their own in
// this record.
struct MMTST_SET_ANCHOR_RX_T1_DATA_T {
  uint16_t nvram_cal_item_cnt;
  uint16_t hpm_anchor_seq_num;
  uint16_t lpm_anchor_seq_num;
  uint16_t raw_data_offset;
};

// Has the hpm and lpm numbers of T1 twice, once for sc and once for gbg, again with a single
// offset. It is 12 bytes where T1's is 8, so the two can't be handled by one loop over a common
// type.
struct MMTST_SET_ANCHOR_RX_T2_DATA_T {
  uint16_t nvram_cal_item_cnt;
  uint16_t sc_hpm_anchor_seq_num;
  uint16_t sc_lpm_anchor_seq_num;
  uint16_t gbg_hpm_anchor_seq_num;
  uint16_t gbg_lpm_anchor_seq_num;
  uint16_t raw_data_offset;
};

// Follows the layout of the V7 setter: a flag at 4, a spare byte, then the blocks' descriptions at
// 6 and 14. They end at 26, and the size is rounded up to 28.
struct MMRfTestCmd_EnSetAnchorRxSetting_ReqParam {
  MMTST_RAT_E rat;
  uint8_t is_update_nvram;
  MMTST_SET_ANCHOR_RX_T1_DATA_T anchor_rx_t1_data;
  MMTST_SET_ANCHOR_RX_T2_DATA_T anchor_rx_t2_data;
};

// --- The hardware of routes

struct MMRfTestCmd_En_TrxRouteCalculatorCnf {
  // Made of single bytes only, so the record is exactly 65 long and nothing rounds it up. Data
  // placed right behind it would start at an odd address.
  uint8_t status;
  uint8_t status_msg[64];
};

// Room for 4 transmit routes of 22 bytes and 6 times 2 receive routes of 38, used or not. The
// second index runs fastest: `rx_route_info[3][1]` is the eighth receive route and lies at 88 + 7
// * 38 = 354.
struct MMRfTestCmd_En_TrxRouteCalculatorCnfPeerBuf {
  MMTST_TX_ROUTE_INFO_T tx_route_info[4];
  MMTST_RX_ROUTE_INFO_T rx_route_info[6][2];
};

// Has no status of its own, unlike the other answers about routes, so `result` in the message is
// what tells whether the entries can be read.
struct MMRfTestCmd_EnQueryTrxHwSetting_CnfParam {
  MMTST_TRX_SETIING_ENTRY_T rx_t1_entry;
  MMTST_TRX_SETIING_ENTRY_T rx_t2_entry;
  MMTST_TRX_SETIING_ENTRY_T tx_entry;
};

// --- CIDs of V9

struct MMRfTestCmd_EnGetTrxSetting_V9_ReqPdu {
  // The single member is 3584 bytes, and sizeof covers the whole of it whatever number of CIDs is
  // asked for.
  MMTST_TRX_GET_DATA_INFO_BY_CID_V9_T data_info;
};

struct MMRfTestCmd_EnGetTrxSetting_V9_CnfParam {
  // Getting answers with the setter's record first, so the same code can judge both. It takes 514
  // bytes, and the entries follow it directly.
  MMRfTestResult_EnSetTrxSetting_V9_CnfParam verdict;
  // These entries are MMTST_TRX_SETTING_ENTRY_T, a type apart from the MMTST_TRX_SETIING_ENTRY_T
  // used above. Both take 4 bytes, but one can't be assigned to the other.
  MMTST_TRX_SETTING_ENTRY_T rx_base_entry;
  MMTST_TRX_SETTING_ENTRY_T rx_offset_lmhb_entry;
  MMTST_TRX_SETTING_ENTRY_T rx_offset_cblaa_entry;
  MMTST_TRX_SETTING_ENTRY_T tx_entry;
};

// Two counts where the V7 and V8 getter has three. They stand at 4 and 5, and two spare bytes
// bring the size to 8.
struct MMRfTestCmd_EnGetTrxSetting_MRx10_V9_ReqParam {
  MMTST_RAT_E rat;
  uint8_t rx_base_access_cid_num;
  uint8_t tx_access_cid_num;
};

struct MMRfTestCmd_EnGetTrxSetting_MRx10_V9_ReqPdu {
  MMTST_CAL_DATA_INFO_MRX10_T data_info;
};

// The same plan as the V9 answer, with a shorter verdict of 258 bytes and just two entries, at 258
// and 262. There are no offset entries for reception here.
struct MMRfTestCmd_EnGetTrxSetting_MRx10_V9_CnfParam {
  MMRfTestResult_EnSetTrxSetting_MRx10_V9_CnfParam verdict;
  MMTST_TRX_SETTING_ENTRY_T rx_base_entry;
  MMTST_TRX_SETTING_ENTRY_T tx_entry;
};

// The name covers both directions: setting and getting use this one record, so the command has to
// tell them apart. The counts are 16 bits wide, where the getters above have single bytes.
struct MMRfTestCmd_En_Set_Get_Tas_CalData_V9_ReqParam {
  MMTST_RAT_E rat;
  uint16_t tx_tas_raw_data_num;
  uint16_t rx_tas_raw_data_num;
};

// Repeats the radio and both counts, with the text between them: 4 + 128 puts the counts at 132
// and 134. They are not where the request has them, so the request can't be laid over the answer.
struct MMRfTestCmd_En_Set_Get_Tas_CalData_V9_CnfParam {
  MMTST_RAT_E rat;
  char status_code[128];
  uint16_t tx_tas_raw_data_num;
  uint16_t rx_tas_raw_data_num;
};

using MMRfTestCmd_En_Set_Get_Tas_CalData_V9r_ReqParam =
    MMRfTestCmd_En_Set_Get_Tas_CalData_V9_ReqParam;
using MMRfTestCmd_En_Set_Get_Tas_CalData_V9r_CnfParam =
    MMRfTestCmd_En_Set_Get_Tas_CalData_V9_CnfParam;
using MMTST_NR_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_T =
    MMTST_LTE_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_T;
using MMTST_NR_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_PD_EXT1_T =
    MMTST_LTE_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_PD_EXT1_T;

// --- Hopping plans. Nothing fills the "4x" entries.

struct MMRfTestCmd_EN_StartFHCV7 {
  MMTST_RAT_E rat;
  uint8_t switch_time;
  uint8_t tx_rx_switch_time;
  // Completes the first 8 bytes: 4 for the radio, two single bytes and these 2. No gap is left
  // before the entries.
  uint16_t rx_instrument_meas_start_offset;
  // Each entry takes 104 bytes, so they start at 8, 112, 216, 320 and 424 and end at 528.
  MMTST_FHC_ENTRY_T tx_data;
  MMTST_FHC_ENTRY_T rx_sc_2x_data;
  MMTST_FHC_ENTRY_T rx_gbg_2x_data;
  // Though left unfilled, the two 4x entries take 208 bytes and have to stay, since the size of
  // the record counts them. The record should be zeroed first, or they carry whatever was in
  // memory.
  MMTST_FHC_ENTRY_T rx_sc_4x_data;
  MMTST_FHC_ENTRY_T rx_gbg_4x_data;
};

// Gives back entries of the request's type in the same order, but behind a status and a text: 1 +
// 64 = 65, rounded up to 66. Each one therefore lies 58 bytes further on than in the request.
struct MMRfTestResult_EN_StartFHCV7 {
  uint8_t status;
  char set_ini_status_code[64];
  MMTST_FHC_ENTRY_T tx_data;
  MMTST_FHC_ENTRY_T rx_sc_2x_data;
  MMTST_FHC_ENTRY_T rx_gbg_2x_data;
  MMTST_FHC_ENTRY_T rx_sc_4x_data;
  MMTST_FHC_ENTRY_T rx_gbg_4x_data;
};

// The same fields as V7 with entries of 304 bytes in place of 104. Only the first entry is at the
// same place; the second is at 312, where V7 has it at 112, so the version must be settled before
// anything past `tx_data` is touched.
struct MMRfTestCmd_EN_StartFHCV7_2 {
  MMTST_RAT_E rat;
  uint8_t switch_time;
  uint8_t tx_rx_switch_time;
  uint16_t rx_instrument_meas_start_offset;
  MMTST_FHC_ENTRY_2_T tx_data;
  MMTST_FHC_ENTRY_2_T rx_sc_2x_data;
  MMTST_FHC_ENTRY_2_T rx_gbg_2x_data;
  MMTST_FHC_ENTRY_2_T rx_sc_4x_data;
  MMTST_FHC_ENTRY_2_T rx_gbg_4x_data;
};

// Goes with the V7_2 request. Its head is the same as in V7's answer, so the status and the text
// can be read alike, but the second entry is at 370 instead of 170.
struct MMRfTestResult_EN_StartFHCV7_2 {
  uint8_t status;
  char set_ini_status_code[64];
  MMTST_FHC_ENTRY_2_T tx_data;
  MMTST_FHC_ENTRY_2_T rx_sc_2x_data;
  MMTST_FHC_ENTRY_2_T rx_gbg_2x_data;
  MMTST_FHC_ENTRY_2_T rx_sc_4x_data;
  MMTST_FHC_ENTRY_2_T rx_gbg_4x_data;
};

// Three entries instead of five, and none for 4x. Each takes 454 bytes, so they start at 8, 462
// and 916 and end at 1370, which is rounded up to 1372.
struct MMRfTestCmd_EnFhcAnchorCal_ReqParam {
  MMTST_RAT_E rat;
  uint8_t switch_time;
  uint8_t tx_rx_switch_time;
  uint16_t rx_instrument_meas_start_offset;
  MMTST_FHC_ANCHOR_REQ_ENTRY_T tx_sc_1x_data;
  MMTST_FHC_ANCHOR_REQ_ENTRY_T rx_sc_2x_data;
  MMTST_FHC_ANCHOR_REQ_ENTRY_T rx_gbg_2x_data;
};

// Its entries are of another type than the request's and about twice as long, 904 bytes against
// 454, so they can't be copied across. The text is 128 bytes here, twice that of the V7 answers.
struct MMRfTestCmd_EnFhcAnchorCal_CnfParam {
  uint8_t status;
  char set_ini_status_code[128];
  MMTST_FHC_ANCHOR_CNF_ENTRY_T tx_sc_1x_data;
  MMTST_FHC_ANCHOR_CNF_ENTRY_T rx_sc_2x_data;
  MMTST_FHC_ANCHOR_CNF_ENTRY_T rx_gbg_2x_data;
};

// --- Items of DPD and ET. `items` has an element for each bit.

struct MMRfTestCmd_GetDpdRfCapabilityV7_ReqParam {
  uint16_t rat_idx;
};

// Joins the fixed head of 8 bytes with its items, so that both can be filled as one record. The
// array has its full length even when only some of the bits are set.
struct DB_MMRfTestCmd_SetDpdV8_ReqParam {
  MMRfTestCmd_SetDpdV8_ReqParam head;
  MMTST_Dynamic_Size_Elm_T items[5];
};

struct DB_MMRfTestCmd_SetEtV8_ReqParam {
  MMRfTestCmd_SetEtV8_ReqParam head;
  MMTST_Dynamic_Size_Elm_T items[6];
};

// V9 keeps V8's head and only lengthens the array, from 5 to 9. The first five elements are at the
// same offsets in both, but the size grows from 28 to 44.
struct DB_MMRfTestCmd_SetDpdV9_ReqParam {
  MMRfTestCmd_SetDpdV8_ReqParam head;
  MMTST_Dynamic_Size_Elm_T items[9];
};

struct DB_MMRfTestCmd_SetEtV9_ReqParam {
  MMRfTestCmd_SetEtV8_ReqParam head;
  MMTST_Dynamic_Size_Elm_T items[15];
};

// The answer has its bitmap at 4, after two spare bytes, and then 34 bytes of outcome. That puts
// the items at 42, while the request has them at 8.
struct DB_MMRfTestCmd_GetDpdV8_CnfParam {
  uint16_t rat_idx;
  uint32_t dpd_cal_data_bitmap;
  MMRfTestCmd_GetItems_CnfInfo get_dpd_cnf;
  MMTST_Dynamic_Size_Elm_T items[5];
};

// The same head as for DPD, with one more item. The items end at 66, and the bitmap's alignment
// rounds the size up to 68.
struct DB_MMRfTestCmd_GetEtV8_CnfParam {
  uint16_t rat_idx;
  uint32_t et_cal_data_bitmap;
  MMRfTestCmd_GetItems_CnfInfo get_et_cnf;
  MMTST_Dynamic_Size_Elm_T items[6];
};

struct DB_MMRfTestCmd_GetDpdV9_CnfParam {
  uint16_t rat_idx;
  uint32_t dpd_cal_data_bitmap;
  MMRfTestCmd_GetItems_CnfInfo get_dpd_cnf;
  MMTST_Dynamic_Size_Elm_T items[9];
  // Fills the record up to the size of ET's answer in V9: 42 + 9 * 4 = 78, and 26 more make 104.
  // If the array grows, this has to shrink by 4 bytes for each new element.
  uint8_t reserved[26];
};

// Reaches 42 + 15 * 4 = 102 and is rounded up to 104, so it needs no filler of its own to match
// DPD's answer.
struct DB_MMRfTestCmd_GetEtV9_CnfParam {
  uint16_t rat_idx;
  uint32_t et_cal_data_bitmap;
  MMRfTestCmd_GetItems_CnfInfo get_et_cnf;
  MMTST_Dynamic_Size_Elm_T items[15];
};

using MMRfTestCmd_SetDpdCandidateV8_CnfParam = MMRfTestCmd_SetDpdV8_CnfParam;
using MMRfTestCmd_SetEtCandidate_V8_CnfParam = MMRfTestCmd_SetEtV8_CnfParam;

// From here on the layouts are held fixed at build time. These records are exchanged with the
// target as bytes, so a reordered or widened field would otherwise compile and only show up as
// wrong values.
static_assert(sizeof(MMTST_TRX_SETIING_ENTRY_T) == 4);
static_assert(sizeof(MMRfTestCmd_EN_SetTRxSettingV7) == 20);
static_assert(offsetof(MMRfTestCmd_EN_SetTRxSettingV7, last_cal_data) == 4);
static_assert(offsetof(MMRfTestCmd_EN_SetTRxSettingV7, rx_t1_entry) == 6);
static_assert(offsetof(MMRfTestCmd_EN_SetTRxSettingV7, rx_t2_entry) == 10);
static_assert(offsetof(MMRfTestCmd_EN_SetTRxSettingV7, tx_entry) == 14);
static_assert(sizeof(MMRfTestCmd_EnGetTrxSetting_V8_ReqParam) == 8);
static_assert(offsetof(MMRfTestCmd_EnGetTrxSetting_V8_ReqParam, rx_t1_access_route_num) == 4);
static_assert(offsetof(MMRfTestCmd_EnGetTrxSetting_V8_ReqParam, rx_t2_access_route_num) == 5);
static_assert(offsetof(MMRfTestCmd_EnGetTrxSetting_V8_ReqParam, tx_access_route_num) == 6);
static_assert(sizeof(MMRfTestCmd_EnGetTrxSetting_ReqPdu) == 1336);
static_assert(offsetof(MMRfTestCmd_EnGetTrxSetting_ReqPdu, rx_t2) == 220);
static_assert(offsetof(MMRfTestCmd_EnGetTrxSetting_ReqPdu, tx) == 256);
static_assert(sizeof(MMRfTestCmd_EnGetTrxSetting_V8_ReqPdu) == 1244);
static_assert(offsetof(MMRfTestCmd_EnGetTrxSetting_V8_ReqPdu, rx_t2) == 172);
static_assert(offsetof(MMRfTestCmd_EnGetTrxSetting_V8_ReqPdu, tx) == 196);
static_assert(sizeof(MMRfTestCmd_EnGetTrxSetting_CnfParam) == 206);
static_assert(offsetof(MMRfTestCmd_EnGetTrxSetting_CnfParam, rx_t1_status_code) == 1);
static_assert(offsetof(MMRfTestCmd_EnGetTrxSetting_CnfParam, rx_t1_entry) == 194);
static_assert(sizeof(MMRfTestCmd_EnGetTrxSetting_V8_CnfParam) == 398);
static_assert(offsetof(MMRfTestCmd_EnGetTrxSetting_V8_CnfParam, rx_t1_status_code) == 1);
static_assert(offsetof(MMRfTestCmd_EnGetTrxSetting_V8_CnfParam, rx_t1_entry) == 386);
static_assert(sizeof(MMTST_SET_ANCHOR_RX_T1_DATA_T) == 8);
static_assert(sizeof(MMTST_SET_ANCHOR_RX_T2_DATA_T) == 12);
static_assert(sizeof(MMRfTestCmd_EnSetAnchorRxSetting_ReqParam) == 28);
static_assert(offsetof(MMRfTestCmd_EnSetAnchorRxSetting_ReqParam, is_update_nvram) == 4);
static_assert(offsetof(MMRfTestCmd_EnSetAnchorRxSetting_ReqParam, anchor_rx_t1_data) == 6);
static_assert(offsetof(MMRfTestCmd_EnSetAnchorRxSetting_ReqParam, anchor_rx_t2_data) == 14);
static_assert(sizeof(MMRfTestCmd_En_TrxRouteCalculatorCnf) == 65);
static_assert(sizeof(MMRfTestCmd_En_TrxRouteCalculatorCnfPeerBuf) == 544);
static_assert(offsetof(MMRfTestCmd_En_TrxRouteCalculatorCnfPeerBuf, rx_route_info) == 88);
static_assert(sizeof(MMRfTestCmd_EnQueryTrxHwSetting_CnfParam) == 12);
static_assert(sizeof(MMRfTestCmd_EnGetTrxSetting_V9_ReqPdu) == 3584);
static_assert(sizeof(MMRfTestCmd_EnGetTrxSetting_V9_CnfParam) == 530);
static_assert(offsetof(MMRfTestCmd_EnGetTrxSetting_V9_CnfParam, rx_base_entry) == 514);
static_assert(offsetof(MMRfTestCmd_EnGetTrxSetting_V9_CnfParam, tx_entry) == 526);
static_assert(sizeof(MMRfTestCmd_EnGetTrxSetting_MRx10_V9_ReqParam) == 8);
static_assert(offsetof(MMRfTestCmd_EnGetTrxSetting_MRx10_V9_ReqParam, rx_base_access_cid_num) == 4);
static_assert(offsetof(MMRfTestCmd_EnGetTrxSetting_MRx10_V9_ReqParam, tx_access_cid_num) == 5);
static_assert(sizeof(MMRfTestCmd_EnGetTrxSetting_MRx10_V9_ReqPdu) == 1140);
static_assert(sizeof(MMRfTestCmd_EnGetTrxSetting_MRx10_V9_CnfParam) == 266);
static_assert(offsetof(MMRfTestCmd_EnGetTrxSetting_MRx10_V9_CnfParam, rx_base_entry) == 258);
static_assert(offsetof(MMRfTestCmd_EnGetTrxSetting_MRx10_V9_CnfParam, tx_entry) == 262);
static_assert(sizeof(MMRfTestCmd_En_Set_Get_Tas_CalData_V9_ReqParam) == 8);
static_assert(offsetof(MMRfTestCmd_En_Set_Get_Tas_CalData_V9_ReqParam, tx_tas_raw_data_num) == 4);
static_assert(offsetof(MMRfTestCmd_En_Set_Get_Tas_CalData_V9_ReqParam, rx_tas_raw_data_num) == 6);
static_assert(sizeof(MMRfTestCmd_En_Set_Get_Tas_CalData_V9_CnfParam) == 136);
static_assert(offsetof(MMRfTestCmd_En_Set_Get_Tas_CalData_V9_CnfParam, status_code) == 4);
static_assert(offsetof(MMRfTestCmd_En_Set_Get_Tas_CalData_V9_CnfParam, tx_tas_raw_data_num) == 132);
static_assert(offsetof(MMRfTestCmd_En_Set_Get_Tas_CalData_V9_CnfParam, rx_tas_raw_data_num) == 134);
static_assert(sizeof(MMRfTestCmd_EN_StartFHCV7) == 528);
static_assert(offsetof(MMRfTestCmd_EN_StartFHCV7, tx_data) == 8);
static_assert(sizeof(MMRfTestResult_EN_StartFHCV7) == 586);
static_assert(offsetof(MMRfTestResult_EN_StartFHCV7, tx_data) == 66);
static_assert(sizeof(MMRfTestCmd_EN_StartFHCV7_2) == 1528);
static_assert(offsetof(MMRfTestCmd_EN_StartFHCV7_2, tx_data) == 8);
static_assert(sizeof(MMRfTestResult_EN_StartFHCV7_2) == 1586);
static_assert(offsetof(MMRfTestResult_EN_StartFHCV7_2, tx_data) == 66);
// Not a plain sum: 8 + 3 * 454 is 1370, and the last two bytes are padding. Code that works out
// the end of the entries from sizeof would be 2 too far.
static_assert(sizeof(MMRfTestCmd_EnFhcAnchorCal_ReqParam) == 1372);
static_assert(offsetof(MMRfTestCmd_EnFhcAnchorCal_ReqParam, tx_sc_1x_data) == 8);
static_assert(sizeof(MMRfTestCmd_EnFhcAnchorCal_CnfParam) == 2842);
static_assert(offsetof(MMRfTestCmd_EnFhcAnchorCal_CnfParam, tx_sc_1x_data) == 130);
static_assert(offsetof(MMRfTestCmd_EnFhcAnchorCal_CnfParam, rx_sc_2x_data) == 1034);
static_assert(offsetof(MMRfTestCmd_EnFhcAnchorCal_CnfParam, rx_gbg_2x_data) == 1938);
static_assert(sizeof(MMRfTestCmd_GetDpdRfCapabilityV7_ReqParam) == 2);
static_assert(sizeof(DB_MMRfTestCmd_SetDpdV8_ReqParam) == 28);
static_assert(offsetof(DB_MMRfTestCmd_SetDpdV8_ReqParam, items) == 8);
static_assert(sizeof(DB_MMRfTestCmd_SetEtV8_ReqParam) == 32);
static_assert(offsetof(DB_MMRfTestCmd_SetEtV8_ReqParam, items) == 8);
static_assert(sizeof(DB_MMRfTestCmd_SetDpdV9_ReqParam) == 44);
static_assert(offsetof(DB_MMRfTestCmd_SetDpdV9_ReqParam, items) == 8);
static_assert(sizeof(DB_MMRfTestCmd_SetEtV9_ReqParam) == 68);
static_assert(offsetof(DB_MMRfTestCmd_SetEtV9_ReqParam, items) == 8);
static_assert(sizeof(DB_MMRfTestCmd_GetDpdV8_CnfParam) == 64);
static_assert(offsetof(DB_MMRfTestCmd_GetDpdV8_CnfParam, dpd_cal_data_bitmap) == 4);
static_assert(offsetof(DB_MMRfTestCmd_GetDpdV8_CnfParam, get_dpd_cnf) == 8);
static_assert(offsetof(DB_MMRfTestCmd_GetDpdV8_CnfParam, items) == 42);
static_assert(sizeof(DB_MMRfTestCmd_GetEtV8_CnfParam) == 68);
static_assert(offsetof(DB_MMRfTestCmd_GetEtV8_CnfParam, et_cal_data_bitmap) == 4);
static_assert(offsetof(DB_MMRfTestCmd_GetEtV8_CnfParam, get_et_cnf) == 8);
static_assert(offsetof(DB_MMRfTestCmd_GetEtV8_CnfParam, items) == 42);
static_assert(sizeof(DB_MMRfTestCmd_GetDpdV9_CnfParam) == 104);
static_assert(offsetof(DB_MMRfTestCmd_GetDpdV9_CnfParam, dpd_cal_data_bitmap) == 4);
static_assert(offsetof(DB_MMRfTestCmd_GetDpdV9_CnfParam, get_dpd_cnf) == 8);
// The items sit at 42 in all four answers, V8 and V9, so one reader can find them and needs only
// the number of elements from the version.
static_assert(offsetof(DB_MMRfTestCmd_GetDpdV9_CnfParam, items) == 42);
static_assert(sizeof(DB_MMRfTestCmd_GetEtV9_CnfParam) == 104);
static_assert(offsetof(DB_MMRfTestCmd_GetEtV9_CnfParam, et_cal_data_bitmap) == 4);
static_assert(offsetof(DB_MMRfTestCmd_GetEtV9_CnfParam, get_et_cnf) == 8);
static_assert(offsetof(DB_MMRfTestCmd_GetEtV9_CnfParam, items) == 42);

}  // namespace modem
