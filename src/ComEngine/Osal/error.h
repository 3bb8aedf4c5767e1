// System errors of the engine: their text, and the line that reports one.
#pragma once

#include <cstdint>
#include <string>

#include "ComEngine/engine_log.h"
#include "System/system.h"

inline void OsalSetLastError(std::uint32_t code) { sys::SetLastError(code); }

inline std::string OsalFormatSystemError(std::uint32_t code) { return sys::ErrorText(code); }

// `extra_code` tells the place of the failure. With `use_last_error` the thread's last error is
// reported instead of `error_code`.
inline void OsalLogSystemError(std::uint32_t extra_code, std::uint32_t error_code,
                               bool use_last_error) {
  const std::uint32_t code = use_last_error ? sys::LastError() : error_code;
  EngineLogPrintf(1, "[%s] ExtraCode:%u LastErrorCode:%u Msg:%s\r\n", "COM CHANNEL", extra_code,
                  code, OsalFormatSystemError(code).c_str());
}
