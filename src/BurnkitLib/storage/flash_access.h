// Any stretch of the storage, to and from a caller's buffer or file. The arguments' enumerations
// and pointers have been checked. Results are those of the exported functions.
#pragma once

#include "BurnkitLib/storage/packet_transfer.h"
#include "burnkit/flash_access.h"

namespace burnkit {

// `delivered` counts bytes.
STATUS_E ReadFlash(DA_cmd& da, const DA_REPORT& report, const Burnkit_ReadFlashMemory_Arg& arg,
                   uint64_t* delivered);
STATUS_E WriteFlash(DA_cmd& da, const DA_REPORT& report, const Burnkit_WriteFlashMemory_Arg& arg);

// An image to its address in a part of an eMMC or SD card (EMMC_PART_...), to which the agent is
// switched first unless it is EMMC_PART_UNKNOWN.
STATUS_E WriteSdmmc(DA_cmd& da, const DA_REPORT& report, uint32_t part, const RomFile& rom,
                    const TransferProgress& whom);

// An agent without DRAM has little room.
uint32_t SdmmcPacketLength(const DA_REPORT& report);

}  // namespace burnkit
