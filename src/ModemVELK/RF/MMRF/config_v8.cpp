#include "ModemVELK/RF/MMRF/config_v8.h"

#include <array>

#include "ModemVELK/RF/MMRF/capability.h"
#include "ModemVELK/RF/MMRF/list_delivery.h"
#include "ModemVELK/RF/MMRF/mmrf.h"
#include "ModemVELK/RF/MMRF/query_rounds.h"

namespace {

using Lists = MMRfTestResult_EN_QueryConfigV8;
using GoldenLists = MMRfTestResult_EN_Golden_QueryConfigV8;

constexpr std::uint32_t kAllItems = (1 << 27) - 1;
constexpr std::uint32_t kLteItems = 0x7 << 14;
constexpr std::uint32_t kNrItems = 0x3 << 17;
constexpr std::uint32_t kDpdAndEtItems = 0xF << 19;
constexpr std::uint32_t kSplitBandItems = 0x7 << 24;
constexpr std::uint32_t kGoldenItems = 0x7;

// Targets up to this version of support_split_band_info may fail when asked for those lists alone.
constexpr std::uint32_t kLastUnreliableSplitBands = 3;

// The target's tables have gaps.
bool IsValid(const HandleTrace& trace, bool is_valid, int index, const char* what) {
  if (!is_valid) trace.Info().Print("skip index[%d] for invalid %s", index, what);
  return is_valid;
}
constexpr auto kHasBand = [](const HandleTrace& trace, const auto& entry, int index) {
  return IsValid(trace, entry.band != 0, index, "band");
};
bool HasRxBlocks(const HandleTrace& trace, const MMTST_ROUTE_BLK_INFO_T& entry, int index) {
  return IsValid(trace, entry.total_blk_num != 0, index, "route");
}
bool HasTxBlocks(const HandleTrace& trace, const MMTST_TX_ROUTE_BLK_INFO_V2_T& entry, int index) {
  return IsValid(trace, entry.total_blk_num[0] != 0, index, "route");
}

std::vector<QueryItem> ItemsOf(Lists* to) {
  return {
      Appended(&to->band_info),
      Appended(&to->tx_verify_idx_info),
      Appended(&to->rx_t1_verify_idx_info),
      Appended(&to->rx_t2_verify_idx_info),
      Appended(&to->tx_cal_idx_info, kHasBand),
      Appended(&to->rx_t1_cal_idx_info, kHasBand),
      Appended(&to->rx_t2_cal_idx_info, kHasBand),
      Overwritten(&to->rx_hpm_info),
      Overwritten(&to->rx_lpm_info),
      Appended(&to->tx_to_rx_info),
      Appended(&to->rx_t1_blk_info, HasRxBlocks),
      Appended(&to->rx_t2_blk_info, HasRxBlocks),
      Appended(&to->tx_blk_info, HasTxBlocks),
      Appended(&to->tx_max_prf_info),
      Appended(&to->lte_rx_to_tx_info),
      Appended(&to->lte_hpue_info),
      Appended(&to->lte_mimo_info),
      Appended(&to->nr_rx_to_tx_info),
      Appended(&to->nr_mimo_info),
      Replaced(&to->dpd_route_info),
      Replaced(&to->dpd_cal_data_info),
      Replaced(&to->et_route_info),
      Replaced(&to->et_cal_data_info),
      Replaced(&to->mrx_cal_prf_used_boundary_info),
      Replaced(&to->tx_split_band_info),
      Replaced(&to->rx_t1_split_band_info),
      Replaced(&to->rx_t2_split_band_info),
  };
}

void TraceRound(const HandleTrace::Line& line, const QueryRound& round) {
  line.Print("this_round_req_bit[%x], cnf_bit[%x], assem_bit[%x]", WordsOf(round.asked)[0],
             WordsOf(round.told)[0], WordsOf(round.assembled)[0]);
}

VELK_RESULT VELK_MMRf_EN_Dynamic_Query_V8_r(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                                            MMTST_RAT_E rat, std::uint32_t wanted, Lists* lists,
                                            bool* split_bands_lost = nullptr) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  return call.Run([&] {
    TraceQueryRequest(call.trace(), rat, wanted);
    MMRfCalibrationItems capability;
    if (const VELK_RESULT result = QueryCalibrationItems(call, ms_timeout, &capability)) {
      return result;
    }
    // From its third bit on, the word tells which items the target has.
    wanted &= capability.support_en_dynamic_query_cfg_v8 >> 2;
    if (rat == MMTST_RAT_LTE) wanted &= ~kNrItems;
    if (rat == MMTST_RAT_NR) wanted &= ~kLteItems;
    const bool is_unreliable = capability.support_split_band_info <= kLastUnreliableSplitBands;
    return QueryInRounds(call, ms_timeout, rat, wanted,
                         {.code = MMRF_TEST_CMD_EN_DYNAMIC_QUERY_CONFIG_V8,
                          .narrows = true,
                          .may_be_lost = is_unreliable ? kSplitBandItems : 0,
                          .lost = split_bands_lost,
                          .trace_round = TraceRound},
                         ItemsOf(lists));
  });
}

