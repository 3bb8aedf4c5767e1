#include "System/system.h"

#include <dlfcn.h>
#include <sys/syscall.h>
#include <sys/sysinfo.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstring>
#include <ctime>
#include <iterator>
#include <memory>
#include <mutex>
#include <utility>

#include "System/file.h"
#include "System/fork.h"
#include "System/text.h"

namespace sys {
namespace {

thread_local std::uint32_t last_error = kErrorNone;

struct ErrorRow {
  std::uint32_t error;
  int error_number;  // 0: comes from this layer alone
  const char* text;
};
constexpr ErrorRow kErrors[] = {
    {kErrorNotFound, ENOENT, "The file or device was not found."},
    {kErrorAccessDenied, EACCES, "Access is denied."},
    {kErrorAccessDenied, EPERM, ""},
    {kErrorInvalidHandle, EBADF, "The handle is invalid."},
    {kErrorDeviceFailure, EIO, "The device is not functioning."},
    {kErrorInvalidParameter, EINVAL, "The parameter is incorrect."},
    {kErrorBufferTooSmall, 0, "The buffer is too small."},
    {kErrorBusy, EBUSY, "The device is in use."},
    {kErrorTimeout, 0, "The wait operation timed out."},
    {kErrorNoMoreItems, 0, "There are no more items."},
    {kErrorTooManyPosts, 0, "The semaphore is at its maximum."},
    {kErrorCancelled, ECANCELED, "The operation was cancelled."},
    {kErrorWaitTimeout, ETIMEDOUT, "The time-out expired."},
};

using Ticks = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;
constexpr std::chrono::sys_days kFileTimeStart = std::chrono::year(1601) / std::chrono::January / 1;

std::string LibraryFileName(std::string name) {
  if (name.ends_with(".so") || name.find(".so.") != std::string::npos) return name;
  if (name.size() > 4 && EqualsIgnoringCase(name.substr(name.size() - 4), ".dll")) {
    name.resize(name.size() - 4);
  }
  return "lib" + name + ".so";
}

struct DebugSinkHolder {
  std::mutex lock;
  std::shared_ptr<const DebugSink> sink;
};

DebugSinkHolder& TheDebugSink() {
  static DebugSinkHolder& holder = *new DebugSinkHolder;
  return holder;
}

[[maybe_unused]] const int held_sink =
    HoldWhileForking([]() -> std::mutex& { return TheDebugSink().lock; });

constinit std::mutex calendar_lock;
[[maybe_unused]] const int held_calendar =
    HoldWhileForking([]() -> std::mutex& { return calendar_lock; });

}  // namespace

std::uint32_t LastError() { return last_error; }

void SetLastError(std::uint32_t error) { last_error = error; }

void SetLastErrorFromErrno(int error_number) {
  const auto* row = std::find_if(std::begin(kErrors), std::end(kErrors), [=](const ErrorRow& r) {
    return error_number != 0 && r.error_number == error_number;
  });
  last_error =
      row != std::end(kErrors) ? row->error : kErrnoBase + static_cast<std::uint32_t>(error_number);
}

std::string ErrorText(std::uint32_t error) {
  if (error == kErrorNone) return {};
  const auto* row = std::find_if(std::begin(kErrors), std::end(kErrors),
                                 [=](const ErrorRow& r) { return r.error == error; });
  if (row != std::end(kErrors)) return row->text;
  const char* text =
      error >= kErrnoBase ? strerrordesc_np(static_cast<int>(error - kErrnoBase)) : nullptr;
  return text ? text : Format("Unknown error %u.", error);
}

std::tm LocalCalendar(std::time_t time) {
  std::tm local{};
  const std::lock_guard guard(calendar_lock);
  localtime_r(&time, &local);
  return local;
}

SystemTime LocalTime(std::chrono::system_clock::time_point time) {
  const auto milliseconds =
      std::chrono::floor<std::chrono::milliseconds>(time).time_since_epoch().count() % 1000;
  const std::tm local = LocalCalendar(std::chrono::system_clock::to_time_t(time));
  const auto field = [](auto value) { return static_cast<std::uint16_t>(value); };
  return {.year = field(local.tm_year + 1900),
          .month = field(local.tm_mon + 1),
          .day_of_week = field(local.tm_wday),
          .day = field(local.tm_mday),
          .hour = field(local.tm_hour),
          .minute = field(local.tm_min),
          .second = field(local.tm_sec),
          .milliseconds = field(milliseconds)};
}

std::uint64_t LocalFileTime() {
  std::uint64_t file_time = 0;
  ToFileTime(LocalTime(), &file_time);
  return file_time;
}

bool ToFileTime(const SystemTime& time, std::uint64_t* file_time) {
  const std::chrono::year_month_day date(
      std::chrono::year(time.year), std::chrono::month(time.month), std::chrono::day(time.day));
  if (!date.ok() || time.year < 1601 || time.year > 30827 || time.hour > 23 || time.minute > 59 ||
      time.second > 59 || time.milliseconds > 999) {
    SetLastError(kErrorInvalidParameter);
    return false;
  }
  const Ticks ticks = std::chrono::sys_days(date) - kFileTimeStart + std::chrono::hours(time.hour) +
                      std::chrono::minutes(time.minute) + std::chrono::seconds(time.second) +
                      std::chrono::milliseconds(time.milliseconds);
  *file_time = static_cast<std::uint64_t>(ticks.count());
  return true;
}

SystemTime FromFileTime(std::uint64_t file_time) {
  const Ticks ticks(static_cast<std::int64_t>(file_time));
  const auto days = std::chrono::floor<std::chrono::days>(ticks);
  const auto day = kFileTimeStart + days;
  const std::chrono::year_month_day date(day);
  const std::chrono::hh_mm_ss clock(std::chrono::floor<std::chrono::milliseconds>(ticks - days));
  const auto field = [](auto value) { return static_cast<std::uint16_t>(value); };
  return {.year = field(static_cast<int>(date.year())),
          .month = field(static_cast<unsigned>(date.month())),
          .day_of_week = field(std::chrono::weekday(day).c_encoding()),
          .day = field(static_cast<unsigned>(date.day())),
          .hour = field(clock.hours().count()),
          .minute = field(clock.minutes().count()),
          .second = field(clock.seconds().count()),
          .milliseconds = field(clock.subseconds().count())};
}

std::int32_t UtcOffsetSeconds() {
  constexpr std::time_t kMonth = 30 * 24 * 3600;
  const std::time_t now = std::time(nullptr);
  std::tm local{};
  // Somewhere in the year standard time holds.
  for (int month = 0; month < 12; ++month) {
    local = LocalCalendar(now + month * kMonth);
    if (local.tm_isdst == 0) break;
  }
  return static_cast<std::int32_t>(local.tm_gmtoff);
}

void* LoadLibrary(std::string_view name, std::string* reason) {
  const std::string path = NativePath(name);
  const std::size_t slash = path.rfind('/');
  const std::string folder = slash == std::string::npos ? "" : path.substr(0, slash + 1);
  const std::string file = LibraryFileName(path.substr(folder.size()));
  std::vector<std::string> places = {folder + file};
  if (folder.empty()) places.insert(places.begin(), ModuleFolder() + file);
  std::string why;
  for (const std::string& place : places) {
    if (void* const library = dlopen(place.c_str(), RTLD_NOW | RTLD_LOCAL)) return library;
    // What is wrong with a library beside this one tells more than that there is none elsewhere.
    const char* const text = dlerror();
    if (why.empty() || access(places.front().c_str(), F_OK) != 0) why = text;
  }
  if (reason != nullptr) *reason = why;
  SetLastError(kErrorNotFound);
  return nullptr;
}

bool FreeLibrary(void* library) { return library && dlclose(library) == 0; }

void* FindSymbol(void* library, const char* name) {
  void* symbol = library ? dlsym(library, name) : nullptr;
  if (!symbol) SetLastError(kErrorNotFound);
  return symbol;
}

std::string ComputerName() {
  std::array<char, 256> name{};
  return gethostname(name.data(), name.size() - 1) == 0 ? name.data() : "";
}

std::string KernelVersion() {
  utsname kernel{};
  return uname(&kernel) == 0 ? kernel.release : "";
}

MemoryStatus QueryMemory() {
  struct sysinfo machine {};
  if (sysinfo(&machine) != 0) return {};
  const std::uint64_t unit = machine.mem_unit;
  return {machine.totalram * unit, machine.freeram * unit,
          (machine.totalram + machine.totalswap) * unit,
          (machine.freeram + machine.freeswap) * unit};
}

bool IsReadable(const void* address) {
  // The kernel reads eight bytes for a signal mask before it refuses the unknown operation.
  const auto word = reinterpret_cast<std::uintptr_t>(address) & ~std::uintptr_t{7};
  if (word == 0) return false;  // no mask: nothing would be read
  return syscall(SYS_rt_sigprocmask, -1, word, nullptr, std::size_t{8}) == 0 || errno != EFAULT;
}

void SetDebugSink(DebugSink sink) {
  auto shared = sink ? std::make_shared<const DebugSink>(std::move(sink)) : nullptr;
  DebugSinkHolder& holder = TheDebugSink();
  std::lock_guard guard(holder.lock);
  holder.sink.swap(shared);
}

void DebugOutput(std::string_view text) {
  DebugSinkHolder& holder = TheDebugSink();
  std::unique_lock guard(holder.lock);
  const auto sink = holder.sink;
  guard.unlock();
  if (!sink) return;
  const KeepLastError keep;
  (*sink)(text);
}

}  // namespace sys
