// What a test tells the challenge library to do.
#pragma once

#include <cstdint>

struct ChallengeScript {
  int method;
  std::uint32_t length;  // of the response
  int open;              // responses that nobody has given back
  int feature = 0;       // 1: a boot ROM's challenge is signed together with the chip's id
};
