// How a secured chip's boot ROM is convinced: certificate, authentication file and challenge.
#pragma once

#include <span>

#include "BurnkitLib/bootrom/brom_base.h"
#include "BurnkitLib/security/sla_challenge.h"

namespace burnkit {

// The boot ROM's commands for it. Results are those of BRom_Base.
class CSLA_SV5_EX {
 public:
  explicit CSLA_SV5_EX(BRom_Base& brom) : m_brom(brom) {}

  STATUS_E BromCmd_SendCERT(std::span<const uint8_t> certificate) {
    return Send(0xE0, certificate);
  }
  STATUS_E BromCmd_SendAUTH(std::span<const uint8_t> auth) { return Send(0xE2, auth); }
  // The chip's own number. What doesn't come stays as it is.
  STATUS_E BromCmd_GetME(std::span<uint8_t> me);
  // The security word: bit 0 secured, bits 1 and 2 authentication wanted, by challenge and by file.
  STATUS_E BromCmd_GetSecConf(uint32_t* sec_config);
  // The end callback runs exactly once after each challenge that was signed.
  STATUS_E SerialLinkAuthentication(const SLAChallenge& challenge);

 private:
  STATUS_E Send(uint8_t command, std::span<const uint8_t> data);
  STATUS_E ReadChallenge(std::span<uint8_t> message);
  STATUS_E ReadHRID(std::span<uint8_t> hrid);
  STATUS_E SendResponse(std::span<const uint8_t> response);

  BRom_Base& m_brom;
};

}  // namespace burnkit
