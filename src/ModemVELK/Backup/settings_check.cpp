// The settings beside this machine's files and the target's, before anything is copied.
#include <algorithm>
#include <map>

#include "ModemVELK/Backup/file_checks.h"
#include "ModemVELK/Backup/names.h"
#include "ModemVELK/Backup/steps.h"
#include "System/folder_tree.h"
#include "System/text.h"

namespace {

// These functions give what is wrong, and an empty text when nothing is.

std::string CheckDestination(const std::string& path) {
  const std::string name(NameInFolder(path));
  if (name == path) return "File Path (" + path + ") has no folder";
  if (!CheckFilePathCharacters(path) || !IsUtf8Name(path))
    return "File Path (" + path + ") has invalid characters";
  if (!CheckFileNameCharacters(name)) return "File Name (" + name + ") has invalid characters";
  return {};
}

std::string CheckIfNVRAMFilePrefixExistInNVRAMFolder(const Procedure& procedure,
                                                     const std::string& prefix) {
  const bool exists = std::ranges::any_of(
      procedure.NvramFolderFileList,
      [&](const NvramFolderFile& file) { return ContainsIgnoringCase(file.name, prefix); });
  return exists ? "" : "Can not fild one matched file with prefix: " + prefix;
}

std::string CheckTargetFile(Procedure& procedure, IniSettingEntry& entry) {
  if (std::string complaint = CheckDestination(entry.value); !complaint.empty()) return complaint;
  if (procedure.is_backup) {
    const auto size = CheckIfTargetFileExistOnlyOne(procedure.fat, entry.key);
    entry.size = static_cast<std::uint32_t>(size.value_or(0));
    return size ? "" : "Target Backup and Restore List settings fail!";
  }
  entry.pc_path =
      sys::FileInAnyCase(procedure.folder, TargetPathToPcMirrorPath(entry.key)).value_or("");
  const auto size = CheckIfPCFileExistOnlyOne(entry.pc_path);
  if (!size) return "find " + entry.key + " in backup folder fail!";
  entry.size = *size;
  if (GetTargetMatchedFilesNum(procedure.fat, entry.value) <= 1) return {};
  return "target has more than one matched files, so please check your ini settings!";
}

std::string CheckPcFile(IniSettingEntry& entry) {
  entry.pc_path = entry.key;
  const auto size = CheckIfPCFileExistOnlyOne(entry.pc_path);
  if (!size) return "INI settings error: can not find PC side file " + entry.key;
  entry.size = *size;
  return CheckDestination(entry.value);
}

std::string CheckPcFolder(Procedure& procedure, IniSettingEntry& entry) {
  entry.pc_path = entry.key;
  if (!sys::FolderExists(entry.key))
    return "INI settings error: can not find PC side folder " + entry.key;
  const FolderCopy copy(procedure.trace, &procedure.fat, COPY_SRC::kPc, nullptr, nullptr, nullptr);
  if (copy.TraverseFolder(entry.key, &entry.files) != VELK_SUCCESS) {
    return "INI settings error: traverse PC folder " + entry.key + " failed";
  }
  for (const CopiedFile& file : entry.files) entry.size += file.size;
  return {};
}

std::string Check(Procedure& procedure, IniSettingEntry& entry) {
  switch (entry.type) {
    case SettingType::kNvramLid:
      return CheckIfNVRAMFilePrefixExistInNVRAMFolder(procedure, entry.value);
    case SettingType::kTargetFile:
      return CheckTargetFile(procedure, entry);
    case SettingType::kPcFile:
      return CheckPcFile(entry);
    case SettingType::kPcFolder:
      return CheckPcFolder(procedure, entry);
    default:
      return {};
  }
}

SettingType Blame(const Procedure& procedure, const char* activity, SettingType type) {
  procedure.Fail(VELK_FAILED, "%s INI file fail, please check why.", activity);
  procedure.Fail(VELK_FAILED, "Error occurred in INI section [%s]", SectionOf(type).name);
  return type;
}

}  // namespace

std::optional<SettingType> LoadSettings(Procedure& procedure,
                                        std::span<const SettingType> sections) {
  const auto text = sys::ReadWholeFile(procedure.settings_path);
  if (!text) {
    procedure.Fail(VELK_FAILED, "Ini File (%s) can not be read", procedure.settings_path.c_str());
    return SettingType::kBasic;  // whose result is that of the file as a whole
  }
  const auto wrong =
      LoadIniFileSettingsVec(procedure.trace, *text, sections, &procedure.IniSettingsVec);
  return wrong ? Blame(procedure, "Parse", *wrong) : wrong;
}

std::optional<SettingType> CheckINIFileSettingsVec(Procedure& procedure) {
  std::map<std::string, std::string> files;  // by the places that a restore puts them into
  for (IniSettingEntry& entry : procedure.IniSettingsVec) {
    std::string complaint = Check(procedure, entry);
    if (entry.type == SettingType::kTargetFile && !procedure.is_backup) {
      const auto first = files.try_emplace(sys::FoldCase(entry.value), entry.key).first;
      if (!sys::EqualsIgnoringCase(first->second, entry.key))
        complaint = "two files would be restored to " + entry.value;
    }
    if (!complaint.empty()) {
      procedure.Fail(VELK_FAILED, "%s", complaint.c_str());
      return Blame(procedure, "Check", entry.type);
    }
    procedure.total_bytes += entry.size;
  }
  return std::nullopt;
}
