/*
 * Tests reading and writing struct members in raw buffers, where a database supplies offset, size
 * and type. The fixture connects a database, a link that hands it out, and the wrapper under test,
 * and sends the wrapper's messages to a log file that tests read back. Most calls return 0 for
 * success and a distinct code per cause of failure. A refused call must leave the caller's buffer
 * or output untouched, which the tests detect by filling them with known values first.
 */
#include "Utilities/DataLibraryWrapper/velk_dl_wrapper.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "MessageDatabase/type_word.h"
#include "System/file.h"
#include "Utilities/DataLibraryWrapper/demo_database.h"
#include "support/scratch_folder.h"

namespace {

using Bytes = std::string;

// A minimal link that owns one database and lends it to the wrapper as a plain pointer. The member
// is public so that a test can clear it and see how calls behave without a database.
class DemoLink : public CVelkDlHandle {
 public:
  explicit DemoLink(CVelkDbParser::Pointer database) : messages(std::move(database)) {}
  const CVelkDbParser* GetPrimitiveDbParser() const override { return messages.get(); }

  CVelkDbParser::Pointer messages;
};

// Runs the tests for both forms of the demo database, with a fresh folder, log file and wrapper
// for each.
class Members : public testing::TestWithParam<DemoForm> {
 protected:
  Members() {
    TLogger::ILogger* logger = TLogger::GetLogger("members", true, true);
    const std::unique_ptr<TLogger::IConfiguration> configuration = logger->GetConfiguration();
    // Leaves the bare message, so that traces can be compared as exact texts without a time or
    // level.
    configuration->SetPattern("%msg");
    configuration->SetFilePath((folder_ / "trace.log").c_str());
    logger->ApplyConfiguration(*configuration);
    // The 7 is the number that appears as <7> in the expected traces.
    wrapper_.SetHandle(trace_ = {7, logger});
  }

  // What has been traced since the last call.
  std::string Trace() {
    const std::string text = sys::ReadWholeFile(folder_ / "trace.log").value_or("");
    // The position rests on the log file growing only. If it shrank below traced_, substr would
    // throw.
    const std::string added = text.substr(traced_);
    traced_ = text.size();
    return added;
  }

