#include <algorithm>
#include <array>
#include <iterator>
#include <utility>

#include "simulator/chip/target.h"

namespace simulator::chip {
namespace {

constexpr std::uint64_t kMegabyte = 1 << 20;

std::uint16_t Sum(std::string_view bytes) {
  std::uint16_t sum = 0;
  for (const char byte : bytes) sum += static_cast<std::uint8_t>(byte);
  return sum;
}

class Agent {
 public:
  Agent(Host& host, Hardware& hardware) : host_(host), hardware_(hardware) {}

  void Run();

 private:
  struct Row {
    Command command;
    void (Agent::*run)();
  };
  static const Row kRows[];

  // A stretch of a partition. The agent refuses those that aren't there.
  struct Range {
    std::uint64_t part, address, size;
  };
  bool Accept(const Range& range);
  std::uint16_t SumOf(const Range& range);
  void CompareSum(const Range& range, std::uint16_t sum);
  bool TakePackets(const Range& range, std::uint64_t packet_length);
  bool HostGoesOn();

  void SwitchPartition();
  void WriteImage();
  void WriteData();
  void VerifyImage();
  void ReadBack();
  void Format();
  void Finish();

  void CheckSecurity() {
    host_.Take(4);  // the security word
    host_.Answer(S_SECURITY_SECURE_USB_DL_DISABLED, 4);
    host_.Answer(std::string(256 + 5 + 16, '\0'));  // a key, and the project's name
  }
  void UpdateRomInfo() {
    host_.Acknowledge();
    host_.Acknowledge();
  }
  void CheckSecurityInfo() {
    host_.TakeData(host_.Take(4));
    host_.Acknowledge();
  }
  void GetCustomerName() {
    std::string name = hardware_.options.customer_name;
    name.resize(32);
    host_.Answer(name);
  }
  void GetDspVersion() { host_.Answer(Join({{kAck, 1}, {0, 2}})); }
  void ReadBadBlocks() {
    host_.Answer(Join({{kAck, 1}, {0, 1}}));
    HostGoesOn();
  }
  void RemarkBadBlocks() { host_.Answer(kNack, 1); }  // there is no NAND
  void GetUsbSpeed() { host_.Answer(Join({{kAck, 1}, {USB_HIGH_SPEED, 1}})); }
  void Loopback();