VELK_RESULT VELK_MMRf_EN_Golden_Dynamic_Query_V8_r(const CVELKFunLogSentry& call,
                                                   std::uint32_t ms_timeout, MMTST_RAT_E rat,
                                                   GoldenLists* lists) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  return call.Run([&] {
    TraceQueryRequest(call.trace(), rat, kGoldenItems);
    const QueryItem items[] = {Appended(&lists->golden_rx_t1_blk_info, HasRxBlocks),
                               Appended(&lists->golden_rx_t2_blk_info, HasRxBlocks),
                               Appended(&lists->golden_tx_blk_info, HasTxBlocks)};
    return QueryInRounds(call, ms_timeout, rat, kGoldenItems,
                         {.code = MMRF_TEST_CMD_EN_GOLDEN_DQ_CONFIG_V8, .ends_without_news = true},
                         items);
  });
}

// --- The lists of each query, and where they go. Without arrays they are those that are counted.

using Arrays = MMRfTestResult_EN_QueryConfigV8_DynSize_DataPtr_T;
using GoldenArrays = MMRfTestResult_EN_Golden_QueryConfigV8_DynSize_DataPtr_T;

auto ListsOf(const Lists& got, const Arrays& to) {
  return std::to_array<Delivery>({
      {got.band_info, to.band_info},
      {got.tx_verify_idx_info, to.tx_verify_idx_info},
      {got.rx_t1_verify_idx_info, to.rx_t1_verify_idx_info},
      {got.rx_t2_verify_idx_info, to.rx_t2_verify_idx_info},
      {got.tx_cal_idx_info, to.tx_cal_idx_info},
      {got.rx_t1_cal_idx_info, to.rx_t1_cal_idx_info},
      {got.rx_t2_cal_idx_info, to.rx_t2_cal_idx_info},
      {got.rx_hpm_info, to.rx_hpm_info},
      {got.rx_lpm_info, to.rx_lpm_info},
      {got.tx_to_rx_info, to.tx_to_rx_info},
      {got.rx_t1_blk_info, to.rx_t1_blk_info},
      {got.rx_t2_blk_info, to.rx_t2_blk_info},
      {got.tx_blk_info, to.tx_blk_info},
      {got.tx_max_prf_info, to.tx_max_prf_info},
      {got.lte_rx_to_tx_info, to.lte_rx_to_tx_info},
      {got.lte_hpue_info, to.lte_hpue_info},
      {got.lte_mimo_info, to.lte_mimo_info},
      {got.nr_rx_to_tx_info, to.nr_rx_to_tx_info},
      {got.nr_mimo_info, to.nr_mimo_info},
      {got.mrx_cal_prf_used_boundary_info, to.mrx_cal_prf_used_boundary_info},
      {got.tx_split_band_info, to.tx_split_band_info},
      {got.rx_t1_split_band_info, to.rx_t1_split_band_info},
      {got.rx_t2_split_band_info, to.rx_t2_split_band_info},
  });
}

