// The agent's fast hopping calibration: the steps go out in several messages, then the results
// come.
#include <algorithm>
#include <cstring>

#include "ModemVELK/C2kAgent/agent_call.h"

using namespace c2k;

namespace {

void NoteHeader(AgentCall& call, const FhcHeader& header) {
  call.Note("cmd.ucReqNum=%d", header.total)
      .Note("cmd.ucReqIndex=%d", header.index)
      .Note("cmd.ucReqType=%d", header.type);
}

void SendCommon(AgentCall& call, const FhcHeader& header, const C2K_FHC_COMMON_REQ& common) {
  NoteHeader(call, header);
  call.Show("cmd.commonReq.", &common);
  for (std::size_t i = 0; i < std::size(common.ucVm1); ++i) {
    const auto &vm1 = common.ucVm1[i], &vm2 = common.ucVm2[i];
    const auto& volt = common.usVoltCtrl[i];
    call.Note("cmd.commonReq.ucVm1[%zu][0]=%d, [1]=%d, [2]=%d", i, vm1[0], vm1[1], vm1[2])
        .Note("cmd.commonReq.ucVm2[%zu][0]=%d, [1]=%d, [2]=%d", i, vm2[0], vm2[1], vm2[2])
        .Note(
            "cmd.commonReq.usVoltCtrl[%zu][0]=%d, [1]=%d, [2]=%d, [3]=%d, [4]=%d, [5]=%d, [6]=%d, "
            "[7]=%d",
            i, volt[0], volt[1], volt[2], volt[3], volt[4], volt[5], volt[6], volt[7]);
  }
  FhcCommon request{header, {}};
  static_assert(sizeof request.settings == sizeof common);
  std::memcpy(request.settings, &common, sizeof common);
  call.Send(kFhcRequest, request);
}

FhcTxStep Pack(AgentCall& call, int i, const C2K_FHC_TX_STEP& step) {
  const U8 pa_mode = step.paModeHigh << 4 | (step.paModeLow & 15);
  const FhcTxStep packed{step.ucRetuneInd, {step.band, step.channel}, pa_mode, step.prf,
                         step.paGain,      step.couplerLoss};
  call.Note(
      "cmd.txReq.txFreqSteps[%d].ucRetuneInd=%d, band=%d, channel=%d, ucPaMode=%d(0x%X), sPrf=%d, "
      "sPaGain=%d, sCouplerLoss=%d",
      i, step.ucRetuneInd, step.band, step.channel, pa_mode, pa_mode, packed.prf.count(),
      packed.pa_gain.count(), packed.coupler_loss.count());
  return packed;
}

FhcRxStep Pack(AgentCall& call, int i, const C2K_FHC_RX_STEP& step) {
  const FhcRxStep packed{
      step.ucRetuneInd, {step.band, step.channel}, step.ucLnaMode, step.cellPower};
  call.Note(
      "cmd.rxReq.rxFreqSteps[%d].ucRetuneInd=%d, band=%d, channel=%d, ucLnaMode=%d(0x%X), "
      "sCellPower=%d",
      i, step.ucRetuneInd, step.band, step.channel, step.ucLnaMode, step.ucLnaMode,
      packed.cell_power.count());
  return packed;
}

// `header` is that of the last message sent.
template <class Request, class Step>
void SendSteps(AgentCall& call, FhcHeader* header, FhcRequestType type,
               std::span<const Step> steps) {
  const bool is_tx = type == kFhcTx;
  if (!steps.empty()) {
    call.Note(is_tx ? "fhcReq.txReq.usTxStepNum=%zu" : "fhcReq.rxReq.usRxStepNum=%zu",
              steps.size());
  }
  while (!steps.empty() && !call.failed()) {
    header->type = type;
    ++header->index;
    Request request{};
    request.header = *header;
    request.count = std::min(steps.size(), std::size(request.steps));
    NoteHeader(call, *header);
    call.Note(is_tx ? "cmd.txReq.ucTxStepNum=%d" : "cmd.rxReq.ucRxStepNum=%d", request.count);
    for (int i = 0; i < request.count; ++i) request.steps[i] = Pack(call, i, steps[i]);
    call.Send(kFhcRequest, request);
    steps = steps.subspan(request.count);
  }
}

void Store(AgentCall& call, const FhcTxResults& results, C2K_FHC_CNF* cnf) {
  for (int i = 0; i < results.count && cnf->txResultCount < C2K_FHC_STEPS; ++i) {
    cnf->pdResult[cnf->txResultCount++] = results.detector[i];
    call.Note("rsp.txCnf.sPdResult[%d]=%d", i, results.detector[i].count());
  }
}

void Store(AgentCall& call, const FhcRxResults& results, C2K_FHC_CNF* cnf) {
  if (call.Check(results.count <= std::size(results.main), VELK_FAILED).failed()) return;
  for (int i = 0; i < results.count && cnf->rxResultCount < C2K_FHC_STEPS; ++i) {
    const int next = cnf->rxResultCount++;
    cnf->mainRssi[next] = results.main[i];
    cnf->divRssi[next] = results.diversity[i];
    cnf->temperature[next] = results.temperature[i];
    call.Note("rsp.rxCnf.sMainRssi[%d]=%d, sDivRssi[%d]=%d, cTemperature[%d]=%d", i,
              results.main[i].count(), i, results.diversity[i].count(), i, results.temperature[i]);
  }
}

void CollectResults(AgentCall& call, C2K_FHC_CNF* cnf) {
  cnf->txResultCount = cnf->rxResultCount = 0;
  FhcTxResults results;
  const FhcHeader& header = results.header;
  constexpr int kAny = -1;  // nobody says where the messages begin to count
  for (int next = kAny; !call.Await(kFhcConfirm, &results).failed(); next = header.index + 1) {
    call.Note("rsp.ucCnfNum=%d, rsp.ucCnfIndex=%d, rsp.ucCnfId=%d", header.total, header.index,
              header.type);
    // Behind a lost message, each result would count as that of an earlier step.
    const bool follows = next == kAny || next == header.index;
    if (call.Check(follows, VELK_NO_RESPONSE).failed()) return;
    if (header.type == kFhcTxResults) {
      Store(call, results, cnf);
    } else if (!call.Check(header.type == kFhcRxResults, VELK_NO_RESPONSE).failed()) {
      Store(call, std::bit_cast<FhcRxResults>(results), cnf);
    }
    if (header.index + 1 == header.total) return;
  }
}

}  // namespace

