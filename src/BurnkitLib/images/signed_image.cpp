#include "BurnkitLib/images/signed_image.h"

#include <algorithm>

#include "BurnkitLib/crypto/cipher_header.h"
#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/digest_lengths.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

constexpr uint32_t SEC_EXTENSION_HEADER_MAGIC = 0x45454545;
constexpr uint32_t kVersion3 = 0x7A797A79, kVersion4 = 0x7B797B79;
constexpr uint32_t kFastbootHeader = 0x4000;
constexpr uint64_t kOldSecurityData = 212;  // of versions 1 and 2, with the header

constexpr STATUS_E kOutside = S_SECURITY_SECURE_USB_DL_IMAGE_NOT_FOUND;
constexpr STATUS_E kWrongMagic = S_SECURITY_SECURE_USB_DL_IMAGE_SIGN_HEADER_NOT_FOUND;

// Numbers from a file can add up to anything. What would wrap lies behind every file.
uint64_t Add(uint64_t a, uint64_t b) { return a > UINT64_MAX - b ? UINT64_MAX : a + b; }

// Walks the extension headers, and keeps their bytes. After a failure everything reads as empty.
class ExtensionChain : public Steps {
 public:
  ExtensionChain(const FileLoadUnit& file, uint64_t offset, std::vector<uint8_t>* bytes)
      : m_file(file), m_offset(offset), m_bytes(*bytes) {}

  // Valid until the next call.
  std::span<const uint8_t> Take(const char* what, uint64_t size) {
    if (ok() && !ReadStretch(m_file, {m_offset, size}, &m_last)) {
      FuncTrace(TraceKind::kError).Print("Fail to get %s", what);
      Fail(kOutside);
    }
    if (!ok()) return {};
    m_offset += size;
    m_bytes.insert(m_bytes.end(), m_last.begin(), m_last.end());
    return m_last;
  }

  ByteReader Header(const char* what, uint64_t size) {
    ByteReader header(Take(what, size));
    if (ok() && header.U32(0) != SEC_EXTENSION_HEADER_MAGIC) {
      FuncTrace(TraceKind::kError)
          .Print("SEC_EXTENSION_HEADER_MAGIC NOT CORRECT - %s(0x%x != 0x%x)", what, header.U32(0),
                 SEC_EXTENSION_HEADER_MAGIC);
      Fail(kWrongMagic);
    }
    return header;
  }

 private:
  const FileLoadUnit& m_file;
  uint64_t m_offset;
  std::vector<uint8_t>& m_bytes;
  std::vector<uint8_t> m_last;
};

STATUS_E ParseExtensions(const FileLoadUnit& file, SignedImage* image) {
  constexpr uint32_t kSparse = 5;
  const SignHeader& header = image->header;
  const uint64_t start = image->content.offset;
  ExtensionChain chain(file, Add(header.image_length, start + header.signature.length),
                       &image->extensions);

  ByteReader crypto = chain.Header("crypto header", 12);
  image->hash_type = crypto.U8(8);
  image->signature_type = crypto.U8(9);
  ByteReader fragment = chain.Header("fragment header", 16);
  image->chunk_size = fragment.U32(8);
  const uint32_t count = fragment.U32(12), digest_size = GetHashLength(image->hash_type);
  if (chain.ok() && digest_size == 0) {
    FuncTrace(TraceKind::kError).Print("unknown hash type %u", image->hash_type);
    return S_SECURITY_SECURE_USB_DL_IMAGE_HASH_FAIL;
  }

  const bool is_wide = header.version == 4;
  for (uint32_t i = 0; i < count && chain.ok(); ++i) {
    ByteReader entry = chain.Header("hash header", (is_wide ? 32 : 20) + digest_size);
    const uint64_t offset = is_wide ? entry.U64(16) : entry.U32(12);
    const uint64_t length = is_wide ? entry.U64(24) : entry.U32(16);
    image->regions.push_back({entry.U32(8), {Add(offset, start), length}});
  }

  if (chain.Header("end header", 8).U32(4) == kSparse) {
    ByteReader lengths(chain.Take("sparse header", 16));
    uint64_t size = 0;
    for (int i = 0; i < 4; ++i) size += lengths.U32(4 * i);
    const std::span<const uint8_t> data = chain.Take("sparse data", size);
    image->sparse_data.emplace(data.begin(), data.end());
    chain.Header("end header", 8);
  }
  return chain.result();
}

}  // namespace

uint32_t FirstWord(const FileLoadUnit& file) {
  std::vector<uint8_t> word;
  return ReadStretch(file, {0, 4}, &word) ? ByteReader(word).U32(0) : 0;
}

