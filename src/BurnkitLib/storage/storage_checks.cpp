#include "BurnkitLib/storage/storage_checks.h"

#include <algorithm>
#include <array>

#include "BurnkitLib/host/last_error.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/storage/nor_download.h"
#include "System/text.h"

namespace burnkit {
namespace {

struct Storage {
  uint32_t type;
  STATUS_E detected;
  uint64_t size;
};

// In the order in which they are looked for.
std::array<Storage, 4> FoundStorages(const DA_REPORT& report) {
  const uint64_t emmc_size = report.m_emmc_boot1_size + report.m_emmc_boot2_size +
                             report.m_emmc_rpmb_size + report.m_emmc_gp1_size +
                             report.m_emmc_gp2_size + report.m_emmc_gp3_size +
                             report.m_emmc_gp4_size + report.m_emmc_ua_size;
  return {{{HW_STORAGE_NOR, report.m_nor_ret, report.m_nor_flash_size},
           {HW_STORAGE_NAND, report.m_nand_ret, report.m_nand_flash_size},
           {HW_STORAGE_EMMC, report.m_emmc_ret, emmc_size},
           {HW_STORAGE_SDMMC, report.m_sdmmc_ret, report.m_sdmmc_ua_size}}};
}

// The image that reaches furthest. Reserved places at the end may lie beyond the storage.
const RomFile* FindLastImage(const Layout& layout, const std::vector<RomFile>& roms) {
  const auto last = std::find_if(roms.rbegin(), roms.rend(), [&](const RomFile& rom) {
    return layout.m_storage_type == HW_STORAGE_NOR || (layout.IsOnSdmmc() && rom.m_is_reserved) ||
           !rom.IsRsv();
  });
  return last == roms.rend() ? nullptr : &*last;
}

STATUS_E EndsInside(const Layout& layout, const std::vector<RomFile>& roms, uint64_t size) {
  const RomFile* const last = FindLastImage(layout, roms);
  if (!last) return S_DONE;
  const uint64_t length = last->m_enable ? GetRomFileRealLen(*last) : 0;
  FuncTrace().Print("m_name = %s, StorageSize=0X%016lX,u64LastImgEndAddr = 0X%016lX",
                    last->m_name.c_str(), size, last->m_begin_addr + length);
  if (length <= size && OffsetInStorage(layout, last->m_begin_addr) <= size - length) return S_DONE;
  return RefuseRom(S_NOT_ENOUGH_STORAGE_SPACE, *last,
                   sys::Format("0x%lx bytes at 0x%lx don't fit into the storage, which has 0x%lx.",
                               length, last->m_begin_addr, size));
}

}  // namespace

uint32_t GetTargetStorageType(uint32_t wanted, const DA_REPORT& report) {
  const auto storages = FoundStorages(report);
  const auto found = [](const Storage& storage) { return storage.detected == S_DONE; };
  for (const Storage& storage : storages) {
    if (storage.type == wanted && found(storage)) return wanted;
  }
  const auto first = std::ranges::find_if(storages, found);
  return first == storages.end() ? uint32_t{HW_STORAGE_NONE} : first->type;
}

STATUS_E DetectionResult(uint32_t storage_type, const DA_REPORT& report) {
  for (const Storage& storage : FoundStorages(report)) {
    if (storage.type == storage_type) return storage.detected;
  }
  return storage_type == HW_STORAGE_UFS ? S_DONE : S_DA_DEVICE_NOT_FOUND;
}

uint64_t GetStorageSize(const DA_REPORT& report, uint32_t storage_type, bool user_area_only) {
  if (storage_type == HW_STORAGE_EMMC && user_area_only) return report.m_emmc_ua_size;
  for (const Storage& storage : FoundStorages(report)) {
    if (storage.type == storage_type) return storage.size;
  }
  return 0;
}

// Leaves out only those bits that the first partition has, too: agents would write what lies behind
// the flash over its beginning. Boot loaders may have addresses of their own.
uint64_t OffsetInStorage(const Layout& layout, uint64_t address) {
  const auto first = std::ranges::find_if(
      layout.m_rom_list, [](uint32_t type) { return type != SV5_BL_BIN; }, &RomFile::m_rom_type);
  if (layout.m_storage_type != HW_STORAGE_NOR || first == layout.m_rom_list.end()) return address;
  return address & (kNorAddressBits | ~first->m_begin_addr);
}

STATUS_E IsStorageTypeMatch(const Layout& layout, const DA_REPORT& report) {
  if (DetectionResult(layout.m_storage_type, report) == S_DONE) return S_DONE;
  const std::string text = sys::Format(
      "Storage type mismatch!\nscatter storage type is \t%s\ntarget storage type is \t%s\n",
      HWStorageTypeToString(layout.m_storage_type),
      HWStorageTypeToString(GetTargetStorageType(layout.m_storage_type, report)));
  FuncTrace(TraceKind::kError).Print("%s", text.c_str());
  SetLastErrorMessage(text);
  return S_STORAGE_NOT_MATCH;
}

STATUS_E IsStorageSizeEnough(const Layout& layout, const DA_REPORT& report) {
  const uint64_t size = GetStorageSize(report, layout.m_storage_type, false);
  STATUS_E result = EndsInside(layout, layout.m_rom_list, size);
  for (const auto& [name, blocks] : layout.m_super_boost_map) {
    if (result == S_DONE) result = EndsInside(layout, blocks, size);
  }
  return result;
}

}  // namespace burnkit
