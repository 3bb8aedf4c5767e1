// What the customer's channel and the auxiliary one have in common: bytes go to the target, and
// bytes come back with a status.
#pragma once

#include <cstddef>
#include <span>

#include "VelkHandle/exchange.h"

// How many bytes callers may send, and have room for.
inline constexpr int kByteChannelLimit = 2000;

// Copies the data after the answer, as far as there is room, and tells their length. VELK_FAILED,
// with a length of 0, unless the answer's status is 0; `holder` is for the trace then.
VELK_RESULT GetChannelBytes(const Exchange& exchange, const char* holder,
                            std::span<unsigned char> room, int* length);
