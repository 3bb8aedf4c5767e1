#include "BurnkitLib/images/da_handle.h"

#include <algorithm>
#include <chrono>
#include <iterator>

#include "BurnkitLib/host/copy_text.h"
#include "BurnkitLib/host/trace.h"
#include "System/system.h"
#include "System/text.h"

namespace burnkit {
namespace {

constexpr size_t kPrefixSize = 128;  // that some files have before the agents

std::string DateOf(std::filesystem::file_time_type time) {
  const sys::SystemTime local = sys::LocalTime(
      std::chrono::time_point_cast<std::chrono::seconds>(std::chrono::file_clock::to_sys(time)));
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
  if (!da_buf.data() || da_buf.empty()) return S_INVALID_ARGUMENTS;
  FileLoadUnit file = m_flu.Fresh();
  file.LoadBuf(da_buf);
  return Take(file, da_validation, skip_header);
}

STATUS_E DA_HANDLE::Take(const FileLoadUnit& file, bool da_validation, bool skip_header) {
  const std::span<const uint8_t> bytes = file.buffer();  // empty when the file is too large
  DAEntrySet agents;
  const STATUS_E result =
      agents.Parse(skip_header ? bytes.subspan(std::min(kPrefixSize, bytes.size())) : bytes);
  if (result != S_DONE) {
    FuncTrace(TraceKind::kWarning).Print("Invalid DA, %s(%d)! ", StatusToString(result), result);
    if (da_validation || bytes.empty()) return S_INVALID_DA_FILE;
    agents.ParseRaw(bytes, m_default_start_addr);
  }
  m_flu = file;
  m_da_entry_set = std::move(agents);
  m_is_new_da_magic = m_da_entry_set.m_info_magic == DAEntrySet::kNewInfoMagic;
  Dump();
  return S_DONE;
}

void DA_HANDLE::Unload() {
  m_flu.Unload();
  m_da_entry_set = {};
  m_is_new_da_magic = false;
}

STATUS_E DA_HANDLE::IsReady(DA_INFO* info, bool check_if_updated) const {
  if (m_da_entry_set.entries().empty()) return S_INVALID_DA_FILE;
  if (!check_if_updated || !m_flu.IsFileUpdated()) return S_DONE;
  FuncTrace(TraceKind::kWarning).Print("DA(\"%s\") has been updated!", m_flu.filepath().c_str());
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
  if (!path.empty() && !IsRemoteFile(path)) {
    CopyText(DateOf(m_flu.timestamp()), info->last_modified_date);
  }
  info->load_from_buf = m_flu.IsLoaded() && path.empty();
  return S_DONE;
}

STATUS_E DA_HANDLE::ParseDA(DA_LOAD_REGIONS* regions, const DA_CHIP_ID& chip) const {
  if (!regions) return S_INVALID_ARGUMENTS;
  const DAEntry* const entry = m_da_entry_set.GetDAEntry(chip.hw_code, chip.sw_ver);
  if (!entry || entry->m_regions.size() > std::size(regions->regions) ||
      entry->m_entry_region_index >= entry->m_regions.size()) {
    return S_DA_HANDLE_IS_NOT_READY;
  }
  *regions = {};
  regions->region_count = static_cast<uint32_t>(entry->m_regions.size());
  regions->entry_addr = entry->m_regions[entry->m_entry_region_index].m_start_addr;
  for (size_t i = 0; i < entry->m_regions.size(); ++i) {
    const DALoadRegion& region = entry->m_regions[i];
    regions->regions[i] = {region.m_start_addr, region.m_buf.data(),
                           static_cast<uint32_t>(region.m_buf.size())};
  }
  return S_DONE;
}

void DA_HANDLE::Dump() const {
  if (!BromDebug::Library().IsOn()) return;
  VelkTrace().Print("DA_HANDLE(%p): DA(\"%s\"): m_header={ \"%s\", ver(%u) }", this,
                    m_flu.filepath().c_str(), m_da_entry_set.m_da_description.c_str(),
                    m_da_entry_set.m_info_ver);
  int index = 0;
  for (const DAEntry& entry : m_da_entry_set.entries()) {
    VelkTrace().Print(
        "    DA[%d]={ magic(0x%04X), hw_code(0x%04X), hw_ver(0x%04X), sw_ver(0x%04X) }", index++,
        entry.m_magic, entry.m_bbchip_hw_code, entry.m_bbchip_hw_ver, entry.m_bbchip_sw_ver);
    for (const DALoadRegion& region : entry.m_regions) {
      VelkTrace().Print(
          "         -> LoadRegion={ m_len(0x%08zX), m_start_addr(0x%08X), "
          "m_sig_offset(0x%08X), m_sig_len(0x%08X) }.",
          region.m_buf.size(), region.m_start_addr, region.m_sig_offset, region.m_sig_len);
    }
  }
}

}  // namespace burnkit
