// The NR radio's lists of steps with millimetre waves.
#include <cstring>
#include <vector>

#include "CommonUtility/hex_dump.h"
#include "ModemVELK/RF/NR/nrf.h"

namespace {

using Step = NL1TST_FR2_SFFT_ReqPdu;
using Report = NL1TST_FR2_SFFT_CnfPdu;

constexpr std::uint8_t kSensitivityMode = 7;  // of a reception

void PrintBuffer(const HandleTrace::Line& line, std::span<const Report> reports) {
  line.Print(": print buffer[%zu]: \n%s", reports.size_bytes(),
             PortableHexDumpToString(reports.data(), reports.size_bytes()).c_str());
}

// The members of a step's report in the trace, when its test succeeded and when not.
struct ReportForm {
  const char* good;
  const char* bad;
};

// Shows the steps, as if each were forced. Answers the forms of those that report.
std::vector<ReportForm> TraceSteps(Exchange& exchange, std::string_view steps) {
  std::vector<ReportForm> forms;
  for (; !steps.empty(); steps.remove_prefix(sizeof(Step))) {
    Step step;  // the caller's needn't be aligned
    std::memcpy(&step, steps.data(), sizeof step);
    UnionMembers members{""};
    if (step.type == NRF_FR2_STEP_PUSCH_TX) {
      const auto& tx = step.param.fr2PuschTxReq.puschTxInput.forcePuschTxReq;
      members = {"fr2PuschTxReq", "forcePuschTxReq", NRF_GetFr2ScsEnumName(tx.scs)};
      forms.push_back({"Fr2PuschTxCnf", "Fr2PuschTxCnf"});
    } else if (step.type == NRF_FR2_STEP_MIX_RX) {
      const auto& rx = step.param.fr2MixRxReq;
      members = {"fr2MixRxReq", "forceRsrpRsrqCmd",
                 NRF_GetFr2ScsEnumName(rx.mixRxInput.forceRsrpRsrqCmd.scs)};
      forms.push_back({rx.startMixRxOpMode == kSensitivityMode ? "Fr2SensQCnf" : "Fr2MixRxRptCnf",
                       "Fr2MixRxCnf"});
    } else if (step.type == NRF_FR2_STEP_TX_CFG_UPDATE) {
      members = {"fr2TXcfgupdateReq"};
    }
    exchange.TraceStructure(&step, {.members = [&] { return members; }});
  }
  return forms;
}

void TraceReports(Exchange& exchange, std::span<const Report> reports,
                  std::vector<ReportForm> forms) {
  const auto line = exchange.trace().Info();
  if (!line) return;
  PrintBuffer(line, reports);
  forms.resize(reports.size(), {"", ""});
  for (std::size_t i = 0; i < reports.size(); ++i) {
    const char* const member = reports[i].test_result == 1 ? forms[i].good : forms[i].bad;
    exchange.TraceStructure(&reports[i], {.members = [=] { return UnionMembers{member}; }});
    PrintBuffer(line, reports.subspan(i, 1));
  }
}

VELK_RESULT ReadReports(Exchange& exchange, std::span<Report> reports) {
  std::uint32_t count;
  if (exchange.GetParam(&count) != VELK_SUCCESS) return exchange;
  const auto line = exchange.trace().Info();
  if (count != reports.size()) {
    line.Print("%s(): dut cnf size(%u) != expected cnf size", exchange.function(), count);
    return VELK_FAILED;
  }
  line.Print("cnfCount(%u), peer buffer sizr(%zu), expected size(%zu)", count,
             exchange.answer().payload().size(), reports.size_bytes());
  return exchange.GetData([&](AnswerData& data) { data.Slice(0, count, reports); });
}

}  // namespace

VELK_RESULT VELK_NRf_FR2_SFFT_List_mode_r(int handle, uint32_t ms_timeout,
                                          const NL1TST_FR2_SFFT_ReqParam* req, const void* steps,
                                          uint32_t expected_reports,
                                          NL1TST_FR2_SFFT_CnfPdu* reports) {
  const std::span room(reports, expected_reports);
  std::vector<ReportForm> forms;
  return Exchange(handle, __func__, VELK_NRF_TRANSACTION(kNrfFr2List))
      .Need(req, reports)
      .Then([&](Exchange& exchange) -> VELK_RESULT {
        if (req->step_count < 0 || (req->step_count > 0 && steps == nullptr))
          return exchange.Require(false);
        const std::size_t count = req->step_count;
        const std::string_view bytes(static_cast<const char*>(steps), count * sizeof(Step));
        exchange.NeedOurLayout({.name = StructNameOf<Step>(), .count = count});
        if (exchange.PutPeerBytes(bytes) == VELK_SUCCESS && exchange.trace().Info())
          forms = TraceSteps(exchange, bytes);
        return exchange;
      })
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .Then(ReadReports, room)
      .Then(TraceReports, room, forms);
}

VELK_RESULT VELK_NRf_FR2_SFFT_List_Mode_Set_timing_r(int handle, uint32_t ms_timeout,
                                                     const NL1TST_FR2_Listmode_Timing* timing) {
  return VELK_NRf_SendCommandInternal({handle, __func__}, ms_timeout, kNrfFr2ListTiming, timing);
}
