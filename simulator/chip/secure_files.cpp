#include "simulator/chip/secure_files.h"

#include <cryptopp/aes.h>
#include <cryptopp/integer.h>
#include <cryptopp/modes.h>
#include <cryptopp/sha.h>

#include <utility>

#include "simulator/chip/file_fields.h"
#include "simulator/chip/files.h"
#include "simulator/chip/host.h"

namespace simulator::chip {
namespace {

using CryptoPP::Integer;

// A key for tests. It protects nothing.
constexpr char kModulus[] =
    "0xcfbb144708b18f7a88bb02651da4536a8033ab670f2a46c91a8f6b8f6b4709d854d051426b08a99861b9"
    "7ebe8ea33a3f3510a2de577629bf557743973903c6f0f10e6715ec2956e73442f2fb2ef32363e82a21d599"
    "60955037a978eaeb332add4a6949ccd17b1bc507776817c4cadddc03f405ee18db5658365ec40bba9e4eab";
constexpr char kPrivateExponent[] =
    "0x5478c4c425fade577ba66050f1fed294ea5118902e1088fc5a3a9c08941d2d19b55388d7b362b06470c8"
    "d78b71c15a7c3d7de85cf5bfed360af116a135e41d4f3d8622468a380ff90a7304eee4ab38444a37ec5bbd"
    "61b9558a45da77cc11ccf8e5f661a2fa38bea0e0acd33d28e60c4dc1d43c9748f5bb510d98f3272d656581";

constexpr std::size_t kChunk = 1 << 16;

CryptoPP::byte* Data(std::string& text) { return reinterpret_cast<CryptoPP::byte*>(text.data()); }

std::string Encoded(const Integer& number, std::size_t size) {
  std::string bytes(size, '\0');
  number.Encode(Data(bytes), size);
  return bytes;
}

std::string Digest(std::string data) {
  std::string digest(32, '\0');
  CryptoPP::SHA256().CalculateDigest(Data(digest), Data(data), data.size());
  return digest;
}

std::string Signature(const std::string& covered) {
  std::string digest = Digest(covered);
  return Encoded(a_exp_b_mod_c(Integer(Data(digest), digest.size()), Integer(kPrivateExponent),
                               Integer(kModulus)),
                 128);
}

std::string ChainedDigest(const std::string& region) {
  std::string digest = Digest(region.substr(0, kChunk));
  for (std::size_t done = kChunk; done < region.size(); done += kChunk) {
    digest = Digest(digest + Digest(region.substr(done, kChunk)));
  }
  return digest;
}

std::string Words(std::initializer_list<std::uint64_t> words) {
  std::string bytes;
  for (const std::uint64_t word : words) bytes += Number(word, 4);
  return bytes;
}

std::string SignHeader(int version, std::uint64_t size) {
  const std::string start = "SSSS" + Padded("ACME", version == 1 ? 16 : 32) + Words({7});
  if (version == 4) return start + Words({128, 64, 0x7B797B79, 0, size >> 32, size});
  return Padded(start + Words({size, 64, version == 3 ? 0x7A797A79u : 0, size, 64 + size,
                               version == 3 ? 128u : 148u}),
                64);
}

}  // namespace

std::string ImagePublicKey() { return Encoded(Integer(kModulus), 256) + Join({{65537, 5}}); }

std::string Signing::Bytes(const std::string& content) const {
  const std::string header = SignHeader(version, content.size());
  if (version < 3) return header + content + Padded(Signature(header + content), 148);

  // SHA-256 and 128 bytes of signature, over the content in two regions.
  std::string extensions = "EEEE" + Words({1, 0x0203}) + "EEEE" + Words({2, kChunk, 2});
  std::string digests;
  const std::size_t third = content.size() / 3;
  for (const auto& [offset, size] :
       {std::pair<std::size_t, std::size_t>{0, third}, {third, content.size() - third}}) {
    const std::string digest = ChainedDigest(content.substr(offset, size));
    digests += digest;
    extensions += version == 3 ? "EEEE" + Words({3, 3, offset, size})
                               : "EEEE" + Words({6, 3, 0}) + Number(offset, 8) + Number(size, 8);
    extensions += digest;
  }
  if (!sparse_data.empty()) {
    extensions += "EEEE" + Words({5, 1, 0, sparse_data.size() - 2, 1}) + sparse_data;
  }
  extensions += "EEEE" + Words({0xFFFFFFFF});
  return (for_fastboot ? Padded("BFBF", 0x4000) : "") + header + content +
         Signature(header + digests + extensions) + extensions;
}

std::string Enciphering::Bytes(std::string image) const {
  const std::size_t size = (image.size() - offset) / 16 * 16;
  CryptoPP::byte* const blocks = Data(image) + offset;
  std::string key = kImageKey;
  if (engine == 0) {
    CryptoPP::ECB_Mode<CryptoPP::AES>::Encryption(Data(key), 32).ProcessString(blocks, size);
  } else {
    key = Encoded(Integer(("0x" + key).c_str()), 16);
    std::string start = Encoded(Integer("0x0f1e2d3c4b5a69788796a5b4c3d2e1f0"), 16);
    CryptoPP::CBC_Mode<CryptoPP::AES>::Encryption chain(Data(key), 16, Data(start));
    const std::size_t piece = resets ? 16 : size;
    for (std::size_t done = 0; done < size; done += piece) {
      chain.Resynchronize(Data(start));
      chain.ProcessString(blocks + done, piece);
    }
  }
  return Padded(
             "cccc" + Padded("ACME", 36) + Words({image.size(), 128, offset, size, engine, resets}),
             128) +
         image;
}

std::string MainCode::Code() const {
  std::string code = Image(1000, 5);
  if (security_version != 0) {
    code += Padded(Padded("QBT_SEC_INFO", 16) + Words({security_version}), 80) + Words({0x2000});
  }
  code += Padded("QBT_EMI_INFO", 16) + Words({1, 11, 12, 13, 14, 15, 16});
  if (form == kNew) {
    code += Padded(Padded("QBT_ROMINFO_v0" + std::to_string(version), 16) + Padded(platform, 128) +
                       Padded(project, 66) + Number(1, 2) +
                       Words({0x000100EC, 0x00030002, 0x700000, 0x100000}),
                   328) +
            Words({flags});
  }
  return code + Image(3000, 6);
}

std::string MainCode::Tail() const {
  if (form == kNew) return Padded("QBT_BIN", 12);
  if (form == kBareTexts) return Padded(platform, 64) + Padded(project, 64);
  const std::string record = Padded("QBT_ROM_INFO_v0" + std::to_string(version), 17) +
                             Padded(platform, version == 3 ? 128 : 64) + Padded(project, 64) +
                             Join({{1, 1}, {0x00EC000100020003, 8}, {0x700000, 4}, {0x100000, 4}});
  // With a length it may begin further from the end than it is searched.
  return form == kOld ? record : Padded(record, 400) + Words({400});
}

}  // namespace simulator::chip
