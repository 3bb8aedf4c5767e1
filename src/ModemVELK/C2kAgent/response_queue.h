// The frames of a CDMA2000 modem that nobody has taken yet: the last 200. Any thread may call.
#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "Utilities/DutCommunication/cb_map.h"

namespace c2k {

struct Response {
  std::uint16_t id;
  std::string data;
};

class C2kResponseQueue {
 public:
  void AddResponse(Response response) {
    constexpr std::size_t kCapacity = 200;
    std::unique_lock guard(lock_);
    if (responses_.size() == kCapacity) responses_.pop_front();
    responses_.push_back(std::move(response));
    const std::shared_ptr<PendingConfirm> bell = bell_.lock();
    guard.unlock();
    if (bell != nullptr) bell->Complete({});
  }
  std::optional<Response> Pop() {
    const std::lock_guard guard(lock_);
    if (responses_.empty()) return std::nullopt;
    Response response = std::move(responses_.front());
    responses_.pop_front();
    return response;
  }
  void Drop(std::uint16_t id) {
    const std::lock_guard guard(lock_);
    std::erase_if(responses_, [id](const Response& response) { return response.id == id; });
  }

  // Who waits does so on a bell that rings for each response. It is the kind of object that the
  // handle's cancel and disconnect reach too.
  void SetBell(const std::shared_ptr<PendingConfirm>& bell) {
    const std::lock_guard guard(lock_);
    bell_ = bell;
  }
  // Also ends the wait.
  void Clear() {
    const std::lock_guard guard(lock_);
    responses_.clear();
    if (const auto bell = bell_.lock()) bell->Cancel();
  }

 private:
  std::mutex lock_;
  std::deque<Response> responses_;
  std::weak_ptr<PendingConfirm> bell_;
};

}  // namespace c2k
