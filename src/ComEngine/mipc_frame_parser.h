// Cuts MIPC frames, a 16-byte header and its payload, out of the stream.
#pragma once

#include <cstdint>
#include <vector>

#include "ComEngine/stream_parser.h"

class MipcFrameParser final : public StreamParser {
 public:
  bool Configure(const FrameCommConfig& config) override;
  void Consume(ByteSpan data) override;
  void Abandon() override;

 private:
  FrameCallback callback_;
  std::vector<std::uint8_t> frame_;
};
