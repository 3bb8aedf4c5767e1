#include "CommonUtility/library_info.h"

#include "System/file.h"
#include "System/system.h"
#include "System/text.h"

// VELK_VERSION comes from the build: "1, 0, 0".
const LibraryVersion kLibraryVersion = {VELK_VERSION};

void GetLibraryVersion(std::uint32_t* major, std::uint32_t* minor, std::uint32_t* build,
                       std::uint32_t* revision) {
  if (major != nullptr) *major = kLibraryVersion.major;
  if (minor != nullptr) *minor = kLibraryVersion.minor;
  if (build != nullptr) *build = kLibraryVersion.build;
  if (revision != nullptr) *revision = kLibraryVersion.revision;
}

std::string LibraryVersionText(const char* name) {
  const auto [major, minor, build, revision] = kLibraryVersion;
  std::string text = sys::Format("%s_v%u.%u.%02u", name, major, minor, build);
  if (revision != 0) text += sys::Format(".%02u", revision);
  return text;
}

std::string LibraryFileTime() {
  const auto written = sys::FileWriteTime(sys::ModuleFile());
  if (!written) return "";
  const sys::SystemTime time = sys::LocalTime(*written);
  return sys::Format("%04d/%02d/%02d %02d:%02d:%02d", time.year, time.month, time.day, time.hour,
                     time.minute, time.second);
}

const char* GetDllVersionString() {
  static const std::string& text = *new std::string(LibraryVersionText("VELK_DLL"));
  return text.c_str();
}

const char* GetDllCommentsString() { return "Calibration and test of phones and modem modules"; }

const char* GetDllFileTimeString() {
  static const std::string& text = *new std::string(LibraryFileTime());
  return text.empty() ? "1983/03/10 18:23:00" : text.c_str();
}

const wchar_t* GetDllFilePathW() {
  static const std::wstring& path = *new std::wstring(sys::Widen(sys::ModuleFile()));
  return path.c_str();
}