auto EtDpdListsOf(const Lists& got, const Arrays& to) {
  return std::to_array<Delivery>({
      {got.dpd_route_info, to.dpd_route_info},
      {got.dpd_cal_data_info, to.dpd_cal_data_info},
      {got.et_route_info, to.et_route_info},
      {got.et_cal_data_info, to.et_cal_data_info},
  });
}

auto ListsOf(const GoldenLists& got, const GoldenArrays& to) {
  return std::to_array<Delivery>({
      {got.golden_rx_t1_blk_info, to.golden_rx_t1_blk_info},
      {got.golden_rx_t2_blk_info, to.golden_rx_t2_blk_info},
      {got.golden_tx_blk_info, to.golden_tx_blk_info},
  });
}

VELK_RESULT DeliverUnlessGrown(const CVELKFunLogSentry& call,
                               const MMRfTestCmd_EN_QueryConfigV8& req,
                               std::span<const Delivery> lists) {
  const VELK_RESULT result = CompareWithTold(call, BytesOf(req.rat), lists);
  if (result == VELK_SUCCESS) DeliverWanted(lists);
  return result;
}

}  // namespace

VELK_RESULT VELK_MMRf_EN_Dynamic_Query_V8_DQ_cnt_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryConfigV8* req,
    MMRfTestResult_EN_QueryConfigV8_DynSize_Cnt_T* cnt) {
  const CVELKFunLogSentry call(handle, __func__);
  if (!req || !cnt) return VELK_INVALID_ARGUMENTS;
  Lists got;
  const VELK_RESULT result = VELK_MMRf_EN_Dynamic_Query_V8_r(call, ms_timeout, req->rat,
                                                             kAllItems & ~kDpdAndEtItems, &got);
  cnt->band_info = got.band_info.size();
  cnt->tx_verify_idx_info = got.tx_verify_idx_info.size();
  cnt->rx_t1_verify_idx_info = got.rx_t1_verify_idx_info.size();
  cnt->rx_t2_verify_idx_info = got.rx_t2_verify_idx_info.size();
  cnt->tx_cal_idx_info = got.tx_cal_idx_info.size();
  cnt->rx_t1_cal_idx_info = got.rx_t1_cal_idx_info.size();
  cnt->rx_t2_cal_idx_info = got.rx_t2_cal_idx_info.size();
  cnt->rx_hpm_info = 1;
  cnt->rx_lpm_info = 1;
  cnt->tx_to_rx_info = got.tx_to_rx_info.size();
  cnt->rx_t1_blk_info = got.rx_t1_blk_info.size();
  cnt->rx_t2_blk_info = got.rx_t2_blk_info.size();
  cnt->tx_blk_info = got.tx_blk_info.size();
  cnt->tx_max_prf_info = got.tx_max_prf_info.size();
  cnt->lte_rx_to_tx_info = got.lte_rx_to_tx_info.size();
  cnt->lte_hpue_info = got.lte_hpue_info.size();
  cnt->lte_mimo_info = got.lte_mimo_info.size();
  cnt->nr_rx_to_tx_info = got.nr_rx_to_tx_info.size();
  cnt->nr_mimo_info = got.nr_mimo_info.size();
  cnt->dpd_route_info = got.dpd_route_info.size();
  cnt->dpd_cal_data_info = got.dpd_cal_data_info.size();
  cnt->mrx_cal_prf_used_boundary_info = got.mrx_cal_prf_used_boundary_info.size();
  cnt->tx_split_band_info = got.tx_split_band_info.size();
  cnt->rx_t1_split_band_info = got.rx_t1_split_band_info.size();
  cnt->rx_t2_split_band_info = got.rx_t2_split_band_info.size();
  RememberCounts(call, BytesOf(req->rat), ListsOf(got, {}));
  return result;
}

