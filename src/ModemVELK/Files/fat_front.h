// What stands between the exported functions of the file system and TargetFat.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <type_traits>

#include "ModemVELK/Files/target_fat.h"
#include "System/text.h"

// A caller's path in UTF-8; empty for a null pointer.
inline std::string PathOf(const char* path) { return path != nullptr ? path : ""; }
inline std::string PathOf(const wchar_t* path) { return path != nullptr ? sys::Narrow(path) : ""; }

// An exported call: gives body(fat).
template <class Body>
VELK_RESULT WithFat(int handle, const char* function, std::int16_t* token, Body body) {
  const CVELKFunLogSentry call(handle, function);
  TargetFat fat(call, token);
  return call.Run([&]() -> VELK_RESULT { return body(fat); });
}

// Narrow functions give VELK_FAILED, before anything else, for a text that is null or empty, or a
// drive letter of 0. Wide ones leave that to TargetFat.
template <class Char, class Body>
VELK_RESULT WithFat(int handle, const char* function, std::int16_t* token,
                    std::initializer_list<const Char*> texts, Body body) {
  return WithFat(handle, function, token, [&](TargetFat& fat) -> VELK_RESULT {
    for (const Char* const text : texts) {
      if (std::is_same_v<Char, wchar_t> || (text != nullptr && *text != 0)) continue;
      fat.call().trace().Error().Print("%s(): ConvertMultiByteStrToWideCharStr(): failed!",
                                       function);
      return VELK_FAILED;
    }
    return body(fat);
  });
}
