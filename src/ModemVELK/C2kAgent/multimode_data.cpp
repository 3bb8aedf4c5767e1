// The calibration data of the multi-mode CDMA2000 radio.
#include "ModemVELK/C2kAgent/multimode_call.h"

using namespace c2k;
using namespace c2k::multimode;

namespace {

constexpr unsigned kPaths = 3;

Selector OfPath(uint8_t band, unsigned path) { return {band, static_cast<U8>(1 << path)}; }

void CarryTxData(auto carry, auto& wire, auto& data) {
  carry(wire.section_count, data.paSectionNum);
  for (std::size_t i = 0; i < std::size(wire.sections); ++i) {
    auto& section = data.paSection[i];
    carry(wire.sections[i].prf, section.prf);
    carry(wire.sections[i].pa_gain, section.paGain);
    carry(wire.sections[i].pa_mode, section.paMode);
    carry(wire.sections[i].vm1, section.vm1);
    carry(wire.sections[i].vm2, section.vm2);
    carry(wire.sections[i].dc2dc_level, section.dc2dcLevel);
  }
  carry(wire.hysteresis_start0, data.hysteresisStart0);
  carry(wire.hysteresis_end0, data.hysteresisEnd0);
  carry(wire.hysteresis_start1, data.hysteresisStart1);
  carry(wire.hysteresis_end1, data.hysteresisEnd1);
  carry(wire.phase_comp, data.paPhaseComp);
  carry(wire.axes.temperature, data.temperature);
  carry(wire.axes.channel, data.channel);
  carry(wire.table_a, data.tableA);
  carry(wire.table_b, data.tableB);
  carry(wire.coupler_loss, data.couplerLoss);
}

void CarryRxData(auto carry, auto& wire, auto& data) {
  carry(wire.axes.temperature, data.temperature);
  carry(wire.axes.channel, data.channel);
  carry(wire.table1, data.table1);
  carry(wire.table2, data.table2);
}

void NoteAxes(C2kCall& call, const Axes& axes) {
  for (std::size_t i = 0; i < std::size(axes.temperature); ++i)
    call.Note("temperature[%zu]=%d", i, axes.temperature[i]);
  for (std::size_t i = 0; i < std::size(axes.channel); ++i)
    call.Note("channel[%zu]=%d", i, +axes.channel[i]);
}

void NoteTxData(C2kCall& call, const MMC2K_TX_DATA& data) {
  call.Note("paSectionNum=%d", data.paSectionNum);
  int i = 0;
  for (const MMC2K_PA_SECTION& section : data.paSection) {
    call.Note("paSection[%d] prf=%d, paGain=%f, paMode=%d, vm1=%d, vm2=%d, dc2dcLevel=%d", i++,
              section.prf, section.paGain, section.paMode, section.vm1, section.vm2,
              section.dc2dcLevel);
  }
  call.Note(
          "hysteresisStart0=%d.0, hysteresisEnd0=%d.0, hysteresisStart1=%d.0, hysteresisEnd1=%d.0",
          data.hysteresisStart0, data.hysteresisEnd0, data.hysteresisStart1, data.hysteresisEnd1)
      .Note("paPhaseComp[0]=%d, paPhaseComp[1]=%d, paPhaseComp[2]=%d", data.paPhaseComp[0],
            data.paPhaseComp[1], data.paPhaseComp[2])
      .Note("couplerLoss[0]=%f, couplerLoss[1]=%f, couplerLoss[2]=%f", data.couplerLoss[0],
            data.couplerLoss[1], data.couplerLoss[2]);
}

VELK_RESULT CheckDpdArguments(int handle, const void* data) {
  if (!IsHandleIndex(handle)) return VELK_INVALID_HANDLE;
  return data != nullptr ? VELK_SUCCESS : VELK_INVALID_ARGUMENTS;
}

}  // namespace

VELK_RESULT VELK_MMC2K_SetAfcData_r(int handle, unsigned ms_timeout, uint8_t updateNvram,
                                    const MMC2K_AFC_DATA* req) {
  MultiModeCall call(handle, __func__, ms_timeout);
  if (call.From(req).failed()) return call;
  return call.Ask(kSetAfcData, SetData<MMC2K_AFC_DATA>{{updateNvram != 0}, *req});
}

VELK_RESULT VELK_MMC2K_GetAfcData_r(int handle, unsigned ms_timeout, MMC2K_AFC_DATA* cnf) {
  return MultiModeCall(handle, __func__, ms_timeout)
      .Into(cnf)
      .Ask(kGetAfcData, GetData{}, cnf)
      .Show("cnf->", cnf);
}

VELK_RESULT VELK_MMC2K_SetTxData_r(int handle, unsigned ms_timeout, uint8_t updateNvram,
                                   uint8_t band, uint8_t rfMode, const MMC2K_TX_DATA* req) {
  MultiModeCall call(handle, __func__, ms_timeout);
  call.Tell("updateNvram=%d, band=%d, rfMode=%d, req(0x%08lX)", updateNvram, band, rfMode,
            AddressOf(req));
  if (call.Need(req != nullptr).failed()) return call;
  SetData<TxData> request{{updateNvram != 0, {rfMode, band}}};
  CarryTxData(kToWire, request.data, *req);
  request.data.axes_again = request.data.axes;
  NoteTxData(call, *req);
  NoteAxes(call, request.data.axes);
  return call.Ask(kSetTxData, request);
}

