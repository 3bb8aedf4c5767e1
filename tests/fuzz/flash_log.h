// The download library's log, which nobody reads: its lines show much of what was read.
#pragma once

#include <cstddef>

#include "burnkit/debug.h"

// On for one input in eight, since the lines take most of the time.
inline void SetFlashLogFor(std::size_t input_size) {
  Brom_Debug_SetVelkCoreLogObserver(nullptr, [](void*, uint32_t, const char*) {});
  input_size % 8 == 0 ? Brom_DebugOn() : Brom_DebugOff();
}
