// The configuration of a V7 target, in records of fixed size and as lists.
#include <algorithm>
#include <vector>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/MMRF/config_v7_trace.h"
#include "ModemVELK/RF/MMRF/dynamic_query.h"
#include "ModemVELK/RF/MMRF/list_delivery.h"
#include "ModemVELK/RF/MMRF/transaction.h"
#include "messages/modem/rf_mmrf_queries.h"

namespace {

using Lists = MMRfTestResult_EN_QueryConfigV7_DYN;

// --- Records of fixed size

template <class Config>
VELK_RESULT QueryConfig(const CVELKFunLogSentry& call, std::uint32_t ms_timeout, std::uint32_t code,
                        const MMRfTestCmd_EN_QueryConfigV7* req, Config* cnf) {
  return Exchange(call, VELK_MMRF_TRANSACTION(code))
      .Need(cnf)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .GetPeerBytes(cnf, NotShown())
      .Then([&](const Exchange& exchange) { PrintENCaConfigV7(exchange.trace(), *cnf); });
}

template <class Table>
void TraceBlockCounts(const Exchange& exchange, const Table* table) {
  TraceRxBlockCounts(exchange.trace(),
                     UpTo(table->rx_t1_blk_num_by_route, table->rx_t1_comp_route_used),
                     UpTo(table->rx_t2_blk_num_by_route, table->rx_t2_comp_route_used));
  TraceTxBlockCounts(exchange.trace(), UpTo(table->tx_blk_num_by_route, table->tx_comp_route_used));
}

// The tables travel as they are, but the target's database says where their counts stand, and the
// tables if they are elsewhere.
void GetEN_RunTimeBlkNumByRouteMessageHandler(Exchange& exchange,
                                              MMRfTestResult_EN_TrxBlkInfoByRouteV7* cnf) {
  constexpr char kStruct[] = "MMRfTestResult_EN_TrxBlkInfoByRouteV7";
  exchange.GetData([&](AnswerData& data) { data.Holds(0, 1, data.SizeOf(kStruct)); })
      .GetPeerBytes(Room(cnf, sizeof *cnf))
      .GetData([&](AnswerData& data) {
        data.Get({kStruct, "rx_t1_comp_route_used"}, &cnf->rx_t1_comp_route_used);
        data.Get({kStruct, "rx_t2_comp_route_used"}, &cnf->rx_t2_comp_route_used);
        data.Get({kStruct, "tx_comp_route_used"}, &cnf->tx_comp_route_used);
        if (data.KeepsOurLayout(kStruct)) return;
        data.Update(kStruct, cnf,
                    {MayBeMissing("rx_t1_blk_num_by_route"), MayBeMissing("rx_t2_blk_num_by_route"),
                     MayBeMissing("tx_blk_num_by_route")});
      });
}

// A caller would follow such a count out of his record.
template <class Table>
VELK_RESULT CheckBlockCounts(const Exchange& exchange, const Table* table) {
  const std::size_t most = std::max(
      {table->rx_t1_comp_route_used, table->rx_t2_comp_route_used, table->tx_comp_route_used});
  if (most <= std::size(table->tx_blk_num_by_route)) return VELK_SUCCESS;
  exchange.trace().Error().Print("%s(): invalid route count(%zu)", exchange.function(), most);
  return VELK_FAILED;
}

template <class Table>
VELK_RESULT GetMaxPrf(const CVELKFunLogSentry& call, std::uint32_t ms_timeout, std::uint32_t code,
                      std::uint32_t rat, Table* cnf, const char* limit) {
  return Exchange(call, VELK_MMRF_TRANSACTION(code))
      .Need(cnf)
      .PutParam(&rat)
      .Wait(Effective(ms_timeout))
      .GetPeerBytes(cnf)
      .Then([&](const Exchange& exchange) {
        return CheckLimits(exchange, cnf->tx_info, cnf->tx_comp_route_used,
                           {"tx_comp_route_used", limit, "MMTST_MAX_TX_BW_SEGMENT_V7"});
      });
}

// --- Lists

struct Layouts {
  bool extended_gain = false;
  bool tx_ca_five_bw = false;

