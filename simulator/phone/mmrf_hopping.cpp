// The multi-mode radio runs a hopping plan: it reports on each block, with the same level
// everywhere.
#include <numeric>
#include <string>

#include "simulator/phone/front_end.h"
#include "simulator/phone/mmrf.h"

namespace simulator::mmrf {
namespace {

std::string Levels(std::size_t size) {
  std::string levels;
  while (levels.size() < std::min<std::size_t>(size, MMTST_MAX_PEER_BUF_SIZE))
    levels += Raw(kReceivedLevel);
  return levels;
}

std::size_t Sum(std::span<const std::uint8_t> counts) {
  return std::accumulate(counts.begin(), counts.end(), std::size_t{0});
}

template <class Param, class Told>
void RunRoutes(Phone&, const Message& request, Message* answer) {
  const auto plan = ParamOf<Param>(request);
  Told told{};
  told.status = 1;
  std::string data;
  const auto run = [&](auto entry, std::size_t block_size) {
    entry.raw_data_offset = data.size();
    data += Levels(Sum(First(entry.blk_cnt_by_route, entry.route_cnt)) * block_size);
    return entry;
  };
  told.tx_data = run(plan.tx_data, sizeof(MMTST_FHC_RPT_TX_SC_1X_BLK_T));
  told.rx_sc_2x_data = run(plan.rx_sc_2x_data, sizeof(MMTST_FHC_RPT_RX_SC_2X_BLK_T));
  told.rx_gbg_2x_data = run(plan.rx_gbg_2x_data, sizeof(MMTST_FHC_RPT_RX_GBG_2X_BLK_T));
  Tell(answer, Raw(told), data);
}

// It takes each block to have one frequency.
void RunAnchors(Phone&, const Message& request, Message* answer) {
  const auto plan = ParamOf<modem::MMRfTestCmd_EnFhcAnchorCal_ReqParam>(request);
  modem::MMRfTestCmd_EnFhcAnchorCal_CnfParam told{};
  told.status = 1;
  std::string data;
  const auto run = [&](const MMTST_FHC_ANCHOR_REQ_ENTRY_T& asked, std::size_t record_size) {
    MMTST_FHC_ANCHOR_CNF_ENTRY_T entry{
        asked.cal_cnt, {}, {}, static_cast<std::uint16_t>(data.size())};
    std::ranges::copy(asked.blk_cnt_by_srx_idx, entry.blk_cnt_by_srx_idx);
    std::ranges::fill(entry.freq_num, 1);
    data += Levels(Sum(First(asked.blk_cnt_by_srx_idx, asked.cal_cnt)) * record_size);
    return entry;
  };
  told.tx_sc_1x_data = run(plan.tx_sc_1x_data, sizeof(MMTST_FHC_ANCHOR_CAL_RPT_TX_SC_1X_BLK_T));
  told.rx_sc_2x_data = run(plan.rx_sc_2x_data, sizeof(MMTST_FHC_ANCHOR_CAL_RPT_RX_SC_2X_BLK_T));
  told.rx_gbg_2x_data = run(plan.rx_gbg_2x_data, sizeof(MMTST_FHC_ANCHOR_CAL_RPT_RX_GBG_2X_BLK_T));
  Tell(answer, Raw(told), data);
}

void RunCouplers(Phone&, const Message& request, Message* answer) {
  const auto plan = ParamOf<modem::MMRfTestCmd_EnMulticplCal_ReqParam>(request);
  modem::MMRfTestCmd_EnMulticplCal_CnfParam told{1, "", plan.extra_cpl_num, {}, {}};
  std::ranges::copy(plan.blk_num, told.blk_num);
  std::ranges::copy(plan.blk_num, told.freq_num);
  const std::size_t reports = Sum(First(plan.blk_num, plan.extra_cpl_num));
  Tell(answer, Raw(told), Levels(reports * sizeof(MMTST_FHC_ANCHOR_CAL_RPT_TX_SC_1X_T)));
}

// V9 reports one element for each step of the verify sequence, also later.
void ReportOnSteps(Phone& phone, const Message&, Message* answer) {
  constexpr std::size_t kBodies[] = {92, 92, 80, 48, 48, 16, 172, 172, 172, 80};  // by type
  const std::string& steps = phone.mmrf_data["steps"];
  MMRfTestCmd_EnFhcSxOffsetCal_CnfParam told{1, "", 0};
  std::string report;
  for (std::size_t at = 0; at < steps.size(); at += sizeof(MMTST_VELK_VERIFY_SEQ_T)) {
    const auto type = RecordAt<std::uint32_t>(steps, at);
    report += Raw(type) + Levels(type < std::size(kBodies) ? kBodies[type] : 0);
    ++told.elm_raw_cnt;
  }
  Tell(answer, Raw(told), report);
}

void KeepSteps(Phone& phone, const Message& request, Message*) {
  const std::size_t steps = ParamOf<MMRfTestCmd_EnFhcSxOffsetCal_ReqParam>(request).verify_seq_cnt;
  phone.mmrf_data["steps"] = request.Payload().substr(0, steps * sizeof(MMTST_VELK_VERIFY_SEQ_T));
}

void RunSteps(Phone& phone, const Message& request, Message* answer) {
  KeepSteps(phone, request, answer);
  ReportOnSteps(phone, request, answer);
}

constexpr Command kCommands[] = {
    {MMRF_TEST_CMD_EN_FHC,
     RunRoutes<modem::MMRfTestCmd_EN_StartFHCV7, modem::MMRfTestResult_EN_StartFHCV7>},
    {MMRF_TEST_CMD_EN_FHC_V7_2,
     RunRoutes<modem::MMRfTestCmd_EN_StartFHCV7_2, modem::MMRfTestResult_EN_StartFHCV7_2>},
    {MMRF_TEST_CMD_EN_FHC_ANCHOR_CAL_V8, RunAnchors},
    {MMRF_TEST_CMD_EN_MULTI_CPL_CAL, RunCouplers},
    {MMRF_TEST_CMD_EN_FHC_TAS_SX_OFFSET_CAL_V9, RunSteps},
    {kMmrfRxTriggerFhc, KeepSteps},
    {kMmrfRxTriggerFhcGetReport, ReportOnSteps},
};

}  // namespace

std::span<const Command> HoppingCommands() { return kCommands; }

}  // namespace simulator::mmrf
