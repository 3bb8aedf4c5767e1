#include "Utilities/FrameCodec/tst_codec.h"

#include <functional>
#include <numeric>
#include <utility>

namespace {

constexpr char kStart = '\x55';
constexpr char kEscape = '\x5A';
constexpr char kEscapedStart = '\x01';
constexpr std::size_t kHeadLength = 4;
constexpr std::size_t kChecksumLength = 1;
constexpr std::size_t kApHeaderLength = 4;  // the lengths of both parts
constexpr std::size_t kLongestPayload = 0xFFFF;

char Checksum(std::string_view bytes) {
  return std::accumulate(bytes.begin(), bytes.end(), char{}, std::bit_xor<char>());
}

std::string Head(std::uint8_t channel, std::size_t length) {
  return {kStart, static_cast<char>(length >> 8), static_cast<char>(length),
          static_cast<char>(channel)};
}

void AppendEscaped(std::string_view bytes, char escaped, std::string* out) {
  for (const char byte : bytes) {
    if (byte == escaped || byte == kEscape) {
      *out += kEscape;
      *out += byte == escaped ? kEscapedStart : kEscape;
    } else {
      *out += byte;
    }
  }
}

// With the checksum. Only the start stays as it is.
std::string Finish(std::string plain, char escaped) {
  plain += Checksum(plain);
  std::string frame;
  frame.reserve(plain.size() + plain.size() / 16);
  frame += kStart;
  AppendEscaped(std::string_view(plain).substr(1), escaped, &frame);
  return frame;
}

std::uint16_t ReadUInt16(std::string_view bytes, std::size_t offset) {
  return static_cast<std::uint8_t>(bytes[offset]) | static_cast<std::uint8_t>(bytes[offset + 1])
                                                        << 8;
}

bool DecodeTrace(const HandleTrace& trace, std::string_view frame, std::string* text) {
  constexpr std::size_t kLengthOffset = 8;
  constexpr std::size_t kTextOffset = 12;
  const std::string_view payload = TstPayload(frame);
  if (payload.size() < kTextOffset) {
    trace.Error().Print("Failed in decoding the sys trace");
    return false;
  }
  *text = SysTraceText(payload.substr(kTextOffset, ReadUInt16(payload, kLengthOffset)));
  return true;
}

}  // namespace

std::string TstRequestFrame(std::uint8_t channel, std::string_view payload) {
  return Finish(Head(channel, payload.size()).append(payload), kStart);
}

std::string_view TstPayload(std::string_view frame) {
  if (frame.size() < kHeadLength + kChecksumLength) return {};
  return frame.substr(kHeadLength, frame.size() - kHeadLength - kChecksumLength);
}

std::uint8_t TstFrameChannel(std::string_view frame) {
  return frame.size() < kHeadLength ? 0 : frame[kHeadLength - 1];
}

bool CVelkTstFrameEncoder::Encode(std::uint8_t channel, const PrimitiveMessage& message,
                                  std::string* frame) const {
  const bool fits = channel == kTstToAp ? EncodeApFrame(message, frame)
                                        : EncodeByChannelId(channel, message, frame);
  if (!fits) trace_.Error().Print("Failed in encoding the request message");
  return fits;
}

bool CVelkTstFrameEncoder::EncodeByChannelId(std::uint8_t channel, const PrimitiveMessage& message,
                                             std::string* frame) const {
  const std::size_t length =
      header_.size() + message.local.size() + message.peer.size() + counted_besides_;
  if (!IsBound() || length > kLongestPayload) return false;
  std::string plain = Head(channel, length);
  header_.AppendRequest(message, &plain);
  *frame = Finish(std::move(plain), escaped_);
  return true;
}

bool CVelkTstFrameEncoder::EncodeApFrame(const PrimitiveMessage& message, std::string* frame) {
  const std::size_t length = kApHeaderLength + message.local.size() + message.peer.size();
  if (length > kLongestPayload) return false;
  std::string plain = Head(kTstToAp, length);
  for (const std::size_t part : {message.local.size(), message.peer.size()}) {
    plain += static_cast<char>(part);
    plain += static_cast<char>(part >> 8);
  }
  plain.append(message.local).append(message.peer);
  *frame = Finish(std::move(plain), kStart);
  return true;
}

bool CVelkTstFrameEncoder::EncodeTunnelFrame(std::uint8_t channel, std::string_view data,
                                             std::string* frame) {
  if (data.size() > kLongestPayload) return false;
  const std::string head = Head(channel, data.size());
  const char checksum = Checksum(head) ^ Checksum(data);
  *frame = kStart;
  AppendEscaped(std::string_view(head).substr(1), kStart, frame);
  frame->append(data);
  AppendEscaped({&checksum, 1}, kStart, frame);
  return true;
}

bool CVelkConfirmTstFrameDecoder::Decode(std::string_view frame, PrimitiveMessage* message) const {
  return header_.FindParts(TstPayload(frame), message, trace_);
}

bool CVelkConfirmTstFrameDecoder::DecodeSysTrace(std::string_view frame, std::string* text) const {
  return DecodeTrace(trace_, frame, text);
}

bool CVelkApConfirmTstFrameDecoder::Decode(std::string_view frame,
                                           PrimitiveMessage* message) const {
  const std::string_view payload = TstPayload(frame);
  if (payload.size() < kApHeaderLength) {
    trace_.Error().Print("Failed in decoding the confirm message");
    return false;
  }
  return CutParts(payload, kApHeaderLength, ReadUInt16(payload, 0), ReadUInt16(payload, 2), message,
                  trace_);
}

bool CVelkApConfirmTstFrameDecoder::DecodeSysTrace(std::string_view frame,
                                                   std::string* text) const {
  return DecodeTrace(trace_, frame, text);
}
