// Message databases in XML, the form that people can write.
//
// Documents with a document type are refused: they could name other files or grow without end, and
// no database has one.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "MessageDatabase/database.h"

namespace DataLibraryOpenDB {

// Null when the text isn't a well-formed document with the root "DB".
std::unique_ptr<edb::DatabaseHandle> Load(std::string_view xml);

// 0 when the file begins like a database of version 1.0, else -1.
int CheckFile(const std::string& path);

// The texts of the nodes that an XPath expression selects, or its one value. For tools: it reads
// the whole document each time.
std::vector<std::string> EvaluateXPath(std::string_view xml, const char* expression);

}  // namespace DataLibraryOpenDB
