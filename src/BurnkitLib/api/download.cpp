// Writing the images of a layout to a connected target.
#include "burnkit/download.h"

#include "BurnkitLib/agent/commands.h"
#include "BurnkitLib/api/burnkit_api_handle.h"
#include "BurnkitLib/api/command_result.h"
#include "BurnkitLib/storage/image_checksum.h"
#include "BurnkitLib/storage/image_download.h"
#include "BurnkitLib/storage/storage_checks.h"

namespace burnkit {
namespace {

constexpr uint8_t kVerifyAtEnd = 2;  // in a layout's checksum level
constexpr uint8_t kNoBootRom = 0xFF;

// What all stages work with.
struct Download {
  BURNKIT_API_HANDLE& ft;
  const DL_HANDLE& dl;  // for its settings; other connections may be using it, too
  const Burnkit_Download_Arg& arg;
  Layout layout = dl;        // this download's own, which the stages may change
  bool is_complete = false;  // the remaining stages have nothing to do
};

// Only for what is found out before the first image is written.
STATUS_E Unsupported(const char* what) {
  FuncTrace(TraceKind::kError).Print("%s is not supported.", what);
  return S_UNSUPPORTED_OPERATION;
}

STATUS_E CheckStorage(Download& job) {
  FuncTrace().Print("burnkit handle local storage type(%s), dl handle storage type(%s)",
                    HWStorageTypeToString(job.ft.m_local_storage_type),
                    HWStorageTypeToString(job.layout.m_storage_type));
  STATUS_E result = IsStorageTypeMatch(job.layout, job.ft.m_da_report);
  if (result != S_DONE) {
    FuncTrace(TraceKind::kError).Print("storage type mismatch");
    return result;
  }
  result = IsStorageSizeEnough(job.layout, job.ft.m_da_report);
  if (result != S_DONE) FuncTrace(TraceKind::kError).Print("Storage Size is not enough: fail! ");
  return result;
}

STATUS_E CheckPlatform(Download& job) {
  const uint32_t wanted = job.layout.m_bbchip_type;
  const uint32_t found = job.ft.m_da_report.m_bbchip_type;
  if (GetBaseBBChipType(wanted) == GetBaseBBChipType(found)) return S_DONE;
  FuncTrace(TraceKind::kError)
      .Print("platform mismatch(BBChip type):PC load <->target(\"%s\" <> \"%s \" ).",
             BBChipTypeToName(wanted), BBChipTypeToName(found));
  return S_INVALID_BBCHIP_TYPE;
}

STATUS_E EnableDram(Download& job) {
  if (job.ft.m_da_report.m_ext_ram_ret == S_DONE) return S_DONE;
  return Unsupported("Bringing up the DRAM with the boot loader's settings");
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
  const STATUS_E result = CMD_CheckSecInfo(job.ft.m_da_cmd);
  if (job.ft.m_da_report.m_brom_ver == kNoBootRom) return S_DONE;
  return CommandResult("da_cmd.CMD_CheckSecInfo()", result, S_SECURITY_SF_SECURE_VER_CHECK_FAIL);
}

// Every layout names a place for the boot loader, also when it stays as it is. The second of two
// neighbours in one part of the storage may be one; so may the first in the first boot part.
STATUS_E FindBootLoader(Download& job) {
  uint32_t part_before = EMMC_PART_BOOT1;
  for (const RomFile& rom : job.layout.m_rom_list) {
    const bool is_part = rom.m_part_id >= EMMC_PART_BOOT1 && rom.m_part_id <= EMMC_PART_USER;
    if (rom.m_rom_type == SV5_BL_BIN && (!is_part || rom.m_part_id == part_before)) return S_DONE;
    part_before = rom.m_part_id;
  }
  FuncTrace(TraceKind::kError).Print("not find SV5_BL_BIN rom type");
  return S_INVALID_ARGUMENTS;
}

// Boot records go with the boot loader.
STATUS_E WriteBootLoader(Download& job) {
  if (job.layout.EnabledImages(SV5_BL_BIN).empty() && job.layout.EnabledImages(MBR_BIN).empty()) {
    return S_DONE;
  }
  return Unsupported("Writing a boot loader or a boot record");
}

// A boot loader alone leaves the partition table as it is.
STATUS_E EndWithoutImages(Download& job) {
  job.is_complete =
      job.layout.OrdinaryImages().empty() && job.layout.EnabledImages(MBR_BIN).empty();
  return S_DONE;
}

STATUS_E UpdatePartitionTable(Download& job) {
  if (job.layout.m_general_setting.skip_pmt_operate) return S_DONE;
  return Unsupported("Updating the partition table (no skip_pmt_operate)");
}

STATUS_E WriteImagesToSdmmc(Download& job) {
  DA_cmd& da = job.ft.m_da_cmd;
  const Burnkit_Download_Arg& arg = job.arg;
  const DownloadProgress writing{arg.m_cb_download_flash_init, arg.m_cb_download_flash_init_arg,
                                 arg.m_cb_download_flash, arg.m_cb_download_flash_arg};
  const STATUS_E result = CommandResult(
      "da_cmd.CMD_SDMMC_WriteImage() for eMMC flash",
      CMD_SDMMC_WriteImage(da, job.layout, job.dl.m_checksum_level, writing), S_BK_DOWNLOAD_FAIL);
  if (result != S_DONE || (job.dl.m_checksum_level & kVerifyAtEnd) == 0) return result;
  const ChecksumProgress verifying{arg.m_cb_checksum_init, arg.m_cb_checksum_init_arg,
                                   arg.m_cb_checksum, arg.m_cb_checksum_arg};
  return CommandResult("da_cmd.CMD_VerifyImageChecksum() for eMMC flash",
                       CMD_VerifyImageChecksum(da, job.layout, verifying), S_CHKSUM_ERROR);
}

STATUS_E WriteImages(Download& job) {
  switch (job.layout.m_storage_type) {
    case HW_STORAGE_EMMC:
    case HW_STORAGE_SDMMC:
      return WriteImagesToSdmmc(job);
    case HW_STORAGE_NAND:
    case HW_STORAGE_NOR:
      return Unsupported("Writing images to NAND or NOR flash");
    default:
      FuncTrace(TraceKind::kError)
          .Print("Unsupported flash type (0x%x)", job.layout.m_storage_type);
      return S_BK_DOWNLOAD_FAIL;
  }
}

// In their order. The first that fails ends the download.
constexpr STATUS_E (*kStages[])(Download& job) = {
    CheckStorage,
    CheckPlatform,
    [](Download& job) { return job.ft.m_sec_handle.onDownloadWillBegin(job.dl); },
    EnableDram,
    ShowReport,
    CheckSecurityInfo,
    FindBootLoader,
    [](Download& job) { return job.ft.m_sec_handle.onPreloaderWillBeDownloaded(); },
    WriteBootLoader,
    [](Download& job) { return job.ft.m_sec_handle.onRomWillBeDownloaded(job.layout); },
    EndWithoutImages,
    UpdatePartitionTable,
    WriteImages,
    [](Download& job) { return job.ft.m_sec_handle.onRomDownloaded(); },
};

// Other connections may be downloading the layout: it is locked against them only when it must be.
STATUS_E ReloadUpdatedImages(DL_HANDLE& dl) {
  {
    const rwlock_read_sentry lock(dl.m_rwlock);
    if (dl.IsReady(nullptr, true) != S_BKHND_FILE_IS_UPDATED) return S_DONE;
  }
  const rwlock_write_sentry lock(dl.m_rwlock);
  return dl.AutoReloadUpdatedImage();
}

STATUS_E ChooseLayout(BURNKIT_API_HANDLE& ft, const DL_HANDLE_LIST& list, bool compare_chips,
                      DL_HANDLE** dl) {
  STATUS_E result = list.CheckAllHandleReady(nullptr, true);
  if (result != S_DONE) {
    FuncTrace(TraceKind::kError).Print("DL_Handle or BL_Handle is not ready to download! ");
    return result;
  }
  *dl = list.m_handles.front();
  ft.Bind(**dl);
  if (!compare_chips) {
    FuncTrace(TraceKind::kWarning)
        .Print(
            "Baseband chip version check option is disabled, so skip DSP firmware version "
            "checking!");
    return S_DONE;
  }
  result = list.CompareAllBBChipHWID(ft.m_bbchip_id, dl);
  if (result != S_DONE) FuncTrace(TraceKind::kError).Print("CompareAllBBChipHWID(): fail! ");
  (*dl)->SetConnection(ft.m_self);
  return result;
}

STATUS_E Burnkit_Download_Internal(BURNKIT_API_HANDLE& ft, const DL_HANDLE_LIST& list,
                                   const Burnkit_Download_Arg& arg) {
  const rwlock_read_sentry list_lock(list.m_rwlock);
  if (list.m_handles.empty()) return S_INVALID_ARGUMENTS;
  DL_HANDLE* dl = nullptr;
  STATUS_E result = ReloadUpdatedImages(*list.m_handles.front());
  if (result == S_DONE) result = ChooseLayout(ft, list, arg.m_enable_bbchip_ver_check != 0, &dl);
  if (result != S_DONE) return result;

  FuncTrace().Print("DL_HANDLE(%p).", dl);
  const rwlock_read_sentry lock(dl->m_rwlock);
  result = dl->IsReady(nullptr, false);  // another thread may have changed it since it was chosen
  Download job{ft, *dl, arg};
  CLockAllImageFiles(&job.layout);
  for (const auto stage : kStages) {
    if (result != S_DONE || job.is_complete) break;
    result = MapStepResult(stage(job), S_BK_DOWNLOAD_FAIL);
  }
  if (result != S_DONE) return result;
  ft.m_download_done = true;
  FuncTrace().Print("OK.");
  return S_DONE;
}

}  // namespace
}  // namespace burnkit

STATUS_E Burnkit_Download(BURNKIT_API_HANDLE* ft_handle, const Burnkit_Download_Arg* p_dl_arg,
                          Burnkit_Download_Result* p_dl_result) {
  using namespace burnkit;
  return ExportOn(121, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (!p_dl_arg || !p_dl_result || (!p_dl_arg->m_dl_handle && !p_dl_arg->m_dl_handle_list)) {
      FuncTrace(TraceKind::kError)
          .Print("invalid arguments! p_dl_arg(%p), p_dl_result(%p).", p_dl_arg, p_dl_result);
      return S_INVALID_ARGUMENTS;
    }
    if (p_dl_arg->m_dl_handle_list) {
      FuncTrace().Print("NEW! DL_HANDLE_LIST MODE");
      return Burnkit_Download_Internal(ft, *p_dl_arg->m_dl_handle_list, *p_dl_arg);
    }
    FuncTrace().Print("OLD! DL_HANDLE MODE");
    DL_HANDLE_LIST single;
    single.m_handles = {p_dl_arg->m_dl_handle};
    return Burnkit_Download_Internal(ft, single, *p_dl_arg);
  });
}
