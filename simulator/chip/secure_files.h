// Images that carry more than their content: signed ones, enciphered ones, and the main code image.
#pragma once

#include <cstdint>
#include <string>

namespace simulator::chip {

// The public key as an agent tells it: 256 bytes of modulus, 5 of exponent.
std::string ImagePublicKey();

// A signature is the SHA-256 of what it covers, raised to the private exponent, in 128 bytes. That
// scheme is the simulator's own.
struct Signing {
  int version = 4;
  bool for_fastboot = false;
  std::string sparse_data = {};  // from version 3 on; empty for none

  std::string Bytes(const std::string& content) const;
};

inline constexpr char kImageKey[] = "8c1f5b7a90d2e4463ab8cd17f0e95264";  // good for both engines

struct Enciphering {
  std::uint32_t engine = 0;  // AES-256 in ECB; 1 for AES-128 in CBC, from kTargetSettings' value
  bool resets = false;       // each block begins the chain anew
  std::uint32_t offset = 0;  // from here on, all whole blocks

  std::string Bytes(std::string image) const;
};

// The image "ROM", with one flash device: 0x00EC 1 2 3, whose FAT is 0x100000 bytes at 0x700000.
struct MainCode {
  enum Form { kBareTexts, kOld, kOldWithLength, kNew };
  Form form = kNew;
  int version = 5;
  std::string platform = "Acme_PCB01_QX2690.V1", project = "ROCKET";
  std::uint32_t flags = 0;
  std::uint32_t security_version = 0;  // 0 for no such header

  // What is to be written, and what follows it in the file.
  std::string Code() const;
  std::string Tail() const;
};

}  // namespace simulator::chip
