#include "ModemVELK/Backup/procedure.h"

#include <algorithm>
#include <cstdarg>
#include <cstring>
#include <mutex>
#include <utility>

#include "ModemVELK/Platform/Connection/modem_connection.h"
#include "System/text.h"
#include "VelkHandle/velk_handle.h"
#include "velk/log.h"

namespace {

class ErrorCallback final : public IHandleState {
 public:
  using Value = std::pair<VELK_BackupRestoreErrorCallback, void*>;

  Value Get() const {
    const std::lock_guard guard(lock_);
    return value_;
  }
  void Set(const Value& value) {
    const std::lock_guard guard(lock_);
    value_ = value;
  }

 private:
  void Reset() override { Set({}); }

  mutable std::mutex lock_;
  Value value_;
};

[[gnu::format(printf, 3, 0)]] void Print(const HandleTrace::Line& line, const char* name,
                                         const char* format, va_list arguments) {
  if (line) line.Print("%s(): %s", name, sys::FormatV(format, arguments).c_str());
}

}  // namespace

extern const Family kBackup{.name = "backup",
                            .make_state = [](VELK_HANDLE&) -> std::unique_ptr<IHandleState> {
                              return std::make_unique<ErrorCallback>();
                            }};

VELK_RESULT VELK_MISC_SetBackupRestoreErrorCallback_r(int handle,
                                                      VELK_BackupRestoreErrorCallback callback,
                                                      void* user) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  call.handle()->Get<ErrorCallback>().Set({callback, user});
  return VELK_SUCCESS;
}

void Procedure::Note(const char* format, ...) const {
  va_list arguments;
  va_start(arguments, format);
  Print(trace.Info(), name, format, arguments);
  va_end(arguments);
}

void Procedure::Warn(const char* format, ...) const {
  va_list arguments;
  va_start(arguments, format);
  Print(trace.Warning(), name, format, arguments);
  va_end(arguments);
}

VELK_RESULT Procedure::Fail(VELK_RESULT result, const char* format, ...) const {
  va_list arguments;
  va_start(arguments, format);
  Print(trace.Error(), name, format, arguments);
  va_end(arguments);
  return result;
}

VELK_RESULT Procedure::ShouldUserStopCurProcedure() const {
  if (call.WasCanceled()) return VELK_CANCELED;
  if (!HoldsStop(stop)) return VELK_SUCCESS;
  trace.Error().Print(": User decide to stop current procedure.");
  return VELK_STOPPED_BY_USER;
}

VELK_RESULT Procedure::CheckStopAfter(int done) const {
  const VELK_RESULT result = ShouldUserStopCurProcedure();
  if (result == VELK_SUCCESS) return result;
  return Fail(result, "already %s %d files, but user ask to stop the procedure!",
              is_backup ? "backup" : "restore", done);
}

void Procedure::ReportItem(int done) const {
  Note("call the progress callback (%d, %d)", goal, done);
  if (progress != nullptr) progress(goal, done, progress_user);
}

VELK_RESULT Procedure::VELK_MISC_InternalBackupRestoreCustomizedHook(
    VELK_RESULT code, const ErrorDetail& detail) const {
  const auto [callback, user] = call.handle()->Get<ErrorCallback>().Get();
  if (callback == nullptr || ShouldUserStopCurProcedure()) return code;
  const char* const text = VELK_GetErrorString(code);
  const BackupRestoreErrorRecord error{code, text, static_cast<std::uint32_t>(std::strlen(text)),
                                       detail};
  trace.Info().Print(": ---> Start Custom Callback (%p), arg (%p)",
                     reinterpret_cast<void*>(callback), user);
  if (callback(&error, user) != 0) {
    trace.Error().Print(": Unhandled cases in custom callback");
    return code;
  }
  trace.Info().Print(": <--- End Custom Callback (%p), arg (%p)", reinterpret_cast<void*>(callback),
                     user);
  return VELK_SUCCESS;
}

VELK_RESULT Procedure::Blame(VELK_RESULT failure) const {
  return call.handle()->session().IsOpen() ? failure : VELK_COMMUNICATION_ERROR;
}

VELK_RESULT Procedure::End(VELK_RESULT result) const {
  if (result == VELK_SUCCESS) {
    Note("OK");
    return result;
  }
  if (call.WasCanceled()) return VELK_CANCELED;
  const bool is_of_file = result == VELK_BACKUP_FILE_FAILED || result == VELK_RESTORE_FILE_FAILED;
  return HoldsStop(call.stop()) && !is_of_file ? Blame(VELK_STOPPED_BY_USER) : result;
}

ResultHead Procedure::Head() const {
  const CVelkAdaptationConnectParam port =
      call.handle()->Get<ModemConnection>().request().start.link;
  ResultHead head{.folder = folder,
                  .is_full = is_full,
                  .com_port = port.com_port,
                  .device = port.device(),
                  .imei_location = imei_location};
  std::copy_n(imei.buf, head.imei.size(), head.imei.begin());
  return head;
}

VELK_RESULT PathRestrictionGuard::Disable() {
  if (std::exchange(is_lifted_, true) ||
      VELK_DisablePathRestriction_r(procedure_.call, kQuestionMs) == VELK_SUCCESS) {
    return VELK_SUCCESS;
  }
  return procedure_.Fail(VELK_FAILED, "Disable Path Restriction fail!");
}

VELK_RESULT PathRestrictionGuard::Enable() {
  is_lifted_ =
      is_lifted_ && VELK_EnablePathRestriction_r(procedure_.call, kQuestionMs) != VELK_SUCCESS;
  return is_lifted_ ? procedure_.Fail(VELK_FAILED, "Enable Path Restriction fail!") : VELK_SUCCESS;
}
