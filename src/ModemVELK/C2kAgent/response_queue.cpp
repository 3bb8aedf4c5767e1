#include "ModemVELK/C2kAgent/response_queue.h"

#include <algorithm>
#include <utility>

#include "messages/c2k/agent.h"

namespace c2k {
namespace {

bool IsTestReport(std::uint16_t id) {
  return id == kNsftPowerUp || id == kNsftListMode || id == kNsftListRssi;
}

}  // namespace

void C2kResponseQueue::AddResponse(Response response) {
  constexpr std::ptrdiff_t kCapacity = 200;
  const auto is_alike = [is_report = IsTestReport(response.id)](const Response& other) {
    return IsTestReport(other.id) == is_report;
  };
  std::unique_lock guard(lock_);
  // An echo without its byte counts as 0.
  const bool is_awaited_echo = response.id == kLoopback && TakeEcho(response.data[0]);
  if (!is_awaited_echo) {
    if (std::ranges::count_if(responses_, is_alike) == kCapacity) {
      responses_.erase(std::ranges::find_if(responses_, is_alike));
    }
    responses_.push_back(std::move(response));
  }
  const std::shared_ptr<PendingConfirm> bell = bell_.lock();
  guard.unlock();
  if (bell != nullptr) bell->Complete({});
}

bool C2kResponseQueue::TakeEcho(std::uint8_t echo) {
  // That of an earlier fence shows it, too: it may come when nobody waits for it any more. Only one
  // of the last 16 counts, as some modems send a byte of their own, which isn't to pass for an
  // echo.
  const std::uint8_t fences_since = last_fence_ - echo;
  if (fences_since < 16) sends_echoes_ = true;
  // A request goes out behind all loopbacks, so its response comes behind all echoes, whichever
  // this one is.
  std::erase_if(responses_,
                [&](const Response& response) { return awaited_echoes_.contains(response.id); });
  return std::erase_if(awaited_echoes_, [&](const auto& item) { return item.second == echo; }) > 0;
}

std::optional<Response> C2kResponseQueue::Pop(std::uint16_t wanted, bool is_time_up) {
  const std::lock_guard guard(lock_);
  const auto next = std::ranges::find_if(responses_, [&](const Response& response) {
    return response.id == wanted || wanted == kLoopback || !IsTestReport(response.id);
  });
  if (next == responses_.end()) return std::nullopt;
  if (next->id == wanted) {
    if (awaited_echoes_.contains(wanted)) {
      if (!is_time_up) return std::nullopt;
      if (std::exchange(sends_echoes_, false)) return std::nullopt;  // it has left one out
    }
    awaited_echoes_.erase(wanted);
    owed_.erase(wanted);
  }
  Response response = std::move(*next);
  responses_.erase(next);
  return response;
}

void C2kResponseQueue::Drop(std::uint16_t id, std::size_t kept) {
  const std::lock_guard guard(lock_);
  for (std::size_t count = std::ranges::count(responses_, id, &Response::id); count > kept; --count)
    responses_.erase(std::ranges::find(responses_, id, &Response::id));
}

void C2kResponseQueue::Expect(std::uint16_t id) {
  const std::lock_guard guard(lock_);
  owed_.insert(id);
}

std::optional<std::uint8_t> C2kResponseQueue::Fence(std::uint16_t id) {
  const std::lock_guard guard(lock_);
  if (!owed_.contains(id)) return std::nullopt;
  constexpr int kOurs = 0x80;  // a tool's own tests mostly send small bytes
  last_fence_ = kOurs | (last_fence_ + 1);
  return awaited_echoes_[id] = last_fence_;
}

void C2kResponseQueue::Settle() {
  const std::lock_guard guard(lock_);
  owed_.clear();
  awaited_echoes_.clear();
  sends_echoes_ = true;
}

void C2kResponseQueue::SetBell(const std::shared_ptr<PendingConfirm>& bell) {
  const std::lock_guard guard(lock_);
  bell_ = bell;
}

void C2kResponseQueue::Clear() {
  const std::lock_guard guard(lock_);
  responses_.clear();
  awaited_echoes_.clear();
  sends_echoes_ = false;
  if (const auto bell = bell_.lock()) bell->Cancel();
}

}  // namespace c2k
