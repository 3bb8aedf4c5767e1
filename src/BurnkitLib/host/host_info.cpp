#include "BurnkitLib/host/host_info.h"

#include <algorithm>
#include <cinttypes>
#include <cstdlib>
#include <filesystem>

#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/host/unexported.h"
#include "CommonUtility/stop_word.h"
#include "System/file.h"
#include "System/system.h"
#include "System/text.h"

namespace burnkit {
namespace {

struct SplitPath {
  explicit SplitPath(std::string_view whole) {
    const std::string path = sys::NativePath(whole);
    const size_t name_start = path.rfind('/') + 1;
    folder = name_start == 0 ? "./" : path.substr(0, name_start);
    name = path.substr(name_start);
  }

  std::string folder, name;
};

bool Fits(std::string_view name, std::string_view pattern) {
  for (; !pattern.empty(); pattern.remove_prefix(1), name.remove_prefix(1)) {
    if (pattern[0] == '*') {
      return Fits(name, pattern.substr(1)) || (!name.empty() && Fits(name.substr(1), pattern));
    }
    if (name.empty() || (pattern[0] != '?' && pattern[0] != name[0])) return false;
  }
  return name.empty();
}

}  // namespace

void PrintOSVersion() { FuncTrace().Print("Kernel %s.", sys::KernelVersion().c_str()); }

std::string ResolveLibraryPath(const std::string& path) {
  const std::string native = sys::NativePath(path);
  return native.empty() || native.starts_with('/') ? native : sys::ModuleFolder() + native;
}

std::string GetFileFolder(std::string_view path) {
  std::string folder = sys::NativePath(path);
  if (!sys::FolderExists(folder)) {
    std::error_code error;
    const std::filesystem::path full = std::filesystem::absolute(folder, error);
    if (!error) folder = full.lexically_normal().parent_path();
  }
  folder.erase(folder.find_last_not_of('/') + 1);
  return folder;
}

std::optional<std::string> FindFileName(std::string_view pattern) {
  const SplitPath wanted(pattern);
  for (const sys::FolderEntry& entry : sys::ListFolder(wanted.folder)) {
    if (Fits(sys::FoldCase(entry.name), sys::FoldCase(wanted.name))) return entry.name;
  }
  return std::nullopt;
}

bool GetFileList(std::string_view prefix, const std::function<void(const std::string& name)>& found,
                 const int* stop) {
  const SplitPath wanted(prefix);
  bool is_whole;
  std::vector<sys::FolderEntry> entries = sys::ListFolder(wanted.folder, true, &is_whole);
  std::erase_if(entries, [&](const auto& entry) { return !entry.name.starts_with(wanted.name); });
  if (!is_whole || (entries.empty() && !wanted.name.empty())) {
    VelkTrace().Print("GetFileList(): invalid file handle, error = [%u]",
                      is_whole ? sys::kErrorNotFound : sys::LastError());
    return false;
  }
  for (const sys::FolderEntry& entry : entries) {
    if (HoldsStop(stop)) {
      FuncTrace().Print("user stop");
      break;
    }
    if (!entry.is_folder) found(entry.name);
  }
  return true;
}

uint64_t GetMACAddr() {
  FuncTrace(TraceKind::kError).Print("Temp solution, 000000000000 is used!");
  return 0;
}

uint64_t Utility::GetSystemTime() {
  const sys::SystemTime now = sys::LocalTime();
  FuncTrace().Print("origin system time: %02d%02d%02d%02d%02d%02d", now.year % 100, now.month,
                    now.day, now.hour, now.minute, now.second);
  uint64_t time = 0;
  for (const int field : {now.year % 100, int{now.month}, int{now.day}, int{now.hour},
                          int{now.minute}, int{now.second}}) {
    time = time << 8 | static_cast<uint8_t>(field);
  }
  FuncTrace().Print("system time: %012" PRIX64, time);
  return time;
}

uint64_t Utility::HexTextToU64(const std::string& text) {
  return std::strtoull(text.c_str(), nullptr, 16);
}

uint64_t Utility::DecTextToU64(const std::string& text) {
  return std::strtoull(text.c_str(), nullptr, 10);
}

std::string Utility::ToUpper(std::string_view text) {
  std::string upper(text);
  for (char& c : upper) {
    if (c >= 'a' && c <= 'z') c = static_cast<char>(c - 'a' + 'A');
  }
  return upper;
}

}  // namespace burnkit
