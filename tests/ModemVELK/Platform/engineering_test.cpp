#include <gtest/gtest.h>

#include <condition_variable>
#include <mutex>
#include <string>
#include <vector>

#include "VelkHandle/exchange.h"
#include "messages/modem/codes/message_ids.h"
#include "support/bytes.h"
#include "support/connected_phone.h"
#include "velk/baseband.h"

namespace {

using enum modem_id::ModemMessage;

constexpr unsigned kLong = 10000;

// A register's address behind a header that the caller wrote.
const std::string kReadRegister = Bytes("01 00 0C 00 FF FF 02 00  10 00 00 80");

VELK_Engineering_Request_Struct_t RequestOf(const std::string& local) {
  return {2, 3, 0, local.data(), static_cast<std::int32_t>(local.size()), nullptr, 5};
}

using EngineeringTest = ConnectedPhone;

TEST_F(EngineeringTest, SendsAMessageAsItIsAndCutsTheAnswerToTheBuffer) {
  phone_.On(FT_REG_READ_CNF).Set("value", 0x1234).Peer("data");
  const auto req = RequestOf(kReadRegister);
  std::string local(10, '\xEE'), peer(20, '\xEE');
  VELK_Engineering_Confirm_Struct_t cnf{local.data(), 10, peer.data(), 20};
  ASSERT_EQ(VELK_EngineeringFunction_r(0, kLong, &req, &cnf), VELK_SUCCESS);
  const simulator::Message sent = phone_.WaitForRequest(FT_REG_READ);
  EXPECT_EQ(Hex(sent.local.substr(6)), "02 00 10 00 00 80 ");
  EXPECT_NE(sent.Token(), 0xFFFF);
  EXPECT_EQ(Hex(local.substr(6)), "03 00 34 12 ");
  EXPECT_EQ(peer.substr(8, 4), "data");
  EXPECT_EQ(peer.substr(12), std::string(8, '\xEE'));
}

TEST_F(EngineeringTest, RefusesWhatIsNoMessage) {
  VELK_Engineering_Confirm_Struct_t cnf{};
  auto req = RequestOf(kReadRegister);
  EXPECT_EQ(VELK_EngineeringFunction_r(0, kLong, nullptr, &cnf), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_EngineeringFunction_r(0, kLong, &req, nullptr), VELK_INVALID_ARGUMENTS);
  req.local_length = 7;
  EXPECT_EQ(VELK_EngineeringFunction_r(0, kLong, &req, &cnf), VELK_INVALID_ARGUMENTS);
  req.local = nullptr;
  EXPECT_EQ(VELK_EngineeringFunction_r(0, kLong, &req, &cnf), VELK_INVALID_ARGUMENTS);
  req = RequestOf(kReadRegister);
  req.peer = "short";
  EXPECT_EQ(VELK_EngineeringFunction_r(0, kLong, &req, &cnf), VELK_INVALID_ARGUMENTS);
}

struct Answers {
  std::mutex lock;
  std::condition_variable came;
  std::vector<std::int16_t> tokens;

  static void Callback(int handle, std::uint16_t cnf_id, std::uint32_t cmd_type, std::int16_t token,
                       const char*, int local_length, const char*, int, void* user) {
    EXPECT_EQ(handle, 0);
    EXPECT_EQ(cnf_id, 3);
    EXPECT_EQ(cmd_type, 7u);
    EXPECT_EQ(local_length, 12);
    auto& answers = *static_cast<Answers*>(user);
    const std::lock_guard guard(answers.lock);
    answers.tokens.push_back(token);
    answers.came.notify_all();
  }
};

TEST_F(EngineeringTest, CallsBackForEachAnswerUntilItIsCanceled) {
  phone_.On(FT_REG_READ_CNF).Twice();
  auto req = RequestOf(kReadRegister);
  req.cmd_type = 7;
  Answers answers;
  std::int16_t token = -1;
  ASSERT_EQ(VELK_EngineeringFunctionNonBlocking_r(0, &req, Answers::Callback, &answers, &token),
            VELK_SUCCESS);
  {
    std::unique_lock lock(answers.lock);
    EXPECT_TRUE(answers.came.wait_for(lock, std::chrono::seconds(10),
                                      [&] { return answers.tokens.size() == 2; }));
    EXPECT_EQ(answers.tokens, std::vector<std::int16_t>(2, token));
  }
  VELK_Cancel_r(0, token);
  // Others still get their own.
  const RegRead_Req read{1};
  RegRead_Cnf value{};
  EXPECT_EQ(VELK_BB_RegRead_Ex(kLong, &read, &value), VELK_SUCCESS);
  EXPECT_EQ(VELK_EngineeringFunctionNonBlocking_r(0, nullptr, nullptr, nullptr, nullptr),
            VELK_INVALID_ARGUMENTS);
}

// The modem refuses a request in place of its confirm; it may not repeat the token.
TEST_F(EngineeringTest, HearsThatARequestIsDenied) {
  constexpr Message kWrite{24, 25};
  for (const auto& [status, result] :
       {std::pair{2, VELK_NVRAM_LID_DENIED}, {3, VELK_NVRAM_DENIED}, {9, VELK_FAILED}}) {
    phone_.On(FT_NVRAM_WRITE_CNF).Do([&, status = status](auto&, simulator::Answer& answer) {
      simulator::Message notice = answer.message;
      notice.local.resize(16);
      notice.SetHeader(FT_DENIED_MSG_ID_CNF, 0x7000);
      notice.Set("deniedMsgId", FT_NVRAM_WRITE_REQ);
      notice.Set("status", status);
      answer.message = notice;
    });
    EXPECT_EQ(VELK_RESULT(Exchange(0, "Write", kWrite).OrDenied().Wait(Effective(kLong))), result);
  }
}

}  // namespace