bool ReadStretch(const FileLoadUnit& file, Stretch stretch, std::vector<uint8_t>* bytes) {
  if (stretch.length > UINT32_MAX || Add(stretch.offset, stretch.length) > file.length()) {
    return false;
  }
  bytes->resize(stretch.length);
  return bytes->empty() || file.GetDLFileContentByOffset(stretch.offset, *bytes);
}

SignHeader::SignHeader(std::span<const uint8_t, kSize> header) {
  std::ranges::copy(header, bytes.begin());
  ByteReader reader(header);
  magic = reader.U32(0);
  const uint32_t marker = reader.U32(48);
  version = marker == kVersion4 ? 4 : reader.U32(60) == 0 ? 1 : marker == kVersion3 ? 3 : 2;

  // A shorter name moves the fields of version 1 forward.
  const uint32_t name_size = version == 1 ? 16 : 32, fields = 4 + name_size;
  cust_name = reader.Text(4, name_size);
  image_version = reader.U32(fields);
  if (version == 4) {
    image_length = uint64_t{reader.U32(56)} << 32 | reader.U32(60);
    signature = {Add(image_length, reader.U32(44)), reader.U32(40)};
  } else {
    image_length = reader.U32(fields + 4);
    hashed = {reader.U32(fields + 12), reader.U32(fields + 16)};
    signature = {reader.U32(fields + 20), reader.U32(fields + 24)};
  }
}

STATUS_E ParseSignedImage(const FileLoadUnit& file, SignedImage* image) {
  const FuncTrace error(TraceKind::kError);
  *image = {};
  const uint64_t header_offset = lib_extra_img_check(file);
  std::vector<uint8_t> bytes;
  if (!ReadStretch(file, {header_offset, SignHeader::kSize}, &bytes)) {
    error.Print("Fail to get header");
    return kOutside;
  }
  const SignHeader& header = image->header =
      SignHeader(std::span(bytes).first<SignHeader::kSize>());
  // The older versions must begin the file.
  const uint32_t magic =
      header_offset == 0 || header.HasExtensions() ? header.magic : kFastbootMagic;
  if (magic != SEC_IMG_MAGIC) {
    error.Print("SEC_IMG_MAGIC NOT CORRECT (0x%x != 0x%x)", magic, SEC_IMG_MAGIC);
    return kWrongMagic;
  }
  image->content.offset = header_offset + SignHeader::kSize;
  image->signature = {Add(header.signature.offset, header_offset), header.signature.length};

  uint64_t extra_length = kOldSecurityData;
  if (header.HasExtensions()) {
    if (const STATUS_E result = ParseExtensions(file, image)) return result;
    extra_length = image->content.offset + header.signature.length + image->extensions.size();
  } else {
    image->regions = {{0, {image->content.offset + header.hashed.offset, header.hashed.length}}};
  }
  if (file.length() <= extra_length || file.length() - extra_length < header.image_length) {
    error.Print("Fail to get image content");
    return kOutside;
  }
  image->content.length = file.length() - extra_length;
  return S_DONE;
}

FileLoadUnit WithoutSecurityData(FileLoadUnit file) {
  if (FirstWord(file) == CipherHeader::kMagic) {
    file.Narrow(CipherHeader::kSize, file.length() - CipherHeader::kSize);
  }
  SignedImage image;
  if (IsSignedMagic(FirstWord(file)) && ParseSignedImage(file, &image) == S_DONE) {
    file.Narrow(image.content.offset, image.content.length);
  }
  return file;
}

uint32_t lib_extra_img_check(const FileLoadUnit& file) {
  return FirstWord(file) == kFastbootMagic ? kFastbootHeader : 0;
}

int lib_sec_unlock_secro_check(const FileLoadUnit& file) {
  constexpr uint32_t kHeaderMarker = 0x48484848, kContentMarker = 0x57575757;
  const uint64_t start = lib_extra_img_check(file);
  std::vector<uint8_t> bytes;
  const auto read = [&](uint64_t offset, uint64_t length, const char* what) {
    if (ReadStretch(file, {start + offset, length}, &bytes)) return true;
    VelkTrace(TraceKind::kError).Print("lib_sec_unlock_secro_check -- fail to get %s", what);
    return false;
  };
  const auto word = [&](uint64_t offset) { return ByteReader(bytes).U32(offset); };
  const int verdict = [&] {
    if (!read(0, 4, "image magic from image")) return start == 0 ? -1 : -2;
    if (word(0) != SEC_IMG_MAGIC) return 1;
    if (!read(64, 64, "sro header")) return -3;
    if (word(16) != kHeaderMarker) return 2;
    if (!read(176, 256, "sro content")) return -4;
    return word(0) != kContentMarker ? 2 : word(4) != 1 ? 3 : word(8) != 2 ? 4 : 0;
  }();
  VelkTrace().Print("lib_sec_unlock_secro_check -- ret is %d", verdict);
  return verdict;
}

}  // namespace burnkit
