#include "ModemVELK/C2kAgent/frame_parser.h"

namespace c2k {
namespace {

constexpr std::uint8_t kDumpSync[] = {0x0F, 0xED, 0xCB, 0xA9};
constexpr std::uint8_t kDumpEndSync[] = {0xED, 0xCB, 0xA9, 0x87, 0x00, 0x00, 0xED, 0xDE};
constexpr std::size_t kIdSize = sizeof(std::uint16_t);

}  // namespace

constinit const FrameParser::Marker FrameParser::kFrame{"sync", kFrameSync},
    FrameParser::kDump{"crash sync", kDumpSync},
    FrameParser::kDumpEnd{"crash end sync", kDumpEndSync};

void FrameParser::ParseRxData(std::string_view bytes, Listener& listener) {
  for (const char byte : bytes) Take(byte, listener);
}

void FrameParser::Take(std::uint8_t byte, Listener& listener) {
  switch (state_) {
    case State::kBetweenFrames:
      if (!Begins(kFrame, byte) && !Begins(kDump, byte)) Mismatch(kFrame, 0, byte, listener);
      return;
    case State::kBetweenPieces:
      if (Begins(kDumpEnd, byte)) return listener.OnDumpEnd();
      if (!Begins(kDump, byte)) Mismatch(kDump, 0, byte, listener);
      return;
    case State::kLost:
      if (!Begins(kFrame, byte)) Begins(kDump, byte);
      return;
    case State::kMarker:
      return Match(byte, listener);
    case State::kLengthLow:
      length_ = byte;
      state_ = State::kLengthHigh;
      return;
    case State::kLengthHigh:
      length_ |= byte << 8;
      frame_.clear();
      state_ = length_ >= kIdSize && length_ <= kLongestFrame ? State::kBody : State::kLost;
      if (state_ == State::kLost) listener.OnWrongLength(length_);
      return;
    case State::kBody:
      frame_ += static_cast<char>(byte);
      if (frame_.size() < length_) return;
      state_ = is_dumping_ ? State::kBetweenPieces : State::kBetweenFrames;
      if (is_dumping_) return listener.OnDumpData(std::string_view(frame_).substr(kIdSize));
      return listener.OnFrameComplete(frame_);
  }
}

bool FrameParser::Begins(const Marker& marker, std::uint8_t byte) {
  if (byte != marker.bytes.front()) return false;
  state_ = State::kMarker;
  marker_ = &marker;
  matched_ = 1;
  return true;
}

void FrameParser::Match(std::uint8_t byte, Listener& listener) {
  if (marker_ == &kFrame && matched_ == 1 && Begins(kFrame, byte)) return;
  if (byte != marker_->bytes[matched_]) {
    Mismatch(*marker_, matched_, byte, listener);
    // Rubbish that looked like a beginning mustn't cost the frame right behind it.
    return Take(byte, listener);
  }
  if (++matched_ < marker_->bytes.size()) return;
  if (marker_ != &kFrame) is_dumping_ = marker_ == &kDump;
  state_ = marker_ == &kDumpEnd ? State::kBetweenFrames : State::kLengthLow;
}

void FrameParser::Mismatch(const Marker& marker, std::size_t position, std::uint8_t byte,
                           Listener& listener) {
  state_ = State::kLost;
  listener.OnWrongSync(marker.kind, position + 1, marker.bytes[position], byte);
}

}  // namespace c2k
