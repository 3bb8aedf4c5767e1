// The one-time-programmable area of the target's storage. Results are those of the agent's commands
// (commands.h).
//
// Each command is sent under the caller's code. Its DA_EMMC_OTP_... code moves bytes, and sends
// `extra`, whose meaning is the agent's. Any other moves 16-bit words, which lie in the buffer in
// the host's order: an odd length is S_INVALID_ARGUMENTS. Offsets count bytes.
#pragma once

#include "BurnkitLib/agent/command_codes.h"
#include "BurnkitLib/agent/da_cmd.h"

namespace burnkit {

STATUS_E CMD_OTP_CheckDevice(DA_cmd& da, uint8_t code);
STATUS_E CMD_OTP_GetSize(DA_cmd& da, uint32_t* size, uint8_t code);
STATUS_E CMD_OTP_Read(DA_cmd& da, uint32_t offset, std::span<uint8_t> data, uint8_t code,
                      uint64_t extra);
STATUS_E CMD_OTP_Program(DA_cmd& da, uint32_t offset, std::span<const uint8_t> data, uint8_t code,
                         uint64_t extra);
STATUS_E CMD_OTP_Lock(DA_cmd& da, uint8_t code, uint64_t extra);
// S_DA_OTP_LOCKED or S_DA_OTP_UNLOCKED, whatever the storage.
STATUS_E CMD_OTP_Lock_CheckStatus(DA_cmd& da, uint8_t code, uint64_t extra);

}  // namespace burnkit
