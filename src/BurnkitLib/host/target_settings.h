// Values of the supported targets that each maker of this library sets for its own.
#pragma once

#include <cstdint>
#include <string_view>

namespace burnkit {

// The targets' USB vendor id, four upper-case hexadecimal digits; empty when there are several.
inline constexpr std::string_view USB_VENDOR_ID_TEXT = "";

// What a chip's watchdog wants to see in the top byte of its mode word.
inline constexpr uint8_t WATCHDOG_WRITE_KEY = 0x22;
// What resets a chip at once. 0: not known, and a target can't be reset through its boot ROM.
inline constexpr uint16_t SOFTWARE_RESET_KEY = 0;

}  // namespace burnkit
