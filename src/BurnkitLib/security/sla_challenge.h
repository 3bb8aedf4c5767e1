// The caller's part in a boot ROM's challenge, which both versions of the protocol share.
#pragma once

#include <functional>
#include <source_location>
#include <span>

#include "burnkit/connection.h"

namespace burnkit {

inline constexpr uint32_t kLongestChallenge = 2048;  // and response

// Who signs a target's challenge.
struct SLAChallenge {
  // Has `message` signed, and gives `send` the response as the boot ROM takes it. The end callback
  // runs exactly once after each message that was signed. A missing callback is one of two steps
  // from `callback_step` on, a response that is null, empty, odd or too long one of four.
  STATUS_E Answer(std::span<const uint8_t> message, STATUS_E callback_step, STATUS_E response_step,
                  const std::function<STATUS_E(std::span<const uint8_t>)>& send) const;

  CALLBACK_SLA_CHALLENGE sign = nullptr;
  void* sign_arg = nullptr;
  CALLBACK_SLA_CHALLENGE_END end = nullptr;
  void* end_arg = nullptr;
};

// Whether so many bytes are whole words that fit; if not, the log says so.
bool IsGoodLength(const char* name, size_t length, size_t longest,
                  std::source_location where = std::source_location::current());

}  // namespace burnkit
