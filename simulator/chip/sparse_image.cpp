#include "simulator/chip/sparse_image.h"

#include <algorithm>

namespace simulator::chip {
namespace {

constexpr std::size_t kShortestHead = 12;
enum { kData = 0xCAC1, kFill };

}  // namespace

std::uint64_t SparseImageWriter::Number(std::size_t offset, std::size_t size) const {
  std::uint64_t value = 0;
  while (size-- > 0) value = value << 8 | static_cast<std::uint8_t>(head_[offset + size]);
  return value;
}

// As far as what has come tells. The word of a filled chunk counts as part of its head.
std::size_t SparseImageWriter::HeadSize() const {
  if (head_.size() < kShortestHead) return kShortestHead;
  if (chunk_head_size_ == 0) return std::max<std::size_t>(Number(8, 2), 28);
  return chunk_head_size_ + (Number(0, 2) == kFill ? 4 : 0);
}

void SparseImageWriter::Take(std::string_view bytes) {
  while (!bytes.empty()) {
    const std::string_view piece =
        bytes.substr(0, data_left_ ? data_left_ : HeadSize() - head_.size());
    bytes.remove_prefix(piece.size());
    if (data_left_ != 0) {
      storage_.Write(address_, piece);
      address_ += piece.size();
      data_left_ -= piece.size();
    } else if (head_.append(piece).size() == HeadSize()) {
      UseHead();
      head_.clear();
    }
  }
}

void SparseImageWriter::UseHead() {
  if (chunk_head_size_ == 0) {
    chunk_head_size_ = std::max<std::size_t>(Number(10, 2), kShortestHead);
    block_size_ = Number(12, 4);
    return;
  }
  const std::uint64_t size = Number(4, 4) * block_size_;
  if (Number(0, 2) == kData) {
    data_left_ = size;
    return;
  }
  storage_.Clear(address_, size);
  if (Number(0, 2) == kFill) {
    std::string block;
    while (block.size() < block_size_) block += head_.substr(chunk_head_size_);
    for (std::uint64_t done = 0; done < size; done += block_size_)
      storage_.Write(address_ + done, block);
  }
  address_ += size;
}

}  // namespace simulator::chip
