// The settings file of backups, restores and uploads (velk/backup.h, velk/upload.h).
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "CommonUtility/handle_trace.h"
#include "VelkHandle/folder_copy.h"
#include "velk/types.h"

// One for each section. Result files have some of these numbers.
enum class SettingType : std::uint8_t {
  kBasic = 0,
  kNvramLid = 1,
  kTargetFile = 2,
  kPcFile = 3,
  kImei = 4,
  kPrefixMore = 5,
  kPrefixDelete = 6,
  kWifiMac = 7,
  kPcFolder = 8,
};

struct IniSettingEntry {
  SettingType type;
  std::string key;
  std::string value;
  int section = 0;  // which of those with the name of its type

  // Of what is copied; the check finds them.
  std::uint64_t size = 0;
  std::string pc_path = {};            // from where it goes to the target
  std::vector<CopiedFile> files = {};  // of a folder

  bool IsCopied() const {
    return type == SettingType::kTargetFile || type == SettingType::kPcFile ||
           type == SettingType::kPcFolder;
  }
};

inline constexpr char kBackupFolderKey[] = "Backup NVRAM folder path";
inline constexpr char kRestoreFolderKey[] = "Restore NVRAM folder path";

struct SettingsSection {
  SettingType type;
  const char* name;
  VELK_RESULT failure;  // of a backup or restore that finds it wrong
};
const SettingsSection& SectionOf(SettingType type);

// Appends these sections, in this order. Gives the first that is wrong, if one is.
std::optional<SettingType> LoadIniFileSettingsVec(const HandleTrace& trace, std::string_view text,
                                                  std::span<const SettingType> sections,
                                                  std::vector<IniSettingEntry>* entries);