  std::uint32_t Bits() const {
    return kQueryBands | kQueryTxPartialFreq | kQueryRxPartialFreq | kQueryRxT1Ca | kQueryRxT2Ca |
           kQueryRoutePairs | (extended_gain ? kQueryGainModesV2 : kQueryGainModes) |
           (tx_ca_five_bw ? kQueryTxCaV2 : kQueryTxCa);
  }
};

// After a failure too, with what has come before it.
VELK_RESULT CountConfig(const CVELKFunLogSentry& call, std::uint32_t ms_timeout, MMTST_RAT_E rat,
                        Layouts layouts, MMRfTestResult_EN_QueryConfigV7_DynSize_Cnt_V2_T* cnt) {
  Lists lists;
  const VELK_RESULT result =
      VELK_MMRf_EN_Dynamic_Query_r(call, ms_timeout, {rat, layouts.Bits()}, &lists);
  cnt->base.band_info_size = lists.band_info.size();
  cnt->base.tx_partial_freq_info = lists.tx_partial_freq_info.size();
  cnt->base.rx_partial_freq_info = lists.rx_partial_freq_info.size();
  cnt->base.tx_info = lists.tx_ca_info.size();
  cnt->base.rx_t1_info = lists.rx_t1_ca_info.size();
  cnt->base.rx_t2_info = lists.rx_t2_ca_info.size();
  cnt->base.rx_gain_mode_hpm = cnt->base.rx_gain_mode_lpm = !layouts.extended_gain;
  cnt->base.tx_to_rx_route_info = lists.tx_rx_route_pair.size();
  cnt->tx_info_ext = lists.tx_ca_info_v2.size();
  cnt->rx_gain_mode_v2_hpm = cnt->rx_gain_mode_v2_lpm = layouts.extended_gain;
  return result;
}

template <class GainMode>
VELK_RESULT CheckGainSteps(const HandleTrace& trace, const GainMode& hpm, const GainMode& lpm) {
  const auto &high = hpm.rx_cal_info, &low = lpm.rx_cal_info;
  const int type1 = std::size(high.t1_nv_idx), type2 = std::size(high.t2_nv_idx);
  if (std::max(high.seq_t1_num, low.seq_t1_num) <= type1 &&
      std::max(high.seq_t2_num, low.seq_t2_num) <= type2) {
    return VELK_SUCCESS;
  }
  trace.Info().Print(
      " [confirm] totalHpmRxT1Step %d/%d, totalLpmRxT1Step %d/%d, totalHpmRxT2Step %d/%d, "
      "totalLpmRxT2Step %d/%d,",
      high.seq_t1_num, type1, low.seq_t1_num, type1, high.seq_t2_num, type2, low.seq_t2_num, type2);
  return VELK_FAILED;
}

// Runs the query, and then fetch(trace, lists) unless it has failed.
template <class Fetch>
VELK_RESULT WithLists(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                      const MMRfTestCmd_EN_QueryV7_Dynamic& request, Fetch fetch) {
  Lists lists;
  const VELK_RESULT result = VELK_MMRf_EN_Dynamic_Query_r(call, ms_timeout, request, &lists);
  if (result != VELK_SUCCESS) return result;
  return call.Run([&] { return fetch(call.trace(), lists); });
}

VELK_RESULT FetchConfig(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                        const MMRfTestCmd_EN_QueryV7_DynSize_V2_T& req,
                        const MMRfTestResult_EN_QueryConfigV7_DynSize_DataPtr_V2_T& data,
                        Layouts layouts, bool checks_steps) {
  return WithLists(
      call, ms_timeout, {req.rat, layouts.Bits()}, [&](const auto& trace, const Lists& got) {
        const auto& to = data.base;
        const auto& cnt = req.cnt.base;
        const bool extended = layouts.extended_gain;
        const Delivery lists[] = {
            {got.band_info, to.band_info, "band_info_size", cnt.band_info_size},
            {got.tx_partial_freq_info, to.tx_partial_freq_info, "tx_partial_freq_info",
             cnt.tx_partial_freq_info},
            {got.rx_partial_freq_info, to.rx_partial_freq_info, "rx_partial_freq_info",
             cnt.rx_partial_freq_info},
            {got.tx_ca_info, to.tx_info, "tx_info", cnt.tx_info},
            {got.rx_t1_ca_info, to.rx_t1_info, "rx_t1_info", cnt.rx_t1_info},
            {got.rx_t2_ca_info, to.rx_t2_info, "rx_t2_info", cnt.rx_t2_info},
            {got.tx_rx_route_pair, to.tx_to_rx_route_info, "tx_to_rx_route_info",
             cnt.tx_to_rx_route_info},
            {got.tx_ca_info_v2, data.tx_info_ext, "tx_info_ext", req.cnt.tx_info_ext},
            extended ? Delivery(got.rx_gain_mode_v2_hpm, data.rx_gain_mode_v2_hpm)
                     : Delivery(got.rx_gain_mode_hpm, to.rx_gain_mode_hpm),
            extended ? Delivery(got.rx_gain_mode_v2_lpm, data.rx_gain_mode_v2_lpm)
                     : Delivery(got.rx_gain_mode_lpm, to.rx_gain_mode_lpm),
        };
        VELK_RESULT result = CompareCounts(trace, lists);
        if (result == VELK_SUCCESS && checks_steps) {
          result = extended
                       ? CheckGainSteps(trace, got.rx_gain_mode_v2_hpm, got.rx_gain_mode_v2_lpm)
                       : CheckGainSteps(trace, got.rx_gain_mode_hpm, got.rx_gain_mode_lpm);
        }
        if (result != VELK_SUCCESS) return result;
        VELK_MMRf_EN_QueryConfig_Log_Print(trace, got, extended, layouts.tx_ca_five_bw);
        return DeliverAll(lists);
      });
}

template <class Arrays, class TxList>
VELK_RESULT FetchBlockCounts(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                             const MMRfTestCmd_EN_TrxBlkInfoByRouteV7_DynSize_T* req,
                             const Arrays* data, std::uint32_t tx_bit, TxList Lists::*tx) {
  if (!req || !data) return VELK_INVALID_ARGUMENTS;
  const std::uint32_t bits = kQueryRxBlocks | tx_bit;
  return WithLists(call, ms_timeout, {req->rat, bits}, [&](const auto& trace, const Lists& got) {
    const auto& cnt = req->cnt;
    const Delivery lists[] = {
        {got.rx_t1_runtime_blk, data->rx_t1, "rx_t1_comp_route_size", cnt.rx_t1_comp_route_size},
        {got.rx_t2_runtime_blk, data->rx_t2, "rx_t2_comp_route_cnt", cnt.rx_t2_comp_route_cnt},
        {got.*tx, data->tx, "tx_comp_route_cnt", cnt.tx_comp_route_cnt},
    };
    if (const VELK_RESULT result = CompareCounts(trace, lists)) return result;
    TraceRxBlockCounts(trace, got.rx_t1_runtime_blk, got.rx_t2_runtime_blk);
    TraceTxBlockCounts(trace, got.*tx);
    return DeliverAll(lists);
  });
}

template <class Arrays, class List>
VELK_RESULT FetchMaxPrf(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                        const MMRfTestCmd_MaxPrf_DynSize_T* req, const Arrays* data,
                        std::uint32_t bit, List Lists::*list) {
  if (!req || !data) return VELK_INVALID_ARGUMENTS;
  return WithLists(call, ms_timeout, {req->rat, bit}, [&](const auto& trace, const Lists& got) {
    const Delivery lists[] = {{got.*list, data->tx_max_prf, "tx_maxprf_size", req->tx_maxprf_size}};
    if (const VELK_RESULT result = CompareCounts(trace, lists)) return result;
    return DeliverAll(lists);
  });
}

}  // namespace

