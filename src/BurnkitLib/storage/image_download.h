// Writing to eMMC and SD storage through the download agent. Results are those of the agent's
// commands (agent/commands.h).
#pragma once

#include "BurnkitLib/agent/da_cmd.h"
#include "BurnkitLib/images/layout.h"
#include "BurnkitLib/storage/packet_transfer.h"

namespace burnkit {

// Whom to tell how far a download is; either function may be null.
struct DownloadProgress {
  CALLBACK_DOWNLOAD_PROGRESS_INIT init = nullptr;
  void* init_arg = nullptr;
  CALLBACK_DOWNLOAD_PROGRESS progress = nullptr;
  void* progress_arg = nullptr;
};

// For the writers of every storage. The first calls the progress display into being; `images` and
// `index` are places in the layout's list.
TransferProgress BeginProgress(const Layout& layout, std::span<const size_t> images,
                               const DownloadProgress& whom);
STATUS_E VerifyWrittenImage(DA_cmd& da, const RomFile& rom, size_t index);

// The layout's ordinary images, each verified before the next.
STATUS_E CMD_SDMMC_WriteImage(DA_cmd& da, const Layout& layout, uint8_t checksum_level,
                              const DownloadProgress& whom);
// Its enabled boot records (MBR_BIN), which go with the boot loader.
STATUS_E CMD_SDMMC_WriteMBR(DA_cmd& da, const Layout& layout, uint8_t checksum_level,
                            const DownloadProgress& whom);

// Any bytes to any place of a hardware partition (EMMC_PART_...). Only the packets' own sums prove
// them.
STATUS_E CMD_SDMMC_WriteData(DA_cmd& da, uint32_t part, uint64_t address,
                             std::span<const uint8_t> data, uint32_t packet_length,
                             const TransferProgress& whom);
// The stream has been started with the same packet length.
STATUS_E CMD_SDMMC_WriteData(DA_cmd& da, uint32_t part, uint64_t address, CStreamIoMgr& stream,
                             uint64_t length, uint32_t packet_length, const TransferProgress& whom);
// To the image's begin address.
STATUS_E CMD_SDMMC_WriteData(DA_cmd& da, uint32_t part, const RomFile& rom, uint32_t packet_length,
                             const TransferProgress& whom);

}  // namespace burnkit
