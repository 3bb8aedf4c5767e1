// The agent's start: what it finds, its second stage, and its report.
#include <algorithm>

#include "simulator/chip/target.h"

namespace simulator::chip {
namespace {

constexpr std::uint64_t kMegabyte = 1 << 20;
const std::string kEmmcIdentity = "an eMMC of 8 GiB";

std::string NandStatus(const Options& options) {
  const std::uint32_t status = options.nand_ids.empty() ? S_DA_NAND_FLASH_NOT_FOUND : S_DONE;
  return Join({{status, 4}});
}

std::string NandIds(const Options& options) {
  std::string ids = Join({{options.nand_ids.size(), 2}});
  for (const std::uint16_t id : options.nand_ids) ids += Join({{id, 2}});
  return ids;
}

// What the first stage finds.
std::string FirstReport(const Options& options) {
  return NandStatus(options) + NandIds(options) + Join({{options.emmc_status, 4}}) + kEmmcIdentity;
}

std::string Zeros(std::size_t count) { return std::string(count, '\0'); }

// The agents of the oldest chips have one stage, and know nothing of the storage at first.
bool IsFirstGeneration(const Options& options) {
  return options.hw_code == 0x2610 || options.hw_code == 0x2630 || options.hw_code == 0x2640;
}

bool IsOlder(const Options& options) {
  return IsFirstGeneration(options) || options.hw_code == 0x2670 || options.hw_code == 0x2680;
}

// None of the host's entries describes a NAND that it has.
void SearchNandTable(Host& host) {
  constexpr std::size_t kEntrySize = 1000;
  host.Answer(Join({{kAck, 1}, {kEntrySize, 4}}));
  const std::uint64_t count = host.Take(4);
  host.Acknowledge();
  for (std::uint64_t i = 0; i < count; ++i) {
    host.TakeData(kEntrySize);
    host.Answer(kContinue, 1);
  }
}

std::string NorReport(const Options& options) {
  if (options.nor_blocks.empty()) return Join({{S_DA_NOR_FLASH_NOT_FOUND, 4}}) + Zeros(24);
  return Join({{S_DONE, 4}, {0, 4}, {options.partition_sizes.at(kNorFlash), 4}}) + Zeros(16);
}

std::string NandReport(const Options& options) {
  const NandGeometry nand = options.nand_ids.empty() ? NandGeometry{0, 0, 0, 0} : options.nand;
  return NandStatus(options) +
         Join({{0, 3}, {nand.blocks * nand.block_size(), IsOlder(options) ? 4 : 8}}) +
         NandIds(options) +
         Join({{nand.page_size, 2}, {nand.spare_size, 2}, {nand.pages_per_block, 2}, {0, 3}});
}

// What the second stage finds.
std::string Report(const Options& options) {
  std::string report = NorReport(options) + NandReport(options);
  report += Join({{options.emmc_status, 4}});
  for (std::uint32_t part = EMMC_PART_BOOT1; part <= EMMC_PART_USER; ++part) {
    const auto size = options.partition_sizes.find(part);
    report += Join({{size == options.partition_sizes.end() ? 0 : size->second, 8}});
  }
  report += kEmmcIdentity + Join({{1, 8}});

  report += Join({{S_DA_SDMMC_FLASH_NOT_FOUND, 4}}) + Zeros(24);
  report += Join({{options.sram_status, 4}, {0x20000, 4}});
  report += Join({{S_DONE, 4}, {HW_RAM_DRAM, 1}, {0, 1}, {512 * kMegabyte, 8}});
  return report + "a random number.";
}

// Without DRAM the second stage has no room: the agent gets no further.
void AskForDram(Host& host, Hardware& hardware) {
  const Options& options = hardware.options;
  host.Answer(Join({{options.emmc_status, 4}}) + kEmmcIdentity + NandStatus(options) +
              NandIds(options));
  const bool is_asked = host.line().TakeByte() == 0xE8;
  host.Begin(Command::kEnableDram);
  if (!is_asked || !EnableDram(host, hardware)) host.line().Ignore();
  host.Begin(Command::kSecondStage);
}

void TakeSecondStage(Host& host, Hardware& hardware) {
  if (IsOlder(hardware.options)) host.Take(4);  // a flag about the layout
  host.Answer(!hardware.options.dram.is_up, 4);
  if (!hardware.options.dram.is_up) AskForDram(host, hardware);
  if (hardware.options.hw_code == 0x2680) host.Answer(Zeros(20));  // its memory's calibration
  const std::uint64_t address = host.Take(4);
  const std::uint64_t size = host.Take(4);
  const std::uint64_t packet_length = std::max<std::uint64_t>(host.Take(4), 1);
  host.Acknowledge();
  for (std::uint64_t done = 0; done <= size; done += packet_length) {
    // The last packet may be empty.
    hardware.memory.Write(address + done, host.TakeData(std::min(packet_length, size - done)));
    host.Acknowledge();
  }
  host.Answer(0x78, 1);
  host.TakeData(1);
}

}  // namespace

void StartAgent(Host& host, Hardware& hardware) {
  host.Begin(Command::kAgentStart);
  host.Answer(0xC0, 1);
  if (!IsFirstGeneration(hardware.options)) {
    host.Answer(FirstReport(hardware.options));
    host.TakeData(1);
  }
  host.Answer(Join({{3, 1}, {2, 1}, {0, 1}}));  // the agent's version
  // The versions of boot ROM and loader; chip selects of NOR and NAND and the timing of the NAND;
  // its bad blocks; charging, reset key, clock and boot channel.
  for (const int size : {1, 1, 1, 1, 1, 4, 1, 4, 1, 1, 1, 1}) host.Take(size);

  host.Begin(Command::kSecondStage);
  IsFirstGeneration(hardware.options) ? SearchNandTable(host) : TakeSecondStage(host, hardware);

  host.Begin(Command::kReport);
  host.Answer(Report(hardware.options));
  host.Answer(Join({{kAck, 1}, {S_DONE, 4}, {0, 4}}));  // security, download status, boot style
  host.Answer(0xC1, 1);                                 // the chip is genuine
}

}  // namespace simulator::chip
