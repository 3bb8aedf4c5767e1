// One file or folder on its way to the target, for restores and uploads. A file is written in
// place, and not touched unless its source is there.
#pragma once

#include <string>

#include "ModemVELK/Backup/procedure.h"

struct UploadRules {
  bool must_write = true;     // else a file that the target lets us only read is passed over
  bool may_be_empty = false;  // as a copy from a backup
  bool reports_bytes = false;
  bool heeds_stop = true;
};

// VELK_RESTORE_FILE_FAILED for any failure.
VELK_RESULT UploadFileToTargetProgress(Procedure& procedure, const std::string& pc_path,
                                       const std::string& target_path, const UploadRules& rules);

// For a file or folder of the settings. VELK_FAT_NOT_ENOUGH_SPACE for any failure.
VELK_RESULT CheckRoomFor(Procedure& procedure, const IniSettingEntry& entry);
// Checks its room too.
VELK_RESULT UploadFolder(Procedure& procedure, const IniSettingEntry& entry);

// Lets the target judge an SML file, under a temporary name beside its own. VELK_SML_FILE_WRONG for
// any failure.
VELK_RESULT VerifyTempSMLFile(Procedure& procedure, const std::string& pc_path,
                              const std::string& target_path);
