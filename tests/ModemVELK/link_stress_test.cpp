// Many callers on one handle, a target that answers badly, and a connection that comes and goes.
#include <gtest/gtest.h>

#include <array>
#include <atomic>
#include <chrono>
#include <filesystem>
#include <iterator>
#include <thread>
#include <vector>

#include "messages/modem/codes/message_ids.h"
#include "support/connected_phone.h"
#include "velk/baseband.h"

namespace {

using enum modem_id::ModemMessage;

using namespace std::chrono_literals;

// The low bits of a register's address say what becomes of its answer.
enum Fate {
  kPlain,
  kOvertaken,
  kDoubled,
  kInPieces,
  kLate,
  kBadChecksum,  // from here on, it must reach nobody
  kBadLength,
  kTooShort,
  kFates
};

void Answer(const simulator::Message& request, simulator::Answer& answer) {
  const auto address = static_cast<std::uint32_t>(request.Get("addr"));
  answer.message.Set("value", address & 0xFFFF);
  const std::uint32_t fate = address % kFates;
  if (fate == kOvertaken) answer.delay = 2ms;
  if (fate == kDoubled) answer.copies = 2;
  if (fate == kInPieces) answer.piece = 25;
  if (fate == kLate) answer.delay = 15ms;
  if (fate == kBadChecksum) answer.damage.checksum = true;
  if (fate == kBadLength) answer.damage.length = 0xFFFF;
  if (fate == kTooShort) answer.message.local.pop_back();
}

auto OpenFiles() { return std::distance(std::filesystem::directory_iterator("/proc/self/fd"), {}); }

struct Link {
  const char* name;
  VELK_MODEM_SRV protocol;
  VELK_MODEM_CH channel;
  friend void PrintTo(const Link& link, std::ostream* out) { *out << link.name; }
};

class LinkThreads : public ConnectedPhone, public testing::WithParamInterface<Link> {
 protected:
  static constexpr std::uint32_t kCallers = 8;

  VELK_RESULT Reconnect() {
    EXPECT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
    return Connect(0, GetParam().protocol, GetParam().channel);
  }

  // No two calls that are under way together ask for the same value.
  void Call(std::uint32_t caller) {
    for (std::uint32_t request = caller; !done_; ++request) {
      const RegRead_Req req{caller << 13 | (request & 0x1FFF)};
      const std::uint32_t fate = req.addr % kFates;
      RegRead_Cnf cnf{};
      const VELK_RESULT result = VELK_BB_RegRead_Ex(fate >= kLate ? 5 : 1000, &req, &cnf);
      if (result == VELK_SUCCESS) {
        EXPECT_EQ(cnf.value, req.addr);
        EXPECT_LT(fate, kBadChecksum);
        ++answered_[fate];
      } else {
        EXPECT_TRUE(result == VELK_TIMEOUT || result == VELK_CANCELED ||
                    result == VELK_COMMUNICATION_ERROR)
            << result;
        EXPECT_EQ(cnf.value, 0);
      }
    }
  }

  // Whether each kind of good answer has reached some more callers in time. A TST connection that
  // begins within a frame may take a byte of it for a start, and be deaf for long.
  bool AwaitAnswers() {
    const auto end = std::chrono::steady_clock::now() + 3s;
    for (auto& count : answered_) count = 0;
    for (int fate = kPlain; fate < kLate; ++fate) {
      while (answered_[fate] < kCallers) {
        if (std::chrono::steady_clock::now() > end) return false;
        std::this_thread::sleep_for(1ms);
      }
    }
    return true;
  }

  std::atomic<bool> done_{false};
  std::array<std::atomic<std::uint32_t>, kFates> answered_{};
};

TEST_P(LinkThreads, GivesEachCallItsOwnAnswerOrItsOwnFailure) {
  ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  const auto files = OpenFiles();
  ASSERT_EQ(Reconnect(), VELK_SUCCESS);
  phone_.On(FT_REG_READ_CNF).Do(Answer);
  std::vector<std::thread> callers;
  for (std::uint32_t caller = 0; caller < kCallers; ++caller) {
    callers.emplace_back([this, caller] { Call(caller); });
  }
  constexpr int kConnections = 12;
  int served = 0;
  for (int tried = 0; served < kConnections && tried < 2 * kConnections; ++tried) {
    if (Reconnect() == VELK_SUCCESS && AwaitAnswers()) ++served;
  }
  done_ = true;
  for (std::thread& caller : callers) caller.join();
  EXPECT_EQ(served, kConnections);

  ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  EXPECT_EQ(OpenFiles(), files);
}

constexpr Link kLinks[] = {
    {"TST", VELK_MODEM_SRV_TST, VELK_MODEM_CH_NATIVE},
    {"DHL", VELK_MODEM_SRV_DHL, VELK_MODEM_CH_NATIVE},
    {"MIPC", VELK_MODEM_SRV_MIPC, VELK_MODEM_CH_NATIVE},
    {"Tunnel", VELK_MODEM_SRV_DHL, VELK_MODEM_CH_TUNNEL},
};
INSTANTIATE_TEST_SUITE_P(, LinkThreads, testing::ValuesIn(kLinks));

}  // namespace
