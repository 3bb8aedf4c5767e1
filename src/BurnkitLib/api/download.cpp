// Writing the images of a layout to a connected target.
#include "burnkit/download.h"

#include "BurnkitLib/agent/commands.h"
#include "BurnkitLib/api/burnkit_api_handle.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/storage/image_download.h"
#include "BurnkitLib/storage/storage_checks.h"

namespace burnkit {
namespace {

constexpr uint8_t kVerifyAtEnd = 2;  // in a layout's checksum level
constexpr uint8_t kNoBootRom = 0xFF;

bool HasUpdatedImage(const DL_HANDLE& dl) {
  const rwlock_read_sentry lock(dl.m_rwlock);
  return dl.IsReady(nullptr, true) == S_BKHND_FILE_IS_UPDATED;
}

STATUS_E ReloadUpdatedImages(const DL_HANDLE_LIST& list) {
  const rwlock_read_sentry list_lock(list.m_rwlock);
  for (DL_HANDLE* const dl : list.m_handles) {
    if (!HasUpdatedImage(*dl)) continue;
    const rwlock_write_sentry lock(dl->m_rwlock);
    const STATUS_E result = dl->AutoReloadUpdatedImage();
    if (result != S_DONE) return result;
  }
  return S_DONE;
}

// Every layout names a place for the boot loader, also when it stays as it is. The second of two
// neighbours in one part of the storage may be one; so may the first in the first boot part.
bool HasBootLoader(const DL_HANDLE& dl) {
  uint32_t part_before = EMMC_PART_BOOT1;
  for (const RomFile& rom : dl.m_rom_list) {
    const bool is_part = rom.m_part_id >= EMMC_PART_BOOT1 && rom.m_part_id <= EMMC_PART_USER;
    if (rom.m_rom_type == SV5_BL_BIN && (!is_part || rom.m_part_id == part_before)) return true;
    part_before = rom.m_part_id;
  }
  return false;
}

// Whether everything that the layout wants can be done on this target. Nothing is sent before.
STATUS_E CheckLayout(const DL_HANDLE& dl, const DA_REPORT& report) {
  Steps steps;
  steps.Do(S_STORAGE_NOT_MATCH, [&] { return IsStorageTypeMatch(dl, report); });
  steps.Do(S_NOT_ENOUGH_STORAGE_SPACE, [&] { return IsStorageSizeEnough(dl, report); });
  if (GetBaseBBChipType(dl.m_bbchip_type) != GetBaseBBChipType(report.m_bbchip_type)) {
    steps.Fail(S_INVALID_BBCHIP_TYPE);
  }
  // A boot loader's settings would have to bring the DRAM up first.
  if (report.m_ext_ram_ret != S_DONE) steps.Fail(S_UNSUPPORTED_OPERATION);
  steps.Do(S_UNSUPPORTED_OPERATION, [&] { return CheckDownload(dl); });
  if (!HasBootLoader(dl)) steps.Fail(S_INVALID_ARGUMENTS);
  return steps.result();
}

STATUS_E Write(BURNKIT_API_HANDLE& ft, const DL_HANDLE& dl, const Burnkit_Download_Arg& arg) {
  DA_cmd& da = ft.m_da_cmd;
  SECURE_HANDLE_MAIN& security = ft.m_sec_handle;
  Steps steps;
  steps.Do(S_UNDEFINED_ERROR, [&] { return security.onDownloadWillBegin(dl); });
  if (steps.ok() && arg.m_cb_da_report &&
      arg.m_cb_da_report(&ft.m_da_report, arg.m_cb_da_report_arg) != 0) {
    steps.Fail(S_BK_CALLBACK_DA_REPORT_FAIL);
  }
  steps.Do(S_SECURITY_SF_SECURE_VER_CHECK_FAIL, [&] {
    const STATUS_E result = CMD_CheckSecInfo(da);
    return ft.m_da_report.m_brom_ver == kNoBootRom ? S_DONE : result;
  });
  steps.Do(S_BK_DOWNLOAD_FAIL, [&] { return security.onPreloaderWillBeDownloaded(); });
  steps.Do(S_BK_DOWNLOAD_FAIL, [&] { return security.onRomWillBeDownloaded(dl); });
  steps.Do(S_BK_DOWNLOAD_FAIL, [&] {
    return CMD_SDMMC_WriteImage(da, dl,
                                {arg.m_cb_download_flash_init, arg.m_cb_download_flash_init_arg,
                                 arg.m_cb_download_flash, arg.m_cb_download_flash_arg});
  });
  if (dl.m_checksum_level & kVerifyAtEnd) {
    steps.Do(S_CHKSUM_ERROR, [&] {
      return CMD_VerifyImageChecksum(da, dl, arg.m_cb_checksum_init, arg.m_cb_checksum_init_arg,
                                     arg.m_cb_checksum, arg.m_cb_checksum_arg);
    });
  }
  steps.Do(S_BK_DOWNLOAD_FAIL, [&] { return security.onRomDownloaded(); });
  return steps.result();
}

STATUS_E Download(BURNKIT_API_HANDLE& ft, const DL_HANDLE_LIST& list,
                  const Burnkit_Download_Arg& arg) {
  const rwlock_read_sentry list_lock(list.m_rwlock);
  STATUS_E result = list.CheckAllHandleReady(nullptr, true);
  if (result != S_DONE) return result;
  DL_HANDLE* dl = list.m_handles.front();
  if (arg.m_enable_bbchip_ver_check) result = list.CompareAllBBChipHWID(ft.m_bbchip_id, &dl);
  if (result != S_DONE) return result;

  dl->SetConnection(ft.m_self);
  const rwlock_read_sentry lock(dl->m_rwlock);
  result = CheckLayout(*dl, ft.m_da_report);
  return result == S_DONE ? Write(ft, *dl, arg) : result;
}

}  // namespace
}  // namespace burnkit

STATUS_E Burnkit_Download(BURNKIT_API_HANDLE* ft_handle, const Burnkit_Download_Arg* p_dl_arg,
                          Burnkit_Download_Result* p_dl_result) {
  using namespace burnkit;
  return ExportOn(121, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (!p_dl_arg || !p_dl_result) return S_INVALID_ARGUMENTS;
    DL_HANDLE_LIST single;
    if (p_dl_arg->m_dl_handle) single.m_handles = {p_dl_arg->m_dl_handle};
    const DL_HANDLE_LIST& list = p_dl_arg->m_dl_handle_list ? *p_dl_arg->m_dl_handle_list : single;
    const STATUS_E result = ReloadUpdatedImages(list);
    return result == S_DONE ? Download(ft, list, *p_dl_arg) : result;
  });
}
