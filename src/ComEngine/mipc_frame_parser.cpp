#include "ComEngine/mipc_frame_parser.h"

#include <algorithm>

#include "ComEngine/engine_log.h"

namespace {

constexpr std::uint8_t kMagic[] = {0x84, 0x19, 0x54, 0x24};
constexpr std::size_t kHeaderSize = 16;

std::uint16_t ReadHalf(const std::vector<std::uint8_t>& frame, std::size_t position) {
  return frame[position] | frame[position + 1] << 8;
}

std::uint16_t FrameTypeOf(std::uint16_t message) {
  return message == 0x6E ? kMipcConfirm : message == 0x4019 ? kMipcTrace : kMipcCommand;
}

}  // namespace

bool MipcFrameParser::Configure(const FrameCommConfig& config) {
  callback_ = config.mipc_callback;
  frame_.clear();
  return true;
}

void MipcFrameParser::Abandon() {
  if (frame_.size() >= kHeaderSize) EngineLogPrintf(1, "MIPC_PARSER_STATE_GET_TLV_FRAME fail");
  frame_.clear();
}

void MipcFrameParser::Consume(ByteSpan data) {
  const auto has_magic = [](const std::uint8_t* bytes) {
    return std::equal(std::begin(kMagic), std::end(kMagic), bytes);
  };
  while (!data.empty()) {
    if (frame_.size() < kHeaderSize &&
        !FindHeader(&frame_, kHeaderSize, kMagic[0], &data, has_magic, [](ByteSpan) {})) {
      return;
    }
    if (!FillUp(&frame_, kHeaderSize + ReadHalf(frame_, 14), &data)) return;
    std::fill(&frame_[4], &frame_[8], 0);  // not for the receiver
    Emit(callback_, FrameTypeOf(ReadHalf(frame_, 10)), frame_);
    frame_.clear();
  }
}
