// The files in which a backup and a restore record what they have done, in the backup folder:
//
//   /srv/backups/phone/?1                  the folder; 1 after the full form, 0 after the basic one
//   101?/dev/ttyACM0                       the port: only a restore tells its device
//   148?16?69?2?35?115?21?8?1?255?1        the full form only: ten bytes of the IMEI, its location
//   1?Z:\NVRAM\A?600?5?0?/srv/…/A?         a line for each item
//   1                                      their number, once all went well
//
// An item begins with its type: 1 for calibration data, else the SettingType by which it is named.
//
//   1?TARGET PATH?SIZE?RECORD?KIND?PC PATH?        in a backup
//   2?TARGET PATH?SIZE?PC PATH?PATH TO RESTORE?
//   1?PC PATH?TARGET PATH?SIZE?KIND?RECORD?        in a restore
//   2?PC PATH?TARGET PATH?SIZE?
//
// Folders are those of sys::FolderByName.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "CommonUtility/handle_trace.h"
#include "velk/types.h"

struct ResultHead {
  static constexpr std::size_t kDigitBytes = 8;  // what follows them changes with the software

  std::string folder;
  bool is_full = false;
  std::int32_t com_port = 0;
  std::string device;  // the port's; empty when nobody knows it
  std::array<std::uint8_t, 10> imei{};
  std::uint32_t imei_location = 0;

  // An IMEI among the files may have come from another phone's backup.
  bool IdentifiesPhone() const { return is_full && (imei_location == 1 || imei_location == 2); }
};
// By the digits of their IMEIs. Nothing when one doesn't identify its phone.
std::optional<bool> IsSamePhone(const ResultHead& a, const ResultHead& b);

enum class ResultKind { kBackup, kRestore };

// `handle` is a number, or a pattern for any.
std::string ResultFileName(ResultKind kind, const std::string& handle);

struct ResultContent {
  ResultHead head;
  std::vector<std::vector<std::string>> items;  // the fields of each line
  bool is_finished = false;
};
// Gives what is wrong with a file, and an empty text when nothing is.
std::string ReadResultFile(const HandleTrace& trace, const std::string& folder,
                           const std::string& name, ResultContent* content);

struct VELK_BACKUP_RESULT_ENTRY_T {
  std::string target_path;
  std::uint32_t size = 0;
  std::string pc_path;    // in the folder where it is now
  bool is_nvram = false;  // else the settings have named it
  std::string lid_name;
  std::uint8_t kind = UINT8_MAX;

  // What a restore decides.
  std::string restore_target_path;  // empty for a file that it leaves out
  bool is_converted = false;        // the target has it under another storage mark (names.h)
};

struct VELK_RESTORE_RESULT_ENTRY_T {
  std::string pc_path;
  std::string target_path;
};

// These give the results of the exported queries. A backup may have been moved: only its folder's
// own name has to fit, which head->folder gets in capitals.
VELK_RESULT ParseBackupResultFile(const HandleTrace& trace, const std::string& folder,
                                  ResultHead* head,
                                  std::vector<VELK_BACKUP_RESULT_ENTRY_T>* entries);
VELK_RESULT ParseRestoreResultFile(const HandleTrace& trace, const std::string& folder,
                                   ResultHead* head,
                                   std::vector<VELK_RESTORE_RESULT_ENTRY_T>* entries);

void PrintFileContentInVelkLog(const HandleTrace& trace, const std::string& path);
