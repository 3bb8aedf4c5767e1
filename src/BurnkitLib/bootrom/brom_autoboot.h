// Finds the boot ROM on the line and learns which chip it belongs to.
#pragma once

#include "BurnkitLib/bootrom/brom_base.h"

namespace burnkit {

void ResetBootResult(BOOT_RESULT* result);  // nothing is known

// Runs the start handshake, identifies the chip and makes its object; *out is null when the result
// isn't S_DONE. `result` gets what was found out, and may be null. `bbchip_type` other than
// AUTO_DETECT_BBCHIP gives S_UNSUPPORTED_OPERATION.
STATUS_E CreateBromObject_Internal(const char* caller, uint32_t bbchip_type, BRomSettings settings,
                                   BOOT_RESULT* result, std::unique_ptr<BRom_Base>* out);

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
  void TellReadyToPowerOn();
  STATUS_E Handshake();
  bool SendStartByte(uint8_t byte, uint32_t failures);

  STATUS_E IdentifyChip();
  STATUS_E GetBBChipIDFromTarget();
  STATUS_E QX2610GetBBChipIDFromTarget();
  STATUS_E QX2640GetBBChipIDFromTarget();
  STATUS_E ReadHWCode();
  uint16_t ReplaceHWCode(uint16_t reported);
  STATUS_E ReadVersions();
  void FindRevision(bool takes_sw_ver);

  BOOT_RESULT* const m_p_boot_result;
  const bool m_auto_ext_clock;  // then two base rates are tried
  uint32_t m_start_cmd_retry = 0;
};

}  // namespace burnkit
