// What is left of the operating system: errors, time, libraries and messages for people.
#pragma once

#include <cerrno>
#include <chrono>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace sys {

// The numbers of the errors that callers tell apart; everything else is errno + kErrnoBase.
enum Error : std::uint32_t {
  kErrorNone = 0,
  kErrorNotFound = 2,
  kErrorAccessDenied = 5,
  kErrorInvalidHandle = 6,
  kErrorDeviceFailure = 31,
  kErrorInvalidParameter = 87,
  kErrorBufferTooSmall = 122,
  kErrorBusy = 170,
  kErrorTimeout = 258,
  kErrorNoMoreItems = 259,
  kErrorTooManyPosts = 298,
  kErrorCancelled = 995,
  kErrorWaitTimeout = 1460,
};
inline constexpr std::uint32_t kErrnoBase = 0x20000;

// The thread's last error. Functions of this layer set it when they fail.
std::uint32_t LastError();
void SetLastError(std::uint32_t error);
void SetLastErrorFromErrno(int error_number = errno);
std::string ErrorText(std::uint32_t error);  // empty for 0

// Gives the thread its last error back at the end of a scope, so that a caller can log between a
// call that failed and its own look at the error.
class KeepLastError {
 public:
  KeepLastError() = default;
  ~KeepLastError() { SetLastError(error_); }
  KeepLastError(const KeepLastError&) = delete;
  KeepLastError& operator=(const KeepLastError&) = delete;

 private:
  const std::uint32_t error_ = LastError();
};

// A calendar time of eight 16-bit fields, as callers' records hold it.
struct SystemTime {
  std::uint16_t year, month, day_of_week, day, hour, minute, second, milliseconds;
};
// A file time counts 100 ns since 1601-01-01.
SystemTime LocalTime(std::chrono::system_clock::time_point time = std::chrono::system_clock::now());
std::uint64_t LocalFileTime();
bool ToFileTime(const SystemTime& time, std::uint64_t* file_time);  // false for no valid date
SystemTime FromFileTime(std::uint64_t file_time);
std::int32_t UtcOffsetSeconds();  // east positive, without daylight saving

// "X.dll" is looked for as "libX.so", first beside this library. `reason`, if given, learns why it
// can't be loaded.
void* LoadLibrary(std::string_view name, std::string* reason = nullptr);
bool FreeLibrary(void* library);
void* FindSymbol(void* library, const char* name);

std::string ComputerName();   // empty when unknown
std::string KernelVersion();  // "6.1.0-18-amd64"

// In bytes. Virtual memory is the physical one with the swap space.
struct MemoryStatus {
  std::uint64_t total_physical = 0, available_physical = 0;
  std::uint64_t total_virtual = 0, available_virtual = 0;
};
MemoryStatus QueryMemory();

// Asks the system whether a byte can be read, without reading it here.
bool IsReadable(const void* address);

// Lines for a debugger. Discarded until somebody installs a sink; the thread keeps its last error.
using DebugSink = std::function<void(std::string_view)>;
void SetDebugSink(DebugSink sink);
void DebugOutput(std::string_view text);

}  // namespace sys
