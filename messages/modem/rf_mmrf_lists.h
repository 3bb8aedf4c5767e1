// The parameters of the commands from V7 on that move one list or a few.
#pragma once

#include "messages/modem/rf_mmrf_queries.h"

namespace modem {

// --- Antennas

struct MMRfTestResultGetTasStateCfgV7 {
  // The fields take 7 bytes, and the alignment of the 16-bit ones rounds the record up to 8.
  uint16_t rat_idx;
  uint16_t band_cnt;
  uint8_t current_forced_flag;
  uint8_t current_tx_state;
  uint8_t current_rx_state;
};

struct MMRfTestResultGetTasStateCfgV7PeerBuffer {
  // The message's band_cnt tells how many of the 32 places are filled, and must be checked against
  // 32 before it bounds a loop.
  MMRfTasStateConfigV7 tas_state_cfg[32];
};
// This fixes an entry at 4288 / 32 = 134 bytes. A wrong size would shift the second band and those
// after it.
static_assert(sizeof(MMRfTestResultGetTasStateCfgV7PeerBuffer) == 4288);

using MMRfForceTasStateV7 = MMRfTestResultForceTasStateV7;

struct MMRfTasVerifyIndicator {
  // Both fields have 16 bits, so the struct is aligned to 2 and can stand at offset 2 in the
  // answer below. A 32-bit field would move the lists.
  uint16_t count;
  uint16_t offset;
};

struct MMRfTestResultQueryTasVerifyListV7 {
  // One status covers the six lists. A byte of padding follows it.
  uint8_t status;
  MMRfTasVerifyIndicator gsm_list_indicator;
  MMRfTasVerifyIndicator td_list_indicator;
  MMRfTasVerifyIndicator c2k_list_indicator;
  MMRfTasVerifyIndicator wcdma_list_indicator;
  MMRfTasVerifyIndicator lte_list_indicator;
  MMRfTasVerifyIndicator nr_list_indicator;
};

// The trace tells by these names whose list an element belongs to.
using gl1_list_indicator = MMRfTasVerifyListV7Element;
using tl1_list_indicator = MMRfTasVerifyListV7Element;
using cl1_list_indicator = MMRfTasVerifyListV7Element;
using ul1_list_indicator = MMRfTasVerifyListV7Element;
using el1_list_indicator = MMRfTasVerifyListV7Element;
using nl1_list_indicator = MMRfTasVerifyListV7Element;

struct MMRfTestCmd_En_Query_Ant_Info_ReqParam {
  uint16_t selector;
  uint16_t unit_cnt;
};

struct MMRfTestCmd_En_Query_Ant_Info_CnfParam {
  // The data come before their count, which stands at offset 128 however few of these bytes are
  // used.
  uint8_t confirm_data[128];
  uint16_t unit_cnt;
};

// --- Routes

using MMRfTestCmd_EnQueryNsftRouteRel_ReqParam = MMRfTestCmd_EN_QueryNsftRouteRelation_Req;

struct MMRfTestCmd_EnQueryNsftRouteRel_CnfParam {
  uint16_t total_route_num;
};

struct MMRfTestCmd_EnQuerySfftSyncDlfreqReqParam {
  // The radio is a plain 32-bit integer here, while some other requests use MMTST_RAT_E. Both take
  // 4 bytes, but an enumerator may need a cast.
  int32_t rat;
  uint32_t bypassCarkit_band_num;
};

struct MMRfTestCmd_EnQuerySfftSyncDlfreqCnfParamLocal {
  uint8_t band_num;
};

// --- Missing calibration data, and the transmit power

struct MMTST_CddcDynamicElement_T {
  uint16_t entry_count;
  uint16_t mem_offset;
};

struct MMRfTestCmd_QueryCddcInfo_CnfParam {
  // The seven elements are told apart by their position alone, so their order must not change.
  MMTST_CddcDynamicElement_T status[7];
};

struct MMRfTestCmd_ReadPowerLimit_CnfParam {
  // Two more bytes of padding follow, since entry_cnt has 32 bits and begins at offset 4.
  uint16_t reserved;
  uint32_t entry_cnt;
};

struct MMRfTestCmd_EnTPWO_ReqParam {
  MMTST_RAT_E rat;
  uint16_t tx_info_cnt;
  // These named bytes fill the record to a multiple of 4, so the compiler adds none of its own and
  // an initializer reaches them.
  uint16_t padding;
};

using MMTST_NRF_TX_PCMAX_OFFSET_FORMAT_IDX0_T = MMTST_ERF_TX_PCMAX_OFFSET_FORMAT_IDX0_T;

// --- Self-calibration

using MMRfTestCmdStartRfSelfKV7 = MMRfTestCmdStartRfSelfKReqV7;
using MMRfTestResultStartRfSelfKV7 = MMRfTestResultStartRfSelfKCnfV7;

struct MMRfTestResultGetRfSelfKStrV7 {
  uint16_t total_item_cnt;
};

struct MMRfTestResultGetRfSelfKDbgInfoV7 {
  uint16_t dbg_info_entry_num;
};

struct MMRfTestCmdGetRfSelfKV7 {
  uint16_t total_item_cnt;
  // The request has its full 130 bytes even for one item: 2 for the count and 64 * 2 for the
  // indexes. V2 has room for 16 items, so a loop needs the limit of its version.
  uint16_t item_index[64];
};

struct MMRfTestResultGetRfSelfKInfoV7 {
  uint16_t item_index;
  uint16_t item_size;
  uint16_t mem_offset;
};

struct MMRfTestCmdSetRfSelfKV7 {
  uint16_t total_item_cnt;
  // The three values of an item stand together here, where V2 keeps them in three arrays. Entry i
  // begins at offset 2 + 6 * i, so entry 1 is at 8.
  MMRfTestResultGetRfSelfKInfoV7 entry[64];
};

struct MMRfTestResultGetRfSelfKV7 {
  uint16_t total_item_cnt;
  // The layout equals that of MMRfTestCmdSetRfSelfKV7, so a list that was read can be copied into
  // a set command as it is.
  MMRfTestResultGetRfSelfKInfoV7 entry[64];
};

// --- SRS

struct MMRfEnQuerySrsTxCalInfoCnf {
  uint16_t access_route_num;
  // The two bytes round the answer up to 4, which the alignment of a 16-bit count alone wouldn't
  // do.
  uint8_t padding[2];
};

struct MMRfGetSrsCalTpcForRoute {
  uint16_t band;
  uint16_t max_power;
  uint32_t frequency_L;
  uint32_t frequency_M;
  uint32_t frequency_H;
  // The twelve elements are 8 bytes long each, as the size of 112 less the 16 bytes before them
  // shows.
  MMRfSrsCalCompForCarkit power_diff[12];
};

// --- Couplers

struct MMRfTestCmd_EnMulticplQuery_ReqParam {
  MMTST_RAT_E rat;
};

struct MMRfTestCmd_EnMulticplQuery_CnfParam {
  uint16_t extra_cpl_num;
};

struct MMRfTestCmd_EnMulticplSet_ReqParam {
  uint32_t rat;
  uint8_t last_cal_data;
  uint16_t extra_cpl_num;
  uint16_t raw_data_offset;
  // These bytes end at offset 13. The compiler adds three more, because rat aligns the record to
  // 4, and that gives the 16 bytes asserted below.
  uint8_t padding[3];
};

struct MMRfTestCmd_EnMulticplGet_ReqParam {
  uint32_t rat;
  uint16_t access_extra_cpl_num;
};

struct MMRfTestCmd_EnMulticplGet_CnfParam {
  uint16_t reserved;
  uint16_t raw_data_offset;
};

struct MMRfTestCmd_EnMulticplCal_ReqParam {
  uint32_t rat;
  uint8_t switch_time;
  uint16_t extra_cpl_num;
  // An extra_cpl_num above 450 would lead past the end of this array.
  uint8_t blk_num[450];
  // Six bytes bring the request from 458 to 464, a multiple of 4, so no unnamed bytes follow.
  uint8_t padding[6];
};

struct MMRfTestCmd_EnMulticplCal_CnfParam {
  uint8_t status;
  // The text fills offsets 1 to 128, and a byte of padding precedes the count at 130. Read it with
  // a bound of 128, since the type doesn't promise a closing zero.
  char set_ini_status_code[128];
  uint16_t extra_cpl_num;
  uint8_t blk_num[450];
  // This array and blk_num run in parallel, with 450 places each, and the count before them
  // applies to both.
  uint8_t freq_num[450];
};

// These records travel as they lie in memory, so a field that moves would be misread without an
// error. The assertions turn such a change into a failed build.
static_assert(sizeof(MMRfTestResultGetTasStateCfgV7) == 8);
static_assert(sizeof(MMRfTasVerifyIndicator) == 4);
static_assert(sizeof(MMRfTestResultQueryTasVerifyListV7) == 26);
static_assert(offsetof(MMRfTestResultQueryTasVerifyListV7, gsm_list_indicator) == 2);
static_assert(sizeof(MMRfTestCmd_En_Query_Ant_Info_ReqParam) == 4);
static_assert(sizeof(MMRfTestCmd_En_Query_Ant_Info_CnfParam) == 130);
static_assert(offsetof(MMRfTestCmd_En_Query_Ant_Info_CnfParam, unit_cnt) == 128);
static_assert(sizeof(MMRfTestCmd_EnQueryNsftRouteRel_CnfParam) == 2);
static_assert(sizeof(MMRfTestCmd_EnQuerySfftSyncDlfreqReqParam) == 8);
static_assert(offsetof(MMRfTestCmd_EnQuerySfftSyncDlfreqReqParam, bypassCarkit_band_num) == 4);
static_assert(sizeof(MMRfTestCmd_EnQuerySfftSyncDlfreqCnfParamLocal) == 1);
static_assert(sizeof(MMTST_CddcDynamicElement_T) == 4);
static_assert(sizeof(MMRfTestCmd_QueryCddcInfo_CnfParam) == 28);
static_assert(sizeof(MMRfTestCmd_ReadPowerLimit_CnfParam) == 8);
static_assert(offsetof(MMRfTestCmd_ReadPowerLimit_CnfParam, entry_cnt) == 4);
static_assert(sizeof(MMRfTestCmd_EnTPWO_ReqParam) == 8);
// This holds as long as MMTST_RAT_E takes 4 bytes. A smaller underlying type would pull the count
// forward.
static_assert(offsetof(MMRfTestCmd_EnTPWO_ReqParam, tx_info_cnt) == 4);
static_assert(sizeof(MMRfTestResultGetRfSelfKStrV7) == 2);
static_assert(sizeof(MMRfTestResultGetRfSelfKDbgInfoV7) == 2);
static_assert(sizeof(MMRfTestCmdGetRfSelfKV7) == 130);
static_assert(offsetof(MMRfTestCmdGetRfSelfKV7, item_index) == 2);
static_assert(sizeof(MMRfTestResultGetRfSelfKInfoV7) == 6);
static_assert(sizeof(MMRfTestCmdSetRfSelfKV7) == 386);
static_assert(offsetof(MMRfTestCmdSetRfSelfKV7, entry) == 2);
static_assert(sizeof(MMRfTestResultGetRfSelfKV7) == 386);
static_assert(offsetof(MMRfTestResultGetRfSelfKV7, entry) == 2);
static_assert(sizeof(MMRfEnQuerySrsTxCalInfoCnf) == 4);
static_assert(sizeof(MMRfGetSrsCalTpcForRoute) == 112);
static_assert(offsetof(MMRfGetSrsCalTpcForRoute, max_power) == 2);
static_assert(offsetof(MMRfGetSrsCalTpcForRoute, frequency_L) == 4);
static_assert(offsetof(MMRfGetSrsCalTpcForRoute, power_diff) == 16);
static_assert(sizeof(MMRfTestCmd_EnMulticplQuery_ReqParam) == 4);
static_assert(sizeof(MMRfTestCmd_EnMulticplQuery_CnfParam) == 2);
static_assert(sizeof(MMRfTestCmd_EnMulticplSet_ReqParam) == 16);
static_assert(offsetof(MMRfTestCmd_EnMulticplSet_ReqParam, last_cal_data) == 4);
static_assert(offsetof(MMRfTestCmd_EnMulticplSet_ReqParam, extra_cpl_num) == 6);
static_assert(offsetof(MMRfTestCmd_EnMulticplSet_ReqParam, raw_data_offset) == 8);
static_assert(offsetof(MMRfTestCmd_EnMulticplSet_ReqParam, padding) == 10);
static_assert(sizeof(MMRfTestCmd_EnMulticplGet_ReqParam) == 8);
static_assert(offsetof(MMRfTestCmd_EnMulticplGet_ReqParam, access_extra_cpl_num) == 4);
static_assert(offsetof(MMRfTestCmd_EnMulticplGet_CnfParam, raw_data_offset) == 2);
static_assert(sizeof(MMRfTestCmd_EnMulticplCal_ReqParam) == 464);
static_assert(offsetof(MMRfTestCmd_EnMulticplCal_ReqParam, switch_time) == 4);
static_assert(offsetof(MMRfTestCmd_EnMulticplCal_ReqParam, extra_cpl_num) == 6);
static_assert(offsetof(MMRfTestCmd_EnMulticplCal_ReqParam, blk_num) == 8);
// Here the named padding directly follows the 450 bytes that begin at 8.
static_assert(offsetof(MMRfTestCmd_EnMulticplCal_ReqParam, padding) == 458);
static_assert(sizeof(MMRfTestCmd_EnMulticplCal_CnfParam) == 1032);
static_assert(offsetof(MMRfTestCmd_EnMulticplCal_CnfParam, set_ini_status_code) == 1);
static_assert(offsetof(MMRfTestCmd_EnMulticplCal_CnfParam, extra_cpl_num) == 130);
static_assert(offsetof(MMRfTestCmd_EnMulticplCal_CnfParam, blk_num) == 132);
// The second array begins where the first ends, 132 + 450 = 582, and ends at 1032, the size of the
// record.
static_assert(offsetof(MMRfTestCmd_EnMulticplCal_CnfParam, freq_num) == 582);

}  // namespace modem
