#include "BurnkitLib/api/download.h"

#include "BurnkitLib/agent/commands.h"
#include "BurnkitLib/agent/enable_dram.h"
#include "BurnkitLib/api/command_result.h"
#include "BurnkitLib/api/download_checks.h"
#include "BurnkitLib/api/super_partition.h"
#include "BurnkitLib/host/debugconf.h"
#include "BurnkitLib/storage/boot_loader_download.h"
#include "BurnkitLib/storage/fit_layout.h"
#include "BurnkitLib/storage/image_checksum.h"
#include "BurnkitLib/storage/image_download.h"
#include "BurnkitLib/storage/nand_download.h"
#include "BurnkitLib/storage/nor_download.h"

namespace burnkit {
namespace {

constexpr uint8_t kVersionNotTold = 0xFF;
constexpr uint8_t kSerialFlash = 7;  // in a boot loader's header

// The stages, mostly in the order of kStages below. The others are in download_checks.h.
using Stage = STATUS_E (*)(Download& job);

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

// A target that hasn't told its boot ROM's version gets the record, too, but needn't take it.
STATUS_E CheckSecurityInfo(Download& job) {
  const STATUS_E result = CMD_CheckSecInfo(job.ft.m_da_cmd, job.layout.m_rom_id);
  if (job.ft.m_da_report.m_brom_ver == kVersionNotTold) return S_DONE;
  return CommandResult("da_cmd.CMD_CheckSecInfo()", result, S_SECURITY_SF_SECURE_VER_CHECK_FAIL);
}

// Before anything is written: what the connection reads and erases from then on lies there, too.
STATUS_E TakeStorage(Download& job) {
  job.ft.m_written_storage_type = job.layout.m_storage_type;
  return S_DONE;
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
    CheckCopiedWhole,
    TakeStorage,
    WriteBootLoader,
    [](Download& job) { return job.ft.m_sec_handle.onRomWillBeDownloaded(job.layout); },
    // Again: a cipher hides that an image is sparse, and so how long it is on the storage.
    [](Download& job) { return CheckImagesFit(job.ft.m_da_report, job.layout); },
    EndWithoutImages,
    UpdatePartitionTable,
    [](Download& job) { return job.write_images(job); },
    CheckCopiedWhole,
    [](Download& job) { return job.ft.m_sec_handle.onRomDownloaded(); },
};

// Of a download that writes only the super partitions.
constexpr Stage kPostDownloadStages[] = {
    // Only packages have any. Their storage has to fit even when none is enabled.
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
