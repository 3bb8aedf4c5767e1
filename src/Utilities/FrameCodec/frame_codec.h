// How requests become frames, and frames confirms.
//
// Each protocol has one encoder and one decoder. They are bound to a message database when they are
// made and never change: any thread may use them. What fails gets a line in the handle's trace.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// A request or a confirm as it travels.
struct PrimitiveMessage {
  std::string_view local;  // the message; begins with FT_H
  std::string_view peer;   // data that follow it, with their peer_buff_struct; may be empty
};

class IVelkFrameEncoder {
 public:
  virtual ~IVelkFrameEncoder() = default;
  // False when the database lacks the header that the frames need. Nothing can be encoded then.
  virtual bool IsBound() const { return true; }
  // Replaces `frame` by all that goes to the channel in one write. False when the message is too
  // long for a frame.
  virtual bool Encode(std::uint8_t channel, const PrimitiveMessage& message,
                      std::string* frame) const = 0;
};

class IVelkFrameDecoder {
 public:
  virtual ~IVelkFrameDecoder() = default;
  virtual bool IsBound() const { return true; }
  // Takes a frame as the engine's parser has cut it out. The parts of the message point into it.
  // False when they don't fit.
  virtual bool Decode(std::string_view frame, PrimitiveMessage* message) const = 0;
  virtual bool DecodeSysTrace(std::string_view frame, std::string* text) const = 0;
};

// The text of a system trace: up to its end mark, and as long as its receivers take it.
inline std::string SysTraceText(std::string_view bytes) {
  constexpr std::size_t kLongest = 2047;
  bytes = bytes.substr(0, kLongest);
  return std::string(bytes.substr(0, bytes.find('\0')));
}
