// The agent's commands for the radio: registers, sensors, transmitter, crystal and receiver.
#include "ModemVELK/C2kAgent/agent_call.h"
#include "System/text.h"

using namespace c2k;

namespace {

// How long the radio takes, in milliseconds.
constexpr std::uint32_t kTransmitterSettles = 30;
constexpr std::uint32_t kGainSettles = 50;
constexpr std::uint32_t kCrystalSettles = 60;

template <class Request>
Bytes SpiForm(const AgentCall& call, const Request& request) {
  return {&request, call.HasOldestChip() ? offsetof(Request, is_mipi) : sizeof request};
}

}  // namespace

// --- Registers and sensors

VELK_RESULT VELK_C2K_SetSpi_r(int handle, unsigned ms_timeout, uint8_t spiType, uint32_t spiAddress,
                              uint32_t spiData) {
  AgentCall call(handle, __func__, ms_timeout);
  return call
      .Tell("spiType=%d, spiAddress=%d(0x%X), spiData=%d(0x%X)", spiType, spiAddress, spiAddress,
            spiData, spiData)
      .Ask(kWriteRegister, SpiForm(call, WriteRegister{spiType, spiAddress, spiData}));
}

VELK_RESULT VELK_C2K_GetSpi_r(int handle, unsigned ms_timeout, uint8_t spiType, uint32_t spiAddress,
                              uint32_t* spiData) {
  AgentCall call(handle, __func__, ms_timeout);
  return call.Need(spiData != nullptr, "spiData==NULL")
      .Tell("spiType=%d, spiAddress=%d(0x%X), spiData(0x%08lX)", spiType, spiAddress, spiAddress,
            AddressOf(spiData))
      .Ask(kReadRegister, SpiForm(call, ReadRegister{spiType, spiAddress}), spiData)
      .ShowBits("spiData", spiData);
}

VELK_RESULT VELK_C2K_WriteMipi_r(int handle, unsigned ms_timeout, uint8_t type, uint8_t mipiPort,
                                 uint32_t mipiUsid, uint32_t mipiAddress, uint32_t mipiData) {
  return AgentCall(handle, __func__, ms_timeout)
      .Tell("mipiPort=%d, mipiUsid=%d, mipiAddress=%d(0x%X), mipiData=%d(0x%X)", mipiPort, mipiUsid,
            mipiAddress, mipiAddress, mipiData, mipiData)
      .Ask(kWriteRegister,
           WriteRegister{type, 0, 0, true, mipiPort, mipiUsid, mipiAddress, mipiData});
}

VELK_RESULT VELK_C2K_ReadMipi_r(int handle, unsigned ms_timeout, uint8_t type, uint8_t mipiPort,
                                uint32_t mipiUsid, uint32_t mipiAddress, uint32_t* mipiData) {
  return AgentCall(handle, __func__, ms_timeout)
      .Need(mipiData != nullptr, "mipiData==NULL")
      .Tell("mipiPort=%d, mipiUsid=%d, mipiAddress=%d(0x%X), mipiData(0x%08lX)", mipiPort, mipiUsid,
            mipiAddress, mipiAddress, AddressOf(mipiData))
      .Ask(kReadRegister, ReadRegister{type, 0, true, mipiPort, mipiUsid, mipiAddress}, mipiData)
      .ShowBits("mipiData", mipiData);
}

VELK_RESULT VELK_C2K_LogIq_r(int handle, unsigned ms_timeout, const C2K_LOG_IQ_REQ* req) {
  AgentCall call(handle, __func__, ms_timeout);
  if (call.Need(req != nullptr).failed()) return call;
  LogIq request;
  kToWire(request.bytes, req->bytes);
  kToWire(request.words, req->words);
  return call.Ask(kLogIq, request);
}

VELK_RESULT VELK_C2K_GetTemperatureAdc_r(int handle, unsigned ms_timeout, uint16_t* adcValue) {
  return AgentCall(handle, __func__, ms_timeout)
      .Need(adcValue != nullptr, "adcValue==NULL")
      .Tell("adcValue(0x%08lX)", AddressOf(adcValue))
      .Ask(kTemperatureAdc, {}, adcValue)
      .ShowNumber("adcValue", adcValue);
}

VELK_RESULT VELK_C2K_GetTemperatureAdcEx_r(int handle, unsigned ms_timeout, uint8_t selector,
                                           uint16_t* adcValue) {
  return AgentCall(handle, __func__, ms_timeout)
      .Need(adcValue != nullptr)
      .Ask(kTemperatureAdcEx, selector, adcValue);
}

VELK_RESULT VELK_C2K_ReadCurrentTemperature_r(int handle, unsigned ms_timeout, uint8_t txPath,
                                              uint16_t* temperature) {
  return AgentCall(handle, __func__, ms_timeout)
      .Need(temperature != nullptr, "temperature==NULL")
      .Tell("txPath=%d, temperature(0x%08lX)", txPath, AddressOf(temperature))
      .Ask(kCurrentTemperature, txPath, temperature)
      .ShowNumber("temperature", temperature);
}

