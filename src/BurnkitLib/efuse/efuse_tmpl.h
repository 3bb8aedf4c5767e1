// The later chips: all units are peeked, then written, then verified at several voltages.
#pragma once

#include "BurnkitLib/efuse/efuse_base.h"
#include "BurnkitLib/efuse/efuse_collector.h"
#include "BurnkitLib/efuse/efuse_supply.h"

namespace burnkit {

class EfuseTmpl : public EfuseBase {
 public:
  EfuseTmpl(const EfuseLink& link, const EfuseChip& chip);

 private:
  void Write(const EfuseRecords& records) override;
  void Read(const EfuseRecords& records) override;

  void PowerUp();
  void Blow(EfusePlan plan, EfuseSupply& supply);
  bool HasWork(const EfuseUnitList& list) const {
    return !list.empty() || m_option.AllowEmptyWrite();
  }
  // Drops the units that are blown with their copies. True when one of the others is partly so.
  bool PeekAll(EfuseUnitList* list);
  void WriteUnits(const EfuseUnitList& list, bool is_reblow, EfuseSupply& supply);
  // Also what an earlier blow has left: it may be weak, and a lock would make that final. The ECC
  // is switched only when this blow `needs_ecc`.
  void Verify(const EfuseUnitList& list, bool needs_ecc, EfuseSupply& supply);
  void VerifyPasses(const EfuseUnitList& list, EfuseSupply& supply);

  bool IsReblow() const { return m_is_marked_as_reblow && !m_chip.reblows_with_ecc; }
  bool UsesEcc() const;
  void ReloadSync();
  void SetMarginRead(bool on);
  void EnableECC(bool on);
  void SetBits(EfuseChip::Bits bits, uint32_t value);
  void BlowBits(EfuseChip::Bits bits) { m_comm.BlowBits(m_comm.Address(bits.reg_id), bits.mask); }
  bool IsMarked(EfuseChip::Bits mark);
  void MarkAsReBlow();
  void MarkAsBroken();

  const EfuseChip& m_chip;
  const EfuseOption m_option;
  bool m_is_marked_as_reblow = false;
};

}  // namespace burnkit
