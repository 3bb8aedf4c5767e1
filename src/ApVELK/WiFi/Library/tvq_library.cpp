#include "ApVELK/WiFi/Library/tvq_library.h"

#include <atomic>
#include <cstdio>

#include "System/file.h"
#include "System/library_file.h"
#include "System/system.h"
#include "System/text.h"

namespace {

constexpr char kLibraryName[] = "TVQDLL.dll";

// Two threads that load it at once get the same.
std::atomic<void*> g_library{nullptr};

}  // namespace

void* FindTvqFunction(const HandleTrace& trace, const char* name) {
  void* library = g_library;
  if (library == nullptr) {
    std::string reason;
    library = sys::LoadLibrary(kLibraryName, &reason);
    if (library == nullptr) {
      trace.Error().Print("[AP_VELK] %s(): %s (libTVQDLL.so) can't be loaded: %s", name,
                          kLibraryName, reason.c_str());
      return nullptr;
    }
    g_library = library;
  }
  void* const function = sys::FindSymbol(library, name);
  if (function == nullptr) trace.Error().Print("[AP_VELK] %s has no %s()", kLibraryName, name);
  return function;
}

std::array<std::uint32_t, 4> GetTvqDllVer() {
  std::array<std::uint32_t, 4> version{};
  const std::string file = sys::LibraryFile(g_library);
  if (const std::size_t suffix = file.find(".so.", file.rfind('/')); suffix != std::string::npos) {
    std::sscanf(&file[suffix], ".so.%9u.%9u.%9u.%9u", &version[0], &version[1], &version[2],
                &version[3]);
  }
  return version;
}

std::string GetTvqDllBuildDate() {
  const auto written = sys::FileWriteTime(sys::LibraryFile(g_library));
  if (!written) return {};
  const sys::SystemTime time = sys::LocalTime(*written);
  return sys::Format("%02d/%02d/%02d %02d:%02d:%02d", time.year, time.month, time.day, time.hour,
                     time.minute, time.second);
}
