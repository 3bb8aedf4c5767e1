#include "MessageDatabase/byte_stream.h"

namespace edb {

void ByteReader::Seek(std::size_t position) {
  if (position > data_.size()) {
    Fail();
  } else if (ok()) {
    position_ = position;
  }
}

std::string_view ByteReader::Take(std::size_t size) {
  if (size > remaining()) Fail();
  if (!ok()) return {};
  position_ += size;
  return data_.substr(position_ - size, size);
}

bool ByteReader::Tag(std::string_view tag) {
  if (!ok() || !data_.substr(position_).starts_with(tag)) return false;
  position_ += tag.size();
  return true;
}

bool ByteReader::BeginSection(SectionTag tag) {
  section_end_ = 0;
  if (tag != SectionTag::kOptional && !Since(4)) return false;
  if (!Tag("LLEN")) {
    if (tag == SectionTag::kSince4) Fail();
    return false;
  }
  const auto length = Number<std::uint32_t>();
  if (length > remaining()) Fail();
  section_end_ = position_ + length;
  return true;
}

std::uint32_t ByteReader::Count() {
  const auto count = Number<std::uint32_t>();
  if (count > remaining()) Fail();
  return ok() ? count : 0;
}

void ByteReader::ReadText(std::string& text) {
  const std::string_view bytes = Take(Number<std::uint32_t>());
  if (ok()) text = bytes.substr(0, bytes.empty() ? 0 : bytes.size() - 1);
}

void ByteWriter::Patch(std::size_t position, std::uint32_t value) {
  std::memcpy(bytes_.data() + position, &value, sizeof(value));
}

}  // namespace edb
