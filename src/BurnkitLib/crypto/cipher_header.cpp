#include "BurnkitLib/crypto/cipher_header.h"

#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {

std::optional<CipherHeader> CipherHeader::Parse(std::span<const uint8_t> bytes) {
  ByteReader reader(bytes);
  if (bytes.size() < kSize || reader.U32(0) != kMagic) return std::nullopt;
  return CipherHeader{.customer_name = reader.Text(4, 36),
                      .image_length = reader.U32(40),
                      .image_offset = reader.U32(44),
                      .cipher_offset = reader.U32(48),
                      .cipher_length = reader.U32(52),
                      .aes_version = reader.U32(56),
                      .vector_config = reader.U32(60)};
}

void CipherHeader::Dump() const {
  const FuncTrace trace;
  trace.Print("Customer name  = %s", customer_name.c_str());
  trace.Print("Image offset   = 0x%x", image_offset);
  trace.Print("Image length   = %u", image_length);
  trace.Print("Cipher offset  = 0x%x", cipher_offset);
  trace.Print("Cipher length  = 0x%x", cipher_length);
  trace.Print("Vector config  = 0x%x", vector_config);
}

}  // namespace burnkit
