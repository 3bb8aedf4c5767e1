#include "BurnkitLib/images/dl_handle.h"

#include <algorithm>

#include "BurnkitLib/host/copy_text.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

constexpr uint32_t kLongestPacket = 51200;

}  // namespace

void UpdateRomInfoValueByRomFile(const RomFile& rom, size_t index, ROM_INFO* info) {
  CopyText(rom.m_name, info->name);
  info->region_addr = rom.m_region_addr;
  info->relative_addr = rom.m_is_relative_addr;
  info->begin_addr = rom.m_begin_addr;
  info->end_addr = rom.m_end_addr;
  CopyText(rom.m_flu.filepath(), info->filepath);
  info->filesize = rom.m_flu.length();
  info->index = static_cast<uint16_t>(index);
  info->rom_type = rom.m_rom_type;
  info->enable = rom.m_enable;
  info->is_download = rom.m_is_download;
  info->is_reserved = rom.m_is_reserved;
  info->operation_type = rom.m_operation_type;
  info->storage_part = rom.m_part_id;
  info->partition_size = rom.m_partition_size;
}

// Nothing can be loaded into a package: there "is_download" tells what will be written.
void DL_HANDLE::Describe(const RomFile& rom, size_t index, ROM_INFO* info) const {
  UpdateRomInfoValueByRomFile(rom, index, info);
  if (rom.m_fitted_addr) info->region_addr = info->begin_addr = *rom.m_fitted_addr;
  info->partition_size = rom.m_fitted_size.value_or(rom.m_partition_size);
  if (m_is_sci_dl) info->is_download = rom.m_enable;
}

STATUS_E DL_HANDLE::Rom_Unload(uint16_t index) {
  if (index >= m_rom_list.size()) return S_BKHND_ILLEGAL_INDEX;
  m_rom_list[index].m_flu.Unload();
  m_rom_list[index].m_end_addr = 0;
  m_rom_list[index].m_checksum = {};
  m_rom_list[index].m_bl_headers = {};
  return S_DONE;
}

void DL_HANDLE::Rom_UnloadAll() {
  for (size_t i = 0; i < m_rom_list.size(); ++i) Rom_Unload(static_cast<uint16_t>(i));
  m_bl_handle.Unload();
  m_bl_handle.UnloadExt();
}

STATUS_E DL_HANDLE::Rom_SetEnableAttr(uint16_t index, uint32_t enable) {
  if (index >= m_rom_list.size() + m_rsv_rom_list.size()) return S_BKHND_ILLEGAL_INDEX;
  RomFile& rom =
      index < m_rom_list.size() ? m_rom_list[index] : m_rsv_rom_list[index - m_rom_list.size()];
  rom.m_enable = enable == 1;
  if (index < m_rom_list.size()) DumpDebug(index);
  return S_DONE;
}

STATUS_E DL_HANDLE::Rom_SetEnableAttrByRomName(const char* name, uint32_t enable) {
  if (!name) return S_INVALID_ARGUMENTS;
  const std::optional<size_t> index = GetRomFileFromRomList(name);
  if (index) return Rom_SetEnableAttr(static_cast<uint16_t>(*index), enable);
  const auto group = m_super_boost_map.find(name);
  if (group == m_super_boost_map.end()) return S_ROM_INFO_NOT_FOUND;
  for (RomFile& block : group->second) block.m_enable = enable == 1;
  return S_DONE;
}

STATUS_E DL_HANDLE::Rom_GetInfo(uint16_t index, ROM_INFO* info) const {
  if (!info) return S_INVALID_ARGUMENTS;
  if (index >= m_rom_list.size()) return S_BKHND_ILLEGAL_INDEX;
  Describe(m_rom_list[index], index, info);
  return S_DONE;
}

STATUS_E DL_HANDLE::Rom_GetInfoAll(ROM_INFO* infos, uint16_t capacity) const {
  if (!infos || GetAllRomPartCount() > capacity) {
    FuncTrace(TraceKind::kError)
        .Print("p_rom_info(%p),layout total count is(%zu),max rom count is(%u)", infos,
               GetAllRomPartCount(), capacity);
    return S_INVALID_ARGUMENTS;
  }
  // An index is what the other functions take. They don't know super partitions, and a package's
  // order isn't theirs.
  const std::vector<const RomFile*> list = FullRomList();
  size_t super_index = m_rom_list.size() + m_rsv_rom_list.size();
  for (const RomFile* const rom : list) {
    const auto own = std::ranges::find(m_rom_list, rom, [](const RomFile& own) { return &own; });
    Describe(*rom, own != m_rom_list.end() ? own - m_rom_list.begin() : super_index++, infos++);
  }
  for (size_t i = 0; i < m_rsv_rom_list.size(); ++i) {
    Describe(m_rsv_rom_list[i], m_rom_list.size() + i, infos++);
  }
  return S_DONE;
}

