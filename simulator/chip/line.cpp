#include "simulator/chip/line.h"

#include <asm/termbits.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/ioctl.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>

namespace simulator::chip {
namespace {

constexpr std::chrono::milliseconds kForever(-1);

}  // namespace

Line::Line(std::string device)
    : terminal_(std::move(device)),
      wake_(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)),
      received_(1 << 16) {}

Line::~Line() { close(wake_); }

void Line::Interrupt() { eventfd_write(wake_, 1); }

void Line::WaitFor(short events, std::chrono::milliseconds time) {
  pollfd waits[] = {{wake_, POLLIN, 0}, {events != 0 ? Descriptor() : -1, events, 0}};
  poll(waits, 2, static_cast<int>(time.count()));
  eventfd_t ignored;
  if (waits[0].revents != 0 && eventfd_read(wake_, &ignored) == 0) throw Interrupted();
}

void Line::Fill() {
  next_ = end_ = 0;
  while (true) {
    const ssize_t got = read(Descriptor(), received_.data(), received_.size());
    if (got > 0) {
      end_ = static_cast<std::size_t>(got);
      Terminal().LetOthersIn();
      return;
    }
    WaitFor(POLLIN, kForever);
  }
}

// How many of the bytes may pass before the line is cut.
std::size_t Line::Pass(std::size_t count) {
  const std::uint64_t traffic = traffic_;
  const std::uint64_t cut_at = cut_at_;
  if (traffic >= cut_at) {
    cut_at_ = UINT64_MAX;
    const std::function<void()> instead = instead_of_cut_.Get();
    if (!instead) throw Cut();
    instead();
    return Pass(count);
  }
  count = std::min<std::uint64_t>(count, cut_at - traffic);
  traffic_ = traffic + count;
  return count;
}

std::uint8_t Line::TakeByte() {
  std::uint8_t byte = 0;
  Take({&byte, 1});
  return byte;
}

void Line::Take(std::span<std::uint8_t> bytes) {
  while (!bytes.empty()) {
    if (next_ == end_) Fill();
    const std::size_t count = Pass(std::min(bytes.size(), end_ - next_));
    std::memcpy(bytes.data(), received_.data() + next_, count);
    next_ += count;
    bytes = bytes.subspan(count);
  }
}

void Line::PutBack(std::uint8_t byte) {
  received_[--next_] = byte;
  --traffic_;
}

bool Line::HasInput(std::chrono::milliseconds within) {
  if (next_ != end_) return true;
  WaitFor(POLLIN, within);
  int count = 0;
  return ioctl(Descriptor(), FIONREAD, &count) == 0 && count > 0;
}

void Line::Give(std::string_view bytes) {
  while (!bytes.empty()) {
    const std::size_t passed = Pass(bytes.size());
    std::string_view block = bytes.substr(0, passed);
    while (!block.empty()) {
      const ssize_t sent = write(Descriptor(), block.data(), block.size());
      if (sent > 0) {
        block.remove_prefix(static_cast<std::size_t>(sent));
      } else {
        WaitFor(POLLOUT, kForever);
      }
    }
    bytes.remove_prefix(passed);
  }
}

void Line::Sleep(std::chrono::milliseconds time) { WaitFor(0, time); }

void Line::Ignore() {
  while (true) {
    if (Descriptor() < 0) {
      WaitFor(0, kForever);
    } else {
      Fill();
    }
  }
}

void Line::MoveToUsb(std::chrono::milliseconds delay) {
  Sleep(delay);
  usb_.emplace(UsbDevice());
  next_ = end_ = 0;
}

void Line::ComeBack() {
  usb_.reset();
  terminal_.ComeBack();
  ioctl(Descriptor(), TCFLSH, TCIOFLUSH);
  next_ = end_ = 0;
}

std::uint32_t Line::BaudRate() const {
  termios2 line{};
  return ioctl(Descriptor(), TCGETS2, &line) == 0 ? line.c_ospeed : 0;
}

}  // namespace simulator::chip
