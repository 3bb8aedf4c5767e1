#include "simulator/frames/flow_control.h"

namespace simulator {
namespace {

constexpr char kXon = 0x11;
constexpr char kXoff = 0x13;
constexpr char kEscape = 0x77;

char Escaped(char byte, FlowControl flow_control) {
  if (flow_control == FlowControl::kAdvanced) return static_cast<char>(~byte);
  return byte == kXon ? 1 : byte == kXoff ? 2 : 3;
}

}  // namespace

std::string EscapeForFlowControl(std::string_view bytes, FlowControl flow_control) {
  if (flow_control == FlowControl::kNone) return std::string(bytes);
  std::string result;
  for (const char byte : bytes) {
    if (byte == kXon || byte == kXoff || byte == kEscape) {
      result += kEscape;
      result += Escaped(byte, flow_control);
    } else {
      result += byte;
    }
  }
  return result;
}

HostBytes::HostBytes(std::string_view bytes, FlowControl flow_control)
    : bytes_(bytes), flow_control_(flow_control) {
  if (flow_control != FlowControl::kTst || !bytes.starts_with(0x55)) return;
  // The head is four bytes long, and longer by each pair that begins within these places.
  constexpr std::size_t kLastPlace = 6;
  if (bytes.size() < kLastPlace + 2) {
    ran_out_ = true;
    return;
  }
  plain_ = 4;
  for (std::size_t i = 1; i <= kLastPlace; ++i) {
    if (bytes[i] != 0x5A || (bytes[i + 1] != 0x5A && bytes[i + 1] != 0x01)) continue;
    ++plain_;
    ++i;
  }
}

std::uint8_t HostBytes::Next() {
  while (!ran_out_ && used_ < bytes_.size()) {
    const char byte = bytes_[used_++];
    if (flow_control_ == FlowControl::kNone || used_ <= plain_) {
      return static_cast<std::uint8_t>(byte);
    }
    if (byte == kXon || byte == kXoff) continue;
    if (byte != kEscape) return static_cast<std::uint8_t>(byte);
    if (used_ == bytes_.size()) break;
    const char second = bytes_[used_++];
    for (const char special : {kXon, kXoff, kEscape}) {
      if (second == Escaped(special, flow_control_)) return static_cast<std::uint8_t>(special);
    }
    return static_cast<std::uint8_t>(second);
  }
  ran_out_ = true;
  return 0;
}

std::uint16_t HostBytes::NextLittle16() {
  const std::uint16_t low = Next();
  return static_cast<std::uint16_t>(low | Next() << 8);
}

std::string HostBytes::Next(std::size_t count) {
  std::string result;
  if (count > bytes_.size() - used_) ran_out_ = true;
  while (result.size() < count && !ran_out_) result += static_cast<char>(Next());
  return result;
}

}  // namespace simulator
