// What the commands of the LTE radio have in common.
#pragma once

#include <cstdint>

#include "VelkHandle/exchange.h"

// Targets differ in the members that they know; the others are left out.
constexpr Message ErfCommand(std::uint32_t code) {
  return {.request = 91, .confirm = 92, .operation = code, .skip_unknown = true};
}

// Waits for an answer that tells the status of layer 1. The caller, who may not want it, gets it
// also when the target refuses. `unexplained` is for the trace when it refuses without a status.
VELK_RESULT WaitForL1Status(Exchange& exchange, std::uint32_t ms_timeout, std::uint32_t* l1_status,
                            const char* unexplained = nullptr);

// Commands without parameters. Any failure is VELK_FAILED.
VELK_RESULT VELK_ERf_SendGenericCommand(int handle, const char* function, std::uint32_t ms_timeout,
                                        std::uint32_t code);

// The same for an answer that is the result, byte by byte, or has it behind it. What it lacks
// becomes 0. Nobody need want the result.
enum class ErfResult { kInMessage, kBehindMessage };
VELK_RESULT VELK_ERf_SendGenericCommand(int handle, const char* function, std::uint32_t ms_timeout,
                                        std::uint32_t code, ErfResult place,
                                        std::span<std::byte> result);
template <class Result>
VELK_RESULT VELK_ERf_SendGenericCommand(int handle, const char* function, std::uint32_t ms_timeout,
                                        std::uint32_t code, ErfResult place, Result* result) {
  return VELK_ERf_SendGenericCommand(
      handle, function, ms_timeout, code, place,
      std::as_writable_bytes(std::span(result, result != nullptr ? 1 : 0)));
}
