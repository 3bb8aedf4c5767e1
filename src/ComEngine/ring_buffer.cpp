#include "ComEngine/ring_buffer.h"

#include <algorithm>
#include <cstring>
#include <limits>
#include <new>
#include <utility>

namespace {

constexpr std::chrono::milliseconds kRatePeriod{100};
constexpr std::uint64_t kFastBytesPerMs = 20971;  // about 20 MiB/s

}  // namespace

bool RingBuffer::Open(std::size_t capacity) {
  Close();
  std::unique_ptr<std::uint8_t[]> bytes(new (std::nothrow) std::uint8_t[capacity]);
  if (!bytes) return false;
  const std::lock_guard guard(lock_);
  bytes_ = std::move(bytes);
  capacity_ = capacity;
  MeasureRateFromNow();
  return true;
}

void RingBuffer::Close() {
  {
    const std::lock_guard guard(lock_);
    bytes_.reset();
    capacity_ = start_ = used_ = 0;
  }
  data_available_.notify_all();
  space_available_.notify_all();
}

bool RingBuffer::Write(const std::uint8_t* data, std::size_t length) {
  if (length == 0) return true;
  std::unique_lock lock(lock_);
  if (length >= capacity_) return false;
  space_available_.wait(lock, [&] { return capacity_ == 0 || Free() >= length; });
  if (capacity_ == 0) return false;

  const std::size_t end = (start_ + used_) % capacity_;
  const std::size_t first = std::min(length, capacity_ - end);
  std::memcpy(bytes_.get() + end, data, first);
  std::memcpy(bytes_.get(), data + first, length - first);
  used_ += length;
  written_ += length;
  const bool wake = !fast_ || used_ > capacity_ / 5;
  lock.unlock();
  if (wake) data_available_.notify_all();
  return true;
}

std::size_t RingBuffer::Read(std::uint8_t* destination, std::size_t maximum,
                             std::uint32_t timeout_ms) {
  if (maximum == 0) return 0;
  std::unique_lock lock(lock_);
  const bool in_time = data_available_.wait_for(lock, std::chrono::milliseconds(timeout_ms),
                                                [&] { return capacity_ == 0 || used_ > 0; });
  if (!in_time) MeasureRateFromNow();
  if (used_ == 0) return 0;
  const std::size_t count = std::min(maximum, used_);
  const std::size_t first = std::min(count, capacity_ - start_);
  std::memcpy(destination, bytes_.get() + start_, first);
  std::memcpy(destination + first, bytes_.get(), count - first);
  Remove(count);
  UpdateRate();
  return count;
}

std::size_t RingBuffer::ReadAvailable(std::uint8_t* destination, std::size_t maximum) {
  return IsEmpty() ? 0 : Read(destination, maximum, 0);
}

bool RingBuffer::WaitForData(std::size_t minimum, std::uint32_t timeout_ms) {
  std::unique_lock lock(lock_);
  data_available_.wait_for(lock, std::chrono::milliseconds(timeout_ms),
                           [&] { return capacity_ == 0 || used_ >= minimum; });
  return used_ >= minimum;
}

void RingBuffer::WaitUntilDrained() {
  std::unique_lock lock(lock_);
  space_available_.wait(lock, [&] { return used_ == 0; });
}

std::size_t RingBuffer::Skip(std::size_t count) {
  const std::lock_guard guard(lock_);
  count = std::min(count, used_);
  Remove(count);
  return count;
}

std::size_t RingBuffer::Clear() { return Skip(std::numeric_limits<std::size_t>::max()); }

bool RingBuffer::IsOpen() const {
  const std::lock_guard guard(lock_);
  return capacity_ != 0;
}

bool RingBuffer::IsFull() const {
  const std::lock_guard guard(lock_);
  return capacity_ != 0 && Free() == 0;
}

bool RingBuffer::IsEmpty() const { return GetUsed() == 0; }

std::size_t RingBuffer::GetUsed() const {
  const std::lock_guard guard(lock_);
  return used_;
}

std::size_t RingBuffer::GetFree() const {
  const std::lock_guard guard(lock_);
  return Free();
}

void RingBuffer::Remove(std::size_t count) {
  if (count == 0) return;
  start_ = (start_ + count) % capacity_;
  used_ -= count;
  space_available_.notify_all();
}

void RingBuffer::MeasureRateFromNow() {
  written_ = 0;
  rate_since_ = Clock::now();
  fast_ = false;
}

void RingBuffer::UpdateRate() {
  const auto elapsed =
      std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - rate_since_);
  if (elapsed <= kRatePeriod) return;
  const bool fast = written_ / elapsed.count() > kFastBytesPerMs;
  MeasureRateFromNow();
  fast_ = fast;
}
