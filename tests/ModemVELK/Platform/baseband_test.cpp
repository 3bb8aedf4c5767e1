#include "velk/baseband.h"

#include <gtest/gtest.h>

#include <future>

#include "messages/modem/codes/message_ids.h"
#include "support/connected_phone.h"

namespace {

using enum modem_id::ModemMessage;

using BasebandTest = ConnectedPhone;

constexpr unsigned kLong = 10000;  // ms, for what must not end by the time-out

TEST_F(BasebandTest, ReadsAndWritesRegisters) {
  const RegWrite_Req write{0x80000010, 0x1234};
  RegWrite_Cnf written{};
  EXPECT_EQ(VELK_BB_RegWrite_Ex_r(0, kLong, &write, &written), VELK_SUCCESS);
  const RegRead_Req read{0x80000010};
  RegRead_Cnf value{};
  EXPECT_EQ(VELK_BB_RegRead_Ex(kLong, &read, &value), VELK_SUCCESS);
  EXPECT_EQ(value.value, 0x1234);

  EXPECT_EQ(VELK_PMIC_RegWrite(kLong, &write, &written), VELK_SUCCESS);
  EXPECT_EQ(VELK_PMIC_RegRead(kLong, &read, &value), VELK_SUCCESS);
  EXPECT_EQ(value.value, 0x1234);
}

TEST_F(BasebandTest, MeasuresByChannelAndCount) {
  phone_.On(FT_ADC_GETMEADATA_CNF).Set("value", 0x10203040);
  const ADCMeaData_Req req{3, 500};
  ADCMeaData_Cnf cnf{};
  EXPECT_EQ(VELK_BB_ADCGetMeaSumData_Ex(kLong, &req, &cnf), VELK_SUCCESS);
  EXPECT_EQ(cnf.value, 0x10203040u);
  const simulator::Message sent = phone_.WaitForRequest(FT_ADC_GETMEADATA);
  EXPECT_EQ(sent.Get("channel"), 3);
  EXPECT_EQ(sent.Get("Meacount"), 500);
}

TEST_F(BasebandTest, TellsThatTheTargetRefused) {
  const RegRead_Req req{1};
  RegRead_Cnf cnf{};
  phone_.On(FT_REG_READ_CNF).Set("status", 1).Set("value", 7);
  EXPECT_EQ(VELK_BB_RegRead_Ex(kLong, &req, &cnf), VELK_FAILED);
  EXPECT_EQ(cnf.status, 1);
  EXPECT_EQ(cnf.value, 7);
  phone_.On(FT_PMIC_REG_READ_CNF).Set("status", 3);
  EXPECT_EQ(VELK_PMIC_RegRead(kLong, &req, &cnf), VELK_SUCCESS) << "the record tells it";
  EXPECT_EQ(cnf.status, 3);
}

TEST_F(BasebandTest, WaitsAsLongAsToldOrAsTheMinimum) {
  using Clock = std::chrono::steady_clock;
  phone_.On(FT_REG_READ_CNF).Silent();
  phone_.On(FT_PMIC_REG_READ_CNF).Silent();
  const RegRead_Req req{1};
  RegRead_Cnf cnf{5, 5};
  VELK_SetAPITimoutValue(kLong, kLong);
  Clock::time_point start = Clock::now();
  EXPECT_EQ(VELK_BB_RegRead_Ex(1, &req, &cnf), VELK_TIMEOUT);
  EXPECT_LT(Clock::now() - start, std::chrono::milliseconds(kLong));
  VELK_SetAPITimoutValue(60, 60);
  start = Clock::now();
  EXPECT_EQ(VELK_PMIC_RegRead(1, &req, &cnf), VELK_TIMEOUT);
  EXPECT_GE(Clock::now() - start, std::chrono::milliseconds(60));
  EXPECT_EQ(cnf.value, 5) << "no answer, no change";
}

TEST_F(BasebandTest, RefusesMissingArguments) {
  const RegRead_Req req{1};
  RegRead_Cnf cnf{};
  EXPECT_EQ(VELK_BB_RegRead_Ex(kLong, nullptr, &cnf), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_BB_RegRead_Ex(kLong, &req, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_BB_RegRead_Ex_r(1, kLong, &req, &cnf), VELK_INVALID_HANDLE);
  EXPECT_EQ(VELK_BB_RegRead_Ex_r(32, kLong, &req, &cnf), VELK_INVALID_HANDLE);
  EXPECT_EQ(VELK_BB_RegRead(nullptr, nullptr, nullptr, nullptr), VELK_INVALID_ARGUMENTS);
}

struct Posted {
  std::promise<std::pair<RegRead_Cnf, std::int16_t>> confirm;
  static void Callback(const RegRead_Cnf* cnf, std::int16_t token, void* user) {
    static_cast<Posted*>(user)->confirm.set_value({*cnf, token});
  }
};

TEST_F(BasebandTest, CallsBackWithTheAnswer) {
  phone_.On(FT_REG_READ_CNF).Set("value", 77);
  const RegRead_Req req{1};
  Posted posted;
  std::int16_t token = -1;
  ASSERT_EQ(VELK_BB_RegRead(&req, Posted::Callback, &token, &posted), VELK_SUCCESS);
  const auto [cnf, answered] = posted.confirm.get_future().get();
  EXPECT_EQ(cnf.value, 77);
  EXPECT_EQ(answered, token);
  EXPECT_EQ(phone_.WaitForRequest(FT_REG_READ).Token(), token);
  EXPECT_EQ(VELK_BB_RegRead(&req, nullptr, nullptr, nullptr), VELK_SUCCESS) << "nobody asks";
}

// A tool frees what the callback uses as soon as it has cancelled.
TEST_F(BasebandTest, CancelsACallbackThatWaitsBehindAnother) {
  std::promise<void> go;
  const auto slow = [](const RegRead_Cnf*, std::int16_t, void* user) {
    static_cast<std::future<void>*>(user)->wait();
  };
  const auto unwanted = [](const RegRead_Cnf*, std::int16_t, void*) { ADD_FAILURE(); };
  std::future<void> gate = go.get_future();
  const RegRead_Req req{1};
  RegRead_Cnf cnf;
  std::int16_t token = -1;
  Posted last;
  EXPECT_EQ(VELK_BB_RegRead(&req, slow, nullptr, &gate), VELK_SUCCESS);
  EXPECT_EQ(VELK_BB_RegRead(&req, unwanted, &token, nullptr), VELK_SUCCESS);
  EXPECT_EQ(VELK_BB_RegRead(&req, Posted::Callback, nullptr, &last), VELK_SUCCESS);
  EXPECT_EQ(VELK_BB_RegRead_Ex(kLong, &req, &cnf), VELK_SUCCESS) << "all answers are there now";
  VELK_Cancel(token);
  go.set_value();
  last.confirm.get_future().wait();
}

}  // namespace
