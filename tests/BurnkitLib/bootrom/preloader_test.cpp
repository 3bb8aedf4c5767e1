// Boot modes through a running preloader.
#include <gmock/gmock.h>

#include <cstring>
#include <thread>

#include "BurnkitLib/recorded_log.h"
#include "burnkit/boot_mode.h"
#include "simulator/chip/target.h"
#include "support/bytes.h"

namespace burnkit {
namespace {

using namespace std::string_literals;
using simulator::chip::Command;
using simulator::chip::kChallenge;
using simulator::chip::Stage;
using simulator::chip::Target;
using testing::HasSubstr;
using testing::Not;

// Its response is the challenge backwards.
int Sign(void* arg, const uint8_t* challenge, uint32_t length, uint8_t** response, uint32_t* size) {
  auto& buffer = *static_cast<std::string*>(arg);
  buffer.assign(std::reverse_iterator(challenge + length), std::reverse_iterator(challenge));
  *response = reinterpret_cast<uint8_t*>(buffer.data());
  *size = length;
  return 1;
}

BOOT_ARG ArgFor(const Target& target, uint32_t mode) {
  BOOT_ARG arg{};
  arg.m_pl_retry_time = 20000;
  arg.m_ms_pl_retry_interval = 1;
  arg.m_baud_rate = 115200;
  arg.m_symbolic_name_enable = arg.m_mobile_log_disable = arg.m_modem_log_enable = 1;
  std::strcpy(arg.m_symbolic_name, target.Device().c_str());
  arg.m_boot_mode = mode;
  arg.m_md_mode = 0x1234;
  arg.m_parameter_extension = 9;
  return arg;
}

// The host's last words may still be on their way.
std::string Heard(const Target& target, size_t size) {
  std::vector<uint64_t> bytes;
  for (int i = 0; i < 20000 && bytes.size() < size; ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    bytes = target.Requests(Command::kBootMode).at(0);
  }
  return {bytes.begin(), bytes.end()};
}

TEST(PreloaderThreads, ReachesEveryModeHoweverTheAnswersArrive) {
  const std::string first = Bytes("04000000 01000000 07 00 3412");
  const std::string second = Bytes("06000000 01000000 07 00 3412 09 000000");
  const std::string factory = Bytes("04000000 01000000 01 00 3412");
  const std::string challenge = kChallenge, response(challenge.rbegin(), challenge.rend());
  const struct {
    uint32_t mode;
    std::vector<std::string> words;
    std::string heard;
    STATUS_E result = S_DONE;
  } kCases[] = {
      {1, {}, "VELKVELK" + first},
      {4, {}, "FACTFACT" + factory},
      {5, {}, "ADVEVELK"},
      {6, {}, "FACTORYM" + factory},
      {8, {}, "SWITCHMD"},
      {99, {}, "FASTBOOT"},
      {1, {"VELKFORB"}, "VELKVELK" + first, 10002},
      {5, {"VELKFORB"}, "ADVEVELK", 10002},
      {5, {"KLEVEVDX"}, "ADVEVELKDISCONNECT\0"s},
      {1,
       {"KLEV0002", "KLEV0001", "VELKSLA", "noise", "RANDOM", "KLEVKLEX"},
       "VELKVELK" + first + second + first + "SLASTART\0"s + response + "DISCONNECT\0"s},
  };
  const RecordedLog log;
  for (const bool stammers : {false, true}) {
    for (const auto& test : kCases) {
      const Target target({.stage = Stage::kPreloader,
                           .preloader_words = test.words,
                           .preloader_stammers = stammers});
      std::string buffer;
      BOOT_ARG arg = ArgFor(target, test.mode);
      arg.m_cb_sla_challenge = Sign;
      arg.m_cb_sla_challenge_arg = &buffer;
      EXPECT_EQ(Preloader_BootMode(&arg), test.result) << test.heard;
      EXPECT_EQ(Heard(target, test.heard.size()), test.heard);
    }
  }
  EXPECT_THAT(log.text, HasSubstr("Pattern matched: RANDOM"));
  EXPECT_THAT(log.text, Not(HasSubstr(challenge.substr(0, 6))));
  EXPECT_THAT(log.text, Not(HasSubstr(response.substr(0, 6))));
}

TEST(PreloaderThreads, SaysWhyItDidNotGetThere) {
  const auto run = [](uint32_t mode, auto change) {
    Target target({.stage = Stage::kPreloader, .preloader_words = {"RANDOM"}});
    BOOT_ARG arg = ArgFor(target, mode);
    change(arg, target);
    return Preloader_BootMode(&arg);
  };
  int stop = BOOT_STOP;
  EXPECT_EQ(Preloader_BootMode(nullptr), 1002);
  EXPECT_EQ(run(2, [](BOOT_ARG&, Target&) {}), 10001);
  EXPECT_EQ(run(1, [&](BOOT_ARG& arg, Target&) { arg.m_p_bootstop = &stop; }), 1000);
  // Nobody signs the challenge.
  EXPECT_EQ(run(1, [](BOOT_ARG& arg, Target&) { arg.m_pl_retry_time = 100; }), 10006);
  // A response that can't be sent.
  EXPECT_EQ(
      run(1, [](BOOT_ARG& arg, Target&) { arg.m_cb_sla_challenge = [](auto...) { return 1; }; }),
      1002);
}

}  // namespace
}  // namespace burnkit
