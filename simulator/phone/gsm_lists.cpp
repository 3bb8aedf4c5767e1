// The GSM radio runs lists: it finds a signal at each step, and every command succeeds.
#include <algorithm>
#include <span>

#include "simulator/phone/gsm.h"

namespace simulator {
namespace {

using namespace modem;

// Fills the entries of the first steps and leaves the rest, and the smaller of steps and kRoom
// keeps it within the arrays. With room for 50, 60 steps fill 50, and 20 steps leave the last 30
// as they were.
template <std::size_t kRoom>
void Hear(std::int32_t (&power)[kRoom], std::int16_t (&samples)[kRoom], std::size_t steps) {
  std::fill_n(power, std::min(steps, kRoom), kReceivedLevel);
  std::fill_n(samples, std::min(steps, kRoom), 1);
}

// Chosen where the result has arrays for two receivers, which then hear the same. Measure can so
// call Hear without knowing which kind its Result has.
template <std::size_t kRoom>
void Hear(std::int32_t (&power)[2][kRoom], std::int16_t (&samples)[2][kRoom], std::size_t steps) {
  for (const int receiver : {0, 1}) Hear(power[receiver], samples[receiver], steps);
}

// Makes the result from the request alone. A calibration that the list doesn't ask for gets an ok
// of 0, and without pl_cal the levels stay zero too.
template <class List, class Result>
std::string Measure(const GsmCall& call) {
  const auto list = call.Data<List>();
  Result result{};
  // A negative step_cnt becomes 0. Turned into a std::size_t, -1 would be huge, and Hear would cut
  // it to kRoom and fill every step.
  if (list.pl_cal)
    Hear(result.PLResult.power, result.PLResult.valid_sample, std::max<int>(list.step_cnt, 0));
  result.PLResult.ok = list.pl_cal;
  result.AfcResult.ok = list.afc_cal;
  return std::string(RadioCall::Bytes(result));
}

// Ties a start command to the Measure that knows its layouts. If it waits, the answer to the start
// has the result; otherwise the result is kept until a command asks for it.
struct DownlinkList {
  GsmOperation start;
  std::string (*measure)(const GsmCall& call);
  bool waits = false;
};
// Request and result types are paired entry by entry: LPM_512P_V3 has a request type of its own,
// but shares the result type of LPM_512P.
constexpr DownlinkList kDownlinkLists[] = {
    {RF_TEST_CMD_START_FDT_DL_WAIT_RESULT_50P, Measure<RFTestCmdDTS_50P, RfTestResultDTS_50P>,
     true},
    {RF_TEST_CMD_START_FDT_DL_WAIT_RESULT_100P, Measure<RFTestCmdDTS_100P, RfTestResultDTS_100P>,
     true},
    {RF_TEST_CMD_START_FDT_DL_WAIT_RESULT_LPM_512P,
     Measure<RFTestCmdDTS_Lpm_512P, RfTestResultDTS_Lpm_512P>, true},
    {RF_TEST_CMD_START_FDT_DL_WAIT_RESULT_LPM_512P_V5,
     Measure<RFTestCmdDTS_Lpm_512P_V5, RFTestResultDTS_Lpm_512P_V5>, true},
    {RF_TEST_CMD_START_FDT_DL_NOT_WAIT_RESULT_50P, Measure<RFTestCmdDTS_50P, RfTestResultDTS_50P>},
    {RF_TEST_CMD_START_FDT_DL_NOT_WAIT_RESULT_LPM_50P,
     Measure<RFTestCmdDTS_Lpm_50P, RfTestResultDTS_Lpm_50P>},
    {RF_TEST_CMD_START_FDT_DL_NOT_WAIT_RESULT_100P,
     Measure<RFTestCmdDTS_100P, RfTestResultDTS_100P>},
    {RF_TEST_CMD_START_FDT_DL_NOT_WAIT_RESULT_LPM_100P,
     Measure<RFTestCmdDTS_Lpm_100P, RfTestResultDTS_Lpm_100P>},
    {RF_TEST_CMD_START_FDT_DL_NOT_WAIT_RESULT_LPM_512P,
     Measure<RFTestCmdDTS_Lpm_512P, RfTestResultDTS_Lpm_512P>},
    {RF_TEST_CMD_START_FDT_DL_NOT_WAIT_RESULT_LPM_512P_V3,
     Measure<RFTestCmdDTS_Lpm_512P_V3, RfTestResultDTS_Lpm_512P>},
    {RF_TEST_CMD_START_FDT_DL_NOT_WAIT_RESULT_LPM_512P_V5,
     Measure<RFTestCmdDTS_Lpm_512P_V5, RFTestResultDTS_Lpm_512P_V5>},
};

bool StartDownlink(GsmCall& call) {
  const auto list =
      std::ranges::find(kDownlinkLists, GsmOperation{call.request.type}, &DownlinkList::start);
  if (list == std::end(kDownlinkLists)) return false;
  if (list->waits) {
    call.told = list->measure(call);
  } else {
    // The result is worked out now, while the request with its list is at hand. AnswerGsmLists
    // fetches it later through ListResult().
    call.StartList(list->measure(call));
    call.confirm.param.ok = 1;
  }
  return true;
}

// The level is a single number in one kind of report and an array in another. With these two
// overloads RunFinalTest can treat both alike.
void Fill(std::uint16_t& level, std::uint16_t value) { level = value; }
void Fill(std::span<std::uint16_t> levels, std::uint16_t value) {
  std::ranges::fill(levels, value);
}

template <class List, class Result>
void RunFinalTest(GsmCall& call) {
  constexpr std::uint16_t kDone = 3, kRxLevel = 50;
  const auto list = call.Data<List>();
  Result result{};
  // The smaller of the count asked for and the room in the list, so that a large cmd_count doesn't
  // lead past its end. Result needs room for as many entries as List.
  const std::uint8_t count = std::min<std::size_t>(
      call.request.param.List_Mode_NSFT_start.cmd_count, std::size(list.param));
  for (int i = 0; i < count; ++i) {
    result.cmd_type[i] = list.param[i].sync.common.cmd_type;
    auto& test = result.report[i].test;
    test.common.status = kDone;
    // Other steps are marked as done too, but their level stays 0.
    if (result.cmd_type[i] == RF_NSFT_MEASURE) Fill(test.RX_level, kRxLevel);
  }
  call.confirm.param.result_List_Mode_NSFT_start.report_count = count;
  // The result goes out at its full size, and report_count says how many of its entries are
  // filled.
  call.Append(result);
}

}  // namespace

bool AnswerGsmLists(GsmCall& call) {
  switch (call.request.type) {
    case RF_TEST_CMD_GET_FDT_RESULT_50P:
    case RF_TEST_CMD_GET_FDT_RESULT_LPM_50P:
    case RF_TEST_CMD_GET_FDT_RESULT_100P:
    case RF_TEST_CMD_GET_FDT_RESULT_LPM_100P:
    case RF_TEST_CMD_GET_FDT_RESULT_EX_BIG_V2:
    case RF_TEST_CMD_GET_FDT_RESULT_LPM_512P_V3:
    case RF_TEST_CMD_GET_FDT_RESULT_LPM_512P_V5:
      // One handling does for all of these, whatever their layout, since the bytes were already
      // laid out when the list was started.
      call.told = call.ListResult().value_or("");
      // The status is 0 with a result, and 1 if there was none.
      call.confirm.param.dts_get_result_status = call.told.empty();
      return true;
    case RF_TEST_CMD_LIST_MODE_NSFT_START:
      RunFinalTest<RfTestCmdListModeNSFT, RfTestResultListModeNSFTParam>(call);
      return true;
    case RF_TEST_CMD_LIST_MODE_NSFT_START_V5:
      RunFinalTest<RfTestCmdListModeNSFTV5, RfTestResultListModeNSFTParamV5>(call);
      return true;
    default:
      return StartDownlink(call);
  }
}

}  // namespace simulator
