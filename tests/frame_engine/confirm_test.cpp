// The made-up confirms, against the database that the library embeds.
#include <gtest/gtest.h>

#include "Utilities/FrameSimulator/confirm_table.h"
#include "messages/modem/codes/message_ids.h"
#include "support/recorded_trace.h"

namespace {

using enum modem_id::ModemMessage;

using namespace std::string_literals;

class MadeUpConfirms : public testing::Test {
 protected:
  void SetUp() override { ASSERT_EQ(databases_.Initialize(DATA_LIBRARY_MODE_CONTAINER), 0); }

  // All bytes of its parameters and data are `fill`.
  FtTaskMessage Request(std::uint16_t id, std::uint8_t type, char fill, std::size_t data = 0) {
    FtTaskMessage request;
    databases_.GetPrimitive()->FillVelkPrimitiveFtHeader(0x1234, id, &request.local);
    const std::size_t size = request.local.size();
    request.local.resize(8);
    request.local += std::string{static_cast<char>(type), 0, 0, 0};
    request.local.resize(size, fill);
    if (data > 0) request.peer = std::string(8, '\0') + std::string(data, fill);
    return request;
  }
  std::optional<FtTaskMessage> Answer(const FtTaskMessage& request) {
    return CFtTaskMessageFactory(LibraryTrace(), databases_).CreateConfirm(request);
  }

  LinkDatabases databases_{{}};
};

TEST_F(MadeUpConfirms, EveryRowFindsItsMembers) {
  RecordedTrace trace;
  int rows = 0;
  for (const ConfirmFamily& family : ConfirmFamilies()) {
    for (const ConfirmRow& row : family.rows) {
      ++rows;
      const auto request = Request(family.request, row.type, 2, 30000);
      const auto confirm = Answer(request);
      if (!confirm) ADD_FAILURE() << family.builder << ' ' << row.type;
      if (!confirm) continue;
      EXPECT_EQ(confirm->local.substr(4, 4), "\x34\x12"s + char(family.request + 1) + '\0');
      EXPECT_EQ(confirm->local.substr(8, family.type_size),
                request.local.substr(8, family.type_size));
    }
  }
  EXPECT_EQ(rows, 95);
  EXPECT_FALSE(HasFailure()) << trace.Take();
}

TEST_F(MadeUpConfirms, HaveTheirValues) {
  EXPECT_EQ(Answer(Request(FT_IS_ALIVE_REQ, 0, 0)).value().local.substr(8), "T$$T");
  EXPECT_EQ(Answer(Request(FT_VER_INFO_REQ, 0, 0)).value().local.substr(8, 68),
            "I'm BB_CHIP" + std::string(52, ' ') + "\0E1 \0"s);

  FtTaskMessage read = Request(FT_NVRAM_READ_REQ, 0, 0);
  EXPECT_EQ(Answer(read).value().peer, "");
  read.local[10] = 10;
  EXPECT_EQ(Answer(read).value().peer.substr(8), std::string(10, '\x22'));

  const FtTaskMessage strings = Answer(Request(FT_MMRF_TEST_REQ, 99, 0)).value();
  EXPECT_EQ(strings.local.substr(12, 6), "\1\0\0\0\x0A\0"s);
  EXPECT_EQ(strings.peer.substr(8), "\5\0\7\0EEEEEEE"s + std::string(54400 - 11, '\0'));

  // Of seven bands that are asked for, five are described.
  const std::string bands = Answer(Request(FT_URF_TEST_REQ, 71, 7)).value().peer.substr(8);
  EXPECT_EQ(bands[bands.size() / 7 * 4], 7);
  EXPECT_EQ(bands.find_first_not_of('\0', bands.size() / 7 * 5), bands.npos);
}

TEST_F(MadeUpConfirms, AreNotMadeForOtherOrDamagedRequests) {
  const auto cut = [](FtTaskMessage request, std::size_t size) {
    request.local.resize(size);
    return request;
  };
  const std::pair<const char*, FtTaskMessage> kRequests[] = {
      {"empty", {}},
      {"register", Request(FT_REG_READ, 0, 0)},
      {"type without a row", Request(FT_URF_TEST_REQ, 63, 0)},
      {"customer without data", Request(FT_CUSTOMER_REQ, 0, 0)},
      {"no type", cut(Request(FT_ERF_TEST_REQ, 0, 0), 11)},
      {"short band list", cut(Request(FT_URF_TEST_REQ, 71, 3), 15)},
      {"band index 0", Request(FT_ERF_TEST_REQ, 9, 0)},
      {"band index 45", Request(FT_ERF_TEST_REQ, 9, 45)},
      {"hopping without data", Request(FT_ERF_TEST_REQ, 49, 0)},
      {"more frequencies than fit", Request(FT_ERF_TEST_REQ, 49, 100, 30000)},
      {"too long an answer", Request(FT_URF_TEST_REQ, 77, '\xFF')},
  };
  for (const auto& [name, request] : kRequests) EXPECT_FALSE(Answer(request)) << name;
}

}  // namespace