STATUS_E DL_HANDLE::GetPlatformInfo(PlatformInfo* info) const {
  if (!info) return S_INVALID_ARGUMENTS;
  const std::string storage = HWStorageTypeToString(m_storage_type);
  CopyText(BBChipTypeToName(m_bbchip_type), info->m_szBBChipType);
  CopyText(storage.substr(storage.rfind('_') + 1), info->m_szStorageType);
  info->m_bbchip_type = m_bbchip_type;
  info->m_storage_type = m_storage_type;
  return S_DONE;
}

STATUS_E DL_HANDLE::GetScatterInfo(ScatterInfo* info) const {
  if (!info) return S_INVALID_ARGUMENTS;
  const GeneralSetting& setting = m_general_setting;
  CopyText(setting.general, info->general);
  CopyText(setting.config_version, info->config_version);
  CopyText(setting.platform, info->platform);
  CopyText(setting.project, info->project);
  CopyText(setting.storage, info->storage);
  CopyText(setting.boot_channel, info->boot_channel);
  info->block_size = setting.block_size;
  info->modem_check = setting.modem_check;
  CopyText(setting.modem, info->modem);
  info->skip_pmt_operate = setting.skip_pmt_operate;
  info->reserved = 0;
  return S_DONE;
}

STATUS_E DL_HANDLE::ImgTypeTblEntryAdd(const char* name, int rom_type) {
  if (!name) return S_INVALID_ARGUMENTS;
  m_img_type_tbl.emplace_back(name, rom_type);
  return S_DONE;
}

void DL_HANDLE::ImgTypeTblEntryList() const {
  for (size_t i = 0; i < m_img_type_tbl.size(); ++i) {
    const auto& [name, type] = m_img_type_tbl[i];
    FuncTrace().Print("[%zu]: name = %s, type = %d", i, name.c_str(), type);
  }
}

STATUS_E DL_HANDLE::SetPacketLength(uint16_t length) {
  if (length == 0) return S_INVALID_ARGUMENTS;
  m_packet_length = (std::min<uint32_t>(length, kLongestPacket) + 255) / 256 * 256;
  FuncTrace().Print("m_packet_length=%u <-- length(%u).", m_packet_length, length);
  return S_DONE;
}

void DL_HANDLE::SetCallback(const FileCallbacks& callbacks) {
  m_callbacks = callbacks;
  for (RomFile& rom : m_rom_list) rom.m_flu.SetCallback(callbacks);
  for (auto& [name, blocks] : m_super_boost_map) {
    for (RomFile& block : blocks) block.m_flu.SetCallback(callbacks);
  }
  m_bl_handle.SetCallback(callbacks);
}

void DL_HANDLE::SetConnection(std::weak_ptr<BURNKIT_API_HANDLE> connection) {
  const std::lock_guard guard(m_connection_lock);
  m_bk_handle = std::move(connection);
}

std::shared_ptr<BURNKIT_API_HANDLE> DL_HANDLE::GetConnection() const {
  const std::lock_guard guard(m_connection_lock);
  return m_bk_handle.lock();
}

void DL_HANDLE::DumpDebug() const {
  VelkTrace().Print("===================== DL_HANDLE(%p)::DumpDebug() =====================", this);
  for (size_t i = 0; i < m_rom_list.size(); ++i) DumpDebug(i);
  VelkTrace().Print("==========================================================================");
}

void DL_HANDLE::DumpDebug(size_t index) const {
  const RomFile& rom = m_rom_list[index];
  const FileLoadUnit& file = rom.m_flu;
  VelkTrace().Print(
      "DL_HANDLE(%p): [%zu]: %-14s,%s0x%016lX = (0x%016lX->0x%016lX), m_enable(%s), m_buf(%p), "
      "IsDLByPkg(%s), m_len(0x%016lX)=%lu, file(\"%s\").",
      this, index, rom.m_name.c_str(), rom.m_is_relative_addr ? "(+)" : "   ", rom.m_region_addr,
      rom.m_begin_addr, rom.m_end_addr, rom.m_enable ? "TRUE " : "FALSE", file.buffer().data(),
      file.IsDLByPkg() ? "true" : "false", file.length(), file.length(), file.filepath().c_str());
}

}  // namespace burnkit
