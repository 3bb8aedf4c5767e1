// The files that a download needs beside its target. They fit each other and the simulated chip;
// tests take them as they are, or change a byte or a line.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

namespace simulator::chip {

// `size` bytes that differ from one image to the next.
std::string Image(std::size_t size, std::uint32_t seed = 1);

// A download-agent file with an agent for one chip. Its stages are bytes without a meaning.
struct AgentFile {
  std::uint32_t version = 4;  // 3 has no place for the chip's sub-code
  std::uint32_t magic = 0x22668899;
  std::uint16_t hw_code = 0x2690, hw_subcode = 0x8A00, hw_ver = 0xCA00, sw_ver = 0;
  std::size_t first_stage = 3000;
  std::size_t second_stage = 3 * 4096 + 100;

  std::string Bytes() const;
};

// A layout file: a boot loader, then these partitions one after the other in the user area of the
// eMMC.
struct Layout {
  struct Partition {
    std::string name;
    std::string file_name;  // "NONE" for none
    std::uint64_t size = 0;
    std::string type = "NORMAL_ROM";
  };
  std::vector<Partition> partitions = {};
  std::string platform = "QX2690";
  std::uint64_t first_address = 0x100000;
  std::string preloader = "NONE";  // its file
  // With a GPT, and 16.5 MiB that are reserved at the end. Without, the table is left alone.
  bool has_gpt = false;
  std::string storage = "EMMC";  // a "NAND" or a "NOR" gets a PMT

  std::string Text() const;  // YAML
  // The older form, which has a PMT and no file names. Its addresses count the 12 MiB before the
  // user area, too; 21 MiB are reserved.
  std::string ScatterText() const;
};

// A boot loader with its headers and its hash.
struct Preloader {
  std::uint16_t file_type = 1;  // 3 for a DSP's, 9 for an extension
  std::uint32_t file_version = 1;
  std::string more_headers = {};  // made by Header
  std::string content = Image(20000, 5);
  int emi_version = 15;
  std::vector<std::string> emi_records = {Image(176, 6), Image(176, 7)};
  // 1: the hash; 2: a signature; 3: both. The signature is the hash and zeros, which is right for a
  // key with the exponent 1.
  std::uint8_t proof = 1;

  static std::string Header(std::uint16_t type, const std::string& body);
  std::string Bytes() const;
};

struct SparseImage {
  enum Kind : std::uint16_t { kData = 0xCAC1, kFill, kGap };
  struct Chunk {
    std::uint16_t kind;
    std::uint32_t blocks;
    std::string bytes = {};  // all of them, or the four to fill with
  };
  std::vector<Chunk> chunks;
  std::uint32_t block_size = 4096;
  bool is_aligned = false;  // its headers are four bytes longer

  std::string Bytes() const;
  std::string Expanded() const;  // with zeros in the gaps
};

// One file with a layout and its images.
struct Package {
  struct Block {
    std::uint64_t address;
    std::string bytes;  // whole sectors
  };
  struct Partition {
    std::string name;
    std::uint64_t size;
    std::vector<Block> blocks;  // one without bytes for a partition without an image
    bool is_super = false;
  };
  std::string preloader;
  std::vector<Partition> partitions;
  bool is_combo = true;  // its addresses are those of the user area
  std::uint32_t user_area_base = 0;

  std::string Bytes() const;
};

}  // namespace simulator::chip
