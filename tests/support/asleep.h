// Tells that a thread has reached its wait, where the product offers nothing to see it by.
#pragma once

#include <chrono>
#include <cstdint>
#include <fstream>
#include <string>
#include <thread>

// Returns once the kernel has the thread asleep: in its wait, when it does nothing else that
// blocks.
inline void AwaitSleep(std::uint32_t thread_id) {
  const std::string path = "/proc/self/task/" + std::to_string(thread_id) + "/stat";
  while (true) {
    std::string line;
    std::getline(std::ifstream(path), line);
    const std::size_t name_end = line.rfind(')');
    if (name_end == std::string::npos || line.compare(name_end, 3, ") S") == 0) return;
    std::this_thread::sleep_for(std::chrono::microseconds(100));
  }
}
