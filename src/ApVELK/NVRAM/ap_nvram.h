// The NVRAM databases of application processors.
#pragma once

#include <string>

#include "ModemVELK/NVRAM/nvram_database.h"

// That of the whole process: the one that any handle loaded last.
extern const NvramSource kApNvram;
// The one that the handle itself loaded last. It keeps it for its next owner.
extern const NvramSource kOwnApNvram;

// VELK_FILE_ERROR when the file can't be read or unpacked, VELK_FAILED when it is no database.
VELK_RESULT Load_NVRAM_Database_Ex(const HandleTrace& trace, const std::string& path,
                                   CVelkDbParser::Pointer* database);
