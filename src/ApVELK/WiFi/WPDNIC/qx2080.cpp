#include "ApVELK/WiFi/WPDNIC/qx2080.h"

#include <algorithm>
#include <numeric>

#include "ApVELK/WiFi/wifi.h"

namespace {

// The window is at 0x200 for writing, and at decimal 200 for reading.
constexpr std::uint32_t Baseband(std::uint32_t index) { return 0x200 + 4 * index; }
constexpr std::uint32_t BasebandToRead(std::uint32_t index) { return 200 + 4 * index; }

constexpr std::uint32_t kTxMode = Baseband(0x61), kTxSignal = Baseband(0x62);
constexpr std::uint32_t kThermometer = 0x178, kThermometerOn = 1u << 31,
                        kThermometerBusy = 1u << 29;
constexpr std::uint32_t kAll = ~0u;
constexpr std::uint32_t kTestSignalPath = 0x1C0114;  // for register 0x98
constexpr int kMostPolls = 100;

constexpr std::array<std::uint32_t, 14> kSaved = {0x68,
                                                  0x6C,
                                                  0x90,
                                                  0x94,
                                                  0x11C,
                                                  0x120,
                                                  0x124,
                                                  0x128,
                                                  0x98,
                                                  BasebandToRead(0x61),
                                                  BasebandToRead(0x62),
                                                  BasebandToRead(0x64),
                                                  0x60,
                                                  0x84};

struct Rate {
  const char* name;
  std::uint32_t rate;  // in 500 kbit/s
  std::uint32_t code;
  std::uint32_t group;  // 0 is CCK
  std::uint32_t usual_gain;
};
constexpr Rate kRates[] = {
    {"1M", 2, 0, 0, 46},   {"2M", 4, 1, 0, 46},    {"5.5M", 11, 2, 0, 46}, {"11M", 22, 3, 0, 46},
    {"6M", 12, 11, 1, 51}, {"9M", 18, 15, 1, 51},  {"12M", 24, 10, 2, 50}, {"18M", 36, 14, 2, 50},
    {"24M", 48, 9, 3, 51}, {"36M", 72, 13, 3, 51}, {"48M", 96, 8, 4, 51},  {"54M", 108, 12, 4, 51},
};

const Rate* FindRate(std::uint32_t rate) {
  const Rate* const row = std::ranges::find(kRates, rate, &Rate::rate);
  return row != std::end(kRates) ? row : nullptr;
}

std::uint32_t Signal(std::uint32_t gain, std::uint32_t select) {
  return (select & 1) << 9 | (gain & 0xFF);
}

}  // namespace

VELK_RESULT CQX2080::Apply(std::initializer_list<Change> changes) {
  for (const auto& [address, set, keep] : changes) {
    std::uint32_t value = 0;
    VELK_RESULT result = keep != 0 ? readMCR32(address, &value) : VELK_SUCCESS;
    if (!result) result = writeMCR32(address, (value & keep) | set);
    if (result) return result;
  }
  return VELK_SUCCESS;
}

CQX2080::Change CQX2080::Restored(std::uint32_t address) const {
  return {address, saved_.value().at(std::ranges::find(kSaved, address) - kSaved.begin())};
}

VELK_RESULT CQX2080::getATParam(std::uint32_t index, std::uint32_t* value) {
  return QueryWord(kOidAtParam, {index, 0}, value);
}

// --- Modes

VELK_RESULT CQX2080::setTestMode() {
  std::array<std::uint32_t, kSaved.size()> found;
  VELK_RESULT result = setOID(kOidTestMode, WifiWords({4}));
  for (std::size_t i = 0; i < kSaved.size() && !result; ++i)
    result = readMCR32(kSaved[i], &found[i]);
  // While a test's signal is on, they hold that test's settings.
  if (!result && (!saved_ || !std::ranges::count(found, kTestSignalPath))) saved_ = found;
  return result;
}

VELK_RESULT CQX2080::setStandBy() {
  const VELK_RESULT result = Apply({{kTxMode, 0}, {0x60, 0x80000000, 0x3FFFFFFF}});
  return result || !saved_ ? result : Apply({Restored(0x98), Restored(0x84)});
}

