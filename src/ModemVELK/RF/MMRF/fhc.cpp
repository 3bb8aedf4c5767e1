// Fast hopping calibration of V7 and V8. The three forms differ in their records, not in their
// steps.
#include <algorithm>
#include <array>
#include <numeric>
#include <string>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/MMRF/transaction.h"
#include "messages/modem/rf_mmrf_blocks.h"

namespace {

// --- An entry counts routes, or in the anchor calibration items, and the blocks of each.

template <class Entry>
auto& CountOf(Entry& entry) {
  if constexpr (requires { entry.route_cnt; }) {
    return entry.route_cnt;
  } else {
    return entry.cal_cnt;
  }
}

template <class Entry>
auto& BlockCountsOf(Entry& entry) {
  if constexpr (requires { entry.route_cnt; }) {
    return entry.blk_cnt_by_route;
  } else {
    return entry.blk_cnt_by_srx_idx;
  }
}

// The records that it announces: a block each, or a frequency of a block where it counts those.
template <class Entry>
std::size_t TotalOf(const Entry& entry) {
  const auto blocks = UpTo(BlockCountsOf(entry), CountOf(entry));
  if constexpr (requires { entry.freq_num; }) {
    return std::inner_product(blocks.begin(), blocks.end(), entry.freq_num, std::size_t{0});
  } else {
    return std::accumulate(blocks.begin(), blocks.end(), std::size_t{0});
  }
}

template <class Entry>
bool IsWithinItsTable(const Entry& entry) {
  return CountOf(entry) <= std::size(BlockCountsOf(entry));
}

// Only what is counted.
template <class Entry>
void CopyEntry(const Entry& from, Entry* to) {
  CountOf(*to) = CountOf(from);
  std::ranges::copy(UpTo(BlockCountsOf(from), CountOf(from)), BlockCountsOf(*to));
  if constexpr (requires { from.freq_num; }) {
    std::ranges::copy(UpTo(from.freq_num, CountOf(from)), to->freq_num);
  }
  to->raw_data_offset = from.raw_data_offset;
}

// --- The three groups

constexpr const char* kGroupNames[] = {"TX SC 1x", "RX SC 2x", "RX GBG 2x"};
constexpr const char* kGroupPaths[] = {"param.en_startFHCV7.tx_data",
                                       "param.en_startFHCV7.rx_sc_2x_data",
                                       "param.en_startFHCV7.rx_gbg_2x_data"};

template <class Record>
auto EntriesOf(Record& record) {
  if constexpr (requires { record.tx_data; }) {
    return std::array{&record.tx_data, &record.rx_sc_2x_data, &record.rx_gbg_2x_data};
  } else {
    return std::array{&record.tx_sc_1x_data, &record.rx_sc_2x_data, &record.rx_gbg_2x_data};
  }
}

// Calls visit(group, blocks).
template <class Record, class Visit>
void ForEachGroup(Record& record, Visit visit) {
  visit(0, record.tx_blk);
  visit(1, record.rx_sc_2x_blk);
  visit(2, record.rx_gbg_2x_blk);
}

template <class Record>
void TraceGroups(Exchange& exchange, const char* what, const Record& record) {
  constexpr char kDashes[] = "------------------------------";
  const auto line = exchange.trace().Info();
  ForEachGroup(record, [&](int group, const auto& blocks) {
    const auto& entry = *EntriesOf(record)[group];
    if constexpr (requires { entry.freq_num; }) {
      line.Print("%s%s %s Start, total freq count = %zu %s", kDashes, kGroupNames[group], what,
                 TotalOf(entry), kDashes);
    } else {
      line.Print("%s%s %s Start%s", kDashes, kGroupNames[group], what, kDashes);
    }
    exchange.TraceStructure(UpTo(blocks, TotalOf(entry)));
    line.Print("%s%s %s End%s", kDashes, kGroupNames[group], what, kDashes);
  });
}

// --- The plan

// V7_2 has no limit but that of a message, and reports that as it does all failures of its
// exchange.
enum class Limit { kPeerBuffer, kMessage };

// The blocks become the data, and `param` says where they are.
template <class Plan, class Param>
Exchange& PutPlan(Exchange& exchange, const Plan& plan, Limit limit, Param* param) {
  Clear(param);
  param->rat = plan.rat;
  param->switch_time = plan.switch_time;
  param->tx_rx_switch_time = plan.tx_rx_switch_time;
  param->rx_instrument_meas_start_offset = plan.rx_instrument_meas_start_offset;

  const auto planned = EntriesOf(plan);
  const auto sent = EntriesOf(*param);
  std::size_t size = 0;
  ForEachGroup(plan, [&](int group, const auto& blocks) {
    exchange.Require(IsWithinItsTable(*planned[group]));
    size += TotalOf(*planned[group]) * sizeof blocks[0];
  });
  return exchange
      .PutData([&](RequestData& data) {
        if (limit == Limit::kPeerBuffer && ExceedsPeerBuffer(exchange, size))
          data.Fail(VELK_INTERNAL_DB_ERROR);
        if (size > kLongestData) data.Fail(VELK_COMMUNICATION_ERROR);
        ForEachGroup(plan, [&](int group, const auto& blocks) {
          CopyEntry(*planned[group], sent[group]);
          sent[group]->raw_data_offset = data.AppendBytes(blocks, TotalOf(*planned[group]));
        });
      })
      .Then([&] { TraceGroups(exchange, "Command", plan); });
}

// --- The report

template <class Told, class Report>
VELK_RESULT ReadReport(Exchange& exchange, const Told& told, Report* report) {
  const auto entries = EntriesOf(told);
  return exchange
      .GetData([&](AnswerData& data) {
        ForEachGroup(*report, [&](int group, auto& blocks) {
          if (!IsWithinItsTable(*entries[group])) data.Fail(VELK_FAILED);
          data.Slice(entries[group]->raw_data_offset, TotalOf(*entries[group]), blocks);
        });
      })
      .Then([&] {
        for (int group = 0; group < 3; ++group)
          CopyEntry(*entries[group], EntriesOf(*report)[group]);
        TraceGroups(exchange, "Report", *report);
      });
}

template <class Told>
VELK_RESULT Refused(const Exchange& exchange, const Told& told) {
  exchange.trace().Info().Print("set ini status code: %s",
                                FieldText(told.set_ini_status_code).c_str());
  return VELK_FAILED;
}

template <class Told>
bool HasRun(const Exchange& exchange, const Told& told) {
  exchange.trace().Info().Print("Start FHC V7 status: %s",
                                told.status != 0 ? "Successful" : "Failed");
  return told.status != 0;
}

bool HasRun(const Exchange& exchange, const modem::MMRfTestCmd_EnFhcAnchorCal_CnfParam& told) {
  exchange.trace().Info().Print("Start FHC V8 status: %d, %s", told.status,
                                told.status == 1 ? "Successful" : "Failed");
  return told.status == 1;
}

// --- By names (V7), and as they are

void PutPlanV7(Exchange& exchange, const MMRfTestCmd_EN_StartFHCV7* plan) {
  modem::MMRfTestCmd_EN_StartFHCV7 param;
  PutPlan(exchange, *plan, Limit::kPeerBuffer, &param)
      .Put("param.en_startFHCV7.rat", param.rat)
      .Put("param.en_startFHCV7.switch_time", param.switch_time)
      .Put("param.en_startFHCV7.tx_rx_switch_time", param.tx_rx_switch_time)
      .Put("param.en_startFHCV7.rx_instrument_meas_start_offset",
           param.rx_instrument_meas_start_offset);
  for (int group = 0; group < 3; ++group) exchange.Put(kGroupPaths[group], EntriesOf(param)[group]);
}

VELK_RESULT GetEN_StartFHCV7ConfirmMessageHandler(Exchange& exchange,
                                                  MMRfTestResult_EN_StartFHCV7* report) {
  modem::MMRfTestResult_EN_StartFHCV7 told{};
  if (exchange.Get("param.en_startFHCV7.status", &told.status)) return exchange;
  if (!HasRun(exchange, told)) {
    if (exchange.Get("param.en_startFHCV7.set_ini_status_code", &told.set_ini_status_code))
      return exchange;
    return Refused(exchange, told);
  }
  for (int group = 0; group < 3; ++group) exchange.Get(kGroupPaths[group], EntriesOf(told)[group]);
  return ReadReport(exchange, told, report);
}

template <class Param, class Told, class Plan, class Report>
VELK_RESULT Hop(const CVELKFunLogSentry& call, std::uint32_t ms_timeout, std::uint32_t code,
                Limit limit, const Plan* plan, Report* report) {
  Message message = VELK_MMRF_TRANSACTION(code);
  message.peer_too_long = VELK_COMMUNICATION_ERROR;
  return Exchange(call, message).Need(plan, report).Then([&](Exchange& exchange) -> VELK_RESULT {
    Param param;
    if (PutPlan(exchange, *plan, limit, &param)) return exchange;
    if (exchange.PutParam(&param).Wait(Effective(ms_timeout))) return VELK_COMMUNICATION_ERROR;
    Told told;
    exchange.GetParam(Padded(&told, 0));
    if (!HasRun(exchange, told)) return Refused(exchange, told);
    if (exchange.answer().payload().empty()) {
      exchange.trace().Error().Print("%s(): Get DUT confirmation failed!", exchange.function());
      return VELK_FAILED;
    }
    constexpr std::size_t kRead = offsetof(Told, rx_gbg_2x_data) + sizeof told.rx_gbg_2x_data;
    if (exchange.answer().param().size() < kRead) return RefuseParam(exchange, kRead);
    return ReadReport(exchange, told, report);
  });
}

}  // namespace

