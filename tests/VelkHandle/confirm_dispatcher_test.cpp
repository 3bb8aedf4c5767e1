#include "VelkHandle/confirm_dispatcher.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <future>
#include <vector>

#include "VelkHandle/message_dump.h"
#include "messages/modem/link.h"
#include "occupied_handle.h"

namespace {

using testing::ElementsAre;

std::vector<VELK_CNF_ERR_CODE> g_errors;

class ConfirmDispatcherTest : public OccupiedHandle {
 protected:
  void SetUp() override {
    OccupiedHandle::SetUp();
    g_errors.clear();
    handle_.SetCallbacks(
        {.confirm_error = [](VELK_CNF_ERR_CODE code) { g_errors.push_back(code); }});
  }

  void Receive(std::uint16_t id, std::uint16_t token, std::size_t size) {
    modem::FT_H header{};
    header.token = token;
    header.id = id;
    std::string local(reinterpret_cast<const char*>(&header), sizeof header);
    local.resize(size);
    dispatcher_.Internal_psCB({local, {}});
  }

  std::vector<VELK_CNF_ERR_CODE> Errors() {
    std::promise<void> idle;
    handle_.link().callbacks().Post([&idle] { idle.set_value(); });
    idle.get_future().wait();
    return std::exchange(g_errors, {});
  }

  ConfirmDispatcher dispatcher_{&handle_, kModem};
};

TEST_F(ConfirmDispatcherTest, ReportsWhatItCannotDeliver) {
  const struct {
    const char* what;
    std::uint16_t id, token;
    std::size_t size;
    std::vector<VELK_CNF_ERR_CODE> errors;
  } kCases[] = {
      {"no header", 3, 1, 7, {VELK_CNF_UNKNOWN_PRIMITIVE}},
      {"id 0", 0, 1, 8, {VELK_CNF_UNKNOWN_PRIMITIVE}},
      {"a message without a family", 125, 1, 8, {VELK_CNF_UNKNOWN_PRIMITIVE}},
      {"beyond all ids", 0xFFFF, 1, 8, {VELK_CNF_UNKNOWN_PRIMITIVE}},
      {"for a logging tool", 3, 0x8001, 8, {}},
      {"nobody waits", 3, 1, 24, {VELK_CNF_CB_NOT_FOUND}},
      {"short", 52, 1, 459, {VELK_CNF_CB_PARAM_INVALID}},
      {"no operation code", 92, 1, 8, {VELK_CNF_CB_PARAM_INVALID}},
      {"the family's own verdict", 124, 1, 8, {VELK_CNF_DECODE_PEER_FAIL}},
  };
  for (const auto& c : kCases) {
    Receive(c.id, c.token, c.size);
    EXPECT_EQ(Errors(), c.errors) << c.what;
  }
}

TEST_F(ConfirmDispatcherTest, GivesTheConfirmToWhoWaits) {
  const auto pending = std::make_shared<PendingConfirm>();
  cb_map& confirms = handle_.confirms();
  confirms.InstallCb(5, {3}, pending, confirms.cancel_mark(), 1);
  Receive(3, 6, 24);
  Receive(3, 5, 24);
  Receive(3, 5, 24);
  EXPECT_THAT(Errors(), ElementsAre(VELK_CNF_CB_NOT_FOUND, VELK_CNF_CB_NOT_FOUND));
  Confirm confirm;
  ASSERT_EQ(pending->Wait(0, &confirm), PendingConfirm::Result::kConfirmed);
  EXPECT_EQ(confirm.token, 5);
  EXPECT_EQ(confirm.local.size(), 24u);

  // An engineering request takes whatever comes, also what no family knows.
  confirms.InstallCb(7, {125, ConfirmKey::kAnyOperation}, pending, confirms.cancel_mark());
  Receive(125, 7, 8);
  EXPECT_EQ(pending->Wait(0, &confirm), PendingConfirm::Result::kConfirmed);
  EXPECT_THAT(Errors(), ElementsAre());
}

TEST_F(ConfirmDispatcherTest, HandsTracesOnAsTheyCame) {
  std::string text;
  handle_.SetSysTraceCallback(
      {[](const char* line, void* argument) { *static_cast<std::string*>(argument) = line; },
       &text});
  dispatcher_.Internal_sysCB("\r\nready\r\n");
  Errors();
  EXPECT_EQ(text, "\r\nready\r\n");
}

TEST(MessageDumpTest, ShowsNoKeys) {
  EXPECT_EQ(MessageDump(kModem, 107, "secret"), "(6 bytes)");
  EXPECT_THAT(MessageDump(kModem, 3, "public"), testing::HasSubstr("70 75 62"));
}

}  // namespace
