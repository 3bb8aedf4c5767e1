// The chip's end of its serial line.
#pragma once

#include <atomic>
#include <chrono>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "simulator/chip/guarded.h"
#include "simulator/pseudo_terminal.h"

namespace simulator::chip {

// One thread, the chip's, moves the bytes. Each of these calls waits for as long as it takes, and
// ends with one of the exceptions when the line is cut or another thread interrupts it.
class Line {
 public:
  struct Interrupted {};
  struct Cut {};

  explicit Line(std::string device);
  ~Line();
  Line(const Line&) = delete;

  const std::string& Device() const { return terminal_.Device(); }
  std::string UsbDevice() const { return Device() + "-usb"; }

  std::uint8_t TakeByte();
  void Take(std::span<std::uint8_t> bytes);
  void PutBack(std::uint8_t byte);  // the one that was taken last
  bool HasInput(std::chrono::milliseconds within);
  void Give(std::string_view bytes);
  void Sleep(std::chrono::milliseconds time);
  void Ignore();  // what the host writes, until an interruption

  // From here until ComeBack the chip is on its second port, which appears after that time.
  void MoveToUsb(std::chrono::milliseconds delay);
  void HangUp() { (usb_ ? *usb_ : terminal_).HangUp(); }
  void ComeBack();                 // with nothing left of what was written before
  std::uint32_t BaudRate() const;  // to which the host has set the line

  // Any thread.
  void Interrupt();
  // The bytes that have passed, in both directions.
  std::uint64_t Traffic() const { return traffic_; }
  // The line is cut when this many have passed, unless something is to be done instead.
  void CutAt(std::uint64_t traffic, std::function<void()> instead = {}) {
    instead_of_cut_.Set(std::move(instead));
    cut_at_ = traffic;
  }

 private:
  const PseudoTerminal& Terminal() const { return usb_ ? *usb_ : terminal_; }
  int Descriptor() const { return Terminal().Line(); }
  void Fill();
  void WaitFor(short events, std::chrono::milliseconds time);
  std::size_t Pass(std::size_t count);

  PseudoTerminal terminal_;
  std::optional<PseudoTerminal> usb_;
  const int wake_;
  std::vector<std::uint8_t> received_;
  std::size_t next_ = 0;  // in received_
  std::size_t end_ = 0;
  std::atomic<std::uint64_t> traffic_ = 0;
  std::atomic<std::uint64_t> cut_at_ = UINT64_MAX;
  Guarded<std::function<void()>> instead_of_cut_;
};

}  // namespace simulator::chip
