// The copying of a backup. All copies are on the disk before the result file has their number.
#include <algorithm>
#include <map>

#include "ModemVELK/Backup/names.h"
#include "ModemVELK/Backup/steps.h"
#include "System/file.h"
#include "System/folder_tree.h"
#include "System/system.h"

namespace {

class Copier {
 public:
  explicit Copier(Procedure& procedure) : procedure_(procedure), folder_(procedure.folder) {}

  VELK_RESULT CopyNvramFile(const NvramFolderFile& file) {
    std::string copy;
    if (const VELK_RESULT result = PlaceCopy(file.name, file.lidName, &copy)) return result;
    PathRestrictionGuard restriction(procedure_);
    const bool is_restricted = file.fileKind == kImeiFile || file.fileKind == kSmlFile;
    if (procedure_.is_full && is_restricted && restriction.Disable()) return VELK_FAILED;
    if (const VELK_RESULT result =
            Download(file.name, file.size, copy, VELK_MISC_LOCAL_FILE_SYSTEM_ERROR))
      return result;
    if (const VELK_RESULT result = Record({"1", file.name, std::to_string(file.size), file.lidName,
                                           std::to_string(file.fileKind), copy}))
      return result;
    return restriction.Enable();
  }

  VELK_RESULT CopyListedFile(const IniSettingEntry& entry) {
    std::string copy;
    if (const VELK_RESULT result = PlaceCopy(entry.key, entry.value, &copy)) return result;
    if (const VELK_RESULT result = Download(entry.key, static_cast<std::int64_t>(entry.size), copy,
                                            VELK_BACKUP_FILE_FAILED))
      return result;
    return Record({"2", entry.key, std::to_string(entry.size), copy, entry.value});
  }

  VELK_RESULT Finish() {
    ResultWriter& file = procedure_.result_file;
    if (const VELK_RESULT result = procedure_.CheckStopAfter(file.count())) return result;
    if (!copies_.Sync())
      return procedure_.Fail(VELK_BACKUP_FILE_FAILED, "can not bring the copies to the disk");
    if (folder_.IsReplaced())
      return procedure_.Fail(VELK_BACKUP_FILE_FAILED, "%s isn't the folder with the first copies",
                             procedure_.folder.c_str());
    if (file.Finish()) return VELK_SUCCESS;
    return procedure_.Fail(VELK_BACKUP_RESULT_WRITE_FAILED, "can not write %s",
                           file.path().c_str());
  }

 private:
  // Refuses what a restore couldn't find again. The remark goes into the file's line with it.
  VELK_RESULT PlaceCopy(const std::string& path, const std::string& remark, std::string* copy) {
    if (const VELK_RESULT result = procedure_.CheckStopAfter(procedure_.result_file.count()))
      return result;
    *copy = sys::JoinInside(procedure_.folder, TargetPathToPcMirrorPath(path)).value_or("");
    if (!copy->empty() && IsField(path + remark) &&
        sources_.try_emplace(*copy, path).first->second == path) {
      return VELK_SUCCESS;
    }
    return procedure_.Fail(VELK_BACKUP_FILE_FAILED, "no copy can have the name %s (%s)",
                           path.c_str(), remark.c_str());
  }

  VELK_RESULT Download(const std::string& path, std::int64_t size, const std::string& copy,
                       VELK_RESULT no_folder) {
    const auto fail = [&](const char* what) {
      return procedure_.Fail(VELK_BACKUP_FILE_FAILED, "%s fail: %s", what, path.c_str());
    };
    FatFileSentry file(procedure_.fat, path, FAT_OPEN_READ);
    if (file.result() != VELK_SUCCESS) return fail("open file to read");
    const std::string folder = copy.substr(0, copy.rfind('/'));
    if (!sys::MakeFoldersDurably(folder)) {
      return procedure_.Fail(no_folder, "CreateFullDirectory (%s) fail, ret_code(%u)",
                             folder.c_str(), sys::LastError());
    }
    if (procedure_.fat.ReadToFile(file.fs_handle(), copy, {.stop = procedure_.stop}, &copies_))
      return fail("VELK_FAT_Read_To_File_Ex_r");
    if (file.Close() != VELK_SUCCESS) return fail("close target's reading file handle");
    if (sys::FileSize(copy) != static_cast<std::uint64_t>(size))
      return fail("the copy hasn't the listed size, so backup");
    procedure_.Note("download file %d: %s (size:%d) successfully",
                    procedure_.result_file.count() + 1, path.c_str(), static_cast<int>(size));
    return VELK_SUCCESS;
  }

  VELK_RESULT Record(std::initializer_list<std::string> fields) {
    ResultWriter& file = procedure_.result_file;
    if (!file.Add(fields))
      return procedure_.Fail(VELK_BACKUP_RESULT_WRITE_FAILED, "can not write %s",
                             file.path().c_str());
    procedure_.ReportItem(file.count());
    return VELK_SUCCESS;
  }

  Procedure& procedure_;
  const sys::HeldFolder folder_;
  // By the path of each copy: names that differ only in their slashes would share one.
  std::map<std::string, std::string> sources_;
  sys::NewFiles copies_;
};

}  // namespace

VELK_RESULT GetNumberOfNeedBackupFiles(Procedure& procedure) {
  procedure.goal = static_cast<int>(
      std::ranges::count(procedure.IniSettingsVec, SettingType::kTargetFile,
                         &IniSettingEntry::type) +
      std::ranges::count(procedure.NvramFolderFileList, true, &NvramFolderFile::backupFlag));
  if (procedure.goal == 0)
    return procedure.Fail(VELK_FAILED, "Error! it is impossible that no files need to be backup!");
  procedure.Note("%d files need to be backup!", procedure.goal);
  return VELK_SUCCESS;
}

VELK_RESULT VELK_BackupCalibrationData_EX(Procedure& procedure) {
  procedure.Note("//============== Start to Download (Goal: %d files)================//",
                 procedure.goal);
  Copier copier(procedure);
  for (const NvramFolderFile& file : procedure.NvramFolderFileList) {
    if (!file.backupFlag) continue;
    if (const VELK_RESULT result = copier.CopyNvramFile(file)) return result;
  }
  for (const IniSettingEntry& entry : procedure.IniSettingsVec) {
    if (entry.type != SettingType::kTargetFile) continue;
    if (const VELK_RESULT result = copier.CopyListedFile(entry)) return result;
  }
  if (const VELK_RESULT result = copier.Finish()) return result;
  procedure.Note("Backup %d Files succcessfully (Goal:%d)!", procedure.result_file.count(),
                 procedure.goal);
  return VELK_SUCCESS;
}
