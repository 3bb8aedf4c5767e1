#include "VelkHandle/library_info.h"

#include <string>

#include "System/file.h"
#include "System/system.h"
#include "System/text.h"

// VELK_VERSION comes from the build: "1, 0, 0".
const LibraryVersion kLibraryVersion = {VELK_VERSION};

const char* GetDllVersionString() {
  static const std::string text = [] {
    const auto [major, minor, build, revision] = kLibraryVersion;
    std::string version = sys::Format("VELK_DLL_v%u.%u.%02u", major, minor, build);
    if (revision != 0) version += sys::Format(".%02u", revision);
    return version;
  }();
  return text.c_str();
}

const char* GetDllCommentsString() { return "Calibration and test of phones and modem modules"; }

const char* GetDllFileTimeString() {
  static const std::string text = [] {
    const auto written = sys::FileWriteTime(sys::ModuleFile());
    if (!written) return std::string("1983/03/10 18:23:00");
    const sys::SystemTime time = sys::LocalTime(*written);
    return sys::Format("%04d/%02d/%02d %02d:%02d:%02d", time.year, time.month, time.day, time.hour,
                       time.minute, time.second);
  }();
  return text.c_str();
}

const wchar_t* GetDllFilePathW() {
  static const std::wstring path = sys::Widen(sys::ModuleFile());
  return path.c_str();
}
