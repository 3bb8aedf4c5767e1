#include "simulator/phone/radio_call.h"

#include "velk/lte/mixed_rx.h"
#include "velk/nr/rx.h"
#include "velk/rf_sequencer.h"

namespace simulator {
namespace {

// No other step's result is larger than that of a test of sensitivity.
std::size_t ResultSize(std::uint16_t type) {
  if (type == ERF_STEP_MIX_RX_REPORT) return sizeof(ERfTestResultGetMixRxRpt_CaMode_V5);
  if (type == NRF_STEP_MIX_RX) return sizeof(NRfTestResult_StartMixRxWithReport_CnfParam);
  return sizeof(NL1TSTCmd_SensitivityQuery_V9_CnfParam);
}

// The count of the steps that are there, then a unit for each and their results.
std::string ReportOf(const RadioCall& call, std::uint16_t steps) {
  const std::size_t there = call.request.Payload().size() / sizeof(RfSequencerRequestUnit);
  const auto count = static_cast<std::uint16_t>(std::min<std::size_t>({steps, there, 250}));
  std::string units, results;
  for (std::uint16_t i = 0; i < count; ++i) {
    const auto step = call.Data<RfSequencerRequestUnit>(i * sizeof(RfSequencerRequestUnit));
    const auto offset =
        static_cast<std::uint16_t>(count * sizeof(RfSequencerConfirmUnit) + results.size());
    units += call.Bytes(RfSequencerConfirmUnit{i, 1, offset, 0});
    results.append(ResultSize(step.Type), '\0');
  }
  return std::string(call.Bytes(count)) + units + results;
}

void Report(const RadioCall& call, std::string_view report) {
  call.Tell(call.From<RfSequencerReport>(report));
  if (report.size() > sizeof(RfSequencerReport))
    call.SendBytes(report.substr(sizeof(RfSequencerReport)));
}

}  // namespace

void RunList(const RadioCall& call, std::uint16_t steps) { Report(call, ReportOf(call, steps)); }

void RunTriggeredList(const RadioCall& call, std::uint16_t steps) {
  call.Setting("triggered list", call.request.Id()) = ReportOf(call, steps);
  call.Tell(MMRfTestCmd_EnRxTrigger_CnfParam{MMTST_RX_TRIGGER_STAGE_WIN_ON,
                                             MMTST_RX_TRIGGER_CNF_WIN_ON_PASS, 0, 0});
}

void ReportTriggeredList(const RadioCall& call) {
  Report(call, call.Setting("triggered list", call.request.Id()));
}

}  // namespace simulator
