// The agent changes its speed and its port.
#include "simulator/chip/agent.h"

namespace simulator::chip {
namespace {

constexpr std::uint8_t kSync = 0xC0;

void ChangeSpeed(Agent& agent) {
  constexpr std::uint32_t kRates[] = {921600, 460800, 230400, 115200, 57600, 38400, 19200,
                                      9600,   4800,   2400,   1200,   300,   110};
  Host& host = agent.host;
  const std::uint64_t index = host.Take(1) - 1, count = host.Take(1);
  if (!host.Answer(index < std::size(kRates) ? kAck : kNack, 1) || index >= std::size(kRates))
    return;
  // What comes at another speed is noise. One answer is enough, however late it is.
  while (host.line().TakeByte() != kSync || host.line().BaudRate() != kRates[index] ||
         !host.Answer(kSync, 1)) {
  }
  while (host.line().TakeByte() != kAck) {
  }
  if (!host.Acknowledge()) return;
  for (std::uint64_t i = 0; i < 256 * count; ++i) {
    if (!host.Answer(host.line().TakeByte(), 1)) return;
  }
}

void MoveToUsb(Agent& agent) {
  agent.host.Take(1);  // whether at high speed
  agent.host.Acknowledge();
  agent.host.line().MoveToUsb(agent.hardware.options.usb_delay);
}

void MoveToUsbPort(Agent& agent) {
  for (const int size : {1, 2, 2}) agent.host.Take(size);  // speed, product and vendor
  if (agent.host.Acknowledge()) agent.host.line().MoveToUsb(agent.hardware.options.usb_delay);
}

void EnableWatchdog(Agent& agent) {
  agent.host.Take(2);  // its time
  agent.host.Take(4);  // flags
  agent.host.Acknowledge();
}

}  // namespace

AgentTopic LinkCommands() {
  return {
      {Command::kChangeSpeed, ChangeSpeed},
      {Command::kMoveToUsb, MoveToUsb},
      {Command::kMoveToUsbPort, MoveToUsbPort},
      {Command::kEnableWatchdog, EnableWatchdog},
  };
}

}  // namespace simulator::chip
