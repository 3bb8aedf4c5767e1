// The plain form of a message database: one image, compressed and enciphered.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "MessageDatabase/database_image.h"

namespace edb {

// Databases made elsewhere are enciphered with a key of their maker. It is tried before our own;
// empty removes it. Anything but 256 bytes is refused.
bool SetPayloadKey(std::string_view key);

// Bytes behind the image are ignored. Nothing for what can't be read whole.
std::optional<DatabaseImage> ReadPlainImage(std::string_view bytes);

// Always serialised anew, in the image's version but at least 5.0. Nothing when the image holds
// what that version can't say.
std::optional<std::string> WritePlainImage(const DatabaseImage& image);

}  // namespace edb
