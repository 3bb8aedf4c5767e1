// Which version of this library a target wants. Both processors are asked in the same way.
#pragma once

#include <cstdint>

#include "VelkHandle/exchange.h"

// VELK_REQUIRED_VERSION_MISMATCH when this one won't do; VELK_FAILED when no answer comes.
VELK_RESULT AskForRequiredVersion(const CVELKFunLogSentry& call, const Message& message,
                                  std::uint32_t* version);
