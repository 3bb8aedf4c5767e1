#include "MessageDatabase/ChunkContainer.h"

namespace edb {

bool IsChunkedDatabase(std::string_view bytes) {
  return bytes.size() >= 16 && bytes.starts_with("CATD") && bytes.substr(12, 4) == "HEAD";
}

// The chunked form can't be read or written yet: such databases are refused.
std::unique_ptr<DatabaseHandle> ReadChunkedDatabase(std::string_view) { return nullptr; }

std::optional<std::string> WriteChunkedDatabase(const DatabaseHandle&) { return std::nullopt; }

}  // namespace edb
