/*
 * Splits a connection's byte stream into payloads and passes each to the parser that a table
 * assigns to its source. Consume alternates between two states told apart by length_: at 0 it
 * looks for a header through FindPayload, otherwise it gathers that many bytes and calls Deliver,
 * which sets length_ back to 0. Headers and payloads may be spread over several calls, so header_
 * and payload_ keep the parts. Offsets are all derived from position_ minus what is still unread.
 * Configure must succeed first, since until then no parser is in use.
 */
#include "ComEngine/demux.h"

#include <algorithm>
#include <cinttypes>
#include <string>

#include "ComEngine/engine_log.h"
#include "System/text.h"

namespace {

constexpr std::size_t kMuxHeaderSize = 6;
constexpr std::size_t kIcdHeaderSize = 16;
// Stored with the low byte first, as AC CA EF 10, so ICD headers start with the same byte as MUX
// headers.
constexpr std::uint32_t kIcdSync = 0x10EFCAAC;
constexpr std::uint8_t kFirstHeaderByte = 0xAC;  // of both

constexpr std::size_t kPayloadBuffer = 20 << 20;
constexpr std::size_t kLargePayloadBuffer = 64 << 20;

constexpr std::uint8_t kDownloadSource = 0xFE;

constexpr std::size_t kUnrecognisedBlock = 256;
constexpr std::size_t kBytesPerLine = 16;
constexpr int kPrintedBlocks = 30;
std::atomic<int> g_printed_blocks{0};  // by all connections

// Which parser takes the payloads of a source.
constexpr int MUX_ID_SIZE = 256;
constexpr int LST_SIZE = 13;
constexpr int kKnownSource = 12;  // without a parser
constexpr int kInvalidSource = LST_SIZE;

// Maps a source to a parser's index, to kKnownSource or to kInvalidSource. The end of std::fill is
// exclusive: 1 to 19 and 130 to 140 are known, 141 stays invalid.
constexpr std::array<std::int8_t, MUX_ID_SIZE> m_vQmuIdToLst = [] {
  std::array<std::int8_t, MUX_ID_SIZE> lists{};
  lists.fill(kInvalidSource);
  std::fill(&lists[1], &lists[20], kKnownSource);
  for (const int source : {128, 143, 144, 145, 150, 152}) lists[source] = kKnownSource;
  std::fill(&lists[130], &lists[141], kKnownSource);
  lists[0] = 0;
  lists[129] = 1;
  return lists;
}();

// The top byte is widened before the shift because 0x80 << 24 doesn't fit an int.
std::uint32_t ReadWord(const std::uint8_t* bytes) {
  return bytes[0] | bytes[1] << 8 | bytes[2] << 16 | std::uint32_t{bytes[3]} << 24;
}

}  // namespace

bool Demux::Configure(const FrameCommConfig& config) {
  // One parser needs just the first callback; otherwise all seven must be set, though only two
  // parsers exist. On failure nothing has been changed yet.
  const bool all = config.mode != 0 || config.shared_memory;
  const auto missing = [](const FrameCallback& callback) { return callback.function == nullptr; };
  const auto& callbacks = config.dhl_callbacks;
  if (std::any_of(callbacks.begin(), all ? callbacks.end() : callbacks.begin() + 1, missing)) {
    return false;
  }
  parser_count_ = all ? parsers_.size() : 1;
  for (std::size_t i = 0; i < parsers_.size(); ++i) {
    parsers_[i].Configure(callbacks[i], config.dhl_header_format == 1);
  }
  icd_framing_ = config.icd_framing;

  position_ = 0;
  header_.clear();
  length_ = 0;
  payload_ = {};
  payload_.reserve(kPayloadBuffer);
  unrecognised_.clear();
  return true;
}

// Afterwards the parsers look for a marker before they accept frames again, whereas BeginAnew lets
// them take the next byte as the start of a frame. position_ runs on in both cases.
void Demux::Abandon() {
  EngineLogPrintf(1, "[DEMUX] Port closed or reseted when getting MUX data");
  ForgetPayload();
  for (DHLFrameParser& parser : parsers_) parser.Abandon();
}

void Demux::BeginAnew() {
  ForgetPayload();
  for (DHLFrameParser& parser : parsers_) parser.BeginAnew();
}

void Demux::ForgetPayload() {
  header_.clear();
  length_ = 0;
  payload_.clear();
  unrecognised_.clear();
}

void Demux::SetDownloadFilter(bool on) {
  download_filter_ = on;
  if (on) EngineLogPrintf(1, "[DEMUX] Recieve DB download traffic only!");
}

void Demux::Consume(ByteSpan data) {
  // Counted in advance, so the next unread byte is always at position_ - data.size(). With 1000
  // bytes before and 100 now, a 6-byte header and a 50-byte payload leave 44, and the payload
  // starts at 1100 - 44 - 50 = 1006.
  position_ += data.size();
  while (!data.empty()) {
    if (length_ == 0) {
      FindPayload(&data);
    } else if (payload_.empty() && data.size() >= length_) {
      // A payload that lies whole in the data is passed on without a copy.
      const ByteSpan payload = data.first(length_);
      data = data.subspan(length_);
      Deliver(payload, position_ - data.size() - length_);
    } else if (FillUp(&payload_, length_, &data)) {
      Deliver(payload_, position_ - data.size() - length_);
      // Only now, because the parser was reading from this buffer.
      payload_.clear();
    }
  }
}

