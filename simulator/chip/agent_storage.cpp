// The agent writes, reads and erases the eMMC.
#include <algorithm>
#include <optional>

#include "simulator/chip/agent.h"
#include "simulator/chip/sparse_image.h"

namespace simulator::chip {
namespace {

// Older layouts count through all parts of the eMMC, one after the other.
Range Locate(const Agent& agent, Range range) {
  if (!agent.has_linear_addresses) return range;
  for (const auto& [part, size] : agent.hardware.options.partition_sizes) {
    range.part = part;
    if (range.address < size || part == EMMC_PART_USER) break;
    range.address -= size;
  }
  return range;
}

void WriteImage(Agent& agent) {
  agent.TakeHostInfo();
  agent.host.Take(1);  // how the sums are to be checked
  const std::uint64_t part = agent.host.Take(1);
  const std::uint64_t address = agent.host.Take(8);
  agent.has_linear_addresses = part == 255;
  const Range range = Locate(agent, {part, address, agent.host.Take(8)});
  agent.host.Take(1);  // which image
  agent.host.Take(1);  // whether it is the first or the last
  const std::uint32_t packet_length = agent.hardware.options.packet_length;
  if (!agent.host.Answer(packet_length, 4) || !agent.Accept(range)) return;
  SparseBytes& storage = agent.hardware.partitions[range.part];
  std::optional<SparseImageWriter> sparse;
  std::uint16_t received = 0;
  const auto take = [&](std::uint64_t done, const std::string& data) {
    if (done == 0 && SparseImageWriter::BeginsOne(data)) sparse.emplace(storage, range.address);
    if (!sparse) return storage.Write(range.address + done, data);
    sparse->Take(data);
    received += Sum(data);
  };
  if (!agent.TakePackets(range.size, packet_length, take)) return;
  const std::uint64_t expected = agent.host.Take(2);
  agent.CompareSum(sparse ? received : agent.SumOf(range), expected);
}

void WriteData(Agent& agent) {
  agent.TakeHostInfo();
  agent.host.Take(1);
  const std::uint64_t part = agent.host.Take(1);
  const std::uint64_t address = agent.host.Take(8);
  const Range range{part, address, agent.host.Take(8)};
  const std::uint64_t packet_length = agent.host.Take(4);
  if (agent.Accept(range)) agent.TakePackets(range, packet_length);
}

void VerifyImage(Agent& agent) {
  agent.host.Take(1);  // the storage
  agent.host.Take(1);  // the image's type
  const std::uint64_t address = agent.host.Take(8);
  const Range range = Locate(agent, {EMMC_PART_USER, address, agent.host.Take(8)});
  const std::uint64_t sum = agent.host.Take(2);
  agent.host.Take(1);
  agent.host.Take(1);
  agent.host.TakeData(16);  // its name
  if (agent.host.Answer(Join({{S_DONE, 4}, {100, 1}, {range.size, 8}})) && agent.HostGoesOn()) {
    agent.CompareSum(agent.SumOf(range), sum);
  }
}

void SwitchPartition(Agent& agent) {
  if (!agent.host.Acknowledge()) return;
  const std::uint64_t part = agent.host.Take(1);
  if (agent.Accept({part, 0, 0})) agent.part = part;
}

void ReadBack(Agent& agent) {
  agent.host.Take(1);  // the host's operating system
  const std::uint64_t part = agent.host.Take(1) == HW_STORAGE_NOR ? kNorFlash : agent.part;
  const std::uint64_t address = agent.host.Take(8);
  const Range range{part, address, agent.host.Take(8)};
  if (!agent.Accept(range)) return;
  const std::uint64_t packet_length = agent.host.Take(4);
  for (std::uint64_t done = 0; done < range.size;) {
    std::string packet = agent.hardware.partitions[part].Read(
        range.address + done, std::min(packet_length, range.size - done));
    const std::uint64_t size = packet.size();
    agent.host.Answer(packet.append(Join({{Sum(packet), 2}})), Command::kReadBackPacket);
    const std::uint8_t answer = agent.host.line().TakeByte();
    if (answer == kAck) {
      done += size;
    } else if (answer != kNack) {
      agent.host.line().PutBack(answer);
      return;
    }
  }
}

void Format(Agent& agent) {
  const bool is_nand = agent.host.Take(1) == HW_STORAGE_NAND;
  for (int i = 0; i < 2; ++i) agent.host.Take(1);  // erase flag, validation
  agent.TakeHostInfo();
  agent.host.Take(1);  // address type
  const std::uint64_t address = agent.host.Take(8);
  const Range range{agent.part, address, agent.host.Take(8)};
  if (!agent.host.Acknowledge() || !agent.Accept(range)) return;
  const auto erase = [&](std::uint64_t size) {
    Nand& nand = agent.hardware.nand;
    const std::uint64_t block = nand.geometry.block_size();
    if (is_nand) return nand.EraseLogical(address / block, size / block);
    agent.hardware.partitions[agent.part].Clear(address, size);
  };
  erase(range.size / 2);
  if (!agent.host.Answer(Join({{S_DA_IN_PROGRESS, 4}, {50, 1}})) || !agent.HostGoesOn()) return;
  erase(range.size);
  if (!agent.host.Answer(Join({{S_DONE, 4}, {100, 1}})) || !agent.HostGoesOn()) return;
  agent.host.Acknowledge();  // without statistics
  agent.host.Acknowledge();  // nothing more to do for security
}

}  // namespace

AgentTopic StorageCommands() {
  return {
      {Command::kWriteImage, WriteImage},   {Command::kWriteData, WriteData},
      {Command::kVerifyImage, VerifyImage}, {Command::kSwitchPartition, SwitchPartition},
      {Command::kReadBack, ReadBack},       {Command::kFormat, Format},
  };
}

}  // namespace simulator::chip
