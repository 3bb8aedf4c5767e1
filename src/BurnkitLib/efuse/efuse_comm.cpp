#include "BurnkitLib/efuse/efuse_comm.h"

#include <algorithm>
#include <utility>

#include "BurnkitLib/agent/registers.h"
#include "BurnkitLib/efuse/efuse_log.h"
#include "BurnkitLib/host/deadline.h"
#include "BurnkitLib/host/debugconf.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/steps.h"
#include "CommonUtility/stop_word.h"
#include "System/text.h"

namespace burnkit {
namespace {

constexpr STATUS_E kAgentSaidNo = 5;  // at the end of a whole command
constexpr uint32_t kCopyTime = 20;    // adapters hold short answers back for up to 16 ms

}  // namespace

EfuseComm::EfuseComm(const EfuseLink& link)
    : m_link(link), m_map(link.bbchip_type), m_da(link.com, nullptr) {
  if (link.brom) m_ignore_stop.emplace(*link.brom);
  if (const auto ac_key = m_map[EFUSE_AC_KEY]) AddSecret(*ac_key, 16);
  if (const auto spare = m_map[EFUSE_SPARE0]) AddSecret(*spare, 12);
}

// The caller's next command, or that of a disconnect, could become fuse data as well.
EfuseComm::~EfuseComm() {
  if (m_link_failure == S_DONE || !m_may_be_unprotected) return;
  EfuseFuncTrace(TraceKind::kError)
      .Print("The link broke while fuses could be blown: the port is closed.");
  m_link.com->Close();
}

void EfuseComm::CheckStop() {
  if (m_heeds_stop && HoldsStop(m_link.p_stopflag)) Fail(S_STOP);
}

void EfuseComm::Anyway(const std::function<void()>& steps) {
  if (m_link_failure != S_DONE) return;
  const STATUS_E before = std::exchange(m_result, S_DONE);
  const bool heeded_stop = std::exchange(m_heeds_stop, false);
  steps();
  m_heeds_stop = heeded_stop;
  if (before != S_DONE) m_result = before;
}

bool EfuseComm::Try(const std::function<void()>& steps) {
  if (!ok()) return false;
  steps();
  const bool succeeded = ok();
  if (m_link_failure == S_DONE && m_result != S_STOP) m_result = S_DONE;
  return succeeded;
}

void EfuseComm::FailAs(STATUS_E code, const std::function<void()>& steps,
                       std::initializer_list<STATUS_E> unless) {
  if (!ok()) return;
  steps();
  if (std::ranges::count(unless, m_result) == 0) m_result = MapFailure(m_result, code);
}

// The agent's next command drops them. In the boot ROM they would spoil its echo.
void EfuseComm::LetCopiesCome() const {
  if (!m_link.brom && ok()) Pause(kCopyTime);
}

void EfuseComm::FailForDoubt() {
  if (!ok()) return;
  EfuseFuncTrace(TraceKind::kError).Print("Two readings of the same differ.");
  Fail(S_BROM_EFUSE_UNKNOW_EXCEPTION_WITHOUT_EFUSE_VERIFY);
}

void EfuseComm::OnBootRom(const std::function<STATUS_E(BRom_Base&)>& commands) {
  if (!m_link.brom) Fail(S_INVALID_ARGUMENTS);
  if (!ok()) return;
  const uint32_t broken_before = m_link.brom->broken_commands();
  Fail(commands(*m_link.brom));
  if (m_link.brom->broken_commands() == broken_before) return;
  Fail(S_BK_COMMUNICATION_ERROR_WITHOUT_EFUSE_VERIFY);
  m_link_failure = m_result;
}

void EfuseComm::OnAgent(const std::function<STATUS_E(DA_cmd&)>& command) {
  if (m_link.brom) Fail(S_INVALID_ARGUMENTS);
  if (!ok()) return;
  Fail(command(m_da));
  if (m_result != kAgentSaidNo) m_link_failure = m_result;
}

void EfuseComm::OnWrapper(const std::function<STATUS_E(BRom_PWR&)>& command) {
  OnBootRom([&](BRom_Base& brom) -> STATUS_E {
    if (m_pwr) return command(*m_pwr);
    std::optional<BRom_PWR> pwr = CreateBRomPWR(brom);
    if (!pwr) {
      EfuseFuncTrace(TraceKind::kError).Print("can't create pwr driver");
      return S_UNSUPPORTED_OPERATION;
    }
    const debugconf& switches = debugconf::instance();
    if (const STATUS_E result = pwr->init(switches.get_hex("pwr.config", BRom_PWR::kUsualConfig),
                                          switches.get_hex("pwr.timeout", 0))) {
      EfuseFuncTrace(TraceKind::kError).Print("pwr_init()=%d", result);
      return S_UNSUPPORTED_OPERATION;
    }
    return command(m_pwr.emplace(*pwr));
  });
}

void EfuseComm::PrepareLink() {
  if (m_link.brom) OnBootRom(&BRom_Base::SetReg_DisableWatchDogTimer);
}

// The unlock word is a secret, too.
bool EfuseComm::IsSecret(uint32_t address, size_t count) const {
  const auto overlaps = [&](const Range& range) {
    return address < uint64_t{range.address} + range.size && range.address < address + 4 * count;
  };
  return overlaps({Address(EFUSE_BPKEY), 4}) || std::ranges::any_of(m_secrets, overlaps);
}

std::string EfuseComm::Show(uint32_t address, uint32_t value) const {
  return IsSecret(address, 1) ? "(secret)" : sys::Format("0x%08x", value);
}

std::vector<uint32_t> EfuseComm::ReadCmd32(uint32_t address, size_t count) {
  std::vector<uint32_t> words(count);
  const auto read = [&](const auto& command) {
    std::optional<SecretScope> secret;
    if (IsSecret(address, count)) secret.emplace();
    command();
  };
  if (m_link.brom && ok()) {
    read([&] { OnBootRom([&](BRom_Base& brom) { return brom.BRom_ReadCmd32(address, words); }); });
    EfuseFuncTrace().Print("Brom Read [%08x] (err=%d)", address, m_result);
  }
  for (uint32_t i = 0; !m_link.brom && ok() && i < count; ++i) {
    const uint32_t at = address + 4 * i;
    read([&] { OnAgent([&](DA_cmd& da) { return CMD_ReadReg32(da, at, &words[i]); }); });
    EfuseFuncTrace().Print("Read [%08x] --> current index [%u/%zu] <-- %s (err=%d)", at, i, count,
                           Show(at, words[i]).c_str(), m_result);
  }
  if (!ok()) std::ranges::fill(words, 0);
  return words;
}

void EfuseComm::WriteAtOnce(uint32_t address, std::span<const uint32_t> words) {
  if (!ok()) return;
  const bool is_protection = address == Address(EFUSE_BPKEY);
  if (is_protection && words[0] != 0) m_may_be_unprotected = true;
  {
    std::optional<SecretScope> secret;
    if (IsSecret(address, words.size())) secret.emplace();
    if (m_link.brom) {
      OnBootRom([&](BRom_Base& brom) { return brom.BRom_WriteCmd32(address, words); });
    }
    for (uint32_t i = 0; !m_link.brom && i < words.size(); ++i) {
      OnAgent([&](DA_cmd& da) { return CMD_WriteReg32(da, address + 4 * i, words[i]); });
    }
  }
  if (is_protection && words[0] == 0 && ok()) m_may_be_unprotected = false;
  if (m_link.brom) {
    EfuseFuncTrace().Print("Brom Write [%08x]  (err=%d)", address, m_result);
  } else {
    EfuseFuncTrace().Print("Write [%08x] --> %s (err=%d)", address, Show(address, words[0]).c_str(),
                           m_result);
  }
}

void EfuseComm::WriteCmd32(uint32_t address, std::span<const uint32_t> words) {
  const size_t at_once = m_link.brom ? words.size() : 1;
  for (uint32_t i = 0; i < words.size(); i += at_once) {
    WriteAtOnce(address + 4 * i, words.subspan(i, at_once));
    if (address == Address(EFUSE_CON)) continue;
    WaitForMask({.mask = kEfuseBusy, .expected = 0, .timeout_ms = 1000, .heeds_stop = false});
  }
}

void EfuseComm::SetBits(uint32_t address, uint32_t mask, uint32_t value) {
  const uint32_t before = ReadWord(address), after = (before & ~mask) | (value & mask);
  if (after != before) WriteWord(address, after);
}

void EfuseComm::BlowBits(uint32_t address, uint32_t bits) {
  if (ReadBitsTwice(address, bits) != bits) WriteWord(address, bits);
}

void EfuseComm::WaitForMask(const Wait& wait) {
  const Deadline deadline(AnswerTime(wait.timeout_ms));
  // A host that was held up looks once more before it gives up.
  for (bool is_last = false; ok();) {
    Pause(wait.pause_ms);
    uint32_t state = 0;
    FailAs(wait.unreadable, [&] { state = ReadWord(Address(EFUSE_CON)); });
    if (!ok()) return EfuseFuncTrace(TraceKind::kError).Print("Error reading the mask!");
    if ((state & wait.mask) == wait.expected) return;
    if (is_last) {
      EfuseFuncTrace(TraceKind::kError)
          .Print("Wait for mask [0x%04x] == %u --> Timeout", wait.mask, wait.expected);
      Fail(wait.timeout);
    }
    is_last = deadline.IsOver();
    if (wait.heeds_stop) CheckStop();
  }
}

uint16_t EfuseComm::ReadPwr16(uint16_t address) {
  const auto read = [&] {
    uint16_t value = 0;
    if (m_link.brom) {
      OnWrapper([&](BRom_PWR& pwr) { return pwr.read16(address, &value); });
    } else {
      OnAgent([&](DA_cmd& da) { return CMD_ReadPwr16(da, address, &value); });
    }
    return ok() ? value : uint16_t{0};
  };
  std::optional<uint16_t>& known = m_known_pwr16[address];
  const uint16_t value = Agreed(read, known);
  if (ok()) known = value;
  return value;
}

void EfuseComm::WritePwr16(uint16_t address, uint16_t value) {
  if (!ok()) return;
  if (m_link.brom) {
    OnWrapper([&](BRom_PWR& pwr) { return pwr.write16(address, value); });
  } else {
    OnAgent([&](DA_cmd& da) { return CMD_WritePwr16(da, address, value); });
  }
  if (ok()) m_known_pwr16[address] = value;
  EfuseFuncTrace().Print("Adjust Pwr16 by %s. [%04x] = 0x%04x (err=%d)",
                         m_link.brom ? "BROM" : "DA", address, value, m_result);
}

uint8_t EfuseComm::ReadPwr8(uint8_t address) {
  return Agreed([&] {
    uint8_t value = 0;
    OnAgent([&](DA_cmd& da) { return CMD_ReadPwr8(da, address, &value); });
    return ok() ? value : uint8_t{0};
  });
}

void EfuseComm::WritePwr8(uint8_t address, uint8_t value) {
  if (!ok()) return;
  OnAgent([&](DA_cmd& da) { return CMD_WritePwr8(da, address, value); });
  EfuseFuncTrace().Print("Adjust Pwr8 by DA. [%02x] = 0x%02x (err=%d)", address, value, m_result);
}

}  // namespace burnkit
