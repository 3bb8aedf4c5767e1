#include "BurnkitLib/efuse/efuse_option.h"

#include <algorithm>
#include <charconv>
#include <mutex>

#include "BurnkitLib/efuse/efuse_chips.h"
#include "BurnkitLib/efuse/efuse_log.h"
#include "BurnkitLib/host/bbchip_id.h"
#include "System/file.h"
#include "System/text.h"

namespace burnkit {
namespace {

std::mutex folder_lock;

std::string& ChosenFolder() {
  static std::string& folder = *new std::string;
  return folder;
}

std::string PathOf(const char* file) {
  const std::lock_guard lock(folder_lock);
  return (ChosenFolder().empty() ? sys::ProgramFolder() : ChosenFolder()) + file;
}

bool IsHex(std::string_view text) { return text.starts_with("0x") || text.starts_with("0X"); }

// The number with which the text begins, which is taken off it.
std::optional<uint32_t> TakeNumber(std::string_view* text) {
  const bool is_hex = IsHex(*text);
  uint32_t value = 0;
  const auto [stop, error] = std::from_chars(text->data() + (is_hex ? 2 : 0),
                                             text->data() + text->size(), value, is_hex ? 16 : 10);
  if (error != std::errc()) return std::nullopt;
  text->remove_prefix(stop - text->data());
  return value;
}

std::optional<uint32_t> LeadingNumber(std::string_view text) { return TakeNumber(&text); }

// Half of a word must not reach a fuse.
std::optional<uint32_t> WholeHexNumber(std::string_view text) {
  const std::optional<uint32_t> value = IsHex(text) ? TakeNumber(&text) : std::nullopt;
  return text.empty() ? value : std::nullopt;
}

constexpr std::string_view kGroupKeys[] = {"WriteOption", "ReadOption", "VerifyOption",
                                           "DebugOption", "ExtraOption"};
constexpr std::string_view kVCore = "vCore";  // how the voltages of the core's rails begin

using enum EfuseOption::Group;
struct Option {
  std::string_view name;
  std::initializer_list<EfuseOption::Group> groups;  // in which it counts
};
// One that is missing here is never checked, and passes for a register among those of ExtraOption.
constexpr Option kOptions[] = {
    {"fSource", {kWriteOption, kReadOption}},
    {"vIO18", {kWriteOption, kReadOption}},
    {kVCore, {kWriteOption, kReadOption}},
    {"vCore2", {kWriteOption, kReadOption, kVerifyOption}},
    {"vCore_PDN", {kWriteOption, kReadOption}},
    {"EnableECC", {kWriteOption}},
    {"FlipECC", {kVerifyOption}},
    {"LockVoltage", {kDebugOption}},
    {"AllowEmptyWrite", {kDebugOption}},
    {"IgnoreBrokenMark", {kDebugOption}},
};
constexpr Option kVerifyPass = {"vCore0", {kVerifyOption}};  // vCore1, vCore2_0, and so on

// Null for what is none.
const Option* FindOption(std::string_view key) {
  const Option* const found = std::ranges::find(kOptions, key, &Option::name);
  if (found != std::end(kOptions)) return found;
  return key.starts_with(kVCore) ? &kVerifyPass : nullptr;
}

std::string ChipSection(uint32_t model) { return sys::Format("EFUSE_%04u", model); }

}  // namespace

EfuseOption::EfuseOption(uint32_t model)
    : m_chip_section(ChipSection(model)),
      m_brom_ini(PathOf("brom.ini")),
      m_option_ini(PathOf("option.ini")) {}

void EfuseOption::UseFolder(std::string folder) {
  const std::lock_guard lock(folder_lock);
  ChosenFolder() = std::move(folder);
}

void EfuseOption::TellPlace() const {
  EfuseFuncTrace().Print("%s %s.",
                         m_brom_ini.IsFileExist() ? "The options are those of" : "There is no",
                         PathOf("brom.ini").c_str());
}

std::string EfuseOption::SectionOf(Group group) const {
  return m_brom_ini.GetValue(m_chip_section, kGroupKeys[group], "");
}

// The extra section without its remarks and options.
IniReader::KeyList EfuseOption::RegisterLines() const {
  const IniReader::KeyList* const all = m_brom_ini.FindSection(SectionOf(kExtraOption));
  IniReader::KeyList lines = all ? *all : IniReader::KeyList();
  std::erase_if(lines, [](const auto& line) {
    const std::string& key = line.first;
    return key.starts_with('#') || FindOption(key) || std::ranges::count(kGroupKeys, key) != 0;
  });
  return lines;
}

uint32_t EfuseOption::GetOption(Group group, const std::string& key, uint32_t default_value) const {
  return LeadingNumber(m_brom_ini.GetValue(SectionOf(group), key, "")).value_or(default_value);
}

std::optional<EfuseOption::Voltage> EfuseOption::GetVoltage(Group group,
                                                            const std::string& key) const {
  const std::string text = m_brom_ini.GetValue(SectionOf(group), key, "");
  const std::optional<uint32_t> number = LeadingNumber(text);
  if (!number) return std::nullopt;
  return Voltage{*number, text.ends_with('%')};
}

std::vector<EfuseOption::ExtraReg> EfuseOption::GetExtraRegs() const {
  std::vector<ExtraReg> registers;
  for (const auto& [key, text] : RegisterLines()) {
    const std::optional<uint32_t> address = WholeHexNumber(key), value = WholeHexNumber(text);
    if (!address || !value) {
      EfuseFuncTrace(TraceKind::kWarning).Print("The extra registers end at %s.", key.c_str());
      break;
    }
    registers.push_back({*address, *value});
  }
  return registers;
}

bool EfuseOption::IsBlownByBrom() const {
  return LeadingNumber(m_option_ini.GetValue("BLOWN", "brom", "")).value_or(0) != 0;
}

bool EfuseOption::IsChipVariant() const {
  return LeadingNumber(m_option_ini.GetValue("Efuse", "FixedPmic", "")).value_or(0) != 0;
}

// --- What is wrong with the options of a blow

namespace {

bool IsInOtherLetters(std::string_view written, std::string_view name) {
  return written != name && sys::EqualsIgnoringCase(written, name);
}

// Whether it would be an option or a group. Voltages of the core may go on, as "vcore2_1".
bool IsKeyInOtherLetters(std::string_view key) {
  const auto is_it = [&](std::string_view name) {
    return IsInOtherLetters(name.starts_with(kVCore) ? key.substr(0, name.size()) : key, name);
  };
  return std::ranges::any_of(kOptions, is_it, &Option::name) ||
         std::ranges::any_of(kGroupKeys, is_it);
}

std::string WrongLetters(const std::string& name) {
  return name + " counts as missing: capital letters matter.";
}

// Also for an empty value, which counts as missing.
bool IsWholeNumber(std::string_view text, std::string_view unit = "") {
  return text.empty() || (TakeNumber(&text) && (text.empty() || text == unit));
}

std::string NoNumber(const std::string& key) {
  return "The value of " + key + " is no whole number.";
}

// Also with a slip: no other option has such a name.
bool IsLikeEnableECC(std::string_view key) {
  const std::string name = sys::FoldCase(key);
  return name.starts_with('e') && name.find("ec") != name.npos;
}

// Whether the section's name has the number of another chip than `own`. A misspelt one hasn't, nor
// another name of the same chip, as [EFUSE_2620] in place of [EFUSE_2660].
bool IsOfOtherChip(const std::string& section, const std::string& own) {
  const size_t number = std::min(section.find_first_of("0123456789"), section.size());
  const BBChipID named =
      BBChipIDMap::FindByName("QX" + section.substr(number, section.find('_', number) - number));
  const EfuseChip* const chip = FindEfuseChip(EfuseTypeOf(named.m_bbchip_type));
  return named.IsKnown() && !(chip && ChipSection(chip->model) == own);
}

}  // namespace

std::optional<std::string> EfuseOption::FindTypo() const {
  // A link to a share that isn't mounted today is there, and can't be read.
  for (const char* const file : {"brom.ini", "option.ini"}) {
    const std::string path = PathOf(file);
    if (sys::MayExist(path) && !sys::CanAccess(path, true, false)) return path + " can't be read.";
  }
  for (const std::string& section : SectionsOfBlow()) {
    const auto is_meant = [&](const auto& other) { return IsInOtherLetters(other.first, section); };
    if (!m_brom_ini.FindSection(section) && std::ranges::any_of(m_brom_ini.sections(), is_meant)) {
      return WrongLetters(section);
    }
  }
  for (const auto& [section, word] : m_brom_ini.stray_words()) {
    if (IsOfBlow(section) || word.starts_with('[') || word.ends_with(']')) {
      return "The line of " + word + " is neither [SECTION], KEY = VALUE nor a remark.";
    }
  }
  for (const auto& [section, lines] : m_brom_ini.sections()) {
    for (const auto& [key, text] : lines) {
      if (const auto typo = TypoOf(section, key, text)) return typo;
    }
  }
  for (const auto& [key, text] : RegisterLines()) {
    if (!WholeHexNumber(key) || !WholeHexNumber(text)) {
      // Without the value, which may be a secret one.
      return "The line of " + key + " is neither an option nor 0xADDRESS = 0xVALUE.";
    }
  }
  for (const auto& [section, key] : {std::pair{"BLOWN", "brom"}, {"Efuse", "FixedPmic"}}) {
    if (!IsWholeNumber(m_option_ini.GetValue(section, key, "0"))) return NoNumber(key);
  }
  return std::nullopt;
}

std::optional<std::string> EfuseOption::TypoOf(const std::string& section, const std::string& key,
                                               const std::string& text) const {
  const bool is_of_blow = IsOfBlow(section);
  // The fuse that it forbids would burn if the blow didn't see it.
  if (IsLikeEnableECC(key) && LeadingNumber(text) == 0u && EnableECC() &&
      (is_of_blow || IsMeantForWriting(section))) {
    return key + "=" + text + " doesn't count in [" + section +
           "]: EnableECC does, in the first section that the WriteOption of [" + m_chip_section +
           "] names.";
  }
  if (!is_of_blow) return std::nullopt;
  if (IsKeyInOtherLetters(key)) return WrongLetters(key);
  if (IsLost(section, key)) return key + "=" + text + " doesn't count in [" + section + "].";
  const std::string_view unit = key.starts_with(kVCore) ? "%" : "";
  if (FindOption(key) && !IsWholeNumber(text, unit)) return NoNumber(key);
  return std::nullopt;
}

// Not that of ReadOption: a slip there does a blow no harm, and it may hold another chip's options.
std::vector<std::string> EfuseOption::SectionsOfBlow() const {
  std::vector<std::string> sections = {m_chip_section};
  for (const Group group : {kWriteOption, kVerifyOption, kDebugOption, kExtraOption}) {
    sections.push_back(SectionOf(group));
  }
  std::erase(sections, "");
  return sections;
}

bool EfuseOption::IsOfBlow(const std::string& section) const {
  return std::ranges::count(SectionsOfBlow(), section) != 0;
}

// Whether an option stands right under the chip, or among the extra registers, and belongs
// elsewhere. The other sections may have such leftovers.
bool EfuseOption::IsLost(const std::string& section, std::string_view key) const {
  if (section != m_chip_section && section != SectionOf(kExtraOption)) return false;
  const auto is_here = [&](Group group) { return SectionOf(group) == section; };
  const Option* const option = FindOption(key);
  return (option && std::ranges::none_of(option->groups, is_here)) ||
         (section != m_chip_section && std::ranges::count(kGroupKeys, key) != 0);
}

// Whether a slip keeps the blow from this section, which was to have its write options. That is so
// for [careful] with
//   [EFUSE_2660] WriteOpton = careful      a misspelt key
//   [EFUSE_266] WriteOption = careful      a misspelt chip
//   [EFUSE_2660] WriteOption = carefull    no such section, and nobody names [careful]
// and for [WriteOption], unless somebody names it or the chip's own options say EnableECC.
bool EfuseOption::IsMeantForWriting(const std::string& section) const {
  const std::string write_section = SectionOf(kWriteOption);
  const bool is_called_like_key = sys::EqualsIgnoringCase(section, kGroupKeys[kWriteOption]) &&
                                  m_brom_ini.GetValue(write_section, "EnableECC", "").empty();
  if (m_brom_ini.FindSection(write_section) && !is_called_like_key) return false;
  const bool has_own = m_brom_ini.FindSection(m_chip_section) != nullptr;
  bool is_named = false;
  for (const auto& [owner, lines] : m_brom_ini.sections()) {
    const bool is_own = has_own ? owner == m_chip_section : !IsOfOtherChip(owner, m_chip_section);
    for (const auto& [key, text] : lines) {
      if (text != section || key.starts_with('#')) continue;
      if (is_own && key.starts_with('W')) return true;  // WriteOption, or nearly
      is_named = true;
    }
  }
  return !is_named && (is_called_like_key || !write_section.empty());
}

}  // namespace burnkit
