// The boot ROM of an identified chip.
#pragma once

#include "BurnkitLib/bootrom/brom_base.h"

namespace burnkit {

// The commands that the boot ROMs of all chips share; each is answered with status words. The
// registers are those of the first of these chips: the later ones have their own (brom_chips.cpp,
// legacy_chips.cpp).
class BRom_QX2550 : public BRom_Base {
 public:
  using BRom_Base::BRom_Base;

  STATUS_E BRom_ReadCmd16(uint32_t address, std::span<uint16_t> values) override;
  STATUS_E BRom_ReadCmd32(uint32_t address, std::span<uint32_t> values) override;
  STATUS_E BRom_WriteCmd16(uint32_t address, std::span<const uint16_t> values) override;
  STATUS_E BRom_WriteCmd16NoEcho(uint32_t address, std::span<const uint16_t> values);
  // Fuses are blown with it, so it tells a broken line from a wrong echo:
  // S_BK_COMMUNICATION_ERROR_WITHOUT_EFUSE_VERIFY, S_BK_PROTOCOL_EXCEPTION_WITHOUT_EFUSE_VERIFY.
  STATUS_E BRom_WriteCmd32(uint32_t address, std::span<const uint32_t> values) override;
  // For a write after which the target says nothing more.
  STATUS_E BRom_WriteCmd32WithoutAck(uint32_t address, std::span<const uint32_t> values);

  // A region of the boot ROM's that outlives a reset.
  STATUS_E BRom_ReadSysReserved(uint32_t offset, std::span<uint8_t> bytes);
  STATUS_E BRom_WriteSysReserved(uint32_t offset, std::span<const uint8_t> bytes);

  // Of two blocks and more the last one stays with the host.
  STATUS_E BRom_WriteBuf(std::span<const BRomDataBlock> blocks,
                         const BRomUploadCallbacks& callbacks) override;
  // Runs the code that prepares the target for an agent; *epp_status is what it says.
  STATUS_E BRom_EPPCmd(uint32_t epp_addr, std::span<const uint8_t> epp, uint32_t param_addr,
                       uint32_t param_len, uint32_t* epp_status);
  STATUS_E BRom_JumpDACmd(uint32_t jump_addr, bool waits_for_ack) override;
  STATUS_E BRom_JumpBLCmd() override;

  STATUS_E Boot_Burnkit(const BOOT_BURNKIT_ARG& arg, BRomSecurity& security,
                        BOOT_RESULT* result) override;
  STATUS_E BootMode(const BOOT_ARG& arg, BRomSecurity& security) override;

  // The first chip's power key is held by its real-time clock.
  STATUS_E SetReg_LockPowerKey() override;
  STATUS_E SetReg_ReleasePowerKey() override;
  STATUS_E SetReg_DisableWatchDogTimer() override;
  STATUS_E SetReg_EnableWatchDogTimer() override;
  STATUS_E SetReg_Remap() override;
  virtual STATUS_E SetReg_BootMode(uint32_t mode) = 0;
  virtual void Brom_RGUDump() {}  // traces why the chip was reset, where it can tell

  // Takes the target off the USB by clearing bits of this register.
  STATUS_E Brom_SetupUSBInternal(uint32_t usb_base_addr, uint32_t clear_mask);

 protected:
  static uint32_t WatchdogMode(uint32_t mode);  // with the key that lets it be written
  STATUS_E ResetByWatchdog(uint32_t mode_register, uint32_t reset_register);
  // The verdict on a mode that was written and read back, with the `result` of doing so.
  static STATUS_E CheckBootMode(const char* class_name, STATUS_E result, uint32_t mode,
                                uint32_t stored);

 private:
  STATUS_E StartAgent(bool from_boot_loader, const BOOT_BURNKIT_ARG& arg, BRomSecurity& security,
                      BOOT_RESULT* result);
  template <class Byte>
  STATUS_E BRom_AccessSysReservedRegion(uint32_t offset, std::span<Byte> bytes);
};

}  // namespace burnkit
