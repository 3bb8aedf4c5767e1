// The writing of a restore: first what the settings name, then the NVRAM files of the plan.
//
// A result file that can't be written doesn't end it: a phone with half its calibration is worse.
#include <algorithm>

#include "ModemVELK/Backup/names.h"
#include "ModemVELK/Backup/steps.h"
#include "ModemVELK/Backup/upload_file.h"
#include "ModemVELK/Platform/function_support.h"

namespace {

using Entry = VELK_BACKUP_RESULT_ENTRY_T;

// A target that keeps each file twice gets both from a backup that has one.
std::optional<std::string> SecondPath(const Procedure& procedure, const Entry& entry) {
  if (!entry.is_converted || procedure.TargetSupportsSds == true) return std::nullopt;
  return WithStorageMark(entry.restore_target_path, 'B');
}

VELK_RESULT RestoreListed(Procedure& procedure, const IniSettingEntry& entry) {
  if (entry.type == SettingType::kPcFolder) return UploadFolder(procedure, entry);
  if (const VELK_RESULT code = CheckRoomFor(procedure, entry)) {
    if (procedure.VELK_MISC_InternalBackupRestoreCustomizedHook(code)) return code;
  }
  procedure.bytes_done += entry.size;
  return UploadFileToTargetProgress(procedure, entry.pc_path, entry.value,
                                    {.may_be_empty = entry.type == SettingType::kTargetFile});
}

// A basic backup doesn't know the kinds of its files, so the target's prefixes tell: that of the
// SML file, or without one that of the IMEI file.
std::uint8_t KindOf(const Procedure& procedure, const Entry& entry) {
  if (procedure.backup.is_full) return entry.kind;
  const auto& records = procedure.TargetCalibrationFileList;
  for (const std::uint8_t kind : {kSmlFile, kImeiFile}) {
    const auto record = std::ranges::find(records, kind, &CalibrationFileRecord::type);
    if (record == records.end()) continue;
    if (!ContainsIgnoringCase(entry.restore_target_path, record->prefix)) return kOrdinaryFile;
    procedure.Note(
        "customer backup %s file(PC:%s, %s) accidentally from old load, we need to verify it "
        "before we restore it",
        kind == kSmlFile ? "SML" : "IMEI", entry.pc_path.c_str(),
        entry.restore_target_path.c_str());
    return kind;
  }
  return entry.kind;
}

bool IsRestricted(std::uint8_t kind) { return kind == kImeiFile || kind == kSmlFile; }

VELK_RESULT RestoreNvramFile(Procedure& procedure, const Entry& entry) {
  const auto write = [&](const std::string& path) {
    return UploadFileToTargetProgress(procedure, entry.pc_path, path,
                                      {.must_write = false, .may_be_empty = true});
  };
  PathRestrictionGuard restriction(procedure);
  const std::uint8_t kind = procedure.is_full ? KindOf(procedure, entry) : kOrdinaryFile;
  if (kind == kSmlFile) {
    if (const VELK_RESULT result =
            VerifyTempSMLFile(procedure, entry.pc_path, entry.restore_target_path))
      return result;
  }
  if (IsRestricted(kind) && restriction.Disable()) return VELK_FAILED;
  if (const VELK_RESULT result = write(entry.restore_target_path)) return result;
  if (const auto second = SecondPath(procedure, entry)) {
    // An older target may have no restriction, and then doesn't answer.
    if (IsRestricted(entry.kind)) restriction.Disable();
    if (const VELK_RESULT result = write(*second)) return result;
  }
  return procedure.is_full ? restriction.Enable() : VELK_SUCCESS;
}

void Record(Procedure& procedure, std::initializer_list<std::string> fields) {
  procedure.result_file.Add(fields);
  procedure.ReportItem(procedure.result_file.count());
}

void Record(Procedure& procedure, const Entry& entry, const std::string& path) {
  Record(procedure, {"1", entry.pc_path, path, std::to_string(entry.size),
                     std::to_string(static_cast<std::int8_t>(entry.kind)), entry.lid_name});
}

VELK_RESULT WriteAll(Procedure& procedure) {
  const auto check_stop = [&] { return procedure.CheckStopAfter(procedure.result_file.count()); };
  for (const IniSettingEntry& entry : procedure.IniSettingsVec) {
    if (!entry.IsCopied()) continue;
    if (const VELK_RESULT result = check_stop()) return result;
    if (const VELK_RESULT result = RestoreListed(procedure, entry)) return result;
    Record(procedure, {std::to_string(static_cast<int>(entry.type)), entry.pc_path, entry.value,
                       std::to_string(entry.size)});
  }
  for (const Entry& entry : procedure.BackupResultEntries) {
    if (entry.restore_target_path.empty()) continue;
    if (const VELK_RESULT result = check_stop()) return result;
    if (const VELK_RESULT result = RestoreNvramFile(procedure, entry)) return result;
    Record(procedure, entry, entry.restore_target_path);
    if (const auto second = SecondPath(procedure, entry)) Record(procedure, entry, *second);
  }
  return check_stop();
}

// A target with a storage of its own for them is told to keep the restored data there too.
VELK_RESULT RenewTargetsOwnCopy(const Procedure& procedure) {
  const VELK_RESULT support = QueryIfFunctionSupported(procedure.call, kQuestionMs,
                                                       "VELK_MISC_EX_BackupCalibrationToStorage_r");
  std::uint32_t status;
  if (support == VELK_SUCCESS)
    return BackupCalibrationToStorage(procedure.call, kQuestionMs, 0, &status);
  // An older target may not answer the question.
  const bool has_none =
      support == VELK_NOT_IMPLEMENTED || (support == VELK_TIMEOUT && !procedure.is_full);
  return has_none ? VELK_SUCCESS : support;
}

}  // namespace

VELK_RESULT GetNumberOfNeedRestoreFiles(Procedure& procedure) {
  procedure.goal =
      static_cast<int>(std::ranges::count_if(procedure.IniSettingsVec, &IniSettingEntry::IsCopied));
  for (const Entry& entry : procedure.BackupResultEntries) {
    if (!entry.restore_target_path.empty()) procedure.goal += SecondPath(procedure, entry) ? 2 : 1;
  }
  if (procedure.goal == 0)
    return procedure.Fail(VELK_FAILED, "Error! it is impossible that no files need to be backup!");
  procedure.Note("%d files need to be restored!", procedure.goal);
  procedure.Pass("GetNumberOfNeedRestoreFiles(" + std::to_string(procedure.goal) + ")");
  return VELK_SUCCESS;
}

VELK_RESULT VELK_RestoreCalibrationData_EX(Procedure& procedure) {
  procedure.Note("======== Start to Restore (Goal: %d files) ================", procedure.goal);
  if (const VELK_RESULT result = WriteAll(procedure)) return result;
  ResultWriter& file = procedure.result_file;
  const bool is_recorded = file.Finish();
  procedure.Note("Restore %d Files succcessfully! (Goal:%d)", file.count(), procedure.goal);
  const VELK_RESULT result = RenewTargetsOwnCopy(procedure);
  return is_recorded ? result
                     : procedure.Fail(VELK_RESTORE_RESULT_WRITE_FAILED, "can not write %s",
                                      file.path().c_str());
}
