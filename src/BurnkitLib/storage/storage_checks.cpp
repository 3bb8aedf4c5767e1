#include "BurnkitLib/storage/storage_checks.h"

#include <algorithm>
#include <array>

#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/last_error.h"
#include "BurnkitLib/host/trace.h"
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

// What the image takes on the storage. A sparse image is longer there than its file.
uint64_t GetRomFileRealLen(const RomFile& rom) {
  std::array<uint8_t, 28> head{};
  if (!rom.m_flu.GetDLFileContentByOffset(0, head)) return rom.m_flu.length();
  ByteReader reader(head);
  if (reader.U32(0) != kSparseMagic) return rom.m_flu.length();
  return uint64_t{reader.U32(12)} * reader.U32(16);
}

// The image that reaches furthest. Reserved places at the end may lie beyond the storage.
const RomFile* FindLastImage(const Layout& layout) {
  const bool is_emmc =
      layout.m_storage_type == HW_STORAGE_EMMC || layout.m_storage_type == HW_STORAGE_SDMMC;
  const auto last =
      std::find_if(layout.m_rom_list.rbegin(), layout.m_rom_list.rend(), [&](const RomFile& rom) {
        return layout.m_storage_type == HW_STORAGE_NOR || (is_emmc && rom.m_is_reserved) ||
               !rom.IsRsv();
      });
  return last == layout.m_rom_list.rend() ? nullptr : &*last;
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
  uint64_t size = 0;
  for (const Storage& storage : FoundStorages(report)) {
    if (storage.type == layout.m_storage_type) size = storage.size;
  }
  const RomFile* const last = FindLastImage(layout);
  if (!last) return S_DONE;
  const uint64_t length = last->m_enable ? GetRomFileRealLen(*last) : 0;
  FuncTrace().Print("m_name = %s, StorageSize=0X%016lX,u64LastImgEndAddr = 0X%016lX",
                    last->m_name.c_str(), size, last->m_begin_addr + length);
  const bool fits = length <= size && last->m_begin_addr <= size - length;
  return fits ? S_DONE : S_NOT_ENOUGH_STORAGE_SPACE;
}

}  // namespace burnkit