VELK_RESULT VELK_MMC2K_GetTxData_r(int handle, unsigned ms_timeout, uint8_t band, uint8_t rfMode,
                                   MMC2K_TX_DATA* cnf) {
  TxData data;
  return MultiModeCall(handle, __func__, ms_timeout)
      .Tell("band=%d, rfMode=%d, cnf(0x%08lX)", band, rfMode, AddressOf(cnf))
      .Need(cnf != nullptr)
      .Ask(kGetTxData, GetData{{rfMode, band}}, &data)
      .Then([&] { CarryTxData(kFromWire, data, *cnf); });
}

VELK_RESULT VELK_MMC2K_SetRxData_r(int handle, unsigned ms_timeout, uint8_t updateNvram,
                                   uint8_t band, unsigned path, const MMC2K_RX_DATA* req) {
  MultiModeCall call(handle, __func__, ms_timeout);
  call.Tell("updateNvram=%d, band=%d, path=%d, req(0x%08lX)", updateNvram, band, path,
            AddressOf(req));
  if (call.Need(req != nullptr && path < kPaths).failed()) return call;
  SetData<RxData> request{{updateNvram != 0, OfPath(band, path)}};
  CarryRxData(kToWire, request.data, *req);
  request.data.axes_again = request.data.axes;
  NoteAxes(call, request.data.axes);
  return call.Ask(kSetRxData, request);
}

VELK_RESULT VELK_MMC2K_GetRxData_r(int handle, unsigned ms_timeout, uint8_t band, unsigned path,
                                   MMC2K_RX_DATA* cnf) {
  MultiModeCall call(handle, __func__, ms_timeout);
  call.Tell("band=%d, path=%d, cnf(0x%08lX)", band, path, AddressOf(cnf));
  if (call.Need(cnf != nullptr && path < kPaths).failed()) return call;
  RxData data;
  return call.Ask(kGetRxData, GetData{OfPath(band, path)}, &data).Then([&] {
    CarryRxData(kFromWire, data, *cnf);
  });
}

VELK_RESULT VELK_MMC2K_SetPaBias_r(int handle, unsigned ms_timeout, uint8_t updateNvram,
                                   uint8_t band, uint8_t rfMode, const MMC2K_PA_BIAS* req) {
  MultiModeCall call(handle, __func__, ms_timeout);
  call.Tell("updateNvram=%d, band=%d, rfMode=%d, req(0x%08lX)", updateNvram, band, rfMode,
            AddressOf(req));
  if (call.Need(req != nullptr).failed()) return call;
  SetData<MMC2K_PA_BIAS> request{{updateNvram != 0, {rfMode, band}}, *req};
  request.data.band = band;
  request.data.rfMode = rfMode;
  return call.Ask(kSetPaBias, request);
}

VELK_RESULT VELK_MMC2K_GetPaBias_r(int handle, unsigned ms_timeout, uint8_t band, uint8_t rfMode,
                                   MMC2K_PA_BIAS* cnf) {
  MMC2K_PA_BIAS bias;
  return MultiModeCall(handle, __func__, ms_timeout)
      .Tell("band=%d, rfMode=%d, cnf(0x%08lX)", band, rfMode, AddressOf(cnf))
      .Need(cnf != nullptr)
      .Ask(kGetPaBias, GetData{{rfMode, band}}, &bias)
      .Then([&] { *cnf = bias; });
}

// --- Digital predistortion

VELK_RESULT VELK_MMC2K_SetDpdCalibrationFlag_r(int handle, unsigned ms_timeout,
                                               const MMC2K_DPD_FLAG_REQ* req) {
  return MultiModeCall(handle, __func__, ms_timeout).Pass(kSetDpdFlag, req);
}

VELK_RESULT VELK_MMC2K_GetDpdCalibrationFlag_r(int handle, unsigned ms_timeout,
                                               const MMC2K_WORD_REQ* req, uint32_t* dpdFlag) {
  return MultiModeCall(handle, __func__, ms_timeout)
      .Pass(kGetDpdFlag, req, dpdFlag)
      .ShowNumber("dpdFlag", dpdFlag);
}

VELK_RESULT VELK_MMC2K_SetDpdPaData_r(int handle, unsigned, uint8_t, uint8_t, uint8_t,
                                      const void* data) {
  return CheckDpdArguments(handle, data);
}

VELK_RESULT VELK_MMC2K_GetDpdPaData_r(int handle, unsigned, uint8_t, uint8_t, void* data) {
  return CheckDpdArguments(handle, data);
}

VELK_RESULT VELK_MMC2K_SetDpdAmPmData_r(int handle, unsigned, uint8_t, uint8_t, const void* data) {
  return CheckDpdArguments(handle, data);
}

VELK_RESULT VELK_MMC2K_GetDpdAmPmData_r(int handle, unsigned, uint8_t, void* data) {
  return CheckDpdArguments(handle, data);
}
