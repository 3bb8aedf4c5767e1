#include "ComEngine/flow_control.h"

#include <algorithm>
#include <cstring>
#include <iterator>

#include "ComEngine/engine_log.h"

namespace {

constexpr std::uint8_t kEscape = 0x77;
constexpr std::uint8_t kEscaped[] = {kXon, kXoff, kEscape};

std::uint8_t EscapeCode(std::uint32_t mode, std::uint8_t byte) {
  if (mode == kComplementEscapes) return static_cast<std::uint8_t>(~byte);
  return static_cast<std::uint8_t>(std::find(kEscaped, std::end(kEscaped), byte) - kEscaped + 1);
}

std::uint8_t Decode(std::uint32_t mode, std::uint8_t code) {
  for (const std::uint8_t byte : kEscaped) {
    if (EscapeCode(mode, byte) == code) return byte;
  }
  EngineLogPrintf(1, "RS232 escaping error(character:0x%x)!\r\n", code);
  return code;
}

// Four bytes, longer by the escape pairs that the TST framing has put among them.
std::size_t TstHeaderLength(std::span<const std::uint8_t> block) {
  std::size_t length = 4;
  for (std::size_t i = 1; i <= 6 && i + 1 < block.size(); ++i) {
    if (block[i] == 0x5A && (block[i + 1] == 0x5A || block[i + 1] == 0x01)) {
      ++length;
      ++i;
    }
  }
  return std::min(length, block.size());
}

}  // namespace

void EscapeFlowControl(std::uint32_t mode, std::span<const std::uint8_t> block,
                       std::vector<std::uint8_t>* escaped) {
  const std::size_t raw = mode == kNumberedEscapesRawHeader ? TstHeaderLength(block) : 0;
  escaped->assign(block.begin(), block.begin() + raw);
  auto next = block.begin() + raw;
  while (true) {
    const auto special = std::find_if(next, block.end(), [](std::uint8_t byte) {
      return byte == kXon || byte == kXoff || byte == kEscape;
    });
    escaped->insert(escaped->end(), next, special);
    if (special == block.end()) return;
    escaped->push_back(kEscape);
    escaped->push_back(EscapeCode(mode, *special));
    next = special + 1;
  }
}

std::size_t FlowControlUnescaper::Unescape(std::uint32_t mode, std::span<std::uint8_t> block) {
  std::uint8_t* to = block.data();
  const std::uint8_t* from = block.data();
  const std::uint8_t* const end = from + block.size();
  while (from != end) {
    if (pending_) {
      // A repeated escape byte counts once.
      pending_ = *from == kEscape;
      if (!pending_) *to++ = Decode(mode, *from);
      ++from;
      continue;
    }
    const void* const found = std::memchr(from, kEscape, static_cast<std::size_t>(end - from));
    const std::uint8_t* const escape = found ? static_cast<const std::uint8_t*>(found) : end;
    const auto run = static_cast<std::size_t>(escape - from);
    if (to != from) std::memmove(to, from, run);
    to += run;
    from = escape;
    if (found) {
      pending_ = true;
      ++from;
    }
  }
  return static_cast<std::size_t>(to - block.data());
}
