#include "BurnkitLib/efuse/efuse_supply.h"

#include <cinttypes>

#include "BurnkitLib/efuse/efuse_log.h"
#include "BurnkitLib/host/pause.h"
#include "System/text.h"

namespace burnkit {
namespace {

constexpr uint64_t kMillivolt = 1000;

const PmicRow* PmicOf(EfuseComm& comm, const EfuseChip& chip, const EfuseOption& option) {
  if (EfuseSupply::IsLeftAlone(chip, option)) return nullptr;
  return chip.pmic ? chip.pmic : FindQX3230Pmic(comm, option.IsChipVariant());
}

// So that they can be measured on the board.
void LockVolForMeasure(EfuseComm& comm, uint32_t seconds) {
  if (seconds == 0 || !comm.ok()) return;
  EfuseFuncTrace().Print("Locking voltages for %u seconds...", seconds);
  for (; seconds != 0 && comm.ok(); --seconds) {
    Pause(1000);
    comm.CheckStop();
  }
  EfuseFuncTrace().Print("Lock voltages DONE");
}

}  // namespace

EfuseSupply::EfuseSupply(EfuseComm& comm, const EfuseChip& chip, const EfuseOption& option)
    : m_comm(comm),
      m_chip(chip),
      m_option(option),
      m_is_left_alone(IsLeftAlone(chip, option)),
      m_pmic(comm, PmicOf(comm, chip, option)) {}

void EfuseSupply::Write(EfuseChip::PmicWrite write) {
  if (write.address != 0) m_comm.WritePwr16(write.address, write.value);
}

VCore EfuseSupply::Rails(EfuseOption::Group group, const std::string& suffix, uint32_t main,
                         uint32_t pdn) const {
  return {m_option.GetOption(group, "vCore2" + suffix, main) * kMillivolt,
          m_option.GetOption(group, "vCore_PDN" + suffix, pdn) * kMillivolt};
}

void EfuseSupply::SetVolAtRead() {
  constexpr EfuseOption::Group kGroup = EfuseOption::kReadOption;
  const uint32_t fsource = m_option.GetOption(kGroup, "fSource", 0);
  const VCore vcore = m_chip.pdn_vcore != 0
                          ? Rails(kGroup, "", 0, 0)
                          : VCore{m_option.GetOption(kGroup, "vCore", 0) * kMillivolt};
  m_comm.Try([&] { Write(m_chip.before_read); });
  m_comm.Try([&] {
    if (fsource != 0) return m_pmic.SetFSrcVol(fsource);
    if (m_chip.reads_without_fsource) m_pmic.EnableFSrc(false);
  });
  if (vcore.main != 0) m_comm.Try([&] { m_pmic.SetVCoreVol(vcore); });
}

uint64_t EfuseSupply::Microvolts(EfuseOption::Voltage voltage) {
  if (!voltage.is_percent) return voltage.number * kMillivolt;
  if (m_option.IsBlownByBrom() && m_comm.ok()) {
    EfuseFuncTrace(TraceKind::kError)
        .Print("vCore can't be %u%% of a voltage that is left to the boot ROM.", voltage.number);
    m_comm.Fail(S_INVALID_ARGUMENTS);
  }
  return voltage.number * (m_pmic.GetVCoreDefaultVol() / 100) / kMillivolt * kMillivolt;
}

VCore EfuseSupply::Level(int level) {
  if (m_chip.levels[1] == 0) return {(10 + level) * m_pmic.GetVCoreDefaultVol() / 10};
  return {m_chip.levels.at(level + 1) * kMillivolt, m_chip.pdn_vcore * kMillivolt};
}

VCore EfuseSupply::GetWriteVCoreOption() {
  constexpr EfuseOption::Group kGroup = EfuseOption::kWriteOption;
  if (m_chip.pdn_vcore != 0) return Rails(kGroup, "", m_chip.write_vcore, m_chip.pdn_vcore);
  const std::optional<EfuseOption::Voltage> chosen = m_option.GetVoltage(kGroup, "vCore");
  return {chosen ? Microvolts(*chosen) : m_chip.write_vcore * kMillivolt};
}

// 0 after the last pass.
VCore EfuseSupply::GetVerifyVCore(uint32_t pass) {
  constexpr EfuseOption::Group kGroup = EfuseOption::kVerifyOption;
  const uint32_t usual = pass < m_chip.verify_vcores.size() ? m_chip.verify_vcores[pass] : 0;
  if (m_chip.pdn_vcore != 0) {
    return Rails(kGroup, sys::Format("_%u", pass), usual, usual != 0 ? m_chip.pdn_vcore : 0);
  }
  if (m_option.GetVoltage(kGroup, "vCore0")) {
    const auto chosen = m_option.GetVoltage(kGroup, sys::Format("vCore%u", pass));
    return {chosen ? Microvolts(*chosen) : 0};
  }
  if (m_chip.verify_vcores[0] != 0) return {usual * kMillivolt};
  return {pass < 2 ? Level(pass == 0 ? -1 : 0).main / kMillivolt * kMillivolt : 0};
}

void EfuseSupply::Plan() {
  m_pmic.CheckVCore(Level(0));
  m_fsource = m_option.GetOption(EfuseOption::kWriteOption, "fSource", m_chip.fsource);
  m_pmic.CheckFSrc(m_fsource);
  m_write_vcore = GetWriteVCoreOption();
  if (m_write_vcore.main != 0 || m_chip.write_vcore != 0) m_pmic.CheckVCore(m_write_vcore);
  for (uint32_t pass = 0; m_comm.ok(); ++pass) {
    const VCore voltage = GetVerifyVCore(pass);
    if (voltage.main == 0) break;
    m_pmic.CheckVCore(voltage);
    m_verify_passes.push_back(voltage);
  }
  if (m_comm.ok() && m_verify_passes.empty()) {
    EfuseFuncTrace(TraceKind::kWarning).Print("brom.ini asks for no verification.");
  }
}

void EfuseSupply::SetVCore(VCore voltage) {
  Write(m_chip.before_vcore);
  m_pmic.SetVCoreVol(voltage);
}

void EfuseSupply::SetVCoreLevel(int level) {
  if (level < -1 || level > 1 || Level(level).main == 0) return m_comm.Fail(S_INVALID_ARGUMENTS);
  SetVCore(Level(level));
}

void EfuseSupply::SetVolAtWrite() {
  if (m_is_left_alone && m_comm.ok()) EfuseFuncTrace().Print("Brom adjust  Voltage, omit...");
  Write(m_chip.before_write);
  m_pmic.SetFSrcVol(m_fsource);
  if (m_chip.reads_voltages_back && m_comm.ok()) {
    const uint16_t found = m_pmic.GetFSrcVol();
    EfuseFuncTrace().Print("Get fsource = %u: err = %d", found, m_comm.result());
  }
  if (m_write_vcore.main != 0) Write(m_chip.before_chosen_vcore);
  SetVCore(m_write_vcore.main != 0 ? m_write_vcore : Level(0));
  if (m_chip.reads_voltages_back && m_comm.ok()) {
    const uint64_t found = m_pmic.GetVCoreVol();
    EfuseFuncTrace().Print("Get vcore = %" PRIu64 ": err = %d", found, m_comm.result());
  }
  LockVolForMeasure(m_comm, m_option.GetOption(EfuseOption::kDebugOption, "LockVoltage", 0));
}

void EfuseSupply::PrepareVerify() {
  if (m_chip.verifies_without_fsource) m_pmic.EnableFSrc(false);
}

}  // namespace burnkit
