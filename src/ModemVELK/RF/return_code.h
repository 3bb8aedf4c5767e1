// The word "result", with which every answer of the NR radio and of the multi-mode commands begins.
#pragma once

#include "VelkHandle/exchange.h"

// 1 is success, 2 gives VELK_NOT_IMPLEMENTED, all else VELK_FAILED. `holder` is for the trace.
VELK_RESULT CheckReturnCode(const Exchange& exchange, const char* holder);
