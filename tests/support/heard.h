// What callbacks have told, on whichever thread.
#pragma once

#include <chrono>
#include <condition_variable>
#include <cstddef>
#include <mutex>
#include <utility>
#include <vector>

template <class Value>
class Heard {
 public:
  void Add(Value value) {
    const std::lock_guard guard(lock_);
    values_.push_back(std::move(value));
    changed_.notify_all();
  }
  // All since the last time, once there are so many. Gives up after twenty seconds.
  std::vector<Value> Await(std::size_t count) {
    std::unique_lock lock(lock_);
    changed_.wait_for(lock, std::chrono::seconds(20), [&] { return values_.size() >= count; });
    return std::exchange(values_, {});
  }

 private:
  std::mutex lock_;
  std::condition_variable changed_;
  std::vector<Value> values_;
};
