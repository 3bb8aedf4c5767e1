#include "BurnkitLib/security/image_key.h"

#include <algorithm>

#include "BurnkitLib/host/host_info.h"
#include "BurnkitLib/host/target_settings.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/enciphered_image.h"
#include "System/file.h"

namespace burnkit {

ImageKey::ImageKey(const IMGDEC_HANDLE* handle) {
  if (handle && Take(*handle)) return;
  const std::string path = ResolveLibraryPath(TargetSettings::Current()->image_key_file);
  if (!sys::FileExists(path)) return;
  IMGDEC_HANDLE file;
  const bool is_loaded = file.Load(path.c_str()) == S_DONE && Take(file);
  FuncTrace().Print("Load default configuration file %s", is_loaded ? "ok" : "fail");
}

bool ImageKey::Take(const IMGDEC_HANDLE& handle) {
  const rwlock_read_sentry lock(handle.m_rwlock);
  IMGDEC_INFO info;
  if (handle.GetInfo(&info) == S_DONE) m_info = info;
  return m_info.has_value();
}

STATUS_E ImageKey::DecryptImage(FileLoadUnit* image, bool* was_encrypted) const {
  const FuncTrace error(TraceKind::kError);
  const std::optional<CipherHeader> header = ReadCipherHeader(*image);
  *was_encrypted = header.has_value();
  if (!header) {
    if (!m_info || !m_info->m_force_dec) return S_DONE;
    error.Print("Image is not encrypted");
    return S_SECURITY_IMGDEC_FAIL_IMAGE_NOT_ENCRYPTED;
  }
  FuncTrace().Print("Image is encrypted ..");
  header->Dump();
  if (header->cipher_length % AesCipher::kBlockSize != 0) {
    error.Print("cipher length is not aligned '%zu'", AesCipher::kBlockSize);
    return S_SECURITY_CIPHER_DATA_UNALIGNED;
  }

  std::array<uint8_t, 32> key{};  // stays so when a key file names none
  if (m_info) {
    std::copy_n(m_info->m_aes_key, key.size(), key.begin());
  } else if (const auto text = TargetSettings::Current()->image_key.Need()) {
    std::copy_n(text->begin(), std::min(text->size(), key.size()), key.begin());
  }
  const uint32_t version = header->aes_version;
  const auto cipher = AesCipher::lib_aes_set_version(key == decltype(key){} ? nullptr : key.data(),
                                                     AesCipher::KeyLength(version), version);
  if (!cipher) {
    error.Print("Key initialization fail ...");
    return S_SECURITY_CIPHER_KEY_INVALID;
  }
  if (Decipher(*header, *cipher, image)) return S_DONE;
  error.Print("AES decryption fail");
  return S_SECURITY_CIPHER_DEC_FAIL;
}

}  // namespace burnkit
