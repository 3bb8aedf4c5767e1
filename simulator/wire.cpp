#include "simulator/wire.h"

#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cstdint>
#include <utility>

namespace simulator {

Wire::Wire(std::string device, Receiver receiver)
    : receiver_(std::move(receiver)),
      terminal_(std::move(device)),
      wake_(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)),
      thread_([this] { Serve(); }) {}

Wire::~Wire() {
  {
    const std::lock_guard guard(lock_);
    stop_ = true;
  }
  Wake();
  thread_.join();
  close(wake_);
}

void Wire::Send(std::string bytes, std::chrono::milliseconds delay, std::size_t piece) {
  {
    const std::lock_guard guard(lock_);
    if (!shall_be_up_) return;
    blocks_.emplace(Clock::now() + delay, Block{std::move(bytes), piece});
  }
  if (!IsOwnThread()) Wake();
}

void Wire::SetUp(bool up) {
  std::unique_lock guard(lock_);
  shall_be_up_ = up;
  if (IsOwnThread()) {
    ApplySetUp();
    return;
  }
  Wake();
  applied_.wait(guard, [this] { return is_up_ == shall_be_up_; });
}

void Wire::ApplySetUp() {
  if (is_up_ == shall_be_up_) return;
  if (shall_be_up_) {
    terminal_.ComeBack();
    is_new_ = true;
  } else {
    terminal_.HangUp();
    blocks_.clear();
    current_ = {};
    is_full_ = false;
  }
  is_up_ = shall_be_up_;
  applied_.notify_all();
}

void Wire::Wake() {
  const std::uint64_t one = 1;
  [[maybe_unused]] const ssize_t written = write(wake_, &one, sizeof one);
}

void Wire::Serve() {
  own_thread_ = std::this_thread::get_id();
  while (true) {
    short line_events = POLLIN;
    {
      const std::lock_guard guard(lock_);
      if (stop_) return;
      ApplySetUp();
      if (is_up_) Transmit();
      if (is_full_) line_events |= POLLOUT;
    }
    std::array<pollfd, 2> waits{{{wake_, POLLIN, 0}, {terminal_.Line(), line_events, 0}}};
    poll(waits.data(), waits.size(), MillisecondsToNext());
    if (waits[0].revents != 0) {
      std::uint64_t count;
      [[maybe_unused]] const ssize_t got = read(wake_, &count, sizeof count);
    }
    if ((waits[1].revents & POLLIN) != 0) Receive();
  }
}

void Wire::Receive() {
  std::array<char, 65536> block;
  const ssize_t got = read(terminal_.Line(), block.data(), block.size());
  if (got <= 0) return;
  terminal_.LetOthersIn();
  const bool is_new = std::exchange(is_new_, false);
  receiver_({block.data(), static_cast<std::size_t>(got)}, is_new);
}

void Wire::Transmit() {
  is_full_ = false;
  while (true) {
    const auto now = Clock::now();
    if (current_.bytes.empty()) {
      if (blocks_.empty() || blocks_.begin()->first > now) return;
      current_ = std::move(blocks_.extract(blocks_.begin()).mapped());
      resume_ = now;
    }
    if (resume_ > now) return;

    const std::size_t rest = current_.bytes.size();
    const std::size_t wanted = current_.piece == 0 ? rest : std::min(rest, current_.piece);
    const ssize_t sent = write(terminal_.Line(), current_.bytes.data(), wanted);
    if (sent <= 0) {
      is_full_ = true;
      return;
    }
    current_.bytes.erase(0, static_cast<std::size_t>(sent));
    if (current_.piece != 0) resume_ = now + std::chrono::milliseconds(1);
  }
}

int Wire::MillisecondsToNext() {
  const std::lock_guard guard(lock_);
  const bool has_current = !current_.bytes.empty();
  if (is_full_ || (!has_current && blocks_.empty())) return -1;
  const auto next = has_current ? resume_ : blocks_.begin()->first;
  const auto left = std::chrono::ceil<std::chrono::milliseconds>(next - Clock::now());
  return static_cast<int>(std::max<std::int64_t>(left.count(), 0));
}

}  // namespace simulator