VELK_RESULT VELK_MMRf_EN_Dynamic_Query_V8_DQ_data_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryConfigV8* req,
    MMRfTestResult_EN_QueryConfigV8_DynSize_DataPtr_T* data) {
  const CVELKFunLogSentry call(handle, __func__);
  if (!req || !data) return VELK_INVALID_ARGUMENTS;
  Lists got;
  bool split_bands_lost = false;
  const VELK_RESULT result = VELK_MMRf_EN_Dynamic_Query_V8_r(
      call, ms_timeout, req->rat, kAllItems & ~kDpdAndEtItems, &got, &split_bands_lost);
  if (result != VELK_SUCCESS) return result;
  VELK_MMRf_EN_QueryConfig_Log_Print_V8(call.trace(), got);
  auto lists = ListsOf(got, *data);
  for (Delivery& split_bands : std::span(lists).last(3)) split_bands.is_lost = split_bands_lost;
  return DeliverUnlessGrown(call, *req, lists);
}

VELK_RESULT VELK_MMRf_EN_QueryEtDpd_V8_DQ_cnt_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryConfigV8* req,
    MMRfTestResult_EN_QueryConfigV8_DynSize_Cnt_T* cnt) {
  const CVELKFunLogSentry call(handle, __func__);
  if (!req || !cnt) return VELK_INVALID_ARGUMENTS;
  Lists got;
  const VELK_RESULT result =
      VELK_MMRf_EN_Dynamic_Query_V8_r(call, ms_timeout, req->rat, kDpdAndEtItems, &got);
  *cnt = {};
  cnt->dpd_route_info = got.dpd_route_info.size();
  cnt->dpd_cal_data_info = got.dpd_cal_data_info.size();
  cnt->et_route_info = got.et_route_info.size();
  cnt->et_cal_data_info = got.et_cal_data_info.size();
  RememberCounts(call, BytesOf(req->rat), EtDpdListsOf(got, {}));
  return result;
}

VELK_RESULT VELK_MMRf_EN_QueryEtDpd_V8_DQ_data_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryConfigV8* req,
    MMRfTestResult_EN_QueryConfigV8_DynSize_DataPtr_T* data) {
  const CVELKFunLogSentry call(handle, __func__);
  if (!req || !data) return VELK_INVALID_ARGUMENTS;
  Lists got;
  const VELK_RESULT result =
      VELK_MMRf_EN_Dynamic_Query_V8_r(call, ms_timeout, req->rat, kDpdAndEtItems, &got);
  if (result != VELK_SUCCESS) return result;
  return DeliverUnlessGrown(call, *req, EtDpdListsOf(got, *data));
}

VELK_RESULT VELK_MMRf_EN_Golden_Dynamic_Query_V8_DQ_cnt_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryConfigV8* req,
    MMRfTestResult_EN_Golden_QueryConfigV8_DynSize_Cnt_T* cnt) {
  const CVELKFunLogSentry call(handle, __func__);
  if (!req || !cnt) return VELK_INVALID_ARGUMENTS;
  GoldenLists got;
  const VELK_RESULT result =
      VELK_MMRf_EN_Golden_Dynamic_Query_V8_r(call, ms_timeout, req->rat, &got);
  cnt->golden_rx_t1_blk_info = got.golden_rx_t1_blk_info.size();
  cnt->golden_rx_t2_blk_info = got.golden_rx_t2_blk_info.size();
  cnt->golden_tx_blk_info = got.golden_tx_blk_info.size();
  RememberCounts(call, BytesOf(req->rat), ListsOf(got, {}));
  return result;
}

VELK_RESULT VELK_MMRf_EN_Golden_Dynamic_Query_V8_DQ_data_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryConfigV8* req,
    MMRfTestResult_EN_Golden_QueryConfigV8_DynSize_DataPtr_T* data) {
  const CVELKFunLogSentry call(handle, __func__);
  if (!req || !data) return VELK_INVALID_ARGUMENTS;
  GoldenLists got;
  const VELK_RESULT result =
      VELK_MMRf_EN_Golden_Dynamic_Query_V8_r(call, ms_timeout, req->rat, &got);
  if (result != VELK_SUCCESS) return result;
  VELK_MMRf_EN_Golden_QueryConfig_Log_Print_V8(call.trace(), got);
  return DeliverUnlessGrown(call, *req, ListsOf(got, *data));
}