VELK_RESULT VELK_MMRf_EN_FHC_V7_r(int handle, uint32_t ms_timeout,
                                  const MMRfTestCmd_EN_StartFHCV7* req,
                                  MMRfTestResult_EN_StartFHCV7* cnf) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_EN_FHC,
                              "VELK_MMRFCMD_CNF::GetEN_StartFHCV7ConfirmMessageHandler"))
      .Need(req, cnf)
      .Then(PutPlanV7, req)
      .Wait(Effective(ms_timeout))
      .Then(GetEN_StartFHCV7ConfirmMessageHandler, cnf);
}

VELK_RESULT VELK_MMRf_EN_FHC_V7_2_r(int handle, uint32_t ms_timeout,
                                    const MMRfTestCmd_EN_StartFHCV7_2* req,
                                    MMRfTestResult_EN_StartFHCV7_2* cnf) {
  return Hop<modem::MMRfTestCmd_EN_StartFHCV7_2, modem::MMRfTestResult_EN_StartFHCV7_2>(
      {handle, __func__}, ms_timeout, MMRF_TEST_CMD_EN_FHC_V7_2, Limit::kMessage, req, cnf);
}

VELK_RESULT VELK_MMRf_EN_FHC_ANCHOR_CAL_V8_r(int handle, uint32_t ms_timeout,
                                             const MMRfTestCmd_EN_StartFHCV8* req,
                                             MMRfTestResult_EN_StartFHCV8* cnf) {
  return Hop<modem::MMRfTestCmd_EnFhcAnchorCal_ReqParam,
             modem::MMRfTestCmd_EnFhcAnchorCal_CnfParam>({handle, __func__}, ms_timeout,
                                                         MMRF_TEST_CMD_EN_FHC_ANCHOR_CAL_V8,
                                                         Limit::kPeerBuffer, req, cnf);
}

VELK_RESULT VELK_MMRf_EnGetPaPdTempComp_V7_r(int handle, uint32_t ms_timeout,
                                             const MMRfTestResultBlockNumReq* req,
                                             MMRfTestResultGetFhcPaPdTempCompArray* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(kMmrfGetPaPdTempComp))
      .Require(req && cnf && req->block_num >= 0 && req->block_num <= std::ssize(cnf->blk))
      .PutParam()
      .Wait(Effective(ms_timeout))
      .Then([&](Exchange& exchange) {
        Clear(cnf);
        GetCounted(exchange, cnf->blk, req->block_num);
      });
}
