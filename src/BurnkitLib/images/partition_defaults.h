// What is known of partitions by their names alone, for layouts that don't say it. Names compare as
// they are written.
#pragma once

#include <cstdint>
#include <string_view>

namespace burnkit {

// How the names of a partition's image files begin, and how they don't end: lists with commas,
// empty when there is no rule.
std::string_view ImagePrefix(std::string_view partition);
std::string_view ImageSuffix(std::string_view partition);

// UNKNOWN_PARTITION_OPERATION and UNKNOWN_ROM for other partitions.
uint32_t RomOperType(std::string_view partition);
uint32_t RomDefaultType(std::string_view partition);

// What an image is when a YAML layout gives its type as "NONE". `storage` is the partition's.
uint32_t QueryDefaultRomType(std::string_view storage, std::string_view partition);

}  // namespace burnkit