// --- The transmitter

VELK_RESULT VELK_C2K_TransmitterCtrl_r(int handle, unsigned ms_timeout, uint8_t enable,
                                       uint8_t rfMode, uint8_t band, uint16_t channel) {
  return AgentCall(handle, __func__, ms_timeout)
      .Tell("enable=%s, rfMode=%d, band=%d, channel=%d", TextOf(enable), rfMode, band, channel)
      .Ask(kTransmitterCtrl, TransmitterCtrl{enable != 0, rfMode, band, channel})
      .Pause(kTransmitterSettles);
}

VELK_RESULT VELK_C2K_TxTone_r(int handle, unsigned ms_timeout, uint8_t enable,
                              uint32_t* frequencyHz) {
  AgentCall call(handle, __func__, ms_timeout);
  if (call.Need(frequencyHz != nullptr, "frequencyHz==NULL").failed()) return call;
  return call.Tell("enable=%s, frequencyHz=%d", TextOf(enable), *frequencyHz)
      .Ask(kTxTone, TxTone{enable != 0, *frequencyHz}, frequencyHz);
}

VELK_RESULT VELK_C2K_TxCdma_r(int handle, unsigned ms_timeout, uint8_t enable, uint8_t rfMode) {
  return AgentCall(handle, __func__, ms_timeout)
      .Tell("enable=%s, rfMode=%d", TextOf(enable), rfMode)
      .Ask(kTxCdma, TxCdma{enable != 0, rfMode})
      .Pause(kTransmitterSettles);
}

VELK_RESULT VELK_C2K_TxAgcConfig_r(int handle, unsigned ms_timeout, const C2K_TX_AGC_REQ* req) {
  AgentCall call(handle, __func__, ms_timeout);
  if (call.Need(req != nullptr, "req==NULL").failed()) return call;
  return call.Tell("req(0x%08lX)", AddressOf(req))
      .Show("req->", req)
      .Ask(kTxAgcConfig, TxAgcConfig{.rf_mode = req->rfMode,
                                     .ctrl_mode = static_cast<U8>(req->ctrlMode),
                                     .ddpc_ctrl = req->ddpcCtrl,
                                     .couple_loss = req->coupleLoss,
                                     .pa_mode = req->ucPaMode,
                                     .prf = req->prf,
                                     .pa_gain = req->paGain,
                                     .vm1 = req->ucVm1,
                                     .vm2 = req->ucVm2,
                                     .volt_ctrl = req->usVoltCtrl})
      .Pause(kTransmitterSettles);
}

VELK_RESULT VELK_C2K_ReadCurrentTxPower_r(int handle, unsigned ms_timeout, double* pdPower) {
  AgentCall call(handle, __func__, ms_timeout);
  Q5 power;
  return call.Need(pdPower != nullptr, "pdPower==NULL")
      .Tell("pdPower(0x%08lX)", AddressOf(pdPower))
      .Ask(kCurrentTxPower, {}, &power)
      .Then([&] {
        *pdPower = power;
        call.Note("*pdPower=%f", *pdPower);
      });
}

VELK_RESULT VELK_C2K_ReadCurrentTxPowerEx_r(int handle, unsigned ms_timeout, uint8_t rfMode,
                                            double* pdPower) {
  AgentCall call(handle, __func__, ms_timeout);
  TxPowerEx response;
  return call.Need(pdPower != nullptr, "pdPower==NULL")
      .Tell("rfMode=%d, pdPower(0x%08lX)", rfMode, AddressOf(pdPower))
      .Ask(kCurrentTxPowerEx, RfMode(rfMode), &response)
      .Then([&] {
        *pdPower = response.power;
        call.Note("*pdPower=%f", *pdPower);
      });
}

VELK_RESULT VELK_C2K_PocCalibration_r(int handle, unsigned ms_timeout, uint8_t calFlag,
                                      uint32_t* pocDataSize) {
  WordResponse response;
  return AgentCall(handle, __func__, ms_timeout)
      .Need(pocDataSize != nullptr, "pocDataSize==NULL")
      .Tell("calFlag=%d, pocDataSize(0x%08lX)", calFlag, AddressOf(pocDataSize))
      .Ask(kPocCalibration, calFlag, &response)
      .Then([&] { *pocDataSize = response.value; })
      .ShowBits("pocDataSize", pocDataSize);
}

// --- The crystal