  Host& host_;
  Hardware& hardware_;
  std::uint64_t part_ = EMMC_PART_USER;
  bool finished_ = false;
};

const Agent::Row Agent::kRows[] = {
    {Command::kGetDspVersion, &Agent::GetDspVersion},
    {Command::kCheckSecurityInfo, &Agent::CheckSecurityInfo},
    {Command::kCheckSecurity, &Agent::CheckSecurity},
    {Command::kUpdateRomInfo, &Agent::UpdateRomInfo},
    {Command::kGetCustomerName, &Agent::GetCustomerName},
    {Command::kWriteImage, &Agent::WriteImage},
    {Command::kWriteData, &Agent::WriteData},
    {Command::kVerifyImage, &Agent::VerifyImage},
    {Command::kSwitchPartition, &Agent::SwitchPartition},
    {Command::kReadBack, &Agent::ReadBack},
    {Command::kFormat, &Agent::Format},
    {Command::kReadBadBlocks, &Agent::ReadBadBlocks},
    {Command::kRemarkBadBlocks, &Agent::RemarkBadBlocks},
    {Command::kGetUsbSpeed, &Agent::GetUsbSpeed},
    {Command::kLoopback, &Agent::Loopback},
    {Command::kFinish, &Agent::Finish},
};

void Agent::Run() {
  while (!finished_) {
    const Command command{static_cast<std::uint16_t>(0x100 | host_.line().TakeByte())};
    const auto row = std::find_if(std::begin(kRows), std::end(kRows),
                                  [&](const Row& row) { return row.command == command; });
    if (row == std::end(kRows)) continue;
    host_.Begin(command);
    (this->*row->run)();
  }
}

bool Agent::Accept(const Range& range) {
  const auto size = hardware_.options.partition_sizes.find(range.part);
  if (size != hardware_.options.partition_sizes.end() && range.address <= size->second &&
      range.size <= size->second - range.address) {
    return host_.Acknowledge();
  }
  host_.Answer(Refusal(S_DA_INVALID_RANGE));
  return false;
}

// Whether the host acknowledges. When it begins another command instead, that one comes next.
bool Agent::HostGoesOn() {
  const std::uint8_t byte = host_.line().TakeByte();
  if (byte != kAck && byte != kStop) host_.line().PutBack(byte);
  return byte == kAck;
}

bool Agent::TakePackets(const Range& range, std::uint64_t packet_length) {
  SparseBytes& storage = hardware_.partitions[range.part];
  for (std::uint64_t done = 0; done < range.size;) {
    if (!HostGoesOn()) return false;
    const std::string data = host_.TakeData(std::min(packet_length, range.size - done));
    const std::string sum = host_.TakeData(2);
    if (sum != Join({{Sum(data), 2}})) {
      host_.Answer(Refusal(S_DA_UART_DATA_CKSUM_ERROR), Command::kPacket);
      continue;
    }
    storage.Write(range.address + done, data);
    if (host_.Answer(Join({{kContinue, 1}}), Command::kPacket)) done += data.size();
  }
  return true;
}

std::uint16_t Agent::SumOf(const Range& range) {
  std::uint16_t sum = 0;
  for (std::uint64_t done = 0; done < range.size; done += kMegabyte) {
    sum += Sum(hardware_.partitions[range.part].Read(range.address + done,
                                                     std::min(kMegabyte, range.size - done)));
  }
  return sum;
}

void Agent::CompareSum(const Range& range, std::uint16_t sum) {
  const std::uint16_t found = SumOf(range);
  if (found == sum) {
    host_.Acknowledge();
  } else {
    host_.Answer(Join({{kNack, 1}, {found, 2}}));
  }
}

void Agent::WriteImage() {
  host_.Take(1);  // how the sums are to be checked
  const std::uint64_t part = host_.Take(1);
  const std::uint64_t address = host_.Take(8);
  const Range range{part, address, host_.Take(8)};
  host_.Take(1);  // which image
  host_.Take(1);  // whether it is the first or the last
  const std::uint32_t packet_length = hardware_.options.packet_length;
  if (!host_.Answer(packet_length, 4) || !Accept(range)) return;
  if (TakePackets(range, packet_length)) CompareSum(range, host_.Take(2));
}

void Agent::WriteData() {
  host_.Take(1);
  const std::uint64_t part = host_.Take(1);
  const std::uint64_t address = host_.Take(8);
  const Range range{part, address, host_.Take(8)};
  const std::uint64_t packet_length = host_.Take(4);
  if (Accept(range)) TakePackets(range, packet_length);
}

void Agent::VerifyImage() {
  host_.Take(1);  // the storage
  host_.Take(1);  // the image's type
  const std::uint64_t address = host_.Take(8);
  const Range range{EMMC_PART_USER, address, host_.Take(8)};
  const std::uint64_t sum = host_.Take(2);
  host_.Take(1);
  host_.Take(1);
  host_.TakeData(16);  // its name
  if (host_.Answer(Join({{S_DONE, 4}, {100, 1}, {range.size, 8}})) && HostGoesOn()) {
    CompareSum(range, static_cast<std::uint16_t>(sum));
  }
}

void Agent::SwitchPartition() {
  if (!host_.Acknowledge()) return;
  const std::uint64_t part = host_.Take(1);
  if (Accept({part, 0, 0})) part_ = part;
}

void Agent::ReadBack() {
  host_.Take(1);  // the host's operating system
  host_.Take(1);  // the storage
  const std::uint64_t address = host_.Take(8);
  const Range range{part_, address, host_.Take(8)};
  if (!Accept(range)) return;
  const std::uint64_t packet_length = host_.Take(4);
  for (std::uint64_t done = 0; done < range.size;) {
    std::string packet = hardware_.partitions[part_].Read(
        range.address + done, std::min(packet_length, range.size - done));
    const std::uint64_t size = packet.size();
    host_.Answer(packet.append(Join({{Sum(packet), 2}})), Command::kReadBackPacket);
    const std::uint8_t answer = host_.line().TakeByte();
    if (answer == kAck) {
      done += size;
    } else if (answer != kNack) {
      host_.line().PutBack(answer);
      return;
    }
  }
}

void Agent::Format() {
  for (int i = 0; i < 4; ++i) host_.Take(1);  // storage, erase flag, validation, address type
  const std::uint64_t address = host_.Take(8);
  const Range range{part_, address, host_.Take(8)};
  if (!host_.Acknowledge() || !Accept(range)) return;
  SparseBytes& storage = hardware_.partitions[part_];
  storage.Clear(range.address, range.size / 2);
  if (!host_.Answer(Join({{S_DA_IN_PROGRESS, 4}, {50, 1}})) || !HostGoesOn()) return;
  storage.Clear(range.address, range.size);
  if (!host_.Answer(Join({{S_DONE, 4}, {100, 1}})) || !HostGoesOn()) return;
  host_.Acknowledge();  // without statistics
  host_.Acknowledge();  // nothing more to do for security
}

void Agent::Loopback() {
  const std::uint64_t directions = host_.Take(1);
  const std::uint64_t size = host_.Take(4);
  host_.Acknowledge();
  std::string data(size, '\0');
  if (directions & 2) data = host_.TakeData(size);
  if (directions & 1) host_.Answer(data);
  for (int i = 0; i < 3; ++i) host_.Acknowledge();
}

void Agent::Finish() {
  host_.Acknowledge();
  host_.Take(4);  // what becomes of USB and the power key
  host_.Acknowledge();
  finished_ = true;
}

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

// What the second stage finds.
std::string Report(const Options& options) {
  std::string report = Join({{S_DA_NOR_FLASH_NOT_FOUND, 4}}) + Zeros(24);

  report += NandStatus(options) + Zeros(11) + NandIds(options) + Zeros(9);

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

}  // namespace

void StartAgent(Host& host, Hardware& hardware) {
  host.Begin(Command::kAgentStart);
  host.Answer(0xC0, 1);
  host.Answer(FirstReport(hardware.options));
  host.TakeData(1);
  host.Answer(Join({{3, 1}, {2, 1}, {0, 1}}));  // the agent's version
  // The versions of boot ROM and loader; chip selects of NOR and NAND and the timing of the NAND;
  // its bad blocks; charging, reset key, clock and boot channel.
  for (const int size : {1, 1, 1, 1, 1, 4, 1, 4, 1, 1, 1, 1}) host.Take(size);

  host.Begin(Command::kSecondStage);
  host.Answer(0, 4);  // the DRAM is ready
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

  host.Begin(Command::kReport);
  host.Answer(Report(hardware.options));
  host.Answer(Join({{kAck, 1}, {S_DONE, 4}, {0, 4}}));  // security, download status, boot style
  host.Answer(0xC1, 1);                                 // the chip is genuine
}

void RunAgent(Host& host, Hardware& hardware) { Agent(host, hardware).Run(); }

}  // namespace simulator::chip
