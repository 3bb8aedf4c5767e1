// The channels that carry bytes as they are: the customer's, the auxiliary one, and CDMA2000's.
#include <gtest/gtest.h>

#include <condition_variable>
#include <mutex>

#include "support/connected_phone.h"
#include "support/sweep.h"
#include "velk/customer.h"
#include "velk/rf_c2k.h"
#include "velk/rf_tdscdma.h"

namespace {

constexpr int kLong = 10000;  // ms

using ByteChannelsTest = ConnectedPhone;

TEST_F(ByteChannelsTest, CarryUpTo2000BytesEachWay) {
  const struct {
    const char* name;
    std::uint16_t request;
    decltype(&VELK_Aux_Func_r) call;
    VELK_RESULT without_handle_and_data;
  } kChannels[] = {{"VELK_Customer_Func", 77, VELK_Customer_Func_r, VELK_INVALID_ARGUMENTS},
                   {"VELK_Aux_Func", 81, VELK_Aux_Func_r, VELK_INVALID_HANDLE}};
  for (const auto& [name, request, call, without_handle_and_data] : kChannels) {
    SCOPED_TRACE(name);
    Sweep(phone_, request).ExpectSupportRow({name});
    const std::vector<unsigned char> in(2001, 'i');
    std::vector<unsigned char> out(2000);
    int length = -1;
    phone_.On(request)
        .Peer(std::string(2500, 'o'))
        .Then()
        .Peer("")
        .Then()
        .Peer("x")
        .Set("status", 5)
        .Then()
        .Peer("x")
        .CutMessage(9);
    ASSERT_EQ(call(0, kLong, in.data(), 2000, out.data(), &length), VELK_SUCCESS);
    EXPECT_EQ(phone_.WaitForRequest(request).Payload(), std::string(2000, 'i'));
    EXPECT_EQ(std::tuple(length, out[1999]), std::tuple(2000, 'o'));
    for (const VELK_RESULT result : {VELK_SUCCESS, VELK_FAILED, VELK_FAILED}) {
      length = -1;
      EXPECT_EQ(call(0, kLong, in.data(), 1, out.data(), &length), result);
      EXPECT_EQ(length, 0);
    }

    phone_.ForgetRequests();
    for (const int size : {-1, 0, 2001}) {
      EXPECT_EQ(call(0, kLong, in.data(), size, out.data(), &length), VELK_INVALID_ARGUMENTS);
    }
    EXPECT_EQ(call(0, kLong, in.data(), 1, nullptr, &length), VELK_INVALID_ARGUMENTS);
    EXPECT_EQ(call(0, kLong, in.data(), 1, out.data(), nullptr), VELK_INVALID_ARGUMENTS);
    EXPECT_EQ(call(7, kLong, nullptr, 1, out.data(), &length), without_handle_and_data);
    EXPECT_TRUE(phone_.Requests().empty());
  }
}

class Receiver {
 public:
  static void Handler(const unsigned char* data, unsigned length, void* parameter) {
    auto* const receiver = static_cast<Receiver*>(parameter);
    const std::lock_guard guard(receiver->lock_);
    receiver->blocks_.emplace_back(reinterpret_cast<const char*>(data), length);
    receiver->changed_.notify_all();
  }
  std::vector<std::string> WaitFor(std::size_t count) {
    std::unique_lock guard(lock_);
    changed_.wait_for(guard, std::chrono::milliseconds(kLong),
                      [&] { return blocks_.size() >= count; });
    return blocks_;
  }

 private:
  std::mutex lock_;
  std::condition_variable changed_;
  std::vector<std::string> blocks_;
};

class C2kChannelThreads : public ConnectedPhone {
 protected:
  static constexpr std::uint16_t kCrf = 97;  // carries the blocks
  using Blocks = std::vector<std::string>;
  static VELK_RESULT Send(std::string_view block) {
    return VELK_Crf_SendData_r(0, block.data(), block.size());
  }
  Receiver first_, second_;
};

TEST_F(C2kChannelThreads, HandsOneAnswerOfEachBlockToTheReceiverThatIsRegisteredThen) {
  phone_.On(kCrf).Then().Twice().Then().CutPeer(0).Then().CutPeer(7).Then().Peer("").Then();
  phone_.Hold();
  ASSERT_EQ(Send("nobody's"), VELK_SUCCESS);
  ASSERT_EQ(VELK_Crf_RegisterReceiveHandler_r(0, Receiver::Handler, &first_), VELK_SUCCESS);
  for (const char* block : {"once", "no data", "broken", "empty"})
    ASSERT_EQ(Send(block), VELK_SUCCESS);
  ASSERT_EQ(VELK_Crf_RegisterReceiveHandler_r(0, Receiver::Handler, &second_), VELK_SUCCESS);
  ASSERT_EQ(Send("last"), VELK_SUCCESS);
  phone_.WaitForRequest(kCrf, {}, 6);
  phone_.Release();
  EXPECT_EQ(second_.WaitFor(3), (Blocks{"once", "", "last"}));
  EXPECT_EQ(first_.WaitFor(0), Blocks());
}

TEST_F(C2kChannelThreads, KeepsItsReceiverUntilTheHandleHasANewOwner) {
  ASSERT_EQ(VELK_Crf_RegisterReceiveHandler_r(0, Receiver::Handler, &first_), VELK_SUCCESS);
  ASSERT_EQ(VELK_DisconnectWithTarget(), VELK_SUCCESS);
  ASSERT_EQ(Connect(), VELK_SUCCESS);
  ASSERT_EQ(Send("kept"), VELK_SUCCESS);
  ASSERT_EQ(first_.WaitFor(1), Blocks{"kept"});
  VELK_Deinit();
  SetUp();
  ASSERT_EQ(Send("lost"), VELK_SUCCESS);
  ASSERT_EQ(VELK_Crf_RegisterReceiveHandler_r(0, Receiver::Handler, &second_), VELK_SUCCESS);
  ASSERT_EQ(Send("new"), VELK_SUCCESS);
  EXPECT_EQ(second_.WaitFor(1), Blocks{"new"});
  EXPECT_EQ(first_.WaitFor(1), Blocks{"kept"});
}

TEST_F(C2kChannelThreads, SendsNoBlockThatIsEmptyOrTooLong) {
  phone_.ForgetRequests();
  EXPECT_EQ(Send(""), VELK_COMMUNICATION_ERROR);
  EXPECT_EQ(Send(std::string(67065, 'x')), VELK_FAILED);
  EXPECT_EQ(VELK_Crf_SendData_r(0, nullptr, 1), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_Crf_SendData_r(7, "x", 1), VELK_INVALID_HANDLE);
  EXPECT_EQ(VELK_Crf_RegisterReceiveHandler_r(0, nullptr, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_TRUE(phone_.Requests().empty());
}

}  // namespace
