// The switches of the library's log, and the texts of this API.
#include <atomic>
#include <iterator>
#include <string>

#include "CommonUtility/multi_thread_log.h"
#include "System/file.h"
#include "System/text.h"
#include "VelkHandle/handle_table.h"
#include "sp_velk/log.h"
#include "velk/log.h"

namespace {

std::atomic<unsigned> g_version_info{0};

// One that nobody occupies has its settings all the same.
VELK_HANDLE* FindSlot(int handle) {
  return handle >= 0 && handle < MHA::kHandles ? &MHA::Instance().GetHandle(handle) : nullptr;
}

const HandleTrace& Log() { return MHA::Instance().GetHandle(0).trace(); }

void WriteHeading() { VELK_GetDLLInfo(nullptr, nullptr, nullptr, nullptr); }

}  // namespace

VELK_RESULT SP_VELK_DebugOn() {
  return SP_VELK_DebugOnThePath((sys::StateFolder() + "SP_VELK_DLL.log").c_str());
}

VELK_RESULT SP_VELK_DebugOnThePath(const char* path) { return VELK_DebugOn_With_FilePath(path); }

VELK_RESULT SP_VELK_DebugOnThePathW(const wchar_t* path) {
  return VELK_DebugOn_With_FilePathW(path);
}

VELK_RESULT SP_VELK_DebugOn_ex(int handle) { return SP_VELK_DebugOnThePath_ex(handle, nullptr); }

VELK_RESULT SP_VELK_DebugOnThePath_ex(int handle, const char* folder) {
  VELK_HANDLE* const slot = FindSlot(handle);
  if (slot == nullptr) return VELK_INVALID_HANDLE;
  std::string path =
      folder != nullptr && *folder != '\0' ? sys::NativePath(folder) : sys::StateFolder();
  if (!path.ends_with('/')) path += '/';
  const auto port = slot->session().ap_port();
  path += sys::Format("SP_VELK_DLL%d.log", port ? port->com_port : 0);
  const VELK_RESULT result = SP_VELK_DebugOnThePath(path.c_str());
  if (result == VELK_SUCCESS) slot->trace().Info().Print("CusLogFile = %s", path.c_str());
  return result;
}

VELK_RESULT SP_VELK_DebugOff() {
  Log().Info().Print("%s(): runtime trace is OFF now.", __func__);
  Log().logger()->SetEnabled(false);
  Log().logger()->Flush();
  return VELK_SUCCESS;
}

VELK_RESULT SP_VELK_DebugOffThePath() {
  SP_VELK_DebugOff();
  Log().logger()->Close();
  return VELK_SUCCESS;
}

VELK_RESULT SP_VELK_DebugClear() {
  Log().Info().Print("%s(): purge debug log.", __func__);
  WriteHeading();
  return VELK_SUCCESS;
}

VELK_RESULT SP_VELK_SetComrEdede_r(int handle, const VELK_COMM_TRACE_PARA_T* para) {
  VELK_HANDLE* const slot = FindSlot(handle);
  if (slot == nullptr) return VELK_INVALID_HANDLE;
  const bool is_wanted = para != nullptr && para->enable && para->dump_folder != nullptr;
  slot->session().SetApPortMonitor(is_wanted ? para->dump_folder : "");
  slot->trace().Info().Print("%s():Set Comm Trace Success!", __func__);
  return VELK_SUCCESS;
}

int SP_VELK_Open_Multi_Thread_Log(const char* path, int thread_id) {
  if (path == nullptr) path = "";
  const int result = MultiThreadLog::Instance().Open(path, thread_id);
  Log().logger()->SetEnabled(true);
  Log().Info().Print("SP_VELK_DebugOn(): runtime trace is ON now.");
  Log().Info().Print("<multi-log_open>  ret = %d, filename = %s, ThreadId = %d", result, path,
                     thread_id);
  WriteHeading();
  return result;
}

int SP_VELK_Close_Multi_Thread_Log(int thread_id) {
  const int result = MultiThreadLog::Instance().Close(thread_id);
  Log().Info().Print("<multi-log_close>  ret = %d, ThreadId = %d", result, thread_id);
  return result;
}

int SP_VELK_Set_Multi_Thread_ID(int handle, int thread_id) {
  const int result = MultiThreadLog::Instance().SetThreadId(handle, thread_id);
  Log().Info().Print("<multi-log_set>  ret = %d, velk_handle = %d, ThreadId = %d", result, handle,
                     thread_id);
  return result;
}

int SP_VELK_InsertConfirmThreadId(int handle) {
  return MultiThreadLog::Instance().InsertConfirmThreadId(handle);
}

const char* SP_VELK_GetErrorString(VELK_RESULT result) {
  static constexpr const char* kOwnTexts[] = {"Success.", "General error.",
                                              "Communication through either RS232 or IPC error.",
                                              "Target/IPC process had no response."};
  const auto number = static_cast<std::size_t>(result);
  return number < std::size(kOwnTexts) ? kOwnTexts[number] : VELK_GetErrorString(result);
}

const char* SP_VELK_BaudrateEnumToName(VELK_COMM_BAUDRATE baudrate) {
  return baudrate > VELK_BAUD921600 ? "?" : VELK_BaudrateEnumToName(baudrate);
}

void SP_VELK_GetDLLVer(unsigned* major, unsigned* minor, unsigned* build, unsigned* revision) {
  VELK_GetDLLVer(major, minor, build, revision);
}

void SP_VELK_GetDLLInfo(const char** version, const char** comments, const char** build_date,
                        const char** /*unused*/) {
  VELK_GetDLLInfo(version, comments, build_date, nullptr);
}

VELK_RESULT SP_VELK_SetVersionInfo(unsigned value) {
  g_version_info = value;
  return VELK_SUCCESS;
}
