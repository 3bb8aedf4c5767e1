// Partitions whose image comes in blocks, with nothing for the gaps between them: such a partition
// is erased whole, then each block is written to its place.
#pragma once

#include <string>

#include "BurnkitLib/api/burnkit_api_handle.h"
#include "BurnkitLib/storage/image_download.h"

namespace burnkit {

struct SuperPartition {
  std::string name;
  uint64_t begin_addr = 0;
  uint64_t length = 0;
  uint16_t part_id = EMMC_PART_UNKNOWN;
};

// All take the connection's mutex.

// Those of the layout that are enabled. The progress goes on from that of its ordinary images.
STATUS_E WriteSuperPartitions(BURNKIT_API_HANDLE& ft, const Layout& layout,
                              const DownloadProgress& whom);

STATUS_E Burnkit_FormatOneSuperPartition(BURNKIT_API_HANDLE& ft, const SuperPartition& partition);
// To the user area of an eMMC or an SD card. Results are those of the agent's commands.
STATUS_E Burnkit_DownloadOneSCISuperBlock(BURNKIT_API_HANDLE& ft, const RomFile& block,
                                          const TransferProgress& progress);
// The same to a part of the storage (EMMC_PART_...), to which the agent is switched first unless it
// is EMMC_PART_UNKNOWN.
STATUS_E Burnkit_WriteMemoryFromRomFile(BURNKIT_API_HANDLE& ft, const RomFile& rom, uint32_t part,
                                        const TransferProgress& progress);

}  // namespace burnkit
