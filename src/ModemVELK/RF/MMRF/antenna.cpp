// The states of the antenna switch from V7 on, and what the target knows of its antennas.
#include <algorithm>
#include <array>
#include <span>
#include <vector>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/MMRF/list_delivery.h"
#include "ModemVELK/RF/MMRF/transaction.h"
#include "messages/modem/rf_mmrf_lists.h"

namespace {

constexpr struct {
  const char* name;
  const char* shown_as;
} kRadios[] = {{"GSM", "gl1_list_indicator"}, {"TDSCDMA", "tl1_list_indicator"},
               {"C2K", "cl1_list_indicator"}, {"WCDMA", "ul1_list_indicator"},
               {"LTE", "el1_list_indicator"}, {"NR", "nl1_list_indicator"}};
constexpr std::size_t kRadioCount = std::size(kRadios);

std::array<modem::MMRfTasVerifyIndicator, kRadioCount> IndicatorsOf(
    const modem::MMRfTestResultQueryTasVerifyListV7& told) {
  return {told.gsm_list_indicator,   told.td_list_indicator,  told.c2k_list_indicator,
          told.wcdma_list_indicator, told.lte_list_indicator, told.nr_list_indicator};
}

VELK_RESULT ReadTasStates(Exchange& exchange, MMRfTestResultGetTasStateCfgV7* cnf) {
  modem::MMRfTestResultGetTasStateCfgV7 told;
  return exchange.GetParam(&told)
      .GetData([&](AnswerData& data) {
        data.Holds(0, 1, sizeof cnf->tas_state_cfg);
        data.Slice(0, UpTo(cnf->tas_state_cfg, told.band_cnt));
      })
      .Then([&] {
        cnf->rat_idx = told.rat_idx;
        cnf->band_cnt = told.band_cnt;
        cnf->current_forced_flag = told.current_forced_flag;
        cnf->current_tx_state = told.current_tx_state;
        cnf->current_rx_state = told.current_rx_state;
        exchange.TraceStructure(UpTo(cnf->tas_state_cfg, told.band_cnt));
      });
}

// Asked without a radio, the target packs the lists and tells no offsets.
VELK_RESULT ReadPackedVerifyLists(Exchange& exchange, MMRfTestResultQueryTasVerifyListV7* cnf) {
  modem::MMRfTestResultQueryTasVerifyListV7 told;
  if (exchange.GetParam(&told)) return exchange;
  cnf->status = told.status;
  std::ranges::transform(IndicatorsOf(told), cnf->count, &modem::MMRfTasVerifyIndicator::count);
  if (const int most = std::ranges::max(cnf->count); most > MMRF_MAX_TAS_ELEMENT_NUM) {
    exchange.trace().Error().Print("count(%u) > MMRF_MAX_TAS_ELEMENT_NUM(%d) is invalid", most,
                                   MMRF_MAX_TAS_ELEMENT_NUM);
    return VELK_FAILED;
  }
  exchange.GetData([&](AnswerData& data) {
    for (std::size_t i = 0, offset = 0; i < kRadioCount; ++i) {
      offset = data.Slice(offset, cnf->count[i], cnf->list[i]);
    }
  });
  for (std::size_t i = 0; exchange == VELK_SUCCESS && i < kRadioCount; ++i) {
    exchange.trace().Info().Print("%s TAS Verify List: ", kRadios[i].name);
    exchange.TraceStructure(UpTo(cnf->list[i], cnf->count[i]));
  }
  return exchange;
}

struct MMRfTestResult_EN_QueryTasVerifyListV7_DYN {
  std::uint8_t status = 0;
  std::vector<MMRfTasVerifyListV7Element> lists[kRadioCount];
};

VELK_RESULT QueryTasVerifyList(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                               MMTST_RAT_E rat, MMRfTestResult_EN_QueryTasVerifyListV7_DYN* got) {
  modem::MMRfTestResultQueryTasVerifyListV7 told;
  Exchange exchange(call, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_QUERY_TAS_VERIFY_LIST));
  exchange.PutParam(&rat)
      .Wait(Effective(ms_timeout))
      .GetParam(&told)
      .GetData([&](AnswerData& data) {
        got->status = told.status;
        const auto indicators = IndicatorsOf(told);
        for (std::size_t i = 0; i < kRadioCount; ++i) {
          got->lists[i] =
              ListAt<MMRfTasVerifyListV7Element>(data, indicators[i].offset, indicators[i].count);
          exchange.TraceStructure(std::span(got->lists[i]), {kRadios[i].shown_as});
        }
      });
  return exchange;
}

