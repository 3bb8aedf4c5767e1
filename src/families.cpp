// All families of commands. A new one is declared and listed here, and needs nothing else outside
// of its folder.
#include "VelkHandle/handle_state.h"

// clang-format off
extern const Family
    kApConnection,
    kApDisconnect,
    kApEmmc,
    kApModem,
    kApNvramDatabase,
    kApNvramRecords,
    kApUtility,
    kApVersion,
    kBaseband,
    kC2kRf,
    kConnection,
    kControlBuffer,
    kCustomer,
    kDatabaseKey,
    kFat,
    kGsmRf,
    kLteRf,
    kMisc,
    kMultiModeRf,
    kNrRf,
    kNvram,
    kPlatform,
    kRequirements,
    kSla,
    kSoftwareChange,
    kTargetVersions,
    kTdscdmaRf,
    kUtility,
    kVersion,
    kWcdmaRf;

std::span<const Family* const> Families() {
  static constexpr const Family* kFamilies[] = {
      &kApConnection,
      &kApDisconnect,
      &kApEmmc,
      &kApModem,
      &kApNvramDatabase,
      &kApNvramRecords,
      &kApUtility,
      &kApVersion,
      &kBaseband,
      &kC2kRf,
      &kConnection,
      &kControlBuffer,
      &kCustomer,
      &kDatabaseKey,
      &kFat,
      &kGsmRf,
      &kLteRf,
      &kMisc,
      &kMultiModeRf,
      &kNrRf,
      &kNvram,
      &kPlatform,
      &kRequirements,
      &kSla,
      &kSoftwareChange,
      &kTargetVersions,
      &kTdscdmaRf,
      &kUtility,
      &kVersion,
      &kWcdmaRf,
  };
  return kFamilies;
}
// clang-format on
