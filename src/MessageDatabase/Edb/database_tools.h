// For tools that build database files.
#pragma once

#include <iosfwd>
#include <map>
#include <string>
#include <string_view>

#include "MessageDatabase/database.h"

namespace edb {

// Writes a database of either form as a chunked one. False when the form can't hold it or the
// stream doesn't take it.
bool ConvertToChunkedContainer(const DatabaseHandle& source, std::ostream& stream);

// The struct that describes a message, by convention: "foo_req_struct" for MSG_ID_FOO_REQ.
std::string MessageStructName(std::string_view message);

struct MessageStruct {
  std::string module;
  std::string struct_name;
};
// All messages by name, from the generated enums that number them module by module.
std::map<std::string, MessageStruct> BuildMessageStructTable(const DatabaseImage& image);

}  // namespace edb
