// Boot loaders: images that describe themselves in their headers and end with a hash or a
// signature.
#pragma once

#include <optional>

#include "BurnkitLib/host/bbchip_id.h"
#include "BurnkitLib/images/rom_file.h"

namespace burnkit {

// Reads the headers of a loaded boot loader into its entry, and proves that it is whole. The key of
// a signature comes from the image itself: who made the image is for the target to judge.
// `stop` is the caller's stop word.
STATUS_E UpdateRomFileInfoByPreloader(RomFile* rom, uint32_t bbchip_type, const int* stop);

// The further boot loader inside a preloader that was made for this revision of the chip.
std::optional<RomFile> GetPreloaderExt(const BBChipID& chip, const RomFile& preloader);
bool CheckPreloaderExtVer(const BBChipID& chip, uint32_t version);

}  // namespace burnkit
