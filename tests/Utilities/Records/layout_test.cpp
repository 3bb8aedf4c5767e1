// The generated databases and the table of records against the compiler's own word.
#include <gtest/gtest.h>

#include <cstddef>
#include <cstdlib>
#include <set>
#include <span>
#include <sstream>
#include <string>
#include <string_view>
#include <tuple>

#include "Utilities/Records/LibraryResource.h"
#include "Utilities/Records/RecordTable.h"

struct LayoutRow {
  const char* record;
  const char* member;  // empty for the record itself
  std::size_t offset, size;
};

#define LAYOUT_ROWS kModemRows
#include "modem_layout.inc"
#undef LAYOUT_ROWS
#define LAYOUT_ROWS kApRows
#include "ap_layout.inc"
#undef LAYOUT_ROWS
#define LAYOUT_ROWS kCallerRows
#include "caller_layout.inc"

namespace {

using Layout = std::multiset<std::tuple<std::string, std::string, std::size_t, std::size_t>>;

Layout LayoutOf(std::span<const LayoutRow> rows) {
  Layout layout;
  for (const LayoutRow& row : rows) layout.emplace(row.record, row.member, row.offset, row.size);
  return layout;
}

std::string Attribute(const std::string& line, const std::string& name) {
  const std::size_t start = line.find(" " + name + "=\"");
  if (start == std::string::npos) return {};
  const std::size_t value = start + name.size() + 3;
  return line.substr(value, line.find('"', value) - value);
}

Layout LayoutOf(std::string_view database) {
  Layout layout;
  std::istringstream lines{std::string(database)};
  std::string record;
  for (std::string line; std::getline(lines, line);) {
    const std::string name = Attribute(line, "name");
    const std::size_t size = std::atoi(Attribute(line, "size").c_str());
    const std::size_t offset = std::atoi(Attribute(line, "offset").c_str());
    if (line.find("<Struct ") != std::string::npos || line.find("<Union ") != std::string::npos) {
      record = name;
      layout.emplace(record, "", 0, size);
    } else if (line.find("<Field ") != std::string::npos) {
      layout.emplace(record, name, offset, size);
    }
  }
  return layout;
}

TEST(Layout, OfTheDatabasesIsTheCompilers) {
  EXPECT_EQ(LayoutOf(LibraryResource(kModemDatabaseXml)), LayoutOf(kModemRows));
  EXPECT_EQ(LayoutOf(LibraryResource(kApDatabaseXml)), LayoutOf(kApRows));
}

TEST(Layout, OfTheRecordTableIsTheCompilers) {
  Layout layout;
  for (const records::Record* record : records::AllRecords()) {
    layout.emplace(record->name, "", 0, record->size);
    for (const records::Member& member : record->members) {
      std::size_t size = member.size;
      for (const std::uint32_t extent : member.Extents()) size *= extent;
      layout.emplace(record->name, member.name, member.offset, size);
    }
  }
  EXPECT_EQ(layout, LayoutOf(kCallerRows));
}

}  // namespace
