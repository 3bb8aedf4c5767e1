// The files that a download needs beside its target. They fit each other and the simulated chip;
// tests take them as they are, or change a byte or a line.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

namespace simulator::chip {

// A download-agent file with an agent for one chip. Its stages are bytes without a meaning.
struct AgentFile {
  std::uint32_t version = 4;  // 3 has no place for the chip's sub-code
  std::uint32_t magic = 0x22668899;
  std::uint16_t hw_code = 0x2690, hw_subcode = 0x8A00, hw_ver = 0xCA00, sw_ver = 0;
  std::size_t first_stage = 3000;
  std::size_t second_stage = 3 * 4096 + 100;

  std::string Bytes() const;
};

// A layout file: a boot loader without an image, then these partitions one after the other in the
// user area of the eMMC.
struct Layout {
  struct Partition {
    std::string name;
    std::string file_name;  // "NONE" for none
    std::uint64_t size = 0;
  };
  std::vector<Partition> partitions = {};
  std::string platform = "QX2690";
  std::uint64_t first_address = 0x100000;

  std::string Text() const;
};

// `size` bytes that differ from one image to the next.
std::string Image(std::size_t size, std::uint32_t seed = 1);

}  // namespace simulator::chip
