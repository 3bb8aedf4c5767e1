// The message databases of a target's modems, with which the library reads their NVRAM records: the
// right one has to be loaded.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "VelkHandle/velk_handle.h"

// No modem: this place holds the database of the software that is to come.
inline constexpr unsigned kComparedModem = 2;

// What a database says of the software that it was made with. Empty when it doesn't, or is null.
std::string ReadDatabaseText(const CVelkDbParser* database, const char* key);
inline constexpr char kSoftwareVersionKey[] = "TARGET_SW_VERSION_FOR_TRAWLIX";
inline constexpr char kHardwareVersionKey[] = "TARGET_HW_VERSION_FOR_TRAWLIX";
inline constexpr char kProjectKey[] = "@PROJECT_NAME@QBT";
inline constexpr char kSignatureKey[] = "@DB_SIG";
// The project's name holds the flavor in brackets.
std::string FlavorOf(const std::string& project);

// From the tool's own source if it has one, or else from the file. VELK_FILE_ERROR without a file,
// VELK_NVRAM_DB_VERSION_UNSUPPORTED when it is too new. The modem then has no database. `address`,
// if given, learns a number by which callers tell databases apart.
VELK_RESULT Load_NVRAM_Database_Ex(VELK_HANDLE& handle, const std::string& path, unsigned modem,
                                   unsigned modem_type, std::uintptr_t* address = nullptr);
// For the first software of a modem. Its callers know no other reason for a bad file than
// VELK_FAILED.
VELK_RESULT Load_NVRAM_Database(VELK_HANDLE& handle, const std::string& path, unsigned modem,
                                std::uintptr_t* address = nullptr);

// Whether the database of the modem in operation belongs to the software that runs there:
// VELK_NVRAM_DB_INCONSISTENT when not, or when that can't be found out. No database is no mistake.
VELK_RESULT CheckActiveDbVersion(VELK_HANDLE& handle);
// The same for any modem. A target without signatures is judged by its versions and its flavor,
// which `read_versions` then brings into the handle's TargetVersions.
VELK_RESULT InternalCheckDbVersion_Ex(VELK_HANDLE& handle, unsigned modem, unsigned modem_type,
                                      const std::function<VELK_RESULT()>& read_versions);
