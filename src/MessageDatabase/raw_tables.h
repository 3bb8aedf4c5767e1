// The raw tables of a chunked database: its types, messages and protocol-stack traces, each in a
// few paged heaps.
//
// Since version 2 both environments share their definitions. Environment 1 may have other array
// extents and enum values, and its own settings lay them out: the tables state no sizes and
// offsets.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "MessageDatabase/database_image.h"

namespace edb {

// Chunked databases are always written in this one.
inline constexpr std::int32_t kRawTableVersion = 6;

// Fills the image's tables of types and traces; the environments' settings must be there. False
// when anything is damaged.
bool ReadRawTables(std::string_view bytes, std::int32_t version, DatabaseImage* image);

// What has been added to one environment, or removed from one, comes back so in both. Nothing when
// anything else would come back changed, as an enum of one byte or a member that lies elsewhere
// than compilers put it. Layouts of 0 count as not stated.
std::optional<std::string> WriteRawTables(const DatabaseImage& image,
                                          std::int32_t version = kRawTableVersion);

}  // namespace edb
