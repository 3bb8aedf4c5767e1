// How the first secured boot ROMs are convinced: authentication file, then challenge.
#pragma once

#include <vector>

#include "BurnkitLib/bootrom/brom_base.h"
#include "BurnkitLib/security/sla_challenge.h"

namespace burnkit {

// No chip of the table asks for it.
class CSLA_SV1 {
 public:
  explicit CSLA_SV1(BRom_Base& brom) : m_brom(brom) {}

  // The number of the step that failed, or a refusal from 6000 to 6003. *brom_err is the boot ROM's
  // last status byte.
  STATUS_E SerialLinkAuthentication(std::span<const uint8_t> auth, const SLAChallenge& challenge,
                                    uint8_t* brom_err);

 private:
  STATUS_E BromCmd_SendAUTH(std::span<const uint8_t> auth, uint8_t* brom_err);
  STATUS_E BromCmd_GetRN(std::vector<uint8_t>* random_number);
  STATUS_E BromCmd_VerifyRN(std::span<const uint8_t> answer, uint8_t* brom_err);

  BRom_Base& m_brom;
};

}  // namespace burnkit
