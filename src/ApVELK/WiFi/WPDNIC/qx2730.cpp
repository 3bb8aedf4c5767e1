#include "ApVELK/WiFi/WPDNIC/qx2730.h"

namespace {

using qx2730::Setting;

enum : std::uint32_t {
  kOutputPower = 4,
  kLocalFrequency = 5,
  kCarrierSuppression = 6,
  kContinuousWave = 10
};

constexpr Setting kLength{kAtPacketLength, "Send packet length", "packet length"};
constexpr Setting kCount{kAtPacketCount, "Send packet count", "packet count"};
constexpr Setting kGain{kAtGain, "Send Tx gain", "Tx gain"};
constexpr Setting kRate{kAtRate, "Send Tx rate", "Tx rate"};
constexpr Setting kPreamble{kAtPreamble, "Send long preamble", "Preamble"};
constexpr Setting kLocalFrequencyPreparation{31};
constexpr Setting kTone{65};  // or the duty
constexpr Setting kChannelBandwidth{71, "set Channel Bandwidth", "Channel Bandwidth"};
constexpr Setting kDataBandwidth{72, "set Data Bandwidth", "Data Bandwidth"};
constexpr Setting kPrimary{73, "set Primary Setting", "Primary Setting"};

}  // namespace

VELK_RESULT CQX2730::queryChipVersion(std::uint32_t* version) {
  *version = 0;
  return QueryWord(kOidChipVersion, {0}, version);
}

VELK_RESULT CQX2730::queryAntSwap(std::uint32_t* swap) {
  *swap = 0;
  return QueryWord(kOidAntSwap, {0}, swap);
}

VELK_RESULT CQX2730::getATParam(std::uint32_t index, std::uint32_t* value) {
  return QueryWord(kOidAtParam, {index, *value}, value);
}

VELK_RESULT CQX2730::queryThermoInfo(std::int32_t* /*enabled*/, std::uint32_t* value) {
  if (value == nullptr) return Refuse("invalid arguments!");
  return getATParam(qx2730::getTemperatureSensorResult, value);
}

VELK_RESULT CQX2730::setTestMode() { return setOID(kOidTestMode, {}); }

VELK_RESULT CQX2730::setStandBy() { return setATParam(kAtCommand, kAtStop); }

VELK_RESULT CQX2730::setChannel(std::int32_t channel) {
  return setStep(qx2730::setChannel(channel));
}

VELK_RESULT CQX2730::setBandwidthEx(std::uint32_t channel, std::uint32_t data,
                                    std::uint32_t primary) {
  return SetAll({kChannelBandwidth(channel), kDataBandwidth(data), kPrimary(primary)});
}

VELK_RESULT CQX2730::setLocalFrequecy(std::int32_t gain, std::int32_t /*select*/) {
  return SetAll({kLocalFrequencyPreparation(0),
                 {kAtGain, static_cast<std::uint8_t>(gain)},
                 {kAtCommand, kLocalFrequency}});
}

VELK_RESULT CQX2730::setCWMode(std::int32_t rate, std::int32_t tone) {
  return SetAll({kRate(rate), kTone(tone), {kAtCommand, kContinuousWave}});
}

VELK_RESULT CQX2730::BeginTx(const char* operation, const WIFI_TX_PARAM_T& param) {
  call().trace().Info().Print("[AP_VELK] CQX2730::%s()...", operation);
  return param.packet_length != 0 ? VELK_SUCCESS : Refuse("Buffer size should not be 0.");
}

VELK_RESULT CQX2730::SetModulation(const WIFI_TX_PARAM_T& param) {
  if (param.is_gain_given != 0) {
    if (const VELK_RESULT result = setStep(kGain(param.gain))) return result;
  }
  return SetAll({kRate(param.rate), kPreamble(param.preamble)});
}

VELK_RESULT CQX2730::Transmit(const WIFI_TX_PARAM_T& param, std::uint32_t command,
                              const char* failure) {
  VELK_RESULT result = BeginTx("setPacketTxEx", param);
  if (!result) result = SetAll({kLength(param.packet_length), kCount(param.packet_count)});
  if (!result) result = SetModulation(param);
  if (!result) result = setStep({kAtCommand, command, "Enable Tx", failure});
  return result;
}

VELK_RESULT CQX2730::setPacketTxEx(const WIFI_TX_PARAM_T* param) {
  return Transmit(*param, kAtStartTx, "TX");
}

VELK_RESULT CQX2730::setOutputPower(WIFI_TX_PARAM_T* param) {
  return Transmit(*param, kOutputPower);
}

VELK_RESULT CQX2730::setCarrierSuppression(const WIFI_TX_PARAM_T* param) {
  return Transmit(*param, kCarrierSuppression);
}

// A burst of packets comes before the wave.
VELK_RESULT CQX2730::setDutyCycle(const WIFI_TX_PARAM_T* param, std::int32_t duty) {
  constexpr std::uint32_t kBurstMs = 200;
  VELK_RESULT result = BeginTx("setDutyCycle", *param);
  if (!result) result = SetModulation(*param);
  if (!result) result = SetAll({kLength(50), kCount(500), {kAtCommand, kAtStartTx, "Enable Tx"}});
  if (!result) result = Pause(kBurstMs);
  if (!result) result = setStep({kAtCommand, kAtStop, "Stop Tx"});
  if (!result) result = SetModulation(*param);
  if (!result)
    result = SetAll({kTone(duty), {kAtCommand, kContinuousWave, "Enable TX Continuous waveform"}});
  return result;
}
