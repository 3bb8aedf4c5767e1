// Writing to NOR and serial flash through the download agent. Results are those of the agent's
// commands (agent/commands.h).
#pragma once

#include "BurnkitLib/storage/image_download.h"

namespace burnkit {

// What agents get of an image's address. The other bits tell where the bus has the flash.
inline constexpr uint32_t kNorAddressBits = 0x07FFFFFF;

// The layout's enabled images but the boot loaders, each verified before the next.
STATUS_E CMD_SF_WriteImage(DA_cmd& da, const Layout& layout, const DownloadProgress& whom);

// Whole blocks, less than 4 GiB of them.
STATUS_E CMD_NOR_WriteData(DA_cmd& da, uint32_t address, std::span<const uint8_t> data,
                           const TransferProgress& whom);

// Only the agent knows the sizes of the blocks.
STATUS_E CMD_NOR_ConvertBlockIndexToAddress(DA_cmd& da, uint32_t block, uint32_t* address);
STATUS_E CMD_NOR_ConvertAddressToBlockIndex(DA_cmd& da, uint32_t address, uint32_t* block);

}  // namespace burnkit
