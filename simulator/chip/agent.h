// The running download agent. Its commands come in topics: a file of functions over `Agent`, with a
// table of them that is declared here and listed in agent.cpp.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "simulator/chip/target.h"

namespace simulator::chip {

// A stretch of a part of the storage.
struct Range {
  std::uint64_t part, address, size;
};

std::uint16_t Sum(std::string_view bytes);

// From its start to the host's last command. What outlasts a restart is in the hardware.
struct Agent {
  // Acknowledges, or refuses a range that isn't there.
  bool Accept(const Range& range);
  // Whether the host acknowledges. When it begins another command instead, that one comes next.
  bool HostGoesOn();
  // Writes the host's packets to the range. False when the host gives up.
  bool TakePackets(const Range& range, std::uint64_t packet_length);
  // Gives the verdict on the host's sum of what the range holds.
  void CompareSum(const Range& range, std::uint16_t sum);

  Host& host;
  Hardware& hardware;
  std::uint64_t part = EMMC_PART_USER;  // to which it was switched
  bool finished = false;
};

struct AgentCommand {
  Command command;
  void (*run)(Agent& agent);
};
using AgentTopic = std::vector<AgentCommand>;

AgentTopic SecurityCommands();  // agent_security.cpp
AgentTopic StorageCommands();   // agent_storage.cpp

}  // namespace simulator::chip
