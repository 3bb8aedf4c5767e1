// The RC4 stream cipher. Enciphering and deciphering are the same.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string_view>

// Belongs to one caller at a time. Each call continues the key stream where the last one stopped.
struct Rc4State {
  std::uint8_t i = 0;
  std::uint8_t j = 0;
  std::array<std::uint8_t, 256> s = {};
};

// A key has 1 to 256 bytes.
void Rc4SetKey(Rc4State* state, std::string_view key);

// `output` and `input` may be the same buffer.
void Rc4Process(Rc4State* state, std::size_t length, void* output, const void* input);

// Mode 5 sets the key and drops the first 256 bytes of its stream; any other mode continues and
// doesn't look at the key.
void Rc4Crypt(Rc4State* state, const void* input, std::size_t length, std::string_view key,
              int mode, void* output);
