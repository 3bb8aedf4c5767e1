// The multi-mode CDMA2000 commands for the non-signalling test and fast hopping calibration.
#include <algorithm>

#include "ModemVELK/C2kAgent/multimode_call.h"

using namespace c2k;
using namespace c2k::multimode;

VELK_RESULT VELK_MMC2K_NsftEnterTestMode_r(int handle, unsigned ms_timeout,
                                           const MMC2K_WORD_REQ* req, uint32_t* status) {
  return MultiModeCall(handle, __func__, ms_timeout)
      .Pass(kNsftEnterTestMode, req, status)
      .ShowNumber("status", status);
}

VELK_RESULT VELK_MMC2K_NsftExitTestMode_r(int handle, unsigned ms_timeout,
                                          const MMC2K_WORD_REQ* req, uint32_t* status) {
  return MultiModeCall(handle, __func__, ms_timeout)
      .Pass(kNsftExitTestMode, req, status)
      .ShowNumber("status", status);
}

VELK_RESULT VELK_MMC2K_NsftPowerUp_r(int handle, unsigned ms_timeout,
                                     const MMC2K_NSFT_POWER_UP_REQ* req, uint32_t* status) {
  return MultiModeCall(handle, __func__, ms_timeout)
      .Pass(kNsftPowerUp, req, status)
      .ShowNumber("status", status);
}

VELK_RESULT VELK_MMC2K_NsftGetFer_r(int handle, unsigned ms_timeout, const MMC2K_NSFT_FER_REQ* req,
                                    MMC2K_NSFT_FER_CNF* cnf) {
  return MultiModeCall(handle, __func__, ms_timeout).Pass(kNsftGetFer, req, cnf);
}

VELK_RESULT VELK_MMC2K_NsftSetTxPower_r(int handle, unsigned ms_timeout,
                                        const MMC2K_NSFT_TX_POWER_REQ* req, uint32_t* status) {
  MultiModeCall call(handle, __func__, ms_timeout);
  if (call.From(req, status).failed()) return call;
  return call.Ask(kNsftSetTxPower, NsftTxPower{req->band, req->channel, req->txPower}, status)
      .ShowNumber("status", status);
}

VELK_RESULT VELK_MMC2K_NsftGetRssi_r(int handle, unsigned ms_timeout,
                                     const MMC2K_NSFT_RSSI_REQ* req, MMC2K_NSFT_RSSI_CNF* cnf) {
  NsftRssi rssi;
  return MultiModeCall(handle, __func__, ms_timeout)
      .From(req, cnf)
      .Ask(kNsftGetRssi, {req, sizeof *req}, &rssi)
      .Then([&] {
        *cnf = {rssi.status, {rssi.extra[0], rssi.extra[1]}, rssi.main, rssi.diversity};
      })
      .Show("cnf->", cnf);
}

namespace {

// What a list and its results both begin with.
void CarryEntries(auto carry, auto& wire, auto& list) {
  carry(wire.count, list.count);
  carry(wire.array1, list.array1);
  carry(wire.array2, list.array2);
  carry(wire.array3, list.array3);
  carry(wire.array4, list.array4);
  carry(wire.array5, list.array5);
}

}  // namespace

VELK_RESULT VELK_MMC2K_NsftListMode_r(int handle, unsigned ms_timeout,
                                      const MMC2K_NSFT_LIST_REQ* req, MMC2K_NSFT_LIST_CNF* cnf) {
  MultiModeCall call(handle, __func__, ms_timeout);
  if (call.From(req, cnf).failed()) return call;
  ListRequest request{};
  CarryEntries(kToWire, request, *req);
  kToWire(request.array6, req->array6);
  kToWire(request.array7, req->array7);
  kToWire(request.powers, req->powers);
  kToWire(request.array9, req->array9);
  ListResults results;
  return call.Ask(kNsftListMode, request, &results).Then([&] {
    cnf->word = results.word;
    CarryEntries(kFromWire, results, *cnf);
    kFromWire(results.results, cnf->results);
  });
}

VELK_RESULT VELK_MMC2K_StartFhc_r(int handle, unsigned ms_timeout, const MMC2K_FHC_REQ* req,
                                  MMC2K_FHC_CNF* cnf) {
  MultiModeCall call(handle, __func__, ms_timeout);
  if (call.From(req, cnf).failed()) return call;
  FhcRequest request{.tx_rx_delay = req->txRxDelay,
                     .tx_step_length = req->txStepLength,
                     .tx_retune_length = req->txRetuneLength,
                     .mode_switch_length = req->rfModeSwitchLength,
                     .rx_step_length = req->rxStepLength,
                     .rx_retune_length = req->rxRetuneLength,
                     .tx_count = req->txStepNum,
                     .rx_count = req->rxStepNum};
  for (int i = 0; i < MMC2K_FHC_STEPS; ++i) {
    const MMC2K_FHC_TX_STEP& step = req->txSteps[i];
    request.tx_steps[i] = {step.rfMode, step.stepInd, step.band, 0, step.channel, step.txPower};
    if (i >= req->txStepNum) continue;
    call.Note("txSteps[%d] rfMode=%d, stepInd=%d, band=%d, channel=%d, txPower=%.1f", i,
              step.rfMode, step.stepInd, step.band, step.channel, step.txPower);
  }
  for (int i = 0; i < MMC2K_FHC_STEPS; ++i) {
    const MMC2K_FHC_RX_STEP& step = req->rxSteps[i];
    request.rx_steps[i] = {step.stepInd, step.band, step.channel, step.path, step.powerMode,
                           step.lnaMode, 0};
    if (i >= req->rxStepNum) continue;
    call.Note("rxSteps[%d] stepInd=%d, band=%d, channel=%d, path=%d, powerMode=%d, lnaMode=%d", i,
              step.stepInd, step.band, step.channel, step.path, step.powerMode, step.lnaMode);
  }
  FhcResults results;
  return call.Ask(kStartFhc, request, &results).Then([&] {
    kFromWire(results.words, cnf->words);
    kFromWire(results.results, cnf->results);
  });
}