using TasArrays = MMRfTestResult_EN_QueryTasVerifyListV7_DynSize_DataPtr_T;

// Without arrays, those that are counted.
std::vector<Delivery> ListsOf(const MMRfTestResult_EN_QueryTasVerifyListV7_DYN& got,
                              const TasArrays& to) {
  std::vector<Delivery> lists;
  for (std::size_t i = 0; i < kRadioCount; ++i) lists.emplace_back(got.lists[i], to.list[i]);
  return lists;
}

VELK_RESULT AskForAntennas(Exchange& exchange, std::uint32_t ms_timeout,
                           const MMRfTestCmd_En_Query_ATC_ReqParam* req,
                           MMRfTestCmd_En_Query_ATC_CnfParam* told) {
  if (exchange.PutParam(req).Wait(Effective(ms_timeout)).GetParam(told)) return exchange;
  if (told->status == 1) return VELK_SUCCESS;
  exchange.trace().Info().Print("Query ATC info status code: %d", told->status);
  return VELK_FAILED;
}

VELK_RESULT QueryAntInfo(Exchange& exchange, std::uint32_t ms_timeout,
                         const MMRfTestCmd_En_Query_Ant_Info_Request* req,
                         MMRfTestCmd_En_Query_Ant_Info_Cnfirm* cnf) {
  const auto line = exchange.trace().Info();
  if (req->unit_cnt > MMTST_MAX_TRX_CARKIT_DATA_NUM_V9) {
    line.Print("Data count (%d) is larger than MMTST_MAX_TRX_CARKIT_DATA_NUM_V9 (%d) ",
               req->unit_cnt, MMTST_MAX_TRX_CARKIT_DATA_NUM_V9);
    return VELK_INTERNAL_DB_ERROR;
  }
  const modem::MMRfTestCmd_En_Query_Ant_Info_ReqParam param{req->selector, req->unit_cnt};
  modem::MMRfTestCmd_En_Query_Ant_Info_CnfParam told;
  if (PutCounted(exchange.PutParam(&param), req->units, req->unit_cnt)
          .Wait(Effective(ms_timeout))
          .GetParam(&told)) {
    return exchange;
  }
  if (told.unit_cnt != req->unit_cnt) {
    exchange.trace().Error().Print("Incorrect responsed count! Request: %d, Confirm: %d",
                                   req->unit_cnt, told.unit_cnt);
    return VELK_FAILED;
  }
  if (exchange.GetData([&](AnswerData& data) { data.Slice(0, told.unit_cnt, cnf->units); })) {
    return exchange;
  }
  std::ranges::copy(told.confirm_data, cnf->confirm_data);
  cnf->unit_cnt = told.unit_cnt;
  for (std::size_t i = 0; i < told.unit_cnt; ++i) {
    if (req->units[i].kind == 0) exchange.TraceStructure(&cnf->units[i].tx);
    if (req->units[i].kind == 1) exchange.TraceStructure(&cnf->units[i].rx);
  }
  return exchange;
}

}  // namespace

VELK_RESULT VELK_MMRf_GetTasStateCfg_V7_r(int handle, uint32_t ms_timeout,
                                          const MMRfTestCmdGetTasStateCfgV7* req,
                                          MMRfTestResultGetTasStateCfgV7* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_GET_TAS_STATE_CFG_V7))
      .Need(cnf)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .Then(ReadTasStates, cnf);
}

VELK_RESULT VELK_MMRf_ForceTasState_V7_r(int handle, uint32_t ms_timeout,
                                         const MMRfTestCmdForceTasStateV7* req,
                                         MMRfTestResultForceTasStateV7* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_FORCE_TAS_STATE_V7))
      .Need(cnf)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .GetParam(cnf, {"MMRfForceTasStateV7"});
}

