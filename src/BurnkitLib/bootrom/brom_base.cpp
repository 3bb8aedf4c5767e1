#include "BurnkitLib/bootrom/brom_base.h"

#include <algorithm>
#include <string>
#include <utility>

#include "BurnkitLib/host/big_endian.h"
#include "BurnkitLib/host/deadline.h"
#include "BurnkitLib/host/debugconf.h"
#include "BurnkitLib/host/last_error.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/stop.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/da_entry.h"
#include "System/text.h"

namespace burnkit {
namespace {

constexpr STATUS_E kWrongEcho = 4;
constexpr uint32_t kAnswerTime = 10000;

template <class Words>
void TraceWords(uint8_t command, uint32_t address, Words words, STATUS_E result) {
  if (!BromDebug::Library().IsOn()) return;
  std::string list;
  for (const uint32_t word : words) {
    list += sys::Format(list.empty() ? "0x%0*X" : ", 0x%0*X", int{2 * sizeof(words[0])}, word);
  }
  VelkTrace(result == S_DONE ? TraceKind::kDebug : TraceKind::kError)
      .Print("BRom_Base: 0x%02X 0x%08X[%zu]={ %s }, ret(%d)", command, address, words.size(),
             list.c_str(), result);
}

}  // namespace

STATUS_E BRom_Base::WriteData(const void* data, uint32_t length) {
  if (IsStopRequested(m_settings.p_bootstop)) return S_STOP;
  uint32_t count = 0;
  if (!com().WriteComm(data, length, &count)) return 2;
  if (count == length) return S_DONE;
  FuncTrace(TraceKind::kError).Print("WriteComm() incomplete!, (%u/%u).", count, length);
  return count == 0 ? 3 : 4;
}

STATUS_E BRom_Base::ReadData(void* buffer, uint32_t length, uint32_t timeout_ms) {
  uint8_t* const bytes = static_cast<uint8_t*>(buffer);
  std::fill_n(bytes, length, uint8_t{0});
  const Deadline deadline(AnswerTime(timeout_ms));
  uint32_t total = 0;
  do {
    if (IsStopRequested(m_settings.p_bootstop)) return S_STOP;
    uint32_t count = 0;
    if (!com().IsOpen() || !com().ReadComm(bytes + total, length - total, &count)) return 2;
    total += count;
    if (total == length) return S_DONE;
  } while (!deadline.IsOver());
  return 3;
}

STATUS_E BRom_Base::Read16Data(uint16_t* value, uint32_t timeout_ms) {
  std::array<uint8_t, 2> bytes;
  timeout_ms = debugconf::instance().get_int("sectest.read16.timeout", timeout_ms);
  const STATUS_E result = ReadData(bytes.data(), bytes.size(), timeout_ms);
  *value = FromBigEndian<uint16_t>(bytes);
  return result;
}

STATUS_E BRom_Base::Read32Data(uint32_t* value, uint32_t timeout_ms) {
  std::array<uint8_t, 4> bytes;
  const STATUS_E result = ReadData(bytes.data(), bytes.size(), timeout_ms);
  *value = FromBigEndian<uint32_t>(bytes);
  return result;
}

STATUS_E BRom_Base::WriteWithEcho(std::span<const uint8_t> bytes, uint32_t timeout_ms) {
  std::array<uint8_t, 4> echo;
  const uint32_t length = static_cast<uint32_t>(bytes.size());
  Steps steps;
  steps.Do(1, [&] { return WriteData(bytes.data(), length); });
  steps.Do(2, [&] { return com().FlushComm() ? 0 : 1; });
  steps.Do(3, [&] { return ReadData(echo.data(), length, timeout_ms); });
  if (steps.ok() && !std::equal(bytes.begin(), bytes.end(), echo.begin())) {
    FuncTrace(TraceKind::kError)
        .Print("bootrom response is incorrect!, sent\n%s\nreceived\n%s",
               VelkTrace::HexDump(bytes.data(), length).c_str(),
               VelkTrace::HexDump(echo.data(), length).c_str());
    steps.Fail(kWrongEcho);
  }
  return steps.result();
}

STATUS_E BRom_Base::Write8DataWithEcho(uint8_t value, uint32_t timeout_ms) {
  return WriteWithEcho({&value, 1}, timeout_ms);
}

STATUS_E BRom_Base::Write16DataWithEcho(uint16_t value) {
  return WriteWithEcho(ToBigEndian(value), 30000);
}

STATUS_E BRom_Base::Write32DataWithEcho(uint32_t value) {
  return WriteWithEcho(ToBigEndian(value), 30000);
}

STATUS_E BRom_Base::ReadStatus() {
  uint16_t status = 0;
  const STATUS_E result = Read16Data(&status);
  if (result != S_DONE || status < 0x1000) return result;
  FuncTrace(TraceKind::kError).Print("Status returns error (0x%04X)!", status);
  return status;
}

STATUS_E BRom_Base::WriteDataWithCheckSum(std::span<const uint8_t> data,
                                          const std::function<void(uint32_t)>& on_packet) {
  constexpr size_t kPacketLength = 1024;
  uint16_t own_sum = 0, sum = 0;
  for (size_t i = 0; i < data.size(); ++i) own_sum ^= data[i] << (i % 2 * 8);
  Steps steps;
  for (size_t sent = 0; sent < data.size() && steps.ok();) {
    const auto packet = data.subspan(sent, std::min(kPacketLength, data.size() - sent));
    sent += packet.size();
    steps.Do(1, [&] { return WriteData(packet.data(), static_cast<uint32_t>(packet.size())); });
    if (steps.ok() && on_packet) on_packet(static_cast<uint32_t>(sent));
  }
  steps.Do(2, [&] { return Read16Data(&sum); });
  steps.Do(3, [&] { return ReadStatus(); });
  if (steps.ok() && sum != own_sum) {
    FuncTrace(TraceKind::kError)
        .Print("checksum error!, checksum(0x%04X) != brom_checksum(0x%04X).", own_sum, sum);
    steps.Fail(S_BROM_CHKSUM16_MEM_RESULT_DIFF);
  }
  return steps.result();
}

STATUS_E BRom_Base::AskVersion(uint8_t question, uint8_t* version) {
  Steps steps;
  steps.Do(1, [&] { return WriteData(&question, 1); });
  steps.Do(2, [&] { return ReadData(version, 1, kAnswerTime); });
  if (steps.ok() && *version == question) steps.Fail(3);
  VelkTrace().Print("version question 0x%02X: 0x%02X, ret(%d)", question, *version, steps.result());
  return steps.result();
}

STATUS_E BRom_Base::BRom_GetVer(uint8_t* version) {
  const STATUS_E result = AskVersion(0xFF, version);
  m_brom_ver_valid |= result == S_DONE;
  return result;
}

STATUS_E BRom_Base::BRom_GetBootLoaderVer(uint8_t* version) { return AskVersion(0xFE, version); }

STATUS_E BRom_Base::BRom_GetFWVer(std::span<char> text, uint32_t* length) {
  std::array<char, 256> whole{};
  uint8_t count = 0;
  Steps steps;
  steps.Do(2, [&] { return Write8DataWithEcho(0xBF); });
  steps.Do(3, [&] { return ReadData(&count, 1, kAnswerTime); });
  if (count != 0) steps.Do(2, [&] { return ReadData(whole.data(), count, kAnswerTime); });
  if (!steps.ok()) return steps.result();
  *length = count;
  std::copy_n(whole.begin(), std::min(text.size(), whole.size()), text.begin());
  text.back() = '\0';
  VelkTrace().Print("FW Version (%s)", whole.data());
  return S_DONE;
}

STATUS_E BRom_Base::BRom_GetHWCode(uint16_t* hw_code) {
  uint16_t status = 0;
  Steps steps;
  steps.Do(2, [&] { return Write8DataWithEcho(0xFD); });
  steps.Do(3, [&] { return Read16Data(hw_code, 5000); });
  steps.Do(4, [&] { return Read16Data(&status); });
  VelkTrace().Print("HW Code (0x%x)", *hw_code);
  return steps.result();
}

STATUS_E BRom_Base::BRom_GetHWSWVer(uint16_t* hw_ver, uint16_t* sw_ver, uint16_t* hw_subcode) {
  uint16_t status = 0;
  Steps steps;
  steps.Do(2, [&] { return Write8DataWithEcho(0xFC); });
  steps.Do(3, [&] { return Read16Data(hw_subcode); });
  steps.Do(4, [&] { return Read16Data(hw_ver); });
  steps.Do(5, [&] { return Read16Data(sw_ver); });
  steps.Do(6, [&] { return Read16Data(&status); });
  VelkTrace().Print("HW_VER(0x%x), SW_VER(0x%x), HW_SUBCODE(0x%x)", *hw_ver, *sw_ver, *hw_subcode);
  return steps.result();
}

template <class Words, class Transfer>
STATUS_E BRom_Base::MemoryCommand(uint8_t command, uint32_t address, Words words,
                                  Transfer transfer) {
  const uint32_t count = static_cast<uint32_t>(words.size());
  Steps steps;
  steps.Do(1, [&] { return Write8DataWithEcho(command); });
  steps.Do(2, [&] { return Write32DataWithEcho(address); });
  steps.Do(3, [&] { return Write32DataWithEcho(count); });
  if (m_commands.with_status) steps.Do(4, [&] { return ReadStatus(); });
  for (auto& word : words) steps.Do(5, [&] { return transfer(word); });
  if (m_commands.with_status) steps.Do(6, [&] { return ReadStatus(); });
  TraceWords(command, address, words, steps.result());
  return steps.result();
}

STATUS_E BRom_Base::BRom_ReadCmd16(uint32_t address, std::span<uint16_t> values) {
  return MemoryCommand(m_commands.read16, address, values,
                       [this](uint16_t& value) { return Read16Data(&value); });
}

STATUS_E BRom_Base::BRom_ReadCmd32(uint32_t address, std::span<uint32_t> values) {
  return MemoryCommand(m_commands.read32, address, values,
                       [this](uint32_t& value) { return Read32Data(&value); });
}

STATUS_E BRom_Base::BRom_WriteCmd16(uint32_t address, std::span<const uint16_t> values) {
  return MemoryCommand(m_commands.write16, address, values,
                       [this](uint16_t value) { return Write16DataWithEcho(value); });
}

STATUS_E BRom_Base::BRom_WriteCmd32(uint32_t address, std::span<const uint32_t> values) {
  return MemoryCommand(m_commands.write32, address, values,
                       [this](uint32_t value) { return Write32DataWithEcho(value); });
}

STATUS_E BRom_Base::BRom_CheckSumCmd(uint32_t address, uint32_t word_count, uint16_t* checksum) {
  Steps steps;
  steps.Do(1, [&] { return Write8DataWithEcho(0xA4); });
  steps.Do(2, [&] { return Write32DataWithEcho(address); });
  steps.Do(3, [&] { return Write32DataWithEcho(word_count); });
  steps.Do(4, [&] { return Read16Data(checksum); });
  return steps.result();
}

STATUS_E BRom_Base::BRom_JumpAndVerify4EndUser(uint32_t address, const DAEntry& entry,
                                               uint8_t* error_code) {
  const auto& regions = entry.m_regions;
  Steps steps;
  steps.Do(1, [&] { return Write8DataWithEcho(0xA8); });
  steps.Do(2, [&] { return Write32DataWithEcho(static_cast<uint32_t>(regions.size())); });
  for (const DALoadRegion& region : regions) {
    steps.Do(4, [&] { return Write32DataWithEcho(region.m_start_addr); });
    steps.Do(5, [&] { return Write32DataWithEcho(static_cast<uint32_t>(region.m_buf.size())); });
    steps.Do(6, [&] { return Write32DataWithEcho(region.m_sig_offset); });
    steps.Do(7, [&] { return Write32DataWithEcho(region.m_sig_len); });
    steps.Do(8, [&] { return ReadData(error_code, 1, kAnswerTime); });
    if (steps.ok() && *error_code != 0) steps.Fail(9);
  }
  steps.Do(10, [&] { return Write32DataWithEcho(address); });
  VelkTrace().Print("BRom_JumpAndVerify4EndUser(0x%08X): err_code(0x%02X), ret(%d)", address,
                    *error_code, steps.result());
  return steps.result();
}

bool BRom_Base::IsChipTypeMatch(uint32_t layout_chip_type) {
  const std::string layout = BBChipTypeToName(GetBaseBBChipType(layout_chip_type));
  const std::string target = BBChipTypeToName(GetBaseBBChipType(m_bbchip_id.m_bbchip_type));
  if (sys::EqualsIgnoringCase(layout, target)) return true;
  FuncTrace(TraceKind::kError)
      .Print("Chip type not match, Target chip type is %s, but the load scatter chip type is %s.",
             target.c_str(), layout.c_str());
  SetLastErrorMessage("Chip type not match!\nTarget chip type is \t" + target +
                      " \nload scatter chip type is \t" + layout);
  return false;
}

BRom_PowerKeyLockSentry::~BRom_PowerKeyLockSentry() {
  if (!m_locked) return;
  // Also when the caller has asked to stop.
  const int* const stop = std::exchange(m_base.m_settings.p_bootstop, nullptr);
  m_base.SetReg_ReleasePowerKey();
  m_base.m_settings.p_bootstop = stop;
}

}  // namespace burnkit
