// What all requests to the modem's file system share.
#pragma once

#include <cstdint>

#include "VelkHandle/exchange.h"
#include "messages/modem/codes/files.h"

inline constexpr std::uint32_t kFatTimeoutMs = 10000;

// With the operation as the handle's message database numbers it.
Message FatCommand(const CVELKFunLogSentry& call, FT_FAT_OP operation);

// Of the exchange's answer; 1 when that is too short to have one.
std::int32_t FatStatus(const Exchange& exchange);
VELK_RESULT JudgeFatStatus(const Exchange& exchange);
VELK_RESULT MapFatStatusToResult(std::int32_t status);
