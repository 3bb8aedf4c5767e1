// Escaping for serial lines whose ends steer each other with XON and XOFF: these two bytes, and the
// escape byte itself, never appear in the data on the line.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

inline constexpr std::uint8_t kXon = 0x11;
inline constexpr std::uint8_t kXoff = 0x13;

// The modes differ in how an escaped byte is written.
enum FlowControl : std::uint32_t {
  kNoFlowControl = 0,
  kNumberedEscapes = 1,
  kComplementEscapes = 2,
  kNumberedEscapesRawHeader = 3,  // the header of a TST frame goes out as it is
};

// Replaces `escaped`.
void EscapeFlowControl(std::uint32_t mode, std::span<const std::uint8_t> block,
                       std::vector<std::uint8_t>* escaped);

// One for each line: an escape may be cut in two by the end of a block.
class FlowControlUnescaper {
 public:
  void Reset() { pending_ = false; }

  // In place; answers how many bytes are left.
  std::size_t Unescape(std::uint32_t mode, std::span<std::uint8_t> block);

 private:
  bool pending_ = false;  // the last byte was the escape byte
};
