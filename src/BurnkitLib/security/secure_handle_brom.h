// What a target's security asks for while it is in its boot ROM.
#pragma once

#include "BurnkitLib/bootrom/brom_base.h"
#include "BurnkitLib/bootrom/brom_security.h"
#include "BurnkitLib/security/sla_sv5.h"

namespace burnkit {

// Sends certificate and authentication when the chip demands them. Lives for one boot.
class SECURE_HANDLE_BROM : public BRomSecurity {
 public:
  explicit SECURE_HANDLE_BROM(BRom_Base& brom) : m_brom(brom), m_sla(brom) {}

  STATUS_E onDAWillBeDownloaded(bool from_boot_loader, const BOOT_BURNKIT_ARG& arg,
                                BOOT_RESULT* result) override;
  STATUS_E onDADownloaded(const DALoadRegion& region, const DAEntry& entry,
                          BOOT_RESULT* result) override;
  STATUS_E onVelkModeWillBeEntered(const BOOT_ARG& arg, bool* reboots) override;

  // Hands the chip a certificate, and resets it.
  STATUS_E SendSCERT(const BOOT_SCERT_ARG& arg);

  // The chip's security word as it was read last. The agent wants to be told.
  uint32_t sec_config() const { return m_sec_config; }

 private:
  STATUS_E ReadSecConfig();
  STATUS_E SendCertificate(const SCERT_HANDLE* certificate);
  STATUS_E Authenticate(const AUTH_HANDLE* auth, const SLAChallenge& challenge);
  STATUS_E JumpToBootLoader();
  STATUS_E PrepareJump(BOOT_RESULT* result);

  BRom_Base& m_brom;
  CSLA_SV5_EX m_sla;
  uint32_t m_sec_config = 0;
  bool m_verified_jump = false;  // the boot ROM checks the agent's signatures
};

}  // namespace burnkit
