// Stands before a parser, which would take whatever follows half a frame for its rest. Once an
// answer has been missed, bytes that end a silence begin anew. A long frame that is still arriving
// leaves no such silence. One that only lets others pass, as when a target traces without a pause,
// is dropped alone.
#pragma once

#include <atomic>
#include <chrono>

#include "ComEngine/stream_parser.h"

class StallGuard final : public StreamParser {
 public:
  explicit StallGuard(StreamParser* parser) : parser_(*parser) {}

  // Any thread may call.
  void NoteMissedAnswer() { is_answer_missed_ = true; }

  bool Configure(const FrameCommConfig& config) override { return parser_.Configure(config); }
  void Consume(ByteSpan data) override {
    if (is_answer_missed_.exchange(false)) {
      const Clock::time_point now = Clock::now();
      if (now - last_bytes_ >= kSilence) {
        parser_.BeginAnew();
      } else if (now - last_growth_ >= kSilence) {
        parser_.AbandonOuter();
      }
    }
    const std::size_t size = parser_.outer_size();
    parser_.Consume(data);
    last_bytes_ = Clock::now();  // the time that a frame's callback takes is no silence
    if (size == 0 || parser_.outer_size() != size) last_growth_ = last_bytes_;
  }
  void Abandon() override { parser_.Abandon(); }

 private:
  using Clock = std::chrono::steady_clock;
  static constexpr std::chrono::milliseconds kSilence{200};

  StreamParser& parser_;
  std::atomic<bool> is_answer_missed_{false};
  Clock::time_point last_bytes_;
  Clock::time_point last_growth_;  // of a frame, without those that came within it
};
