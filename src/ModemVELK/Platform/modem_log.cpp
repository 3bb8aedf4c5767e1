// The modem's log: the filter that chooses what is written, and the memory that belongs to it.
#include <cstdint>
#include <cstring>
#include <optional>
#include <string>
#include <string_view>

#include "CommonUtility/PortableText.h"
#include "ModemVELK/Platform/modem_databases.h"
#include "System/file.h"
#include "Utilities/FrameCodec/tst_codec.h"
#include "VelkHandle/fun_log_sentry.h"
#include "velk/modem_link.h"
#include "velk/nvram.h"

namespace {

constexpr std::uint32_t kMagic = 0x2454ABCD;
constexpr std::uint8_t kFilterChannel = 0x63;

// Cuts the beginning of a file off; nothing when it ends too early.
std::optional<std::string_view> Take(std::string_view* file, std::size_t length) {
  if (length > file->size()) return std::nullopt;
  const std::string_view part = file->substr(0, length);
  file->remove_prefix(length);
  return part;
}

std::optional<std::uint32_t> TakeNumber(std::string_view* file) {
  const auto bytes = Take(file, sizeof(std::uint32_t));
  if (!bytes) return std::nullopt;
  std::uint32_t value;
  std::memcpy(&value, bytes->data(), sizeof value);
  return value;
}

std::string WrapMdLogFilterSection(char type, std::string_view section) {
  const std::string payload{type, 0, static_cast<char>(section.size()),
                            static_cast<char>(section.size() >> 8)};
  return TstRequestFrame(kFilterChannel, payload + std::string(section));
}

// What is sent to the modem. Files of version 1 have four sections, each for a frame of its type;
// newer ones hold the frames themselves.
std::optional<std::string> ParseMdLogFilterFile(std::string_view file) {
  constexpr char kTypes[] = {5, 2, 4, 3};
  constexpr std::uint32_t kLongestSection = 0xFFFF - 4;
  if (TakeNumber(&file) != kMagic) return std::nullopt;
  const auto version = TakeNumber(&file);
  if (version == 2 && !file.empty()) return std::string(file);
  if (version != 1) return std::nullopt;
  std::string frames;
  for (const char type : kTypes) {
    const auto length = TakeNumber(&file);
    const auto section = length ? Take(&file, *length) : std::nullopt;
    if (!section || *length > kLongestSection) return std::nullopt;
    frames += WrapMdLogFilterSection(type, *section);
  }
  return frames;
}

// Unless there is one.
VELK_RESULT LoadNvramDatabase(VELK_HANDLE& handle, const char* path) {
  const LinkDatabases& databases = handle.link().databases();
  if (databases.IsLoaded()) return VELK_SUCCESS;
  return Load_NVRAM_Database_Ex(handle, path != nullptr ? path : "", databases.GetActiveMdIndex(),
                                databases.GetActiveMdTypeIndex());
}

// Null stays null.
class NarrowPath {
 public:
  explicit NarrowPath(const wchar_t* path)
      : text_(PortableWideToAnsi(path)), path_(path != nullptr ? text_.c_str() : nullptr) {}
  operator const char*() const { return path_; }

 private:
  const std::string text_;
  const char* const path_;
};

VELK_RESULT SendFilter(const CVELKFunLogSentry& call, const char* path) {
  const char* const function = call.function();
  const HandleTrace& trace = call.handle()->trace();
  const auto file = path != nullptr ? sys::ReadWholeFile(path) : std::nullopt;
  const auto frames = file ? ParseMdLogFilterFile(*file) : std::nullopt;
  if (!frames) {
    trace.Error().Print("%s(): Failure to add MD log  filter command. \"%s\"", function,
                        path != nullptr ? path : "");
    return VELK_MDLOGGING_SET_FILTER_FAILED;
  }
  call.handle()->session().ApplyFlowCtrlSetting();
  if (!call.handle()->link().SendRawData(*frames)) {
    trace.Error().Print("%s(): Failed in doing TX to send the MD log filter", function);
    return VELK_FAILED;
  }
  trace.Info().Print("%s(): Send the MD log filter to target successfully!", function);
  return VELK_SUCCESS;
}

VELK_RESULT SetFilter(const char* function, int handle, const char* path) {
  const CVELKFunLogSentry call(handle, function);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  return call.Run([&] { return SendFilter(call, path); });
}

}  // namespace

VELK_RESULT VELK_MDLogging_SetFilterToTarget_Unicode_r(int handle, const wchar_t* path) {
  return SetFilter(__func__, handle, NarrowPath(path));
}

VELK_RESULT VELK_MDLogging_SetFilterToTarget_r(int handle, const char* path) {
  if (path == nullptr || *path == '\0') return VELK_FAILED;
  return SetFilter(__func__, handle, path);
}

VELK_RESULT VELK_MDLogging_GetVelkDefaultFilterFile_r(int handle, const char* database_path,
                                                      const char* folder) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  return call.Run([&] {
    const VELK_RESULT result = LoadNvramDatabase(*call.handle(), database_path);
    if (result != VELK_SUCCESS) return result;
    const std::string path = folder != nullptr ? std::string(folder) + '/' : std::string();
    return VELK_NVRAM_GetFilebyEnum_r(handle, (path + "trawlix_filter_velk.bin").c_str(),
                                      "@trawlix_filter@velk");
  });
}

VELK_RESULT VELK_MDLogging_GetVelkDefaultFilterFile_rW(int handle, const wchar_t* database_path,
                                                       const char* folder) {
  return VELK_MDLogging_GetVelkDefaultFilterFile_r(handle, NarrowPath(database_path), folder);
}

VELK_RESULT VELK_MDlogging_GetMemoryDumpFile_r(int handle, const char* database_path,
                                               const char* dump_path) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  return call.Run([&] {
    const VELK_RESULT result = LoadNvramDatabase(*call.handle(), database_path);
    if (result != VELK_SUCCESS) return result;
    if (dump_path == nullptr) return VELK_INVALID_ARGUMENTS;
    const bool is_whole = call.handle()->link().SetMemoryDumpChannelHandle(dump_path);
    return is_whole ? VELK_SUCCESS : VELK_FAILED;
  });
}

VELK_RESULT VELK_MDlogging_GetMemoryDumpFile_rW(int handle, const wchar_t* database_path,
                                                const wchar_t* dump_path) {
  return VELK_MDlogging_GetMemoryDumpFile_r(handle, NarrowPath(database_path),
                                            NarrowPath(dump_path));
}
