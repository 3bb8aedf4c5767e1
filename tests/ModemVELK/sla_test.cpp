// Authentication against the challenge library of tests/modules.
#include <gtest/gtest.h>

#include "System/system.h"
#include "modules/sla_challenge.h"
#include "support/bytes.h"
#include "support/connected_phone.h"

namespace {

constexpr unsigned kLong = 10000;

class SlaTest : public ConnectedPhone {
 protected:
  void SetUp() override {
    ConnectedPhone::SetUp();
    void* const library = sys::LoadLibrary("SLA_Challenge.dll");
    script_ = static_cast<ChallengeScript*>(sys::FindSymbol(library, "challenge_script"));
    ASSERT_NE(script_, nullptr);
    *script_ = {0, 256, 0};
    phone_.On(110);
    phone_.On(106).Set("rand_num_len", 3).Local(16, Bytes("0A 0B 0C") + std::string(269, '\0'));
    phone_.On(108);
    phone_.On(114);
  }
  void TearDown() override {
    EXPECT_EQ(script_->open, 0) << "each response is given back";
    ConnectedPhone::TearDown();
  }

  ChallengeScript* script_ = nullptr;
};

TEST_F(SlaTest, AnswersTheChallengeByEitherMethod) {
  EXPECT_EQ(VELK_VerifySla_r(0, kLong), VELK_SUCCESS);
  EXPECT_EQ(phone_.WaitForRequest(109).Get("sla_ver_from_pc"), 0x01020304);
  simulator::Message sent = phone_.WaitForRequest(107);
  EXPECT_EQ(sent.Get("encrypted_len"), 256);
  EXPECT_EQ(Hex(sent.local.substr(8, 4)), "0A 0B 0C 0A ");
  EXPECT_EQ(sent.Get("encrypted[255]"), 0x0A);

  script_->method = 1;
  script_->length = 3072;
  EXPECT_EQ(VELK_VerifySla_r(0, kLong), VELK_SUCCESS);
  sent = phone_.WaitForRequest(113);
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
  phone_.On(106).Set("rand_num_len", 17);
  EXPECT_EQ(VELK_VerifySla_r(0, kLong), VELK_SLA_FAILED) << "longer than the challenge can be";
  phone_.On(106).Set("status", 1);
  EXPECT_EQ(VELK_VerifySla_r(0, kLong), VELK_SLA_FAILED);
  phone_.ForgetRequests();
  phone_.On(110).Set("status", 1);
  EXPECT_EQ(VELK_VerifySla_r(0, kLong), VELK_SLA_VERSION_MISMATCH);
  EXPECT_EQ(phone_.Requests().size(), 1u);
}

TEST_F(SlaTest, TellsThatTheModemIsNotContent) {
  phone_.On(108).Set("status", -1);
  EXPECT_EQ(VELK_VerifySla_r(0, kLong), VELK_SLA_FAILED);
  EXPECT_EQ(VELK_VerifySla_r(1, kLong), VELK_INVALID_HANDLE);
}

}  // namespace
