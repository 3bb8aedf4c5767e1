// A large address space of which only the written parts take memory.
#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <mutex>
#include <string>
#include <string_view>

namespace simulator::chip {

// What was never written, or was cleared, reads as 0. Any thread may call.
class SparseBytes {
 public:
  void Write(std::uint64_t address, std::string_view bytes);
  std::string Read(std::uint64_t address, std::size_t size) const;
  void Clear(std::uint64_t address, std::uint64_t size);

 private:
  static constexpr std::uint64_t kBlockSize = 1 << 16;

  mutable std::mutex lock_;
  std::map<std::uint64_t, std::string> blocks_;  // by number
};

}  // namespace simulator::chip
