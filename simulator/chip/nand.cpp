#include "simulator/chip/nand.h"

#include <algorithm>

namespace simulator::chip {
namespace {

std::string Inverted(std::string bytes) {
  for (char& byte : bytes) byte = static_cast<char>(~byte);
  return bytes;
}

}  // namespace

std::uint64_t Nand::PhysicalBlock(std::uint64_t logical_block) const {
  const auto& bad = geometry.bad_blocks;
  const auto found = std::ranges::find(bad, logical_block);
  return found == bad.end() ? logical_block : geometry.blocks - 1 - (found - bad.begin());
}

std::uint64_t Nand::PhysicalPage(std::uint64_t logical_page) const {
  const std::uint64_t pages = geometry.pages_per_block;
  return PhysicalBlock(logical_page / pages) * pages + logical_page % pages;
}

void Nand::Program(std::uint64_t page, std::string_view bytes) {
  const std::uint64_t pages = geometry.pages_per_block, address = page * geometry.whole_page();
  if (std::ranges::count(geometry.bad_blocks, page / pages) != 0) return;
  if (page % pages == 0) cells_.Clear(address, pages * geometry.whole_page());
  cells_.Write(address, Inverted(std::string(bytes)));
}

void Nand::EraseLogical(std::uint64_t first_block, std::uint64_t count) {
  const std::uint64_t size = geometry.pages_per_block * geometry.whole_page();
  for (std::uint64_t i = 0; i < count; ++i)
    cells_.Clear(PhysicalBlock(first_block + i) * size, size);
}

std::string Nand::ReadPhysical(std::uint64_t page, std::uint64_t size) const {
  return Inverted(cells_.Read(page * geometry.whole_page(), size));
}

std::string Nand::ReadLogical(std::uint64_t page, std::uint64_t count, std::uint64_t size) const {
  std::string bytes;
  for (std::uint64_t i = 0; i < count; ++i) bytes += ReadPhysical(PhysicalPage(page + i), size);
  return bytes;
}

}  // namespace simulator::chip
