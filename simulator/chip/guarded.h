// A value of the chip's that a test may look at or change while the chip runs.
#pragma once

#include <mutex>
#include <utility>

namespace simulator::chip {

template <class Value>
class Guarded {
 public:
  Guarded() = default;
  explicit Guarded(Value value) : value_(std::move(value)) {}

  Value Get() const {
    const std::lock_guard guard(lock_);
    return value_;
  }
  void Set(Value value) {
    const std::lock_guard guard(lock_);
    value_ = std::move(value);
  }

 private:
  mutable std::mutex lock_;
  Value value_{};
};

}  // namespace simulator::chip
