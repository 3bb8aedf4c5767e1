#include "BurnkitLib/bootrom/brom_qx2550.h"

#include <type_traits>

#include "BurnkitLib/bootrom/brom_exchange.h"
#include "BurnkitLib/bootrom/rtc.h"
#include "BurnkitLib/host/big_endian.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/target_settings.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

constexpr uint32_t kWatchdogMode = 0x610C0000;
constexpr uint32_t kSoftwareReset = 0x10007014;
constexpr uint32_t kRemap = 0x60000070;

}  // namespace

STATUS_E BRom_QX2550::BRom_ReadCmd16(uint32_t address, std::span<uint16_t> values) {
  return BRomExchange(*this).Memory({.code = 0xD0, .word_step = 5, .statuses = 2}, address, values);
}

STATUS_E BRom_QX2550::BRom_ReadCmd32(uint32_t address, std::span<uint32_t> values) {
  return BRomExchange(*this).Memory({.code = 0xD1, .word_step = 4, .statuses = 2}, address, values);
}

STATUS_E BRom_QX2550::BRom_WriteCmd16(uint32_t address, std::span<const uint16_t> values) {
  return BRomExchange(*this).Memory({.code = 0xD2, .word_step = 5, .statuses = 2}, address, values);
}

STATUS_E BRom_QX2550::BRom_WriteCmd16NoEcho(uint32_t address, std::span<const uint16_t> values) {
  return BRomExchange(*this).Memory({.code = 0xD3, .word_step = 5, .statuses = 2, .echoes = false},
                                    address, values);
}

STATUS_E BRom_QX2550::BRom_WriteCmd32(uint32_t address, std::span<const uint32_t> values) {
  BRomExchange x(*this);
  const STATUS_E result = x.Memory({.code = 0xD4, .word_step = 5, .statuses = 2}, address, values);
  const bool in_status = result == 4 || result == 6;
  if (in_status) return result;
  return MapStepResult(result, x.cause() == kWrongEcho
                                   ? S_BK_PROTOCOL_EXCEPTION_WITHOUT_EFUSE_VERIFY
                                   : S_BK_COMMUNICATION_ERROR_WITHOUT_EFUSE_VERIFY);
}

STATUS_E BRom_QX2550::BRom_WriteCmd32WithoutAck(uint32_t address,
                                                std::span<const uint32_t> values) {
  BRomExchange x(*this);
  x.Memory({.code = 0xD4, .word_step = 5, .statuses = 1}, address, values);
  return x.cause();
}

// Constant bytes are written, others are read.
template <class Byte>
STATUS_E BRom_QX2550::BRom_AccessSysReservedRegion(uint32_t offset, std::span<Byte> bytes) {
  BRomExchange x(*this);
  const auto accepted = [&](STATUS_E step) {
    const uint16_t status = x.Read16(step, "get status");
    if (status <= 0x1000) return;  // which is an error in any other command
    FuncTrace(TraceKind::kError).Print("Read16Data(): Status returns error (0x%04X)", status);
    x.Fail(step + 1);
  };
  x.Command(1, 0xDA);
  x.Echo32(2, std::is_const_v<Byte> ? 3 : 2, "send access");
  x.Echo32(3, offset, "send offset");
  x.Echo32(4, static_cast<uint32_t>(bytes.size()), "send data len");
  accepted(5);
  if constexpr (std::is_const_v<Byte>) {
    x.Write(7, bytes, "access(3)");
  } else {
    x.Read(7, bytes, "access(2)");
  }
  accepted(8);
  return x.result();
}

STATUS_E BRom_QX2550::BRom_ReadSysReserved(uint32_t offset, std::span<uint8_t> bytes) {
  return BRom_AccessSysReservedRegion(offset, bytes);
}

STATUS_E BRom_QX2550::BRom_WriteSysReserved(uint32_t offset, std::span<const uint8_t> bytes) {
  return BRom_AccessSysReservedRegion(offset, bytes);
}

STATUS_E BRom_QX2550::BRom_WriteBuf(std::span<const BRomDataBlock> blocks,
                                    const BRomUploadCallbacks& callbacks) {
  if (!IsValidBlockCount(blocks.size())) return 2;
  if (blocks.size() > 1) blocks = blocks.first(blocks.size() - 1);
  BRomUploadProgress progress(*this, blocks, callbacks);
  if (!progress.ok()) return 5;

  BRomExchange x(*this);
  for (size_t i = 0; i < blocks.size(); ++i) {
    const auto& [address, data, signature_length] = blocks[i];
    FuncTrace().Print(
        "sending m_blocks[%zu]={ m_baseaddr(0x%08X), m_data(%p), m_data_len(%zu), "
        "m_data_sig_len(%u) }.",
        i, address, data.data(), data.size(), signature_length);
    x.Command(6, 0xD7);
    x.Echo32(7, address, "send base address");
    x.Echo32(8, static_cast<uint32_t>(data.size()), "send data len");
    x.Echo32(9, signature_length, "send data sig len");
    x.Status(10);
    const uint16_t brom_checksum = x.Upload(11, data, [&](size_t sent) { progress.Add(sent); });
    if (x.ok()) Pause(200);
    x.ExpectCheckSum(data, brom_checksum);
    if (!x.ok()) return x.result();
  }
  FuncTrace().Print("all blocks are sent, DONE!");
  return S_DONE;
}