VELK_RESULT VELK_C2K_AfcConfig_r(int handle, unsigned ms_timeout, uint8_t rfMode, uint8_t ctrlMode,
                                 uint8_t capIdValid, uint16_t capId, uint8_t dacValid,
                                 uint16_t initDac) {
  return AgentCall(handle, __func__, ms_timeout)
      .Tell("rfMode=%d, ctrlMode=%d, capIdValid=%s, capId=%d, dacValid=%s, initDac=%d", rfMode,
            ctrlMode, TextOf(capIdValid), capId, TextOf(dacValid), initDac)
      .Ask(kAfcConfig, AfcConfig{rfMode, ctrlMode, capIdValid != 0, capId, dacValid != 0, initDac})
      .Pause(kCrystalSettles);
}

VELK_RESULT VELK_C2K_AfcConfigEx_r(int handle, unsigned ms_timeout,
                                   const C2K_AFC_CONFIG_EX_REQ* req) {
  AgentCall call(handle, __func__, ms_timeout);
  if (call.Need(req != nullptr, "req==NULL").failed()) return call;
  const AfcConfigEx request{{req->rfMode, static_cast<U8>(req->ctrlMode), req->capIdValid != 0,
                             req->capId, req->dacValid != 0, req->initDac},
                            req->foeValid != 0,
                            req->foePpb};
  return call.Tell("req(0x%08lX)", AddressOf(req))
      .Show("req->", req)
      .Ask(kAfcConfig, call.HasOldestChip() ? Bytes(request.config) : Bytes(request))
      .Pause(kCrystalSettles);
}

VELK_RESULT VELK_C2K_AfcGetParam_r(int handle, unsigned ms_timeout, uint8_t rfMode,
                                   uint16_t* value1, uint16_t* value2) {
  AfcParam response;
  return AgentCall(handle, __func__, ms_timeout)
      .Need(value1 != nullptr && value2 != nullptr)
      .Ask(kAfcGetParam, RfMode(rfMode), &response)
      .Then([&] {
        *value1 = response.first;
        *value2 = response.second;
      });
}

// --- The receiver

VELK_RESULT VELK_C2K_ReceiverCtrl_r(int handle, unsigned ms_timeout, uint8_t enable, uint8_t rfMode,
                                    uint8_t rxPathBitmap, uint8_t band, uint16_t channel) {
  return AgentCall(handle, __func__, ms_timeout)
      .Tell("enable=%s, rfMode=%d, band=%d, channel=%d, rxPathBitmap=%d", TextOf(enable), rfMode,
            band, channel, rxPathBitmap)
      .Ask(kReceiverCtrl, ReceiverCtrl{enable != 0, rfMode, rxPathBitmap, band, channel});
}

VELK_RESULT VELK_C2K_RxAgcSetGain_r(int handle, unsigned ms_timeout, uint8_t ctrlMode,
                                    uint8_t rfMode, uint8_t rxPathBitmap, uint8_t lnaMode,
                                    double gain) {
  return AgentCall(handle, __func__, ms_timeout)
      .Tell("rfMode=%d, ctrlMode=%d, rxPathBitmap=%d, lnaMode=%d", rfMode, ctrlMode, rxPathBitmap,
            lnaMode)
      .Ask(kRxAgcSetGain, RxAgcSetGain{ctrlMode, rfMode, rxPathBitmap, lnaMode, gain})
      .Pause(kGainSettles);
}

VELK_RESULT VELK_C2K_EnableRxTxSpy_r(int handle, unsigned ms_timeout, uint8_t enable) {
  return AgentCall(handle, __func__, ms_timeout)
      .Tell("enable=%s", TextOf(enable))
      .Ask(kRxTxSpy, enable != 0);
}

VELK_RESULT VELK_C2K_Rssi_r(int handle, unsigned ms_timeout, int rssiCount, C2K_RSSI_CNF* rssiCnf) {
  AgentCall call(handle, __func__, ms_timeout);
  if (rssiCnf == nullptr || rssiCount < 0 || rssiCount > 100) {
    return call.Need(
        false,
        sys::Format("rssiCnf==NULL || rssiCount(%d) out of range(0, 100)", rssiCount).c_str());
  }
  call.Tell("rssiCount=%d, rssiCnf(0x%08lX)", rssiCount, AddressOf(rssiCnf));
  if (rssiCount > 0) call.KeepLast(kRssiReport, rssiCount);
  for (C2K_RSSI_CNF& cnf : std::span(rssiCnf, rssiCount)) {
    RssiReport report;
    if (call.Await(kRssiReport, &report).failed()) break;
    cnf.mainIndicator = report.main.indicator;
    cnf.dMainPower = report.main.power;
    cnf.dMainAux = report.main.aux;
    cnf.divIndicator = report.diversity.indicator;
    cnf.dDivPower = report.diversity.power;
    cnf.dDivAux = report.diversity.aux;
    call.Note("rssiCnf->dMainPower=%f, rssiCnf->dDivPower=%f", cnf.dMainPower, cnf.dDivPower);
  }
  return call;
}
