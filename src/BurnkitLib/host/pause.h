// The pauses that a target, a driver or the power supply needs.
#pragma once

#include <cstdint>

namespace burnkit {

void Pause(uint32_t ms);

// Simulated targets need none: no pause takes longer than this from now on, in any thread.
void LimitPauses(uint32_t ms);

}  // namespace burnkit
