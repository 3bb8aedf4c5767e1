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

// What challenges to sec_auth_challenge are scrambled with: 16 digits and capital letters each.
inline constexpr std::string_view AUTH_KEY_ROWS[8] = {
    "7QX2M9KD4TBW1ZHF", "C5NR8YEJ3VLA6PGS", "U0WK7DQ2HXM5BZ9T", "L4FS1GAV8PCY3NRE",
    "9TZB6HMQ0KXD2WJU", "E3YP5RLC7SNG4AV1", "H8DW2UJX9BTK0QM6", "N1GV4ECS6YRP8LF5",
};

}  // namespace burnkit
