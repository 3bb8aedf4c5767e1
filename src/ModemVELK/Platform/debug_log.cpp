// The exports that switch the logs on and off, move them, and let a tool read and write them.
#include <filesystem>
#include <iterator>
#include <string>

#include "CommonUtility/library_info.h"
#include "ModemVELK/Platform/Connection/modem_connection.h"
#include "System/file.h"
#include "System/text.h"
#include "Utilities/Others/com_port_info.h"
#include "VelkHandle/handle_table.h"
#include "velk/log.h"

namespace {

constexpr std::size_t kPathSize = 260;  // of a caller's buffer

TLogger::ILogger* LibraryLogger() { return MHA::Instance().GetHandle(0).trace().logger(); }

// Null for a handle that can't exist. One that nobody occupies has a log all the same.
TLogger::ILogger* FindLogger(int handle) {
  const bool exists = handle >= 0 && handle < MHA::kHandles;
  return exists ? MHA::Instance().GetHandle(handle).trace().logger() : nullptr;
}
TLogger::ILogger* FindLoggerOrLibrarys(int handle) {
  return handle == -1 ? LibraryLogger() : FindLogger(handle);
}

// Begins a log, so that whoever reads it knows what wrote it, and where.
void VELK_GetDLLInfoTrcH(TLogger::ILogger* logger) {
  if (!logger->Wants(TLogger::kInfo)) return;
  const auto print = [logger](const std::string& line) {
    logger->Log(TLogger::kInfo, __FILE__, "VELK_GetDLLInfo", __LINE__, "%s", line.c_str());
  };
  const std::string ruler(130, '=');
  print(ruler);
  print(std::string("VELK_GetDLLInfo(): ") + GetDllVersionString() + " " + GetDllCommentsString());
  print("VELK_GetDLLInfo(): Target-Platform: Linux");
  print(std::string("VELK_GetDLLInfo(): Build-Date: ") + GetDllFileTimeString());
  print("VELK_GetDLLInfo(): LoadPath=" + sys::ModuleFile());
  InitialGetPortsDriverVersion_r({-1, logger});
  print(ruler);
}

enum class Keep { kAll, kNothing };

VELK_RESULT SwitchOn(const char* function, TLogger::ILogger* logger, const std::string& path,
                     Keep keep = Keep::kAll) {
  const auto before = logger->GetConfiguration();
  const auto configuration = logger->GetConfiguration();
  // The program may go to another folder, and a log of the same name there is another one.
  std::error_code error;
  const std::string place = std::filesystem::absolute(sys::NativePath(path), error);
  configuration->SetFilePath(place.c_str());
  // Without a file the lines would go to the host's standard output.
  if (place.empty() || !logger->ApplyConfiguration(*configuration)) return VELK_FILE_ERROR;
  if (keep == Keep::kNothing && !logger->Clear()) {
    logger->ApplyConfiguration(*before);
    return VELK_FILE_ERROR;
  }
  logger->SetEnabled(true);
  logger->Log(TLogger::kInfo, __FILE__, function, __LINE__, "%s(): runtime trace is ON now.",
              function);
  VELK_GetDLLInfoTrcH(logger);
  return VELK_SUCCESS;
}

VELK_RESULT SwitchOff(TLogger::ILogger* logger) {
  if (logger == nullptr) return VELK_INVALID_HANDLE;
  logger->Log(TLogger::kInfo, __FILE__, __func__, __LINE__,
              "VELK_DebugOff(): runtime trace is OFF now.");
  logger->SetEnabled(false);
  logger->Close();
  return VELK_SUCCESS;
}

VELK_RESULT Clear(TLogger::ILogger* logger) {
  if (logger == nullptr) return VELK_INVALID_HANDLE;
  const auto configuration = logger->GetConfiguration();
  if (*configuration->GetFilePath() == '\0') return VELK_SUCCESS;  // nothing was ever written
  if (!logger->Clear()) {
    // A log that is off has closed its file.
    const bool cleared = logger->ApplyConfiguration(*configuration) && logger->Clear();
    if (!logger->Wants(TLogger::kFatal)) logger->Close();
    if (!cleared) return VELK_FILE_ERROR;
  }
  logger->Log(TLogger::kInfo, __FILE__, __func__, __LINE__, "VELK_DebugClear(): purge debug log.");
  VELK_GetDLLInfoTrcH(logger);
  return VELK_SUCCESS;
}

VELK_RESULT VELK_DebugOn_With_Handle_FilePath_ex(int handle, const char* path, Keep keep) {
  TLogger::ILogger* const logger = FindLogger(handle);
  if (logger == nullptr) return VELK_INVALID_HANDLE;
  return path != nullptr ? SwitchOn(__func__, logger, path, keep) : VELK_INVALID_ARGUMENTS;
}

// Empty when it doesn't fit into a caller's buffer.
std::string HandleLogPath(int handle) {
  const VELK_COMPORT_INFO port = MHA::Instance().GetHandle(handle).Get<ModemConnection>().GetPort();
  const std::string path =
      sys::StateFolder() + sys::Format("VELK_DLL_HANDLE%d_COM%d.log", handle, port.com_port);
  return path.size() < kPathSize ? path : "";
}

}  // namespace

VELK_RESULT VELK_DebugOn() {
  return SwitchOn(__func__, LibraryLogger(), sys::StateFolder() + "VELK_DLL.log");
}

VELK_RESULT VELK_DebugOn_With_FilePath(const char* path) {
  return path != nullptr ? SwitchOn(__func__, LibraryLogger(), path) : VELK_INVALID_ARGUMENTS;
}

