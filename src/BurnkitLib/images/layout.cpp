#include "BurnkitLib/images/layout.h"

#include <algorithm>
#include <array>

#include "BurnkitLib/host/trace.h"
#include "System/text.h"

namespace burnkit {
namespace {

template <class Predicate>
std::vector<size_t> EnabledWhere(const std::vector<RomFile>& roms, Predicate is_wanted) {
  std::vector<size_t> images;
  for (size_t i = 0; i < roms.size(); ++i) {
    if (roms[i].m_enable && is_wanted(roms[i].m_rom_type)) images.push_back(i);
  }
  return images;
}

// The first lines, without their ends.
template <size_t count>
std::array<std::string_view, count> FirstLines(std::string_view text) {
  std::array<std::string_view, count> lines;
  for (std::string_view& line : lines) {
    const size_t end = std::min(text.find('\n'), text.size());
    line = text.substr(0, end);
    if (line.ends_with('\r')) line.remove_suffix(1);
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return lines;
}

bool IsConfigFile(std::string_view text) {
  return std::ranges::any_of(FirstLines<10>(text), [](std::string_view line) {
    return line.find("- general: QBT_PLATFORM_CFG") != std::string_view::npos;
  });
}

bool IsScatterFile(std::string_view text) {
  const auto lines = FirstLines<3>(text);
  return lines[1] == "{" && lines[2] == "}";
}

}  // namespace

LayoutFileType UpdateLayoutFileType(std::string_view text) {
  constexpr const char* kNames[] = {"LAYOUT_SCATTER_FILE", "LAYOUT_CONFIG_FILE",
                                    "LAYOUT_XML_SCATTER_FILE", "LAYOUT_UNKNWON_FILE"};
  const LayoutFileType type = IsConfigFile(text)    ? LAYOUT_CONFIG_FILE
                              : IsScatterFile(text) ? LAYOUT_SCATTER_FILE
                                                    : LAYOUT_UNKNWON_FILE;
  FuncTrace().Print("Layout file type(%s).", kNames[type]);
  return type;
}

std::vector<size_t> Layout::OrdinaryImages() const {
  return EnabledWhere(m_rom_list,
                      [](uint32_t type) { return type != SV5_BL_BIN && type != MBR_BIN; });
}

std::vector<size_t> Layout::EnabledImages(uint32_t rom_type) const {
  return EnabledWhere(m_rom_list, [&](uint32_t type) { return type == rom_type; });
}

bool Layout::IsNewCombo() const { return m_general_setting.config_version > kLastLinearVersion; }

bool Layout::IsNewEMMCLayout() const { return IsNewCombo() && m_general_setting.storage == "EMMC"; }

bool Layout::IsGPTLayout() const {
  return !m_rsv_rom_list.empty() && sys::EqualsIgnoringCase(m_rsv_rom_list.back().m_name, "SGPT");
}

}  // namespace burnkit
