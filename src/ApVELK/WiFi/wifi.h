// The one exchange of all Wi-Fi commands: a code with bytes, and bytes in return.
#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

#include "VelkHandle/fun_log_sentry.h"
#include "messages/ap/codes/wireless.h"

inline constexpr std::size_t kLongestWifiRecord = 1500;

struct WifiOperation {
  ap::ApWifiOperation code;
  const char* leaf = nullptr;
  std::size_t longest_request = kLongestWifiRecord;
  std::size_t longest_answer = kLongestWifiRecord;
};

// VELK_FAILED for a record or an answer beyond the limits. `answer` may be null.
VELK_RESULT SendWifiRecord(const CVELKFunLogSentry& call, const WifiOperation& operation,
                           unsigned ms_timeout, std::string_view record, std::string* answer);
// The check of the record alone, for one that can't be put together before its length is good.
VELK_RESULT CheckWifiRecordLength(const CVELKFunLogSentry& call, const WifiOperation& operation,
                                  std::uint64_t length);

// An exported call around such exchanges. Checks the handle, then `has_arguments`, and runs
// body(call).
template <class Body>
VELK_RESULT WifiCall(int handle, const char* function, bool has_arguments, Body body) {
  const CVELKFunLogSentry call(handle, function);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (has_arguments) return call.Run([&] { return body(call); });
  call.trace().Error().Print("%s(): invalid arguments!", function);
  return VELK_INVALID_ARGUMENTS;
}

// The records are made of little-endian words.
inline std::string WifiWords(std::initializer_list<std::uint32_t> words) {
  return {reinterpret_cast<const char*>(words.begin()), words.size() * sizeof(std::uint32_t)};
}

// What the bytes lack is 0.
template <class Record = std::uint32_t>
Record PaddedAt(std::string_view bytes, std::size_t offset) {
  Record record{};
  if (offset < bytes.size()) bytes.copy(reinterpret_cast<char*>(&record), sizeof record, offset);
  return record;
}