STATUS_E BRom_QX2550::BRom_EPPCmd(uint32_t epp_addr, std::span<const uint8_t> epp,
                                  uint32_t param_addr, uint32_t param_len, uint32_t* epp_status) {
  FuncTrace().Print("EPP_ADDR = %x, EPP_LEN = %zx, EPP_PARAM_ADDR = %x, EPP_PARAM_LEN = %x",
                    epp_addr, epp.size(), param_addr, param_len);
  BRomExchange x(*this);
  x.Command(1, 0xD9);
  if (x.ok()) Pause(200);
  x.Echo32(2, epp_addr, "send EPP Addr");
  x.Echo32(2, static_cast<uint32_t>(epp.size()), "send number of EPP dword");
  x.Echo32(3, param_addr, "send EPP PARAM Addr");
  x.Echo32(4, param_len, "send number of PARAM dword");
  x.Status(5);
  const uint16_t brom_checksum = x.Upload(6, epp);
  *epp_status = x.Read32(3, "get EPP status");
  if (x.ok()) FuncTrace().Print("EPP_STATUS = 0x%08X.", *epp_status);
  x.ExpectCheckSum(epp, brom_checksum);
  return x.result();
}

STATUS_E BRom_QX2550::BRom_JumpDACmd(uint32_t jump_addr, bool waits_for_ack) {
  FuncTrace().Print("jump_addr(0x%08X), bWaitingAck(%s). ", jump_addr,
                    waits_for_ack ? "true" : "false");
  BRomExchange x(*this);
  x.Command(1, 0xD5);
  if (waits_for_ack) {
    x.Echo32(2, jump_addr, "send jump address");
  } else {
    x.Write(2, ToBigEndian(jump_addr), "send jump address");
    x.Read32(2, "get echo");  // it comes all the same
  }
  x.Status(3);
  return x.result();
}

STATUS_E BRom_QX2550::BRom_JumpBLCmd() {
  BRomExchange x(*this);
  x.Fail(BRom_Base::BRom_JumpBLCmd());
  x.Status(3);
  return x.result();
}

STATUS_E BRom_QX2550::SetReg_LockPowerKey() { return RTC_V4_LatchPower(*this); }

STATUS_E BRom_QX2550::SetReg_ReleasePowerKey() { return RTC_V4_ReleasePower(*this); }

STATUS_E BRom_QX2550::CheckBootMode(const char* class_name, STATUS_E result, uint32_t mode,
                                    uint32_t stored) {
  if (result != S_DONE) return MapFailure(result, 1);
  VelkTrace().Print("m(%u), v(%u)", mode, stored);
  if (mode == stored) return S_DONE;
  VelkTrace().Print("%s::Value is incorrect!", class_name);
  return 1;
}

uint32_t BRom_QX2550::WatchdogMode(uint32_t mode) {
  return uint32_t{TargetSettings::Current()->watchdog_write_key} << 24 | mode;
}

STATUS_E BRom_QX2550::SetReg_DisableWatchDogTimer() {
  const uint16_t mode = TargetSettings::Current()->watchdog_write_key << 8;
  return MapFailure(BRom_WriteCmd16(kWatchdogMode, {&mode, 1}), 1);
}

STATUS_E BRom_QX2550::ResetByWatchdog(uint32_t mode_register, uint32_t reset_register) {
  const std::optional<uint16_t> key = TargetSettings::Current()->software_reset_key.Need();
  if (!key) return S_UNSUPPORTED_OPERATION;
  const uint32_t mode = WatchdogMode(5);
  STATUS_E result = BRom_WriteCmd32(mode_register, {&mode, 1});
  const SecretScope secret;  // the key
  if (result == S_DONE) result = BRom_WriteCmd16(reset_register, {&*key, 1});
  return MapFailure(result, 1);
}

STATUS_E BRom_QX2550::SetReg_EnableWatchDogTimer() {
  return ResetByWatchdog(kWatchdogMode, kSoftwareReset);
}

STATUS_E BRom_QX2550::SetReg_Remap() {
  uint32_t value = 0;
  const STATUS_E result = BRom_ReadCmd32(kRemap, {&value, 1});
  if (result != S_DONE) return MapFailure(result, 1);
  value = (value & ~1u) | 2;
  return MapFailure(BRom_WriteCmd32(kRemap, {&value, 1}), 2);
}

STATUS_E BRom_QX2550::Brom_SetupUSBInternal(uint32_t usb_base_addr, uint32_t clear_mask) {
  uint32_t value = 0;
  const auto failed = [&](const char* access, STATUS_E result, STATUS_E code) {
    FuncTrace(TraceKind::kError)
        .Print("%s REG usb_base_addr(0x%x), value(0x%x) failed!", access, usb_base_addr, value);
    return MapFailure(result, code);
  };
  STATUS_E result = BRom_ReadCmd32(usb_base_addr, {&value, 1});
  if (result != S_DONE) return failed("Read", result, S_BROM_CMD_READ32_REG_FAIL);
  value &= ~clear_mask;
  result = BRom_WriteCmd32WithoutAck(usb_base_addr, {&value, 1});
  return result == S_DONE ? S_DONE : failed("Write", result, S_BROM_CMD_WRITE32_REG_FAIL);
}

}  // namespace burnkit
