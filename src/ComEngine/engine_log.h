// The engine's diagnostic lines. They go to one callback that the device link installs, and are
// discarded without it. Logging keeps the thread's last error.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// kind: 0 information, 1 warning, 2 error. flag is always 1.
using EngineLogCallback = void (*)(const char* text, std::int32_t kind, std::uint16_t flag);

void EngineLogSetCallback(EngineLogCallback callback);

[[gnu::format(printf, 2, 3)]] void EngineLogPrintf(std::int32_t level, const char* format, ...);

// Collects a line and sends it when it goes: EngineLogStream("ERROR") << "Lost " << count;
class EngineLogStream {
 public:
  explicit EngineLogStream(std::string_view level_word) : level_word_(level_word) {}
  ~EngineLogStream();
  EngineLogStream(const EngineLogStream&) = delete;
  EngineLogStream& operator=(const EngineLogStream&) = delete;

  EngineLogStream& operator<<(std::string_view text);
  EngineLogStream& operator<<(std::uint32_t number);
  EngineLogStream& operator<<(std::int64_t number);

 private:
  std::string_view level_word_;
  std::string text_;
};
