// A database image in which every field of every record has a value of its own, so that a field
// that gets lost or swapped on its way through a stored form shows.
#pragma once

#include <string>
#include <utility>

#include "MessageDatabase/database_image.h"

// From version 6 on with the records that older forms can't hold.
edb::DatabaseImage MakeSampleImage(edb::FormatVersion version);

// Declarations and definitions for hand-made types.
edb::Declaration MakeMember(std::uint32_t kind, const std::string& name, std::int32_t offset,
                            std::int32_t size, std::vector<std::int32_t> dimensions = {},
                            const std::string& type_name = {});
edb::StructDef MakeStruct(const std::string& name, std::int32_t size,
                          std::vector<edb::Declaration> members);

// Numbers and texts as a file has them, each in its own width. It knows nothing of records.
template <class... T>
std::string Stored(const T&... fields) {
  edb::ByteWriter bytes;
  bytes(fields...);
  return std::move(bytes).bytes();
}
