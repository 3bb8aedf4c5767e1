#include "BurnkitLib/images/da_entry.h"

#include <algorithm>
#include <set>

#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

constexpr char kIdentifier[] = "QBT_DOWNLOAD_AGENT";
constexpr uint64_t kHeaderSize = 108;
constexpr uint16_t kMostRegions = 9;

// What the two versions of the file differ in.
struct RecordLayout {
  const char* name;  // for the log
  uint32_t info_ver;
  uint64_t size;
  uint64_t hw_ver, sw_ver, entry_region_index, load_regions_count, load_regions;  // offsets
  DASection sections[3];  // of the first regions
};
constexpr RecordLayout kLayouts[] = {
    {"DAEntryV3",
     3,
     216,
     4,
     6,
     12,
     14,
     16,
     {DA_SECTION_EPP, DA_SECTION_DA_INIT, DA_SECTION_NAND_TABLE}},
    {"DAEntryV4",
     4,
     220,
     6,
     8,
     16,
     18,
     20,
     {DA_SECTION_EPP, DA_SECTION_DA_INIT, DA_SECTION_DA_LOOP}},
};

const RecordLayout* FindLayout(uint32_t info_ver) {
  const auto* const layout =
      std::find_if(std::begin(kLayouts), std::end(kLayouts),
                   [&](const RecordLayout& candidate) { return candidate.info_ver == info_ver; });
  return layout == std::end(kLayouts) ? nullptr : layout;
}

// False when the record isn't sound.
bool ReadEntry(ByteReader& file, uint64_t record, const RecordLayout& layout, DAEntry* entry) {
  entry->m_info_ver = layout.info_ver;
  entry->m_magic = file.U16(record);
  entry->m_bbchip_hw_code = file.U16(record + 2);
  if (layout.info_ver > 3) entry->m_bbchip_hw_sub_code = file.U16(record + 4);
  entry->m_bbchip_hw_ver = file.U16(record + layout.hw_ver);
  entry->m_bbchip_sw_ver = file.U16(record + layout.sw_ver);
  entry->m_entry_region_index = file.U16(record + layout.entry_region_index);
  const uint16_t count = file.U16(record + layout.load_regions_count);
  const VelkTrace trace(TraceKind::kDebug);
  trace.Print("%s::Validation(): DA(0x%x): m_load_regions_count(%u).", layout.name,
              entry->m_bbchip_hw_code, count);
  if (count == 0 || count > kMostRegions) return false;
  for (uint16_t i = 0; i < count; ++i) {
    const uint64_t place = record + layout.load_regions + 20 * i;
    DALoadRegion region;
    const uint32_t length = file.U32(place + 4);
    region.m_buf = file.Bytes(file.U32(place), length);
    region.m_start_addr = file.U32(place + 8);
    region.m_sig_offset = file.U32(place + 12);
    region.m_sig_len = file.U32(place + 16);
    trace.Print(
        "%s::LoadRegionValidation(): m_len(%u), m_start_addr(%u), m_sig_offse(%u), m_sig_len(%u)",
        layout.name, length, region.m_start_addr, region.m_sig_offset, region.m_sig_len);
    if (uint64_t{region.m_sig_offset} + region.m_sig_len > region.m_buf.size()) return false;
    entry->m_regions.push_back(region);
  }
  return file.ok();
}

// Of several versions the chip's own, else the next newer one of its series, else 0.
uint16_t CompareKeys(const std::set<uint16_t>& versions, uint16_t sw_ver) {
  if (versions.contains(sw_ver)) return sw_ver;
  const auto newer = versions.upper_bound(sw_ver);
  const uint16_t version = newer != versions.end() && *newer - sw_ver <= 0xFF ? *newer : 0;
  FuncTrace().Print("sw_ver (0x%x) is mapped to (0x%x).", sw_ver, version);
  return version;
}

// A chip's only agent serves all its versions.
uint16_t CompareSingleKey(uint16_t version, uint16_t sw_ver) {
  if (version != sw_ver) FuncTrace().Print("sw_ver(0x%x) is mapped to (0x%x)", sw_ver, version);
  return version;
}

}  // namespace

const char* GetDASectionName(uint32_t section) {
  constexpr const char* kNames[] = {"DA_SECTION_EPP", "DA_SECTION_DA_INIT", "DA_SECTION_DA_LOOP",
                                    "DA_SECTION_NAND_TABLE", "DA_SECTION_END"};
  return section < std::size(kNames) ? kNames[section] : "??";
}

