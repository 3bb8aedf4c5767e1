// The agent brings the DRAM up with whatever settings it is sent.
#include "simulator/chip/agent.h"

namespace simulator::chip {
namespace {

constexpr std::uint64_t kOwnSetting = 0xFFFFFFFF;

// One record, or as many bytes as the host says.
bool TakeSettings(Host& host, Hardware& hardware) {
  const Dram& dram = hardware.options.dram;
  host.Answer(dram.record_size, 4);
  if (host.Take(1) != kAck) return false;
  const std::string settings =
      host.TakeData(dram.form == Dram::kWholeList ? host.Take(4) : dram.record_size);
  hardware.dram_settings.Set(hardware.dram_settings.Get() + settings);
  host.Answer(Sum(settings), 2);
  return host.Take(1) == kAck;
}

bool TellWhatWasFound(Host& host) {
  return host.Answer(Join({{S_DONE, 4}, {HW_RAM_DRAM, 1}, {CS_0, 1}, {512 << 20, 8}}));
}

}  // namespace

bool EnableDram(Host& host, Hardware& hardware) {
  const Dram& dram = hardware.options.dram;
  const std::uint64_t version = host.Take(4);
  if (!host.Acknowledge()) return false;
  if (version != kOwnSetting || dram.form == Dram::kWholeList) {
    if (dram.form == Dram::kRecordByIdentity) {
      for (const std::uint32_t word : dram.identity) host.Answer(word, 4);
    }
    if (!TakeSettings(host, hardware)) return false;
  }
  host.Take(4);  // what to apply
  if (!TellWhatWasFound(host)) return false;
  hardware.options.tell("the DRAM is up");
  if (dram.form != Dram::kSecondRecordByMaker) return true;
  host.Take(1);
  return host.Answer(dram.maker, 4) && TakeSettings(host, hardware) && TellWhatWasFound(host);
}

AgentTopic DramCommands() {
  return {{Command::kEnableDram, [](Agent& agent) { EnableDram(agent.host, agent.hardware); }}};
}

}  // namespace simulator::chip
