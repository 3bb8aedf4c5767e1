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
  if (!IsEcho(response)) {
    if (std::ranges::count_if(responses_, is_alike) == kCapacity) {
      responses_.erase(std::ranges::find_if(responses_, is_alike));
    }
    responses_.push_back(std::move(response));
  }
  const std::shared_ptr<PendingConfirm> bell = bell_.lock();
  guard.unlock();
  if (bell != nullptr) bell->Complete({});
}

// Whether a fence ends with it. What any echo follows is late.
bool C2kResponseQueue::IsEcho(const Response& response) {
  if (response.id != kLoopback) return false;
  knows_loopbacks_ = true;
  bool is_echo = false;
  for (auto& [id, echo] : owed_) {
    if (!echo) continue;
    std::erase_if(responses_, [&](const Response& late) { return late.id == id; });
    if (response.data != std::string(1, static_cast<char>(*echo))) continue;
    echo.reset();
    is_echo = true;
  }
  return is_echo;
}

bool C2kResponseQueue::IsHeld(std::uint16_t id) const {
  const auto owed = owed_.find(id);
  return owed != owed_.end() && owed->second;
}

std::optional<Response> C2kResponseQueue::Pop(std::uint16_t wanted) {
  const std::lock_guard guard(lock_);
  const auto next = std::ranges::find_if(responses_, [&](const Response& response) {
    if (response.id == wanted) return !IsHeld(wanted);
    return wanted == kLoopback || !IsTestReport(response.id);
  });
  if (next == responses_.end()) return std::nullopt;
  Response response = std::move(*next);
  responses_.erase(next);
  if (response.id == wanted) owed_.erase(wanted);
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
  return owed->second = kOurs | ++last_echo_;
}

bool C2kResponseQueue::Release(std::uint16_t id) {
  const std::lock_guard guard(lock_);
  const bool has_come = std::ranges::find(responses_, id, &Response::id) != responses_.end();
  if (!has_come || !IsHeld(id) || std::exchange(knows_loopbacks_, false)) return false;
  owed_[id].reset();
  return true;
}

void C2kResponseQueue::SetBell(const std::shared_ptr<PendingConfirm>& bell) {
  const std::lock_guard guard(lock_);
  bell_ = bell;
}

void C2kResponseQueue::Clear() {
  const std::lock_guard guard(lock_);
  responses_.clear();
  for (auto& [id, echo] : owed_) echo.reset();
  knows_loopbacks_ = false;
  if (const auto bell = bell_.lock()) bell->Cancel();
}

void C2kResponseQueue::ForgetDebts() {
  const std::lock_guard guard(lock_);
  owed_.clear();
}

}  // namespace c2k
