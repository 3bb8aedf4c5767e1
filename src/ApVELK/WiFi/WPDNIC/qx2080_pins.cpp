// The older chip's general-purpose pins.
#include <algorithm>

#include "ApVELK/WiFi/WPDNIC/qx2080.h"

namespace {

template <class... Number>
constexpr std::uint32_t Bits(Number... number) {
  return (0u | ... | (1u << number));
}

constexpr std::uint32_t kSharing = 0x68, kBank = 0x6C, kSinglePins = 0x90;
constexpr std::uint32_t kBankOn = Bits(31);

struct OutputPin {
  std::int32_t pin;
  std::uint32_t address, cleared, set;
  int level_bit;
  std::uint32_t unshared = 0;  // bits of kSharing that are cleared first
};
constexpr OutputPin kOutputs[] = {
    {0, kSinglePins, Bits(19), Bits(17), 18},
    {1, kSinglePins, Bits(27), Bits(25), 26},
    {2, kSinglePins, 0, Bits(9), 10},
    {4, kBank, 0, kBankOn, 17, Bits(1, 3, 17, 19)},
    {5, kBank, 0, kBankOn, 16, Bits(2, 18)},
    {7, kBank, 0, kBankOn, 18},
    {8, kBank, 0, kBankOn, 19},
    {11, kBank, 0, kBankOn, 20},
    {12, kBank, 0, kBankOn, 21},
    {13, kBank, 0, kBankOn, 22},
    {14, kBank, 0, kBankOn, 23},
};

struct InputPin {
  std::int32_t pin;
  std::uint32_t address;
  int level_bit;
  std::uint32_t cleared = 0;
};
constexpr InputPin kInputs[] = {
    {0, kSinglePins, 16, Bits(17, 19)},
    {1, kSinglePins, 24, Bits(25, 27)},
    {2, kSinglePins, 8, Bits(9)},
    {6, kBank, 30},
    {9, kBank, 24},
    {10, kBank, 25},
    {15, kBank, 26},
    {16, kBank, 27},
    {17, kBank, 28},
    {18, kBank, 29},
};

}  // namespace

VELK_RESULT CQX2080::setOutputPin(std::int32_t pin, std::int32_t level) {
  if (pin == 19) {
    return Apply({{0x98, 0, 0xFFFFF8FF},
                  {0x11C, 0},
                  {0x120, 0},
                  {0x124, 0},
                  {0x128, 0},
                  {0x120, 0x40000000},
                  {0x11C, level != 0 ? 1u : 3u}});
  }
  if (pin == 20) return writeMCR32(0x94, level != 0 ? 0x2000000 : 0);
  const OutputPin* const row = std::ranges::find(kOutputs, pin, &OutputPin::pin);
  if (row == std::end(kOutputs)) return Refuse("no such output pin");
  if (row->unshared != 0) {
    if (const VELK_RESULT result = Apply({{kSharing, 0, ~row->unshared}})) return result;
  }
  const std::uint32_t level_bit = Bits(row->level_bit);
  return Apply(
      {{row->address, row->set | (level != 0 ? level_bit : 0), ~(row->cleared | level_bit)}});
}

VELK_RESULT CQX2080::getInputPin(std::int32_t pin, std::uint32_t* level) {
  const InputPin* const row = std::ranges::find(kInputs, pin, &InputPin::pin);
  if (row == std::end(kInputs)) return Refuse("no such input pin");
  std::uint32_t word = 0;
  VELK_RESULT result = readMCR32(row->address, &word);
  const bool is_bank = row->address == kBank;
  if (!result && !(is_bank && (word & kBankOn) != 0)) {
    result = writeMCR32(row->address, is_bank ? word | kBankOn : word & ~row->cleared);
    if (!result) result = readMCR32(row->address, &word);
  }
  if (!result) *level = word >> row->level_bit & 1;
  return result;
}

VELK_RESULT CQX2080::ExpectInput(const Change& output, std::uint32_t address, std::uint32_t mask,
                                 std::uint32_t wanted) {
  std::uint32_t word = 0;
  VELK_RESULT result = Apply({output});
  if (!result) result = readMCR32(address, &word);
  return !result && (word & mask) != wanted ? VELK_FAILED : result;
}

VELK_RESULT CQX2080::checkPinLoopback(std::int32_t mode) {
  constexpr std::uint32_t kSeven = 0x7F, kFirstOutput = 17, kFirstInput = 24;
  std::uint32_t bank, single_pins, unused;
  VELK_RESULT result = setATParam(18, 0);
  if (!result) result = getATParam(18, &unused);
  if (!result) result = readMCR32(kBank, &bank);
  if (!result) result = readMCR32(kSinglePins, &single_pins);
  if (result) return result;

  result = getInputPin(2, &unused);
  // The one walks out of the pattern in the last round.
  for (std::uint32_t round = 0; mode != 1 && round < 8 && !result; ++round) {
    const std::uint32_t pattern = Bits(round) & kSeven;
    const std::uint32_t rotated = (pattern << 1 | pattern >> 6) & kSeven;
    result = ExpectInput({kBank, pattern << kFirstOutput, ~(kSeven << kFirstOutput)}, kBank,
                         kSeven << kFirstInput, rotated << kFirstInput);
  }
  for (std::uint32_t level = 0; mode != 1 && level < 2 && !result; ++level) {
    result = ExpectInput({kBank, level << 16, ~Bits(16)}, kSinglePins, Bits(24), level << 24);
  }
  const VELK_RESULT restored = Apply({{kBank, bank}, {kSinglePins, single_pins}});
  return result ? result : restored;
}
