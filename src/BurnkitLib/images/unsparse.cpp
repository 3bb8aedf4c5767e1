#include "BurnkitLib/images/unsparse.h"

#include <algorithm>

#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/rom_checksum.h"

namespace burnkit {
namespace {

constexpr uint32_t kSparseMagic = 0xED26FF3A;
constexpr size_t kChunkHeader = 12;
constexpr size_t kFillWord = 4;
enum : uint16_t { kRawChunk = 0xCAC1, kFillChunk, kDontCareChunk, kChecksumChunk };

std::span<const uint8_t> TakeUpTo(std::span<const uint8_t>* bytes, uint64_t size) {
  const std::span<const uint8_t> taken = bytes->first(std::min<uint64_t>(size, bytes->size()));
  *bytes = bytes->subspan(taken.size());
  return taken;
}

}  // namespace

void Unsparse::Feed(std::span<const uint8_t> bytes) {
  while (!bytes.empty()) {
    m_to_skip -= TakeUpTo(&bytes, m_to_skip).size();
    switch (m_state) {
      case State::kFileHeader:
        if (Gather(&bytes, kFileHeader)) ReadFileHeader();
        break;
      case State::kChunkHeader:
        if (Gather(&bytes, kChunkHeader + m_padding)) ReadChunkHeader();
        break;
      case State::kRaw: {
        const std::span<const uint8_t> data = TakeUpTo(&bytes, m_due);
        m_sum += CalcCheckSum16(data);
        m_due -= data.size();
        if (m_due == 0) EndChunk();
        break;
      }
      case State::kFill:
        if (!Gather(&bytes, kFillWord)) break;
        m_sum +=
            static_cast<uint16_t>(m_due / kFillWord * CalcCheckSum16({m_held.data(), kFillWord}));
        EndChunk();
        break;
      case State::kOff:
        return;
    }
  }
}

// True when all `size` bytes are held.
bool Unsparse::Gather(std::span<const uint8_t>* bytes, size_t size) {
  const std::span<const uint8_t> taken = TakeUpTo(bytes, size - m_held_count);
  std::ranges::copy(taken, m_held.begin() + m_held_count);
  m_held_count = (m_held_count + taken.size()) % size;
  return !taken.empty() && m_held_count == 0;
}

void Unsparse::ReadFileHeader() {
  ByteReader header(m_held);
  if (header.U32(0) != kSparseMagic) {
    m_state = State::kOff;
    return;
  }
  m_to_skip = m_padding = header.U16(8) % 8 == 0 && header.U16(10) % 8 == 0 ? 4 : 0;
  m_block_size = header.U32(12);
  m_blocks_left = header.U32(16);
  m_chunks_left = header.U32(20);
  m_expanded_size = uint64_t{m_block_size} * m_blocks_left;
  m_state = State::kChunkHeader;
}

void Unsparse::ReadChunkHeader() {
  ByteReader header(m_held);
  const uint16_t type = header.U16(0);
  m_blocks = header.U32(4);
  m_due = uint64_t{m_block_size} * m_blocks;
  if (type == kRawChunk && m_due != 0) {
    m_state = State::kRaw;
  } else if (type == kFillChunk && m_padding == 0) {
    m_state = State::kFill;
  } else if (type == kRawChunk || type == kDontCareChunk) {
    EndChunk();
  } else {
    VelkTrace().Print("[UNSPARSE] No such CHUNK_TYPE: 0x%x, unsparse image fail.", type);
    m_expanded_size.reset();
    // A checksum is a word, too. Behind it the image's end is still looked for.
    m_state = type == kChecksumChunk ? State::kFill : State::kOff;
  }
}

// Packages fill an image up to whole sectors: what follows the last chunk is none.
void Unsparse::EndChunk() {
  if (m_chunks_left != 0) --m_chunks_left;
  m_blocks_left -= std::min(m_blocks, m_blocks_left);
  m_state = m_chunks_left == 0 && m_blocks_left == 0 ? State::kOff : State::kChunkHeader;
}

// Either count will do: some tools leave out the gap at the end, others miscount their chunks.
bool Unsparse::IsCutShort() const {
  if (m_state == State::kFileHeader) return ByteReader(m_held).U32(0) == kSparseMagic;
  return m_state != State::kOff && m_chunks_left != 0 && m_blocks_left != 0;
}

uint64_t Unsparse::Skip(uint64_t most) {
  if (m_state != State::kRaw) return 0;
  const uint64_t skipped = std::min(m_due, most);
  m_due -= skipped;
  if (m_due == 0) EndChunk();
  return skipped;
}

}  // namespace burnkit
