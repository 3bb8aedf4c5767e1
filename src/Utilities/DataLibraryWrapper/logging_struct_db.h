// Shows the structures that a connection sends and receives in its trace: every member with its
// name and value, laid out by a message database.
//
// Keeps nothing between calls, so any thread may ask at any time.
#pragma once

#include <cstddef>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "CommonUtility/msg_log_entry.h"
#include "Utilities/DataLibraryWrapper/velk_db_parser.h"

class LoggingStructDb {
 public:
  // The database may be null: it knows no structure then.
  explicit LoggingStructDb(CVelkDbParser::Pointer database) : database_(std::move(database)) {}

  // One entry for the structure or, when `array` is set, one for each whole structure in the bytes.
  // Nothing when the database doesn't know it. Members that lie outside of the bytes are left out,
  // as are those that hold a pointer or a number that isn't 8, 16 or 32 bits wide.
  //
  // `union_members` name what to show of the unions, in the order in which these appear.
  std::optional<std::vector<MsgLogEntry>> FindStructure(
      std::string_view struct_name, std::span<const std::byte> bytes,
      std::span<const std::string_view> union_members = {}, bool array = false) const;

 private:
  const CVelkDbParser::Pointer database_;
};
