// Expands a sparse image into the storage while it arrives.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "simulator/chip/sparse_bytes.h"

namespace simulator::chip {

// The gaps of the image are erased.
class SparseImageWriter {
 public:
  static bool BeginsOne(std::string_view bytes) { return bytes.starts_with("\x3A\xFF\x26\xED"); }

  SparseImageWriter(SparseBytes& storage, std::uint64_t address)
      : storage_(storage), address_(address) {}

  void Take(std::string_view bytes);

 private:
  std::uint64_t Number(std::size_t offset, std::size_t size) const;
  std::size_t HeadSize() const;
  void UseHead();

  SparseBytes& storage_;
  std::uint64_t address_;
  std::string head_;  // of the file or a chunk, as far as it has come
  std::uint64_t block_size_ = 0;
  std::size_t chunk_head_size_ = 0;  // 0 before the file's head is known
  std::uint64_t data_left_ = 0;
};

}  // namespace simulator::chip
