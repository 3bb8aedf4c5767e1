// What a target's security asks for while it is in its boot ROM.
#pragma once

#include "BurnkitLib/bootrom/brom_base.h"

namespace burnkit {

// Lives for one boot.
class SECURE_HANDLE_BROM {
 public:
  explicit SECURE_HANDLE_BROM(BRom_Base& brom) : m_brom(brom) {}

  // Sends certificate and authentication when the chip demands them, and prepares the jump. Leaves
  // the chip's security word in the boot-ROM object.
  // `from_boot_loader`: a boot loader answered, not the boot ROM.
  STATUS_E onDAWillBeDownloaded(bool from_boot_loader, const BOOT_BURNKIT_ARG& arg,
                                BOOT_RESULT* result);
  // Starts the agent that was just sent.
  STATUS_E onDADownloaded(const DALoadRegion& region, const DAEntry& entry, BOOT_RESULT* result);

 private:
  BRom_Base& m_brom;
  bool m_verified_jump = false;
};

}  // namespace burnkit
