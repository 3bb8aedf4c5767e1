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
  if (!EndsFence(response)) {
    if (std::ranges::count_if(responses_, is_alike) == kCapacity) {
      responses_.erase(std::ranges::find_if(responses_, is_alike));
    }
    responses_.push_back(std::move(response));
  }
  const std::shared_ptr<PendingConfirm> bell = bell_.lock();
  guard.unlock();
  if (bell != nullptr) bell->Complete({});
}

// Whether it is the echo that a request waits for. What comes before any answer to a loopback is
// late.
bool C2kResponseQueue::EndsFence(const Response& response) {
  if (response.id != kLoopback) return false;
  const std::uint8_t byte = response.data[0];  // 0 when there is none
  const std::uint8_t age = last_echo_ - byte;  // in fences
  if (age < 16) sends_echoes_ = true;
  bool ends_one = false;
  for (auto& [id, echo] : owed_) {
    if (!echo) continue;
    std::erase_if(responses_, [&](const Response& late) { return late.id == id; });
    if (*echo != byte) continue;
    echo.reset();
    ends_one = true;
  }
  return ends_one;
}

std::optional<Response> C2kResponseQueue::Pop(std::uint16_t wanted, bool is_time_up) {
  const std::lock_guard guard(lock_);
  const auto next = std::ranges::find_if(responses_, [&](const Response& response) {
    return response.id == wanted || wanted == kLoopback || !IsTestReport(response.id);
  });
  if (next == responses_.end()) return std::nullopt;
  if (next->id == wanted) {
    if (owed_[wanted] && (!is_time_up || std::exchange(sends_echoes_, false))) return std::nullopt;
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
  owed_.try_emplace(id);
}

std::optional<std::uint8_t> C2kResponseQueue::Fence(std::uint16_t id) {
  const std::lock_guard guard(lock_);
  const auto owed = owed_.find(id);
  if (owed == owed_.end()) return std::nullopt;
  constexpr int kOurs = 0x80;  // a tool's own tests mostly send small bytes
  last_echo_ = kOurs | (last_echo_ + 1);
  return owed->second = last_echo_;
}

void C2kResponseQueue::Settle() {
  const std::lock_guard guard(lock_);
  owed_.clear();
  sends_echoes_ = true;
}

void C2kResponseQueue::SetBell(const std::shared_ptr<PendingConfirm>& bell) {
  const std::lock_guard guard(lock_);
  bell_ = bell;
}

void C2kResponseQueue::Clear() {
  const std::lock_guard guard(lock_);
  responses_.clear();
  for (auto& [id, echo] : owed_) echo.reset();
  sends_echoes_ = false;
  if (const auto bell = bell_.lock()) bell->Cancel();
}

}  // namespace c2k
