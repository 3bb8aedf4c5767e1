// All families of commands: without its line here a new one gets no answers.
#include "VelkHandle/family.h"

// clang-format off
#define FAMILIES(each) \
  each(kApAudio) \
  each(kApBackup) \
  each(kApCamera) \
  each(kApBluetooth) \
  each(kApConnection) \
  each(kApCustomer) \
  each(kApDevice) \
  each(kApDisconnect) \
  each(kApEmmc) \
  each(kApEncryption) \
  each(kApFiles) \
  each(kApGamma) \
  each(kApKeys) \
  each(kApLinkTest) \
  each(kApFm) \
  each(kApGps) \
  each(kApModem) \
  each(kApNfc) \
  each(kApNvramDatabase) \
  each(kApNvramRecords) \
  each(kApPower) \
  each(kApSensors) \
  each(kApSim) \
  each(kApSystem) \
  each(kApTargetLog) \
  each(kApUtility) \
  each(kApVersion) \
  each(kApWifi) \
  each(kApWifiChip) \
  each(kBackup) \
  each(kBaseband) \
  each(kC2kAgent) \
  each(kC2kRf) \
  each(kConnection) \
  each(kControlBuffer) \
  each(kCustomer) \
  each(kDatabaseKey) \
  each(kFat) \
  each(kGsmRf) \
  each(kLteRf) \
  each(kMisc) \
  each(kMultiModeRf) \
  each(kNrRf) \
  each(kNvram) \
  each(kPlatform) \
  each(kRequirements) \
  each(kSla) \
  each(kSoftwareChange) \
  each(kTargetVersions) \
  each(kTdscdmaRf) \
  each(kUtility) \
  each(kVersion) \
  each(kWcdmaRf)
// clang-format on

#define DECLARE(family) extern const Family family;
FAMILIES(DECLARE)

std::span<const Family* const> Families() {
#define ADDRESS(family) &family,
  static constexpr const Family* kFamilies[] = {FAMILIES(ADDRESS)};
  return kFamilies;
}
