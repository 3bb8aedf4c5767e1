// For requests whose answers go on after the call: events, sentences, detections.
#pragma once

#include <cstdint>
#include <functional>
#include <mutex>
#include <optional>
#include <type_traits>
#include <utility>

#include "VelkHandle/exchange.h"

// The reports to the last request of one operation. A family's state for a handle has one for each
// such operation. Any thread may call.
class Reports {
 public:
  struct Listener {
    // Gets the answers on the caller's thread, until it gives the call's result.
    std::function<std::optional<VELK_RESULT>(const Answer&)> during_call;
    // Gets all further ones on the handle's callback thread, so it must own what it uses.
    Exchange::Callback after_call;
    bool outlasts_timeout = false;  // the first answer may come late too
    // Keeps what the call has brought for those further ones. Until then they belong to the earlier
    // request, and so must all that they are given to.
    std::function<void()> take_over = [] {};
  };

  // Sends the request. The time-out is that of the whole call. A request that fails otherwise than
  // by the word of `during_call` leaves the earlier one in place. What has arrived for that is
  // delivered in any case.
  VELK_RESULT Ask(Exchange& exchange, const Timeout& timeout, Listener listener);

 private:
  std::uint64_t NextTurn();
  bool TakeOver(std::uint64_t turn, const std::function<void()>& take_over);

  Subscription subscription_;
  std::mutex lock_;
  std::uint64_t asked_ = 0, listening_ = 0;  // turns
};

// For those that `after_call` gets: whether the status is 0. Else the trace says that it is
// dropped.
bool IsGoodReport(const HandleTrace& trace, const Answer& report);
void TraceUnreadableReport(const HandleTrace& trace, const Answer& report);

// A tool's callbacks. They are called from a copy, with no lock held.
template <class Callbacks>
class Registered {
 public:
  Callbacks Get() const {
    const std::lock_guard guard(lock_);
    return callbacks_;
  }
  template <class Function>
  auto Change(Function change) {
    const std::lock_guard guard(lock_);
    return change(callbacks_);
  }
  // Answers the earlier one.
  template <class Callback>
  Callback Set(Callback Callbacks::*member, std::type_identity_t<Callback> callback) {
    return Change([&](Callbacks& all) { return std::exchange(all.*member, callback); });
  }
  void Clear() {
    Change([](Callbacks& all) { all = {}; });
  }

 private:
  mutable std::mutex lock_;
  Callbacks callbacks_{};
};
