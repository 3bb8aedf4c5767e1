#include "ComEngine/engine_log.h"

#include <algorithm>
#include <atomic>
#include <cstdarg>
#include <utility>

#include "System/system.h"
#include "System/text.h"

namespace {

constexpr std::size_t kLongestLine = 10239;

std::atomic<EngineLogCallback> g_callback{nullptr};

void Send(EngineLogCallback callback, std::string line, std::int32_t kind) {
  line.resize(std::min(line.size(), kLongestLine));
  callback(line.c_str(), kind, 1);
}

}  // namespace

void EngineLogSetCallback(EngineLogCallback callback) { g_callback = callback; }

void EngineLogPrintf(std::int32_t /*level*/, const char* format, ...) {
  const EngineLogCallback callback = g_callback;
  if (callback == nullptr) return;
  const sys::KeepLastError keep;
  va_list arguments;
  va_start(arguments, format);
  std::string line = sys::FormatV(format, arguments);
  va_end(arguments);
  Send(callback, std::move(line), 0);
}

EngineLogStream::~EngineLogStream() {
  const EngineLogCallback callback = g_callback;
  if (callback == nullptr) return;
  const sys::KeepLastError keep;
  Send(callback, std::move(text_), level_word_ == "WARNING" ? 1 : level_word_ == "ERROR" ? 2 : 0);
}

EngineLogStream& EngineLogStream::operator<<(std::string_view text) {
  text_ += text;
  return *this;
}

EngineLogStream& EngineLogStream::operator<<(std::uint32_t number) {
  text_ += std::to_string(number);
  return *this;
}

EngineLogStream& EngineLogStream::operator<<(std::int64_t number) {
  text_ += std::to_string(number);
  return *this;
}
