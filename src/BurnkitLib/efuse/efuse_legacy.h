// The older chips: the host drives their fuse controller through the boot ROM, and blows and
// verifies setting by setting.
#pragma once

#include <optional>

#include "BurnkitLib/efuse/efuse_base.h"
#include "BurnkitLib/efuse/legacy_voltages.h"

namespace burnkit {

struct LegacyFuses {
  // Null for a sequence that sets neither voltage nor read mode, and verifies once.
  void (*set_vcore)(EfuseComm&, VCoreLevel) = nullptr;
  VCoreLevel programming = kNormalVol, second_verification = kNormalVol;
  bool checks_at_low_voltage = true;  // marks and blown fuses, before the blow
  bool verifies_on_after_mismatch = true;
  bool powers_plls_down = false;
  bool raises_fsource = false;
  // The programming time for each 26 MHz of the bus, shifted right; 0 when it isn't set.
  uint32_t pgmt = 0, pgmt_shift = 0;

  int32_t marker = 0;  // the register id; 0 for none
  uint32_t reblow_bits = 0, broken_bits = 0;

  STATUS_E timeout = S_BROM_EFUSE_WRITE_TIMEOUT_WITHOUT_EFUSE_VERIFY;
  STATUS_E failed_wait = S_BROM_EFUSE_UNKNOW_EXCEPTION_WITHOUT_EFUSE_VERIFY;
  std::optional<STATUS_E> failed_write = {};  // instead of what the command says
};

const LegacyFuses* FindLegacyFuses(uint32_t bbchip_type);  // null for any other chip
// The sequence of BRom_QX2550, which each of these chips replaces. Nothing for any other chip.
std::optional<LegacyFuses> PlainFuses(uint32_t bbchip_type);

// Results from 1 to 6 are the steps of a blow: unlock, fuses, controller, programming time, lock
// and reload.
class EfuseLegacy : public EfuseBase {
 public:
  EfuseLegacy(const EfuseLink& link, const LegacyFuses& row) : EfuseBase(link), m_row(row) {}

  STATUS_E Test_WriteEfuse();

 private:
  struct Setting {
    enum Kind { kBit, kData, kSpare };

    std::string name;
    Kind kind;
    uint32_t address;
    std::vector<uint32_t> words;
    size_t first_word = 0;  // those before it are blown
    bool is_reblow = false;
    bool is_complete = false;  // no 1 is missing
  };

  void Write(const EfuseRecords& records) override;
  void Read(const EfuseRecords& records) override;

  std::vector<Setting> Collect(const EfuseRecords& records);
  void Begin();
  void Close();
  void CheckIfMarkedAsEfuseBroken();
  void CheckIfBlowBefore(Setting* setting);
  void BRom_WriteEfuse(const Setting& setting);

  void Efuse_WriteCmd32(uint32_t address, std::span<const uint32_t> data);
  void Program(uint32_t address, std::span<const uint32_t> data);
  void Verify(uint32_t address, const std::vector<uint32_t>& expected);
  void Reload();
  void Wait(uint32_t mask, uint32_t expected, uint32_t pause_ms);
  bool ReadsBack(uint32_t address, const std::vector<uint32_t>& expected);
  void Mark(const char* name, uint32_t bits);
  void PrtHRID();

  void SetMode(bool is_marginal);
  void SetVCore(VCoreLevel level);
  void WriteStep(STATUS_E step, int32_t reg_id, uint32_t value);

  const LegacyFuses m_row;
  uint32_t m_pgmt = 0;
};

}  // namespace burnkit
