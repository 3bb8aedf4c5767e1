// A NAND flash, and the agent's table that sends what is meant for a bad block to a good one.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "simulator/chip/sparse_bytes.h"

namespace simulator::chip {

struct NandGeometry {
  std::uint64_t page_size = 2048, spare_size = 64, pages_per_block = 64, blocks = 1024;
  std::vector<std::uint64_t> bad_blocks = {};  // the last blocks stand in for them

  std::uint64_t block_size() const { return page_size * pages_per_block; }
  std::uint64_t whole_page() const { return page_size + spare_size; }
};

// Pages are counted through the flash, each with its spare bytes behind it. Any thread may call.
class Nand {
 public:
  explicit Nand(NandGeometry geometry) : geometry(std::move(geometry)) {}

  std::uint64_t PhysicalBlock(std::uint64_t logical_block) const;
  std::uint64_t PhysicalPage(std::uint64_t logical_page) const;

  // Erases the block before its first page. A bad block keeps nothing.
  void Program(std::uint64_t page, std::string_view bytes);
  void EraseLogical(std::uint64_t first_block, std::uint64_t count);
  // The first `size` bytes of each of these pages.
  std::string ReadLogical(std::uint64_t page, std::uint64_t count, std::uint64_t size) const;
  std::string ReadPhysical(std::uint64_t page, std::uint64_t size) const;

  const NandGeometry geometry;

 private:
  SparseBytes cells_;  // inverted, so that what is erased reads as 0xFF
};

}  // namespace simulator::chip
