#include "ComEngine/tst_frame_parser.h"

#include <algorithm>
#include <cstring>
#include <functional>
#include <numeric>

namespace {

constexpr std::uint8_t kFrameStart = 0x55;
constexpr std::uint8_t kSecondKindStart = 0xA5;
constexpr std::uint8_t kEscape = 0x5A;
constexpr std::uint8_t kEscapedSecondKindStart = 0x01;

constexpr std::size_t kHeaderSize = 4;  // start, length (high, low), channel
constexpr std::size_t kLargestPayload = 65'534;
constexpr std::size_t kLargestSecondKindPayload = 8192;
// Where special bytes are many, most of a longer search would be in vain.
constexpr std::size_t kSearchStep = 256;
constexpr std::uint8_t kRefusedChannel = 0x5E;

// The channels of this class carry no known kind of frame.
constexpr std::uint16_t kOtherChannel = 9;

std::uint16_t ChannelClass(std::uint8_t channel) {
  const int group = channel >> 4;
  if (channel == 0x60 || channel == 0x64 || group == 0xD || group == 0xF) return 7;
  if (channel == 0xA5) return 8;
  return (group == 0xA || group == 0xB) && (channel & 0xF) < 8 ? 7 : kOtherChannel;
}

bool CarriesRawPayload(std::uint8_t channel) { return channel >> 4 == 0xD || channel >> 4 == 0xF; }

// How many bytes at the front stand for themselves.
std::size_t CountPlain(ByteSpan bytes) {
  for (const std::uint8_t special : {kEscape, kSecondKindStart}) {
    const void* found = std::memchr(bytes.data(), special, bytes.size());
    if (found != nullptr) {
      bytes = bytes.first(static_cast<const std::uint8_t*>(found) - bytes.data());
    }
  }
  return bytes.size();
}

// The last byte is the exclusive or of all others.
bool ChecksumMatches(ByteSpan frame) {
  return std::accumulate(frame.begin(), frame.end(), 0, std::bit_xor()) == 0;
}

}  // namespace

TstFrameParser::TstFrameParser() : frame_(kHeaderSize + kLargestPayload + 1) {}

bool TstFrameParser::Configure(const FrameCommConfig& config) {
  callback_ = config.tst_callback;
  Abandon();
  return true;
}

void TstFrameParser::Abandon() {
  AbandonOuter();
  second_kind_.clear();
}

void TstFrameParser::AbandonOuter() {
  frame_size_ = 0;
  escaped_ = false;
}

void TstFrameParser::Consume(ByteSpan data) {
  while (!data.empty()) {
    if (!second_kind_.empty()) {
      ReadSecondKind(&data);
    } else if (frame_size_ != 0) {
      ReadFrame(&data);
    } else {
      Hunt(&data);
    }
  }
}

void TstFrameParser::Hunt(ByteSpan* data) {
  const auto start = std::find_if(data->begin(), data->end(), [](std::uint8_t byte) {
    return byte == kFrameStart || byte == kSecondKindStart;
  });
  *data = ByteSpan(start, data->end());
  if (data->empty()) return;
  if (data->front() == kFrameStart) {
    frame_[frame_size_++] = kFrameStart;
  } else {
    second_kind_.push_back(kSecondKindStart);
  }
  *data = data->subspan(1);
}

void TstFrameParser::ReadFrame(ByteSpan* data) {
  if (frame_size_ < kHeaderSize) {
    if (!ReadEscaped(kHeaderSize, data)) return;
    if (!AcceptHeader()) return Abandon();
  }
  const std::uint8_t channel = frame_[3];
  const std::size_t payload_end = kHeaderSize + PayloadSize();
  if (CarriesRawPayload(channel) && !ReadRaw(payload_end, data)) return;
  if (!ReadEscaped(payload_end + 1, data)) return;

  const ByteSpan frame(frame_.data(), payload_end + 1);
  frame_size_ = 0;
  std::uint16_t type = kTstBadChecksum;
  if (ChecksumMatches(frame)) type = ChannelClass(channel);
  Emit(callback_, type, frame);
}

bool TstFrameParser::AcceptHeader() const {
  const std::size_t payload_size = PayloadSize();
  if (payload_size == 0 || payload_size > kLargestPayload) return false;
  if (ChannelClass(frame_[3]) != kOtherChannel) return true;
  Emit(callback_, kTstUnknown, ByteSpan(frame_.data(), payload_size));
  return frame_[3] != kRefusedChannel;
}

// The length in the header counts the channel byte too. A length of 0 gives a size above all
// others.
std::size_t TstFrameParser::PayloadSize() const {
  return std::size_t{frame_[1]} * 256 + frame_[2] - 1;
}

bool TstFrameParser::ReadRaw(std::size_t size, ByteSpan* data) {
  if (frame_size_ >= size) return true;
  const std::size_t count = std::min(size - frame_size_, data->size());
  std::copy_n(data->begin(), count, frame_.begin() + frame_size_);
  frame_size_ += count;
  *data = data->subspan(count);
  return frame_size_ == size;
}

// Reads until the frame holds `size` bytes. False when the data ended, the frame is broken, or one
// of the second kind has begun, which is to be read first.
bool TstFrameParser::ReadEscaped(std::size_t size, ByteSpan* data) {
  while (frame_size_ < size && !data->empty()) {
    if (!escaped_) {
      const std::size_t most = std::min({size - frame_size_, data->size(), kSearchStep});
      const std::size_t count = CountPlain(data->first(most));
      ReadRaw(frame_size_ + count, data);
      if (count == most) continue;
    }
    const std::uint8_t byte = data->front();
    *data = data->subspan(1);
    if (byte == kSecondKindStart) {
      second_kind_.push_back(byte);
      return false;
    }
    if (escaped_) {
      if (byte != kEscape && byte != kEscapedSecondKindStart) {
        Abandon();
        return false;
      }
      frame_[frame_size_++] = byte == kEscape ? kEscape : kSecondKindStart;
    }
    escaped_ = !escaped_;
  }
  return frame_size_ == size;
}

void TstFrameParser::ReadSecondKind(ByteSpan* data) {
  if (!FillUp(&second_kind_, 3, data)) return;
  const std::size_t length = second_kind_[1] | second_kind_[2] << 8;
  if (length > kLargestSecondKindPayload) return Abandon();
  if (!FillUp(&second_kind_, 4 + length, data)) return;
  const bool valid = ChecksumMatches(second_kind_);
  Emit(callback_, valid ? kTstFrame : kTstBadChecksum, second_kind_);
  valid ? second_kind_.clear() : Abandon();
}
