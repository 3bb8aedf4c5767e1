// A test that backs a simulated phone up into the folder "phone", and restores it.
#pragma once

#include <filesystem>
#include <string>

#include "support/phone_with_files.h"
#include "velk/backup.h"

class BackupFixture : public PhoneWithFiles {
 protected:
  static constexpr char kPathLoss[] = "Z:\\NVRAM\\CALIBRAT\\QX05_000";
  static constexpr char kRamps[] = "Z:\\NVRAM\\CALIBRAT\\QX06_000";
  static constexpr char kSml[] = "Z:\\NVRAM\\NVD_IMEI\\SML0_000";

  void SetUp() override {
    PhoneWithFiles::SetUp();
    sys::MakeFolders(backup_);
  }

  void Settings(const std::string& text) { folder_.Write("settings.ini", text); }

  // Into an empty folder.
  VELK_RESULT Backup(decltype(VELK_BackupCalibrationData)* form = VELK_BackupCalibrationData) {
    EXPECT_EQ(VELK_DeleteAllFilesInBackupFolder(backup_.c_str()), VELK_SUCCESS);
    const MISC_BACKUP_REQ_T req{settings_.c_str(), backup_.c_str(), Report, this};
    return form(&req, &stop_);
  }
  VELK_RESULT Restore(decltype(VELK_RestoreCalibrationData)* form = VELK_RestoreCalibrationData) {
    const MISC_RESTORE_REQ_T req{settings_.c_str(), backup_.c_str(), Report, this};
    return form(&req, &stop_);
  }
  VELK_RESULT BackupInfo() { return VELK_GetBackupResultInfo(backup_.c_str(), &info_); }
  VELK_RESULT RestoreInfo() { return VELK_GetRestoreResultInfo(backup_.c_str(), &info_); }

  void SetFiles(const Files& files) {
    phone_.With([&](simulator::Phone& phone) { phone.files = files; });
  }
  // The same names and sizes, with other contents in all that a backup takes.
  static Files Spoilt(Files files) {
    for (auto& [path, content] : files) {
      if (path.starts_with("Z:") && path.find("USER_000") == path.npos)
        content.assign(content.size(), '#');
    }
    return files;
  }
  // What is in the backup's drive folders, by the target's paths.
  Files Copies() const {
    Files copies;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(backup_)) {
      std::string path = entry.path().lexically_relative(backup_);
      if (!entry.is_regular_file() || path[1] != '/') continue;
      std::ranges::replace(path, '/', '\\');
      copies[path.insert(1, ":")] = OnPc(entry.path());
    }
    return copies;
  }

  static int Report(int goal, int done, void* user) {
    static_cast<BackupFixture*>(user)->progress_ =
        std::to_string(done) + '/' + std::to_string(goal);
    return 0;
  }

  std::string backup_ = folder_ / "phone";
  const std::string settings_ = folder_.Write("settings.ini", "");
  int stop_ = 0;
  std::string progress_;
  BACKUP_RESULT_T info_{};
};
