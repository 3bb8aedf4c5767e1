// The dialogue with the MIPC service of a target, which comes before all requests to a modem that
// is connected over MIPC.
//
// VELK_FAILED when a command can't be sent, VELK_TIMEOUT, VELK_CANCELED.
#pragma once

#include <cstdint>

#include "velk/types.h"

inline constexpr std::uint32_t kMipcTimeout = 3000;  // ms, for each command

VELK_RESULT OpenMipcPort(int handle, std::uint32_t timeout_ms);
VELK_RESULT CloseMipcPort(int handle, std::uint32_t timeout_ms);

// VELK_NOT_IMPLEMENTED when the target doesn't know the operation of the command.
VELK_RESULT QueryMipcFunctionSupport(int handle, std::uint32_t timeout_ms, std::uint16_t command,
                                     std::uint32_t operation);
