// The two ciphers of images and INI files.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace burnkit {

// A key and a chain. Copies go their own ways. Nothing of either goes into a trace.
class AesCipher {
 public:
  static constexpr size_t kBlockSize = 16;
  using Block = std::array<uint8_t, kBlockSize>;

  enum Version : uint32_t {
    AES_LEGACY,  // AES-256, each block by itself; the key is 32 bytes
    AES_SO,      // AES-128 in CBC from the settings' AesInitialValue; the key is 32 hex digits
  };
  // What a key of that version must be announced with: 32, 16, or 0 for no version.
  static uint32_t KeyLength(uint32_t version);

  // Nothing for another version or length, a key that is none, or a missing initial value.
  static std::optional<AesCipher> lib_aes_set_version(const uint8_t* key, uint32_t key_len,
                                                      uint32_t version);

  // Whole blocks, in place. With `reset` each of them is the first of a chain; without, they
  // continue that of the call before. An SO key that begins with four zeros does neither.
  bool lib_aes_dec(std::span<uint8_t> blocks, bool reset);
  bool lib_aes_enc(std::span<uint8_t> blocks, bool reset);

  // Goes on in the middle of a chain: behind this block of cipher text.
  void ContinueAfter(const Block& cipher_text) { m_chain = cipher_text; }

 private:
  AesCipher(Version version, std::span<const uint8_t> key, const Block& initial_value)
      : m_version(version),
        m_key(key.begin(), key.end()),
        m_initial_value(initial_value),
        m_chain(initial_value) {}

  bool CanProcess(size_t size) const;

  Version m_version;
  std::vector<uint8_t> m_key;
  Block m_initial_value, m_chain;
};

}  // namespace burnkit
