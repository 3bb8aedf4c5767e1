// What a target's security asks for while it is in its boot ROM.
#pragma once

#include "BurnkitLib/bootrom/brom_base.h"
#include "BurnkitLib/security/sla_sv5.h"

namespace burnkit {

struct DALoadRegion;

// Lives for one boot.
class SECURE_HANDLE_BROM {
 public:
  explicit SECURE_HANDLE_BROM(BRom_Base& brom) : m_brom(brom), m_sla(brom) {}

  // Sends certificate and authentication when the chip demands them, and prepares the jump. Leaves
  // the chip's security word in the boot-ROM object.
  // `from_boot_loader`: a boot loader answered, not the boot ROM.
  STATUS_E onDAWillBeDownloaded(bool from_boot_loader, const BOOT_BURNKIT_ARG& arg,
                                BOOT_RESULT* result);
  // Convinces a secured chip. `reboots` tells that it must start anew to be open.
  STATUS_E onVelkModeWillBeEntered(const BOOT_ARG& arg, bool* reboots);
  // Starts the agent that was just sent.
  STATUS_E onDADownloaded(const DALoadRegion& region, const DAEntry& entry, BOOT_RESULT* result);

 private:
  STATUS_E ReadSecConfig();
  STATUS_E SendCertificate(const SCERT_HANDLE* certificate);
  STATUS_E Authenticate(const AUTH_HANDLE* auth, const SLAChallenge& challenge);
  STATUS_E PrepareJump(BOOT_RESULT* result);

  BRom_Base& m_brom;
  CSLA_SV5_EX m_sla;
  bool m_verified_jump = false;  // the boot ROM checks the agent's signatures
};

}  // namespace burnkit
