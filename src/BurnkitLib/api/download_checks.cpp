#include "BurnkitLib/api/download_checks.h"

#include <algorithm>

#include "BurnkitLib/crypto/cipher_header.h"
#include "BurnkitLib/host/debugconf.h"
#include "BurnkitLib/images/signed_image.h"
#include "BurnkitLib/storage/fit_layout.h"
#include "BurnkitLib/storage/nand_download.h"
#include "BurnkitLib/storage/storage_checks.h"
#include "System/text.h"

namespace burnkit {

STATUS_E CheckStorage(Download& job) {
  FuncTrace().Print("burnkit handle local storage type(%s), dl handle storage type(%s)",
                    HWStorageTypeToString(job.ft.m_local_storage_type),
                    HWStorageTypeToString(job.layout.m_storage_type));
  // A text layout whose name tells no storage has this type.
  if (job.layout.m_storage_type == HW_STORAGE_NAND && !job.layout.m_names_storage) {
    job.layout.m_storage_type = job.ft.m_local_storage_type;
  }
  const STATUS_E result = IsStorageTypeMatch(job.layout, job.ft.m_da_report);
  if (result != S_DONE) FuncTrace(TraceKind::kError).Print("storage type mismatch");
  return result;
}

STATUS_E CheckSuperPartitions(Download& job) {
  if (job.layout.IsOnSdmmc() || job.layout.m_super_boost_map.empty()) return S_DONE;
  FuncTrace(TraceKind::kError)
      .Print("super boost partition write download don't support NAND flash.just for EMMC.");
  return S_INVALID_ARGUMENTS;
}

// A large image stays in its file, which may have gone since it was loaded or be cut short: its
// last byte shows that it is all there. A super partition's blocks are all in the package.
STATUS_E CheckFiles(Download& job) {
  std::vector<const RomFile*> images;
  for (const RomFile& rom : job.layout.m_rom_list) {
    if (rom.m_enable) images.push_back(&rom);
  }
  for (const auto& blocks : job.layout.EnabledSuperPartitions()) images.push_back(&blocks.back());
  for (const RomFile* const rom : images) {
    uint8_t last = 0;
    if (rom->m_flu.GetDLFileContentByOffset(rom->m_flu.length() - 1, {&last, 1})) continue;
    return RefuseRom(S_BKHND_FILE_LOAD_FAIL, *rom, "fail to read file " + rom->m_flu.filepath());
  }
  return S_DONE;
}

STATUS_E FitToStorage(Download& job) {
  const DA_REPORT& report = job.ft.m_da_report;
  STATUS_E result = IsStorageSizeEnough(job.layout, report);
  if (result == S_DONE) result = RegulatePTInfo(report, &job.layout, &job.table);
  if (result == S_DONE) result = CheckImagesFit(report, job.layout);
  if (result != S_DONE) FuncTrace(TraceKind::kError).Print("Storage Size is not enough: fail! ");
  return result;
}

STATUS_E CheckPlatform(Download& job) {
  const uint32_t wanted = job.layout.m_bbchip_type;
  const uint32_t found = job.ft.m_da_report.m_bbchip_type;
  if (IsTakenForSameChip(wanted, found)) return S_DONE;
  return RefuseLayout(
      S_INVALID_BBCHIP_TYPE,
      sys::Format("platform mismatch(BBChip type):PC load <->target(\"%s\" <> \"%s \" ).",
                  BBChipTypeToName(wanted), BBChipTypeToName(found)));
}

// Only a YAML layout tells the sizes, and can have them wrong. What isn't in the table may overlap.
static STATUS_E CheckSizes(const Download& job) {
  if (job.layout.m_layout_file_type != LAYOUT_CONFIG_FILE) return S_DONE;
  for (size_t i = 1; i < job.table.size(); ++i) {
    const RomFile& rom = job.table[i - 1];
    const RomFile& next = job.table[i];
    if (next.m_is_reserved) break;  // fitted to what is left
    if (rom.m_part_id != next.m_part_id || rom.IsRsv() || next.IsRsv() ||
        rom.m_partition_size <= next.m_begin_addr - rom.m_begin_addr) {
      continue;
    }
    return RefuseRom(S_DL_LOAD_REGION_IS_OVERLAP, rom,
                     "its partition_size reaches into " + next.m_name);
  }
  return S_DONE;
}

// Asked before the boot loader is written, which is of no use without the rest.
STATUS_E CheckTable(Download& job) {
  if (job.layout.m_general_setting.skip_pmt_operate || !job.HasImages()) return S_DONE;
  if (!job.table.empty()) return CheckSizes(job);
  return RefuseLayout(S_DL_WRITE_PT_FAIL, "Invalid ROM list: no such table fits this storage.");
}

// A layout for an eMMC may name a region that there isn't. The first boot loader goes into the
// first boot part, whatever its region.
static STATUS_E CheckParts(const Download& job) {
  if (job.layout.m_storage_type != HW_STORAGE_EMMC) return S_DONE;
  const std::vector<RomFile>& roms = job.layout.m_rom_list;
  const auto boot_loader = std::ranges::find(roms, SV5_BL_BIN, &RomFile::m_rom_type);
  for (auto rom = roms.begin(); rom != roms.end(); ++rom) {
    if (rom == boot_loader || !rom->m_enable || rom->m_part_id != EMMC_PART_UNKNOWN) continue;
    return RefuseRom(S_DL_SCAT_INCORRECT_FORMAT, *rom, "its region is no part of an eMMC.");
  }
  return S_DONE;
}

STATUS_E CheckAddresses(Download& job) {
  return job.layout.m_storage_type == HW_STORAGE_NAND
             ? CheckNandImages(job.layout, job.ft.m_da_report.m_nand_pagesize)
             : CheckParts(job);
}

// They are written before images are proved and deciphered, so the target would get the security
// data for its boot record.
STATUS_E CheckBootRecords(Download& job) {
  for (const size_t index : job.layout.EnabledImages(MBR_BIN)) {
    const RomFile& rom = job.layout.m_rom_list[index];
    const uint32_t word = FirstWord(rom.m_flu);
    if (word != CipherHeader::kMagic && !IsSignedMagic(word)) continue;
    return RefuseLayout(S_SECURITY_SECURE_USB_DL_IMAGE_HASH_FAIL,
                        rom.m_name + ": a boot record can be neither signed nor enciphered.");
  }
  return S_DONE;
}

STATUS_E CheckDspBootLoaders(Download& job) {
  constexpr size_t kCompared = 10;
  const std::string target = sys::Format("%.*s", int{kCompared}, job.ft.m_da_report.m_bbchip_name);
  for (const size_t index : job.layout.EnabledImages(SV5_BL_BIN)) {
    const RomFile& rom = job.layout.m_rom_list[index];
    if (!sys::EqualsIgnoringCase(rom.BaseName(), "DSP_BL")) continue;
    const auto& config = rom.m_bl_headers.m_check_config;
    if (debugconf::instance().get_int("download.dsp_bl.check", 0) > 0) {
      FuncTrace(TraceKind::kWarning).Print("[DSP_LOG] ignore version check");
    } else if (!config) {
      FuncTrace().Print("[DSP_LOG]DSP_BL not support check config feature");
    } else if (config->m_platform_id.substr(0, kCompared) == target) {
      FuncTrace().Print(
          "[DSP_LOG]Platform check PASS ! m_product_ver: %u, m_image_type: %u, Project ID: %s",
          config->m_product_ver, config->m_image_type, config->m_project_id.c_str());
    } else {
      FuncTrace(TraceKind::kError)
          .Print("[DSP_LOG]Platform check FAILED ! DSP_BL(%s) <-> Target (%s)",
                 config->m_platform_id.c_str(), target.c_str());
      return S_DA_DSPBL_CHECK_PLATFORM_FAILED;
    }
  }
  return S_DONE;
}

// Every layout names a place for the boot loader, also when it stays as it is. One that begins
// another part of the storage is a second copy, and is only written together with the first.
STATUS_E FindBootLoader(Download& job) {
  bool has_place = false;
  for (size_t i = 0; i < job.layout.m_rom_list.size(); ++i) {
    const RomFile& rom = job.layout.m_rom_list[i];
    if (rom.m_rom_type != SV5_BL_BIN || job.layout.BeginsAnotherPart(i)) continue;
    has_place = true;
    job.has_boot_loader |= rom.m_enable;
  }
  const bool is_kept = has_place && job.layout.EnabledImages(SV5_BL_BIN).empty();
  if (job.has_boot_loader || is_kept) return S_DONE;
  return RefuseLayout(S_INVALID_ARGUMENTS, "not find SV5_BL_BIN rom type");
}

// An image that was loaded while somebody copied it. The longer one waits, the surer it shows: this
// is asked right before anything is written, and again at the end.
STATUS_E CheckCopiedWhole(Download& job) {
  for (const RomFile& rom : job.layout.m_rom_list) {
    if (!rom.m_enable || !rom.m_flu.WasBeingCopied()) continue;
    return RefuseRom(S_BKHND_FILE_IS_UPDATED, rom,
                     rom.m_flu.filepath() + " was still being copied.");
  }
  return S_DONE;
}

}  // namespace burnkit
