// The stages of a download that can refuse it, and what all stages work with.
#pragma once

#include <vector>

#include "BurnkitLib/api/burnkit_api_handle.h"
#include "BurnkitLib/images/dl_handle.h"
#include "BurnkitLib/storage/image_download.h"
#include "burnkit/download.h"

namespace burnkit {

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

// Each gives S_DONE or, in the log and mostly in the last-error message, what is wrong.
STATUS_E CheckStorage(Download& job);  // a layout that names none takes the connection's
STATUS_E CheckSuperPartitions(Download& job);
STATUS_E CheckFiles(Download& job);
STATUS_E FitToStorage(Download& job);  // also makes the partition table
STATUS_E CheckPlatform(Download& job);
STATUS_E CheckTable(Download& job);
STATUS_E CheckAddresses(Download& job);
STATUS_E CheckBootRecords(Download& job);
STATUS_E CheckDspBootLoaders(Download& job);
STATUS_E FindBootLoader(Download& job);
STATUS_E CheckCopiedWhole(Download& job);

}  // namespace burnkit
