/*
 * Cuts the payloads of one source into frames and emits them with type, core and offset. Deliver
 * lends the payload to payload_ and runs Hunt or Parse until it is used up: Parse takes frame
 * after frame and turns to hunting at a bad header, Hunt skips to the next marker and turns back.
 * A frame cut off by a payload's end waits in frame_, and skipped bytes gather in raw_ until a
 * marker, a full buffer or BeginAnew emits them.
 */
#include "ComEngine/dhl_frame_parser.h"

#include <cstring>

namespace {

constexpr std::size_t kRawLimit = 131'070;
constexpr std::size_t kLargeRawLimit = 16'777'215;  // once a frame was larger than any short one
constexpr std::size_t kLargestShortFrame = 8 + 65'535;

// The short marker is the second half of the long one, whose first half reads as a long header of
// kind 7 and size 8.
constexpr std::uint8_t kMarker[] = {0x17, 0x08, 0x00, 0x00, 0xAC, 0xDB, 0xCF, 0xE5};
constexpr const std::uint8_t* kShortMarker = kMarker + 4;
constexpr std::uint8_t kSyncMessage = 0xAC;

// An invalid type disproves the header and starts a hunt; a dropped one belongs to a sound frame
// that is passed over without a callback.
enum : int { kInvalid = -1, kDropped = -2 };

int FrameTypeOf(std::uint8_t message_type) {
  switch (message_type) {
    case 0:
      return kDhlMemory;
    case 2:
    case 3:
      return kDhlTrace;
    case 5:
      return kDhlType5;
    case 9:
      return kDhlConfirm;
    case kSyncMessage:
      return kDhlSync;
    default:
      return message_type < 20 ? kDropped : kInvalid;
  }
}

struct Header {
  std::size_t frame_size = 0;  // 0: these bytes are no header
  std::uint8_t message_type = 0;
};

Header ReadShortHeader(const std::uint8_t* bytes) {
  if (bytes[0] == kShortMarker[0]) {
    return std::memcmp(bytes, kShortMarker, 4) == 0 ? Header{4, kSyncMessage} : Header{};
  }
  const std::size_t length = bytes[2] | bytes[3] << 8;
  if (length == 0 || FrameTypeOf(bytes[1]) == kInvalid) return {};
  // Flag 0x20 means 4 more bytes: 20 05 0A 00 gives 4 + 10 + 4 = 18.
  return {4 + length + ((bytes[0] & 0x20) != 0 ? 4 : 0), bytes[1]};
}

Header ReadLongHeader(const std::uint8_t* bytes) {
  const int kind = bytes[0] & 0x0F;
  const std::size_t size = bytes[1] | bytes[2] << 8 | bytes[3] << 16;  // with the header
  if ((bytes[0] & 0xF0) > 0x20) return {};
  if (kind == 7 && size == 8 && std::memcmp(bytes + 4, kShortMarker, 4) == 0) {
    return {8, kSyncMessage};
  }
  // Byte 7 is the XOR of the three before it: 05 20 00 00 00 02 01 03 is a 32-byte frame of type
  // 2.
  if (kind != 5 || size <= 8 || FrameTypeOf(bytes[5]) == kInvalid ||
      bytes[7] != (bytes[4] ^ bytes[5] ^ bytes[6])) {
    return {};
  }
  return {size, bytes[5]};
}

}  // namespace

struct DHLFrameParser::Format {
  std::size_t header_size;  // and that of the marker
  const std::uint8_t* marker;
  Header (*read_header)(const std::uint8_t* bytes);
};
const DHLFrameParser::Format DHLFrameParser::kShortHeaders{4, kShortMarker, ReadShortHeader};
const DHLFrameParser::Format DHLFrameParser::kLongHeaders{8, kMarker, ReadLongHeader};

void DHLFrameParser::Configure(FrameCallback callback, bool long_headers) {
  callback_ = callback;
  format_ = long_headers ? &kLongHeaders : &kShortHeaders;
  // Core 0 waits for a marker first; the other parser takes its first byte as a header.
  hunting_ = core_ == 0;
  raw_.clear();
  frame_.clear();
  raw_limit_ = kRawLimit;
}

void DHLFrameParser::Abandon() {
  // The unfinished frame becomes raw data, emitted no later than the next marker.
  CollectRaw(frame_);
  frame_.clear();
  hunting_ = true;
}

void DHLFrameParser::BeginAnew() {
  CollectRaw(frame_);
  frame_.clear();
  EmitRaw(Position());
  hunting_ = false;
}

void DHLFrameParser::Deliver(ByteSpan payload, std::uint64_t offset) {
  payload_ = payload;
  payload_end_ = offset + payload.size();
  while (!payload_.empty()) hunting_ ? Hunt() : Parse();
}

void DHLFrameParser::Hunt() {
  const auto is_marker = [this](const std::uint8_t* bytes) {
    return std::memcmp(bytes, format_->marker, format_->header_size) == 0;
  };
  if (!FindHeader(&frame_, format_->header_size, format_->marker[0], &payload_, is_marker,
                  [this](ByteSpan skipped) { CollectRaw(skipped); })) {
    return;
  }
  const std::uint64_t offset = Position() - frame_.size();
  // Raw data goes out before the marker that ended it, with the marker's offset.
  EmitRaw(offset);
  Emit(callback_, kDhlSync, frame_, {.core = core_, .offset = offset});
  frame_.clear();
  hunting_ = false;
}

void DHLFrameParser::Parse() {
  // Noted at the first byte only, as the rest may come with later payloads; the header is then
  // read again from frame_.
  if (frame_.empty()) frame_offset_ = Position();
  if (!FillUp(&frame_, format_->header_size, &payload_)) return;
  const Header header = format_->read_header(frame_.data());
  // The rejected bytes stay in frame_, where Hunt begins its search.
  hunting_ = header.frame_size == 0;
  if (hunting_ || !FillUp(&frame_, header.frame_size, &payload_)) return;

  if (header.frame_size > kLargestShortFrame) raw_limit_ = kLargeRawLimit;
  const int type = FrameTypeOf(header.message_type);
  // Other frames are longer than their header, so equal sizes mean a marker, which gets an offset
  // of all ones here.
  const bool marker = header.frame_size == format_->header_size;
  const std::uint64_t offset = marker ? ~std::uint64_t{0} : frame_offset_;
  if (type != kDropped) Emit(callback_, type, frame_, {.core = core_, .offset = offset});
  frame_.clear();
}

void DHLFrameParser::CollectRaw(ByteSpan bytes) {
  // Computed before FillUp shortens bytes. A full block gets the offset of its last byte: with end
  // at 1000 and 200 bytes left over, 799.
  const std::uint64_t end = Position() - frame_.size() + bytes.size();
  while (FillUp(&raw_, raw_limit_, &bytes)) EmitRaw(end - bytes.size() - 1);
}

void DHLFrameParser::EmitRaw(std::uint64_t offset) {
  if (!raw_.empty()) Emit(callback_, kDhlRaw, raw_, {.core = core_, .offset = offset});
  raw_.clear();
}
