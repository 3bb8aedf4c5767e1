// A simulated phone in test mode, behind a pseudo-terminal.
//
//   simulator::Target target;
//   target.On(3).Set("value", 0x1234);          // instead of what the phone would answer
//   ... connect to target.Device() and call VELK_BB_RegRead_Ex_r ...
//   EXPECT_EQ(target.WaitForRequest(2).Get("addr"), 0x80000000);
//
// It speaks the protocol in which the host speaks to it. Messages are named by the id of the
// request or of its answer, and a code tells apart the commands that share a message. All functions
// may be called from any thread; the target serves the host from one of its own.
#pragma once

#include <condition_variable>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "simulator/frames/stream.h"
#include "simulator/message.h"
#include "simulator/phone/phone.h"
#include "simulator/script.h"
#include "simulator/wire.h"

namespace simulator {

struct Options {
  std::string device = {};                // empty for a name that nobody else has
  std::optional<Protocol> protocol = {};  // the only one that is understood
  FlowControl flow_control = FlowControl::kNone;
  bool keep_requests = true;  // for tests to look at
  // Gets a line for each message, on the thread that serves or releases it. It must not call the
  // target.
  std::function<void(const std::string& line)> log = {};
};

class Target {
 public:
  explicit Target(Options options = {});

  const std::string& Device() const { return wire_.Device(); }

  // Replaces the answers to a request, with this code or with any.
  using Code = std::optional<std::uint32_t>;
  Script On(std::uint16_t message, Code code = {}, Processor processor = Processor::kModem);
  // The same for all that is no message: DHL frames of other types and MIPC commands.
  using CommandHandler = std::function<std::vector<Packet>(const Packet& command)>;
  void OnCommand(CommandHandler handler);

  // One fault in a long procedure. Both count from now on, from 1, whatever the messages are: that
  // request never reaches the phone; that answer takes one more step. The step may also stop or
  // cancel the host's call.
  void LoseRequest(std::size_t number);
  void SpoilAnswer(std::size_t number, Script::Step step);
  // Forgets both, and tells whether one was still to come: then the procedure was shorter.
  bool TakeBackFaults();

  // The count-th such request since the start, or since ForgetRequests. Throws std::runtime_error
  // when it doesn't come within ten seconds.
  Message WaitForRequest(std::uint16_t message, Code code = {}, std::size_t count = 1,
                         Processor processor = Processor::kModem);
  std::vector<Message> Requests();
  void ForgetRequests();

  // Keeps answers back, then sends them.
  void Hold();
  enum class Order { kSame, kReversed };
  void Release(Order order = Order::kSame);

  // Unasked, in the way in which the host spoke last to that processor.
  void Send(const Message& message);
  void Trace(std::string text, Processor processor = Processor::kModem);
  // Any bytes, from the CDMA2000 modem.
  void SendC2k(std::string bytes);

  void HangUp();    // as when the cable is pulled
  void ComeBack();  // plugged in again

  // Lets a test look at the phone's memory, or change it.
  template <class Function>
  auto With(Function function) {
    const std::lock_guard guard(lock_);
    return function(phone_);
  }

  // How many bytes of the host belonged to no frame, or to a damaged one.
  std::size_t Rubbish() const { return stream_.Rubbish(); }

 private:
  friend class Script;
  struct Key {
    Processor processor;
    std::uint16_t request;
    Code code;
    auto operator<=>(const Key&) const = default;
  };

  void Install(const Key& key, Script::Sequence sequence);
  void Handle(const Packet& packet);
  void HandleC2k(std::string_view bytes);
  void HandleCommand(const Packet& command);
  void HandleMessage(const Packet& packet);
  std::vector<Answer> MakeAnswers(const Message& request);
  void Spoil(const Message& request, Answer* answer);
  void Deliver(const Packet& origin, const Answer& answer);
  Packet& Last(Processor processor) {
    return processor == Processor::kAp ? last_to_ap_ : last_to_modem_;
  }

  const std::function<void(const std::string& line)> log_;
  const bool keep_requests_;

  std::mutex lock_;
  std::condition_variable requested_;
  Phone phone_;
  std::map<Key, Script::Sequence> scripts_;
  std::size_t requests_until_loss_ = 0;  // 0 when none is to come
  std::size_t answers_until_fault_ = 0;
  Script::Step fault_;
  CommandHandler command_handler_;
  std::vector<Message> requests_;
  std::optional<std::vector<std::pair<Packet, Answer>>> held_;
  Packet last_to_modem_, last_to_ap_;  // the last messages of the host

  Stream stream_;  // read by the wire's thread
  Wire wire_;      // last: its thread uses all of the above
};

}  // namespace simulator
