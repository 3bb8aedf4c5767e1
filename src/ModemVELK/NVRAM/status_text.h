// What the statuses of the modem's NVRAM mean.
#pragma once

#include <cstdint>

#include "CommonUtility/handle_trace.h"

// Writes the text into the trace, if the status has one.
void Internal_TranslateNVRAMErrCode(const HandleTrace& trace, std::uint8_t status);
