// The frames of a CDMA2000 modem that nobody has taken yet: the last 200, and the last 200 reports
// of final tests. Any thread may call.
//
// A response names its request only by the id. So while the modem owes one, a loopback goes ahead
// of the next request with that id, and what comes before its echo is late. Not all modems send
// true echoes: once one was left out, the response is taken without it when the time is up.
#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <random>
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
  // The next one with that id, after all others before it. Reports of final tests stay until
  // somebody wants them, or a loopback: with that a tool discards what is late.
  std::optional<Response> Pop(std::uint16_t wanted, bool is_time_up);
  // Drops all with that id but the last ones.
  void Drop(std::uint16_t id, std::size_t kept = 0);

  // The modem owes one with that id until it is taken.
  void Expect(std::uint16_t id);
  // Before a request with that id: the byte for the loopback, if one is owed.
  std::optional<std::uint8_t> Fence(std::uint16_t id);
  // Nothing is owed any more: a tool's own loopback has come back, or the handle has a new owner.
  void Settle();

  // Who waits does so on a bell that rings for each response. It is the kind of object that the
  // handle's cancel and disconnect reach too.
  void SetBell(const std::shared_ptr<PendingConfirm>& bell);
  // Also ends the wait. What is owed may come over the next connection.
  void Clear();

 private:
  bool EndsFence(const Response& response);

  std::mutex lock_;
  std::deque<Response> responses_;
  std::map<std::uint16_t, std::optional<std::uint8_t>> owed_;  // with the awaited echo
  std::uint8_t last_echo_ = std::random_device()();  // a program that was stopped began elsewhere
  bool sends_echoes_ = false;                        // until one is left out
  std::weak_ptr<PendingConfirm> bell_;
};

}  // namespace c2k
