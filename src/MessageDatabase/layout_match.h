// Whether bytes that one database lays out are understood by the other.
#pragma once

#include <string_view>

#include "MessageDatabase/type_environment.h"

namespace edb {

// False when a member that both have under one name lies at another place or has another width.
// Only that tells: a database may write the same layout with other types or as mere bytes, group
// members or fill gaps, and a struct may go on where the other ends. True when one of them doesn't
// know the struct or union. For several of them in a row their sizes count, too.
bool LaysOutAlike(const TypeEnvironment& one, const TypeEnvironment& other, std::string_view name,
                  bool in_a_row);

}  // namespace edb
