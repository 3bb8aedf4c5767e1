// Takes frames as the device link does and keeps them as text.
#pragma once

#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "ComEngine/frame_callback.h"
#include "System/text.h"

inline std::vector<std::uint8_t> FromHex(std::string_view text) {
  std::vector<std::uint8_t> bytes;
  for (std::size_t i = 0; i < text.size(); i += 3) {
    bytes.push_back(std::stoi(std::string(text.substr(i, 2)), nullptr, 16));
  }
  return bytes;
}

// Each byte with a space before it.
inline std::string ToHex(const std::uint8_t* data, std::size_t size) {
  static constexpr char kDigits[] = "0123456789ABCDEF";
  std::string text(3 * size, ' ');
  for (std::size_t i = 0; i < size; ++i) {
    text[3 * i + 1] = kDigits[data[i] >> 4];
    text[3 * i + 2] = kDigits[data[i] & 15];
  }
  return text;
}

class FrameCollector {
 public:
  FrameCallback Callback() { return {&Take, this}; }

  // Each as "core/type@offset: bytes".
  std::vector<std::string> Frames() const {
    const std::lock_guard guard(lock_);
    return frames_;
  }

  void Clear() {
    const std::lock_guard guard(lock_);
    frames_.clear();
  }

  // Waits until there are so many; what there is when the time is up.
  std::vector<std::string> WaitForFrames(std::size_t count) {
    std::unique_lock lock(lock_);
    arrived_.wait_for(lock, std::chrono::seconds(10), [&] { return frames_.size() >= count; });
    return frames_;
  }

 private:
  static void Take(std::uint16_t type, const std::uint8_t* data, std::uint32_t size,
                   const FCRxExtraParam_s* extra, void* context) {
    auto& self = *static_cast<FrameCollector*>(context);
    const std::lock_guard guard(self.lock_);
    self.frames_.push_back(
        sys::Format("%u/%u@%lld:", extra->core, type, static_cast<long long>(extra->offset)) +
        ToHex(data, size));
    self.arrived_.notify_all();
  }

  mutable std::mutex lock_;
  std::condition_variable arrived_;
  std::vector<std::string> frames_;
};
