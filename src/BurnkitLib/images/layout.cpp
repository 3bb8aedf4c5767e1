#include "BurnkitLib/images/layout.h"

#include <algorithm>
#include <array>

#include "BurnkitLib/host/last_error.h"
#include "BurnkitLib/host/trace.h"
#include "System/text.h"

namespace burnkit {
namespace {

constexpr char kOTPArea[] = "__NODL_RSV_OTP";

template <class Predicate>
std::vector<size_t> EnabledWhere(const std::vector<RomFile>& roms, Predicate is_wanted) {
  std::vector<size_t> images;
  for (size_t i = 0; i < roms.size(); ++i) {
    if (roms[i].m_enable && is_wanted(roms[i].m_rom_type)) images.push_back(i);
  }
  return images;
}

template <class Predicate>
std::optional<size_t> FirstNamed(const std::vector<RomFile>& roms, Predicate is_wanted) {
  const auto rom = std::ranges::find_if(roms, is_wanted, &RomFile::m_name);
  return rom == roms.end() ? std::nullopt : std::optional<size_t>(rom - roms.begin());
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

STATUS_E RefuseLayout(STATUS_E status, const std::string& message) {
  FuncTrace(TraceKind::kError).Print("%s", message.c_str());
  SetLastErrorMessage(message);
  return status;
}

STATUS_E RefuseLine(size_t line, const std::string& reason) {
  return RefuseLayout(S_DL_SCAT_INCORRECT_FORMAT,
                      sys::Format("Line %zu of the layout file: %s", line, reason.c_str()));
}

STATUS_E RefuseRom(STATUS_E status, const RomFile& rom, const std::string& reason) {
  return RefuseLayout(status, "ROM(" + rom.m_name + "): " + reason);
}

void CLockAllImageFiles(Layout* layout) {
  std::map<std::string, std::shared_ptr<Iv_FileMgr>> files;  // a package is opened once
  const auto lock = [&](FileLoadUnit& unit) {
    if (!unit.IsDLByPkg()) return;
    std::shared_ptr<Iv_FileMgr>& file = files[unit.filepath()];
    if (!file) file = CreateFileMgr(unit.filepath(), unit.callbacks());
    unit.KeepOpen(file);
  };
  for (RomFile& rom : layout->m_rom_list) {
    if (rom.m_enable) lock(rom.m_flu);
  }
  for (auto& [name, blocks] : layout->m_super_boost_map) {
    for (RomFile& block : blocks) lock(block.m_flu);
  }
  FuncTrace().Print("Lock All bin images file in DL stage");
}

void Layout::AddPartition(RomFile rom) {
  if (rom.m_is_reserved) {
    m_rsv_rom_list.push_back(std::move(rom));
    return;
  }
  if (rom.IsPreloader()) m_preloader_index = m_rom_list.size();
  if (rom.m_rom_type == FTL20_IMG) {
    m_has_ftl20_img = true;
    m_ftl20_img_begin_addr = rom.m_begin_addr;
  }
  m_rom_list.push_back(std::move(rom));
}

std::vector<size_t> Layout::OrdinaryImages() const {
  return EnabledWhere(m_rom_list,
                      [](uint32_t type) { return type != SV5_BL_BIN && type != MBR_BIN; });
}

std::vector<size_t> Layout::FlashImages() const {
  return EnabledWhere(m_rom_list, [](uint32_t type) { return type != SV5_BL_BIN; });
}

std::vector<size_t> Layout::EnabledImages(uint32_t rom_type) const {
  return EnabledWhere(m_rom_list, [&](uint32_t type) { return type == rom_type; });
}

std::vector<std::span<const RomFile>> Layout::EnabledSuperPartitions() const {
  std::vector<std::span<const RomFile>> partitions;
  for (const auto& [name, blocks] : m_super_boost_map) {
    if (blocks.front().m_enable) partitions.emplace_back(blocks);
  }
  return partitions;
}

uint64_t Layout::OrdinaryLength() const {
  uint64_t length = 0;
  for (const size_t index : OrdinaryImages()) length += m_rom_list[index].m_flu.length();
  return length;
}

uint64_t Layout::SuperLength() const {
  uint64_t length = 0;
  for (const std::span<const RomFile> blocks : EnabledSuperPartitions()) {
    for (const RomFile& block : blocks) length += block.m_flu.length();
  }
  return length;
}

std::vector<const RomFile*> Layout::FullRomList() const {
  std::vector<const RomFile*> list;
  for (const RomFile& rom : m_rom_list) list.push_back(&rom);
  for (const auto& [name, blocks] : m_super_boost_map) list.push_back(&blocks.front());
  if (m_is_sci_dl) std::ranges::stable_sort(list, {}, &RomFile::m_begin_addr);
  return list;
}

bool Layout::BeginsAnotherPart(size_t index) const {
  const uint32_t part = m_rom_list[index].m_part_id;
  const uint32_t before = index == 0 ? uint32_t{EMMC_PART_BOOT1} : m_rom_list[index - 1].m_part_id;
  return part >= EMMC_PART_BOOT1 && part <= EMMC_PART_USER && part != before;
}

std::optional<size_t> Layout::GetRomFileFromRomList(std::string_view name) const {
  return FirstNamed(m_rom_list, [&](const std::string& own) { return own == name; });
}

std::optional<size_t> Layout::GetRomIndexByName(std::string_view beginning) const {
  if (beginning.empty()) return std::nullopt;
  return FirstNamed(m_rom_list, [&](const std::string& own) { return own.starts_with(beginning); });
}

void Layout::SetOTPSize(uint64_t size) {
  m_otp_block_num = size;
  const auto area = std::find_if(m_rom_list.rbegin(), m_rom_list.rend(), [](const RomFile& rom) {
    return rom.m_name.find(kOTPArea) != std::string::npos;
  });
  if (area != m_rom_list.rend()) area->m_region_addr = area->m_begin_addr = size;
}

bool Layout::IsSkipTheScatterRegionInit(const std::string& name, uint64_t start, uint32_t index) {
  const auto has = [&](const char* part) { return name.find(part) != std::string::npos; };
  const FuncTrace trace;
  if (has("__HIDDEN_")) return true;
  if (has("BMTPOOL")) {
    trace.Print("[%u]: %s is bmt size 0X%016lX ", index, name.c_str(), start);
    m_bmt_size_info.block_count = start & 0xFFFF;
    return true;
  }
  if (!has("_RSV") && !HasReservedMarker(start)) return false;
  trace.Print("[%u]: %s is _RSV size 0X%016lX ", index, name.c_str(), start);
  if (has(kOTPArea)) {
    trace.Print("[%u]: %s is otp size 0x%016lX ", index, name.c_str(), start);
    m_otp_block_num = start;
  }
  return true;
}

bool Layout::IsNewCombo() const { return m_general_setting.config_version > kLastLinearVersion; }

bool Layout::IsNewEMMCLayout() const {
  return IsNewCombo() && sys::EqualsIgnoringCase(m_general_setting.storage, "EMMC");
}

bool Layout::IsGPTLayout() const {
  const std::vector<RomFile>& list = m_is_sci_dl ? m_sci_rom_list : m_rsv_rom_list;
  return !list.empty() && sys::EqualsIgnoringCase(list.back().m_name, "SGPT");
}

}  // namespace burnkit
