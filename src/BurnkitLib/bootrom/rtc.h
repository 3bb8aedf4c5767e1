// The real-time clock of the oldest chips, which keeps them on once the power key is let go.
#pragma once

#include "BurnkitLib/bootrom/brom_base.h"

namespace burnkit {

// Both give the number of the step that failed. They need all six words of the clock from the
// target settings: S_UNSUPPORTED_OPERATION otherwise, and nothing is sent.
STATUS_E RTC_V4_LatchPower(BRom_Base& brom);
STATUS_E RTC_V4_ReleasePower(BRom_Base& brom);

}  // namespace burnkit
