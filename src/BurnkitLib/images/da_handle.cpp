#include "BurnkitLib/images/da_handle.h"

#include <algorithm>
#include <iterator>

#include "BurnkitLib/host/copy_text.h"
#include "BurnkitLib/host/trace.h"
#include "System/file.h"
#include "System/system.h"
#include "System/text.h"

namespace burnkit {
namespace {

constexpr size_t kPrefixSize = 128;  // that some files have before the agents
constexpr size_t kShortestHeader = 105;

// As the file is now, so that a caller can show what has replaced the one that was loaded.
std::string DateOf(const std::string& path) {
  const auto written = sys::FileWriteTime(path);
  if (!written) return "";
  const sys::SystemTime local = sys::LocalTime(*written);
  return sys::Format("%02d/%02d/%02d %02d:%02d:%02d", local.year, local.month, local.day,
                     local.hour, local.minute, local.second);
}

}  // namespace

STATUS_E DA_HANDLE::Load(const char* da_filepath, bool da_validation, bool skip_header) {
  FileLoadUnit file = m_flu.Fresh();
  const STATUS_E result = file.Load(da_filepath ? da_filepath : "", nullptr);
  return result == S_DONE ? Take(file, da_validation, skip_header) : result;
}

STATUS_E DA_HANDLE::LoadBuf(std::span<const uint8_t> da_buf, bool da_validation, bool skip_header) {
  FileLoadUnit file = m_flu.Fresh();
  file.LoadBuf(da_buf);
  return Take(file, da_validation, skip_header);
}

STATUS_E DA_HANDLE::Take(const FileLoadUnit& file, bool da_validation, bool skip_header) {
  const std::span<const uint8_t> bytes = file.buffer();  // empty when the file is too large
  if (!bytes.data() || bytes.empty()) {
    FuncTrace(TraceKind::kError).Print("da_buf(%p),uDaBufLen(%zu).", bytes.data(), bytes.size());
    return S_INVALID_ARGUMENTS;
  }
  if (!da_validation) {
    VelkTrace(TraceKind::kWarning).Print("DA_HANDLE(%p):Load(): DA validation is bypassed. ", this);
  }
  const auto content = bytes.subspan(skip_header ? std::min(kPrefixSize, bytes.size()) : 0);
  DAEntrySet agents;
  const STATUS_E result =
      content.size() < kShortestHeader ? S_BUF_SIZE_TOO_SMALL : agents.Parse(content);
  if (result != S_DONE && da_validation) {
    VelkTrace(TraceKind::kWarning)
        .Print("DA_HANDLE(%p):Load(): Invalid DA, %s(%d)! ", this, StatusToString(result), result);
    return S_INVALID_DA_FILE;
  }
  if (result != S_DONE) agents.ParseRaw(bytes, m_default_start_addr);
  m_flu = file;
  m_da_entry_set = std::move(agents);
  m_is_new_da_magic = m_da_entry_set.m_info_magic == DAEntrySet::kNewInfoMagic;
  Dump();
  return result;
}

void DA_HANDLE::SetDefaultStartAddr(uint32_t address) {
  m_default_start_addr = address;
  VelkTrace().Print("DA_HANDLE(%p): DA(\"%s\"): set m_default_start_addr(0x%08X)! ", this,
                    m_flu.filepath().c_str(), address);
}

void DA_HANDLE::Unload() {
  m_flu.Unload();
  m_da_entry_set = {};
  m_is_new_da_magic = false;
}

STATUS_E DA_HANDLE::IsReady(DA_INFO* info, bool check_if_updated) const {
  if (m_flu.filepath().empty()) FuncTrace(TraceKind::kWarning).Print("DA file is NULL");
  if (m_da_entry_set.entries().empty()) return S_INVALID_DA_FILE;
  if (!check_if_updated || !m_flu.IsFileUpdated()) return S_DONE;
  VelkTrace(TraceKind::kWarning)
      .Print("DA_HANDLE(%p)::IsReady(): DA(\"%s\") has been updated!", this,
             m_flu.filepath().c_str());
  if (info) GetInfo(info);
  return S_BKHND_FILE_IS_UPDATED;
}

STATUS_E DA_HANDLE::GetInfo(DA_INFO* info) const {
  if (!info) return S_INVALID_ARGUMENTS;
  *info = {};
  const std::string& path = m_flu.filepath();
  CopyText(path, info->filepath);
  info->start_addr = m_default_start_addr;
  info->buf = m_flu.buffer().data();
  info->len = static_cast<uint32_t>(m_flu.buffer().size());
  const std::string& description = m_da_entry_set.m_da_description;
  const size_t version = description.rfind('v');
  if (version != std::string::npos) {
    CopyText(std::string_view(description).substr(version + 1), info->version);
  }
  if (!path.empty()) CopyText(DateOf(path), info->last_modified_date);
  info->load_from_buf = m_flu.IsLoaded() && path.empty();
  Dump();
  return S_DONE;
}

STATUS_E DA_HANDLE::ParseDA(DA_LOAD_REGIONS* regions, const DA_CHIP_ID& chip) const {
  if (!regions) return S_INVALID_ARGUMENTS;
  const DAEntry* const entry = m_da_entry_set.GetDAEntry(chip.hw_code, chip.sw_ver);
  if (!entry) {
    VelkTrace(TraceKind::kError).Print("DA_HANDLE(%p): SearchDA failed in ParseDA", this);
    return S_DA_HANDLE_IS_NOT_READY;
  }
  if (entry->m_regions.size() > std::size(regions->regions) ||
      entry->m_entry_region_index >= entry->m_regions.size()) {
    VelkTrace(TraceKind::kError).Print("DA_HANDLE(%p): DA region exceeds maximum", this);
    return S_DA_HANDLE_IS_NOT_READY;
  }
  *regions = {};
  regions->region_count = static_cast<uint32_t>(entry->m_regions.size());
  regions->entry_addr = entry->m_regions[entry->m_entry_region_index].m_start_addr;
  for (size_t i = 0; i < entry->m_regions.size(); ++i) {
    const DALoadRegion& region = entry->m_regions[i];
    regions->regions[i] = {region.m_start_addr, region.m_buf.data(),
                           static_cast<uint32_t>(region.m_buf.size())};
    VelkTrace().Print("DA_HANDLE(%p):da_load_region[%zu]", this, i);
    VelkTrace().Print("DA_HANDLE(%p):start_addr = %x", this, region.m_start_addr);
    VelkTrace().Print("DA_HANDLE(%p):m_buf      = %p", this, region.m_buf.data());
    VelkTrace().Print("DA_HANDLE(%p):m_len      = %zu", this, region.m_buf.size());
  }
  return S_DONE;
}

void DA_HANDLE::Dump() const {
  const std::vector<DAEntry>& entries = m_da_entry_set.entries();
  if (!BromDebug::Library().IsOn() || entries.empty()) return;
  const std::span<const uint8_t> file = m_flu.buffer();
  VelkTrace().Print(
      "DA_HANDLE(%p): DA(\"%s\"): m_header={ \"%s\", ver(%u) }, m_default_start_addr(0x%08X), "
      "m_flu.m_buf(%p), m_flu.m_len(0x%08zX)=%zu.",
      this, m_flu.filepath().c_str(), m_da_entry_set.m_da_description.c_str(),
      m_da_entry_set.m_info_ver, m_default_start_addr, file.data(), file.size(), file.size());
  for (size_t i = 0; i < entries.size(); ++i) {
    const DAEntry& entry = entries[i];
    VelkTrace().Print(
        "DA_HANDLE(%p):     DA[%zu]={ magic(0x%04X), hw_code(0x%04X), hw_ver(0x%04X), "
        "sw_ver(0x%04X), entry_region_index(%d) }.",
        this, i, entry.m_magic, entry.m_bbchip_hw_code, entry.m_bbchip_hw_ver,
        entry.m_bbchip_sw_ver, entry.m_entry_region_index);
    int index = 0;
    for (const auto& [bytes, start_addr, sig_offset, sig_len] : entry.m_regions) {
      VelkTrace().Print(
          "DA_HANDLE(%p):          -> LoadRegion[%d]={ m_buf(%p), m_len(0x%08zX)=%zu, "
          "m_start_addr(0x%08X), m_sig_offset(0x%08X)=%u, m_sig_len(0x%08X)=%u }.",
          this, index++, bytes.data(), bytes.size(), bytes.size(), start_addr, sig_offset,
          sig_offset, sig_len, sig_len);
    }
  }
}

}  // namespace burnkit
