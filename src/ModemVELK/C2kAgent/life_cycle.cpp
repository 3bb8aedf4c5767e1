// The agent's functions that send no message.
#include <cstdio>
#include <memory>

#include "CommonUtility/Portable/text.h"
#include "CommonUtility/library_info.h"
#include "ModemVELK/C2kAgent/agent_call.h"
#include "System/text.h"
#include "VelkHandle/handle_table.h"
#include "velk/log.h"

using namespace c2k;

namespace {

// `narrow` gives the path of either configuration as UTF-8.
template <class Config, class Narrow>
VELK_RESULT Initialize(int handle, const Config* config, Narrow narrow) {
  AgentCall call(handle, "VELK_C2K_InitW");
  return call.Need(config != nullptr, "libConfig==NULL").Then([&] {
    const std::string path = config->szLogPath != nullptr ? narrow(config->szLogPath) : "";
    call.Tell("libConfig->bLog=%d, libConfig->szLogPath=%s", config->bLog,
              config->szLogPath != nullptr ? path.c_str() : "(null)");
    if (call.agent().is_occupied.exchange(true)) {
      C2kTrace::Error(call.sentry().trace())
          .Print("OccupyHandle() failed, velkHandle=%d, ret=%d", handle, MHA::kOccupied);
      return VELK_INVALID_HANDLE;
    }
    call.agent().InitializeVC(config->bLog != 0, path);
    return VELK_SUCCESS;
  });
}

}  // namespace

VELK_RESULT VELK_C2K_InitW(int handle, const C2K_LIB_CONFIG_W* libConfig, uint32_t) {
  return Initialize(handle, libConfig, PortableWideToAnsi);
}

VELK_RESULT VELK_C2K_Init(int handle, const C2K_LIB_CONFIG* libConfig, uint32_t) {
  return Initialize(handle, libConfig, [](const char* path) { return std::string(path); });
}

VELK_RESULT VELK_C2K_DeInit(int handle) {
  AgentCall call(handle, __func__);
  return call.Tell("velkHandle=%d", handle).Then([&] { call.agent().is_occupied = false; });
}

VELK_RESULT VELK_C2K_ConnectWithTarget_r(int handle, int channel,
                                         const C2K_CONNECT_REQ* connectReq) {
  AgentCall call(handle, __func__);
  if (call.Need(connectReq != nullptr, "connectReq==NULL").failed()) return call;
  return call
      .Tell("connectReq->eComType=%d, connectReq->uComNum=%d", connectReq->eComType,
            connectReq->uComNum)
      .Then([&] { return call.agent().ConnectWithTarget(channel); });
}

VELK_RESULT VELK_C2K_DisconnectWithTarget_r(int handle) {
  AgentCall call(handle, __func__);
  return call.Tell("velkHandle=%d", handle).Then([&] {
    call.agent().DisconnectWithTarget(call.sentry());
  });
}

VELK_RESULT VELK_C2K_DebugOn_With_FilePath(const char* filename) {
  const CVELKFunLogSentry call(0, __func__, CVELKFunLogSentry::kAnySlot);
  return call.Run([&] {
    if (filename == nullptr) {
      C2kTrace::Error(call.trace()).Print("%s(): filename==NULL", call.function());
      return VELK_INVALID_ARGUMENTS;
    }
    C2kTrace::Info(call.trace()).Print("%s(): filename=%s", call.function(), filename);
    const auto file = *filename != '\0' ? std::make_shared<BinaryLogFile>(filename) : nullptr;
    for (int index = 0; index < MHA::kHandles; ++index) {
      CVirtualChannel::Of(index).SetDebugLog(file);
    }
    return VELK_SUCCESS;
  });
}

VELK_RESULT VELK_C2K_DebugOn_With_FilePathW(const wchar_t* filename) {
  return VELK_C2K_DebugOn_With_FilePath(filename != nullptr ? sys::Narrow(filename).c_str()
                                                            : nullptr);
}

VELK_RESULT VELK_C2K_SetLoggingRelay_r(int handle, uint8_t enable) {
  AgentCall call(handle, __func__);
  return call.Then([&] {
    call.sentry().trace().Info().Print("[VELK C2K] SetLoggingRelay: %s", TextOf(enable));
    call.agent().relays = enable != 0;
  });
}

VELK_RESULT VELK_C2K_LoadMessage_r(int handle, const void*) { return AgentCall(handle, __func__); }

VELK_RESULT VELK_C2K_ChangeBaudrate_r(int handle, unsigned) {
  return IsHandleIndex(handle) ? VELK_SUCCESS : VELK_INVALID_HANDLE;
}

const char* VELK_C2K_GetErrorString(int handle) {
  return VELK_GetErrorString(IsHandleIndex(handle) ? CVirtualChannel::Of(handle).last_result.load()
                                                   : VELK_INVALID_HANDLE);
}

const char* VELK_C2K_GetRfChipIdName(unsigned rfId) {
  static constexpr std::pair<unsigned, const char*> kNames[] = {
      {C2K_RF_QX2110, "QX2110"},   {C2K_RF_QX2210, "QX2210"},   {C2K_RF_QX2230, "QX2230"},
      {C2K_RF_QX2220L, "QX2220L"}, {C2K_RF_QX2220M, "QX2220M"}, {C2K_RF_QX2240, "QX2240"},
      {C2K_RF_QX2250, "QX2250"},   {C2K_RF_QX2250M, "QX2250M"}, {C2K_RF_QX2260, "QX2260"}};
  for (const auto& [id, name] : kNames) {
    if (id == rfId) return name;
  }
  thread_local char unknown[20];
  std::snprintf(unknown, sizeof unknown, "RF ID: %u", rfId);
  return unknown;
}

int VELK_C2K_GetDLLVer(unsigned* major, unsigned* minor, unsigned* build, unsigned* revision) {
  GetLibraryVersion(major, minor, build, revision);
  return 0;
}
