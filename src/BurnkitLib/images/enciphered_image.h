// An image behind a cipher header, of which one stretch is enciphered.
#pragma once

#include "BurnkitLib/crypto/aes.h"
#include "BurnkitLib/crypto/cipher_header.h"
#include "BurnkitLib/images/file_load_unit.h"

namespace burnkit {

// Nothing for any other image.
std::optional<CipherHeader> ReadCipherHeader(const FileLoadUnit& file);

// From here on `file` is the plain image without the header; those whom it shares its bytes with
// see no change. One that stays on disk is deciphered while it is read. False when the stretch
// isn't inside, or the cipher refuses.
bool Decipher(const CipherHeader& header, AesCipher cipher, FileLoadUnit* file);

}  // namespace burnkit