VELK_RESULT VELK_MMRf_EN_QueryConfig_V7_r(int handle, uint32_t ms_timeout,
                                          const MMRfTestCmd_EN_QueryConfigV7* req,
                                          MMRfTestResult_EN_QueryConfigV7* cnf) {
  return QueryConfig({handle, __func__}, ms_timeout, MMRF_TEST_CMD_EN_QUERY_CONFIG, req, cnf);
}

VELK_RESULT VELK_MMRf_EN_QueryConfig_V7_2_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_EN_QueryConfigV7* req,
                                            MMRfTestResult_EN_QueryConfigV7_2* cnf) {
  return QueryConfig({handle, __func__}, ms_timeout, MMRF_TEST_CMD_EN_QUERY_CONFIG_V7_2, req, cnf);
}

VELK_RESULT VELK_MMRf_EN_QueryConfig_V7_DQ_cnt_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryConfigV7* req,
    MMRfTestResult_EN_QueryConfigV7_DynSize_Cnt_T* cnt) {
  const CVELKFunLogSentry call(handle, __func__);
  if (!req || !cnt) return VELK_INVALID_ARGUMENTS;
  MMRfTestResult_EN_QueryConfigV7_DynSize_Cnt_V2_T all;
  const VELK_RESULT result = CountConfig(call, ms_timeout, req->rat, {}, &all);
  *cnt = all.base;
  return result;
}

