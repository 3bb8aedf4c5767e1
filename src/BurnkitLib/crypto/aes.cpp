#include "BurnkitLib/crypto/aes.h"

#include <cryptopp/aes.h>
#include <cryptopp/modes.h>

#include <algorithm>
#include <cstring>

#include "BurnkitLib/host/hex_text.h"
#include "BurnkitLib/host/target_settings.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

using Ecb = CryptoPP::ECB_Mode<CryptoPP::AES>;
using Cbc = CryptoPP::CBC_Mode<CryptoPP::AES>;

void Process(CryptoPP::StreamTransformation&& mode, std::span<uint8_t> blocks) {
  mode.ProcessString(blocks.data(), blocks.size());
}

void XorEachBlock(std::span<uint8_t> blocks, const AesCipher::Block& value) {
  for (size_t i = 0; i < blocks.size(); i += value.size()) {
    CryptoPP::xorbuf(blocks.data() + i, value.data(), value.size());
  }
}

AesCipher::Block LastBlock(std::span<const uint8_t> blocks) {
  AesCipher::Block last;
  std::ranges::copy(blocks.last(last.size()), last.begin());
  return last;
}

}  // namespace

uint32_t AesCipher::KeyLength(uint32_t version) {
  return version == AES_LEGACY ? 32 : version == AES_SO ? 16 : 0;
}

std::optional<AesCipher> AesCipher::lib_aes_set_version(const uint8_t* key, uint32_t key_len,
                                                        uint32_t version) {
  const VelkTrace error(TraceKind::kError);
  const char* const tag = version == AES_SO ? "AES_SO" : "AES_LEGACY";
  if (KeyLength(version) == 0) {
    error.Print("[AES_EXPORT] Invalid Ver");
  } else if (!key) {
    error.Print("[%s] Key Is ZERO. Fail", tag);
  } else if (version == AES_LEGACY) {
    if (key_len == 32) return AesCipher(AES_LEGACY, {key, key_len}, {});
    error.Print("[%s] key size error (%u) (should be 32 bytes)", tag, key_len);
  } else if (key_len == 24 || key_len == 32) {
    error.Print("[%s] Only AES 128 is supported", tag);
  } else if (key_len != 16) {
    error.Print("[%s] Len Invalid %u", tag, key_len);
  } else {
    const char* const text = reinterpret_cast<const char*>(key);
    const auto bytes = ParseHexBytes<16>({text, strnlen(text, 32)});
    const auto initial_value = TargetSettings::Current()->aes_initial_value.Need();
    if (bytes && initial_value) return AesCipher(AES_SO, *bytes, *initial_value);
    if (!bytes) error.Print("[%s] The key is not 32 hexadecimal digits", tag);
  }
  return std::nullopt;
}

bool AesCipher::CanProcess(size_t size) const {
  const VelkTrace error(TraceKind::kError);
  if (size % kBlockSize != 0) {
    error.Print("[%s] error, input len should be mutiple of %zu bytes",
                m_version == AES_SO ? "AES_SO" : "AES_LEGACY", kBlockSize);
    return false;
  }
  if (m_version == AES_SO && std::count(m_key.begin(), m_key.begin() + 4, 0) == 4) {
    error.Print("[AES_SO] Key Is ZERO. Fail");
    return false;
  }
  return true;
}

bool AesCipher::lib_aes_dec(std::span<uint8_t> blocks, bool reset) {
  if (!CanProcess(blocks.size())) return false;
  if (blocks.empty()) return true;
  const Block last = LastBlock(blocks);
  if (m_version == AES_SO && !reset) {
    Process(Cbc::Decryption(m_key.data(), m_key.size(), m_chain.data()), blocks);
  } else {
    Process(Ecb::Decryption(m_key.data(), m_key.size()), blocks);
    if (m_version == AES_SO) XorEachBlock(blocks, m_initial_value);
  }
  m_chain = last;
  return true;
}

bool AesCipher::lib_aes_enc(std::span<uint8_t> blocks, bool reset) {
  if (!CanProcess(blocks.size())) return false;
  if (blocks.empty()) return true;
  if (m_version == AES_SO && !reset) {
    Process(Cbc::Encryption(m_key.data(), m_key.size(), m_chain.data()), blocks);
  } else {
    if (m_version == AES_SO) XorEachBlock(blocks, m_initial_value);
    Process(Ecb::Encryption(m_key.data(), m_key.size()), blocks);
  }
  m_chain = LastBlock(blocks);
  return true;
}

}  // namespace burnkit
