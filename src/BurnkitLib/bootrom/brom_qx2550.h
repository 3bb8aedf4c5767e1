// The boot ROM of an identified chip.
#pragma once

#include "BurnkitLib/bootrom/brom_base.h"

namespace burnkit {

// What sets one chip's boot ROM apart from the others', as a row of data. A new chip of a known
// kind is one more row.
struct BRomChipRow {
  uint32_t bbchip_type;
  const char* class_name;  // the name of the chip's boot ROM in the log

  uint32_t watchdog;       // its mode register; 0: nothing to do to disarm it
  uint32_t watchdog_mode;  // what disarms it, below the write key
  bool arms_watchdog;      // by the same register, to reset the target into a new boot mode

  // Where the boot mode is kept: in this register, or in a byte of the boot ROM's reserved region
  // when it is 0.
  uint32_t boot_mode_register;

  // For chips that want code of their own.
  std::unique_ptr<BRom_Base> (*make)(BRomSettings, const BBChipID&, const BRomChipRow&) = nullptr;
};

// The commands that the boot ROMs of all these chips share: each is answered with status words.
class BRom_QX2550 : public BRom_Base {
 public:
  BRom_QX2550(BRomSettings settings, const BBChipID& chip, const BRomChipRow& row);

  // Sends a stretch to the target's memory. `signature_length` of its bytes are a signature.
  // S_BROM_CHKSUM16_MEM_RESULT_DIFF when it arrived damaged.
  struct Upload {
    uint32_t address;
    std::span<const uint8_t> data;
    uint32_t signature_length;
  };
  STATUS_E BRom_WriteBuf(const Upload& upload, CALLBACK_DOWNLOAD_DA progress, void* progress_arg);

  STATUS_E BRom_JumpDACmd(uint32_t address) override;
  STATUS_E BRom_JumpBLCmd() override;
  STATUS_E Boot_Burnkit(const BOOT_BURNKIT_ARG& arg, BOOT_RESULT* result) override;
  STATUS_E BootMode(const BOOT_ARG& arg) override;

  STATUS_E SetReg_DisableWatchDogTimer() override;
  STATUS_E SetReg_EnableWatchDogTimer();  // resets the target, with the SOFTWARE_RESET_KEY
  STATUS_E SetReg_BootMode(uint32_t mode);

 private:
  STATUS_E StartAgent(bool from_boot_loader, const BOOT_BURNKIT_ARG& arg, BOOT_RESULT* result);

  // A region of the boot ROM's that outlives a reset.
  static constexpr uint32_t kReadReserved = 2, kWriteReserved = 3;
  STATUS_E BRom_AccessSysReservedRegion(uint32_t access, uint32_t offset, std::span<uint8_t> bytes);

  const BRomChipRow& m_row;
};

}  // namespace burnkit
