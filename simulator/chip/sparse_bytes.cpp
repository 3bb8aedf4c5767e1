#include "simulator/chip/sparse_bytes.h"

#include <algorithm>

namespace simulator::chip {
namespace {

// Calls `visit` with the number of each block in the stretch, the offset in it, the offset in the
// stretch and the size of their common part.
template <class Visit>
void ForEachBlock(std::uint64_t block_size, std::uint64_t address, std::uint64_t size,
                  Visit visit) {
  for (std::uint64_t done = 0; done < size;) {
    const std::uint64_t offset = (address + done) % block_size;
    const std::uint64_t count = std::min(block_size - offset, size - done);
    visit((address + done) / block_size, offset, done, count);
    done += count;
  }
}

}  // namespace

void SparseBytes::Write(std::uint64_t address, std::string_view bytes) {
  const std::lock_guard guard(lock_);
  ForEachBlock(kBlockSize, address, bytes.size(),
               [&](auto block, auto offset, auto done, auto count) {
                 std::string& content = blocks_[block];
                 content.resize(kBlockSize);
                 content.replace(offset, count, bytes.substr(done, count));
               });
}

std::string SparseBytes::Read(std::uint64_t address, std::size_t size) const {
  const std::lock_guard guard(lock_);
  std::string bytes(size, '\0');
  ForEachBlock(kBlockSize, address, size, [&](auto block, auto offset, auto done, auto count) {
    const auto found = blocks_.find(block);
    if (found != blocks_.end()) found->second.copy(bytes.data() + done, count, offset);
  });
  return bytes;
}

void SparseBytes::Clear(std::uint64_t address, std::uint64_t size) {
  const std::lock_guard guard(lock_);
  const std::uint64_t end = address + size;
  for (auto block = blocks_.lower_bound(address / kBlockSize);
       block != blocks_.end() && block->first * kBlockSize < end;) {
    const std::uint64_t start = block->first * kBlockSize;
    const std::uint64_t from = std::max(address, start) - start;
    const std::uint64_t to = std::min(end, start + kBlockSize) - start;
    if (to - from == kBlockSize) {
      block = blocks_.erase(block);
    } else {
      std::fill_n(block->second.begin() + from, to - from, '\0');
      ++block;
    }
  }
}

}  // namespace simulator::chip
