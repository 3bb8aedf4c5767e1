// What the library knows and doesn't export. Results are those of the agent's commands
// (commands.h).
#pragma once

#include "BurnkitLib/agent/command_codes.h"
#include "BurnkitLib/agent/da_cmd.h"

namespace burnkit {

// Tests the link and traces its speed. With both directions the bytes must come back as they went.
enum : uint8_t { kLoopbackRead = 1, kLoopbackWrite = 2 };
STATUS_E Burnkit_Loopback(DA_cmd& da, uint8_t type, uint32_t length);

// Registers of the target's bus; registers.h has those of 32 bits.
STATUS_E CMD_WriteReg16(DA_cmd& da, uint32_t address, uint16_t value);
STATUS_E CMD_ReadReg16(DA_cmd& da, uint32_t address, uint16_t* value);

// --- The secure read-only area (SEC_RO)

struct SecROInfo {
  uint32_t address = 0, length = 0;
};
STATUS_E CMD_SecRO_GetInfo(DA_cmd& da, SecROInfo* info);
// `length` tells how much of the buffer has been filled. One that is too small gets nothing, and
// the agent takes commands again.
STATUS_E CMD_SecRO_Read(DA_cmd& da, std::span<uint8_t> buffer, uint32_t* length);
STATUS_E CMD_SecRO_Write(DA_cmd& da, std::span<const uint8_t> data);

// --- The one-time-programmable area of the target's storage
//
// Each command is sent under the caller's code. Its DA_EMMC_OTP_... code moves bytes, and sends
// `extra`, whose meaning is the agent's. Any other moves 16-bit words, which lie in the buffer in
// the host's order: an odd length is S_INVALID_ARGUMENTS. Offsets count bytes.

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
