// A database as an editor holds it.
#pragma once

#include <exception>
#include <optional>
#include <string_view>

#include "Utilities/DataLibraryWrapper/velk_db_parser.h"

struct NvramTree {
  const CVelkDbParser::Pointer database;
  std::optional<NvramRecordTypeMap::const_iterator> next_lid = {};
};

// The tree's exports have no result codes: when memory runs out, they find nothing.
template <class Result, class Body>
Result OrElse(Result nothing, Body body) noexcept {
  try {
    return body();
  } catch (const std::exception&) {
    return nothing;
  }
}

inline std::string_view NameOrEmpty(const char* name) { return name != nullptr ? name : ""; }
