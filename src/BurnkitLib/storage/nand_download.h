// Writing to NAND flash through the download agent, which finds its way around the bad blocks.
// Results are those of the agent's commands (agent/commands.h).
#pragma once

#include "BurnkitLib/storage/image_download.h"

namespace burnkit {

// The spare bytes behind each page, as a YAFFS image has them.
constexpr uint32_t SpareSize(uint32_t page_size) { return page_size / 32; }

// Whether the agent can write these images: S_DONE, or what is wrong with one. `page_size` is that
// of the target's NAND.
STATUS_E CheckNandImages(const Layout& layout, uint32_t page_size);
// Tells the agent of all partitions but the boot loaders'.
STATUS_E CMD_NAND_SetupImageList(DA_cmd& da, const Layout& layout);
// The enabled ones of that list, in one command. Of `arg` it takes whom to tell how far it is.
STATUS_E CMD_NAND_WriteImage(DA_cmd& da, const Layout& layout, uint8_t checksum_level,
                             const Burnkit_Download_Arg& arg);

struct NandBlocks {
  uint32_t start, count;
  uint32_t container_length;
  uint8_t addr_type;       // NUTL_ADDR_...
  uint8_t program_flag;    // NUTL_PROGRAM_...
  uint32_t packet_length;  // a page
};
// The data fill the blocks.
STATUS_E CMD_NAND_WriteData(DA_cmd& da, const NandBlocks& blocks, std::span<const uint8_t> data,
                            const TransferProgress& whom);

}  // namespace burnkit
