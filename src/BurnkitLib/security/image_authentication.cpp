#include "BurnkitLib/security/image_authentication.h"

#include <algorithm>

#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/digest_lengths.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

using Bytes = std::vector<uint8_t>;

constexpr STATUS_E kOutside = S_SECURITY_SECURE_USB_DL_IMAGE_NOT_FOUND;
constexpr STATUS_E kHashFailed = S_SECURITY_SECURE_USB_DL_IMAGE_HASH_FAIL;
constexpr STATUS_E kShortBuffer =
    S_SECURITY_SECURE_USB_DL_IMAGE_INFO_CHECK_CMD_WRITE_SIGNATURE_HASH_FAIL;

STATUS_E Fail(STATUS_E status, const char* text,
              std::source_location where = std::source_location::current()) {
  FuncTrace(TraceKind::kError, where).Print("%s", text);
  return status;
}

void Append(std::span<const uint8_t> bytes, Bytes* to) {
  to->insert(to->end(), bytes.begin(), bytes.end());
}

// Each chunk's digest is hashed together with that of all chunks before it. `digest` has its size.
STATUS_E gen_hash_by_chunk(Auth_Wrapper& auth, const FileLoadUnit& file, Stretch region,
                           uint32_t chunk_size, Bytes* digest) {
  if (region.length == 0) return Fail(kHashFailed, "hash length is zero, no need to do hash");
  if (chunk_size == 0) return Fail(kHashFailed, "chunk size is zero");
  if (region.offset > file.length() || region.length > file.length() - region.offset) {
    return Fail(kOutside, "hashed region is outside of the image");
  }
  Bytes chunk;
  for (uint64_t done = 0; done < region.length; done += chunk.size()) {
    const Stretch next{region.offset + done, std::min<uint64_t>(chunk_size, region.length - done)};
    if (!ReadStretch(file, next, &chunk)) return Fail(kHashFailed, "read image content fail");
    Bytes both = *digest;
    bool is_hashed = auth.Auth_Hash(chunk, *digest) == 0;
    Append(*digest, &both);
    if (done != 0) is_hashed = is_hashed && auth.Auth_Hash(both, *digest) == 0;
    if (!is_hashed) {
      FuncTrace(TraceKind::kError).Print("hash fail, offset is '0x%lx'", next.offset);
      return kHashFailed;
    }
  }
  return S_DONE;
}

STATUS_E Verify(Auth_Wrapper& auth, const FileLoadUnit& file, const Bytes& data, size_t digest_size,
                Stretch place_of_signature) {
  Bytes digest(digest_size), signature;
  if (auth.Auth_Hash(data, digest) != 0) return Fail(kHashFailed, "Hash Fail");
  if (!ReadStretch(file, place_of_signature, &signature)) {
    return Fail(kOutside, "Fail to get signature");
  }
  if (auth.Auth_Verify(data, signature) == 0) return S_DONE;
  return Fail(S_SECURITY_SECURE_USB_DL_IMGAE_SIGNATURE_VERIFY_FAIL, "IMAGE AUTH FAIL !!");
}

// The signature covers the header and one region.
STATUS_E Secure_USB_Authenticate_v1_v2(Auth_Wrapper& auth, const FileLoadUnit& file,
                                       const SignedImage& image) {
  Bytes data;
  if (!ReadStretch(file, image.regions.front().stretch, &data)) {
    return Fail(kOutside, "hashed region is outside of the image");
  }
  data.insert(data.begin(), image.header.bytes.begin(), image.header.bytes.end());
  return Verify(auth, file, data, 20, {image.signature.offset, 128});
}

// It covers the header, the digests of all regions as the host finds them, and the extensions.
STATUS_E Secure_USB_Authenticate_v3(Auth_Wrapper& auth, const FileLoadUnit& file,
                                    const SignedImage& image) {
  const uint32_t digest_size = GetHashLength(image.hash_type);
  const uint32_t signature_size =
      image.signature_type == 4 ? 128 : GetSignatureLength(image.signature_type);
  if (signature_size == 0) return Fail(kHashFailed, "unknown signature type");

  FuncTrace().Print("total ext hash count is %zu", image.regions.size());
  Bytes data;
  Append(image.header.bytes, &data);
  for (size_t i = 0; i < image.regions.size(); ++i) {
    const auto& [hash_type, stretch] = image.regions[i];
    Bytes digest(digest_size);
    const STATUS_E result = hash_type == image.hash_type
                                ? gen_hash_by_chunk(auth, file, stretch, image.chunk_size, &digest)
                                : kHashFailed;
    if (result != S_DONE) {
      FuncTrace(TraceKind::kError).Print("Fail to calculate hash[%zu]", i);
      return result;
    }
    Append(digest, &data);
  }
  Append(image.extensions, &data);
  return Verify(auth, file, data, digest_size, {image.signature.offset, signature_size});
}

// A sparse image brings the header, signature and extensions of its expanded self.
STATUS_E DescribeSparse(std::span<const uint8_t> data, SecurityInfo* info) {
  if (data.size() < SignHeader::kSize) return Fail(kShortBuffer, "security buffer is too short");
  const SignHeader& header = info->header = SignHeader(data.first<SignHeader::kSize>());
  ByteReader reader(data);
  const uint64_t offset = header.HasExtensions() ? SignHeader::kSize : header.signature.offset;
  Append(reader.Bytes(offset, header.signature.length), &info->signature);
  if (!reader.ok()) return Fail(kShortBuffer, "security buffer is too short");
  Append(data.subspan(offset + header.signature.length), &info->extensions);
  return S_DONE;
}

STATUS_E Describe(const FileLoadUnit& file, const SignedImage& image, SecurityInfo* info) {
  *info = {};
  if (image.sparse_data) return DescribeSparse(*image.sparse_data, info);
  info->header = image.header;
  info->extensions = image.extensions;
  if (ReadStretch(file, image.signature, &info->signature)) return S_DONE;
  return Fail(image.header.HasExtensions() ? kOutside : kShortBuffer, "Fail to get signature");
}

}  // namespace

STATUS_E Secure_USB_Authenticate_Image(Auth_Wrapper& auth, FileLoadUnit* file, SecurityInfo* info) {
  const FuncTrace trace;
  SignedImage image;
  STATUS_E result = ParseSignedImage(*file, &image);
  if (result != S_DONE) return result;
  const SignHeader& header = image.header;
  trace.Print("V%d format", header.version);
  trace.Print("sign_header.cust_name        (%s)", header.cust_name.c_str());
  trace.Print("sign_header.image_version    (0x%x)", header.image_version);
  trace.Print("sign_header.image_length     (0x%lx)", header.image_length);

  result = header.HasExtensions() ? Secure_USB_Authenticate_v3(auth, *file, image)
                                  : Secure_USB_Authenticate_v1_v2(auth, *file, image);
  if (result == S_DONE) result = Describe(*file, image, info);
  if (result != S_DONE) return result;
  trace.Print("image start offset is %lu", image.content.offset);
  trace.Print("image extra length is %lu", file->length() - image.content.length);
  trace.Print("IMAGE AUTH PASS%s !!", !header.HasExtensions() ? ""
                                      : image.sparse_data     ? " (SPARSE)"
                                                              : " (NORMAL)");
  file->Narrow(image.content.offset, image.content.length);
  return S_DONE;
}

}  // namespace burnkit
