// Sparse images: a header, then chunks of data, of one repeated word, or of nothing. The agent
// expands them; the host only works out what the agent will find when it reads one back.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>

namespace burnkit {

// Is fed any image from its first byte on, cut anywhere.
class Unsparse {
 public:
  static constexpr size_t kFileHeader = 28;

  void Feed(std::span<const uint8_t> bytes);

  // Nothing for an image that isn't sparse, or has a chunk of an unknown kind.
  std::optional<uint64_t> expanded_size() const { return m_expanded_size; }
  uint16_t sum() const { return m_sum; }  // of what has been expanded; gaps add nothing

  // Whether there is more to come of a sparse image than what was fed.
  bool IsCutShort() const;
  // For who only asks that: leaves out data that come next, at most so many bytes, and tells how
  // many they were.
  uint64_t Skip(uint64_t most);

 private:
  enum class State { kFileHeader, kChunkHeader, kRaw, kFill, kOff };

  bool Gather(std::span<const uint8_t>* bytes, size_t size);
  void ReadFileHeader();
  void ReadChunkHeader();
  void EndChunk();

  State m_state = State::kFileHeader;
  std::array<uint8_t, kFileHeader> m_held{};  // of a header or a word
  size_t m_held_count = 0;
  size_t m_padding = 0;  // behind each header, in images that keep their data 8-byte aligned
  size_t m_to_skip = 0;
  uint32_t m_block_size = 0;
  uint32_t m_blocks = 0;  // of the current chunk
  uint64_t m_due = 0;     // the same in bytes, without the data that have come
  uint32_t m_chunks_left = 0, m_blocks_left = 0;
  std::optional<uint64_t> m_expanded_size;
  uint16_t m_sum = 0;
};

}  // namespace burnkit
