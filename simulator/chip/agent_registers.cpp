// The agent reads and writes the registers that the boot ROM has reached before it.
#include "simulator/chip/agent.h"

namespace simulator::chip {
namespace {

// The bus has its numbers least significant byte first, the power-management chip as on the wire.

template <int width>
void WriteRegister(Agent& agent) {
  const std::uint64_t address = agent.host.Take(4);
  const std::uint64_t value = agent.host.Take(width);
  if (width != 4 || !agent.hardware.fuses.Write(address, value)) {
    agent.hardware.memory.Write(address, Reversed(Join({{value, width}})));
  }
  agent.host.Acknowledge();
}

template <int width>
void ReadRegister(Agent& agent) {
  const std::uint64_t address = agent.host.Take(4);
  agent.hardware.fuses.BeforeRead(address);
  agent.host.Answer(Reversed(agent.hardware.memory.Read(address, width)));
  agent.host.Acknowledge();
}

template <int width>
void WritePower(Agent& agent) {
  const std::uint64_t address = agent.host.Take(width);
  agent.hardware.pmic.Write(address, Join({{agent.host.Take(width), width}}));
  agent.host.Acknowledge();
}

// The answer has 16 bits for either width.
template <int width>
void ReadPower(Agent& agent) {
  const std::string value = agent.hardware.pmic.Read(agent.host.Take(width), width);
  agent.host.Answer(std::string(2 - width, '\xEE') + value);
  agent.host.Acknowledge();
}

}  // namespace

AgentTopic RegisterCommands() {
  return {
      {Command::kWriteRegister16, WriteRegister<2>}, {Command::kReadRegister16, ReadRegister<2>},
      {Command::kWriteRegister32, WriteRegister<4>}, {Command::kReadRegister32, ReadRegister<4>},
      {Command::kWritePower16, WritePower<2>},       {Command::kReadPower16, ReadPower<2>},
      {Command::kWritePower8, WritePower<1>},        {Command::kReadPower8, ReadPower<1>},
  };
}

}  // namespace simulator::chip
