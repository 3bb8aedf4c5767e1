// The target names its NVRAM folders and the prefixes of its calibration files; the files that have
// those are what is backed up and restored.
#include <algorithm>

#include "CommonUtility/ini_lines.h"
#include "ModemVELK/Backup/names.h"
#include "ModemVELK/Backup/steps.h"
#include "ModemVELK/Files/ask_twice.h"
#include "ModemVELK/Platform/function_support.h"

namespace {

VELK_RESULT CheckEachRecordHasFile(const Procedure& procedure) {
  for (const CalibrationFileRecord& record : procedure.TargetCalibrationFileList) {
    if (std::ranges::any_of(procedure.NvramFolderFileList, [&](const NvramFolderFile& file) {
          return Contains(file.name, record.prefix);
        })) {
      continue;
    }
    const VELK_RESULT code = procedure.Fail(
        procedure.is_backup ? VELK_MISC_BACKUP_ITEM_NOT_FOUND : VELK_MISC_RESTORE_ITEM_NOT_FOUND,
        "find no nvram files matched file prefix(%s)", record.prefix.c_str());
    if (procedure.VELK_MISC_InternalBackupRestoreCustomizedHook(
            code, {.calibration_file = {record.prefix.c_str(), record.version.c_str(),
                                        record.lid_number, record.type, 0}})) {
      return code;
    }
  }
  return VELK_SUCCESS;
}

void MarkCalibrationFiles(Procedure& procedure) {
  const auto& records = procedure.TargetCalibrationFileList;
  for (NvramFolderFile& file : procedure.NvramFolderFileList) {
    const auto record = std::ranges::find_if(
        records, [&](const auto& record) { return Contains(file.name, record.prefix); });
    if (record == records.end()) continue;
    file.backupFlag = true;
    file.fileKind = record->type;
    file.lidName = std::to_string(record->lid_number);
  }
}

}  // namespace

VELK_RESULT QueryNvramFolders(Procedure& procedure) {
  const CVELKFunLogSentry& call = procedure.call;
  std::string text;
  if (VELK_QueryNVRAMFolder_r(call, kQuestionMs, &text) != VELK_SUCCESS) {
    return procedure.Fail(VELK_NVRAM_FOLDER_PATH_FAILED, "query NVRAM folder fail!");
  }
  if (QueryIfFunctionSupported(call, kQuestionMs, "VELK_MISC_QueryNVRAMFolderAmount_r")) {
    procedure.TargetNvramFolderList = {WithoutLastBackslash(text)};
    return VELK_SUCCESS;
  }
  std::uint8_t amount;
  if (QueryNVRAMFolderAmount(call, kQuestionMs, &amount) != VELK_SUCCESS) {
    return procedure.Fail(VELK_MISC_NVRAM_FOLDER_AMOUNT_FAILED, "query NVRAM folder amount fail!");
  }
  for (const std::string_view folder : SplitAt(text, '?')) {
    if (procedure.TargetNvramFolderList.size() == amount) break;
    if (!folder.empty()) procedure.TargetNvramFolderList.emplace_back(folder);
  }
  return VELK_SUCCESS;
}

VELK_RESULT CollectTargetCalibrationFile(Procedure& procedure) {
  auto& records = procedure.TargetCalibrationFileList;
  const VELK_RESULT result = AskTwice(
      &records, &CalibrationFileRecord::prefix, procedure.stop,
      [&](auto* list) { return VELK_FindCalibrFileInfo_Start_r(procedure.call, 10000, list); });
  if (result == VELK_SUCCESS && !records.empty()) return result;
  return procedure.Fail(VELK_NVRAM_MUST_BACKUP_FAILED,
                        "collect target calibration file prefix fail. err_code(%d)", result);
}

VELK_RESULT ListNvramFolder(Procedure& procedure, const std::string& folder) {
  std::vector<FoundFile> found;
  const VELK_RESULT result = AskTwice(&found, &FoundFile::name, procedure.stop, [&](auto* list) {
    return procedure.fat.Find(folder, "*.*", FAT_FIND_FILE, list);
  });
  for (const FoundFile& file : found)
    procedure.NvramFolderFileList.push_back({file.name, file.size});
  procedure.Note("Find %zu files in NVRAM folder:%s", found.size(), folder.c_str());
  return result;
}

VELK_RESULT CollectAllTargetNvramFolderFilesForBackupRestore(Procedure& procedure) {
  for (const std::string& folder : procedure.TargetNvramFolderList) {
    PathRestrictionGuard restriction(procedure);
    if (restriction.Disable() || ListNvramFolder(procedure, folder) || restriction.Enable()) {
      return procedure.Fail(VELK_MISC_NVRAM_COLLECT_FAILED,
                            "collect all file information in nvram folder fail, folder(%s)",
                            folder.c_str());
    }
  }
  return VELK_SUCCESS;
}

bool UpdateNVRAMBackupFlag(Procedure& procedure, const std::string& prefix,
                           const std::string& lid_name, bool flag) {
  bool is_found = false;
  for (NvramFolderFile& file : procedure.NvramFolderFileList) {
    if (!ContainsIgnoringCase(file.name, prefix)) continue;
    is_found = true;
    if (file.backupFlag == flag) continue;
    file.backupFlag = flag;
    file.lidName = lid_name;
    file.fileKind = kOrdinaryFile;
    procedure.Note("Can find matched NVRAM files has prefix (%s) to change backupflag to %d",
                   prefix.c_str(), flag);
  }
  if (!is_found) procedure.Warn("Can not find matched NVRAM files has prefix (%s)", prefix.c_str());
  return is_found;
}

VELK_RESULT ApplyPrefixSections(
    Procedure& procedure, const std::function<VELK_RESULT(const IniSettingEntry&)>& on_missing) {
  for (const IniSettingEntry& entry : procedure.IniSettingsVec) {
    const bool is_more = entry.type == SettingType::kPrefixMore;
    if (!is_more && entry.type != SettingType::kPrefixDelete) continue;
    if (UpdateNVRAMBackupFlag(procedure, entry.value, entry.key, is_more)) continue;
    if (is_more) {
      procedure.Fail(VELK_FAILED, "UpdateNVRAMBackupFlag() fail for SEC:MORE, file_prefix(%s)",
                     entry.value.c_str());
      if (const VELK_RESULT result = on_missing(entry)) return result;
    } else {
      procedure.Warn(
          "UpdateNVRAMBackupFlag(): can not find the matched file with SEC:DELETE, file_prefix(%s)",
          entry.value.c_str());
    }
  }
  return VELK_SUCCESS;
}

VELK_RESULT CheckAllTargetNVRAMFolderHasAllFilesWeWant(Procedure& procedure) {
  VELK_RESULT result = CheckEachRecordHasFile(procedure);
  if (result == VELK_SUCCESS) {
    MarkCalibrationFiles(procedure);
    result = ApplyPrefixSections(procedure, [&](const IniSettingEntry& entry) {
      return procedure.VELK_MISC_InternalBackupRestoreCustomizedHook(
          VELK_MISC_PREFIX_MORE_NOT_FOUND, {.setting = {entry.key.c_str(), entry.value.c_str()}});
    });
  }
  if (result == VELK_SUCCESS) return result;
  return procedure.Fail(VELK_NVRAM_FILES_CHECK_ERROR,
                        "check all file information in nvram folder fail, VELK_RESULT(%d)", result);
}
