#include "ModemVELK/RF/sequencer.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

namespace {

// --- The trace

void PrintBitmap(Exchange& exchange, const std::uint32_t& bitmap) {
  exchange.trace().Info().Print("Change Freq Bitmap:{ Bitmap: %u }", bitmap);
}
void PrintTasStatus(Exchange& exchange, const std::uint16_t& rat_idx) {
  exchange.trace().Info().Print("Force Tas status:{ rat_idx: %u }", rat_idx);
}
void PrintDummy(Exchange& exchange, std::string_view) {
  exchange.trace().Info().Print("Dummy step");
}

// The multi-mode steps have the same types in both radios.
constexpr StepType kSharedSteps[] = {
    {ERF_STEP_FORCE_TAS,
     {6, "MMRfTestCmdForceTasStateV7"},
     Printed<std::uint16_t, PrintTasStatus>()},
    {.type = ERF_STEP_RX_TRIGGER_REPORT,
     .triggered_result = Shown<MMRfTestCmd_EnRxTrigger_CnfParam>()},
};

StepType StepOf(const Sequencer& radio, std::uint16_t type) {
  if (type == radio.change_frequency)
    return {type, Printed<std::uint32_t, PrintBitmap>(), {}, {.print = PrintDummy}};
  for (const auto steps : {radio.steps, std::span<const StepType>(kSharedSteps)}) {
    const auto step = std::ranges::find(steps, type, &StepType::type);
    if (step != steps.end()) return *step;
  }
  return {type};
}

// False for a block that has no way to be shown.
bool Show(Exchange& exchange, const StepBlock& block, std::string_view list, std::size_t offset) {
  if (block.print == nullptr && block.name.empty()) return false;
  const std::string_view bytes = list.substr(std::min(offset, list.size()), block.size);
  if (bytes.size() < block.size) {
    exchange.trace().Warning().Print("%zu bytes at %zu lie outside of the list", block.size,
                                     offset);
  } else if (block.print != nullptr) {
    block.print(exchange, bytes);
  } else {
    exchange.TraceStructure(bytes, {block.name});
  }
  return true;
}

// Those of the counted units that are there.
template <class Unit>
std::vector<Unit> UnitsOf(std::string_view list, std::size_t count) {
  std::vector<Unit> units(std::min(count, list.size() / sizeof(Unit)));
  list.copy(reinterpret_cast<char*>(units.data()), units.size() * sizeof(Unit));
  return units;
}

void PrintSfftListModeReqBuffer(Exchange& exchange, const Sequencer& radio, std::string_view list,
                                std::size_t count) {
  const auto line = exchange.trace().Info();
  if (!line) return;
  for (unsigned i = 0; const auto& unit : UnitsOf<RfSequencerRequestUnit>(list, count)) {
    line.Print(
        "%s_SEQUENCER_CMD_LINE_REQ_PDU_UNIT_T:{ Index: %u, Type: %u, Time: %u, ParamMemOffset: %u, "
        "PduMemOffset: %u }",
        radio.prefix, i++, unit.Type, unit.Time, unit.ParamMemOffset, unit.PduMemOffset);
    Show(exchange, StepOf(radio, unit.Type).parameters, list, unit.ParamMemOffset);
  }
}

// Calls show(index, offset of the result) behind each unit's line.
template <class ShowResult>
void PrintConfirmUnits(const Exchange& exchange, const Sequencer& radio, std::uint16_t count,
                       ShowResult show) {
  const auto line = exchange.trace().Info();
  line.Print("%sCmd_Sfft_List_CnfParam:{ CnfPduUnitCount: %u }", radio.prefix, count);
  for (std::size_t i = 0;
       const auto& unit : UnitsOf<RfSequencerConfirmUnit>(exchange.answer().payload(), count)) {
    line.Print(
        "%s_SEQUENCER_CMD_LINE_CNF_PDU_UNIT_T:{ Index: %u, Result: %u, ParamMemOffset: %u, "
        "PduMemOffset: %u }",
        radio.prefix, unit.Index, unit.Result, unit.ParamMemOffset, unit.PduMemOffset);
    show(i++, unit.ParamMemOffset);
  }
}

void PrintSfftListModeCnfBuffer(Exchange& exchange, const Sequencer& radio, std::string_view list,
                                std::uint16_t count) {
  if (!exchange.trace().Info()) return;
  const auto steps = UnitsOf<RfSequencerRequestUnit>(list, count);
  PrintConfirmUnits(exchange, radio, count, [&](std::size_t i, std::size_t offset) {
    if (i < steps.size())
      Show(exchange, StepOf(radio, steps[i].Type).result, exchange.answer().payload(), offset);
  });
}

void PrintSfftRxTriggerListModeCnfBuffer(Exchange& exchange, const Sequencer& radio,
                                         std::span<const std::uint16_t> types,
                                         std::uint16_t count) {
  if (types.size() != count) {
    return exchange.trace().Error().Print("%s:{ Req: %zu, Cnf: %u }", radio.mismatch, types.size(),
                                          count);
  }
  if (!exchange.trace().Info()) return;
  PrintConfirmUnits(exchange, radio, count, [&](std::size_t i, std::size_t offset) {
    if (!Show(exchange, StepOf(radio, types[i]).triggered_result, exchange.answer().payload(),
              offset)) {
      exchange.trace().Info().Print("Unknown step");
    }
  });
}

// --- The exchanges

Message ForList(Message message) {
  message.failure = "Transaction send command return fail";
  return message;
}

// Nothing when the caller's pointer and length make no list.
std::optional<std::string_view> ListOf(const void* pdu, int length) {
  if (length < 0 || (pdu == nullptr && length > 0)) return {};
  return std::string_view(static_cast<const char*>(pdu), length);
}

VELK_RESULT CopyReport(const Exchange& exchange, void* cnf_pdu, int cnf_pdu_len) {
  const std::string_view report = exchange.answer().payload();
  if (std::cmp_less(cnf_pdu_len, report.size())) {
    exchange.trace().Info().Print(
        "Peer buffer size incorrect, expect size:(%d), confirm size:(%zu)", cnf_pdu_len,
        report.size());
    return VELK_FAILED;
  }
  report.copy(static_cast<char*>(cnf_pdu), report.size());
  return VELK_SUCCESS;
}

VELK_RESULT CheckReportCount(const Exchange& exchange, const RfSequencerList* req,
                             const RfSequencerReport* cnf) {
  const auto line = exchange.trace().Info();
  line.Print("Expected confirm report count:(%u), DUT return confirm report count:(%u)",
             req->cmdline_req_cnt, cnf->cmdline_rpt_cnt);
  if (req->cmdline_req_cnt == cnf->cmdline_rpt_cnt) return VELK_SUCCESS;
  line.Print("Report count incorrect !! Number not matched !!");
  return VELK_FAILED;
}

VELK_RESULT CheckWindow(const Exchange& exchange, const MMRfTestCmd_EnRxTrigger_CnfParam* cnf) {
  const auto line = exchange.trace().Info();
  if (cnf->rx_trigger_stage == MMTST_RX_TRIGGER_STAGE_WIN_ON &&
      cnf->rx_trigger_result == MMTST_RX_TRIGGER_CNF_WIN_ON_PASS) {
    line.Print("Open Rx window success, Return code:(%u)", cnf->rx_trigger_result);
    return VELK_SUCCESS;
  }
  line.Print("Open Rx window failed, Stage code:(%u), return code:(%u)", cnf->rx_trigger_stage,
             cnf->rx_trigger_result);
  return VELK_FAILED;
}

}  // namespace

