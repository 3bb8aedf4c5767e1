#include "BurnkitLib/api/download.h"

#include "BurnkitLib/agent/commands.h"
#include "BurnkitLib/agent/enable_dram.h"
#include "BurnkitLib/api/command_result.h"
#include "BurnkitLib/api/super_partition.h"
#include "BurnkitLib/crypto/cipher_header.h"
#include "BurnkitLib/host/debugconf.h"
#include "BurnkitLib/images/signed_image.h"
#include "BurnkitLib/storage/boot_loader_download.h"
#include "BurnkitLib/storage/fit_layout.h"
#include "BurnkitLib/storage/image_checksum.h"
#include "BurnkitLib/storage/image_download.h"
#include "BurnkitLib/storage/nand_download.h"
#include "BurnkitLib/storage/nor_download.h"
#include "BurnkitLib/storage/storage_checks.h"
#include "System/text.h"

namespace burnkit {
namespace {

constexpr uint8_t kNoBootRom = 0xFF;
constexpr uint8_t kSerialFlash = 7;  // in a boot loader's header

// What all stages work with.
struct Download {
  BURNKIT_API_HANDLE& ft;
  const DL_HANDLE& dl;  // for its settings; other connections may be using it, too
  const Burnkit_Download_Arg& arg;
  Layout layout = ft.CopyOf(dl);    // this download's own, which the stages may change
  std::vector<RomFile> table = {};  // the partitions that this target's table is to have
  bool has_boot_loader = false;     // one that is to be written
  bool is_complete = false;         // the remaining stages have nothing to do
  STATUS_E (*write_images)(Download& job) = nullptr;

