// Steps of the requests that set NVRAM back or lock it, which both processors take alike.
#pragma once

#include <cstdint>

#include "ModemVELK/NVRAM/nvram_database.h"
#include "VelkHandle/exchange.h"
#include "velk/nvram.h"

enum class NvramLock : std::uint8_t { kRecords = 1, kOneTimeProgrammable = 3 };

// The request may be null.
VELK_RESULT PutResetRequest(Exchange& exchange, const NvramSource& source,
                            const FT_NVRAM_RESET_REQ* req);

// Both send the exchange's request and wait for its answer.
VELK_RESULT ResetToFactoryDefault(Exchange&& exchange, const Timeout& timeout);
VELK_RESULT VELK_NVRAM_LockDown_Internal_r(Exchange&& exchange, const Timeout& timeout,
                                           NvramLock lock);
