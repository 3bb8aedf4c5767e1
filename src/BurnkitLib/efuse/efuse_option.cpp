#include "BurnkitLib/efuse/efuse_option.h"

#include <algorithm>
#include <charconv>
#include <mutex>
#include <tuple>

#include "BurnkitLib/efuse/efuse_chips.h"
#include "BurnkitLib/efuse/efuse_log.h"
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

bool IsWholeNumber(std::string_view text, std::string_view unit = "") {
  return TakeNumber(&text) && (text.empty() || text == unit);
}

// Half of a word must not reach a fuse.
std::optional<uint32_t> WholeHexNumber(std::string_view text) {
  const std::optional<uint32_t> value = IsHex(text) ? TakeNumber(&text) : std::nullopt;
  return text.empty() ? value : std::nullopt;
}

constexpr const char* kGroupKeys[] = {"WriteOption", "ReadOption", "VerifyOption", "DebugOption",
                                      "ExtraOption"};

using enum EfuseOption::Group;
enum ChipKind { kAnyChip, kWithEcc, kOneRail, kTwoRails };

// What a blow looks for. Later passes may have a vCore, too.
struct Option {
  EfuseOption::Group group;
  std::string_view name;
  std::string_view usual = "";  // when it is missing; empty for what the chip has
  ChipKind needed_by = kAnyChip;
};
constexpr Option kOptions[] = {
    {kWriteOption, "fSource"},
    {kWriteOption, "EnableECC", "1", kWithEcc},
    {kWriteOption, "vCore", "", kOneRail},
    {kWriteOption, "vCore2", "", kTwoRails},
    {kWriteOption, "vCore_PDN", "", kTwoRails},
    {kVerifyOption, "FlipECC", "0", kWithEcc},
    {kVerifyOption, "vCore0", "", kOneRail},
    {kVerifyOption, "vCore1", "", kOneRail},
    {kVerifyOption, "vCore2", "", kOneRail},
    {kVerifyOption, "vCore2_0", "", kTwoRails},
    {kVerifyOption, "vCore2_1", "", kTwoRails},
    {kVerifyOption, "vCore_PDN_0", "", kTwoRails},
    {kVerifyOption, "vCore_PDN_1", "", kTwoRails},
    {kDebugOption, "LockVoltage", "0"},
    {kDebugOption, "AllowEmptyWrite", "0"},
    {kDebugOption, "IgnoreBrokenMark", "0"},
};

bool IsNeeded(const Option& option, const EfuseChip& chip) {
  if (option.needed_by == kWithEcc) return chip.ecc_enable.mask != 0;
  return option.needed_by == kAnyChip || (option.needed_by == kTwoRails) == (chip.pdn_vcore != 0);
}

}  // namespace

EfuseOption::EfuseOption(uint32_t model)
    : m_section(sys::Format("EFUSE_%04u", model)),
      m_brom_ini(PathOf("brom.ini")),
      m_option_ini(PathOf("option.ini")) {}

void EfuseOption::UseFolder(std::string folder) {
  const std::lock_guard lock(folder_lock);
  ChosenFolder() = std::move(folder);
}

std::string EfuseOption::SectionOf(Group group) const {
  return m_brom_ini.GetValue(m_section, kGroupKeys[group], "");
}

const IniReader::KeyList& EfuseOption::LinesOf(Group group) const {
  static const IniReader::KeyList none;
  const IniReader::KeyList* const lines = m_brom_ini.FindSection(SectionOf(group));
  return lines ? *lines : none;
}

// Without comments, and without options that count in the same section.
IniReader::KeyList EfuseOption::RegisterLines() const {
  const std::string section = SectionOf(kExtraOption);
  const auto is_that_of = [&](Group group) { return SectionOf(group) == section; };
  const auto counts = [&](std::string_view key) {
    if (std::ranges::count(kGroupKeys, key) != 0) return section == m_section;
    // vIO18 is one that no chip here needs.
    if (key.starts_with("vCore") || key == "fSource" || key == "vIO18") {
      return is_that_of(kWriteOption) || is_that_of(kReadOption) || is_that_of(kVerifyOption);
    }
    const auto option = std::ranges::find(kOptions, key, &Option::name);
    return option != std::end(kOptions) && is_that_of(option->group);
  };
  IniReader::KeyList lines = LinesOf(kExtraOption);
  std::erase_if(
      lines, [&](const auto& line) { return line.first.starts_with('#') || counts(line.first); });
  return lines;
}

// What would change this blow if capital letters didn't matter. Others are let be: stations may
// have had them for years.
std::optional<std::string> EfuseOption::FindWrongLetters(const EfuseChip& chip) const {
  const auto meant_section = [&](Group group) {
    return m_brom_ini.GetValueInAnyLetters(m_section, kGroupKeys[group]);
  };
  for (const Option& option : kOptions) {
    if (!IsNeeded(option, chip)) continue;
    const std::string text = m_brom_ini.GetValue(SectionOf(option.group), option.name, "");
    const std::string meant =
        m_brom_ini.GetValueInAnyLetters(meant_section(option.group), option.name);
    if (text.empty() && !meant.empty() && meant != option.usual) return std::string(option.name);
  }
  const auto* const registers = m_brom_ini.FindSectionInAnyLetters(meant_section(kExtraOption));
  if (registers && registers != &LinesOf(kExtraOption)) {
    for (const auto& [key, text] : *registers) {
      if (IsHex(key)) return key;
    }
  }
  for (const auto& [section, key, is_needed] :
       {std::tuple{"BLOWN", "brom", chip.brom_may_supply}, {"Efuse", "FixedPmic", !chip.pmic}}) {
    const std::string text = m_option_ini.GetValue(section, key, "");
    const std::string meant = m_option_ini.GetValueInAnyLetters(section, key);
    if (is_needed && text.empty() && !meant.empty() && meant != "0") return key;
  }
  return std::nullopt;
}

std::optional<std::string> EfuseOption::FindTypo(const EfuseChip& chip) const {
  if (const auto key = FindWrongLetters(chip)) {
    return *key + " counts as missing: capital letters matter.";
  }
  const auto is_no_number = [](const std::string& key) {
    return "The value of " + key + " is no whole number.";
  };
  for (const Group group : {kWriteOption, kVerifyOption, kDebugOption}) {
    for (const auto& [key, text] : LinesOf(group)) {
      const bool is_vcore = key.starts_with("vCore");
      if (!is_vcore && std::ranges::count(kOptions, key, &Option::name) == 0) continue;
      if (!IsWholeNumber(text, is_vcore ? "%" : "")) return is_no_number(key);
    }
  }
  for (const auto& [key, text] : RegisterLines()) {
    if (!WholeHexNumber(key) || !WholeHexNumber(text)) return is_no_number(key);
  }
  for (const auto& [section, key] : {std::pair{"BLOWN", "brom"}, {"Efuse", "FixedPmic"}}) {
    if (!IsWholeNumber(m_option_ini.GetValue(section, key, "0"))) return is_no_number(key);
  }
  return std::nullopt;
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

}  // namespace burnkit
