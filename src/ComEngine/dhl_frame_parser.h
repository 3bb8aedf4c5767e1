// Cuts DHL frames out of the payloads of one logging source, read as one continuous stream.
//
// After bytes that are no frame it looks for the next synchronisation marker. What lies outside
// frames is delivered as raw bytes, when the marker has come or much has been collected.
#pragma once

#include <cstdint>
#include <vector>

#include "ComEngine/frame_callback.h"
#include "ComEngine/stream_parser.h"

class DHLFrameParser {
 public:
  // `core` is the parser's index, which the callback is told.
  explicit DHLFrameParser(std::uint32_t core) : core_(core) { Configure({}, false); }

  // Makes it ready for a new connection.
  void Configure(FrameCallback callback, bool long_headers);
  void Abandon();
  // Without waiting for a marker: a target may send none but the first.
  void BeginAnew();

  // `offset` is where the payload begins in the connection's stream.
  void Deliver(ByteSpan payload, std::uint64_t offset);

 private:
  struct Format;
  static const Format kShortHeaders;
  static const Format kLongHeaders;

  void Hunt();
  void Parse();
  void CollectRaw(ByteSpan bytes);
  void EmitRaw(std::uint64_t offset);
  std::uint64_t Position() const { return payload_end_ - payload_.size(); }

  const std::uint32_t core_;
  FrameCallback callback_;
  const Format* format_;

  bool hunting_;
  std::size_t raw_limit_;
  std::vector<std::uint8_t> raw_;    // since the last frame
  std::vector<std::uint8_t> frame_;  // the beginning of a frame, or of what may be a marker
  std::uint64_t frame_offset_ = 0;

  ByteSpan payload_;  // what is left of it, during Deliver
  std::uint64_t payload_end_ = 0;
};
