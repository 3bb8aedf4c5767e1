// The three forms of an upload.
#include "velk/upload.h"

#include <algorithm>
#include <cinttypes>

#include "ModemVELK/Backup/identity_upload.h"
#include "ModemVELK/Backup/steps.h"
#include "ModemVELK/Backup/upload_file.h"
#include "ModemVELK/Files/fat_front.h"
#include "ModemVELK/Platform/function_support.h"
#include "System/file.h"

namespace {

using enum SettingType;

// The goal may be 0 afterwards.
VELK_RESULT VELK_CheckUploadFilesConfigurations(Procedure& procedure) {
  if (procedure.stop == nullptr || procedure.settings_path.empty()) {
    return procedure.Fail(VELK_INVALID_ARGUMENTS, "invalid arguments!");
  }
  if (!sys::FileExists(procedure.settings_path)) {
    return procedure.Fail(VELK_INVALID_ARGUMENTS, "Ini File (%s) does not exist",
                          procedure.settings_path.c_str());
  }
  procedure.Pass("Check Basic Arguments");
  static constexpr SettingType kSections[] = {kPcFile, kPcFolder, kImei, kWifiMac};
  if (const auto wrong = LoadSettings(procedure, kSections)) {
    return wrong == kPcFile ? VELK_INI_UPLOAD_FILES_ERROR : VELK_INI_SETTINGS_ERROR;
  }
  procedure.Pass("Parse INI settings");
  if (CheckINIFileSettingsVec(procedure)) return VELK_INI_SETTINGS_ERROR;
  if (const VELK_RESULT result = procedure.ShouldUserStopCurProcedure()) return result;
  procedure.Pass("Check INI settings");
  procedure.goal =
      static_cast<int>(std::ranges::count_if(procedure.IniSettingsVec, &IniSettingEntry::IsCopied));
  procedure.Note("%d files need to be uploaded!", procedure.goal);
  return VELK_SUCCESS;
}

VELK_RESULT UploadFile(Procedure& procedure, const IniSettingEntry& entry) {
  if (const VELK_RESULT result = CheckRoomFor(procedure, entry)) return result;
  const VELK_RESULT result =
      UploadFileToTargetProgress(procedure, entry.pc_path, entry.value, {.reports_bytes = true});
  procedure.bytes_done += entry.size;
  return result;
}

VELK_RESULT VELK_UploadFilesToTarget_Internal(Procedure& procedure) {
  procedure.Note("Evaluate total upload size (%" PRIu64 ")", procedure.total_bytes);
  int done = 0;
  for (const IniSettingEntry& entry : procedure.IniSettingsVec) {
    if (!entry.IsCopied()) continue;
    if (const VELK_RESULT result = procedure.CheckStopAfter(done)) return result;
    const auto upload = entry.type == kPcFolder ? UploadFolder : UploadFile;
    if (const VELK_RESULT result = upload(procedure, entry)) return procedure.Blame(result);
    procedure.Note("Upload Result: File %2d: %s to %s", ++done, entry.key.c_str(),
                   entry.value.c_str());
    procedure.ReportItem(done);
  }
  procedure.Note("Upload %d Files/Folders succcessfully! (Goal:%d)", done, procedure.goal);
  return VELK_SUCCESS;
}

VELK_RESULT AskFor(const Procedure& procedure, const char* function) {
  return QueryIfFunctionSupported(procedure.call, kQuestionMs, function);
}

bool Names(const Procedure& procedure, SettingType type) {
  return std::ranges::count(procedure.IniSettingsVec, type, &IniSettingEntry::type) != 0;
}

VELK_RESULT NoFiles(const Procedure& procedure) {
  return procedure.Fail(VELK_INI_NO_UPLOAD_FILE, "Error! no files wants to be uploaded!");
}

VELK_RESULT NothingDone(const Procedure& procedure) {
  return procedure.Fail(VELK_INI_UPLOAD_AND_IMEI_EMPTY,
                        "there is nothing that the target can be given");
}

VELK_RESULT NoImeiCommand(const Procedure& procedure) {
  return procedure.Fail(VELK_NOT_IMPLEMENTED, "the target has no command to write an IMEI");
}

VELK_RESULT UploadFiles(Procedure& procedure) {
  return procedure.goal != 0 ? VELK_UploadFilesToTarget_Internal(procedure) : NoFiles(procedure);
}

VELK_RESULT UploadFilesThenImeis(Procedure& procedure, VELK_ImeiResultCallback callback,
                                 void* user) {
  if (AskFor(procedure, "VELK_MISC_SetIMEIValue_r") != VELK_SUCCESS) {
    const VELK_RESULT result = UploadFiles(procedure);
    return result == VELK_SUCCESS && Names(procedure, kImei) ? NoImeiCommand(procedure) : result;
  }
  if (const VELK_RESULT result = VELK_UploadFilesToTarget_Internal(procedure)) return result;
  IdentityWritten imeis;
  if (Names(procedure, kImei)) {
    if (const VELK_RESULT result = procedure.CheckStopAfter(procedure.goal)) return result;
    imeis = SetIMEIToTarget(procedure, callback, user);
  }
  return procedure.goal != 0 || imeis.was_named ? imeis.result : NothingDone(procedure);
}

template <class Request>
VELK_RESULT UploadIdentityThenFiles(Procedure& procedure, const Request& req) {
  const bool writes_imei = AskFor(procedure, "VELK_MISC_SetIMEIValue_r") == VELK_SUCCESS;
  const VELK_RESULT mac_support = AskFor(procedure, "VELK_MISC_SetWifiMacAddr_r");
  IdentityWritten imeis, mac;
  if (Names(procedure, kImei)) {
    imeis = writes_imei ? SetIMEIToTarget(procedure, req.imei_result, req.imei_result_user)
                        : IdentityWritten{false, NoImeiCommand(procedure)};
  }
  if (mac_support == VELK_SUCCESS) {
    mac = SetWifiMacAddrToTarget(procedure, req.mac_result, req.mac_result_user);
  } else if (Names(procedure, kWifiMac)) {
    procedure.Warn("the target has no command to write a MAC address");
    if (mac_support != VELK_NOT_IMPLEMENTED) mac.result = mac_support;
  }
  if (const VELK_RESULT result = VELK_UploadFilesToTarget_Internal(procedure)) return result;
  if (procedure.call.WasCanceled()) return VELK_CANCELED;
  if (procedure.goal == 0 && !imeis.was_named && !mac.was_named) return NothingDone(procedure);
  return imeis.result != VELK_SUCCESS ? imeis.result : mac.result;
}

// The request's members tell the form.
template <class Request>
VELK_RESULT Upload(const CVELKFunLogSentry& call, const Request* req, int* stop) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  return call.Run([&] {
    Procedure procedure(call, call.function(), stop);
    if (req == nullptr)
      return procedure.Fail(VELK_INVALID_ARGUMENTS, "invalid arguments! , req = NULL");
    procedure.settings_path = PathOf(req->m_pIniFilePath);
    procedure.progress = req->progress;
    procedure.progress_user = req->progress_user;
    if (const VELK_RESULT result = VELK_CheckUploadFilesConfigurations(procedure)) return result;
    call.HeedStop(stop);
    if (procedure.goal != 0) {
      if (const VELK_RESULT result = procedure.TakeFiles()) return procedure.End(result);
    }
    if constexpr (requires { req->mac_result; }) {
      procedure.copy_progress = req->copy_progress;
      procedure.copy_progress_user = req->copy_progress_user;
      return procedure.End(UploadIdentityThenFiles(procedure, *req));
    } else if constexpr (requires { req->imei_result; }) {
      return procedure.End(
          UploadFilesThenImeis(procedure, req->imei_result, req->imei_result_user));
    } else {
      return procedure.End(UploadFiles(procedure));
    }
  });
}

}  // namespace

VELK_RESULT VELK_UploadFilesToTarget_r(int handle, MISC_UPLOAD_REQ_T* req, int* stop) {
  return Upload({handle, __func__}, req, stop);
}
VELK_RESULT VELK_UploadFilesToTarget_rW(int handle, MISC_UPLOAD_REQ_TW* req, int* stop) {
  return Upload({handle, __func__}, req, stop);
}

VELK_RESULT VELK_UploadFilesToTarget_Ex_r(int handle, MISC_UPLOAD_REQ_EX_T* req, int* stop) {
  return Upload({handle, __func__}, req, stop);
}
VELK_RESULT VELK_UploadFilesToTarget_Ex_rW(int handle, MISC_UPLOAD_REQ_EX_TW* req, int* stop) {
  return Upload({handle, __func__}, req, stop);
}

VELK_RESULT VELK_UploadFilesToTarget_Ex2_r(int handle, MISC_UPLOAD_REQ_EX2_T* req, int* stop) {
  return Upload({handle, __func__}, req, stop);
}
VELK_RESULT VELK_UploadFilesToTarget_Ex2_rW(int handle, MISC_UPLOAD_REQ_EX2_TW* req, int* stop) {
  return Upload({handle, __func__}, req, stop);
}
