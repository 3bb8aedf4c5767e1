// Boot loaders, sparse images and packages.
#include <cryptopp/sha.h>

#include "simulator/chip/file_fields.h"
#include "simulator/chip/files.h"

namespace simulator::chip {
namespace {

constexpr std::size_t kSector = 512;

std::string Sha256(const std::string& bytes) {
  std::string digest(CryptoPP::SHA256::DIGESTSIZE, '\0');
  CryptoPP::SHA256().CalculateDigest(reinterpret_cast<CryptoPP::byte*>(digest.data()),
                                     reinterpret_cast<const CryptoPP::byte*>(bytes.data()),
                                     bytes.size());
  return digest;
}

std::string ContentRecord(const std::string& name, std::uint32_t type, std::uint64_t address,
                          std::uint64_t size, std::size_t blocks) {
  return Padded("", 12) + Number(type, 4) + Padded(name + ".img", 240) + Padded(name, 32) +
         Number(address, 8) + Number(size, 8) + Number(0, 4) + Number(blocks, 4) + Padded("", 8);
}

}  // namespace

std::string Preloader::Header(std::uint16_t type, const std::string& body) {
  return "MMM\x01" + Number(8 + body.size(), 2) + Number(type, 2) + body;
}

std::string Preloader::Bytes() const {
  std::string settings = "QBT_BLOADER_INFO_v" + std::to_string(emi_version);
  settings = Padded(settings, 108) + Number(emi_records.size(), 4);
  for (const std::string& record : emi_records) settings += record;
  const std::string body = content + settings + Number(settings.size(), 4);

  const std::string headers = Header(1, Number(1, 4)) + more_headers;
  const std::size_t content_offset = 56 + headers.size();
  const std::size_t proof_size = proof == 1 ? 32 : proof == 2 ? 128 : 4 + 32 + 128;
  const std::string bytes =
      Header(0, Padded("FILE_INFO", 12) + Number(file_version, 4) + Number(file_type, 2) +
                    Number(5, 1) + Number(proof, 1) + Number(0x00200000, 4) +
                    Number(content_offset + body.size() + proof_size, 4) + Number(0x40000, 4) +
                    Number(content_offset, 4) + Number(proof_size, 4) + Padded("", 8)) +
      headers + body;
  const std::string hash = Sha256(bytes);
  return bytes + Padded(proof == 3 ? Padded("", 4) + hash + hash : hash, proof_size);
}

std::string SparseImage::Bytes() const {
  const std::size_t more = is_aligned ? 4 : 0;
  std::string bytes;
  std::uint64_t blocks = 0;
  for (const Chunk& chunk : chunks) {
    bytes += Number(chunk.kind, 4) + Number(chunk.blocks, 4) +
             Number(12 + more + chunk.bytes.size(), 4) + Padded("", more) + chunk.bytes;
    blocks += chunk.blocks;
  }
  return Number(0xED26FF3A, 4) + Number(1, 4) + Number(28 + more, 2) + Number(12 + more, 2) +
         Number(block_size, 4) + Number(blocks, 4) + Number(chunks.size(), 4) +
         Padded("", 4 + more) + bytes;
}

std::string SparseImage::Expanded() const {
  std::string bytes;
  for (const Chunk& chunk : chunks) {
    const std::size_t end = bytes.size() + std::size_t{chunk.blocks} * block_size;
    while (!chunk.bytes.empty() && bytes.size() < end) bytes += chunk.bytes;
    bytes.resize(end);
  }
  return bytes;
}

std::string Package::Bytes() const {
  constexpr std::uint32_t kNoImage = 6;
  constexpr std::size_t kPreloaderSize = 0x40000;
  std::string data = Padded("", 0x800) + Padded(preloader, kPreloaderSize);
  std::string supers = Padded("", 16);
  std::string contents = ContentRecord("preloader", 0, 0, kPreloaderSize, 0);
  for (const auto& [name, size, blocks, is_super] : partitions) {
    if (blocks.front().bytes.empty()) {
      contents += ContentRecord(name, kNoImage, blocks.front().address, size, 0);
      continue;
    }
    contents += ContentRecord(name, 0, 0, size, is_super ? blocks.size() : 0);
    for (const Block& block : blocks) {
      supers += Number(block.address / kSector, 4) + Number(data.size() / kSector, 4) +
                Number(block.bytes.size() / kSector, 4) + Number(0, 4);
      data += block.bytes;
    }
  }
  const std::string section = Padded("", 0x28) + Number(partitions.size() + 1, 4) +
                              Number(0x100, 4) + Number(1, 4) + Number(user_area_base, 4) +
                              Padded("QX2690", 16) + "EMMC";
  const std::string head = Padded(Number(0, 4) + Number(is_combo ? 0xFFFFFFFF : 0, 4), 0x2010) +
                           supers + std::string(16, '\xFF');
  return Padded(Padded(head, 0x80000) + Padded(section, 0x100) + contents, 0x100000) + data;
}

}  // namespace simulator::chip