VELK_RESULT VELK_DebugOn_With_FilePathW(const wchar_t* path) {
  return path != nullptr ? SwitchOn(__func__, LibraryLogger(), sys::Narrow(path))
                         : VELK_INVALID_ARGUMENTS;
}

VELK_RESULT VELK_DebugOn_ex(int handle) {
  char path[kPathSize];
  return VELK_DebugOn_ex2(handle, path);
}

VELK_RESULT VELK_DebugOn_ex2(int handle, char* path) {
  if (path == nullptr) return VELK_INVALID_ARGUMENTS;
  if (FindLogger(handle) == nullptr) return VELK_INVALID_HANDLE;
  const std::string name = HandleLogPath(handle);
  const VELK_RESULT result = SwitchOn("VELK_DebugOn", LibraryLogger(), name);
  if (result == VELK_SUCCESS) path[name.copy(path, kPathSize - 1)] = '\0';
  return result;
}

VELK_RESULT VELK_DebugOn_ex2W(int handle, wchar_t* path) {
  char name[kPathSize];
  const VELK_RESULT result = VELK_DebugOn_ex2(handle, path != nullptr ? name : nullptr);
  if (result == VELK_SUCCESS) path[sys::Widen(name).copy(path, kPathSize - 1)] = L'\0';
  return result;
}

VELK_RESULT VELK_DebugOff() { return SwitchOff(LibraryLogger()); }

VELK_RESULT VELK_DebugClear() { return Clear(LibraryLogger()); }

VELK_RESULT VELK_DebugOn_With_Handle_FilePath(int handle, const char* path) {
  return VELK_DebugOn_With_Handle_FilePath_ex(handle, path, Keep::kNothing);
}

VELK_RESULT VELK_DebugOn_With_Handle_FilePathW(int handle, const wchar_t* path) {
  return path != nullptr ? VELK_DebugOn_With_Handle_FilePath(handle, sys::Narrow(path).c_str())
                         : VELK_INVALID_ARGUMENTS;
}

VELK_RESULT VELK_DebugOn_With_Handle_FilePath_Cumulative(int handle, const char* path) {
  return VELK_DebugOn_With_Handle_FilePath_ex(handle, path, Keep::kAll);
}

VELK_RESULT VELK_DebugOn_With_Handle_FilePath_CumulativeW(int handle, const wchar_t* path) {
  return path != nullptr
             ? VELK_DebugOn_With_Handle_FilePath_Cumulative(handle, sys::Narrow(path).c_str())
             : VELK_INVALID_ARGUMENTS;
}

VELK_RESULT VELK_DebugOff_With_Handle(int handle) { return SwitchOff(FindLogger(handle)); }

VELK_RESULT VELK_DebugClear_With_Handle(int handle) { return Clear(FindLogger(handle)); }

VELK_RESULT VELK_Print(int handle, const char* tag, const char* text) {
  if (handle < 0) return VELK_FAILED;
  TLogger::ILogger* const logger = FindLogger(handle);
  if (logger == nullptr) return VELK_INVALID_HANDLE;
  logger->Log(TLogger::kInfo, __FILE__, __func__, __LINE__, "<%d> [%s] %s", handle,
              tag != nullptr ? tag : "", text != nullptr ? text : "");
  return VELK_SUCCESS;
}

int VELK_RegisterLogObserver_r(int handle, int level_mask, VELK_LogObserver observer) {
  TLogger::ILogger* const logger = FindLoggerOrLibrarys(handle);
  return logger != nullptr && observer != nullptr ? logger->AddListener(level_mask, observer) : -1;
}

bool VELK_UnRegisterLogObserver_r(int handle, int id) {
  TLogger::ILogger* const logger = FindLoggerOrLibrarys(handle);
  return logger != nullptr && logger->RemoveListener(id);
}

bool VELK_SetDebugLevel_r(int handle, int level) {
  TLogger::ILogger* const logger = FindLoggerOrLibrarys(handle);
  if (logger == nullptr) return false;
  const auto configuration = logger->GetConfiguration();
  configuration->SetLevel(level);
  return logger->ApplyConfiguration(*configuration);
}

const char* VELK_BaudrateEnumToName(VELK_COMM_BAUDRATE baudrate) {
  static constexpr const char* kNames[] = {"2400",   "4800",   "9600",   "14400",
                                           "19200",  "57600",  "115200", "230400",
                                           "460800", "921600", "1500000"};
  const auto index = static_cast<std::size_t>(baudrate);
  return index < std::size(kNames) ? kNames[index] : "?";
}

void VELK_GetDLLVer(unsigned* major, unsigned* minor, unsigned* build, unsigned* revision) {
  GetLibraryVersion(major, minor, build, revision);
}

void VELK_GetDLLInfo(const char** version, const char** comments, const char** build_date,
                     const char** load_path) {
  static const std::string& path = *new std::string(sys::ModuleFile());
  VELK_GetDLLInfoW(version, comments, build_date, nullptr);
  if (load_path != nullptr) *load_path = path.c_str();
}

void VELK_GetDLLInfoW(const char** version, const char** comments, const char** build_date,
                      const wchar_t** load_path) {
  if (version != nullptr) *version = GetDllVersionString();
  if (comments != nullptr) *comments = GetDllCommentsString();
  if (build_date != nullptr) *build_date = GetDllFileTimeString();
  if (load_path != nullptr) *load_path = GetDllFilePathW();
  VELK_GetDLLInfoTrcH(LibraryLogger());
}
