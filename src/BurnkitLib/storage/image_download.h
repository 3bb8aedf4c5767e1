// Writing images to eMMC and SD storage through the download agent. Results are those of the
// agent's commands (agent/commands.h).
#pragma once

#include "BurnkitLib/agent/da_cmd.h"
#include "BurnkitLib/images/dl_handle.h"
#include "BurnkitLib/storage/packet_transfer.h"

namespace burnkit {

// Whether all that the layout wants written can be: S_UNSUPPORTED_OPERATION for boot loaders and
// boot records, a partition table and other storage. Asked before anything is written.
STATUS_E CheckDownload(const DL_HANDLE& dl);

// The places of the images that are written: the enabled ones, but no boot loaders and boot
// records.
std::vector<size_t> OrdinaryImages(const DL_HANDLE& dl);

// Whom to tell how far a download is; either function may be null.
struct DownloadProgress {
  CALLBACK_DOWNLOAD_PROGRESS_INIT init = nullptr;
  void* init_arg = nullptr;
  CALLBACK_DOWNLOAD_PROGRESS progress = nullptr;
  void* progress_arg = nullptr;
};

// The ordinary images, each verified before the next.
STATUS_E CMD_SDMMC_WriteImage(DA_cmd& da, const DL_HANDLE& dl, const DownloadProgress& progress);

// Asks for the data of any stretch of a hardware partition (EMMC_PART_...), to be sent with
// SendDataWithRetransmission in packets of this length.
STATUS_E CMD_SDMMC_WriteData(DA_cmd& da, uint32_t part, uint64_t address, uint64_t length,
                             uint32_t packet_length);

// Compares the sum of what was sent with what the agent reads back from the storage.
STATUS_E VerifyOneImageChecksum(DA_cmd& da, const RomFile& rom);
// All of them once more, at the end (bit 1 of the layout's checksum level).
STATUS_E CMD_VerifyImageChecksum(DA_cmd& da, const DL_HANDLE& dl,
                                 CALLBACK_CHECKSUM_PROGRESS_INIT init, void* init_arg,
                                 CALLBACK_CHECKSUM_PROGRESS progress, void* progress_arg);

}  // namespace burnkit
