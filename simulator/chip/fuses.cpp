#include "simulator/chip/fuses.h"

#include <algorithm>
#include <initializer_list>
#include <utility>

namespace simulator::chip {
namespace {

constexpr std::uint32_t kController = 0, kProtection = 8, kFirstFuse = 0x20, kEnd = 0x800;
constexpr std::uint32_t kMacro = 0x230, kDebugMode = 0x404;
// The words that a blown lock keeps as they are.
constexpr struct {
  std::uint32_t first, last, lock, bit;
} kLocked[] = {{0x20, 0x20, 0x28, 4}, {0x30, 0x38, 0x28, 2}, {0x40, 0x48, 0x28, 1},
               {0x60, 0x60, 0x68, 4}, {0x70, 0x7C, 0x68, 2}, {0x90, 0xAC, 0x68, 1}};
constexpr std::uint32_t kValid = 1, kBusy = 2, kReload = 4;

bool IsOneOf(std::uint16_t chip, std::initializer_list<int> chips) {
  return std::ranges::count(chips, chip) != 0;
}

std::uint32_t BaseOf(std::uint16_t chip) {
  if (chip == 0x2610) return 0x70024000;
  if (IsOneOf(chip, {0x2630, 0x2640})) return 0xC1019000;
  return IsOneOf(chip, {0x2030, 0x2590, 0x2600, 0x2650, 0x2670, 0x3240}) ? 0x10009000 : 0x10206000;
}

std::uint32_t WordAt(const SparseBytes& memory, std::uint32_t address) {
  std::uint32_t value = 0;
  const std::string bytes = memory.Read(address, 4);
  for (int i = 3; i >= 0; --i) value = value << 8 | static_cast<std::uint8_t>(bytes[i]);
  return value;
}

}  // namespace

Fuses::Fuses(std::uint16_t hw_code, SparseBytes& memory, const SparseBytes& pmic)
    : chip_(hw_code), base_(BaseOf(hw_code)), memory_(memory), pmic_(pmic) {
  PowerOn();
}

std::uint32_t Fuses::Get(std::uint32_t offset) const { return WordAt(memory_, base_ + offset); }

void Fuses::Set(std::uint32_t offset, std::uint32_t value) {
  std::string bytes;
  for (int i = 0; i < 4; ++i) bytes += static_cast<char>(value >> 8 * i);
  memory_.Write(base_ + offset, bytes);
}

bool Fuses::HasMacro() const { return chip_ == 0x2820 || PowerDownBits() != 0; }

std::uint32_t Fuses::PowerDownBits() const {
  if (chip_ == 0x3000) return 0x1100000;
  return IsOneOf(chip_, {0x2680, 0x2690, 0x2840, 0x2990, 0x3280}) ? 0x1000000 : 0;
}

bool Fuses::IsUnlocked() const { return Get(kProtection) == kUnlockWord; }

bool Fuses::IsInMarginMode() const {
  if (HasMacro()) return Get(kMacro) & (chip_ == 0x3000 ? 0x800000 : 0x8000000);
  return Get(kController) & (IsOneOf(chip_, {0x3230, 0x3240, 0x3250, 0x3390}) ? 0x10 : 0x20);
}

void Fuses::PowerOn() {
  const std::lock_guard guard(lock_);
  loaded_ = blown_;
  is_busy_ = is_reloading_ = false;
  Set(kController, 0);
  if (IsUnlocked()) Set(kProtection, 0);  // a boot mode there outlives the reset
  if (HasMacro()) Set(kMacro, PowerDownBits());
}

void Fuses::BeforeRead(std::uint64_t address) {
  if (address < base_ || address >= base_ + kEnd) return;
  const std::uint32_t offset = static_cast<std::uint32_t>(address - base_);
  const std::lock_guard guard(lock_);
  if (offset == kController) {
    const bool is_busy = std::exchange(is_busy_, is_busy_ && faults_.stays_busy);
    const bool is_valid = !std::exchange(is_reloading_, false);
    if (!is_valid) loaded_ = blown_;
    Set(offset,
        (Get(offset) & ~(kValid | kBusy)) | (is_valid ? kValid : 0) | (is_busy ? kBusy : 0));
  } else if (loaded_.contains(offset)) {
    const std::uint32_t wrong = IsInMarginMode() ? faults_.weak[offset] : 0;
    flipped_[offset] ^= faults_.flickering[offset];
    Set(offset, HasPower() ? loaded_[offset] ^ wrong ^ flipped_[offset] : 0);
  }
}

bool Fuses::Write(std::uint64_t address, std::uint32_t value) {
  if (address < base_ || address >= base_ + kEnd) return false;
  const std::uint32_t offset = static_cast<std::uint32_t>(address - base_);
  const std::lock_guard guard(lock_);
  if (offset == kController) {
    is_reloading_ |= (value & kReload) != 0;
    Set(offset, value & ~kReload);
    return true;
  }
  if (offset < kFirstFuse || offset == kDebugMode || (offset == kMacro && HasMacro())) return false;
  const bool can_blow = IsUnlocked() && HasPower();
  if (offset == (chip_ == 0x3000 ? 0x4C0 : 0x400)) {
    if (can_blow) triggers_.push_back(value);
    return false;
  }
  if (can_blow) Blow(offset, value);
  return true;
}

void Fuses::Blow(std::uint32_t offset, std::uint32_t value) {
  for (const auto& [first, last, lock, bit] : kLocked) {
    if (offset >= first && offset <= last && blown_.contains(lock) && blown_[lock] & bit) return;
  }
  burns_.push_back({offset, value, pmic_.Read(0, 0xB00), WordAt(memory_, 0x7002F900)});
  const std::uint32_t bits = (value & ~faults_.stuck[offset]) | faults_.stray[offset];
  if (bits != 0) blown_[offset] |= bits;
  is_busy_ = true;
}

void Fuses::Preset(const Words& blown) {
  const std::lock_guard guard(lock_);
  for (const auto& [offset, bits] : blown) loaded_[offset] = blown_[offset] |= bits;
}

void Fuses::Spoil(Faults faults) {
  const std::lock_guard guard(lock_);
  faults_ = std::move(faults);
  flipped_.clear();
}

Fuses::Words Fuses::Blown() const {
  const std::lock_guard guard(lock_);
  return blown_;
}

std::vector<Fuses::Burn> Fuses::Burns() const {
  const std::lock_guard guard(lock_);
  return burns_;
}

std::vector<std::uint32_t> Fuses::Triggers() const {
  const std::lock_guard guard(lock_);
  return triggers_;
}

}  // namespace simulator::chip
