// Boot loaders aren't written to an address: the agent is told what they are, and puts them where
// its boot ROM looks. Results are those of the agent's commands (agent/commands.h).
#pragma once

#include "BurnkitLib/host/bbchip_id.h"
#include "BurnkitLib/storage/image_download.h"

namespace burnkit {

// Comes first, on every storage: on NAND the agent marks the bad blocks anew, elsewhere it
// declines. Its results all have names.
STATUS_E CMD_NandBmtRemark(DA_cmd& da, const DownloadProgress& whom);

// The layout's boot record, then its boot loaders with the preloader's extension for this chip.
// S_INVALID_ARGUMENTS, before anything is written, when an enabled one would be left out.
STATUS_E CMD_DownloadBootLoader(DA_cmd& da, const Layout& layout, uint8_t checksum_level,
                                const BBChipID& chip, const DownloadProgress& whom);

}  // namespace burnkit
