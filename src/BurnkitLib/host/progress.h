// How far a transfer is, told in a number of steps.
#pragma once

#include <algorithm>
#include <cstdint>
#include <utility>

namespace burnkit {

class Progress {
 public:
  Progress(uint64_t total, uint64_t steps)
      : m_total(total), m_steps(std::max<uint64_t>(steps, 1)) {}

  // Whether `done` bytes reach another step than the last one that was reported.
  bool Reaches(uint64_t done) {
    if (m_total == 0) return false;
    const uint64_t step = static_cast<uint64_t>(
        static_cast<unsigned __int128>(std::min(done, m_total)) * m_steps / m_total);
    return std::exchange(m_step, step) != step;
  }
  // Of the last step.
  uint8_t percent() const {
    return static_cast<uint8_t>(static_cast<unsigned __int128>(m_step) * 100 / m_steps);
  }

 private:
  const uint64_t m_total, m_steps;
  uint64_t m_step = 0;
};

}  // namespace burnkit
