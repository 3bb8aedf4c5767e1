#include "simulator/chip/files.h"

#include <random>
#include <sstream>

#include "simulator/chip/file_fields.h"

namespace simulator::chip {
namespace {

void AddPartition(std::ostream& text, int index, const Layout::Partition& partition,
                  std::uint64_t address, const std::string& storage) {
  const bool is_loader = index == 0;
  const bool is_reserved = address >> 16 == 0xFFFF;
  const bool has_file = partition.file_name != "NONE";
  text << "- partition_index: SYS" << index << '\n'
       << "  partition_name: " << partition.name << '\n'
       << "  file_name: " << partition.file_name << '\n'
       << "  is_download: " << (has_file ? "true" : "false") << '\n'
       << "  type: " << (is_loader ? "SV5_BL_BIN" : partition.type) << '\n'
       << "  linear_start_addr: 0x" << address << '\n'
       << "  physical_start_addr: 0x" << address << '\n'
       << "  partition_size: 0x" << partition.size << '\n'
       << "  region: " << (is_loader ? "EMMC_BOOT_1" : "EMMC_USER") << '\n'
       << "  storage: HW_STORAGE_" << storage << '\n'
       << "  boundary_check: true\n"
       << "  is_reserved: " << (is_reserved ? "true" : "false") << '\n'
       << "  operation_type: " << (is_loader ? "BOOTLOADERS" : "UPDATE") << '\n'
       << "  reserve: 0x00\n";
}

}  // namespace

std::string AgentFile::Bytes() const {
  constexpr std::size_t kHeader = 108;
  constexpr std::size_t kRegions = 200;
  const std::size_t record = version == 3 ? 216 : 220;

  // Before the stages goes a region that the boot ROM doesn't want.
  const std::string regions[] = {Image(16, 2), Image(first_stage, 3), Image(second_stage, 4)};
  const std::uint32_t addresses[] = {0x00200000, 0x00201000, 0x40000000};
  std::size_t offset = kHeader + record;
  std::string table;
  std::string content;
  for (int i = 0; i < 3; ++i) {
    table += Number(offset, 4) + Number(regions[i].size(), 4) + Number(addresses[i], 4) +
             Number(regions[i].size(), 4) + Number(0, 4);
    content += regions[i];
    offset += regions[i].size();
  }

  std::string chip = Number(0xDADA, 2) + Number(hw_code, 2);
  if (version != 3) chip += Number(hw_subcode, 2);
  chip += Number(hw_ver, 2) + Number(sw_ver, 2);
  return Padded("QBT_DOWNLOAD_AGENT", 32) + Padded("Simulated agent v1.0", 64) +
         Number(version, 4) + Number(magic, 4) + Number(1, 4) +  //
         Padded(chip, record - kRegions - 4) + Number(0, 2) + Number(3, 2) +
         Padded(table, kRegions) + content;
}

std::string Layout::Text() const {
  std::ostringstream text;
  text << std::hex << "- general: QBT_PLATFORM_CFG\n"
       << "  info:\n"
       << "    - config_version: V1.1.2\n"
       << "      platform: " << platform << '\n'
       << "      project: simulated\n"
       << "      storage: " << storage << '\n'
       << "      boot_channel: MSDC_0\n"
       << "      block_size: 0x20000\n"
       << "      skip_pmt_operate: " << (has_gpt || storage != "EMMC" ? "false" : "true") << '\n'
       << "      skip_write_dl_info: true\n"
       << "      type: NORMAL\n";
  AddPartition(text, 0, {"PRELOADER", preloader, 0x40000}, 0, storage);
  std::uint64_t address = first_address;
  int index = 0;
  for (const Partition& partition : partitions) {
    AddPartition(text, ++index, partition, address, storage);
    address += partition.size;
  }
  if (has_gpt) {
    AddPartition(text, ++index, {"flashinfo", "NONE", 0x1000000}, 0xFFFF0084, storage);
    AddPartition(text, ++index, {"sgpt", "NONE", 0x80000}, 0xFFFF0004, storage);
  }
  return text.str();
}

std::string Layout::ScatterText() const {
  std::ostringstream text;
  text << std::hex << "PRELOADER 0x0\n{\n}\n";
  std::uint64_t address = (12 << 20) + first_address;
  for (const Partition& partition : partitions) {
    text << partition.name << " 0x" << address << "\n{\n}\n";
    address += partition.size;
  }
  return text.str() + "__NODL_BMTPOOL 0xFFFF00a8\n{\n}\n";
}

std::string Image(std::size_t size, std::uint32_t seed) {
  std::mt19937 random(seed);
  std::string bytes(size, '\0');
  for (char& byte : bytes) byte = static_cast<char>(random());
  return bytes;
}

}  // namespace simulator::chip
