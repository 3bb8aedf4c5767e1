// Proving by their sums that images arrived as they were. Results are those of the agent's commands
// (agent/commands.h).
#pragma once

#include "BurnkitLib/agent/da_cmd.h"
#include "BurnkitLib/images/layout.h"
#include "burnkit/download.h"

namespace burnkit {

inline constexpr uint8_t kVerifyAtEnd = 2;  // in a layout's checksum level

// The image's sum, new and empty, for whoever is about to send it. It lives as long as `da`.
RomUnitCheckSum& UpdateCheckSumObjMap(DA_cmd& da, const std::string& name);

// The agent can't see that the host has sent other bytes than it had loaded.
bool DoRomBufferCheck(const RomFile& rom, uint16_t sent);

// Right behind an image's last packet: compares the sum of what was sent with the image as it was
// loaded, then with what the agent has written.
STATUS_E VerifyOneImageChecksum(DA_cmd& da, const RomFile& rom);

// Whom to tell how far the agent has read; either function may be null.
struct ChecksumProgress {
  static ChecksumProgress Of(const Burnkit_Download_Arg& arg) {
    return {arg.m_cb_checksum_init, arg.m_cb_checksum_init_arg, arg.m_cb_checksum,
            arg.m_cb_checksum_arg};
  }

  CALLBACK_CHECKSUM_PROGRESS_INIT init = nullptr;
  void* init_arg = nullptr;
  CALLBACK_CHECKSUM_PROGRESS progress = nullptr;
  void* progress_arg = nullptr;
};

// The agent reads all images back once more, apart from the boot loaders. On eMMC and SD that is a
// command of its own, on NAND the end of the command that writes them.
STATUS_E CMD_VerifyImageChecksum(DA_cmd& da, const Layout& layout, const ChecksumProgress& whom);
STATUS_E VerifyImageChecksum(DA_cmd& da, const Layout& layout, const ChecksumProgress& whom);

}  // namespace burnkit
