// The stored form of what a chunked database keeps beside its image.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "MessageDatabase/database_image.h"

namespace edb {

std::string EncodeExtension(const ExtensionRecord& record);

// Nothing when anything is damaged. What newer writers append is ignored.
std::optional<ExtensionRecord> DecodeExtension(std::string_view bytes);

}  // namespace edb
