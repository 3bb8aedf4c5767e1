// Writing images through the download agent. Results are those of the agent's commands
// (agent/commands.h).
#pragma once

#include "BurnkitLib/agent/da_cmd.h"
#include "BurnkitLib/bootrom/bbchip_id.h"
#include "BurnkitLib/images/dl_handle.h"

namespace burnkit {

// Whom to tell how far a download is; either function may be null.
struct DownloadProgress {
  CALLBACK_DOWNLOAD_PROGRESS_INIT init = nullptr;
  void* init_arg = nullptr;
  CALLBACK_DOWNLOAD_PROGRESS progress = nullptr;
  void* progress_arg = nullptr;
};

// Sends an image in packets, each with its sum and acknowledged by the agent. `sent_base` and
// `total` place it in the whole download's progress. S_DONE means that the agent has taken every
// byte.
STATUS_E SendDataWithRetransmission(DA_cmd& da, const RomFile& rom, uint64_t sent_base,
                                    uint64_t total, uint32_t packet_length,
                                    const DownloadProgress& progress, uint32_t progress_steps);

// Compares the sum of what was sent with what the agent reads back from the storage.
STATUS_E VerifyOneImageChecksum(DA_cmd& da, const RomFile& rom);

// Every enabled image but boot loaders, each verified before the next.
STATUS_E CMD_SDMMC_WriteImage(DA_cmd& da, const DL_HANDLE& dl, const DownloadProgress& progress);
// All of them once more, at the end (bit 1 of the layout's checksum level).
STATUS_E CMD_VerifyImageChecksum(DA_cmd& da, const DL_HANDLE& dl,
                                 CALLBACK_CHECKSUM_PROGRESS_INIT init, void* init_arg,
                                 CALLBACK_CHECKSUM_PROGRESS progress, void* progress_arg);

STATUS_E CMD_DownloadBootLoader(DA_cmd& da, const DL_HANDLE& dl, const BBChipID& chip,
                                const DownloadProgress& progress);

}  // namespace burnkit
