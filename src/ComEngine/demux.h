// Takes a DHL connection's stream apart: finds the headers that multiplex several logging sources
// and hands each payload, whole, to the parser of its source.
//
// Bytes that belong to no header go to the engine log.
#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <vector>

#include "ComEngine/dhl_frame_parser.h"
#include "ComEngine/stream_parser.h"

class Demux final : public StreamParser {
 public:
  bool Configure(const FrameCommConfig& config) override;
  void Consume(ByteSpan data) override;
  void Abandon() override;
  void BeginAnew() override;

  // Drops every payload but those of a database download. May be called from any thread.
  void SetDownloadFilter(bool on);

 private:
  void ForgetPayload();
  void FindPayload(ByteSpan* data);
  bool ReadMuxHeader(const std::uint8_t* bytes);
  bool ReadIcdHeader(const std::uint8_t* bytes);
  bool AcceptPayload(std::int64_t header_position);
  void Deliver(ByteSpan payload, std::uint64_t position);
  void CollectUnrecognised(ByteSpan bytes, std::uint64_t position);
  void PrintUnrecognised();

  std::array<DHLFrameParser, 2> parsers_{DHLFrameParser(0), DHLFrameParser(1)};
  std::size_t parser_count_ = 0;  // in use
  bool icd_framing_ = false;
  std::atomic<bool> download_filter_{false};

  std::uint64_t position_ = 0;  // in the stream, of the end of what Consume has got
  std::vector<std::uint8_t> header_;
  std::uint8_t m_logSource = 0;
  std::uint32_t length_ = 0;  // of the payload being read; 0 while looking for a header
  std::vector<std::uint8_t> payload_;

  std::vector<std::uint8_t> unrecognised_;
  std::uint64_t unrecognised_position_ = 0;
};
