// What the library knows and doesn't export.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

#include "ModemVELK/Backup/procedure.h"

// Whether files on this machine match, and all can be read. Then it tells how many, and the size of
// the last.
bool CheckIfPCFileExist_EX(const std::string& folder, const std::string& pattern,
                           std::uint64_t* size, std::size_t* count);

// The Bluetooth settings have 49 bytes under the prefix "QX2P" and 48 under any other. Uploads
// either as the target path needs it.
VELK_RESULT InternalBtConvert_r(Procedure& procedure, const std::string& pc_path,
                                const std::string& target_path);
