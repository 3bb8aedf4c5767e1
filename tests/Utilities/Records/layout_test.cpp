// The generated databases and the table of records against the compiler's own word.
#include <gtest/gtest.h>

#include <cstddef>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <tuple>

#include "Utilities/DataLibraryWrapper/velk_db_parser.h"
#include "Utilities/Records/library_resource.h"
#include "Utilities/Records/record_table.h"
#include "support/target_database.h"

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

CVelkDbParser::Pointer Load(int resource) {
  return CVelkDbParser::LoadEmbedded(LibraryResource(resource));
}

Layout LayoutOf(const CVelkDbParser& database) {
  Layout layout;
  for (const auto* definitions : {&database.types().structs, &database.types().unions}) {
    for (const auto& [name, definition] : *definitions) {
      layout.emplace(name, "", 0, definition.size);
      for (const edb::Declaration& member : definition.members) {
        layout.emplace(name, member.name, member.offset, member.size);
      }
    }
  }
  return layout;
}

TEST(Layout, OfTheDatabasesIsTheCompilers) {
  EXPECT_EQ(LayoutOf(*Load(kModemDatabaseXml)), LayoutOf(kModemRows));
  EXPECT_EQ(LayoutOf(*Load(kApDatabaseXml)), LayoutOf(kApRows));
}

// What codecs and commands look up by name.
TEST(Layout, LeadsToMembersByTheirPaths) {
  struct Case {
    int resource;
    const char* name;
    const char* path;
    int offset;
  };
  for (const Case& c : {
           Case{kModemDatabaseXml, "FT_H", "header.msg_len", 2},
           Case{kModemDatabaseXml, "FT_REG_READ", "header.header.ref_count", 0},
           Case{kModemDatabaseXml, "FT_PMIC_REG_READ", "addr", 8},
           Case{kModemDatabaseXml, "FT_UTILITY_COMMAND_REQ", "cmd.CheckIfFuncExist.query_op_code",
                16},
           Case{kModemDatabaseXml, "dhl_velk_cnf_primitive_header_struct", "peer_len", 18},
           Case{kModemDatabaseXml, "tst_log_prim_header_struct_3g", "local_len", 14},
           Case{kModemDatabaseXml, "VelkVpaVoltageList", "level[254]", 2040},
           Case{kApDatabaseXml, "FT_IS_ALIVE_CNF", "header.id", 2},
       }) {
    EXPECT_EQ(Load(c.resource)->GetMemberOffsetByPath(c.name, c.path), c.offset) << c.name;
  }
  const auto ap = Load(kApDatabaseXml);
  const edb::EnumDef* modules = ap->types().ModuleTypeEnum();
  ASSERT_NE(modules, nullptr);
  EXPECT_NE(modules->ValueOf("MOD_TST_READER"), nullptr);
}

TEST(Layout, OfTargetsDiffersByGeneration) {
  const auto load = [](int generation) {
    return CVelkDbParser::LoadFromFile(TargetDatabasePath(generation));
  };
  EXPECT_EQ(load(90)->types().FindTypedef("dhl_cmd_swla_query_header_struct")->size, 1);
  EXPECT_EQ(load(91)->types().FindTypedef("dhl_cmd_swla_query_header_struct")->size, 4);
  const auto target = load(92);
  EXPECT_NE(target->types().FindEnum("dhl_protocol_info")->ValueOf("DHL_HEADER_CHECKSUM"), nullptr);
  EXPECT_TRUE(target->GetNvramLidTable().contains("NVRAM_EF_SAMPLE_LID"));
  EXPECT_NE(target->types().FindTypedef("TARGET_SW_VERSION_FOR_TRAWLIX"), nullptr);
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
