// The generated databases and the table of records against the compiler's own word.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstddef>
#include <sstream>
#include <string>
#include <tuple>
#include <vector>

#include "Utilities/Records/LibraryResource.h"
#include "Utilities/Records/RecordTable.h"

// A record itself has no member name.
using LayoutRow = std::tuple<std::string, std::string, std::size_t, std::size_t>;

#define LAYOUT_ROWS kModemRows
#include "modem_layout.inc"
#undef LAYOUT_ROWS
#define LAYOUT_ROWS kApRows
#include "ap_layout.inc"
#undef LAYOUT_ROWS
#define LAYOUT_ROWS kCallerRows
#include "caller_layout.inc"

namespace {

std::string Attribute(const std::string& line, const std::string& name) {
  const std::size_t start = line.find(" " + name + "=\"");
  if (start == std::string::npos) return {};
  const std::size_t value = start + name.size() + 3;
  return line.substr(value, line.find('"', value) - value);
}

std::vector<LayoutRow> RowsOf(const std::string& database) {
  std::vector<LayoutRow> rows;
  std::istringstream lines(database);
  std::string record;
  for (std::string line; std::getline(lines, line);) {
    const std::string name = Attribute(line, "name");
    const std::size_t size = std::atoi(Attribute(line, "size").c_str());
    const std::size_t offset = std::atoi(Attribute(line, "offset").c_str());
    if (line.find("<Struct ") != std::string::npos || line.find("<Union ") != std::string::npos) {
      record = name;
      rows.emplace_back(record, "", 0, size);
    } else if (line.find("<Field ") != std::string::npos) {
      rows.emplace_back(record, name, offset, size);
    }
  }
  return rows;
}

std::vector<LayoutRow> Sorted(std::vector<LayoutRow> rows) {
  std::sort(rows.begin(), rows.end());
  return rows;
}

TEST(Layout, OfTheDatabasesIsTheCompilers) {
  EXPECT_EQ(Sorted(RowsOf(LibraryResource(kModemDatabaseXml))),
            Sorted({std::begin(kModemRows), std::end(kModemRows)}));
  EXPECT_EQ(Sorted(RowsOf(LibraryResource(kApDatabaseXml))),
            Sorted({std::begin(kApRows), std::end(kApRows)}));
}

TEST(Layout, OfTheRecordTableIsTheCompilers) {
  std::vector<LayoutRow> rows;
  for (const records::Record* record : records::AllRecords()) {
    rows.emplace_back(record->name, "", 0, record->size);
    for (const records::Member& member : record->members) {
      std::size_t size = member.size;
      for (const std::uint32_t extent : member.Extents()) size *= extent;
      rows.emplace_back(record->name, member.name, member.offset, size);
    }
  }
  EXPECT_EQ(Sorted(rows), Sorted({std::begin(kCallerRows), std::end(kCallerRows)}));
}

}  // namespace