void Demux::FindPayload(ByteSpan* data) {
  const std::size_t size = icd_framing_ ? kIcdHeaderSize : kMuxHeaderSize;
  const auto read_header = [this](const std::uint8_t* bytes) {
    return icd_framing_ ? ReadIcdHeader(bytes) : ReadMuxHeader(bytes);
  };
  const auto skip = [&](ByteSpan bytes) {
    CollectUnrecognised(bytes, position_ - data->size() - header_.size());
  };
  if (!FindHeader(&header_, size, kFirstHeaderByte, data, read_header, skip)) return;
  header_.clear();
  PrintUnrecognised();
  // With length_ at 0 the search goes on right behind the header. An accepted payload of length 0
  // ends the same way and is never delivered.
  if (!AcceptPayload(position_ - data->size() - size)) length_ = 0;
}

// The source is followed by its complement, then by the length, low byte first: AC CA 81 7E 10 00
// announces 16 bytes from source 129.
bool Demux::ReadMuxHeader(const std::uint8_t* bytes) {
  if (bytes[1] != 0xCA || (bytes[2] ^ bytes[3]) != 0xFF) return false;
  m_logSource = bytes[2];
  length_ = bytes[4] | bytes[5] << 8;
  return true;
}

bool Demux::ReadIcdHeader(const std::uint8_t* bytes) {
  const std::uint32_t length = ReadWord(bytes + 4);
  const std::uint32_t kind = ReadWord(bytes + 8);
  // The last word must be the XOR of the other three. For length 0x20 and kind 0x8100 it is
  // 0x10EF4B8C, and the source is 0x81. Members are set only after this test, so bytes that fail
  // it change nothing.
  if (ReadWord(bytes) != kIcdSync || ReadWord(bytes + 12) != (kIcdSync ^ length ^ kind)) {
    return false;
  }
  m_logSource = kind >> 8 & 0xFF;
  length_ = length;
  return true;
}

// Whether the payload behind a header is to be read. One that isn't is searched for headers.
bool Demux::AcceptPayload(std::int64_t header_position) {
  if (m_vQmuIdToLst[m_logSource] == kInvalidSource) {
    EngineLogPrintf(1,
                    "** Assert m_logSource < MUX_ID_SIZE && m_vQmuIdToLst[m_logSource] >= 0 && "
                    "m_vQmuIdToLst[m_logSource] < LST_SIZE [.\\Demux:%d].\n",
                    icd_framing_ ? 390 : 328);
    EngineLogPrintf(1, "[DEMUX] Invalid %sMUX ID: %u, muxHeaderOffset : %u",
                    icd_framing_ ? "UPS " : "", m_logSource,
                    static_cast<std::uint32_t>(header_position));
    return false;
  }
  // A length of exactly 64 MiB is already refused. One of 30 MiB enlarges the buffer once, and
  // later ones of that size pass without a log line. MUX lengths end at 65535 and never get this
  // far.
  const bool too_long = length_ >= kLargePayloadBuffer;
  if (!too_long && length_ <= payload_.capacity()) return true;
  EngineLogStream(too_long ? "ERROR" : "INFO")
      << "MUX payload length " << length_
      << (too_long ? " > 64MB, demux would skip it" : " > 20MB, enlarge mux buffer")
      << " (source: " << std::uint32_t{m_logSource} << ", mux header offset: " << header_position
      << ")";
  if (!too_long) payload_.reserve(kLargePayloadBuffer);
  return !too_long;
}

void Demux::Deliver(ByteSpan payload, std::uint64_t position) {
  // Comes before the early return, or a dropped payload would leave Consume waiting for its bytes
  // again.
  length_ = 0;
  if (download_filter_ && !icd_framing_ && m_logSource != kDownloadSource) return;
  // Never kInvalidSource, which AcceptPayload has refused. With a single parser, source 129 has
  // list 1 and ends in the log line below; known sources without a parser are logged for ICD
  // framing only.
  const std::size_t list = m_vQmuIdToLst[m_logSource];
  if (list < parser_count_) {
    parsers_[list].Deliver(payload, position);
  } else if (icd_framing_ || list != kKnownSource) {
    EngineLogPrintf(1, "[DEMUX] No upper parser or incorrect type [%u]", m_logSource);
  }
}

void Demux::CollectUnrecognised(ByteSpan bytes, std::uint64_t position) {
  // The position belongs to the first byte collected. A run of 600 bytes from 0x1000 prints blocks
  // at 0x1000 and 0x1100 and keeps 88 bytes for 0x1200.
  if (unrecognised_.empty()) unrecognised_position_ = position;
  while (FillUp(&unrecognised_, kUnrecognisedBlock, &bytes)) {
    PrintUnrecognised();
    unrecognised_position_ += kUnrecognisedBlock;
  }
}

// Noise must not fill the log: the process prints a limited number of blocks.
void Demux::PrintUnrecognised() {
  if (!unrecognised_.empty() && g_printed_blocks < kPrintedBlocks) {
    EngineLogPrintf(1, "Demux can't recognized these data: (position: 0x%" PRIx64 ", Length: %zu)",
                    unrecognised_position_, unrecognised_.size());
    std::string line;
    for (std::size_t i = 0; i < unrecognised_.size(); ++i) {
      line += sys::Format(i % kBytesPerLine == 8 ? "- %02X " : "%02X ", unrecognised_[i]);
      // A row ends after 16 bytes or with the last byte, so 20 bytes give rows of 16 and 4.
      if ((i + 1) % kBytesPerLine != 0 && i + 1 != unrecognised_.size()) continue;
      EngineLogPrintf(1, "%s", line.c_str());
      line.clear();
    }
    // The counter passes the limit once, so the notice appears once for the process. Blocks beyond
    // it are still cleared below, just not printed.
    if (++g_printed_blocks == kPrintedBlocks) {
      EngineLogPrintf(1, "[Demux] Above Demux error message has already been shown %d times.",
                      kPrintedBlocks);
    }
  }
  unrecognised_.clear();
}
