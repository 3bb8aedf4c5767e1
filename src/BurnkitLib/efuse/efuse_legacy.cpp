#include "BurnkitLib/efuse/efuse_legacy.h"

#include <algorithm>

#include "BurnkitLib/efuse/efuse_log.h"
#include "BurnkitLib/efuse/efuse_read.h"
#include "BurnkitLib/host/chip_types.h"
#include "BurnkitLib/host/steps.h"

namespace burnkit {
namespace {

enum Step : STATUS_E { kUnlock = 1, kFuses, kController, kProgrammingTime, kLock, kReload };

constexpr LegacyFuses kQX2610 = {
    .set_vcore = SetQX2610VCore,
    .programming = kHighVol,
    .second_verification = kHighVol,
    .verifies_on_after_mismatch = false,
    .pgmt = 195,
    .pgmt_shift = 1,
    .marker = EFUSE_SW_RES,
    .reblow_bits = 0x60,
    .broken_bits = 0x18,
};
constexpr LegacyFuses kQX2630 = {
    .set_vcore = SetQX2630VCore,
    .powers_plls_down = true,
    .pgmt = 195,
    .pgmt_shift = 2,
    .marker = EFUSE_M_HW_RES0,
    .reblow_bits = 0x18,
    .broken_bits = 0x06,
};
constexpr LegacyFuses kQX2670 = {
    .set_vcore = SetQX2670VCore,
    .second_verification = kHighVol,
    .checks_at_low_voltage = false,
    .raises_fsource = true,
    .marker = EFUSE_LOCK,
    .reblow_bits = 0xC0,
    .broken_bits = 0x30,
};

}  // namespace

const LegacyFuses* FindLegacyFuses(uint32_t bbchip_type) {
  if (bbchip_type == QX2610) return &kQX2610;
  if (bbchip_type == QX2630 || bbchip_type == QX2640) return &kQX2630;
  return bbchip_type == QX2670 ? &kQX2670 : nullptr;
}

std::optional<LegacyFuses> PlainFuses(uint32_t bbchip_type) {
  if (!FindLegacyFuses(bbchip_type)) return std::nullopt;
  return LegacyFuses{.pgmt = bbchip_type == QX2670 ? 197u : 195u,
                     .timeout = S_BROM_EFUSE_WRITE_TIMEOUT,
                     .failed_wait = kController,
                     .failed_write = kFuses};
}

void EfuseLegacy::Read(const EfuseRecords& records) { ReadRecords(m_comm, nullptr, records); }

// In the order in which they are blown.
std::vector<EfuseLegacy::Setting> EfuseLegacy::Collect(const EfuseRecords& records) {
  std::vector<Setting> settings;
  EfuseRequest request(records);
  const auto add = [&](const std::string& name, Setting::Kind kind, int32_t reg_id,
                       std::vector<uint32_t> words = {}) {
    settings.push_back({name, kind, m_comm.Address(reg_id), std::move(words)});
    return &settings.back().words;
  };
  const auto add_bits = [&](int32_t reg_id, uint32_t mask) {
    for (const EfuseBit& bit : BitsOf(records)) {
      if (bit.reg_id != reg_id || !(bit.mask & mask) || !request.Take(*bit.blow)) continue;
      add(bit.name, Setting::kBit, reg_id, {bit.mask});
    }
  };
  const auto& [common, secure, lock, stb, extra] = records;

  add_bits(EFUSE_CTRL, 0x13);
  if (common && request.Take(common->spare_blow)) {
    m_comm.Fail(ConvertSpareText(common->spare.text, add("SPARE", Setting::kSpare, EFUSE_SPARE0)));
  }
  if (common && request.Take(common->usb_id_blow)) {
    add("USB_PID", Setting::kData, EFUSE_USBPID, {common->usb_pid});
    add("USB_VID", Setting::kData, EFUSE_USBVID, {common->usb_vid});
  }
  add_bits(EFUSE_CTRL, 0x04);

  if (secure && request.Take(secure->ac_key_blow)) {
    m_comm.Fail(
        ConvertKeyText(secure->ac_key.text, 16, add("AC_KEY", Setting::kData, EFUSE_AC_KEY)));
  }
  if (secure && request.Take(secure->sbc_pubk_hash_blow)) {
    m_comm.Fail(HashPublicKey(*secure, add("SBC_PUBK_HASH", Setting::kData, EFUSE_SBC_PUBK_HASH)));
  }
  add_bits(EFUSE_SEC_CTRL, 0xFF);

  add_bits(EFUSE_LOCK, 7);
  add_bits(EFUSE_SEC_LOCK, 7);
  if (m_comm.ok()) request.WarnOfTheRest();
  return settings;
}

void EfuseLegacy::Write(const EfuseRecords& records) {
  std::vector<Setting> settings = Collect(records);
  if (settings.empty()) return;
  Begin();
  if (!m_comm.ok()) return;
  const Guard guard(m_comm, [this] { Close(); });

  Reload();  // a blow that was stopped before its own has left fuses that don't show yet
  if (m_row.checks_at_low_voltage) {
    SetMode(/*is_marginal=*/true);
    SetVCore(kLowVol);
  }
  CheckIfMarkedAsEfuseBroken();
  SetMode(/*is_marginal=*/true);
  std::vector<uint32_t> incomplete;
  for (Setting& setting : settings) {
    CheckIfBlowBefore(&setting);
    if (!setting.is_complete) incomplete.push_back(setting.address);
  }
  RefuseLocked(incomplete);

  if (m_row.raises_fsource) SetBlowFSourceVol(m_comm);
  for (const Setting& setting : settings) {
    m_comm.CheckStop();
    if (m_comm.ok()) BRom_WriteEfuse(setting);
  }
}

STATUS_E EfuseLegacy::Test_WriteEfuse() {
  if (m_comm.bbchip_type() != QX2610) return S_DONE;
  EfuseLogger::Open();
  VelkTrace().Print("BRom_QX2610::Test_WriteEfuse()...");
  Begin();
  if (m_comm.ok()) {
    const Guard guard(m_comm, [this] { Close(); });
    CheckIfMarkedAsEfuseBroken();
    constexpr uint32_t kAllOnes[] = {UINT32_MAX};
    m_comm.FailAs(kFuses, [&] { Efuse_WriteCmd32(m_comm.Address(EFUSE_SPARE0), kAllOnes); });
  }
  return m_comm.result();
}

// What can refuse a blow before a voltage is changed.
void EfuseLegacy::Begin() {
  NeedUnlockWord();
  m_comm.CheckStop();
  m_comm.PrepareLink();
  if (m_row.pgmt == 0) return;
  const uint32_t khz = m_comm.Agreed([this] {
    uint32_t found = 0;
    m_comm.OnBootRom([&](BRom_Base& brom) { return brom.GetBusFreq(&found); });
    return found;
  });
  if (!m_comm.ok()) return;
  EfuseFuncTrace().Print("Get bus freq. (%u) ...", khz);
  if (khz == 0) m_comm.Fail(S_UNSUPPORTED_OPERATION);
  m_pgmt = (khz + 25999) / 26000 * m_row.pgmt >> m_row.pgmt_shift;
}

void EfuseLegacy::Close() {
  m_comm.Anyway([&] { WriteStep(kLock, EFUSE_BPKEY, 0); });
  m_comm.Anyway([&] { SetMode(/*is_marginal=*/false); });
  m_comm.Anyway([&] { SetVCore(kNormalVol); });
}

void EfuseLegacy::CheckIfMarkedAsEfuseBroken() {
  if (m_row.marker == 0 ||
      m_comm.ReadBitsTwice(m_comm.Address(m_row.marker), m_row.broken_bits) == 0) {
    return;
  }
  EfuseFuncTrace(TraceKind::kError).Print("It's marked as Efuse Broken! return Blow Error ");
  m_comm.Fail(S_BROM_EFUSE_BLOW_ERROR);
}

void EfuseLegacy::CheckIfBlowBefore(Setting* setting) {
  m_comm.CheckStop();
  const std::vector<uint32_t>& words = setting->words;
  const std::vector<uint32_t> found = m_comm.ReadTwice(setting->address, words.size());
  if (!m_comm.ok()) return;
  setting->is_complete = std::ranges::equal(
      words, found, [](uint32_t word, uint32_t there) { return (word & ~there) == 0; });
  if (setting->kind == Setting::kBit) {
    setting->is_reblow = found[0] & words[0];
    return;
  }
  const size_t same = std::ranges::mismatch(found, words).in1 - found.begin();
  const bool is_data = setting->kind == Setting::kData;
  for (size_t i = same; i < words.size(); ++i) {
    // Data are taken up again only from a word that is untouched.
    if (!(found[i] & (is_data && i == same ? UINT32_MAX : ~words[i]))) continue;
    const uint32_t at = setting->address + 4 * i;
    EfuseFuncTrace(TraceKind::kError)
        .Print("S_BROM_EFUSE_VALUE_IS_NOT_ZERO , data[%zu] to write: %s, readback: %s", i,
               m_comm.Show(at, words[i]).c_str(), m_comm.Show(at, found[i]).c_str());
    return m_comm.Fail(S_BROM_EFUSE_VALUE_IS_NOT_ZERO);
  }
  if (!is_data || found[0] == 0) return;
  setting->first_word = same;
  setting->is_reblow = true;
}

void EfuseLegacy::BRom_WriteEfuse(const Setting& setting) {
  const uint32_t address = setting.address + 4 * setting.first_word;
  const auto words = std::span(setting.words).subspan(setting.first_word);
  if (words.empty()) {
    EfuseFuncTrace().Print(
        "Already blow the specified data, no need to blow again. addr:0x%x len:%zu",
        setting.address, setting.words.size());
    return Verify(setting.address, setting.words);  // the call that blew them may have failed there
  }
  EfuseFuncTrace().Print("Write Efuse Setting [%s]", setting.name.c_str());
  if (setting.kind == Setting::kBit && setting.is_reblow) Mark("re-blow", m_row.reblow_bits);
  if (setting.kind != Setting::kSpare) Efuse_WriteCmd32(address, words);
  for (uint32_t i = 0; setting.kind == Setting::kSpare && i < words.size(); ++i) {
    m_comm.FailAs(
        kFuses, [&] { Efuse_WriteCmd32(address + 4 * i, words.subspan(i, 1)); },
        /*unless=*/{S_BROM_EFUSE_BLOW_ERROR, S_BROM_EFUSE_UNKNOW_EXCEPTION_WITHOUT_EFUSE_VERIFY});
  }
  if (setting.kind == Setting::kData && setting.is_reblow) Mark("re-blow", m_row.reblow_bits);
  if (m_comm.ok()) return;
  EfuseFuncTrace(TraceKind::kError)
      .Print("Efuse_WriteCmd32 wrtie setting [%s] ERROR (%d)", setting.name.c_str(),
             m_comm.result());
  if (m_comm.result() != S_BROM_EFUSE_BLOW_ERROR) return;
  m_comm.Anyway([&] { Mark("efuse broken", m_row.broken_bits); });
}

void EfuseLegacy::Mark(const char* name, uint32_t bits) {
  if (m_row.marker == 0 || !m_comm.ok()) return;
  EfuseFuncTrace().Print("Mark the device as %s ...", name);
  const uint32_t address = m_comm.Address(m_row.marker);
  uint32_t found = 0;
  m_comm.FailAs(kController, [&] { found = m_comm.ReadBitsTwice(address, bits); });
  if (found == bits) return;
  Efuse_WriteCmd32(address, {&bits, 1});
  if (!m_comm.ok()) EfuseFuncTrace(TraceKind::kError).Print("write ERROR (%d)", m_comm.result());
}

void EfuseLegacy::Efuse_WriteCmd32(uint32_t address, std::span<const uint32_t> data) {
  if (!m_comm.ok()) return;
  EfuseFuncTrace().Print("Efuse_WriteCmd BaseAddr = 0x%08x, num_of_word = %zu", address,
                         data.size());
  for (uint32_t i = 0; i < data.size(); ++i) {
    EfuseFuncTrace().Print("Data [%u] = %s ", i, m_comm.Show(address + 4 * i, data[i]).c_str());
  }
  if (m_row.powers_plls_down) {
    PowerDownMEMPLL(m_comm);
    PowerDownMDPLL(m_comm);
  }
  SetMode(/*is_marginal=*/true);
  SetVCore(kLowVol);
  std::vector<uint32_t> expected;
  m_comm.FailAs(kFuses, [&] { expected = m_comm.ReadTwice(address, data.size()); });
  if (!m_comm.ok()) return;
  for (size_t i = 0; i < data.size(); ++i) expected[i] |= data[i];

  Program(address, data);
  Verify(address, expected);
}

void EfuseLegacy::Verify(uint32_t address, const std::vector<uint32_t>& expected) {
  SetMode(/*is_marginal=*/true);
  SetVCore(kLowVol);
  bool holds = ReadsBack(address, expected);
  if (m_row.set_vcore && (holds || m_row.verifies_on_after_mismatch)) {
    SetMode(/*is_marginal=*/false);
    SetVCore(m_row.second_verification);
    holds &= ReadsBack(address, expected);
  }
  if (!holds) m_comm.Fail(S_BROM_EFUSE_BLOW_ERROR);
  if (m_row.second_verification != kNormalVol) SetVCore(kNormalVol);
}

// From the unlock to the reload.
void EfuseLegacy::Program(uint32_t address, std::span<const uint32_t> data) {
  SetMode(/*is_marginal=*/false);
  SetVCore(kNormalVol);
  m_comm.FailAs(kController, [&] {
    const uint32_t state = m_comm.ReadWord(m_comm.Address(EFUSE_CON));
    EfuseFuncTrace().Print("Before write the busy bit is (0x%08x)", state);
  });
  WriteStep(kUnlock, EFUSE_BPKEY, m_unlock_word);
  if (m_row.set_vcore) PrtHRID();
  if (m_row.pgmt != 0) {
    WriteStep(kController, EFUSE_PGMT, m_pgmt);
    m_comm.FailAs(kProgrammingTime, [&] {
      const uint32_t found = m_comm.ReadWord(m_comm.Address(EFUSE_PGMT));
      EfuseFuncTrace().Print("(%s) EFUSE_PGMT = 0x%08x", BBChipTypeToName(m_comm.bbchip_type()),
                             found);
    });
  }
  if (m_row.programming != kNormalVol) SetVCore(m_row.programming);
  const auto write = [&] { m_comm.WriteAtOnce(address, data); };
  m_row.failed_write ? m_comm.FailAs(*m_row.failed_write, write) : write();

  Wait(kEfuseBusy, 0, 100);
  WriteStep(kLock, EFUSE_BPKEY, 0);
  Reload();
}

void EfuseLegacy::Reload() {
  WriteStep(kReload, EFUSE_CON, kEfuseReload);
  Wait(kEfuseValid, kEfuseValid, 0);
}

void EfuseLegacy::Wait(uint32_t mask, uint32_t expected, uint32_t pause_ms) {
  m_comm.WaitForMask({mask, expected, kEfuseReloadTime, pause_ms, /*heeds_stop=*/true,
                      m_row.timeout, m_row.failed_wait});
}

bool EfuseLegacy::ReadsBack(uint32_t address, const std::vector<uint32_t>& expected) {
  const auto read = [&] {
    std::vector<uint32_t> words;
    m_comm.FailAs(kFuses, [&] { words = m_comm.ReadCmd32(address, expected.size()); });
    return words;
  };
  const std::vector<uint32_t> found = read();
  if (!m_comm.ok() || found == expected) return m_comm.ok();
  const size_t i = std::ranges::mismatch(found, expected).in1 - found.begin();
  EfuseFuncTrace(TraceKind::kError)
      .Print("Efuse write data incorrectly [%zu]: Data_w = %s, Data_r = %s", i + 1,
             m_comm.Show(address + 4 * i, expected[i]).c_str(),
             m_comm.Show(address + 4 * i, found[i]).c_str());
  m_comm.IsConfirmed(found, read);
  return false;
}

// Tells the log which chip this is.
void EfuseLegacy::PrtHRID() {
  for (const uint32_t offset : {0, 4}) {
    uint32_t word = 0;
    if (m_comm.Try([&] { word = m_comm.ReadWord(m_comm.Address(EFUSE_HRID) + offset); })) {
      EfuseFuncTrace().Print("##D Value## 0x%x ...", word);
    }
  }
}

void EfuseLegacy::SetMode(bool is_marginal) {
  if (!m_row.set_vcore || !m_comm.ok()) return;
  EfuseFuncTrace().Print("Set to %s Mode ...", is_marginal ? "Marginal" : "Normal");
  const uint32_t address = m_comm.Address(EFUSE_CON);
  m_comm.WriteWord(address, (m_comm.ReadWord(address) & ~0x30u) | (is_marginal ? 0x30 : 0x10));
  const uint32_t found = m_comm.ReadWord(address);
  if (m_comm.ok()) EfuseFuncTrace().Print("New CON setting (0x%x)  ...", found);
}

void EfuseLegacy::SetVCore(VCoreLevel level) {
  if (m_row.set_vcore) m_row.set_vcore(m_comm, level);
}

void EfuseLegacy::WriteStep(STATUS_E step, int32_t reg_id, uint32_t value) {
  m_comm.FailAs(step, [&] { m_comm.WriteAtOnce(m_comm.Address(reg_id), {&value, 1}); });
}

}  // namespace burnkit
