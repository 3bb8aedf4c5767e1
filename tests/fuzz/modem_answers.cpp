// What a modem answers to each function of its API, with false counts, offsets and lengths.
#include <filesystem>

#include "fuzz/answering_target.h"
#include "support/scratch_folder.h"
#include "velk.h"

namespace {

// The longest conversation, which also needs files on the host.
VELK_RESULT BackUpAndRestore(int handle) {
  static const ScratchFolder folder;
  static const std::string settings = folder.Write("settings.ini", "");
  const std::string copies = folder / "phone/";
  std::filesystem::remove_all(copies);
  std::filesystem::create_directory(copies);
  int stop = 0;
  const MISC_BACKUP_REQ_T backup{settings.c_str(), copies.c_str(), nullptr, nullptr};
  const VELK_RESULT result = VELK_BackupCalibrationData_r(handle, &backup, &stop);
  if (result != VELK_SUCCESS) return result;
  const MISC_RESTORE_REQ_T restore{settings.c_str(), copies.c_str(), nullptr, nullptr};
  return VELK_RestoreCalibrationData_r(handle, &restore, &stop);
}

}  // namespace

const std::vector<fuzz::Export>& fuzz::Exports() {
  static const std::vector<Export> exports = {
#define EXPORT(name) Exported<name>(#name),
#include "modem_exports.inc"
#undef EXPORT
      Exported<BackUpAndRestore>("BackUpAndRestore"),
  };
  return exports;
}
