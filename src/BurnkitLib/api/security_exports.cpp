// What callers ask of the security side, beside the hooks of a download.
#include "BurnkitLib/api/burnkit_api_handle.h"
#include "BurnkitLib/crypto/aes.h"
#include "BurnkitLib/crypto/cipher_header.h"
#include "BurnkitLib/host/byte_reader.h"
#include "burnkit/security.h"

using namespace burnkit;

uint32_t GetCipherHeaderLen() { return CipherHeader::kSize; }

STATUS_E Burnkit_DecryptINI(uint8_t* buffer, const uint8_t* key, uint32_t key_len) {
  const FuncTrace trace, error(TraceKind::kError);
  const STATUS_E result = WithoutExceptions([&]() -> STATUS_E {
    if (!buffer || !key) return S_INVALID_ARGUMENTS;
    // A plain file may be shorter than a header.
    if (ByteReader({buffer, 4}).U32(0) != CipherHeader::kMagic) {
      error.Print("INI is not encrypted ..");
      return S_SECURITY_INIDEC_FAIL_INI_NOT_ENCRYPTED;
    }
    const CipherHeader header = *CipherHeader::Parse({buffer, CipherHeader::kSize});
    trace.Print("INI is encrypted ..");
    header.Dump();
    auto cipher = AesCipher::lib_aes_set_version(key, key_len, header.aes_version);
    if (!cipher) {
      error.Print("Key initialization fail ...");
      return S_SECURITY_CIPHER_KEY_INVALID;
    }
    if (header.cipher_length % AesCipher::kBlockSize != 0) {
      error.Print("cipher length is not aligned '%zu'", AesCipher::kBlockSize);
      return S_SECURITY_CIPHER_DATA_UNALIGNED;
    }
    const std::span blocks(buffer + CipherHeader::kSize + header.cipher_offset,
                           header.cipher_length);
    if (!blocks.empty() && !cipher->lib_aes_dec(blocks, header.ResetsEachBlock())) {
      error.Print("AES decryption fail");
      return S_SECURITY_CIPHER_DEC_FAIL;
    }
    trace.Print("Decryption done ..");
    return S_DONE;
  });
  if (result != S_DONE && result != S_SECURITY_CIPHER_KEY_INVALID) {
    TraceErrorCheckpoint(120, result);
  }
  return result;
}

STATUS_E Burnkit_DecryptImage_Config(BURNKIT_API_HANDLE* ft_handle, IMGDEC_HANDLE* imgdec_handle) {
  const FuncTrace trace, error(TraceKind::kError);
  return Export(119, [&]() -> STATUS_E {
    if (!ft_handle) {
      error.Print("ft_handle can't be NULL");
      return S_SECURITY_IMGDEC_INIT_FAIL_BKH_IS_NULL;
    }
    if (!imgdec_handle) {
      error.Print("imgdec_handle can't be NULL");
      return S_SECURITY_IMGDEC_INIT_FAIL_DECH_IS_NULL;
    }
    trace.Print("Install imgdec_handle");
    ft_handle->m_sec_handle.SetImgDecHandle(imgdec_handle);
    return S_DONE;
  });
}

STATUS_E Burnkit_GetPLSecVersion(BURNKIT_API_HANDLE* ft_handle, uint32_t* version) {
  return ExportOn(128, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    return version ? ft.m_sec_handle.GetBLSecVersion(version) : S_INVALID_ARGUMENTS;
  });
}
