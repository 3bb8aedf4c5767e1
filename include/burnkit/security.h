// The small security library that secure downloads stand on.
#ifndef BURNKIT_SECURITY_H
#define BURNKIT_SECURITY_H

#include "burnkit/types.h"

// Answers a challenge of 32 bytes: takes its scrambling off, and puts another one on. Bytes 15 and
// 31 tell which. `response_len` bytes are copied; buffers of less than 32 get no answer.
VELK_API void sec_auth_challenge(const uint8_t* challenge, uint32_t challenge_len,
                                 uint8_t* response, uint32_t response_len);

// This library checks no signatures: it keeps no key, and the two functions always give -1.
VELK_API void sec_init_key(void);
VELK_API int sec_hash(void);
VELK_API int sec_verify(void);

#endif