uint16_t RemapBBChipHwCode(uint16_t hw_code) {
  switch (hw_code) {
    case 0x9310:
    case 0x9311:
    case 0x2830:
      return 0x2770;
    case 0x3190:
    case 0x3200:
      return 0x3390;
    case 0x9300:
    case 0x9301:
      return 0x3280;
    default:
      return hw_code;
  }
}

STATUS_E DAEntry::QueryDALoadRegion(DASection section, DALoadRegion* region) const {
  const RecordLayout* const layout = FindLayout(m_info_ver);
  for (size_t i = 0; i < std::min<size_t>(m_regions.size(), 3); ++i) {
    if ((layout ? layout->sections[i] : DA_SECTION_DA_INIT) != section) continue;
    *region = m_regions[i];
    return S_DONE;
  }
  FuncTrace(TraceKind::kError).Print("Get DA load region failed! %s", GetDASectionName(section));
  return S_INVALID_DA_FILE;
}

void DAEntry::Dump() const {
  FuncTrace().Print("m_magic(0x%x), m_entry_region_index(0x%x).", m_magic, m_entry_region_index);
  FuncTrace().Print("m_bbchip_hw_code(0x%x), m_bbchip_hw_ver(0x%x), m_bbchip_sw_ver(0x%x).",
                    m_bbchip_hw_code, m_bbchip_hw_ver, m_bbchip_sw_ver);
  if (m_info_ver > 3) FuncTrace().Print("m_bbchip_hw_sub_code(0x%x),", m_bbchip_hw_sub_code);
}

STATUS_E DAEntrySet::Parse(std::span<const uint8_t> file) {
  *this = {};
  ByteReader reader(file);
  m_da_identifier = reader.Text(0, 32);
  m_da_description = reader.Text(32, 64);
  m_info_ver = reader.U32(96);
  m_info_magic = reader.U32(100);
  const uint32_t count = reader.U32(104);
  FuncTrace().Print(
      "m_da_identifier(%s), m_da_description(%s), m_info_ver(0x%x), m_info_magic(0x%x).",
      m_da_identifier.c_str(), m_da_description.c_str(), m_info_ver, m_info_magic);
  FuncTrace().Print("m_da_count(%u).", count);
  const RecordLayout* const layout = FindLayout(m_info_ver);
  if (!reader.ok() || m_da_identifier != kIdentifier || !layout ||
      (m_info_magic != kInfoMagic && m_info_magic != kNewInfoMagic)) {
    return S_INVALID_DA_FILE;
  }
  for (uint32_t i = 0; i < count; ++i) {
    DAEntry entry;
    if (!ReadEntry(reader, kHeaderSize + i * layout->size, *layout, &entry)) {
      FuncTrace(TraceKind::kError).Print("DA[%u] isn't valid", i);
      return S_INVALID_DA_FILE;
    }
    m_entries.push_back(std::move(entry));
  }
  for (const DAEntry& entry : m_entries) entry.Dump();
  return S_DONE;
}

void DAEntrySet::ParseRaw(std::span<const uint8_t> agent, uint32_t start_addr) {
  *this = {};
  DAEntry entry;
  entry.m_magic = 0xDADA;
  entry.m_regions.push_back({agent, start_addr, 0, 0});
  m_entries.push_back(std::move(entry));
}

const DAEntry* DAEntrySet::GetDAEntry(uint16_t hw_code, uint16_t sw_ver) const {
  if (m_info_ver == 0) return m_entries.empty() ? nullptr : &m_entries[0];
  hw_code = RemapBBChipHwCode(hw_code);
  std::set<uint16_t> versions;
  for (const DAEntry& entry : m_entries) {
    if (entry.m_bbchip_hw_code == hw_code) versions.insert(entry.m_bbchip_sw_ver);
  }
  if (versions.empty()) {
    FuncTrace(TraceKind::kError)
        .Print("hw_code(0x%x),sw_ver(0x%x) is not in the da entry list", hw_code, sw_ver);
    return nullptr;
  }
  const uint16_t version = versions.size() == 1 ? CompareSingleKey(*versions.begin(), sw_ver)
                                                : CompareKeys(versions, sw_ver);
  FuncTrace().Print("DA entry key(%x%x).", hw_code, version);
  const auto found = std::ranges::find_if(m_entries, [&](const DAEntry& entry) {
    return entry.m_bbchip_hw_code == hw_code && entry.m_bbchip_sw_ver == version;
  });
  return found == m_entries.end() ? nullptr : &*found;
}

}  // namespace burnkit
