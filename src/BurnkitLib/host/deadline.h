// How long an exchange with the target may take.
#pragma once

#include <chrono>
#include <cstdint>

namespace burnkit {

class Deadline {
 public:
  static constexpr uint32_t kNever = 0x0FFFFFFF;  // milliseconds; larger values mean the same

  explicit Deadline(uint32_t ms) {
    if (ms < kNever) m_end = Clock::now() + std::chrono::milliseconds(ms);
  }
  void Extend(uint32_t ms) {
    if (m_end != kNoEnd) m_end += std::chrono::milliseconds(ms);
  }
  bool IsOver() const { return m_end != kNoEnd && Clock::now() >= m_end; }

 private:
  using Clock = std::chrono::steady_clock;
  static constexpr Clock::time_point kNoEnd = Clock::time_point::max();

  Clock::time_point m_end = kNoEnd;
};

}  // namespace burnkit
