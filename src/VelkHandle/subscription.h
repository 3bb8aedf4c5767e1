// The request whose reports a family listens to (Exchange::ListenOn). The family's state for a
// handle has one for each kind of report. Any thread may call.
#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <utility>

#include "Utilities/DutCommunication/cb_map.h"

class Subscription {
 public:
  // No further report is delivered, nor one that is still queued; a callback that runs already
  // isn't waited for. A disconnect has the same effect.
  void End() { Replace({}).Drop(); }

 private:
  friend class Exchange;
  struct Request {
    cb_map* confirms = nullptr;
    std::int16_t token = 0;
    std::weak_ptr<PendingConfirm> pending;

    void Drop() const {
      if (const auto registered = pending.lock()) confirms->UninstallCb(token, *registered);
    }
  };

  // Answers the earlier one.
  Request Replace(Request request) {
    const std::lock_guard guard(lock_);
    return std::exchange(request_, std::move(request));
  }

  std::mutex lock_;
  Request request_;
};
