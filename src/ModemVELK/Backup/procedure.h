// A backup, a restore or an upload while it runs: what its caller has asked for, and what its steps
// have found out. It lives on the stack of one exported call.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "ModemVELK/Backup/result_writer.h"
#include "ModemVELK/Backup/settings.h"
#include "ModemVELK/Files/target_fat.h"
#include "ModemVELK/Misc/misc_commands.h"
#include "velk/backup.h"

inline constexpr unsigned kQuestionMs = 5000;  // what a procedure waits for most answers

struct NvramFolderFile {
  std::string name;  // the whole path
  std::int32_t size = 0;
  bool backupFlag = false;  // it is calibration data
  std::string lidName = {};
  std::uint8_t fileKind = kOrdinaryFile;
};

struct Procedure {
  // `name` is what its lines in the trace begin with. The call has a handle.
  Procedure(const CVELKFunLogSentry& call, const char* name, int* stop)
      : call(call), trace(call.trace()), fat(call), name(name), stop(stop) {}

  // --- The trace

  [[gnu::format(printf, 2, 3)]] void Note(const char* format, ...) const;
  [[gnu::format(printf, 2, 3)]] void Warn(const char* format, ...) const;
  [[gnu::format(printf, 3, 4)]] VELK_RESULT Fail(VELK_RESULT result, const char* format, ...) const;
  // "Step 3: … pass!", with the next number.
  void Pass(const std::string& what) { Note("Step %d: %s pass!", steps_passed++, what.c_str()); }

  // --- The caller

  // VELK_STOPPED_BY_USER or VELK_CANCELED when it is to end.
  VELK_RESULT ShouldUserStopCurProcedure() const;
  // The same between two items, after so many.
  VELK_RESULT CheckStopAfter(int done) const;
  void ReportItem(int done) const;
  // For the failures that a tool may overlook: VELK_SUCCESS when it does, else the code.
  using ErrorDetail = decltype(BackupRestoreErrorRecord::detail);
  VELK_RESULT VELK_MISC_InternalBackupRestoreCustomizedHook(VELK_RESULT code,
                                                            const ErrorDetail& detail = {}) const;
  // What a failure or a stop gives: VELK_COMMUNICATION_ERROR if the cable was pulled, else itself.
  VELK_RESULT Blame(VELK_RESULT failure) const;
  // What the call gives: each step has its own word for a failure, but a cancel is a cancel, and a
  // stop is a stop, unless it came within a file or the cable was pulled.
  VELK_RESULT End(VELK_RESULT result) const;

  const CVELKFunLogSentry& call;
  const HandleTrace trace;
  TargetFat fat;
  // Keeps other threads from the target's files until the procedure has ended.
  VELK_RESULT TakeFiles() { return files_.emplace(call, FatApiLock::kForManyFilesMs).result(); }

  // Of its result file: the phone as far as it is known by now.
  ResultHead Head() const;

  // --- What is asked for

  const char* const name;
  int* const stop;
  bool is_backup = false;
  bool is_full = false;
  std::string settings_path;
  std::string folder;  // of the backup, with a slash at its end
  VELK_ItemProgressCallback progress = nullptr;
  void* progress_user = nullptr;
  FatProgressCallback copy_progress = nullptr;
  void* copy_progress_user = nullptr;

  // --- What is found out

  std::vector<IniSettingEntry> IniSettingsVec;
  std::uint64_t total_bytes = 0;  // of what the settings have copied

  std::uint32_t imei_location = VELK_MISC_IMEI_IN_FAT;
  VELK_MISC_IMEI_DATA_T imei{};
  std::vector<std::string> TargetNvramFolderList;
  std::vector<CalibrationFileRecord> TargetCalibrationFileList;
  std::vector<NvramFolderFile> NvramFolderFileList;
  std::vector<const char*> MustBackupLidList;   // of the basic forms: these must have files,
  std::vector<const char*> SpareBackupLidList;  // and these may
  std::optional<bool> TargetSupportsSds;        // it keeps each NVRAM file once; asked when needed

  ResultHead backup;  // that a restore reads
  std::vector<VELK_BACKUP_RESULT_ENTRY_T> BackupResultEntries;

  // --- How far it has come

  int steps_passed = 0;
  int goal = 0;  // in items
  std::uint64_t bytes_done = 0;
  ResultWriter result_file;

 private:
  std::optional<FatApiLock> files_;
};

// Lifts the target's path restriction for a while. However that ends, the target is asked to switch
// it on again, also if it hasn't confirmed the lifting.
class PathRestrictionGuard {
 public:
  explicit PathRestrictionGuard(const Procedure& procedure) : procedure_(procedure) {}
  ~PathRestrictionGuard() { Enable(); }
  PathRestrictionGuard(const PathRestrictionGuard&) = delete;
  PathRestrictionGuard& operator=(const PathRestrictionGuard&) = delete;

  // Both give VELK_FAILED for any failure, and ask nothing when it is so already.
  VELK_RESULT Disable();
  VELK_RESULT Enable();

 private:
  const Procedure& procedure_;
  bool is_lifted_ = false;
};
