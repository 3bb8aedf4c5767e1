// The chunked form of a message database: a directory of typed chunks.
//
// Chunk 1 holds a plain image (plain_container.h) with everything but the types and the traces of
// the protocol stack, whose raw tables (raw_tables.h) are chunk 2; chunk 5 holds the extension
// record.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "MessageDatabase/database.h"

namespace edb {

// Whether the bytes begin like a chunked database. Others may still be a plain one.
bool IsChunkedDatabase(std::string_view bytes);

// Null for anything that can't be read whole. The caller finishes with FinishLoading.
std::unique_ptr<DatabaseHandle> ReadChunkedDatabase(std::string_view bytes);

// Nothing when the database holds what the form can't say, as an enum of one byte.
std::optional<std::string> WriteChunkedDatabase(const DatabaseHandle& database);

}  // namespace edb
