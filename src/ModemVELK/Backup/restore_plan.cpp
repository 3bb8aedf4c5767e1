// A backup beside the target's NVRAM files, in both directions: each file that the target needs
// must have a copy, and each copy gets a file to go into, or is left out.
#include <algorithm>
#include <set>
#include <utility>

#include "ModemVELK/Backup/names.h"
#include "ModemVELK/Backup/steps.h"
#include "ModemVELK/Backup/unfinished_restores.h"
#include "ModemVELK/Platform/function_support.h"
#include "System/text.h"

namespace {

using Entry = VELK_BACKUP_RESULT_ENTRY_T;

BackupRestoreTargetFile DetailOf(const NvramFolderFile& file) {
  return {file.name.c_str(), file.size, file.lidName.c_str(), file.fileKind};
}

// The packed records and their index grow and shrink. Null for other files.
const char* PackedLid(std::string_view name) {
  return ContainsIgnoringCase(name, "PACK")   ? "PACK_LID"
         : ContainsIgnoringCase(name, "INFO") ? "INFO_LID"
                                              : nullptr;
}

class Planner {
 public:
  explicit Planner(Procedure& procedure)
      : procedure_(procedure),
        entries_(procedure.BackupResultEntries),
        unfinished_(UnfinishedRestores(procedure.trace, procedure.folder, procedure.Head())) {}

  VELK_RESULT Run() {
    if (procedure_.NvramFolderFileList.empty()) {
      return procedure_.Fail(VELK_MISC_NVRAM_NOT_COLLECTED,
                             "Please collect target nvram folder information first!");
    }
    VELK_RESULT result = CheckNeededFiles();
    if (result == VELK_SUCCESS) result = DecideForCopies();
    return result == VELK_SUCCESS ? CheckFoundFilesAreWritten() : result;
  }

 private:
  // --- What the target needs

  VELK_RESULT CheckNeededFiles() {
    // An older target has these under two prefixes, and a newer one's backup has only one.
    struct {
      const char* lid;
      VELK_RESULT failure;
      bool is_wanted = false, is_found = false;
    } doubled[] = {{"NVRAM_EF_ADC_LID", VELK_MISC_ADC_FILE_NOT_IN_BACKUP},
                   {"NVRAM_EF_BARCODE_NUM_LID", VELK_MISC_BARCODE_FILE_NOT_IN_BACKUP}};
    const bool one_suffices = !procedure_.is_full && procedure_.backup.is_full;

    for (const NvramFolderFile& file : procedure_.NvramFolderFileList) {
      if (!file.backupFlag) continue;
      const bool may_be_missing = BackupCannotHave(file);
      const bool is_found = !may_be_missing && FindNVRAMFileFromBackupResult(file);
      const auto lid =
          std::ranges::find_if(doubled, [&](const auto& row) { return file.lidName == row.lid; });
      if (one_suffices && lid != std::end(doubled)) {
        lid->is_wanted = true;
        lid->is_found |= is_found;
      } else if (!is_found && !may_be_missing) {
        if (const VELK_RESULT code = ReportMissing(file)) return code;
      }
      if (is_found || (may_be_missing && HasSeveralCopies(file))) found_.push_back(&file);
    }
    for (const auto& row : doubled) {
      if (!row.is_wanted || row.is_found) continue;
      procedure_.Fail(row.failure, "We can not find any backup files with file prefix for %s ",
                      row.lid);
      if (procedure_.VELK_MISC_InternalBackupRestoreCustomizedHook(row.failure)) return row.failure;
    }
    return VELK_SUCCESS;
  }

  VELK_RESULT ReportMissing(const NvramFolderFile& file) const {
    const VELK_RESULT code = procedure_.Fail(
        VELK_MISC_RESTORE_FILE_NOT_IN_BACKUP,
        "The nvram file (%s) we need to restore can not be found in PC backup folder",
        file.name.c_str());
    return procedure_.VELK_MISC_InternalBackupRestoreCustomizedHook(
        code, {.target_file = DetailOf(file)});
  }

  bool BackupCannotHave(const NvramFolderFile& file) const {
    const bool is_imei = file.fileKind == kImeiFile;
    if (!procedure_.backup.is_full && (is_imei || file.fileKind == kSmlFile)) {
      procedure_.Warn("Because ori load is old, so pass backup folder with %s files checking",
                      is_imei ? "IMEI" : "SML");
      return true;
    }
    if (!is_imei || procedure_.backup.imei_location == VELK_MISC_IMEI_IN_FAT) return false;
    procedure_.Warn(
        "Although ori Load is new, imei is not stored in FAT.so pass backup folder with IMEI files "
        "checking");
    return true;
  }

