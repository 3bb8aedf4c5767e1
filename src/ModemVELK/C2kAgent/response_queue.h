// The frames of a CDMA2000 modem that nobody has taken yet: the last 200, and the last 200 reports
// of final tests. Any thread may call.
//
// A response names its request only by the id. So one that comes after its time would pass for the
// answer to the next request with that id. While the modem owes one, a loopback therefore goes
// ahead of that request, as a fence: what comes before its echo is late.
//
// Not all modems send true echoes. So when the time is up, a response is taken without its echo.
// Only the first that lacks it, from a modem that has sent them, still counts as late.
#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <random>
#include <set>
#include <string>

#include "Utilities/DutCommunication/cb_map.h"

namespace c2k {

struct Response {
  std::uint16_t id;
  std::string data;
};

class C2kResponseQueue {
 public:
  void AddResponse(Response response);
  // The oldest one, also when another is wanted: who waits for that discards all before it. Reports
  // of final tests stay until somebody wants them, or a loopback: with that a tool discards what is
  // late. Until `is_time_up`, one behind a fence is held back for its echo.
  std::optional<Response> Pop(std::uint16_t wanted, bool is_time_up);
  // Drops all with that id but the last ones.
  void Drop(std::uint16_t id, std::size_t kept);

  // The modem owes one with that id until it is taken.
  void Expect(std::uint16_t id);
  // Before a request with that id: the byte for the loopback, if it needs one.
  std::optional<std::uint8_t> Fence(std::uint16_t id);
  // Nothing is owed any more: a tool's own loopback has come back, or the handle has a new owner.
  void Settle();

  // Who waits does so on a bell that rings for each response. It is the kind of object that the
  // handle's cancel and disconnect reach too.
  void SetBell(const std::shared_ptr<PendingConfirm>& bell);
  // Also ends the wait. What is owed may come over the next connection.
  void Clear();

 private:
  // Drops what the echo shows to be late. False for one that no request has waited for.
  bool TakeEcho(std::uint8_t echo);

  std::mutex lock_;
  std::deque<Response> responses_;
  std::set<std::uint16_t> owed_;
  std::map<std::uint16_t, std::uint8_t> awaited_echoes_;  // by the ids of the requests behind them
  std::uint8_t last_fence_ = std::random_device()();  // a program that was stopped began elsewhere
  bool sends_echoes_ = false;                         // as far as the modem has shown
  std::weak_ptr<PendingConfirm> bell_;
};

}  // namespace c2k