  DownloadProgress ImageProgress() const {
    return {arg.m_cb_download_flash_init, arg.m_cb_download_flash_init_arg, arg.m_cb_download_flash,
            arg.m_cb_download_flash_arg};
  }
  // Boot loaders alone leave the partition table as it is.
  bool HasImages() const { return !layout.FlashImages().empty(); }
};

using Stage = STATUS_E (*)(Download& job);

STATUS_E CheckStorage(Download& job) {
  FuncTrace().Print("burnkit handle local storage type(%s), dl handle storage type(%s)",
                    HWStorageTypeToString(job.ft.m_local_storage_type),
                    HWStorageTypeToString(job.layout.m_storage_type));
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

// Only a YAML layout tells the sizes, and can have them wrong. What isn't in the table may overlap.
STATUS_E CheckSizes(const Download& job) {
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

// A layout for an eMMC may name a region that there isn't. The first boot loader has just one
// place.
STATUS_E CheckParts(const Download& job) {
  if (job.dl.m_storage_type != HW_STORAGE_EMMC) return S_DONE;
  bool has_boot_loader = false;
  for (const RomFile& rom : job.layout.m_rom_list) {
    const bool is_first = rom.m_rom_type == SV5_BL_BIN && !std::exchange(has_boot_loader, true);
    if (is_first || !rom.m_enable || rom.m_part_id != EMMC_PART_UNKNOWN) continue;
    return RefuseRom(S_DL_SCAT_INCORRECT_FORMAT, rom, "its region is no part of an eMMC.");
  }
  return S_DONE;
}

STATUS_E CheckAddresses(Download& job) {
  return job.layout.m_storage_type == HW_STORAGE_NAND
             ? CheckNandImages(job.layout, job.ft.m_da_report.m_nand_pagesize)
             : CheckParts(job);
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

STATUS_E FindDramSetting(const Download& job, DRAM_SETTING* setting) {
  if (debugconf::instance().get_int("dram_setting.default", 0) > 0) {
    FuncTrace().Print("Use default dram setting.");
    setting->m_version = -1;
    return S_DONE;
  }
  std::optional<EMISetting> emi = CreateEMISetting(job.layout, job.ft.m_da_report);
  const STATUS_E result = emi ? emi->GetDramEMISetting(setting) : S_DL_GET_DRAM_SETTING_FAIL;
  if (result != S_DONE) {
    FuncTrace(TraceKind::kError)
        .Print("Get DRAM Setting fails \"%s\"(%d). ", StatusToString(result), result);
    return result;
  }
  if (DoEMMCFWVerCheck(*emi, *setting)) return S_DONE;
  FuncTrace(TraceKind::kError).Print("DA EMMC firmware version check fail!");
  return S_DA_EMMC_FW_VER_CHECK_FAIL;
}

// For agents that can start without DRAM.
STATUS_E EnableDram(Download& job) {
  if (job.ft.m_da_report.m_ext_ram_ret == S_DONE) return S_DONE;
  DRAM_SETTING setting{};
  const STATUS_E result = FindDramSetting(job, &setting);
  if (result != S_DONE) return result;
  return CommandResult("H/W detection failure! EXT_DRAM detection",
                       CMD_EnableDRAM(job.ft.m_da_cmd, setting, &job.ft.m_da_report),
                       S_BK_ENABLE_DRAM_FAIL);
}

STATUS_E ShowReport(Download& job) {
  if (!job.arg.m_cb_da_report) return S_DONE;
  FuncTrace().Print("CALLBACK_DA_REPORT: enter ... ");
  const int answer = job.arg.m_cb_da_report(&job.ft.m_da_report, job.arg.m_cb_da_report_arg);
  if (answer == 0) return S_DONE;
  FuncTrace(TraceKind::kError).Print("CALLBACK_DA_REPORT: ERROR: cb_ret(%d).", answer);
  return S_BK_CALLBACK_DA_REPORT_FAIL;
}

STATUS_E CheckSecurityInfo(Download& job) {
  const STATUS_E result = CMD_CheckSecInfo(job.ft.m_da_cmd, job.layout.m_rom_id);
  if (job.ft.m_da_report.m_brom_ver == kNoBootRom) return S_DONE;
  return CommandResult("da_cmd.CMD_CheckSecInfo()", result, S_SECURITY_SF_SECURE_VER_CHECK_FAIL);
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
  if (job.has_boot_loader || (has_place && job.layout.EnabledImages(SV5_BL_BIN).empty())) {
    return S_DONE;
  }
  return RefuseLayout(S_INVALID_ARGUMENTS, "not find SV5_BL_BIN rom type");
}

// A boot record goes with the boot loader, or alone.
STATUS_E WriteBootLoader(Download& job) {
  DA_cmd& da = job.ft.m_da_cmd;
  const Layout& layout = job.layout;
  const DownloadProgress whom{job.arg.m_cb_download_bloader_init,
                              job.arg.m_cb_download_bloader_init_arg, job.arg.m_cb_download_bloader,
                              job.arg.m_cb_download_bloader_arg};
  if (!job.has_boot_loader) {
    if (!layout.IsOnSdmmc() || layout.EnabledImages(MBR_BIN).empty()) return S_DONE;
    return CommandResult("da_cmd.CMD_SDMMC_WriteMBR()",
                         CMD_SDMMC_WriteMBR(da, layout, job.dl.m_checksum_level, whom),
                         S_BK_DOWNLOAD_FAIL);
  }
  da.m_ftl20_info_valid = layout.m_has_ftl20_img;
  da.m_ftl20_img_begin_addr = layout.m_ftl20_img_begin_addr;
  STATUS_E result = CMD_NandBmtRemark(da, whom);
  if (result != S_DONE) {
    FuncTrace(TraceKind::kError).Print("Bad Block Remark return fail. ret(%d)", result);
    return MapFailure(result, S_DA_NAND_BAD_BLOCK);
  }
  result = CommandResult(
      "da_cmd.CMD_DownloadBootLoader()",
      CMD_DownloadBootLoader(da, layout, job.dl.m_checksum_level, job.ft.m_bbchip_id, whom),
      S_BK_DOWNLOAD_FAIL);
  return result != S_DONE ? result : job.ft.m_sec_handle.onPreloaderDownloaded();
}

// An image that was loaded while somebody copied it. The longer one waits, the surer it shows: this
// is asked right before anything is written, and again at the end.
STATUS_E CheckCopies(Download& job) {
  for (const RomFile& rom : job.layout.m_rom_list) {
    if (!rom.m_enable || !rom.m_flu.WasBeingCopied()) continue;
    return RefuseRom(S_BKHND_FILE_IS_UPDATED, rom,
                     rom.m_flu.filepath() + " was still being copied.");
  }
  return S_DONE;
}

// Before anything is written: what the connection reads and erases from then on lies there, too.
STATUS_E TakeStorage(Download& job) {
  job.ft.m_written_storage_type = job.layout.m_storage_type;
  return S_DONE;
}

STATUS_E EndWithoutImages(Download& job) {
  job.is_complete = !job.HasImages();
  return S_DONE;
}

STATUS_E UpdatePartitionTable(Download& job) {
  if (job.layout.m_general_setting.skip_pmt_operate) return S_DONE;
  return job.ft.m_pt_cmd.UpdatePT(job.layout.m_storage_type, job.layout.IsGPTLayout(), job.table);
}

STATUS_E WriteImagesToSdmmc(Download& job) {
  DA_cmd& da = job.ft.m_da_cmd;
  const STATUS_E result = CommandResult(
      "da_cmd.CMD_SDMMC_WriteImage() for eMMC flash",
      CMD_SDMMC_WriteImage(da, job.layout, job.dl.m_checksum_level, job.ImageProgress()),
      S_BK_DOWNLOAD_FAIL);
  if (result != S_DONE || (job.dl.m_checksum_level & kVerifyAtEnd) == 0) return result;
  return CommandResult("da_cmd.CMD_VerifyImageChecksum() for eMMC flash",
                       CMD_VerifyImageChecksum(da, job.layout, ChecksumProgress::Of(job.arg)),
                       S_CHKSUM_ERROR);
}

STATUS_E WriteImagesToNand(Download& job) {
  DA_cmd& da = job.ft.m_da_cmd;
  // The lengths are fitted for a table. Where none is written, the layout's own hold.
  if (job.layout.m_general_setting.skip_pmt_operate) {
    for (size_t i = 0; i < job.layout.m_rom_list.size(); ++i) {
      job.layout.m_rom_list[i].m_partition_size = job.dl.m_rom_list[i].m_partition_size;
    }
  }
  STATUS_E result =
      CommandResult("da_cmd.CMD_NAND_SetupImageList()", CMD_NAND_SetupImageList(da, job.layout),
                    S_BK_SET_DOWNLOAD_BLOCK_FAIL);
  if (result != S_DONE) return result;
  TraceBMT(da, job.ft.m_da_report);
  result = CommandResult("da_cmd.CMD_NAND_WriteImage()",
                         CMD_NAND_WriteImage(da, job.layout, job.dl.m_checksum_level, job.arg),
                         S_BK_NFB_DOWNLOAD_CODE_FAIL);
  if (result == S_DONE) TraceBMT(da, job.ft.m_da_report);
  return result;
}

STATUS_E WriteImagesToNor(Download& job) {
  const RomFile* const loader = job.layout.Preloader();
  const bool is_serial = loader && loader->m_bl_headers.m_flash_dev == kSerialFlash;
  return CommandResult(is_serial ? "da_cmd.CMD_SF_WriteImage() for serial flash"
                                 : "da_cmd.CMD_SF_WriteImage() for NOR flash",
                       CMD_SF_WriteImage(job.ft.m_da_cmd, job.layout, job.ImageProgress()),
                       S_BK_NFB_DOWNLOAD_CODE_FAIL);
}

constexpr struct {
  uint32_t storage_type;
  Stage write_images;
} kWriters[] = {
    {HW_STORAGE_NOR, WriteImagesToNor},
    {HW_STORAGE_NAND, WriteImagesToNand},
    {HW_STORAGE_EMMC, WriteImagesToSdmmc},
    {HW_STORAGE_SDMMC, WriteImagesToSdmmc},
};

// Asked before the boot loader is written, as for the table.
STATUS_E FindWriter(Download& job) {
  for (const auto& [storage_type, write_images] : kWriters) {
    if (storage_type == job.layout.m_storage_type) job.write_images = write_images;
  }
  if (job.write_images || !job.HasImages()) return S_DONE;
  FuncTrace(TraceKind::kError).Print("Unsupported flash type (0x%x)", job.layout.m_storage_type);
  return S_BK_DOWNLOAD_FAIL;
}

// In their order. The first that fails ends the download.
constexpr Stage kStages[] = {
    CheckStorage,
    CheckSuperPartitions,
    CheckFiles,
    FitToStorage,
    CheckPlatform,
    CheckTable,
    CheckAddresses,
    FindWriter,
    CheckBootRecords,
    [](Download& job) { return job.ft.m_sec_handle.onDownloadWillBegin(job.dl); },
    EnableDram,
    ShowReport,
    CheckSecurityInfo,
    CheckDspBootLoaders,
    FindBootLoader,
    [](Download& job) { return job.ft.m_sec_handle.onPreloaderWillBeDownloaded(job.layout); },
    CheckCopies,
    TakeStorage,
    WriteBootLoader,
    [](Download& job) { return job.ft.m_sec_handle.onRomWillBeDownloaded(job.layout); },
    // Again: a cipher hides that an image is sparse, and so how long it is on the storage.
    [](Download& job) { return CheckImagesFit(job.ft.m_da_report, job.layout); },
    EndWithoutImages,
    UpdatePartitionTable,
    [](Download& job) { return job.write_images(job); },
    CheckCopies,
    [](Download& job) { return job.ft.m_sec_handle.onRomDownloaded(); },
};

// For a caller who has the super partitions written by themselves.
constexpr Stage kPostDownloadStages[] = {
    [](Download& job) -> STATUS_E {
      job.is_complete = job.layout.m_super_boost_map.empty();
      return S_DONE;
    },
    CheckStorage,
    CheckSuperPartitions,
    [](Download& job) -> STATUS_E {
      job.is_complete = job.layout.EnabledSuperPartitions().empty();
      return S_DONE;
    },
    [](Download& job) { return job.dl.IsReady(nullptr, true); },
    CheckFiles,
    FitToStorage,
    TakeStorage,
};

// The super partitions come last, also after an early end.
STATUS_E Run(std::span<const Stage> stages, Download& job) {
  CLockAllImageFiles(&job.layout);  // a function, no guard: the layout keeps the files open
  for (const Stage stage : stages) {
    const STATUS_E result = MapStepResult(stage(job), S_BK_DOWNLOAD_FAIL);
    if (result != S_DONE) return result;
    if (job.is_complete) break;
  }
  return MapStepResult(WriteSuperPartitions(job.ft, job.layout, job.ImageProgress()),
                       S_BK_DOWNLOAD_FAIL);
}

}  // namespace

STATUS_E RunDownload(BURNKIT_API_HANDLE& ft, const DL_HANDLE& dl, const Burnkit_Download_Arg& arg) {
  Download job{ft, dl, arg};
  return Run(kStages, job);
}

STATUS_E RunPostDownload(BURNKIT_API_HANDLE& ft, const DL_HANDLE& dl,
                         const Burnkit_Download_Arg& arg) {
  Download job{ft, dl, arg};
  return Run(kPostDownloadStages, job);
}

}  // namespace burnkit
