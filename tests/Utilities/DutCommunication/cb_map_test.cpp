#include "Utilities/DutCommunication/cb_map.h"

#include <gtest/gtest.h>

#include <atomic>
#include <set>
#include <thread>
#include <vector>

namespace {

constexpr ConfirmKey kVersion{52};
constexpr ConfirmKey kRssi{92, 17};

Confirm Answer(std::string local) { return {{}, 0, std::move(local), {}}; }

TEST(CbMapTest, CountsTokens) {
  cb_map map;
  const auto next = [](int token) { return token == INT16_MAX ? 0 : token + 1; };
  const int first = map.NewToken();
  EXPECT_EQ(map.NewToken(), next(first));
  map.Clear();  // a late confirm must answer nobody
  EXPECT_EQ(map.NewToken(), next(next(first)));
  while (map.NewToken() != INT16_MAX) {
  }
  EXPECT_EQ(map.NewToken(), 0);
  map.InstallCb(1, kVersion, std::make_shared<PendingConfirm>(), map.cancel_mark());
  EXPECT_EQ(map.NewToken(), 2) << "a slow request keeps its token";
}

// Else the late answer to an earlier program would be taken for that to the same request of the
// next one.
TEST(CbMapTest, BeginsAtAnyToken) {
  std::set<std::int16_t> tokens;
  cb_map map;
  for (int i = 0; i < 5; ++i) {
    tokens.insert({map.NewToken(), cb_map().NewToken()});
    map.BeginAnew();
  }
  EXPECT_GT(tokens.size(), 7u);
}

TEST(CbMapTest, FindsWhatWasRegistered) {
  cb_map map;
  const auto version = std::make_shared<PendingConfirm>();
  const auto rssi = std::make_shared<PendingConfirm>();
  map.InstallCb(7, kVersion, version, map.cancel_mark());
  map.InstallCb(7, kRssi, rssi, map.cancel_mark(), 2);
  EXPECT_EQ(map.Get_cb(kVersion, 7), version);
  EXPECT_EQ(map.Get_cb(kVersion, 8), nullptr);
  EXPECT_EQ(map.Get_cb({92, 18}, 7), nullptr);
  EXPECT_EQ(map.Get_cb({92, ConfirmKey::kAnyOperation}, 7), nullptr);

  EXPECT_EQ(map.Get_cb(kRssi, 7), rssi);
  EXPECT_EQ(map.Get_cb(kRssi, 7), rssi);
  EXPECT_EQ(map.Get_cb(kRssi, 7), nullptr) << "it took two confirms";

  const auto replacement = std::make_shared<PendingConfirm>();
  map.InstallCb(7, kVersion, replacement, map.cancel_mark());
  EXPECT_EQ(map.Get_cb(kVersion, 7), replacement);
  map.UninstallCb(7);
  EXPECT_EQ(map.Get_cb(kVersion, 7), nullptr);
}

TEST(CbMapTest, KeepsConfirmsInOrder) {
  PendingConfirm pending;
  Confirm confirm;
  EXPECT_EQ(pending.Wait(0, &confirm), PendingConfirm::Result::kTimeout);
  pending.Complete(Answer("first"));
  pending.Complete(Answer("second"));
  ASSERT_EQ(pending.Wait(0, &confirm), PendingConfirm::Result::kConfirmed);
  EXPECT_EQ(confirm.local, "first");
  ASSERT_EQ(pending.Wait(0, &confirm), PendingConfirm::Result::kConfirmed);
  EXPECT_EQ(confirm.local, "second");
}

TEST(CbMapTest, CancelsCallsWhateverTheyDo) {
  cb_map map;
  Confirm confirm;
  const std::uint32_t before = map.cancel_mark();
  const auto waiting = std::make_shared<PendingConfirm>();
  map.InstallCb(1, kVersion, waiting, before);
  map.CancelAll();
  EXPECT_EQ(waiting->Wait(60000, &confirm), PendingConfirm::Result::kCanceled);

  // Not yet registered when the cancel came.
  const auto late = std::make_shared<PendingConfirm>();
  map.InstallCb(2, kVersion, late, before);
  EXPECT_EQ(late->Wait(60000, &confirm), PendingConfirm::Result::kCanceled);

  const auto next = std::make_shared<PendingConfirm>();
  map.InstallCb(3, kVersion, next, map.cancel_mark());
  next->Complete(Answer("x"));
  EXPECT_EQ(next->Wait(60000, &confirm), PendingConfirm::Result::kConfirmed);
}

// Whatever comes first, a request gets its own answer or none.
TEST(CbMapThreads, AnswersRaceWithTimeouts) {
  cb_map map;
  std::atomic<std::int16_t> newest{0};
  std::atomic<bool> done{false};
  std::thread receiver([&] {
    while (!done) {
      const std::int16_t token = newest;
      if (auto pending = map.Get_cb(kVersion, token)) {
        pending->Complete({kVersion, token, std::to_string(token), {}});
      }
    }
  });
  std::vector<std::thread> callers;
  for (int caller = 0; caller < 4; ++caller) {
    callers.emplace_back([&] {
      for (int request = 0; request < 500; ++request) {
        CCallbackTokenSentry sentry(&map);
        const auto pending = std::make_shared<PendingConfirm>();
        map.InstallCb(sentry.token(), kVersion, pending, map.cancel_mark());
        newest = sentry.token();
        Confirm confirm;
        if (pending->Wait(request % 2, &confirm) == PendingConfirm::Result::kConfirmed) {
          EXPECT_EQ(confirm.local, std::to_string(sentry.token()));
        }
      }
    });
  }
  for (std::thread& caller : callers) caller.join();
  done = true;
  receiver.join();
}

}  // namespace
