// Commands to the service of a MIPC target. They travel beside the requests, without a message
// database.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Utilities/FrameCodec/mipc_tlv.h"
#include "VelkHandle/velk_handle.h"

struct MipcAnswer {
  std::uint32_t result = 0;  // the target's verdict; 0 is success
  std::string data;
};

// Sends a command and waits for its answer, unless the handle's calls were cancelled since
// `cancel_mark`. `name` is the command's in the trace. VELK_FAILED when it can't be sent,
// VELK_TIMEOUT, VELK_CANCELED.
VELK_RESULT SendMipcCommand(VELK_HANDLE& handle, std::uint32_t cancel_mark, const char* name,
                            std::uint32_t timeout_ms, std::uint16_t id, MipcTlvList items,
                            MipcAnswer* answer = nullptr);

// Before a MIPC target takes requests, and after the last one.
inline constexpr std::uint32_t kMipcTimeout = 3000;  // ms, for each command
VELK_RESULT OpenMipcPort(VELK_HANDLE& handle);
VELK_RESULT CloseMipcPort(VELK_HANDLE& handle);

// Whether the target knows an operation of a command. VELK_NOT_IMPLEMENTED when it doesn't.
VELK_RESULT QueryMipcFunctionSupport(VELK_HANDLE& handle, std::uint32_t cancel_mark,
                                     std::uint32_t timeout_ms, std::uint16_t id,
                                     std::uint32_t operation);

// Gives an answer to the call that waits for it, on the thread that serves the link.
void InternalMipcCommandCallBack(VELK_HANDLE& handle, std::string_view message);