VELK_RESULT VELK_C2K_FhcStart_r(int handle, unsigned ms_timeout, const C2K_FHC_REQ* fhcReq,
                                C2K_FHC_CNF* fhcCnf) {
  AgentCall call(handle, __func__, ms_timeout);
  call.Need(fhcReq != nullptr && fhcCnf != nullptr, "fhcReq==NULL || fhcCnf==NULL")
      .Tell("fhcReq(0x%08lX), fhcCnf(0x%08lX)", AddressOf(fhcReq), AddressOf(fhcCnf));
  if (call.failed()) return call;
  const std::size_t tx_count = fhcReq->txReq.usTxStepNum, rx_count = fhcReq->rxReq.usRxStepNum;
  if (call.Check(std::max(tx_count, rx_count) <= C2K_FHC_STEPS, VELK_INVALID_ARGUMENTS).failed())
    return call;

  // Not always the number of messages that follow, but the one that modems are used to.
  FhcHeader header{kFhcCommon, static_cast<U8>(3 + tx_count / 81 + rx_count / 145), 0};
  call.Forget(kFhcConfirm);
  SendCommon(call, header, fhcReq->commonReq);
  SendSteps<FhcTxSteps>(call, &header, kFhcTx, std::span(fhcReq->txReq.txFreqSteps, tx_count));
  SendSteps<FhcRxSteps>(call, &header, kFhcRx, std::span(fhcReq->rxReq.rxFreqSteps, rx_count));
  call.Then([&] { CollectResults(call, fhcCnf); });
  // More may follow a message that was refused.
  if (call.failed()) call.agent().responses().Expect(kFhcConfirm);
  return call;
}
