// "CrossBranch.cfg" in a backup folder: NVRAM files that the target's present software keeps under
// other paths than that of the backup.
#pragma once

#include <string>
#include <vector>

#include "ModemVELK/Backup/result_file.h"

// Gives the entries their new target paths; one with several lines is repeated. A folder without
// the file is the usual case, and no failure.
VELK_RESULT ApplyCrossBranchFile(const HandleTrace& trace, const std::string& folder,
                                 std::vector<VELK_BACKUP_RESULT_ENTRY_T>* entries);
