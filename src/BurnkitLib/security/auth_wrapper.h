// The security library (burnkit/security.h) as a download uses it, and the host's own test of it.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>

namespace burnkit {

// Hashes and signatures of images, for one connection. 0 is success.
class Auth_Wrapper {
 public:
  virtual ~Auth_Wrapper() = default;

  // The modulus and exponent that the agent tells.
  virtual void Auth_Init_Key(std::span<const uint8_t> n, std::span<const uint8_t> e) = 0;
  // The size of `digest` tells which hash is meant.
  virtual int Auth_Hash(std::span<const uint8_t> data, std::span<uint8_t> digest) = 0;
  virtual int Auth_Verify(std::span<const uint8_t> data, std::span<const uint8_t> signature) = 0;
};

// The one over sec_hash and sec_verify, before which no image holds.
std::unique_ptr<Auth_Wrapper> MakeAuthWrapper();

// Two halves of 15 bytes of data. The byte behind the first one selects a key, that behind the
// second a way to shuffle.
using AuthMessage = std::array<uint8_t, 32>;
void Scramble(AuthMessage* message);
void Unscramble(AuthMessage* message);

// Whether sec_auth_challenge gives back the data of a random challenge.
bool Auth_Challenge();

}  // namespace burnkit