  // Such a copy goes into that file, so it can't serve another one of the same name.
  bool HasOwnFile(const Entry& entry) const {
    return std::ranges::any_of(procedure_.NvramFolderFileList, [&](const NvramFolderFile& file) {
      return sys::EqualsIgnoringCase(file.name, entry.target_path);
    });
  }

  // Several folders had such a file, and no longer have: its name doesn't tell which copy it needs.
  bool IsOneOfSeveral(const Entry& entry) const {
    return std::ranges::any_of(entries_, [&](const Entry& other) {
      return other.is_nvram == entry.is_nvram &&
             !sys::EqualsIgnoringCase(other.target_path, entry.target_path) &&
             sys::EqualsIgnoringCase(NameInFolder(other.target_path),
                                     NameInFolder(entry.target_path)) &&
             !HasOwnFile(other);
    });
  }

  // Whether the backup has it after all, though its name doesn't tell which copy it is.
  bool HasSeveralCopies(const NvramFolderFile& file) const {
    return std::ranges::any_of(entries_, [&](const Entry& entry) {
      return entry.is_nvram &&
             sys::EqualsIgnoringCase(NameInFolder(entry.target_path), NameInFolder(file.name)) &&
             !HasOwnFile(entry) && IsOneOfSeveral(entry);
    });
  }

  // The first copy that was taken from one of these paths; else the one with one of their names.
  Entry* FindCopy(std::initializer_list<std::string> paths) {
    for (const bool by_path : {true, false}) {
      for (Entry& entry : entries_) {
        for (const std::string& path : paths) {
          if (by_path ? sys::EqualsIgnoringCase(entry.target_path, path)
                      : ContainsIgnoringCase(entry.target_path, NameInFolder(path)) &&
                            !HasOwnFile(entry)) {
            return by_path || !IsOneOfSeveral(entry) ? &entry : nullptr;
          }
        }
      }
    }
    return nullptr;
  }

  // The copy of a target that has stored its files in the other way.
  Entry* FindConvertedCopy(const std::string& path) {
    const auto single = WithStorageMark(path, '_');
    if (!single) return nullptr;
    if (!procedure_.TargetSupportsSds) {
      procedure_.TargetSupportsSds =
          QueryIfFunctionSupported(procedure_.call, kQuestionMs,
                                   "VELK_MISC_EX_BackupCalibrationToStorage_r") == VELK_SUCCESS;
      procedure_.Note("[DEBUG] target %ssupport SDS",
                      *procedure_.TargetSupportsSds ? "" : "doest not ");
    }
    if (!*procedure_.TargetSupportsSds) return FindCopy({*single});
    return FindCopy({*WithStorageMark(path, 'A'), *WithStorageMark(path, 'B')});
  }

  bool FindNVRAMFileFromBackupResult(const NvramFolderFile& file) {
    const std::string name(NameInFolder(file.name));
    if (name == file.name || name.empty()) {
      procedure_.Fail(VELK_FAILED, "Failed to extract target file path from %s", file.name.c_str());
      return false;
    }
    Entry* const direct = FindCopy({file.name});
    Entry* const entry = direct != nullptr ? direct : FindConvertedCopy(file.name);
    if (entry == nullptr) {
      procedure_.Fail(VELK_FAILED, "Can not find the file(%s) in backup result", name.c_str());
      return false;
    }
    if (!Fits(*entry, file) && (entry != direct || PackedLid(name) == nullptr)) {
      procedure_.Fail(VELK_FAILED, "Find the file(%s), but size did not match!(%u, %d)",
                      entry->target_path.c_str(), entry->size, file.size);
      return false;
    }
    if (entry == direct) {
      entry->is_converted = false;
      entry->restore_target_path.clear();
    } else if (entry->is_nvram && !entry->is_converted) {  // else this is the second of a pair
      procedure_.Note("[DEBUG] up conversion: %s --> %s", entry->target_path.c_str(),
                      file.name.c_str());
      entry->is_converted = true;
      entry->restore_target_path = file.name;
    }
    return true;
  }

  // A restore that was interrupted has left one file cut, which must not bar the next.
  bool Fits(const Entry& entry, const NvramFolderFile& file) const {
    if (std::cmp_greater_equal(file.size, entry.size)) return std::cmp_equal(file.size, entry.size);
    if (std::ranges::all_of(unfinished_,
                            [&](const auto& finished) { return finished.contains(file.name); }))
      return false;
    procedure_.Warn("%s is shorter than its copy (PC:%u, Target:%d) after an unfinished restore",
                    file.name.c_str(), entry.size, file.size);
    return true;
  }

  // --- Where each copy goes

  static std::string NameOfCopy(const Entry& entry) {
    return entry.pc_path.substr(entry.pc_path.rfind('/') + 1);
  }