  // The order of the members matters: database_ is copied into link_, and wrapper_ keeps the
  // address of link_, so each must be built before the next and outlive it.
  const ScratchFolder folder_;
  const CVelkDbParser::Pointer database_ = GetParam().open();
  DemoLink link_{database_};
  CVelkDlWrapper wrapper_{&link_};
  HandleTrace trace_;
  std::size_t traced_ = 0;
};
INSTANTIATE_TEST_SUITE_P(, Members, testing::ValuesIn(kDemoForms),
                         [](const auto& form) { return form.param.name; });

// Writes values of several types into members of several sizes. Unforced, a narrower value fills
// just its own bytes: 171 as one byte into an int stores AB and leaves three bytes alone. Forced,
// it is brought to the member's size, so -1 as one byte becomes FF FF FF FF, and 0x11223344 into a
// short is cut to 0x3344.
TEST_P(Members, WritesNoMoreThanTheMember) {
  constexpr QBTtype::Tag kNone = QBTtype::kNone;
  const struct {
    const char* type;
    const char* path;
    QBTtype value;
    // Allows conversion between sizes. A wider value for a short is refused without it, whereas
    // the one-byte enum mode takes the low byte of an int even so.
    bool force;
    int result;
    int offset = 0;
    Bytes written = {};
  } cases[] = {
      {"demo_pm", "power", QBTtype(0x11223344), false, 0, 0, "\x44\x33\x22\x11"},
      {"demo_pm", "power", QBTtype(std::uint8_t{171}), false, 0, 0, "\xAB"},
      {"demo_pm", "power", QBTtype(std::uint8_t{171}), true, 0, 0, Bytes("\xAB\0\0\0", 4)},
      {"demo_pm", "power", QBTtype(std::int8_t{-1}), true, 0, 0, "\xFF\xFF\xFF\xFF"},
      {"demo_pm", "gain", QBTtype(0x11223344u), false, CVelkDlWrapper::kWrongType},
      {"demo_pm", "gain", QBTtype(0x11223344u), true, 0, 4, "\x44\x33"},
      {"demo_pm", "gain", QBTtype(std::uint16_t{0x1234}), false, 0, 4, "\x34\x12"},
      {"demo_pm", "gain", QBTtype(1, kNone), false, CVelkDlWrapper::kWrongType},
      {"demo_pm", "gains", QBTtype(1), true, CVelkDlWrapper::kNoMember},
      {"demo_rec", "tab[1][2]", QBTtype(std::int16_t{-2}), false, 0, 18, "\xFE\xFF"},
      {"demo_rec", "tab[1][3]", QBTtype(std::int16_t{-2}), false, CVelkDlWrapper::kNoMember},
      {"demo_rec", "mode", QBTtype(0x01020304), false, 0, 20, "\x04"},
      {"demo_rec", "cfg", QBTtype(std::uint16_t{0x1234}), true, 0, 21, "\x34"},
      {"demo_list", "modes[3]", QBTtype(3), false, 0, 59, "\x03"},
      {"demo_list", "ticks", QBTtype(std::uint64_t{0x1122334455667788}), false, 0, 40,
       "\x88\x77\x66\x55\x44\x33\x22\x11"},
      {"demo_list", "temperature", QBTtype(-2), true, 0, 48, "\xFE\xFF\xFF\xFF\xFF\xFF\xFF\xFF"},
      {"demo_list", "nothing", QBTtype(1), true, CVelkDlWrapper::kNoMember},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(std::string(c.path) + " = " + c.value.ToString());
    const unsigned size = database_->types().FindStruct(c.type)->size;
    // The filler 0xEE differs from the bytes written, so a write outside the member shows up in
    // the comparison below.
    Bytes buffer(size, '\xEE');
    Bytes expected = buffer;
    // For a failing case written is empty, which leaves the expectation equal to the untouched
    // buffer.
    expected.replace(c.offset, c.written.size(), c.written);
    EXPECT_EQ(wrapper_.FillMemberFieldInternal(buffer.data(), size, c.path, c.type, c.value,
                                               database_.get(), c.force),
              c.result);
    EXPECT_EQ(buffer, expected);
    // A message has to appear exactly when the call fails, as tracing of successful calls is off
    // here.
    EXPECT_EQ(Trace().empty(), c.result == 0);
  }
}

// The member decides about the sign, not the type asked for: gain holds FE FF and gives -2 even
// when read as unsigned long, with the tag changed to int. Likewise count gives 65535 as unsigned
// int when int is asked for.
TEST_P(Members, ReadsWithTheMembersSign) {
  Bytes record(72, '\0');
  record.replace(4, 2, "\xFE\xFF");                           // pm[0].gain
  record.replace(8, 4, "\x44\x33\x22\xF1");                   // pm[1].power
  record.replace(40, 8, "\x88\x77\x66\x55\x44\x33\x22\xF1");  // ticks
  record.replace(48, 8, "\xFB\xFF\xFF\xFF\xFF\xFF\xFF\xFF");  // temperature
  record.replace(56, 1, "\xFF");                              // modes[0]
  record.replace(66, 2, "\xFF\xFF");                          // count
  // Forced reads keep the low bytes, so power with 0xF1223344 read as a short gives 0x3344. An
  // enum byte of FF comes back as 255, although demo_mode has an enumerator of -1. A double is
  // refused even when forced.
  const struct {
    const char* path;
    int asked;
    bool force;
    int result;
    std::int64_t value = 0;
    int tag = 0;
  } cases[] = {
      {"pm[0].gain", QBTtype::kShort, false, 0, -2, QBTtype::kShort},
      {"pm[0].gain", QBTtype::kInt, false, 0, -2, QBTtype::kInt},
      {"pm[0].gain", QBTtype::kULong, false, 0, -2, QBTtype::kInt},
      {"count", QBTtype::kInt, false, 0, 65535, QBTtype::kUInt},
      {"pm[1].power", QBTtype::kShort, false, CVelkDlWrapper::kWrongType},
      {"pm[1].power", QBTtype::kShort, true, 0, 0x3344, QBTtype::kShort},
      {"ticks", QBTtype::kULongLong, false, 0, std::int64_t(0xF122334455667788),
       QBTtype::kULongLong},
      {"ticks", QBTtype::kUInt, true, 0, 0x55667788, QBTtype::kUInt},
      {"temperature", QBTtype::kLongLong, false, 0, -5, QBTtype::kLongLong},
      {"modes[0]", QBTtype::kInt, false, 0, 255, QBTtype::kUInt},
      {"modes[0]", QBTtype::kNone, false, CVelkDlWrapper::kNoValueToRead},
      {"modes[0]", QBTtype::kNone, true, 0, 255, QBTtype::kUInt},
      {"ratio", QBTtype::kLongLong, true, CVelkDlWrapper::kNoValueToRead},
      {"pm[3].gain", QBTtype::kShort, true, CVelkDlWrapper::kNoMember},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(std::string(c.path) + " as " + DlMemberTypeName(c.asked));
    // The value 0x5A5A is not among the results, so the checks below can tell that a failed read
    // left both the tag and the value alone.
    QBTtype output(0x5A5A, c.asked);
    EXPECT_EQ(wrapper_.GetMemberFieldInternal(record.data(), record.size(), c.path, "demo_list",
                                              &output, database_.get(), c.force),
              c.result);
    EXPECT_EQ(output.tag, c.result == 0 ? c.tag : c.asked);
    EXPECT_EQ(output.AsInt64(), c.result == 0 ? c.value : 0x5A5A);
  }
}

TEST_P(Members, EndWithTheBuffer) {
  Bytes buffer(72, '\xEE');
  int value = 5;
  // The member last covers bytes 68 to 71, so a length of 71 is one byte short although the buffer
  // itself is larger.
  EXPECT_EQ(wrapper_.FillMemberField(buffer.data(), 71, "last", "demo_list", 1), 7);
  EXPECT_EQ(buffer, Bytes(72, '\xEE'));
  EXPECT_EQ(Trace(),
            " ERROR: <7> FillMemberField(): exceed output buffer!, demo_list->(INT   )last, "
            "(INT)input, (offset(68)+size_out(4)) > buf_out_len(71).\n");
  EXPECT_EQ(wrapper_.GetMemberField(buffer.data(), 71, "last", "demo_list", &value), 7);
  // The refused read must not have touched the variable.
  EXPECT_EQ(value, 5);
  EXPECT_EQ(wrapper_.FillMemberField(buffer.data(), 72, "last", "demo_list", -1), 0);
  EXPECT_EQ(wrapper_.GetMemberField(buffer.data(), 72, "last", "demo_list", &value), 0);
  EXPECT_EQ(value, -1);

  // A null buffer, a length of zero and a null path share one code, which comes before any
  // question about the member.
  EXPECT_EQ(wrapper_.FillMemberField(nullptr, 72, "last", "demo_list", 1), 1);
  EXPECT_EQ(wrapper_.FillMemberField(buffer.data(), 0, "last", "demo_list", 1), 1);
  EXPECT_EQ(wrapper_.FillMemberField(buffer.data(), 72, nullptr, "demo_list", 1), 1);
  // Only the link drops its pointer. The fixture still holds the database, so what is tested is a
  // link without one, not a dangling pointer.
  link_.messages = nullptr;
  EXPECT_EQ(wrapper_.FillMemberField(buffer.data(), 72, "last", "demo_list", 1), -1000);
  EXPECT_EQ(wrapper_.GetMemberField(buffer.data(), 72, "last", "demo_list", &value), -1000);
}

TEST_P(Members, AtAnOffsetThatTheCallerKnows) {
  Bytes buffer(12, '\xEE');
  const auto fill = [&](unsigned offset, const QBTtype& value) {
    // The names x and y exist in no definition. Here the offset and the size of the value decide
    // alone.
    return wrapper_.FillMemberFieldByOffsetInternal(buffer.data(), 12, offset, "x", "y", value);
  };
  // Eight bytes from offset 4 end exactly at 12, while from offset 5 they would end at 13.
  EXPECT_EQ(fill(4, QBTtype(std::int64_t{-2})), 0);
  EXPECT_EQ(fill(5, QBTtype(std::int64_t{-2})), 7);
  // In 32 bits this offset plus 1 wraps to 0, which would pass a simple comparison with the
  // length, so the check must hold without that sum wrapping.
  EXPECT_EQ(fill(0xFFFFFFFF, QBTtype(std::int8_t{1})), 7);
  EXPECT_EQ(buffer, "\xEE\xEE\xEE\xEE\xFE\xFF\xFF\xFF\xFF\xFF\xFF\xFF");
  std::int64_t wide = 0;
  std::uint16_t narrow = 0;
  EXPECT_EQ(wrapper_.GetMemberFieldByOffset(buffer.data(), 12, 4, "x", "y", &wide), 0);
  EXPECT_EQ(wrapper_.GetMemberFieldByOffset(buffer.data(), 12, 10, "x", "y", &narrow), 0);
  // Bytes 11 and 12 are asked for and the buffer ends at 11. The value from the call before has to
  // survive, as checked below.
  EXPECT_EQ(wrapper_.GetMemberFieldByOffset(buffer.data(), 12, 11, "x", "y", &narrow), 7);
  EXPECT_EQ(wide, -2);
  EXPECT_EQ(narrow, 0xFFFF);
}

TEST_P(Members, AreTracedWhenTheUserAsksForIt) {
  // The setup file must be there before the wrapper is made, since the folder is given to its
  // constructor. The fixture's own wrapper was made without a folder and cannot serve here.
  ASSERT_TRUE(sys::ReplaceFile(folder_ / "MF_Setup.txt", "[Debug Info]\nTurnOnDebugLog = yes\n"));
  CVelkDlWrapper wrapper(&link_, folder_.path());
  wrapper.SetHandle(trace_);
  Bytes buffer(24, '\xEE');
  std::int8_t value = 0;
  EXPECT_EQ(wrapper.FillMemberField(buffer.data(), 24, "tab[0][1]", "demo_rec", std::int16_t{-2}),
            0);
  EXPECT_EQ(wrapper.GetMemberField(buffer.data(), 24, "mode", "demo_rec", &value), 0);
  // With the setting on, successful calls are traced too. The offset 10 is 8 for tab plus one
  // short, and the unsigned 238 stands for the filler byte EE in mode.
  EXPECT_EQ(Trace(),
            "<7> FillMemberField(): demo_rec->(SHORT )tab[0][1]=-2(0xFFFE) <-- (SHORT)input="
            "-2(0xFFFE), offset(10), align(0), size(2).\n"
            "<7> GetMemberField(): demo_rec->(CHAR  )mode=238(0xEE), offset(20), align(0), "
            "size(1).\n");
}

TEST_P(Members, ArraysOfBytes) {
  Bytes buffer(72, '\xEE');
  const auto fill = [&](const char* path, const Bytes& source, unsigned length = 72) {
    return wrapper_.FillMemberBuf(buffer.data(), length, path, "demo_list", source.data(),
                                  source.size());
  };
  // Eight bytes are offered to a member of six. The surplus is dropped, and the neighbours at 59
  // and 66 keep their filler.
  EXPECT_EQ(fill("mac", "abcdefgh"), 0);
  EXPECT_EQ(buffer.substr(59, 8),
            "\xEE"
            "abcdef"
            "\xEE");
  // A shorter source replaces the beginning and leaves the rest as it was, without padding.
  EXPECT_EQ(fill("mac", "xy"), 0);
  EXPECT_EQ(buffer.substr(60, 6), "xycdef");
  // The member ends at 60 + 6 = 66, beyond the stated length of 65. The calls after it show
  // separate codes for a member that is no byte array, an empty source and an unknown name.
  EXPECT_EQ(fill("mac", "abcdef", 65), 6);
  EXPECT_EQ(fill("count", "abcdef"), 4);
  EXPECT_EQ(fill("mac", ""), 1);
  EXPECT_EQ(fill("nobody", "a"), 2);

  Bytes read(8, '\xEE');
  const auto get = [&](unsigned room, unsigned length = 72) {
    return wrapper_.GetMemberBuf(buffer.data(), length, "mac", "demo_list", read.data(), room);
  };
  EXPECT_EQ(get(8), 0);
  EXPECT_EQ(read, "xycdef\xEE\xEE");
  read.assign(8, '\xEE');
  // When the destination has less room than the member, the copy is cut to that room and still
  // counts as success.
  EXPECT_EQ(get(4), 0);
  EXPECT_EQ(read, "xycd\xEE\xEE\xEE\xEE");
  EXPECT_EQ(get(8, 65), 6);
}

TEST_P(Members, DescribedByADatabase) {
  const CVelkDbParser* const database = database_.get();
  const auto tab = wrapper_.GetStructMemberInternal("demo_rec", "tab", database);
  ASSERT_TRUE(tab);
  EXPECT_EQ(tab->offset, 8);
  EXPECT_EQ(tab->declaration.size, 12);
  EXPECT_EQ(tab->declaration.dimensions, (std::vector<std::int32_t>{2, 3}));
  EXPECT_EQ(tab->tag, QBTtype::kShort);
  EXPECT_EQ(tab->type_name, "SHORT");
  const auto cfg = wrapper_.GetStructMember("demo_rec", "cfg");
  EXPECT_EQ(cfg->type, type_word::kUnsigned | type_word::kChar) << "typedefs are followed";
  // The type is resolved through the typedef, but the name stays as declared. Members of plain
  // types get the upper-case names, such as SHORT.
  EXPECT_EQ(cfg->type_name, "kal_uint8");
  EXPECT_EQ(wrapper_.GetStructMember("demo_list", "ticks")->type_name, "ULONGLONG");
  EXPECT_EQ(wrapper_.GetStructMember("demo_list", "ratio")->type_name, "DOUBLE");
  EXPECT_FALSE(wrapper_.GetStructMember("demo_rec", "nobody"));
  EXPECT_FALSE(wrapper_.GetStructMember("demo_rec", nullptr));
  EXPECT_EQ(wrapper_.CheckIfStructMemberExist("body.pm", "demo_rec", database), 0);
  EXPECT_EQ(wrapper_.CheckIfStructMemberExist("body.mp", "demo_rec", database), 1);
  EXPECT_EQ(wrapper_.CheckIfStructMemberExist("body.pm", "demo_rec", nullptr), 1);

  unsigned size = 0, offset = 0;
  // Both outputs are required: a null offset is refused although size could have been filled in.
  EXPECT_EQ(wrapper_.QueryMemberField("body.pm.gain", "demo_rec", &size, nullptr, database), 1);
  EXPECT_EQ(wrapper_.QueryMemberField("body.pm.pain", "demo_rec", &size, &offset, database), 2);
  // Covers both failed calls, neither of which may store a size before the lookup has succeeded.
  EXPECT_EQ(size, 0u);
  EXPECT_EQ(wrapper_.QueryMemberField("body.pm.gain", "demo_rec", &size, &offset, database), 0);
  EXPECT_EQ(size, 2u);
  EXPECT_EQ(offset, 4u);
}

TEST_P(Members, SizesAndEnums) {
  int size = 0;
  EXPECT_EQ(wrapper_.GetStructSize("demo_pm_t", &size), 0);
  EXPECT_EQ(size, 8);
  // A struct name is unknown to the union query, which leaves the error message checked next.
  EXPECT_EQ(wrapper_.GetUnionSize("demo_pm", &size), 1);
  EXPECT_EQ(Trace(), " ERROR: <7> FillMemberField(): GetStruct(\"demo_pm\") fail!\n");
  EXPECT_EQ(wrapper_.GetUnionSize("demo_u", &size), 0);
  // The length is the size of peer_buff_struct in the demo database.
  EXPECT_EQ(wrapper_.GetPeerHeaderLen(), 10);

  int value = 0;
  char name[8] = "before";
  EXPECT_EQ(wrapper_.GetEnumValue("demo_mode", "MODE_OFF", &value), 0);
  EXPECT_EQ(value, -1);
  // An existing enum without this enumerator gives -2, a name that is no enum gives -1.
  EXPECT_EQ(wrapper_.GetEnumValue("demo_mode", "MODE_X", &value), -2);
  EXPECT_EQ(wrapper_.GetEnumValue("demo_rec", "MODE_ON", &value), -1);
  const CVelkDbParser* const database = database_.get();
  // MODE_ON has seven characters and needs an eighth for the terminating zero. The name is refused
  // whole rather than cut, and the buffer keeps its old text.
  EXPECT_EQ(wrapper_.GetEnumNameInternal("demo_mode", 3, name, 7, database), -2)
      << "no room for its end";
  EXPECT_STREQ(name, "before");
  // Two enumerators have the value 3, and the first one declared provides the name.
  EXPECT_EQ(wrapper_.GetEnumNameInternal("demo_mode", 3, name, 8, database), 0);
  EXPECT_STREQ(name, "MODE_ON");

  // Writes the key of the first enumerator into the file, replacing what was there. A path that
  // cannot be written gives 1, an unknown enum -1.
  EXPECT_EQ(wrapper_.GetEnumFileValue("demo_mode", folder_ / "name", database_.get()), 0);
  EXPECT_EQ(sys::ReadWholeFile(folder_ / "name"), "MODE_ON");
  EXPECT_EQ(wrapper_.GetEnumFileValue("demo_mode", folder_ / "no/folder", database_.get()), 1);
  EXPECT_EQ(wrapper_.GetEnumFileValue("nobody", folder_ / "name", database_.get()), -1);

  auto with_file = std::make_unique<edb::DatabaseHandle>();
  // The entry sits in a separate table, extra_enums, and its key holds the text to be written. The
  // call finds it by name just like an ordinary enum.
  with_file->image.extra_enums.definitions["a file"].items = {{"its bytes", 0}};
  const CVelkDbParser target(std::move(with_file));
  EXPECT_EQ(wrapper_.GetEnumFileValue("a file", folder_ / "name", &target), 0);
  EXPECT_EQ(sys::ReadWholeFile(folder_ / "name"), "its bytes");
}

}  // namespace
