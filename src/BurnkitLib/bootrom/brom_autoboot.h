// Finds the boot ROM on the line and learns which chip it belongs to.
#pragma once

#include "BurnkitLib/bootrom/brom_base.h"

namespace burnkit {

// Lives for one attempt to connect; the chip's own object follows it.
class BRom_AutoBoot : public BRom_Base {
 public:
  // `result` learns who the chip is; it may be null.
  BRom_AutoBoot(BRomSettings settings, BOOT_RESULT* result);

  // Calls the boot ROM until it answers, and identifies the chip. S_DONE also for a known chip of
  // an unknown revision: its type is UNKNOWN_BBCHIP_TYPE then. A step number stands for trouble
  // with the port.
  STATUS_E BRom_StartCmd();

 private:
  STATUS_E Handshake();
  bool SendStartByte(uint8_t byte);
  bool SetBRomCommState();
  STATUS_E GetBBChipIDFromTarget();
  STATUS_E ReadHWCode(uint16_t* hw_code);
  STATUS_E ReadVersions(BBChipID* chip);

  BOOT_RESULT* const m_p_boot_result;
  // The port runs at the clock times this rate. While the clock is unknown two rates are tried.
  uint32_t m_base_rate;
  const bool m_auto_ext_clock;
};

}  // namespace burnkit
