// The agent takes boot loaders, and puts them into the first boot part.
#include "simulator/chip/agent.h"

namespace simulator::chip {
namespace {

// Empty for a boot loader that the host doesn't have.
Range TakeProfile(Host& host) {
  if (host.Take(1) != kAck) return {};
  host.Take(1);  // the storage
  host.Take(2);  // the kind of boot loader
  const std::uint64_t address = host.Take(4);
  // Its boundary, attributes and largest size; whether and where it is bound to the chip.
  for (const int size : {4, 4, 4, 1, 4, 4}) host.Take(size);
  const Range range{EMMC_PART_BOOT1, address, host.Take(4)};
  host.Take(1);  // reserved blocks
  host.Take(1);  // alignment
  return range;
}

void WriteBootLoaders(Agent& agent) {
  Host& host = agent.host;
  if (!host.Acknowledge()) return;
  host.TakeData(host.Take(4));  // the hash of their key
  if (!host.Answer(S_DONE, 4)) return;
  const std::uint64_t packet_length = host.Take(4);
  host.Take(1);  // the storage
  const bool is_blank = agent.SumOf({EMMC_PART_BOOT1, 0, 64}) == 0;
  if (!host.Acknowledge() || !host.Answer(is_blank ? kAck : kContinue, 1)) return;

  std::vector<Range> loaders;
  for (std::uint64_t left = host.Take(4); left > 0; --left) {
    loaders.push_back(TakeProfile(host));
    if (loaders.back().size != 0 && !agent.Accept(loaders.back())) return;
  }
  if (!host.Acknowledge()) return;
  for (const Range& range : loaders) {
    if (!agent.TakePackets(range, packet_length)) return;
  }
  host.Acknowledge();
}

}  // namespace

AgentTopic BootLoaderCommands() { return {{Command::kWriteBootLoaders, WriteBootLoaders}}; }

}  // namespace simulator::chip
