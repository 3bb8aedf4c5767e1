#include "BurnkitLib/images/enciphered_image.h"

#include <algorithm>

#include "BurnkitLib/images/signed_image.h"

namespace burnkit {
namespace {

constexpr uint64_t kBlock = AesCipher::kBlockSize;

// Can be read anywhere, since a block's chain is the cipher text before it.
class DecipheringFile : public Iv_FileMgr {
 public:
  DecipheringFile(FileLoadUnit source, const CipherHeader& header, AesCipher cipher)
      : m_source(std::move(source)),
        m_begin(header.cipher_offset),
        m_end(m_begin + header.cipher_length),
        m_resets(header.ResetsEachBlock()),
        m_cipher(std::move(cipher)) {}

  bool GetFileLength(uint64_t* length) override {
    *length = m_source.length();
    return true;
  }

  bool ReadDataFromFile(uint64_t offset, uint8_t* buffer, uint32_t length) override {
    const uint64_t end = offset + length;
    if (end <= m_begin || offset >= m_end) {
      return m_source.GetDLFileContentByOffset(offset, {buffer, length});
    }
    // The whole blocks that are touched, and the one before them.
    const uint64_t first = m_begin + (std::max(offset, m_begin) - m_begin) / kBlock * kBlock;
    const uint64_t last = m_begin + (std::min(end, m_end) - m_begin + kBlock - 1) / kBlock * kBlock;
    const uint64_t from = first > m_begin ? first - kBlock : std::min(offset, first);
    if (!ReadStretch(m_source, {from, std::max(end, last) - from}, &m_bytes)) return false;

    AesCipher cipher = m_cipher;
    if (first > m_begin) {
      AesCipher::Block before;
      std::copy_n(m_bytes.begin(), kBlock, before.begin());
      cipher.ContinueAfter(before);
    }
    if (!cipher.lib_aes_dec({m_bytes.data() + (first - from), last - first}, m_resets))
      return false;
    std::copy_n(m_bytes.data() + (offset - from), length, buffer);
    return true;
  }

 private:
  const FileLoadUnit m_source;
  const uint64_t m_begin, m_end;
  const bool m_resets;
  const AesCipher m_cipher;  // at the start of its chain
  std::vector<uint8_t> m_bytes;
};

}  // namespace

std::optional<CipherHeader> ReadCipherHeader(const FileLoadUnit& file) {
  std::vector<uint8_t> bytes;
  return ReadStretch(file, {0, CipherHeader::kSize}, &bytes) ? CipherHeader::Parse(bytes)
                                                             : std::nullopt;
}

bool Decipher(const CipherHeader& header, AesCipher cipher, FileLoadUnit* file) {
  if (!file->Narrow(CipherHeader::kSize, file->length() - CipherHeader::kSize) ||
      uint64_t{header.cipher_offset} + header.cipher_length > file->length()) {
    return false;
  }
  if (header.cipher_length == 0) return true;
  return cipher.lib_aes_dec({}, false) &&
         file->ReadThrough(std::make_shared<DecipheringFile>(*file, header, std::move(cipher)));
}

}  // namespace burnkit
