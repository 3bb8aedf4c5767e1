// A chip's fuses and their controller, behind the registers that boot ROM and agent reach.
#pragma once

#include <cstdint>
#include <map>
#include <mutex>
#include <string>
#include <vector>

#include "simulator/chip/sparse_bytes.h"

namespace simulator::chip {

// A bit goes only from 0 to 1, and only while the macro has power and the unlock word stands in
// the protection register. It shows after the next reload. Locks hold at once. Places are
// offsets in the fuses' block. Any thread may call.
class Fuses {
 public:
  static constexpr std::uint32_t kUnlockWord = 0x6B1F93D2;

  using Words = std::map<std::uint32_t, std::uint32_t>;  // bits by their place

  struct Faults {
    Words stuck = {};       // they stay 0
    Words stray = {};       // they become 1 with any other of their word
    Words weak = {};        // margin mode reads them wrong
    Words flickering = {};  // every other reading has them wrong
    bool stays_busy = false;
  };

  // A write to a fuse word, and the supply at that moment.
  struct Burn {
    std::uint32_t offset, value;
    std::string pmic;             // all its registers
    std::uint32_t builtin_vcore;  // the register of QX2610, which has no such chip
  };

  // What the fuses show, and the controller's registers, are kept in `memory`.
  Fuses(std::uint16_t hw_code, SparseBytes& memory, const SparseBytes& pmic);

  // --- For the chip

  void BeforeRead(std::uint64_t address);
  // False for a register that is plain memory, to which the caller then writes.
  bool Write(std::uint64_t address, std::uint32_t value);
  void PowerOn();

  // --- For tests

  void Preset(const Words& blown);
  void Spoil(Faults faults);
  Words Blown() const;  // the words that aren't 0
  std::vector<Burn> Burns() const;
  std::vector<std::uint32_t> Triggers() const;  // what the ECC was told while it could blow
  bool IsUnlocked() const;
  bool IsInMarginMode() const;

 private:
  std::uint32_t Get(std::uint32_t offset) const;
  void Set(std::uint32_t offset, std::uint32_t value);
  bool HasMacro() const;
  std::uint32_t PowerDownBits() const;
  bool HasPower() const { return !(Get(0x230) & PowerDownBits()); }
  void Blow(std::uint32_t offset, std::uint32_t value);

  const std::uint16_t chip_;
  const std::uint32_t base_;
  SparseBytes& memory_;
  const SparseBytes& pmic_;

  mutable std::mutex lock_;
  Words blown_, loaded_;
  Faults faults_;
  Words flipped_;  // the flickering bits that the last reading had wrong
  std::vector<Burn> burns_;
  std::vector<std::uint32_t> triggers_;
  bool is_busy_ = false, is_reloading_ = false;  // each for one look
};

}  // namespace simulator::chip
