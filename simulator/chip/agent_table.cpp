// The agent keeps a partition table, without looking into it.
#include "simulator/chip/agent.h"

namespace simulator::chip {
namespace {

constexpr std::uint8_t kGpt = 1;
constexpr std::size_t kPmtRecord = 96, kGptRecord = 88;

void Keep(Agent& agent, std::uint8_t kind, bool is_main, const std::string& records) {
  PartitionTable table = agent.hardware.table.Get();
  (is_main ? table.main : table.mirror) = records;
  if (is_main) {
    table.kind = kind;
    agent.hardware.options.tell("a new partition table");
  }
  agent.hardware.table.Set(table);
}

void ReadTable(Agent& agent) {
  const PartitionTable table = agent.hardware.table.Get();
  if (table.kind == 0) {
    agent.host.Answer(Refusal(S_PART_NO_VALID_TABLE));
  } else if (agent.host.Answer(table.kind, 1) && agent.host.Answer(table.main.size(), 4) &&
             agent.host.Take(1) == kAck) {
    agent.host.Answer(table.main);
    agent.host.Take(1);
  }
}

void WritePmt(Agent& agent) {
  Host& host = agent.host;
  if (!host.Acknowledge()) return;
  const std::uint64_t count = host.Take(4);
  if (!host.Acknowledge()) return;
  std::string records;
  for (std::uint64_t i = 1; i <= count; ++i) {
    records += host.TakeData(kPmtRecord);
    if (!host.Answer(i < count ? kContinue : kAck, 1)) return;
  }
  Keep(agent, kAck, host.Take(4) != 0, records);
  host.Acknowledge();
  host.Acknowledge();
}

void WriteGpt(Agent& agent) {
  Host& host = agent.host;
  if (!host.Acknowledge()) return;
  const bool is_main = host.Take(1) == 0;
  Keep(agent, kGpt, is_main, host.TakeData(host.Take(4) * kGptRecord));
  host.Acknowledge();
}

}  // namespace

AgentTopic TableCommands() {
  return {
      {Command::kReadTable, ReadTable},     {Command::kWritePmt, WritePmt},
      {Command::kReadNandTable, ReadTable}, {Command::kWriteNandPmt, WritePmt},
      {Command::kReadNorTable, ReadTable},  {Command::kWriteNorPmt, WritePmt},
      {Command::kWriteGpt, WriteGpt},
  };
}

}  // namespace simulator::chip
