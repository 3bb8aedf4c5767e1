#include "ApVELK/WiFi/WPDNIC/adapter.h"

#include "ApVELK/WiFi/WPDNIC/qx2730.h"
#include "ApVELK/WiFi/wifi.h"
#include "VelkHandle/velk_handle.h"

namespace {

constexpr std::size_t kWord = sizeof(std::uint32_t);

constexpr struct {
  std::uint32_t band, first, last, step;
} kChannels[] = {{0, 1, 14, 1},    {1, 8, 16, 4},    {1, 34, 48, 2},  {1, 52, 64, 4},
                 {1, 100, 140, 4}, {1, 149, 165, 4}, {1, 240, 252, 4}};

// The record of OID_802_11_CONFIGURATION.
constexpr std::size_t kConfigurationSize = 32, kConfigurationKhz = 12;

}  // namespace

std::uint32_t FrequencyOf(const WifiChannel& channel) {
  constexpr std::uint32_t kSpacing = 5000;
  if (channel.band == 0)
    return channel.number == 14 ? 2484000 : 2407000 + kSpacing * channel.number;
  if (channel.number >= 240) return 4920000 + kSpacing * (channel.number - 240);
  return 5000000 + kSpacing * channel.number;
}

std::optional<WifiChannel> lookupChannel(std::uint32_t khz) {
  for (const auto& [band, first, last, step] : kChannels) {
    for (WifiChannel channel{band, first}; channel.number <= last; channel.number += step) {
      if (FrequencyOf(channel) == khz) return channel;
    }
  }
  return std::nullopt;
}

VELK_RESULT CAdapter::setOID(std::uint32_t oid, std::string_view data) {
  return transport_->setOID(wide_name, oid, data);
}

VELK_RESULT CAdapter::queryOID(std::uint32_t oid, std::string* buffer, std::size_t needed) {
  std::size_t written;
  const VELK_RESULT result = transport_->queryOID(wide_name, oid, buffer, &written);
  if (result != VELK_SUCCESS || written >= needed) return result;
  call().trace().Error().Print("[AP_VELK] %s(): the answer to OID 0x%08X ends before its value",
                               call().function(), oid);
  return VELK_FAILED;
}

VELK_RESULT CAdapter::Refuse(const char* complaint) const {
  call().trace().Error().Print("[AP_VELK] %s(): %s", call().function(), complaint);
  return VELK_INVALID_ARGUMENTS;
}

VELK_RESULT CAdapter::Pause(std::uint32_t ms) const {
  return call().handle()->confirms().Pause(ms, call().cancel_mark()) ? VELK_SUCCESS : VELK_CANCELED;
}

VELK_RESULT CAdapter::SetAll(std::initializer_list<AtSetting> settings) {
  for (const auto& [index, value, step, failure] : settings) {
    if (step != nullptr) call().trace().Info().Print("[AP_VELK] %s...", step);
    if (const VELK_RESULT result = setATParam(index, value)) {
      if (failure != nullptr) call().trace().Error().Print("[AP_VELK] Failed to set %s!", failure);
      return result;
    }
  }
  return VELK_SUCCESS;
}

VELK_RESULT CAdapter::QueryWord(std::uint32_t oid, std::initializer_list<std::uint32_t> words,
                                std::uint32_t* last) {
  std::string record = WifiWords(words);
  const std::size_t place = record.size() - kWord;
  const VELK_RESULT result = queryOID(oid, &record, place + 1);
  if (result == VELK_SUCCESS) *last = PaddedAt(record, place);
  return result;
}

VELK_RESULT CAdapter::readMCR32(std::uint32_t address, std::uint32_t* value) {
  return QueryWord(kOidMcr, {address, 0}, value);
}

VELK_RESULT CAdapter::writeMCR32(std::uint32_t address, std::uint32_t value) {
  return setOID(kOidMcr, WifiWords({address, value}));
}

VELK_RESULT CAdapter::setATParam(std::uint32_t index, std::uint32_t value) {
  return setOID(kOidAtParam, WifiWords({index, value}));
}

VELK_RESULT CAdapter::setNormalMode() {
  if (const VELK_RESULT result = setATParam(kAtCommand, kAtStop)) return result;
  return setOID(kOidNormalMode, WifiWords({0}));
}

VELK_RESULT CAdapter::getChannel(std::int32_t* khz) {
  std::string record(kConfigurationSize, '\0');
  const VELK_RESULT result = queryOID(OID_802_11_CONFIGURATION, &record, kConfigurationKhz + 1);
  if (result == VELK_SUCCESS) *khz = PaddedAt<std::int32_t>(record, kConfigurationKhz);
  return result;
}

VELK_RESULT CAdapter::setChannelConfig(std::uint32_t khz) {
  return setOID(OID_802_11_CONFIGURATION, WifiWords({0, 100, 0, khz, 0, 0, 0, 0}));
}

VELK_RESULT CAdapter::getChannelList(std::span<std::uint32_t> khz) {
  std::string list(1024, '\0');
  if (const VELK_RESULT result = queryOID(kOidChannelList, &list)) return result;
  const std::uint32_t count = PaddedAt(list, 0);
  for (std::size_t i = 0; i < khz.size(); ++i)
    khz[i] = i < count ? PaddedAt(list, (1 + i) * kWord) : 0;
  return VELK_SUCCESS;
}

VELK_RESULT CAdapter::getPacketRxStatus(WIFI_RXSTATUS_T* status) {
  constexpr std::size_t kFirst = 4;
  std::string record(12 * kWord, '\0');
  if (const VELK_RESULT result = queryOID(kOidRxStatus, &record, kFirst * kWord + 1)) return result;
  const auto word = [&](std::size_t index) { return PaddedAt(record, index * kWord); };
  *status = {{word(kFirst) - word(5), word(5), word(8), word(9), word(10), word(11)}};
  return VELK_SUCCESS;
}

VELK_RESULT CAdapter::setPnpPower(std::int32_t state) {
  return setOID(OID_PNP_SET_POWER, WifiWords({static_cast<std::uint32_t>(state)}));
}

VELK_RESULT CAdapter::getCalResult(std::uint32_t index, std::uint32_t input, std::uint32_t* value) {
  const VELK_RESULT result = getStep(index, &input);
  if (result == VELK_SUCCESS) *value = input;
  return result;
}

VELK_RESULT CAdapter::receivedRSSI(int antenna, std::int32_t* rssi) {
  auto both = static_cast<std::uint32_t>(*rssi);
  const VELK_RESULT result = getStep(qx2730::receivedRSSI, &both);
  if (result == VELK_SUCCESS) *rssi = static_cast<std::uint8_t>(both >> (8 * antenna)) - 255;
  return result;
}
