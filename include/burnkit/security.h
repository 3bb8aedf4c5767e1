// Enciphered files, and the small security library that secure downloads stand on.
#ifndef BURNKIT_SECURITY_H
#define BURNKIT_SECURITY_H

#include "burnkit/status.h"
#include "burnkit/types.h"

// The bytes before the content of an enciphered file: 128.
VELK_API uint32_t GetCipherHeaderLen(void);

// Deciphers an INI file in place; its header stays. `buffer` must hold all that the header says is
// enciphered. The header names the engine, which wants either a key of 32 bytes and a `key_len` of
// 32, or one of 32 hexadecimal digits, a `key_len` of 16, and the AesInitialValue of target.ini.
VELK_API STATUS_E Burnkit_DecryptINI(uint8_t* buffer, const uint8_t* key, uint32_t key_len);

// The key for the connection's enciphered images. The handle stays the caller's, and must outlive
// the connection's downloads.
VELK_API STATUS_E Burnkit_DecryptImage_Config(BURNKIT_API_HANDLE* ft_handle,
                                              IMGDEC_HANDLE* imgdec_handle);

// The security version of the boot loader that the target has. None below it may be written.
VELK_API STATUS_E Burnkit_GetPLSecVersion(BURNKIT_API_HANDLE* ft_handle, uint32_t* version);

// Answers a challenge of 32 bytes: takes its scrambling off, and puts another one on. Bytes 15 and
// 31 tell which. Both buffers have `response_len` bytes, 32 or more: with less there is no answer.
// Nothing goes by `challenge_len`.
VELK_API void sec_auth_challenge(const uint8_t* challenge, uint32_t challenge_len,
                                 uint8_t* response, uint32_t response_len);

// This library checks no signatures: it keeps no key, and the two functions always give -1. So it
// WRITES NO SIGNED IMAGE, and no enciphered one, which must be signed as well: such a download ends
// with S_SECURITY_SECURE_USB_DL_IMAGE_HASH_FAIL when the boot loader is written already.
VELK_API void sec_init_key(void);
VELK_API int sec_hash(void);
VELK_API int sec_verify(void);

#endif
