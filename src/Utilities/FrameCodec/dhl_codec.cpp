#include "Utilities/FrameCodec/dhl_codec.h"

#include <numeric>

namespace {

constexpr std::string_view kSynchronisation = "\xAC\xDB\xCF\xE5";
constexpr std::size_t kHeadLength = 4;
constexpr std::size_t kExtensionLength = 4;
constexpr std::size_t kLongestRequest = 0x10000;  // with its head

enum Flags : std::uint8_t {
  kHasOptions = 0x01,
  kHasExtension = 0x20,  // its last byte is the sum of the head
  kHasChecksumFrame = 0x40,
};

enum Type : std::uint8_t { kRequest = 0x01, kSysTrace = 0x03 };

char Sum(std::string_view bytes) { return std::accumulate(bytes.begin(), bytes.end(), char{}); }

std::string Head(std::uint8_t flags, std::uint8_t type, std::size_t length) {
  return {static_cast<char>(flags), static_cast<char>(type), static_cast<char>(length),
          static_cast<char>(length >> 8)};
}

std::string CalculateChecksumFrame(std::string_view content, std::string_view head) {
  return std::string("\x00\xFF\x04\x00\x00\x00", 6) + Sum(content) + Sum(head);
}

// Only a frame with an extension has a checksum.
bool VerifyChecksumFrame(std::string_view frame) {
  if (frame.size() < kHeadLength) return false;
  if ((frame[0] & kHasExtension) == 0) return true;
  const std::size_t length = kHeadLength + kExtensionLength;
  return frame.size() >= length && frame[length - 1] == Sum(frame.substr(0, kHeadLength));
}

// Nothing, with the reason in the trace, for a frame that is damaged or holds no such thing.
std::optional<std::string_view> CheckedContent(const HandleTrace& trace, std::string_view frame,
                                               const char* thing) {
  if (!VerifyChecksumFrame(frame)) {
    trace.Error().Print("Failed in verifying the confirm primitive message checksum");
    return std::nullopt;
  }
  const auto content = DhlContent(frame);
  if (content && !content->empty()) return content;
  trace.Error().Print("Failed in decoding the %s - zero payload(%d)", thing,
                      frame.size() == kHeadLength ? 1 : 2);
  return std::nullopt;
}

}  // namespace

std::optional<std::string_view> DhlContent(std::string_view frame) {
  if (frame.size() < kHeadLength) return std::nullopt;
  const char flags = frame[0];
  std::size_t before = kHeadLength;
  if ((flags & kHasExtension) != 0) before += kExtensionLength;
  if ((flags & kHasOptions) != 0) {  // the first byte counts the others
    if (frame.size() <= before) return std::nullopt;
    before += 1 + static_cast<std::uint8_t>(frame[before]);
  }
  if (frame.size() < before) return std::nullopt;
  return frame.substr(before);
}

std::string MakeDhlCommand(std::uint8_t type, std::string_view content, bool with_checksum) {
  std::string frame(kSynchronisation);
  frame += Head(with_checksum ? kHasChecksumFrame : 0, type, content.size());
  frame += content;
  if (with_checksum) frame += CalculateChecksumFrame(content, {});  // unlike that of a request
  return frame;
}

bool CVelkRequestDhlFrameEncoder::Encode(std::uint8_t /*channel*/, const PrimitiveMessage& message,
                                         std::string* frame) const {
  const std::size_t length = header_.size() + message.local.size() + message.peer.size();
  if (!IsBound() || kHeadLength + length > kLongestRequest) {
    trace_.Error().Print("Failed in encoding the request message");
    return false;
  }
  const std::string head = Head(kHasChecksumFrame, kRequest, length);
  frame->assign(kSynchronisation).append(head);
  const std::size_t start = frame->size();
  header_.AppendRequest(message, frame);
  frame->append(CalculateChecksumFrame(std::string_view(*frame).substr(start), head));
  return true;
}

bool CVelkConfirmDhlFrameDecoder::Decode(std::string_view frame, PrimitiveMessage* message) const {
  const auto content = CheckedContent(trace_, frame, "confirm message");
  return content && header_.FindParts(*content, message, trace_);
}

bool CVelkConfirmDhlFrameDecoder::DecodeSysTrace(std::string_view frame, std::string* text) const {
  constexpr std::size_t kTextOffset = 4;
  const auto content = CheckedContent(trace_, frame, "system trace");
  if (!content) return false;
  // A modem that logs sends the other kinds by the thousand.
  if (frame[1] != kSysTrace || content->size() < kTextOffset ||
      !content->starts_with(std::string_view("\0\0", 2))) {
    trace_.Verbose().Print("Skip not supported trace type %d", frame[1]);
    return false;
  }
  *text = SysTraceText(content->substr(kTextOffset));
  return true;
}
