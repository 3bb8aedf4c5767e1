// Authentication against the challenge library of tests/modules.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "System/file.h"
#include "System/system.h"
#include "modules/sla_challenge.h"
#include "support/bytes.h"
#include "support/connected_phone.h"
#include "support/scratch_folder.h"
#include "velk/baseband.h"
#include "velk/log.h"

namespace {

constexpr std::uint16_t kParameters = 105, kRandom = 107, kVersion = 109, kCustom = 113;

constexpr unsigned kLong = 10000;

class SlaTest : public ConnectedPhone {
 protected:
  void SetUp() override {
    ConnectedPhone::SetUp();
    void* const library = sys::LoadLibrary("SLA_Challenge.dll");
    script_ = static_cast<ChallengeScript*>(sys::FindSymbol(library, "challenge_script"));
    ASSERT_NE(script_, nullptr);
    *script_ = {0, 256, 0};
    phone_.On(kVersion);
    phone_.On(kParameters)
        .Set("rand_num_len", 3)
        .Local(16, Bytes("0A 0B 0C") + std::string(269, '\0'));
    phone_.On(kRandom);
    phone_.On(kCustom);
  }
  void TearDown() override {
    EXPECT_EQ(script_->open, 0) << "each response is given back";
    ConnectedPhone::TearDown();
  }

  ChallengeScript* script_ = nullptr;
};

TEST_F(SlaTest, AnswersTheChallengeByEitherMethod) {
  EXPECT_EQ(VELK_VerifySla_r(0, kLong), VELK_SUCCESS);
  EXPECT_EQ(phone_.WaitForRequest(kVersion).Get("sla_ver_from_pc"), 0x01020304);
  simulator::Message sent = phone_.WaitForRequest(kRandom);
  EXPECT_EQ(sent.Get("encrypted_len"), 256);
  EXPECT_EQ(Hex(sent.local.substr(8, 4)), "0A 0B 0C 0A ");
  EXPECT_EQ(sent.Get("encrypted[255]"), 0x0A);

  script_->method = 1;
  script_->length = 3072;
  EXPECT_EQ(VELK_VerifySla_r(0, kLong), VELK_SUCCESS);
  sent = phone_.WaitForRequest(kCustom);
  EXPECT_EQ(sent.Get("encrypted_len"), 3072);
  EXPECT_EQ(sent.Get("encrypted[3071]"), 0x0C);
}

TEST_F(SlaTest, SendsNoResponseThatCantBeRight) {
  script_->length = 257;
  EXPECT_EQ(VELK_VerifySla_r(0, kLong), VELK_BUFFER_SIZE_MISMATCH);
  script_->length = 256;
  script_->method = 2;
  EXPECT_EQ(VELK_VerifySla_r(0, kLong), VELK_FAILED);
  script_->method = 0;
  phone_.On(kParameters).Set("rand_num_len", 17);
  EXPECT_EQ(VELK_VerifySla_r(0, kLong), VELK_SLA_FAILED) << "longer than the challenge can be";
  phone_.On(kParameters).Set("status", 1);
  EXPECT_EQ(VELK_VerifySla_r(0, kLong), VELK_SLA_FAILED);
  phone_.ForgetRequests();
  phone_.On(kVersion).Set("status", 1);
  EXPECT_EQ(VELK_VerifySla_r(0, kLong), VELK_SLA_VERSION_MISMATCH);
  EXPECT_EQ(phone_.Requests().size(), 1u);
}

TEST_F(SlaTest, KeepsChallengeAndResponseOutOfTheLog) {
  const ScratchFolder folder;
  const std::string path = folder / "velk.log";
  ASSERT_EQ(VELK_DebugOn_With_FilePath(path.c_str()), VELK_SUCCESS);
  phone_.On(kParameters)
      .Set("rand_num_len", 3)
      .Local(16, Bytes("E7 E8 E9") + std::string(269, '\0'));
  EXPECT_EQ(VELK_VerifySla_r(0, kLong), VELK_SUCCESS);
  // Also when a tool sends the response itself, and calls it something else.
  const std::string local = phone_.WaitForRequest(kRandom).local;
  const VELK_Engineering_Request_Struct_t req{
      2, 108, 0, local.data(), static_cast<std::int32_t>(local.size()), nullptr, 0};
  VELK_Engineering_Confirm_Struct_t cnf{};
  EXPECT_EQ(VELK_EngineeringFunction_r(0, kLong, &req, &cnf), VELK_SUCCESS);
  ASSERT_EQ(VELK_DebugOff(), VELK_SUCCESS);
  const std::string log = sys::ReadWholeFile(path).value_or("");
  EXPECT_THAT(log, testing::HasSubstr("04 03 02 01")) << "other messages are shown";
  EXPECT_THAT(log, testing::Not(testing::ContainsRegex("E7 E8|e7 e8|= ?231")));
}

TEST_F(SlaTest, TellsThatTheModemIsNotContent) {
  phone_.On(kRandom).Set("status", -1);
  EXPECT_EQ(VELK_VerifySla_r(0, kLong), VELK_SLA_FAILED);
  EXPECT_EQ(VELK_VerifySla_r(1, kLong), VELK_INVALID_HANDLE);
}

}  // namespace
