// The modem's log: the filter that chooses what is written, and the memory that belongs to it.
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "CommonUtility/Portable/text.h"
#include "MessageDatabase/byte_stream.h"
#include "ModemVELK/Platform/Connection/modem_databases.h"
#include "System/file.h"
#include "Utilities/FrameCodec/tst_codec.h"
#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/velk_handle.h"
#include "velk/modem_link.h"
#include "velk/nvram.h"

namespace {

constexpr std::uint32_t kMagic = 0x2454ABCD;
constexpr std::uint8_t kFilterChannel = 0x63;

std::string WrapMdLogFilterSection(char type, std::string_view section) {
  const std::string payload{type, 0, static_cast<char>(section.size()),
                            static_cast<char>(section.size() >> 8)};
  return TstRequestFrame(kFilterChannel, payload + std::string(section));
}

// What is sent to the modem. Files of version 1 have four sections, each for a frame of its type;
// newer ones hold the frames themselves.
std::optional<std::string> ParseMdLogFilterFile(std::string_view content) {
  constexpr char kTypes[] = {5, 2, 4, 3};
  constexpr std::uint32_t kLongestSection = 0xFFFF - 4;
  edb::ByteReader file(content);
  if (file.Number<std::uint32_t>() != kMagic) return std::nullopt;
  const auto version = file.Number<std::uint32_t>();
  if (version == 2 && file.remaining() != 0) return std::string(file.Take(file.remaining()));
  if (version != 1) return std::nullopt;
  std::string frames;
  for (const char type : kTypes) {
    const std::string_view section = file.Take(file.Number<std::uint32_t>());
    if (!file.ok() || section.size() > kLongestSection) return std::nullopt;
    frames += WrapMdLogFilterSection(type, section);
  }
  return frames;
}

std::optional<std::string> LoadMdLogFilterFile(const char* path) {
  const auto content = path != nullptr ? sys::ReadWholeFile(path) : std::nullopt;
  return content ? ParseMdLogFilterFile(*content) : std::nullopt;
}

// Runs a call that needs the modem's NVRAM database, and loads that unless there is one.
template <class Body>
VELK_RESULT RunWithDatabase(int handle, const char* function, const char* path, Body body) {
  const CVELKFunLogSentry call(handle, function);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  return call.Run([&] {
    VELK_HANDLE& owner = *call.handle();
    const LinkDatabases& databases = owner.link().databases();
    const VELK_RESULT result = databases.IsLoaded()
                                   ? VELK_SUCCESS
                                   : Load_NVRAM_Database_Ex(owner, path != nullptr ? path : "",
                                                            databases.GetActiveMdIndex(),
                                                            databases.GetActiveMdTypeIndex());
    if (result == VELK_SUCCESS) return body(call);
    owner.trace().Error().Print("%s(): NVRAM database is not loaded yet!", function);
    return result;
  });
}

VELK_RESULT VELK_NVRAM_MemoryDump_r(const CVELKFunLogSentry& call, const char* path) {
  if (path == nullptr) return VELK_INVALID_ARGUMENTS;
  const HandleTrace& trace = call.handle()->trace();
  trace.Info().Print("%s() : %s", __func__, path);
  const VELK_RESULT result = call.handle()->link().SetMemoryDumpChannelHandle(
      path, [&call] { return call.WasCanceled(); });
  if (result == VELK_SUCCESS) {
    trace.Info().Print("%s(): OK", __func__);
  } else {
    trace.Info().Print("%s() : SetMemoryDumpChannelHandle ret = 0", __func__);
  }
  return result;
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
  trace.Info().Print("%s(): Start to send the MD log filter to target.", function);
  const auto frames = LoadMdLogFilterFile(path);
  if (!frames) {
    trace.Error().Print("%s(): Failure to add MD log  filter command. \"%s\"", function,
                        path != nullptr ? path : "");
    return VELK_MDLOGGING_SET_FILTER_FAILED;
  }
  trace.Info().Print("%s(): Send the MD log filter...", function);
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
  if (path != nullptr && *path != '\0') return SetFilter(__func__, handle, path);
  LibraryTrace(handle).Error().Print(
      "VELK_SetFilterToTarget_r(): Failure to ConvertMultiByteStrToWideCharStr(): !");
  return VELK_FAILED;
}

VELK_RESULT VELK_MDLogging_GetVelkDefaultFilterFile_r(int handle, const char* database_path,
                                                      const char* folder) {
  return RunWithDatabase(handle, __func__, database_path, [&](const CVELKFunLogSentry&) {
    const std::string path = folder != nullptr && *folder != '\0' ? std::string(folder) + '/' : "";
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
  return RunWithDatabase(handle, __func__, database_path, [&](const CVELKFunLogSentry& call) {
    return VELK_NVRAM_MemoryDump_r(call, dump_path);
  });
}

VELK_RESULT VELK_MDlogging_GetMemoryDumpFile_rW(int handle, const wchar_t* database_path,
                                                const wchar_t* dump_path) {
  return VELK_MDlogging_GetMemoryDumpFile_r(handle, NarrowPath(database_path),
                                            NarrowPath(dump_path));
}
