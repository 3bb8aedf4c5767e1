#include "Utilities/DutCommunication/cb_map.h"

#include <algorithm>
#include <chrono>
#include <random>

#include "Utilities/Primitive/ft_names.h"

PendingConfirm::Result PendingConfirm::Wait(std::uint32_t timeout_ms, Confirm* confirm) {
  std::unique_lock lock(lock_);
  changed_.wait_for(lock, std::chrono::milliseconds(timeout_ms),
                    [this] { return canceled_ || !confirms_.empty(); });
  if (canceled_) return Result::kCanceled;
  if (confirms_.empty()) return Result::kTimeout;
  *confirm = std::move(confirms_.front());
  confirms_.pop_front();
  return Result::kConfirmed;
}

void PendingConfirm::Restart() {
  const std::lock_guard guard(lock_);
  confirms_.clear();
}

bool PendingConfirm::IsCanceled() {
  const std::lock_guard guard(lock_);
  return canceled_;
}

void PendingConfirm::Complete(Confirm confirm) {
  std::unique_lock lock(lock_);
  if (callback_) {
    lock.unlock();
    return callback_(std::move(confirm));
  }
  confirms_.push_back(std::move(confirm));
  lock.unlock();
  changed_.notify_all();
}

void PendingConfirm::HandOver(Callback callback) {
  std::unique_lock lock(lock_);
  // What arrives meanwhile still queues up, and so keeps its place.
  while (!confirms_.empty()) {
    Confirm confirm = std::move(confirms_.front());
    confirms_.pop_front();
    lock.unlock();
    callback(std::move(confirm));
    lock.lock();
  }
  callback_ = std::move(callback);
}

void PendingConfirm::Cancel() {
  {
    const std::lock_guard guard(lock_);
    canceled_ = true;
  }
  changed_.notify_all();
}

void cb_map::CancelAll() {
  const std::lock_guard guard(lock_);
  ++cancels_;
  for (const auto& [token, node] : registrations_) node.pending->Cancel();
}

bool cb_map::Pause(std::uint32_t ms, std::uint32_t cancel_mark) {
  const CCallbackTokenSentry token(this);
  const auto pause = std::make_shared<PendingConfirm>();
  InstallCb(token.token(), {}, pause, cancel_mark);
  Confirm none;
  return pause->Wait(ms, &none) != PendingConfirm::Result::kCanceled;
}

std::int16_t cb_map::NewToken() {
  const std::lock_guard guard(lock_);
  if (!std::exchange(has_begun_, true)) last_token_ = std::random_device{}() & INT16_MAX;
  // So many in a row are requests that were never answered, and may give way.
  constexpr int kMostSkipped = 1024;
  for (int skipped = 0; skipped <= kMostSkipped; ++skipped) {
    last_token_ = last_token_ == INT16_MAX ? 0 : last_token_ + 1;
    if (!registrations_.contains(last_token_)) break;
  }
  secret_tokens_.reset(last_token_);
  return last_token_;
}

std::int16_t cb_map::last_token() const {
  const std::lock_guard guard(lock_);
  return last_token_;
}

void cb_map::InstallCb(std::int16_t token, ConfirmKey key, std::shared_ptr<PendingConfirm> pending,
                       std::uint32_t cancel_mark, std::uint32_t uses, LinkSide side) {
  if (uses == 0 || uses > kUnlimited) uses = kUnlimited;
  PrintCbInstallationLog(token, key, pending.get(), side);
  const std::lock_guard guard(lock_);
  if (cancel_mark != cancels_) pending->Cancel();
  const auto [first, last] = registrations_.equal_range(token);
  const auto equal =
      std::find_if(first, last, [key](const auto& row) { return row.second.key == key; });
  if (equal != last) registrations_.erase(equal);
  registrations_.emplace(token, cb_node{key, std::move(pending), uses});
}

void cb_map::PrintCbInstallationLog(std::int16_t token, ConfirmKey key, const void* pending,
                                    LinkSide side) const {
  if (key.id == 0 || key.id == UINT16_MAX) return;  // these wait for no message
  const auto line = trace_.Info();
  if (!line) return;
  const bool of_ap = side == LinkSide::kAp;
  const char* const name = (of_ap ? GetApMessageIdName : GetFtMessageIdName)(key.id);
  const char* const operation =
      (of_ap ? GetFtOpTypeName : GetModemFtOpTypeName)(key.id, key.operation);
  if (name == nullptr || operation == nullptr) return;
  line.Print("token(%d): cb_map::%s(): %s(%u)->%s(%d), cb(%p)", token, __func__, name, key.id,
             operation, key.operation, pending);
}

void cb_map::UninstallCb(std::int16_t token) {
  const std::lock_guard guard(lock_);
  registrations_.erase(token);
}

void cb_map::UninstallCb(std::int16_t token, const PendingConfirm& pending) {
  const std::lock_guard guard(lock_);
  for (auto [row, last] = registrations_.equal_range(token); row != last;) {
    row = row->second.pending.get() == &pending ? registrations_.erase(row) : std::next(row);
  }
}

void cb_map::KeepSecret(std::int16_t token) {
  const std::lock_guard guard(lock_);
  secret_tokens_.set(token);
}

bool cb_map::IsSecret(std::int16_t token) const {
  const std::lock_guard guard(lock_);
  return token >= 0 && secret_tokens_.test(token);
}

void cb_map::Clear() {
  const std::lock_guard guard(lock_);
  ++connections_;
  for (const auto& [token, node] : registrations_) node.pending->Cancel();
  registrations_.clear();
}

std::shared_ptr<PendingConfirm> cb_map::GetNearestCb(ConfirmKey key, std::int16_t token) {
  if (const auto pending = Get_cb(key, token)) return pending;
  const std::lock_guard guard(lock_);
  const auto found = std::ranges::find_if(registrations_,
                                          [key](const auto& row) { return row.second.key == key; });
  return found == registrations_.end() ? nullptr : found->second.pending;
}

std::shared_ptr<PendingConfirm> cb_map::Get_cb(ConfirmKey key, std::int16_t token) {
  const std::lock_guard guard(lock_);
  const auto [first, last] = registrations_.equal_range(token);
  const auto found =
      std::find_if(first, last, [key](const auto& row) { return row.second.key == key; });
  if (found == last) return nullptr;
  cb_node& node = found->second;
  const std::shared_ptr<PendingConfirm> pending = node.pending;
  if (node.uses != kUnlimited && --node.uses == 0) registrations_.erase(found);
  return pending;
}
