// The agent writes a NOR flash, whose blocks are erased whole.
#include <algorithm>
#include <numeric>

#include "simulator/chip/agent.h"

namespace simulator::chip {
namespace {

constexpr std::uint64_t kImagePacket = 1024;

// Where each block begins, and last where the flash ends.
std::vector<std::uint64_t> Bounds(const Agent& agent) {
  const std::vector<std::uint64_t>& sizes = agent.hardware.options.nor_blocks;
  std::vector<std::uint64_t> bounds = {0};
  std::partial_sum(sizes.begin(), sizes.end(), std::back_inserter(bounds));
  return bounds;
}

void Tell(Agent& agent, std::uint64_t value, bool is_there) {
  agent.host.Answer(value, 4);
  agent.host.Answer(is_there ? kAck : kNack, 1);
}

void BlockToAddress(Agent& agent) {
  const std::vector<std::uint64_t> bounds = Bounds(agent);
  const std::uint64_t block = agent.host.Take(4);
  Tell(agent, block < bounds.size() ? bounds[block] : 0, block < bounds.size());
}

void AddressToBlock(Agent& agent) {
  const std::vector<std::uint64_t> bounds = Bounds(agent);
  const auto next = std::ranges::upper_bound(bounds, agent.host.Take(4));
  Tell(agent, next - bounds.begin() - 1, next != bounds.end());
}

Range TakeRange(Agent& agent) { return {kNorFlash, agent.host.Take(4), agent.host.Take(4)}; }

bool Write(Agent& agent, const Range& range, std::uint64_t packet_length) {
  if (!agent.Accept(range)) return false;
  const std::vector<std::uint64_t> bounds = Bounds(agent);
  SparseBytes& flash = agent.hardware.partitions[kNorFlash];
  std::uint64_t erased = *(std::ranges::upper_bound(bounds, range.address) - 1);
  const auto erase_until = [&](std::uint64_t end) {
    while (erased < end) {
      const std::uint64_t next = *std::ranges::upper_bound(bounds, erased);
      flash.Write(erased, std::string(next - erased, '\xFF'));
      erased = next;
    }
  };
  erase_until(range.address + 1);  // the first block before the data come, each other when it's due
  const auto take = [&](std::uint64_t done, const std::string& data) {
    erase_until(range.address + done + data.size());
    flash.Write(range.address + done, data);
  };
  return agent.TakePackets(range.size, packet_length, take);
}

void WriteData(Agent& agent) {
  const Range range = TakeRange(agent);
  Write(agent, range, agent.host.Take(4));
}

void WriteImage(Agent& agent) {
  const Range range = TakeRange(agent);
  if (Write(agent, range, kImagePacket)) agent.CompareSum(agent.SumOf(range), agent.host.Take(2));
}

}  // namespace

AgentTopic NorCommands() {
  return {
      {Command::kNorBlockToAddress, BlockToAddress},
      {Command::kNorAddressToBlock, AddressToBlock},
      {Command::kWriteNorData, WriteData},
      {Command::kWriteNorImage, WriteImage},
  };
}

}  // namespace simulator::chip