VELK_RESULT CQX2080::restoreTxRegisters() {
  if (!saved_) return VELK_SUCCESS;
  return Apply({Restored(0x68),
                Restored(0x6C),
                Restored(0x90),
                Restored(0x94),
                {0x11C, 0},
                Restored(0x120),
                Restored(0x124),
                Restored(0x128),
                Restored(0x11C),
                Restored(0x98)});
}

VELK_RESULT CQX2080::setTestHold(std::int32_t mode) {
  constexpr std::uint32_t kRegister = 0x150, kBit = 1 << 18;
  if (mode != 0 && mode != 1) return Refuse("no such mode");
  if (hold_.has_value() == (mode == 1)) return VELK_SUCCESS;
  if (hold_) {
    VELK_RESULT result = setOID(kOidHold, WifiWords({hold_->oid_value}));
    if (!result) result = writeMCR32(kRegister, hold_->mcr);
    if (!result) hold_.reset();
    return result;
  }
  Hold hold{};
  VELK_RESULT result = QueryWord(kOidHold, {0}, &hold.oid_value);
  if (!result && hold.oid_value == 1) result = setOID(kOidHold, WifiWords({0}));
  if (!result) result = readMCR32(kRegister, &hold.mcr);
  if (!result && (hold.mcr & kBit) != 0) result = writeMCR32(kRegister, hold.mcr & ~kBit);
  if (!result) hold_ = hold;
  return result;
}

VELK_RESULT CQX2080::setOptionFlag(std::uint32_t flag) {
  if (flag > 1) return Refuse("no such option");
  option_flag_ = flag == 1;
  return VELK_SUCCESS;
}

VELK_RESULT CQX2080::setMcr54Select(std::int32_t select) {
  constexpr std::pair<std::int32_t, std::uint32_t> kValues[] = {
      {0, 0}, {128, 0x20000}, {256, 0x60000}, {512, 0x60000}, {1024, 0x80000}, {2048, 0xA0000}};
  for (const auto& [known, value] : kValues) {
    if (known == select) return writeMCR32(0x54, value);
  }
  return Refuse("no such selection");
}

// --- Signals

VELK_RESULT CQX2080::getChannelList(std::span<std::uint32_t> khz) {
  for (std::uint32_t i = 0; i < khz.size(); ++i) khz[i] = i < 14 ? FrequencyOf({0, i + 1}) : 0;
  return VELK_SUCCESS;
}

VELK_RESULT CQX2080::setPacketTxEx(const WIFI_TX_PARAM_T* param) {
  if (param->packet_length == 0) return Refuse("Buffer size should not be 0.");
  const Rate& rate = kRates[std::min<std::size_t>(param->rate, std::size(kRates) - 1)];
  return SetAll({{kAtPacketLength, param->packet_length},
                 {kAtPacketCount, param->packet_count},
                 {5, param->at_5},
                 {kAtRate, param->rate},
                 {kAtGain, param->is_gain_given != 0 ? param->gain : rate.usual_gain},
                 {kAtPreamble, param->preamble},
                 {9, param->at_9},
                 {10, 0x20000},
                 {13, 1},
                 {14, 2},
                 {kAtCommand, kAtStartTx}});
}

VELK_RESULT CQX2080::setPacketRx(std::int32_t filter) {
  VELK_RESULT result = setATParam(kAtCommand, kAtStop);
  if (!result) result = Apply({{0xF4, 0x27, kAll}});
  if (!result) result = SetAll({{9, filter != 0}, {kAtCommand, kAtStartRx}});
  return result;
}

// One that never stops is no failure.
VELK_RESULT CQX2080::AwaitGenerator() {
  for (int poll = 0; poll < kMostPolls; ++poll) {
    std::uint32_t command;
    if (const VELK_RESULT result = getATParam(kAtCommand, &command)) return result;
    if (command == kAtStop) break;
    if (const VELK_RESULT result = Pause(10)) return result;
  }
  return VELK_SUCCESS;
}