VELK_RESULT VELK_MMRf_QueryTasVerifyList_V7_r(int handle, uint32_t ms_timeout,
                                              MMRfTestResultQueryTasVerifyListV7* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_QUERY_TAS_VERIFY_LIST))
      .Need(cnf)
      .PutParam()
      .Wait(Effective(ms_timeout))
      .Then(ReadPackedVerifyLists, cnf);
}

VELK_RESULT VELK_MMRf_EN_QueryTasVerifyListV7_DQ_cnt_r(
    int handle, uint32_t ms_timeout, MMTST_RAT_E rat,
    MMRfTestResult_EN_QueryTasVerifyListV7_DynSize_Cnt_T* cnt) {
  const CVELKFunLogSentry call(handle, __func__);
  if (!cnt) return VELK_INVALID_ARGUMENTS;
  MMRfTestResult_EN_QueryTasVerifyListV7_DYN got;
  if (const VELK_RESULT result = QueryTasVerifyList(call, ms_timeout, rat, &got)) return result;
  for (std::size_t i = 0; i < kRadioCount; ++i) cnt->count[i] = got.lists[i].size();
  return call.Run([&] {
    RememberCounts(call, BytesOf(rat), ListsOf(got, {}));
    return VELK_SUCCESS;
  });
}

VELK_RESULT VELK_MMRf_EN_QueryTasVerifyListV7_DQ_data_r(
    int handle, uint32_t ms_timeout, MMTST_RAT_E rat,
    MMRfTestResult_EN_QueryTasVerifyListV7_DynSize_DataPtr_T* data) {
  const CVELKFunLogSentry call(handle, __func__);
  if (!data) return VELK_INVALID_ARGUMENTS;
  MMRfTestResult_EN_QueryTasVerifyListV7_DYN got;
  if (const VELK_RESULT result = QueryTasVerifyList(call, ms_timeout, rat, &got)) return result;
  return call.Run([&] {
    const std::vector<Delivery> lists = ListsOf(got, *data);
    VELK_RESULT result = CompareWithTold(call, BytesOf(rat), lists);
    if (result == VELK_SUCCESS) result = DeliverAll(lists);
    if (result == VELK_SUCCESS) data->status = got.status;
    return result;
  });
}

VELK_RESULT VELK_MMRf_QueryAtcInfo_DQ_cnt_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_En_Query_ATC_ReqParam* req,
                                            MMRfTestCmd_En_Query_ATC_CnfParam* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_QUERY_ATC_INFO_V2))
      .Require(req && cnf, "req or cnf is null")
      .Then(AskForAntennas, ms_timeout, req, cnf)
      .Then([&](const Exchange& exchange) {
        const Delivery lists[] = {{cnf->entry_cnt, nullptr}};
        RememberCounts(exchange.call(), BytesOf(*req), lists);
      });
}

VELK_RESULT VELK_MMRf_QueryAtcInfo_DQ_data_r(int handle, uint32_t ms_timeout,
                                             const MMRfTestCmd_En_Query_ATC_ReqParam* req,
                                             MMRfTestCmd_QueryAtcInfo_DataPtr_T* data) {
  MMRfTestCmd_En_Query_ATC_CnfParam told;
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_QUERY_ATC_INFO_V2))
      .Require(data != nullptr, "cnf is null")
      .Then(AskForAntennas, ms_timeout, req, &told)
      .Then([&](const Exchange& exchange) {
        const Delivery lists[] = {{told.entry_cnt, data->entries}};
        return CompareWithTold(exchange.call(), BytesOf(*req), lists);
      })
      .Then([&](Exchange& exchange) {
        const std::span entries(data->entries, data->entries ? told.entry_cnt : 0);
        exchange.Require(entries.size() == told.entry_cnt)
            .GetPeerBytes(entries, ShownByArm(req->is_rx ? "rx_ant_info" : "tx_ant_info"));
      });
}

VELK_RESULT VELK_MMRf_QueryAntInfo_r(int handle, uint32_t ms_timeout,
                                     const MMRfTestCmd_En_Query_Ant_Info_Request* req,
                                     MMRfTestCmd_En_Query_Ant_Info_Cnfirm* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_QUERY_ANT_INFO))
      .Require(req && cnf, "req or cnf is null")
      .Then(QueryAntInfo, ms_timeout, req, cnf);
}
