#include "BurnkitLib/host/host_info.h"

#include <algorithm>

#include "BurnkitLib/host/stop.h"
#include "BurnkitLib/host/trace.h"
#include "System/file.h"
#include "System/system.h"
#include "System/text.h"

namespace burnkit {
namespace {

// VELK_VERSION comes from the build: "1, 0, 0".
constexpr uint32_t kVersion[] = {VELK_VERSION};

}  // namespace

std::string ResolveLibraryPath(const std::string& path) {
  const std::string native = sys::NativePath(path);
  return native.empty() || native.starts_with('/') ? native : sys::ModuleFolder() + native;
}

bool GetFileList(std::string_view prefix, const std::function<void(const std::string& name)>& found,
                 const int* stop) {
  const std::string path = sys::NativePath(prefix);
  const size_t name_start = path.rfind('/') + 1;
  const std::string folder = name_start == 0 ? "./" : path.substr(0, name_start);
  if (!sys::FolderExists(folder)) {
    FuncTrace().Print("invalid file handle, error = [%u]", sys::kErrorNotFound);
    return false;
  }
  for (const sys::FolderEntry& entry : sys::ListFolder(folder)) {
    if (IsStopRequested(stop)) {
      FuncTrace().Print("user stop");
      break;
    }
    if (!entry.is_folder && entry.name.starts_with(path.substr(name_start))) found(entry.name);
  }
  return true;
}

uint64_t GetSystemTime() {
  const sys::SystemTime now = sys::LocalTime();
  uint64_t time = 0;
  for (const int field : {now.year % 100, int{now.month}, int{now.day}, int{now.hour},
                          int{now.minute}, int{now.second}}) {
    time = time << 8 | static_cast<uint8_t>(field);
  }
  return time;
}

uint64_t GetMACAddr() { return 0; }

std::string ToUpper(std::string_view text) {
  std::string upper(text);
  for (char& c : upper) {
    if (c >= 'a' && c <= 'z') c = static_cast<char>(c - 'a' + 'A');
  }
  return upper;
}

}  // namespace burnkit

STATUS_E Brom_GetDLLVer(uint32_t* major, uint32_t* minor, uint32_t* build, uint32_t* revision) {
  uint32_t* const places[] = {major, minor, build, revision};
  for (size_t i = 0; i < std::size(places); ++i) {
    if (places[i]) *places[i] = i < std::size(burnkit::kVersion) ? burnkit::kVersion[i] : 0;
  }
  return S_DONE;
}

STATUS_E Brom_GetDLLInfo(const char** version, const char** comments, const char** build_date,
                         const char** load_path) {
  using burnkit::kVersion;
  static const std::string& own_version =
      *new std::string(sys::Format("VARA_ZOR_v%u.%u.%02u", kVersion[0], kVersion[1], kVersion[2]));
  static const std::string& own_path = *new std::string(sys::ModuleFolder());
  if (version) *version = own_version.c_str();
  if (comments) *comments = "";
  if (build_date) *build_date = "";
  if (load_path) *load_path = own_path.c_str();
  burnkit::VelkTrace().Print("Brom_GetDLLInfo(): %s", own_version.c_str());
  burnkit::VelkTrace().Print("Brom_GetDLLInfo(): LoadPath:   %s", own_path.c_str());
  return S_DONE;
}
