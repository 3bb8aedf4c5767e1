#include "ModemVELK/Backup/settings.h"

#include <algorithm>

#include "CommonUtility/ini_lines.h"
#include "ModemVELK/Backup/names.h"
#include "System/text.h"

namespace {

using enum SettingType;

constexpr SettingsSection kSections[] = {
    {kBasic, "Backup and Restore Calibration Data Basic Settings", VELK_INI_SETTINGS_ERROR},
    {kNvramLid, "Target NVRAM Backup and Restore List", VELK_INI_NVRAM_BACKUP_LIST_ERROR},
    {kTargetFile, "Target Backup and Restore List", VELK_INI_BACKUP_LIST_ERROR},
    {kPcFile, "Upload PC files to Target List", VELK_INI_UPLOAD_FILES_ERROR},
    {kImei, "IMEI", VELK_INI_SETTINGS_ERROR},
    {kPrefixMore, "Backup/Restore File Prefix-MORE", VELK_INI_PREFIX_MORE_ERROR},
    {kPrefixDelete, "Backup/Restore File Prefix-DELETE", VELK_INI_PREFIX_DELETE_ERROR},
    {kWifiMac, "WIFI MAC ADDR", VELK_INI_SETTINGS_ERROR},
    {kPcFolder, "Upload PC folder to Target List", VELK_INI_UPLOAD_FOLDERS_ERROR},
};
constexpr std::size_t kPrefixLength = 4;

// A prefix keeps the blanks before its comment, and so is refused for its length.
std::string WithoutComment(const std::string& value, SettingType type) {
  const std::string text = value.substr(0, value.find(';'));
  const bool is_prefix = type == kNvramLid || type == kPrefixMore || type == kPrefixDelete;
  return is_prefix ? text : text.substr(0, text.find_last_not_of(" \t") + 1);
}

IniSettingEntry NvramFolderSetting(const std::vector<IniLine>& lines, const char* key) {
  const auto line = std::ranges::find_if(
      lines, [&](const IniLine& line) { return sys::EqualsIgnoringCase(line.key, key); });
  const std::string folder =
      line != lines.end() ? WithoutComment(line->value.value_or(""), kBasic) : "";
  return {kBasic, key, folder.empty() ? "Z:\\NVRAM\\NVD_DATA" : WithoutLastBackslash(folder)};
}

// Whether two sections, or two spellings of an identity's key, put different things into one place:
// nobody knows which is meant. Within a section the order tells it. The phone's own files may share
// a place until they are restored (CheckINIFileSettingsVec).
bool AreContrary(const IniSettingEntry& a, const IniSettingEntry& b) {
  if (a.type != b.type) return false;
  switch (a.type) {
    case kPcFile:
      return a.section != b.section && a.key != b.key && sys::EqualsIgnoringCase(a.value, b.value);
    case kImei:
    case kWifiMac:
      return (a.section != b.section || a.key != b.key) && sys::EqualsIgnoringCase(a.key, b.key) &&
             a.value != b.value;
    default:
      return false;
  }
}

// '#' begins a remark only at the head of a line. Behind a file's path it would go into the name.
bool HasHashRemark(std::string_view path) {
  const std::string_view name = path.substr(path.rfind('\\') + 1);
  const std::size_t extension = name.rfind('.');
  return extension != name.npos && name.find(" #", extension) != name.npos;
}

// These functions give what is wrong, and an empty text when nothing is.

std::string CheckPaths(const IniSettingEntry& entry) {
  if (entry.key.empty() || entry.key.ends_with('\\')) return "Left File Path is invalid!";
  if (entry.value.empty() || entry.value.ends_with('\\')) return "Right File Path is invalid!";
  return HasHashRemark(entry.value) ? "a remark begins with ';': " + entry.value : "";
}

std::string CheckNvramLid(const IniSettingEntry& entry) {
  if (entry.value.size() != kPrefixLength) return "NVRAM File Prefix length is not 4";
  const bool is_of_one_phone =
      entry.key == "NVRAM_EF_IMEI_IMEISV_LID" || entry.key == "NVRAM_EF_SML_LID";
  return is_of_one_phone ? "NVRAM LID can not be " + entry.key : "";
}

std::string CheckPrefix(const IniSettingEntry& entry, const std::vector<IniSettingEntry>& earlier) {
  if (entry.value.size() != kPrefixLength) return "File Prefix length is not 4";
  const SettingType opposite = entry.type == kPrefixMore ? kPrefixDelete : kPrefixMore;
  const bool is_in_both = std::ranges::any_of(earlier, [&](const IniSettingEntry& other) {
    return other.type == opposite && ContainsIgnoringCase(other.value, entry.value);
  });
  return is_in_both ? "Same file prefix(" + entry.value +
                          ") should not be listed in MORE and DELETE section at the same time"
                    : "";
}

std::string Check(const IniSettingEntry& entry, const std::vector<IniSettingEntry>& earlier) {
  for (const IniSettingEntry& other : earlier) {
    if (AreContrary(entry, other))
      return "\"" + other.key + "\" and \"" + entry.key + "\" contradict each other";
  }
  switch (entry.type) {
    case kNvramLid:
      return CheckNvramLid(entry);
    case kPrefixMore:
    case kPrefixDelete:
      return CheckPrefix(entry, earlier);
    default:
      return entry.IsCopied() ? CheckPaths(entry) : "";
  }
}

bool UpdateBufToIniSettingsVec(const HandleTrace& trace, const std::vector<IniLine>& lines,
                               SettingType type, std::vector<IniSettingEntry>* entries) {
  for (const IniLine& line : lines) {
    if (!line.value) {
      trace.Error().Print(": the line \"%s\" has no \"=\"", line.key.c_str());
      return false;
    }
    const IniSettingEntry entry{type, line.key, WithoutComment(*line.value, type), line.section};
    const bool is_repeated = std::ranges::any_of(*entries, [&](const IniSettingEntry& other) {
      return other.type == type && other.key == entry.key && other.value == entry.value;
    });
    // A template may leave values open, but not one of a file's two paths.
    const bool is_open = line.value->empty() && (line.key.empty() || !entry.IsCopied());
    if (is_repeated || is_open) continue;
    if (const std::string complaint = Check(entry, *entries); !complaint.empty()) {
      trace.Error().Print(": %s", complaint.c_str());
      return false;
    }
    entries->push_back(entry);
  }
  return true;
}

// All that stands in such a section would be passed over.
bool HasMisspeltSection(const HandleTrace& trace, std::string_view text, SettingType type) {
  const std::string utf8 = InUtf8(text), name = sys::FoldCase(SectionOf(type).name);
  for (const std::string_view line : SplitLines(utf8)) {
    const std::string head(line.substr(0, line.find(']')));
    if (!head.starts_with('[') || !sys::IsMisspelling(sys::FoldCase(head), name)) continue;
    trace.Error().Print(": the section \"%s]\" is misspelt", head.c_str());
    return true;
  }
  return false;
}

}  // namespace

const SettingsSection& SectionOf(SettingType type) {
  return *std::ranges::find(kSections, type, &SettingsSection::type);
}

std::optional<SettingType> LoadIniFileSettingsVec(const HandleTrace& trace, std::string_view text,
                                                  std::span<const SettingType> sections,
                                                  std::vector<IniSettingEntry>* entries) {
  for (const SettingType type : sections) {
    const std::vector<IniLine> lines = IniSectionLines(text, SectionOf(type).name);
    if (lines.empty() && HasMisspeltSection(trace, text, type)) return type;
    if (type == kBasic) {
      entries->push_back(NvramFolderSetting(lines, kBackupFolderKey));
      entries->push_back(NvramFolderSetting(lines, kRestoreFolderKey));
    } else if (!UpdateBufToIniSettingsVec(trace, lines, type, entries)) {
      return type;
    }
  }
  return std::nullopt;
}
