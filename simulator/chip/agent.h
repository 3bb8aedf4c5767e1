// The running download agent. Its commands come in topics: a file of functions over `Agent`, with a
// table of them that is declared here and listed in agent.cpp.
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

#include "simulator/chip/target.h"

namespace simulator::chip {

// A stretch of a part of the storage.
struct Range {
  std::uint64_t part, address, size;
};

struct NandImage {
  std::uint64_t type, address, size;
};

std::uint16_t Sum(std::string_view bytes);

// From its start to the host's last command. What outlasts a restart is in the hardware.
struct Agent {
  // Acknowledges, or refuses a range that isn't there.
  bool Accept(const Range& range);
  // Whether the host acknowledges. When it begins another command instead, that one comes next.
  bool HostGoesOn();
  // Behind some commands one chip wants the host's time and address.
  void TakeHostInfo() {
    if (hardware.options.hw_code == 0x2680) host.TakeData(16);
  }
  // Writes the host's packets to the range. False when the host gives up.
  bool TakePackets(const Range& range, std::uint64_t packet_length);
  // The same for bytes that go elsewhere. `done` of them came before the packet.
  bool TakePackets(std::uint64_t size, std::uint64_t packet_length,
                   const std::function<void(std::uint64_t done, const std::string& data)>& take);
  // The sum of what the range holds, and the verdict on the host's.
  std::uint16_t SumOf(const Range& range);
  void CompareSum(std::uint16_t found, std::uint64_t expected);

  Host& host;
  Hardware& hardware;
  std::uint64_t part = EMMC_PART_USER;      // to which it was switched
  bool has_linear_addresses = false;        // the last image had one
  std::vector<NandImage> nand_images = {};  // the enabled ones of the last list
  bool finished = false;
};

struct AgentCommand {
  Command command;
  void (*run)(Agent& agent);
};
using AgentTopic = std::vector<AgentCommand>;

AgentTopic BootLoaderCommands();  // agent_boot_loaders.cpp
AgentTopic DramCommands();        // agent_dram.cpp
AgentTopic LinkCommands();        // agent_link.cpp
AgentTopic MemoryTestCommands();  // agent_memory_test.cpp
AgentTopic NandCommands();        // agent_nand.cpp
AgentTopic NorCommands();         // agent_nor.cpp
AgentTopic QueryCommands();       // agent_queries.cpp
AgentTopic RegisterCommands();    // agent_registers.cpp
AgentTopic SecureAreaCommands();  // agent_secure_areas.cpp
AgentTopic SecurityCommands();    // agent_security.cpp
AgentTopic StorageCommands();     // agent_storage.cpp
AgentTopic TableCommands();       // agent_table.cpp

}  // namespace simulator::chip
