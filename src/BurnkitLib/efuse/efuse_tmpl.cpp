#include "BurnkitLib/efuse/efuse_tmpl.h"

#include <cinttypes>

#include "BurnkitLib/efuse/efuse_log.h"
#include "BurnkitLib/efuse/efuse_read.h"
#include "BurnkitLib/host/pause.h"

namespace burnkit {

EfuseTmpl::EfuseTmpl(const EfuseLink& link, const EfuseChip& chip)
    : EfuseBase(link), m_chip(chip), m_option(chip.model) {
  if (const EfuseField* const key = chip.layout->Find(EfuseField::kHdmiKey)) {
    m_comm.AddSecret(key->address, kHdmiKeySize);
  }
  if (chip.layout->Find(EfuseField::kSpareForUsbId)) {
    m_comm.AddSecret(m_comm.Address(EFUSE_USBPID), 8);
  }
  for (const StbKey& key : kStbKeys) {
    if (const auto address = m_comm.map()[key.reg_id]) m_comm.AddSecret(*address, key.size);
  }
  for (const EfuseItem& row : kEfuseItems) {
    const auto address = m_comm.map()[row.reg_id];
    if (address && row.kind == EFUSE_ITEM_BYTES) m_comm.AddSecret(*address, kItemSize);
  }
}

void EfuseTmpl::Read(const EfuseRecords& records) {
  PowerUp();
  m_comm.Try([&] { EfuseSupply(m_comm, m_chip, m_option).SetVolAtRead(); });
  ReadRecords(m_comm, &m_chip, records);
  for (const EfuseOption::ExtraReg& extra : m_option.GetExtraRegs()) {
    if (!m_comm.ok()) return;
    uint32_t value = 0;
    if (m_comm.Try([&] { value = m_comm.ReadWord(extra.address); })) {
      EfuseFuncTrace().Print("extra register[%08x] = %s", extra.address,
                             m_comm.Show(extra.address, value).c_str());
    } else {
      EfuseFuncTrace(TraceKind::kError).Print("error reading extra register[%08x]!", extra.address);
    }
  }
}

void EfuseTmpl::Write(const EfuseRecords& records) {
  m_option.TellPlace();
  if (const std::optional<std::string> typo = m_option.FindTypo()) {
    EfuseFuncTrace(TraceKind::kError).Print("%s", typo->c_str());
    return m_comm.Fail(S_INVALID_ARGUMENTS);
  }
  EfusePlan plan;
  m_comm.Fail(Collect(*m_chip.layout, m_comm.map(), records, m_option.GetExtraRegs(), &plan));
  if (plan.data.empty() && plan.locks.empty()) return;
  NeedUnlockWord();
  if (m_comm.ok() && !m_comm.ReachesPmic() && !EfuseSupply::IsLeftAlone(m_chip, m_option)) {
    EfuseFuncTrace(TraceKind::kError)
        .Print("This boot ROM sets no voltage for the host: see [BLOWN] brom in option.ini.");
    m_comm.Fail(S_UNSUPPORTED_OPERATION);
  }
  m_comm.CheckStop();
  if (!m_comm.ok()) return;

  m_comm.PrepareLink();
  EfuseSupply supply(m_comm, m_chip, m_option);
  supply.Plan();
  PowerUp();
  if (m_comm.ok()) Blow(std::move(plan), supply);
}

void EfuseTmpl::PowerUp() {
  for (const uint32_t bit : m_chip.power_down) {
    if (bit == 0 || !m_comm.ok()) return;
    SetBits({kEfuseMacro, bit}, 0);
    EfuseFuncTrace().Print("EFUSE macro power up (err=%d)", m_comm.result());
    Pause(1);
  }
}

void EfuseTmpl::Blow(EfusePlan plan, EfuseSupply& supply) {
  const Guard guard(m_comm, [&] {
    m_comm.Anyway([&] {
      EfuseFuncTrace().Print("Locking EFUSE_BPKEY...");
      m_comm.WriteWord(m_comm.Address(EFUSE_BPKEY), 0);
    });
    m_comm.Anyway([&] { SetMarginRead(false); });
    m_comm.Anyway([&] { supply.SetVCoreLevel(0); });
  });

  ReloadSync();
  if (!m_option.IgnoreBrokenMark() && IsMarked(m_chip.broken_mark)) {
    EfuseFuncTrace(TraceKind::kError).Print("It's marked as Efuse Broken!");
    m_comm.Fail(S_BROM_EFUSE_ALREADY_BROKEN);
  }
  m_is_marked_as_reblow = IsMarked(m_chip.reblow_mark);
  if (m_is_marked_as_reblow) EfuseFuncTrace().Print("It's marked as Re-Blow!");
  const EfusePlan asked = plan;
  const bool has_locks_alone = !HasWork(asked.data);
  const bool reblows_data = PeekAll(&plan.data), reblows_locks = PeekAll(&plan.locks);
  if (m_comm.ok() && has_locks_alone && !plan.locks.empty()) {
    EfuseFuncTrace(TraceKind::kError).Print("Locks alone need AllowEmptyWrite in brom.ini.");
    m_comm.Fail(S_INVALID_ARGUMENTS);
  }
  if (!m_comm.ok()) return;

  EfuseFuncTrace().Print("Unlocking EFUSE_BPKEY...");
  m_comm.WriteWord(m_comm.Address(EFUSE_BPKEY), m_unlock_word);
  const bool blows_data = HasWork(plan.data);
  // An earlier call may have broken off before the ECC was on, and behind a lock it would stay off.
  const bool needs_ecc = blows_data || (HasWork(plan.locks) && !reblows_locks && UsesEcc());
  if (needs_ecc) WriteUnits(plan.data, reblows_data, supply);
  Verify(asked.data, needs_ecc, supply);
  ReloadSync();
  const bool blows_locks = m_comm.ok() && HasWork(plan.locks);
  if (blows_locks) WriteUnits(plan.locks, reblows_locks, supply);
  Verify(asked.locks, blows_locks, supply);
  if (supply.verify_passes().empty()) ReloadSync();  // or a read wouldn't show the locks
  const bool has_blown = blows_data || blows_locks;
  if (m_comm.result() == S_BROM_EFUSE_BLOW_ERROR && has_blown && !m_option.IgnoreBrokenMark()) {
    m_comm.Anyway([&] { MarkAsBroken(); });
  }
}

bool EfuseTmpl::PeekAll(EfuseUnitList* list) {
  bool is_reblow = false;
  EfuseUnitList rest;
  std::vector<uint32_t> incomplete;
  for (EfuseUnit& unit : *list) {
    m_comm.CheckStop();
    const EfuseUnit::State state = unit.Peek(m_comm);
    is_reblow |= state == EfuseUnit::kBlownPartly;
    if (state != EfuseUnit::kBlown) incomplete.push_back(unit.address);
    if (state == EfuseUnit::kBlown && !m_option.AllowEmptyWrite()) {
      if (unit.HasCopy(m_comm)) continue;
      unit.lacks_copy_alone = true;
    }
    rest.push_back(std::move(unit));
  }
  RefuseLocked(incomplete);
  *list = std::move(rest);
  return is_reblow;
}

void EfuseTmpl::WriteUnits(const EfuseUnitList& list, bool is_reblow, EfuseSupply& supply) {
  supply.SetVolAtWrite();
  SetMarginRead(false);
  m_comm.CheckStop();
  if (is_reblow) MarkAsReBlow();
  for (const EfuseUnit& unit : list) {
    m_comm.CheckStop();
    unit.Write(m_comm);
  }
}

void EfuseTmpl::Verify(const EfuseUnitList& list, bool needs_ecc, EfuseSupply& supply) {
  if (!HasWork(list)) return;
  supply.PrepareVerify();
  if (!m_comm.ok()) return;
  if (IsReblow()) EfuseFuncTrace().Print("Verifying Re-blow registers....");
  if (!needs_ecc || !UsesEcc()) return VerifyPasses(list, supply);
  EnableECC(true);
  VerifyPasses(list, supply);
  if (!m_comm.ok() || m_option.GetOption(EfuseOption::kVerifyOption, "FlipECC", 0) == 0) return;
  EnableECC(false);
  VerifyPasses(list, supply);
  m_comm.Anyway([&] { EnableECC(true); });
}

bool EfuseTmpl::UsesEcc() const {
  return !IsReblow() && m_chip.ecc_enable.mask != 0 && m_option.EnableECC();
}

// Each voltage in both read modes, beginning with the mode in which the one before has ended.
void EfuseTmpl::VerifyPasses(const EfuseUnitList& list, EfuseSupply& supply) {
  bool is_margin = false;
  for (const VCore& voltage : supply.verify_passes()) {
    if (m_chip.pdn_vcore != 0) Pause(1);  // two rails take a moment after a switch
    supply.SetVCore(voltage);
    for (const bool is_second : {false, true}) {
      is_margin ^= is_second;
      SetMarginRead(is_margin);
      ReloadSync();
      if (!m_comm.ok()) return;
      EfuseFuncTrace().Print("verifying @ vCore = %" PRIu64 "mV, %s mode...", voltage.main / 1000,
                             is_margin ? "marginal" : "normal");
      for (const EfuseUnit& unit : list) {
        m_comm.CheckStop();
        unit.Verify(m_comm);
      }
    }
  }
}

void EfuseTmpl::SetBits(EfuseChip::Bits bits, uint32_t value) {
  m_comm.SetBits(m_comm.Address(bits.reg_id), bits.mask, value);
}

void EfuseTmpl::ReloadSync() {
  if (!m_comm.ok()) return;
  SetBits({EFUSE_CON, kEfuseReload}, kEfuseReload);
  m_comm.WaitForMask({kEfuseValid, kEfuseValid, kEfuseReloadTime});
  EfuseFuncTrace().Print("EFUSE register %s.", m_comm.ok() ? "reloaded" : "failed to reload");
}

void EfuseTmpl::SetMarginRead(bool on) {
  const auto& [bits, normal] = m_chip.read_mode;
  SetBits(bits, on ? bits.mask : normal);
}

// The enable bit is a fuse, and stays.
void EfuseTmpl::EnableECC(bool on) {
  if (on) BlowBits(m_chip.ecc_enable);
  SetBits({kEfuseDebugMode, 7}, on ? 4 : 3);
  EfuseFuncTrace().Print("verifying with ECC %s... (err=%d)", on ? "on" : "off", m_comm.result());
}

bool EfuseTmpl::IsMarked(EfuseChip::Bits mark) {
  return m_comm.ReadBitsTwice(m_comm.Address(mark.reg_id), mark.mask) != 0;
}

void EfuseTmpl::MarkAsReBlow() {
  if (!m_comm.ok()) return;
  BlowBits(m_chip.reblow_mark);
  m_is_marked_as_reblow = true;
  if (m_comm.ok()) return EfuseFuncTrace().Print("Marked the device as re-blow...");
  EfuseFuncTrace(TraceKind::kError).Print("Failed to mark as re-blow (err %d)", m_comm.result());
}

void EfuseTmpl::MarkAsBroken() {
  BlowBits(m_chip.broken_mark);
  if (m_comm.ok()) return EfuseFuncTrace().Print("Marked the device as efuse broken");
  EfuseFuncTrace(TraceKind::kError).Print("Failed to mark as broken (err=%d)", m_comm.result());
}

}  // namespace burnkit
