// From the text of an RSA key to its record, and to the hash that binds a chip to its owner.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "BurnkitLib/crypto/hash.h"
#include "BurnkitLib/crypto/rsa.h"

namespace burnkit {

enum class KeyResult {
  kDone = 0,
  kNotInFile = 101,
  kNoText = 102,
  kNoToken = 103,
  kBadToken = 104,  // it hasn't 2, 4 or 8 digits
  kMixedTokens = 105,
  kTooManyTokens = 106,
  kModulusTooLong = 107,
  kNoModulus = 108,
  kBadModulusSize = 109,  // neither 1024 nor 2048 bits
  kExponentTooLong = 110,
  kNoExponent = 111,
  kExponentAboveModulus = 112,
  kEvenModulus = 113,
};

using IntegerBuffer = std::vector<uint8_t>;  // most significant byte first

struct KeyParts {
  IntegerBuffer exponent, modulus;
};

// One run of hexadecimal digits, or tokens of equal width with commas or blanks between them:
// "010001", "0x1234, 0x5678". *element_size, if given, learns the bytes of one token.
KeyResult OctetToIntegerPrimitive(std::string_view text, IntegerBuffer* buffer,
                                  size_t* element_size = nullptr);

KeyResult BuildRsaKeyRecord(const KeyParts& parts, RsaKeyRecord* record);
KeyResult GeneratePublicKeyHash(const KeyParts& parts, HashKind kind, std::vector<uint8_t>* digest);

KeyResult LoadPrivateKeyFromIni(const std::string& ini_file, const std::string& section,
                                RsaKeyRecord* record);
KeyResult LoadPublicKeyFromIni(const std::string& ini_file, const std::string& section,
                               RsaKeyRecord* record);

}  // namespace burnkit
