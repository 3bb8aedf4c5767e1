#include "VelkHandle/confirm_dispatcher.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <future>
#include <vector>

#include "System/text.h"
#include "System/wait.h"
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

// The thread that serves the link never waits for a callback. Lines go to the one that is
// registered when their turn comes: the tool may have freed what an earlier one works with.
TEST_F(ConfirmDispatcherTest, LosesTracesWhileACallbackIsFarBehind) {
  constexpr int kLines = 20;
  struct Slow {
    std::promise<void> called, go_on;
    std::atomic<bool> ended = false;
  } slow;
  handle_.SetSysTraceCallback({[](const char*, void* argument) {
                                 auto* const slow = static_cast<Slow*>(argument);
                                 slow->called.set_value();
                                 slow->go_on.get_future().wait();
                                 sys::Sleep(50);
                                 slow->ended = true;
                               },
                               &slow});
  dispatcher_.Internal_sysCB("first");
  slow.called.get_future().wait();
  for (int i = 0; i < kLines; ++i) dispatcher_.Internal_sysCB(std::string(1 << 20, 'x'));

  std::vector<std::string> lines;
  handle_.SetSysTraceCallback({[](const char* line, void* argument) {
                                 static_cast<std::vector<std::string>*>(argument)->push_back(line);
                               },
                               &lines});
  slow.go_on.set_value();
  handle_.link().callbacks().WaitUntilIdle();
  EXPECT_TRUE(slow.ended);
  Errors();
  const auto received = static_cast<int>(lines.size());
  EXPECT_GT(received, kLines / 4);
  EXPECT_LT(received, kLines);
  dispatcher_.Internal_sysCB("last");
  Errors();
  ASSERT_EQ(lines.size(), received + 2u);
  EXPECT_EQ(lines[received],
            sys::Format("%d lines lost: the callback is too slow\n", kLines - received));
  EXPECT_EQ(lines.back(), "last");
}

TEST(MessageDumpTest, ShowsNoKeys) {
  EXPECT_EQ(MessageDump(kModem, 107, "secret"), "(6 bytes)");
  EXPECT_THAT(MessageDump(kModem, 3, "public"), testing::HasSubstr("70 75 62"));
}

}  // namespace