  // No file gets two copies, and those that find their own path choose before those that only find
  // their name.
  std::vector<const NvramFolderFile*> MatchFiles() const {
    std::vector<const NvramFolderFile*> matches(entries_.size());
    std::set<std::string> taken;
    for (const Entry& entry : entries_) {
      if (entry.is_converted) taken.insert(entry.restore_target_path);
    }
    for (const bool by_path : {true, false}) {
      for (std::size_t i = 0; i < entries_.size(); ++i) {
        const Entry& entry = entries_[i];
        if (!entry.is_nvram || entry.is_converted || matches[i] != nullptr) continue;
        if (!by_path && IsOneOfSeveral(entry)) continue;
        const std::string wanted = InCapitals(by_path ? entry.target_path : NameOfCopy(entry));
        for (const NvramFolderFile& file : procedure_.NvramFolderFileList) {
          if (InCapitals(by_path ? file.name : NameInFolder(file.name)) != wanted ||
              !taken.insert(file.name).second)
            continue;
          matches[i] = &file;
          break;
        }
      }
    }
    return matches;
  }

  VELK_RESULT DecideForCopies() {
    const std::vector<const NvramFolderFile*> matches = MatchFiles();
    for (std::size_t i = 0; i < entries_.size(); ++i) {
      Entry& entry = entries_[i];
      if (matches[i] != nullptr) {
        if (const VELK_RESULT result = Decide(entry, *matches[i])) return result;
      } else if (entry.is_nvram && !entry.is_converted) {
        procedure_.Warn(
            "Although we backup this file(%s), but we don't need to restore it because target "
            "nvram folder does not have the same file name",
            NameOfCopy(entry).c_str());
      }
    }
    return VELK_SUCCESS;
  }

  VELK_RESULT Decide(Entry& entry, const NvramFolderFile& file) const {
    const std::string name = NameOfCopy(entry);
    const char* const packed = PackedLid(NameInFolder(file.name));
    if (Fits(entry, file)) {
      procedure_.Note(
          "Find matched file(%s) with the same size in target nvram folder(%s), %s restore it! ",
          name.c_str(), file.name.c_str(), file.backupFlag ? "and will" : "but will not");
    } else if (!file.backupFlag) {
      procedure_.Warn(
          "%s file size mis-matched! (PC:%u, Target:%d), but don't worry, we don't need to restore "
          "it",
          name.c_str(), entry.size, file.size);
    } else if (packed != nullptr) {
      procedure_.Warn("%s %s file size mis-matched (PC:%u, Target:%d)", name.c_str(), packed,
                      entry.size, file.size);
    } else {
      const VELK_RESULT code = procedure_.Fail(VELK_MISC_FILE_SIZE_MISMATCH,
                                               "%s file size mis-matched! (PC:%u, Target:%d)",
                                               name.c_str(), entry.size, file.size);
      const std::wstring pc_path = sys::Widen(entry.pc_path);
      const BackupRestoreCopy copy{entry.target_path.c_str(), entry.size, 1, pc_path.c_str(), 1,
                                   entry.lid_name.c_str(),    entry.kind, ""};
      return procedure_.VELK_MISC_InternalBackupRestoreCustomizedHook(
          code, {.mismatch = {copy, DetailOf(file)}});
    }
    if (file.backupFlag) entry.restore_target_path = file.name;
    return VELK_SUCCESS;
  }

  // A file may have been found in a copy that goes elsewhere: into another file of its name, or
  // nowhere, as one that only an earlier backup's settings have named.
  VELK_RESULT CheckFoundFilesAreWritten() const {
    for (const NvramFolderFile* const file : found_) {
      if (IsWritten(file->name)) continue;
      if (const VELK_RESULT code = ReportMissing(*file)) return code;
    }
    return VELK_SUCCESS;
  }

  bool IsWritten(const std::string& path) const {
    const auto is_it = [&](std::string_view target) {
      return sys::EqualsIgnoringCase(target, path);
    };
    const auto goes_there = [&](const IniSettingEntry& entry) {
      return entry.IsCopied() && is_it(entry.value);
    };
    if (std::ranges::any_of(procedure_.IniSettingsVec, goes_there)) return true;
    return std::ranges::any_of(entries_, [&](const Entry& entry) {
      const std::string& target = entry.restore_target_path;
      return is_it(target) ||
             (entry.is_converted && is_it(WithStorageMark(target, 'B').value_or("")));
    });
  }

  Procedure& procedure_;
  std::vector<Entry>& entries_;
  const std::vector<std::set<std::string>> unfinished_;
  std::vector<const NvramFolderFile*> found_;  // needed files with a copy, or with several
};

}  // namespace

VELK_RESULT VerifyBackupNVRAMResultForRestorePhase(Procedure& procedure) {
  const VELK_RESULT result = Planner(procedure).Run();
  if (result == VELK_SUCCESS) return result;
  return procedure.Fail(VELK_BACKUP_FILES_MISSING, "%s fail! VELK_RESULT(%d)", __func__, result);
}
