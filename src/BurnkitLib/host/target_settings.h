// Values of the supported targets that each maker of this library sets for its own.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace burnkit {

// The targets' USB vendor id, four upper-case hexadecimal digits; empty when there are several.
inline constexpr std::string_view USB_VENDOR_ID_TEXT = "";

// What challenges to sec_auth_challenge are scrambled with: 16 digits and capital letters each.
inline constexpr std::string_view AUTH_KEY_ROWS[8] = {
    "7QX2M9KD4TBW1ZHF", "C5NR8YEJ3VLA6PGS", "U0WK7DQ2HXM5BZ9T", "L4FS1GAV8PCY3NRE",
    "9TZB6HMQ0KXD2WJU", "E3YP5RLC7SNG4AV1", "H8DW2UJX9BTK0QM6", "N1GV4ECS6YRP8LF5",
};

void TraceMissingSetting(const char* key);

// A value that can't be guessed, and so has no default.
template <class Value>
struct Setting {
  // For those who can't go on without it: the log names a key that is unset.
  std::optional<Value> Need() const {
    if (!value) TraceMissingSetting(key);
    return value;
  }

  const char* key;
  std::optional<Value> value{};
};

// The section [Target] of "target.ini" beside the library. A value that doesn't parse is unset. No
// value goes into a trace.
struct TargetSettings {
  static TargetSettings Read(const std::string& path);

  // Read on the first question; any thread may ask.
  static std::shared_ptr<const TargetSettings> Current();
  static void Replace(TargetSettings settings);

  uint8_t watchdog_write_key = 0x22;  // the top byte of a watchdog's mode word
  Setting<uint16_t> software_reset_key{"SoftwareResetKey"};

  // The real-time clock of the oldest chips, which holds their power.
  Setting<uint16_t> rtc_power_key1{"RtcPowerKey1"}, rtc_power_key2{"RtcPowerKey2"};
  Setting<uint16_t> rtc_unlock1{"RtcUnlock1"}, rtc_unlock2{"RtcUnlock2"};
  Setting<uint16_t> rtc_latch{"RtcLatch"}, rtc_release{"RtcRelease"};

  // What a preloader that has a challenge handler answers to the question for one.
  Setting<uint8_t> preloader_challenge_answer{"PreloaderChallengeAnswer"};

  // What opens a chip's blow protection. 0, which closes it, counts as unset.
  Setting<uint32_t> efuse_unlock_word{"EfuseUnlockWord"};

  // For connections that were given no key of their own: a key file, and failing that 32
  // characters.
  std::string image_key_file = "IMG_DEC_CFG_TEST.ini";
  Setting<std::string> image_key{"ImageKey"};
  Setting<std::array<uint8_t, 16>> aes_initial_value{"AesInitialValue"};
};

}  // namespace burnkit
