// Backup settings, and the files that tell what a backup or restore has done.
#include <filesystem>

#include "CommonUtility/trace.h"
#include "ModemVELK/Backup/result_file.h"
#include "ModemVELK/Backup/settings.h"
#include "ModemVELK/Backup/unfinished_restores.h"
#include "fuzz/harness.h"
#include "support/scratch_folder.h"

namespace {

constexpr SettingType kAll[] = {
    SettingType::kBasic,        SettingType::kNvramLid, SettingType::kTargetFile,
    SettingType::kPcFile,       SettingType::kImei,     SettingType::kPrefixMore,
    SettingType::kPrefixDelete, SettingType::kWifiMac,  SettingType::kPcFolder};

// A backup folder whose name stays the same, with one copy in it.
const std::string& Folder() {
  static const struct BackupFolder {
    BackupFolder() {
      std::filesystem::create_directories(path + "Z");
      std::ofstream(path + "Z/A") << "copy";
    }
    ~BackupFolder() { std::filesystem::remove_all(path); }

    const std::string path = std::filesystem::temp_directory_path() / "velk-fuzz-backup/";
  } folder;
  return folder.path;
}

}  // namespace

int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  const std::string_view text = TextOf(data, size);
  std::vector<IniSettingEntry> settings;
  LoadIniFileSettingsVec({}, text, kAll, &settings);

  for (const char* name : {"_velk_backup_res_0.txt", "_velk_restore_res_0.txt"}) {
    std::ofstream(Folder() + name, std::ios::binary) << text;
  }
  ResultHead head;
  std::vector<VELK_BACKUP_RESULT_ENTRY_T> copies;
  if (ParseBackupResultFile({}, Folder(), &head, &copies) == VELK_SUCCESS) {
    for (const auto& copy : copies) {
      // No copy may lie elsewhere, whatever the file says.
      const auto path = std::filesystem::weakly_canonical(copy.pc_path);
      if (!path.string().starts_with(std::filesystem::canonical(Folder()).string())) abort();
    }
  }
  std::vector<VELK_RESTORE_RESULT_ENTRY_T> restored;
  ParseRestoreResultFile({}, Folder(), &head, &restored);
  UnfinishedRestores({}, Folder(), head);
  return 0;
}

std::vector<std::string> Seeds() {
  const std::string head = Folder() + "?1\n101\n148?16?69?2?35?115?21?8?1?255?1\n";
  const std::string copy = Folder() + "Z/A";
  return {head + "1?Z:\\A?4?5?0?" + copy + "?\n2?Z:\\A?4?" + copy + "?Z:\\A?\n2\n",
          Folder() + "?0\n0\n1?" + copy + "?Z:\\A?\n",
          "\xEF\xBB\xBF[target backup and restore list]\r\n; a comment\r\nZ:\\@USER\\E = Z:\\E\r\n"
          "[Backup/Restore File Prefix-MORE]\r\nwish=more;too\r\n"
          "[Backup and Restore Calibration Data Basic Settings]\nBackup NVRAM folder path=Z:\\N\\\n"
          "[Target NVRAM Backup and Restore List]\nNVRAM_EF_X_LID=QX05\n"};
}
