#include "BurnkitLib/efuse/efuse_option.h"

#include <algorithm>
#include <charconv>
#include <mutex>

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

// The option that a key stands for, in whatever letters; empty for none. A pass's number may follow
// those of vCore.
std::string_view OptionOf(std::string_view key) {
  for (const std::string_view option : {"fSource", "vCore_PDN", "vCore", "EnableECC", "FlipECC",
                                        "LockVoltage", "AllowEmptyWrite", "IgnoreBrokenMark"}) {
    const size_t length = option.starts_with("vCore") ? option.size() : key.size();
    if (sys::EqualsIgnoringCase(key.substr(0, length), option)) return option;
  }
  return {};
}

// What may stand between the extra registers: comments, and the options of a group that shares
// their section. "vIO18" is one that no chip here needs.
bool IsNoRegister(std::string_view key) {
  return key.starts_with('#') || key == "vIO18" || !OptionOf(key).empty() ||
         std::ranges::count(kGroupKeys, key) != 0;
}

std::string CountsAsMissing(const std::string& name) {
  return name + " counts as missing: capital letters matter.";
}

std::string IsNoNumber(const std::string& key) {
  return "The value of " + key + " is no whole number.";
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

IniReader::KeyList EfuseOption::RegisterLines() const {
  IniReader::KeyList lines = LinesOf(kExtraOption);
  std::erase_if(lines, [](const auto& line) { return IsNoRegister(line.first); });
  return lines;
}

std::optional<std::string> EfuseOption::FindTypo() const {
  for (const Group group : {kWriteOption, kVerifyOption, kDebugOption, kExtraOption}) {
    auto name = m_brom_ini.FindInOtherLetters(m_section, kGroupKeys[group]);
    if (!name) name = m_brom_ini.FindInOtherLetters(SectionOf(group), "");
    if (name) return CountsAsMissing(*name);
  }
  for (const Group group : {kWriteOption, kVerifyOption, kDebugOption}) {
    for (const auto& [key, text] : LinesOf(group)) {
      const std::string_view option = OptionOf(key);
      if (!key.starts_with(option)) return CountsAsMissing(key);
      if (option.empty() || IsWholeNumber(text, option.starts_with("vCore") ? "%" : "")) continue;
      return IsNoNumber(key);
    }
  }
  for (const auto& [key, text] : RegisterLines()) {
    if (!WholeHexNumber(key) || !WholeHexNumber(text)) return IsNoNumber(key);
  }
  for (const auto& [section, key] : {std::pair{"BLOWN", "brom"}, {"Efuse", "FixedPmic"}}) {
    if (const auto name = m_option_ini.FindInOtherLetters(section, key))
      return CountsAsMissing(*name);
    if (!IsWholeNumber(m_option_ini.GetValue(section, key, "0"))) return IsNoNumber(key);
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
