// What the agent asks and tells for the sake of security.
#include "simulator/chip/agent.h"

namespace simulator::chip {
namespace {

void CheckSecurity(Agent& agent) {
  agent.host.Take(4);  // the security word
  agent.host.Answer(S_SECURITY_SECURE_USB_DL_DISABLED, 4);
  agent.host.Answer(std::string(256 + 5 + 16, '\0'));  // a key, and the project's name
}

void UpdateRomInfo(Agent& agent) {
  agent.host.Acknowledge();
  agent.host.Acknowledge();
}

void CheckSecurityInfo(Agent& agent) {
  agent.host.TakeData(agent.host.Take(4));
  agent.host.Acknowledge();
}

void GetCustomerName(Agent& agent) {
  std::string name = agent.hardware.options.customer_name;
  name.resize(32);
  agent.host.Answer(name);
}

}  // namespace

AgentTopic SecurityCommands() {
  return {
      {Command::kCheckSecurityInfo, CheckSecurityInfo},
      {Command::kCheckSecurity, CheckSecurity},
      {Command::kUpdateRomInfo, UpdateRomInfo},
      {Command::kGetCustomerName, GetCustomerName},
  };
}

}  // namespace simulator::chip
