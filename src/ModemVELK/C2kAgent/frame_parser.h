// Cuts what a CDMA2000 modem sends into frames, wherever its pieces end.
//
//   FE DC BA 98, length, id and data      a response or report
//   0F ED CB A9, length, id and data      a piece of the memory of a modem that has crashed
//   ED CB A9 87 00 00 ED DE               right behind the last such piece
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace c2k {

inline constexpr std::uint8_t kFrameSync[] = {0xFE, 0xDC, 0xBA, 0x98};
inline constexpr std::size_t kLongestFrame = 1000;

class FrameParser {
 public:
  class Listener {
   public:
    virtual void OnFrameComplete(std::string_view frame) = 0;  // the id and the data
    virtual void OnDumpData(std::string_view memory) = 0;
    virtual void OnDumpEnd() = 0;
    virtual void OnWrongSync(const char* kind, std::size_t position, std::uint8_t expected,
                             std::uint8_t found) = 0;
    virtual void OnWrongLength(std::size_t length) = 0;

   protected:
    ~Listener() = default;
  };

  void ParseRxData(std::string_view bytes, Listener& listener);
  // From the first piece of a dump to the last byte of its end.
  bool is_dumping() const { return is_dumping_; }

 private:
  struct Marker {
    const char* kind;
    std::span<const std::uint8_t> bytes;
  };
  static const Marker kFrame, kDump, kDumpEnd;
  enum class State {
    kBetweenFrames,
    kBetweenPieces,
    kLost,
    kMarker,
    kLengthLow,
    kLengthHigh,
    kBody
  };

  void Take(std::uint8_t byte, Listener& listener);
  bool Begins(const Marker& marker, std::uint8_t byte);
  void Match(std::uint8_t byte, Listener& listener);
  void Mismatch(const Marker& marker, std::size_t position, std::uint8_t byte, Listener& listener);

  State state_ = State::kBetweenFrames;
  const Marker* marker_ = nullptr;
  std::size_t matched_ = 0;
  std::size_t length_ = 0;
  std::string frame_;
  bool is_dumping_ = false;
};

}  // namespace c2k
