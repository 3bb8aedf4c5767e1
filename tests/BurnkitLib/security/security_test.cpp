// What a target's security asks for once the agent runs.
#include <gmock/gmock.h>

#include <numeric>

#include "BurnkitLib/host/target_settings.h"
#include "BurnkitLib/security/auth_wrapper.h"
#include "BurnkitLib/session.h"

namespace burnkit {
namespace {

using simulator::chip::Command;
using simulator::chip::Join;
using simulator::chip::Stage;
using testing::Each;
using testing::ElementsAre;

TEST(SecurityTest, TellsTheAgentTheWordOfItsOwnChip) {
  Session secured({.security = 1}), open;
  ASSERT_EQ(secured.Connect(), S_DONE);
  ASSERT_EQ(open.Connect(), S_DONE);
  ASSERT_EQ(secured.ft->m_sec_handle.onPreloaderWillBeDownloaded(secured.layout), S_DONE);
  EXPECT_THAT(secured.target.Requests(Command::kCheckSecurity), ElementsAre(ElementsAre(1)));
}

TEST(SecurityTest, TakesNoUnknownStatusForTheEndOfADownload) {
  Session session({.stage = Stage::kAgent});
  session.Attach();
  session.target.Spoil(Command::kCheckSecurity, 0, {.instead = Join({{S_DA_TIMEOUT, 4}})});
  EXPECT_EQ(session.ft->m_sec_handle.onRomDownloaded(),
            S_SECURITY_SECURE_USB_DL_DA_RETURN_INVALID_TYPE);
}

TEST(SecurityTest, LetsAnImageOfTwoBytesPass) {
  Session session({.stage = Stage::kAgent});
  session.Attach();
  const std::string image = "cc";
  session.AddImage("flag", 0x100000, image);
  EXPECT_EQ(session.ft->m_sec_handle.onRomWillBeDownloaded(session.layout), S_DONE);
}

TEST(ChallengeTest, IsScrambledByItsSelectors) {
  // Where the first byte of each half goes, with key 3.
  for (const auto& [mode, place] : {std::pair{0, 3}, {1, 12}, {2, 1}}) {
    AuthMessage message{};
    message[15] = 8 + 3;
    message[31] = static_cast<uint8_t>(3 + mode);
    Scramble(&message);
    EXPECT_THAT((std::array{message[place], message[16 + place]}), Each(AUTH_KEY_ROWS[3][0] + 1));
  }
}

TEST(ChallengeTest, IsAnsweredWithItsData) {
  for (uint8_t selector = 0; selector < 24; ++selector) {
    AuthMessage data, answer{};
    std::iota(data.begin(), data.end(), 100);
    data[15] = data[31] = selector;
    AuthMessage challenge = data;
    Scramble(&challenge);
    sec_auth_challenge(challenge.data(), 32, answer.data(), 31);
    ASSERT_THAT(answer, Each(0));
    sec_auth_challenge(challenge.data(), 32, answer.data(), 32);
    Unscramble(&answer);
    answer[15] = answer[31] = selector;
    EXPECT_EQ(answer, data);
  }
}

}  // namespace
}  // namespace burnkit