VELK_RESULT VELK_MMRf_EN_QueryConfig_V7_DQ_data_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryV7_DynSize_T* req,
    MMRfTestResult_EN_QueryConfigV7_DynSize_DataPtr_T* data) {
  const CVELKFunLogSentry call(handle, __func__);
  if (!req || !data) return VELK_INVALID_ARGUMENTS;
  return FetchConfig(call, ms_timeout, {req->rat, {req->cnt, 0, 0, 0}},
                     {*data, nullptr, nullptr, nullptr}, {}, /*checks_steps=*/false);
}

VELK_RESULT VELK_MMRf_EN_QueryConfig_V7_DQ_cnt_EXT_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryConfigV7* req,
    MMRfTestResult_EN_QueryConfigV7_DynSize_Cnt_V2_T* cnt, bool extended_gain, bool tx_ca_five_bw) {
  const CVELKFunLogSentry call(handle, __func__);
  if (!req || !cnt) return VELK_INVALID_ARGUMENTS;
  return CountConfig(call, ms_timeout, req->rat, {extended_gain, tx_ca_five_bw}, cnt);
}

VELK_RESULT VELK_MMRf_EN_QueryConfig_V7_DQ_data_EXT_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryV7_DynSize_V2_T* req,
    MMRfTestResult_EN_QueryConfigV7_DynSize_DataPtr_V2_T* data, bool extended_gain,
    bool tx_ca_five_bw) {
  const CVELKFunLogSentry call(handle, __func__);
  if (!req || !data) return VELK_INVALID_ARGUMENTS;
  return FetchConfig(call, ms_timeout, *req, *data, {extended_gain, tx_ca_five_bw},
                     /*checks_steps=*/true);
}

VELK_RESULT VELK_MMRf_EN_QueryRunTimeBlkNumByRoute_V7_r(
    int handle, uint32_t ms_timeout, MMTST_RAT_E rat, MMRfTestResult_EN_TrxBlkInfoByRouteV7* cnf) {
  using Table = MMRfTestResult_EN_TrxBlkInfoByRouteV7;
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_EN_QUERY_BLK_NUM_BY_ROUTE,
                              "VELK_MMRFCMD_CNF::GetEN_RunTimeBlkNumByRouteMessageHandler"))
      .Need(cnf)
      .Put("param.rat", rat)
      .Wait(Effective(ms_timeout))
      .Then(GetEN_RunTimeBlkNumByRouteMessageHandler, cnf)
      .Then(TraceBlockCounts<Table>, cnf)
      .Then(CheckBlockCounts<Table>, cnf);
}

VELK_RESULT VELK_MMRf_EN_QueryRunTimeBlkNumByRoute_V7_2_r(
    int handle, uint32_t ms_timeout, MMTST_RAT_E rat, MMRfTestResult_ENTrxBlkInfoByRouteV7_2* cnf) {
  using Table = MMRfTestResult_ENTrxBlkInfoByRouteV7_2;
  const modem::MMRfTestCmd_QueryRunTimeBlkNumByRouteReqParam param{rat};
  return Exchange(handle, __func__,
                  VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_QUERY_BLK_NUM_BY_ROUTE_V7_2))
      .Need(cnf)
      .PutParam(&param)
      .Wait(Effective(ms_timeout))
      .GetPeerBytes(cnf)
      .Then(TraceBlockCounts<Table>, cnf)
      .Then(CheckBlockCounts<Table>, cnf);
}

