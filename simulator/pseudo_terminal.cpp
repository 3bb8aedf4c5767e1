#include "simulator/pseudo_terminal.h"

#include <fcntl.h>
#include <pty.h>
#include <sys/ioctl.h>
#include <termios.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <filesystem>
#include <stdexcept>

PseudoTerminal::PseudoTerminal(std::string device) : device_(std::move(device)) {
  static std::atomic<int> count = 0;
  if (device_.empty()) {
    device_ = std::filesystem::temp_directory_path() /
              ("velk-pty-" + std::to_string(getpid()) + "-" + std::to_string(++count));
  }
  ComeBack();
}

PseudoTerminal::~PseudoTerminal() { HangUp(); }

void PseudoTerminal::LetOthersIn() const { ioctl(keep_open_, TIOCNXCL); }

void PseudoTerminal::ComeBack() {
  if (line_ >= 0) return;
  std::array<char, 64> name{};
  termios raw{};
  raw.c_cflag = CREAD;
  cfmakeraw(&raw);
  cfsetspeed(&raw, B115200);
  if (openpty(&line_, &keep_open_, name.data(), &raw, nullptr) != 0) {
    throw std::runtime_error("No pseudo-terminal");
  }
  fcntl(line_, F_SETFL, O_NONBLOCK);
  fcntl(line_, F_SETFD, FD_CLOEXEC);
  fcntl(keep_open_, F_SETFD, FD_CLOEXEC);
  // A program that was killed leaves its link behind.
  if (std::filesystem::is_symlink(device_)) std::filesystem::remove(device_);
  std::filesystem::create_symlink(name.data(), device_);
}

void PseudoTerminal::HangUp() {
  if (line_ < 0) return;
  std::filesystem::remove(device_);
  close(line_);
  close(keep_open_);
  line_ = -1;
}
