#include "MessageDatabase/rc4.h"

#include <numeric>
#include <utility>

namespace {

std::uint8_t NextByte(Rc4State* state) {
  auto& [i, j, s] = *state;
  ++i;
  j = static_cast<std::uint8_t>(j + s[i]);
  std::swap(s[i], s[j]);
  return s[static_cast<std::uint8_t>(s[i] + s[j])];
}

}  // namespace

void Rc4SetKey(Rc4State* state, std::string_view key) {
  state->i = state->j = 0;
  std::iota(state->s.begin(), state->s.end(), std::uint8_t{0});
  if (key.empty()) return;
  std::uint8_t j = 0;
  for (std::size_t i = 0; i < 256; ++i) {
    j = static_cast<std::uint8_t>(j + state->s[i] + key[i % key.size()]);
    std::swap(state->s[i], state->s[j]);
  }
}

void Rc4Process(Rc4State* state, std::size_t length, void* output, const void* input) {
  const auto* from = static_cast<const std::uint8_t*>(input);
  auto* to = static_cast<std::uint8_t*>(output);
  for (std::size_t n = 0; n < length; ++n) to[n] = from[n] ^ NextByte(state);
}

void Rc4Crypt(Rc4State* state, const void* input, std::size_t length, std::string_view key,
              int mode, void* output) {
  if (mode == 5) {
    Rc4SetKey(state, key);
    for (int n = 0; n < 256; ++n) NextByte(state);
  }
  Rc4Process(state, length, output, input);
}
