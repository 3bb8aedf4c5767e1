// The words of layout files and what they stand for.
#pragma once

#include <cstdint>
#include <string_view>

namespace burnkit {

// In any letter case. Unknown words give HW_STORAGE_NONE, 5 and UNKNOWN_BBCHIP_TYPE.
uint32_t QueryStorageEnumValue(std::string_view storage);
uint32_t QueryBootChannelEnumValue(std::string_view boot_channel);
uint32_t QueryBBChipEnumValue(std::string_view platform);

// As written. Unknown words give UNKNOWN_ROM, UNKNOWN_PARTITION_OPERATION and 0.
uint32_t StrToRomType(std::string_view type);
uint32_t StrToPartitionOperation(std::string_view operation);
uint32_t StrToEMMCPart(std::string_view region);
uint32_t StrToUFSPart(std::string_view region);
uint32_t StrToDownloadType(std::string_view type);

// The words of packages, which may stand anywhere in a text. HW_STORAGE_NONE without one.
uint32_t StringToStorageType(std::string_view text);
// The part of an eMMC that a region's name tells, else the user area. Cuts the name off before it.
uint32_t ParsePartitionType(std::string_view* name);

}  // namespace burnkit