VELK_RESULT RunList(const CVELKFunLogSentry& call, const Sequencer& radio, std::uint32_t ms_timeout,
                    const RfSequencerList* req, const void* req_pdu, int req_pdu_len,
                    RfSequencerReport* cnf, void* cnf_pdu, int cnf_pdu_len) {
  const auto list = ListOf(req_pdu, req_pdu_len);
  return Exchange(call, ForList(radio.start))
      .Need(cnf, cnf_pdu)
      .Require(list && cnf_pdu_len >= 0)
      .PutParam(req, {radio.list})
      .Then([&](Exchange& exchange) {
        PrintSfftListModeReqBuffer(exchange, radio, *list, req->cmdline_req_cnt);
      })
      .PutPeerBytes(list.value_or(""))
      .Wait(Effective(ms_timeout))
      .GetParam(cnf)
      .Then(CheckReportCount, req, cnf)
      // Before the copy: the caller may have one buffer for the list and its report.
      .Then([&](Exchange& exchange) {
        PrintSfftListModeCnfBuffer(exchange, radio, *list, cnf->cmdline_rpt_cnt);
      })
      .Then(CopyReport, cnf_pdu, cnf_pdu_len);
}

VELK_RESULT StartTriggeredList(const CVELKFunLogSentry& call, const Sequencer& radio,
                               std::uint32_t ms_timeout, const RfTriggeredList* req,
                               const void* req_pdu, int req_pdu_len,
                               MMRfTestCmd_EnRxTrigger_CnfParam* cnf) {
  const auto list = ListOf(req_pdu, req_pdu_len);
  return Exchange(call, ForList(radio.trigger))
      .Need(cnf)
      .Require(list.has_value())
      .PutParam(req, {radio.triggered_list})
      .Then([&](Exchange& exchange) {
        PrintSfftListModeReqBuffer(exchange, radio, *list,
                                   req->cmdline_list_mode_cmd.cmdline_req_cnt);
      })
      .PutPeerBytes(list.value_or(""))
      .Wait(Effective(ms_timeout))
      .GetParam(cnf)
      .Then(CheckWindow, cnf);
}

VELK_RESULT QueryListReport(const CVELKFunLogSentry& call, const Sequencer& radio,
                            std::uint32_t ms_timeout, std::span<const std::uint16_t> step_types,
                            RfSequencerReport* cnf, void* cnf_pdu, int cnf_pdu_len) {
  return Exchange(call, ForList(radio.query))
      .Need(cnf, cnf_pdu)
      .Require(cnf_pdu_len >= 0 && (step_types.data() != nullptr || step_types.empty()))
      .PutParam()
      .Wait(Effective(ms_timeout))
      .GetParam(cnf)
      .Then([=](const Exchange& exchange) {
        exchange.trace().Info().Print("DUT return confirm report count:(%u)", cnf->cmdline_rpt_cnt);
      })
      .Then(CopyReport, cnf_pdu, cnf_pdu_len)
      .Then([&](Exchange& exchange) {
        PrintSfftRxTriggerListModeCnfBuffer(exchange, radio, step_types, cnf->cmdline_rpt_cnt);
      });
}
