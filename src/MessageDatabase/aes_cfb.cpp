#include "MessageDatabase/aes_cfb.h"

#include <cryptopp/aes.h>
#include <cryptopp/modes.h>

namespace edb {
namespace {

template <class Cipher>
std::string Process(std::string_view data, const KeyRecord& key) {
  std::string result(data.size(), '\0');
  Cipher cipher(key.data(), key.size() / 2, key.data() + key.size() / 2);
  cipher.ProcessData(reinterpret_cast<CryptoPP::byte*>(result.data()),
                     reinterpret_cast<const CryptoPP::byte*>(data.data()), data.size());
  return result;
}

}  // namespace

std::string EncryptBufferAesCfb(std::string_view data, const KeyRecord& key) {
  return Process<CryptoPP::CFB_Mode<CryptoPP::AES>::Encryption>(data, key);
}

std::string DecryptBufferAesCfb(std::string_view data, const KeyRecord& key) {
  return Process<CryptoPP::CFB_Mode<CryptoPP::AES>::Decryption>(data, key);
}

}  // namespace edb