VELK_RESULT VELK_MMRf_EN_QueryRunTimeBlkNumByRoute_V7_DQ_cnt_r(
    int handle, uint32_t ms_timeout, MMTST_RAT_E rat,
    MMRfTestResult_EN_TrxBlkInfoByRouteV7_DynSize_Cnt_T* cnt, bool second_layout) {
  const CVELKFunLogSentry call(handle, __func__);
  if (!cnt) return VELK_INVALID_ARGUMENTS;
  const std::uint32_t bits = kQueryRxBlocks | (second_layout ? kQueryTxBlocksV2 : kQueryTxBlocks);
  Lists lists;
  const VELK_RESULT result = VELK_MMRf_EN_Dynamic_Query_r(call, ms_timeout, {rat, bits}, &lists);
  cnt->rx_t1_comp_route_size = lists.rx_t1_runtime_blk.size();
  cnt->rx_t2_comp_route_cnt = lists.rx_t2_runtime_blk.size();
  cnt->tx_comp_route_cnt =
      second_layout ? lists.tx_runtime_blk_v2.size() : lists.tx_runtime_blk.size();
  return result;
}

VELK_RESULT VELK_MMRf_EN_QueryRunTimeBlkNumByRoute_V7_DQ_data_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_TrxBlkInfoByRouteV7_DynSize_T* req,
    MMRfTestResult_EN_TrxBlkInfoByRouteV7_DynSize_DataPtr_T* data) {
  return FetchBlockCounts({handle, __func__}, ms_timeout, req, data, kQueryTxBlocks,
                          &Lists::tx_runtime_blk);
}

VELK_RESULT VELK_MMRf_EN_QueryRunTimeBlkNumByRoute_V7_DQ_data_V2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_TrxBlkInfoByRouteV7_DynSize_T* req,
    MMRfTestResult_EN_TrxBlkInfoByRouteV7_DynSize_DataPtr_V2_T* data) {
  return FetchBlockCounts({handle, __func__}, ms_timeout, req, data, kQueryTxBlocksV2,
                          &Lists::tx_runtime_blk_v2);
}

VELK_RESULT VELK_MMRf_GetMaxPrfPerRoute_V7_r(int handle, uint32_t ms_timeout, uint32_t rat,
                                             MMTST_TX_ROUTE_INFO_EXT_T* cnf) {
  return GetMaxPrf({handle, __func__}, ms_timeout, MMRF_TEST_CMD_QUERY_PER_ROUTE_MAX_PRF, rat, cnf,
                   "MMTST_MAX_TX_NUM_V7");
}

VELK_RESULT VELK_MMRf_GetMaxPrfPerRoute_V7_2_r(int handle, uint32_t ms_timeout, uint32_t rat,
                                               MMTST_TX_ROUTE_INFO_EXT_2_T* cnf) {
  return GetMaxPrf({handle, __func__}, ms_timeout, MMRF_TEST_CMD_QUERY_PER_ROUTE_MAX_PRF_V7_2, rat,
                   cnf, "MMTST_MAX_TX_NUM_V7_2");
}

VELK_RESULT VELK_MMRf_GetMaxPrfPerRoute_V7_DQ_cnt_r(int handle, uint32_t ms_timeout,
                                                    const MMRfTestCmd_EN_QueryConfigV7* req,
                                                    MMRfTestResult_MaxPrf_DynSize_Cnt_T* cnt,
                                                    bool second_layout) {
  const CVELKFunLogSentry call(handle, __func__);
  if (!req || !cnt) return VELK_INVALID_ARGUMENTS;
  Lists lists;
  const VELK_RESULT result = VELK_MMRf_EN_Dynamic_Query_r(
      call, ms_timeout, {req->rat, second_layout ? kQueryMaxPrfV2 : kQueryMaxPrf}, &lists);
  cnt->tx_maxprf_size = second_layout ? lists.tx_max_prf_v2.size() : lists.tx_max_prf.size();
  return result;
}

VELK_RESULT VELK_MMRf_GetMaxPrfPerRoute_V7_DQ_data_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_MaxPrf_DynSize_T* req,
    MMRfTestResult_MaxPrf_DynSize_DataPtr_T* data) {
  return FetchMaxPrf({handle, __func__}, ms_timeout, req, data, kQueryMaxPrf, &Lists::tx_max_prf);
}

VELK_RESULT VELK_MMRf_GetMaxPrfPerRoute_V7_DQ_data_V2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_MaxPrf_DynSize_T* req,
    MMRfTestResult_MaxPrf_DynSize_DataPtr_V2_T* data) {
  return FetchMaxPrf({handle, __func__}, ms_timeout, req, data, kQueryMaxPrfV2,
                     &Lists::tx_max_prf_v2);
}
