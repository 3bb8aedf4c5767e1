// The body of a stored database: a whole image as plain bytes.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "MessageDatabase/database_image.h"

namespace edb {

// Nothing when the version can't say what the image holds.
std::optional<std::string> EncodeImage(const DatabaseImage& image, FormatVersion version);

// Nothing when anything is damaged. Bytes behind the image are ignored.
std::optional<DatabaseImage> DecodeImage(std::string_view body, FormatVersion version);

}  // namespace edb