// One packet of the generator comes before the signal.
VELK_RESULT CQX2080::setOutputPower(WIFI_TX_PARAM_T* param) {
  constexpr std::uint32_t kShortPreamble = 200;
  const bool is_short = param->rate > kShortPreamble;
  const Rate* const rate = FindRate(param->rate % kShortPreamble);
  if (rate == nullptr) return Refuse("no such rate");
  param->rate = rate->rate;
  const std::uint32_t modulation = rate->group != 0 ? 0x8000 : is_short ? 0x4000 : 0;
  VELK_RESULT result = SetAll({{kAtRate, static_cast<std::uint32_t>(rate - kRates)},
                               {kAtPacketLength, 100},
                               {kAtPacketCount, 1},
                               {13, 1},
                               {kAtCommand, kAtStartTx}});
  if (!result) result = AwaitGenerator();
  if (result) return result;
  return Apply({{0x98, kTestSignalPath},
                {0x60, 0xC0000000, kAll},
                {kTxSignal, modulation | rate->code << 10 | Signal(param->gain, param->at_5)},
                {kTxMode, 0xC008}});
}

VELK_RESULT CQX2080::setCarrierSuppression(const WIFI_TX_PARAM_T* param) {
  return Apply({{0x98, kTestSignalPath},
                {0x60, 0xC0000000, kAll},
                {0x84, 0, 0x7FFFFFFF},
                {0x78, param->rate != 0 ? 2u : 1u, ~3u},
                {kTxSignal, Signal(param->gain, param->at_5)},
                {kTxMode, param->rate != 0 ? 0x9008u : 0xB008u}});
}

VELK_RESULT CQX2080::setLocalFrequecy(std::int32_t gain, std::int32_t select) {
  return Apply({{0x98, kTestSignalPath},
                {Baseband(0x64), 0x7F7F},
                {kTxSignal, Signal(gain, select)},
                {kTxMode, 8}});
}

VELK_RESULT CQX2080::setXtalTrimToCr(std::uint32_t trim) {
  constexpr std::uint32_t kShift = 21, kMask = 0x7F;
  return Apply({{0x410, (trim & kMask) << kShift, ~(kMask << kShift)}});
}

// --- Readings

VELK_RESULT CQX2080::setThermoEn(std::int32_t on) {
  return Apply({{kThermometer, on == 1 ? kThermometerOn : 0, ~kThermometerOn}});
}

VELK_RESULT CQX2080::queryThermoInfo(std::int32_t* enabled, std::uint32_t* value) {
  std::uint32_t word;
  if (const VELK_RESULT result = readMCR32(kThermometer, &word)) return result;
  const bool is_on = (word & kThermometerOn) != 0;
  for (int poll = 0; is_on && poll < kMostPolls; ++poll) {
    VELK_RESULT result = poll == 0 ? VELK_SUCCESS : Pause(1);
    if (!result) result = readMCR32(kThermometer, &word);
    if (result) return result;
    if ((word & kThermometerBusy) == 0) break;
  }
  if (enabled != nullptr) *enabled = is_on;
  if (value != nullptr) *value = !is_on ? 0 : (word & kThermometerBusy) != 0 ? kAll : word & 0x3F;
  return VELK_SUCCESS;
}

VELK_RESULT CQX2080::queryConfigRecord(std::uint32_t* value) {
  return QueryConfigRecord(ConfigOid(CFG_SRC_CHOSEN), std::string(6, '\0'), value);
}

VELK_RESULT CQX2080::readTxPowerFromEEPromEx(std::int32_t khz, std::int32_t rate,
                                             std::int32_t* first, std::int32_t* second,
                                             std::int32_t* third) {
  const WifiChannel channel = lookupChannel(khz).value_or(WifiChannel{0, 0});
  const Rate* const row = FindRate(rate);
  if (channel.band != 0 || row == nullptr) return Refuse("no such channel or rate");
  std::uint8_t bytes[3];
  const std::uint32_t offset = 3 * (channel.number + 14 * row->group + 15);
  if (const VELK_RESULT result = ReadConfigBytes(offset, bytes, CFG_SRC_CHOSEN)) return result;
  *first = bytes[0];
  *second = bytes[1];
  *third = bytes[2];
  return VELK_SUCCESS;
}

std::uint8_t CQX2080::Sum(std::span<const std::uint8_t> bytes) {
  return static_cast<std::uint8_t>(std::accumulate(bytes.begin(), bytes.end(), 0u));
}
