#include "BurnkitLib/bootrom/brom_qx2550.h"

#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/progress.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/target_settings.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

constexpr BRom_Base::MemoryCommands kChipCommands{0xD0, 0xD1, 0xD2, 0xD4, true};

constexpr uint32_t WatchdogMode(uint32_t mode) { return uint32_t{WATCHDOG_WRITE_KEY} << 24 | mode; }

}  // namespace

BRom_QX2550::BRom_QX2550(BRomSettings settings, const BBChipID& chip, const BRomChipRow& row)
    : BRom_Base(std::move(settings), kChipCommands), m_row(row) {
  m_bbchip_id = chip;
}

STATUS_E BRom_QX2550::BRom_WriteBuf(const Upload& upload, CALLBACK_DOWNLOAD_DA progress,
                                    void* progress_arg) {
  const uint32_t length = static_cast<uint32_t>(upload.data.size());
  uint32_t steps_in_all = 0;
  if (!com().GetCommPreference(length, nullptr, &steps_in_all)) return 5;
  Progress reached(length, steps_in_all);
  const auto on_packet = [&](uint32_t sent) {
    if (reached.Reaches(sent) && progress) progress(reached.percent(), sent, length, progress_arg);
  };
  Steps steps;
  steps.Do(6, [&] { return Write8DataWithEcho(0xD7); });
  steps.Do(7, [&] { return Write32DataWithEcho(upload.address); });
  steps.Do(8, [&] { return Write32DataWithEcho(length); });
  steps.Do(9, [&] { return Write32DataWithEcho(upload.signature_length); });
  steps.Do(10, [&] { return ReadStatus(); });
  steps.Do(11, [&] { return WriteDataWithCheckSum(upload.data, on_packet); });
  Pause(200);
  FuncTrace().Print("address(0x%08X), length(%u), ret(%d)", upload.address, length, steps.result());
  return steps.result();
}

STATUS_E BRom_QX2550::BRom_JumpDACmd(uint32_t address) {
  Steps steps;
  steps.Do(1, [&] { return Write8DataWithEcho(0xD5); });
  steps.Do(2, [&] { return Write32DataWithEcho(address); });
  steps.Do(3, [&] { return ReadStatus(); });
  FuncTrace().Print("jump_addr(0x%08X), ret(%d)", address, steps.result());
  return steps.result();
}

STATUS_E BRom_QX2550::BRom_JumpBLCmd() {
  uint16_t brom_status = 0;  // for people only; the second one counts
  Steps steps;
  steps.Do(1, [&] { return Write8DataWithEcho(0xD6); });
  steps.Do(3, [&] { return Read16Data(&brom_status); });
  steps.Do(3, [&] { return ReadStatus(); });
  FuncTrace().Print("BROM_STATUS = 0x%04X, ret(%d)", brom_status, steps.result());
  return steps.result();
}

STATUS_E BRom_QX2550::SetReg_DisableWatchDogTimer() {
  if (m_row.watchdog == 0) return S_DONE;
  const uint32_t mode = WatchdogMode(m_row.watchdog_mode);
  return MapStepResult(BRom_WriteCmd32(m_row.watchdog, {&mode, 1}), 1);
}

STATUS_E BRom_QX2550::SetReg_EnableWatchDogTimer() {
  const uint32_t mode_register = m_row.arms_watchdog ? m_row.watchdog : 0x610C0000;
  const uint32_t reset_register = m_row.arms_watchdog ? m_row.watchdog + 0x14 : 0x10007014;
  const uint32_t mode = WatchdogMode(5);
  const uint16_t key = SOFTWARE_RESET_KEY;
  Steps steps;
  steps.Do(1, [&] { return BRom_WriteCmd32(mode_register, {&mode, 1}); });
  steps.Do(1, [&] { return BRom_WriteCmd16(reset_register, {&key, 1}); });
  return steps.result();
}

STATUS_E BRom_QX2550::BRom_AccessSysReservedRegion(uint32_t access, uint32_t offset,
                                                   std::span<uint8_t> bytes) {
  const uint32_t length = static_cast<uint32_t>(bytes.size());
  const auto accepted = [this] {
    const STATUS_E status = ReadStatus();
    return status == 0x1000 ? S_DONE : status;  // no error here
  };
  Steps steps;
  steps.Do(1, [&] { return Write8DataWithEcho(0xDA); });
  steps.Do(2, [&] { return Write32DataWithEcho(access); });
  steps.Do(3, [&] { return Write32DataWithEcho(offset); });
  steps.Do(4, [&] { return Write32DataWithEcho(length); });
  steps.Do(5, accepted);
  steps.Do(7, [&] {
    return access == kWriteReserved ? WriteData(bytes.data(), length)
                                    : ReadData(bytes.data(), length, 30000);
  });
  steps.Do(8, accepted);
  return steps.result();
}

STATUS_E BRom_QX2550::SetReg_BootMode(uint32_t mode) {
  uint32_t stored = 0;
  Steps steps;
  if (m_row.boot_mode_register != 0) {
    steps.Do(1, [&] { return BRom_WriteCmd32(m_row.boot_mode_register, {&mode, 1}); });
    steps.Do(1, [&] { return BRom_ReadCmd32(m_row.boot_mode_register, {&stored, 1}); });
  } else {
    uint8_t byte = static_cast<uint8_t>(mode);
    mode = byte;
    steps.Do(1, [&] { return BRom_AccessSysReservedRegion(kWriteReserved, 0, {&byte, 1}); });
    byte = 0;
    steps.Do(1, [&] { return BRom_AccessSysReservedRegion(kReadReserved, 0, {&byte, 1}); });
    stored = byte;
  }
  FuncTrace().Print("m(%u), v(%u), ret(%d)", mode, stored, steps.result());
  if (mode != stored) steps.Fail(1);
  return steps.result();
}

}  // namespace burnkit
