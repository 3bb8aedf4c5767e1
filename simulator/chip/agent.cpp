#include "simulator/chip/agent.h"

#include <algorithm>
#include <map>

namespace simulator::chip {
namespace {

void GetDspVersion(Agent& agent) { agent.host.Answer(Join({{kAck, 1}, {0, 2}})); }

void GetUsbSpeed(Agent& agent) { agent.host.Answer(Join({{kAck, 1}, {USB_HIGH_SPEED, 1}})); }

void Loopback(Agent& agent) {
  const std::uint64_t directions = agent.host.Take(1);
  const std::uint64_t size = agent.host.Take(4);
  agent.host.Acknowledge();
  std::string data(size, '\0');
  if (directions & 2) data = agent.host.TakeData(size);
  if (directions & 1) agent.host.Answer(data);
  for (int i = 0; i < 3; ++i) agent.host.Acknowledge();
}

void Finish(Agent& agent) {
  agent.host.Acknowledge();
  agent.host.Take(4);  // what becomes of USB and the power key
  agent.host.Acknowledge();
  agent.finished = true;
}

AgentTopic SessionCommands() {
  return {
      {Command::kGetDspVersion, GetDspVersion},
      {Command::kGetUsbSpeed, GetUsbSpeed},
      {Command::kLoopback, Loopback},
      {Command::kFinish, Finish},
  };
}

constexpr AgentTopic (*kTopics[])() = {
    BootLoaderCommands, DramCommands,    LinkCommands,     MemoryTestCommands, NandCommands,
    NorCommands,        QueryCommands,   RegisterCommands, SecureAreaCommands, SecurityCommands,
    SessionCommands,    StorageCommands, TableCommands,
};

}  // namespace

std::uint16_t Sum(std::string_view bytes) {
  std::uint16_t sum = 0;
  for (const char byte : bytes) sum += static_cast<std::uint8_t>(byte);
  return sum;
}

bool Agent::Accept(const Range& range) {
  const auto size = hardware.options.partition_sizes.find(range.part);
  if (size != hardware.options.partition_sizes.end() && range.address <= size->second &&
      range.size <= size->second - range.address) {
    return host.Acknowledge();
  }
  host.Answer(Refusal(S_DA_INVALID_RANGE));
  return false;
}

bool Agent::HostGoesOn() {
  const std::uint8_t byte = host.line().TakeByte();
  if (byte != kAck && byte != kStop) host.line().PutBack(byte);
  return byte == kAck;
}

bool Agent::TakePackets(const Range& range, std::uint64_t packet_length) {
  return TakePackets(range.size, packet_length, [&](std::uint64_t done, const std::string& data) {
    hardware.partitions[range.part].Write(range.address + done, data);
  });
}

bool Agent::TakePackets(std::uint64_t size, std::uint64_t packet_length,
                        const std::function<void(std::uint64_t, const std::string&)>& take) {
  for (std::uint64_t done = 0; done < size;) {
    if (!HostGoesOn()) return false;
    const std::string data = host.TakeData(std::min(packet_length, size - done));
    const std::string sum = host.TakeData(2);
    if (sum != Join({{Sum(data), 2}})) {
      host.Answer(Refusal(S_DA_UART_DATA_CKSUM_ERROR), Command::kPacket);
      continue;
    }
    take(done, data);
    if (host.Answer(Join({{kContinue, 1}}), Command::kPacket)) done += data.size();
  }
  return true;
}

std::uint16_t Agent::SumOf(const Range& range) {
  constexpr std::uint64_t kPiece = 1 << 20;
  std::uint16_t sum = 0;
  for (std::uint64_t done = 0; done < range.size; done += kPiece) {
    sum += Sum(hardware.partitions[range.part].Read(range.address + done,
                                                    std::min(kPiece, range.size - done)));
  }
  return sum;
}

void Agent::CompareSum(std::uint16_t found, std::uint64_t expected) {
  if (found == expected) {
    host.Acknowledge();
  } else {
    host.Answer(Join({{kNack, 1}, {found, 2}}));
  }
}

void RunAgent(Host& host, Hardware& hardware) {
  std::map<Command, void (*)(Agent&)> commands;
  for (const auto topic : kTopics) {
    for (const AgentCommand& row : topic()) commands.emplace(row.command, row.run);
  }
  for (Agent agent{host, hardware}; !agent.finished;) {
    const auto found =
        commands.find(Command{static_cast<std::uint16_t>(0x100 | host.line().TakeByte())});
    if (found == commands.end()) continue;
    host.Begin(found->first);
    found->second(agent);
  }
}

}  // namespace simulator::chip
