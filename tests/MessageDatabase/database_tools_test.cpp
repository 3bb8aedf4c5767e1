/*
 * Tests conversion to the chunked container, the table from message names to modules and structs,
 * the comparison of two databases, and AES in CFB mode. Comparisons report their findings as text,
 * which the test catches through the debug sink.
 */
#include "MessageDatabase/Edb/database_tools.h"

#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include "MessageDatabase/Edb/database_comparison.h"
#include "MessageDatabase/aes_cfb.h"
#include "MessageDatabase/sample_image.h"
#include "System/system.h"

namespace edb {
namespace {

TEST(DatabaseTools, ConvertLeavesTheSourceAlone) {
  DatabaseHandle source;
  source.image.Environment(0).structs["S"] =
      MakeStruct("S", 4, {MakeMember(type_word::kInt, "i", 0, 4)});
  source.image.flag_names = {"name"};
  // A full copy, since the conversion gets the source itself and could alter it.
  const DatabaseImage before = source.image;
  std::stringstream stream;
  EXPECT_TRUE(ConvertToChunkedContainer(source, stream));
  EXPECT_TRUE(source.image == before);
  const auto converted = LDDBImp().ReadDatabase(stream.str());
  ASSERT_NE(converted, nullptr);
  EXPECT_EQ(converted->image.Environment(0).FindStruct("S")->members.size(), 1u);
  EXPECT_EQ(converted->image.flag_names, before.flag_names);

  // On Linux this device opens normally but refuses what is written, so the conversion has to
  // notice a failing stream.
  std::ofstream full("/dev/full");
  EXPECT_FALSE(ConvertToChunkedContainer(source, full));
}

TEST(DatabaseTools, MessagesTellTheirStructs) {
  DatabaseImage image;
  auto& enums = image.Environment(0).enums.definitions;
  // Two enums count: those with both the `__cgen_msg_type_id_` start and the `_CODE_BEGIN` end.
  // What lies between names the module, less a leading `MSG_ID_`, so `MSG_ID_L1` gives `L1`. The
  // third enum lacks the end and the fourth the start.
  enums["__cgen_msg_type_id_MSG_ID_L1_CODE_BEGIN"].items = {{"MSG_ID_FOO_REQ", 1}};
  enums["__cgen_msg_type_id_NAS_CODE_BEGIN"].items = {{"short", 2}};
  enums["__cgen_msg_type_id_RRC"].items = {{"MSG_ID_NOT_HERE", 3}};
  enums["L1_CODE_BEGIN"].items = {{"MSG_ID_NOR_HERE", 4}};
  const auto table = BuildMessageStructTable(image);
  ASSERT_EQ(table.size(), 2u);
  EXPECT_EQ(table.at("MSG_ID_FOO_REQ").module, "L1");
  EXPECT_EQ(table.at("MSG_ID_FOO_REQ").struct_name, "foo_req_struct");
  EXPECT_EQ(table.at("short").module, "NAS");
}

TEST(DatabaseComparison, TellsWhatDiffers) {
  std::string output;
  sys::SetDebugSink([&](std::string_view text) { output += text; });
  TypeEnvironment a, b;
  a.messages[1] = MakeMember(type_word::kInt, "", 0, 4);
  // Indexing adds an empty declaration. It differs from the int in `a`, yet the tables are equal,
  // because message ids are compared and not their declarations.
  b.messages[1];
  EXPECT_TRUE(MessagesEqual(a, b));
  a.messages[2];
  EXPECT_FALSE(MessagesEqual(a, b));
  b.messages[3];
  EXPECT_FALSE(MessagesEqual(a, b));
  EXPECT_FALSE(IdTablesEqual({{{1, "a"}}, {}}, {{{1, "A"}}, {{2, "b"}}}));
  // The sink holds a reference to the local `output`, so it must be taken out before the test
  // returns.
  sys::SetDebugSink(nullptr);
  EXPECT_EQ(output,
            "The size of Msg IDs didn't match!\nThe msg Database didn't match.\n"
            "Msgid: 2 vs 3 didn't match\nThe msg Database didn't match.\n"
            "The Module id didn't match.\n");

  a.structs["S"] = MakeStruct("S", 4, {MakeMember(type_word::kInt, "i", 0, 4)});
  // Size and offset differ from those in `a` and the tables still compare equal; a changed member
  // name does not pass.
  b.structs["S"] = MakeStruct("S", 8, {MakeMember(type_word::kInt, "i", 4, 4)});
  EXPECT_TRUE(TablesEqual(a.structs, b.structs));
  b.structs["S"].members[0].name = "j";
  EXPECT_FALSE(TablesEqual(a.structs, b.structs));
}

// NIST SP 800-38A, F.3.13.
TEST(AesCfb, MatchesPublishedVector) {
  const KeyRecord key = {0x2B, 0x7E, 0x15, 0x16, 0x28, 0xAE, 0xD2, 0xA6, 0xAB, 0xF7, 0x15,
                         0x88, 0x09, 0xCF, 0x4F, 0x3C, 0,    1,    2,    3,    4,    5,
                         6,    7,    8,    9,    10,   11,   12,   13,   14,   15};
  // Twenty bytes are one AES block of 16 and 4 more, so the result must keep the length of the
  // text without padding. Neither literal contains a zero byte, which would end the string built
  // from it.
  const std::string text =
      "\x6B\xC1\xBE\xE2\x2E\x40\x9F\x96\xE9\x3D\x7E\x11\x73\x93\x17\x2A\xAE\x2D\x8A\x57";
  const std::string cipher =
      "\x3B\x3F\xD9\x2E\xB7\x2D\xAD\x20\x33\x34\x49\xF8\xE8\x3C\xFB\x4A\xC8\xA6\x45\x37";
  EXPECT_EQ(EncryptBufferAesCfb(text, key), cipher);
  EXPECT_EQ(DecryptBufferAesCfb(cipher, key), text);
}

}  // namespace
}  // namespace edb
