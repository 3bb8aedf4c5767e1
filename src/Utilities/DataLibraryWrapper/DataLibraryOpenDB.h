// Databases in XML.
//
// Documents with a document type are refused: they could name other files or grow without end, and
// no database has one.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Utilities/DataLibraryWrapper/DatalibraryBase.h"

namespace DataLibraryOpenDB {

// Nothing when the text isn't a well-formed document with the root "DB".
std::optional<DatalibraryBase> Load(std::string_view xml);

// 0 when the file begins like a database of version 1.0, else -1.
int CheckFile(const std::string& path);

// The texts of the nodes that an XPath expression selects, or its one value. For tools: it reads
// the whole document each time.
std::vector<std::string> EvaluateXPath(std::string_view xml, const char* expression);

}  // namespace DataLibraryOpenDB
