// What one database needs to know of another that belongs to the same target.
#pragma once

#include <cstdint>

#include "MessageDatabase/database_image.h"

namespace edb {

// Which part a database plays among several, by two enums that mark it. A test is 0 when the enum
// has the item asked for, 1 when it lacks it, 0xFF when there is no such enum.
struct MultiDatabaseDescriptor {
  std::uint32_t kind = 0;  // how many of the tests are stored
  std::uint8_t master_test = 0xFF;
  std::uint8_t core_test = 0xFF;
};
MultiDatabaseDescriptor ReadMultiDatabaseDescriptor(const DatabaseImage& image);

// In the target's text maps, gives structs that both databases reach by the same typedef the names
// that they have in the source.
void AlignStructNames(DatabaseImage& target, const DatabaseImage& source);

}  // namespace edb
