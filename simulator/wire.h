// The simulated end of a serial line, served by a thread of its own.
#pragma once

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>

#include "simulator/pseudo_terminal.h"

namespace simulator {

class Wire {
 public:
  // Gets what the host has written, on the wire's thread. `is_new` is true for the first bytes
  // after a hang-up.
  using Receiver = std::function<void(std::string_view bytes, bool is_new)>;

  Wire(std::string device, Receiver receiver);
  ~Wire();
  Wire(const Wire&) = delete;
  Wire& operator=(const Wire&) = delete;

  const std::string& Device() const { return terminal_.Device(); }

  // Any thread may call what follows, the wire's own too.

  // Blocks never mix. With `piece`, a block leaves in pieces of that size, a millisecond apart.
  void Send(std::string bytes, std::chrono::milliseconds delay = {}, std::size_t piece = 0);

  // The device is gone, or there again, when these return. What wasn't sent yet is lost.
  void HangUp() { SetUp(false); }
  void ComeBack() { SetUp(true); }

 private:
  using Clock = std::chrono::steady_clock;
  struct Block {
    std::string bytes;
    std::size_t piece = 0;
  };

  void Serve();
  void Receive();
  void Transmit();
  int MillisecondsToNext();
  void SetUp(bool up);
  void ApplySetUp();
  void Wake();
  bool IsOwnThread() const { return std::this_thread::get_id() == own_thread_; }

  const Receiver receiver_;
  PseudoTerminal terminal_;  // its line belongs to the thread
  bool is_new_ = true;       // so does this
  const int wake_;

  std::mutex lock_;
  std::condition_variable applied_;
  std::multimap<Clock::time_point, Block> blocks_;  // by the time when they are due
  Block current_;                                   // what is left of it
  Clock::time_point resume_;
  bool is_full_ = false;  // the host doesn't read
  bool is_up_ = true;
  bool shall_be_up_ = true;
  bool stop_ = false;

  std::atomic<std::thread::id> own_thread_;
  std::thread thread_;
};

}  // namespace simulator
