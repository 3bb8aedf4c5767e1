// Cuts TST frames, which begin with 0x55, out of the stream, and frames of a second kind, which
// begin with 0xA5 and may also stand inside a TST frame.
#pragma once

#include <cstdint>
#include <vector>

#include "ComEngine/stream_parser.h"

class TstFrameParser final : public StreamParser {
 public:
  TstFrameParser();

  bool Configure(const FrameCommConfig& config) override;
  void Consume(ByteSpan data) override;
  void Abandon() override;
  std::size_t outer_size() const override { return frame_size_; }
  void AbandonOuter() override;

 private:
  void Hunt(ByteSpan* data);
  void ReadFrame(ByteSpan* data);
  void ReadSecondKind(ByteSpan* data);
  bool AcceptHeader() const;
  std::size_t PayloadSize() const;
  bool ReadRaw(std::size_t size, ByteSpan* data);
  bool ReadEscaped(std::size_t size, ByteSpan* data);

  FrameCallback callback_;
  std::vector<std::uint8_t> frame_;  // always of the largest size
  std::size_t frame_size_ = 0;       // read so far; 0 outside TST frames
  bool escaped_ = false;             // the escape byte was the last one
  std::vector<std::uint8_t> second_kind_;
};
