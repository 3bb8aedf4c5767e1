// The blocking byte queue between the thread that receives and the thread that works on what came.
//
// Every function may be called from any thread; the blocks of several writers are never mixed. At
// most capacity - 1 bytes fit. A closed buffer refuses writes and gives nothing, and closing wakes
// whoever waits.
#pragma once

#include <chrono>
#include <condition_variable>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <mutex>

class RingBuffer {
 public:
  bool Open(std::size_t capacity);  // anew and empty
  void Close();
  bool IsOpen() const;

  // Waits for room and takes the whole block. False when it can never fit.
  bool Write(const std::uint8_t* data, std::size_t length);

  // Waits until there is something and gives what is there, up to `maximum`; 0 when the time is up.
  // While much is coming in, small writes don't wake the reader: it finds them when a fifth of the
  // buffer is full or its time is up.
  std::size_t Read(std::uint8_t* destination, std::size_t maximum, std::uint32_t timeout_ms);
  std::size_t ReadAvailable(std::uint8_t* destination, std::size_t maximum);
  bool WaitForData(std::size_t minimum, std::uint32_t timeout_ms);
  void WaitUntilDrained();

  // Both throw bytes away and say how many.
  std::size_t Skip(std::size_t count);
  std::size_t Clear();

  bool IsFull() const;
  bool IsEmpty() const;
  std::size_t GetUsed() const;
  std::size_t GetFree() const;

 private:
  using Clock = std::chrono::steady_clock;

  std::size_t Free() const { return capacity_ == 0 ? 0 : capacity_ - 1 - used_; }
  void Remove(std::size_t count);
  void MeasureRateFromNow();
  void UpdateRate();

  mutable std::mutex lock_;  // guards all below
  std::condition_variable data_available_;
  std::condition_variable space_available_;  // also: drained
  std::unique_ptr<std::uint8_t[]> bytes_;
  std::size_t capacity_ = 0;  // 0 when closed
  std::size_t start_ = 0;
  std::size_t used_ = 0;

  std::uint64_t written_ = 0;  // since rate_since_
  Clock::time_point rate_since_;
  bool fast_ = false;
};
