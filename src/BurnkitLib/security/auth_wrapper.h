// The host's own test of the security library (burnkit/security.h), before a download relies on it.
#pragma once

#include <array>
#include <cstdint>

namespace burnkit {

// Two halves of 15 bytes of data. The byte behind the first one selects a key, that behind the
// second a way to shuffle.
using AuthMessage = std::array<uint8_t, 32>;
void Scramble(AuthMessage* message);
void Unscramble(AuthMessage* message);

// Whether sec_auth_challenge gives back the data of a random challenge.
bool Auth_Challenge();

}  // namespace burnkit
