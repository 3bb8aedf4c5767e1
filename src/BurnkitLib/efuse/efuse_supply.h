// Which voltages a chip gets when: its row's, unless brom.ini has others.
#pragma once

#include <vector>

#include "BurnkitLib/efuse/efuse_chips.h"
#include "BurnkitLib/efuse/efuse_option.h"

namespace burnkit {

// Failures become the result of `comm`.
class EfuseSupply {
 public:
  // Whether the voltages are left to the boot ROM.
  static bool IsLeftAlone(const EfuseChip& chip, const EfuseOption& option) {
    return chip.brom_may_supply && option.IsBlownByBrom();
  }

  // May ask the PMIC what it is.
  EfuseSupply(EfuseComm& comm, const EfuseChip& chip, const EfuseOption& option);

  void SetVolAtRead();  // as far as the target lets it

  // Works out every voltage of a blow, and fails for one that can't be set. It changes none, and
  // comes before all that follows.
  void Plan();
  void SetVolAtWrite();
  void PrepareVerify();
  const std::vector<VCore>& verify_passes() const { return m_verify_passes; }
  void SetVCore(VCore voltage);
  void SetVCoreLevel(int level);  // -1, 0 or 1

 private:
  VCore Level(int level);
  uint64_t Microvolts(EfuseOption::Voltage voltage);
  VCore Rails(EfuseOption::Group group, const std::string& suffix, uint32_t main,
              uint32_t pdn) const;
  VCore GetWriteVCoreOption();
  VCore GetVerifyVCore(uint32_t pass);
  void Write(EfuseChip::PmicWrite write);

  EfuseComm& m_comm;
  const EfuseChip& m_chip;
  const EfuseOption& m_option;
  const bool m_is_left_alone;
  EfusePMIC m_pmic;
  uint32_t m_fsource = 0;
  VCore m_write_vcore = {0};  // 0 for the normal level
  std::vector<VCore> m_verify_passes;
};

}  // namespace burnkit
