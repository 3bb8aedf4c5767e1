// What the agent asks and tells for the sake of security.
#include "simulator/chip/agent.h"
#include "simulator/chip/file_fields.h"
#include "simulator/chip/secure_files.h"

namespace simulator::chip {
namespace {

void CheckSecurity(Agent& agent) {
  agent.host.Take(4);  // the security word
  agent.host.Answer(agent.hardware.options.secure_download ? S_SECURITY_SECURE_USB_DL_ENABLED
                                                           : S_SECURITY_SECURE_USB_DL_DISABLED,
                    4);
  agent.host.Answer(ImagePublicKey() + Padded("simulated", 16));  // with the project's name
}

void AskBypass(Agent& agent) {
  agent.host.TakeData(16);  // the image's name
  agent.host.Acknowledge();
  for (int i = 0; i < 2; ++i) {
    agent.host.Take(8);  // its address and its length
    agent.host.Acknowledge();
  }
  agent.host.Answer("CCCC");  // none is let through unchecked
}

// Fields that the host names by a tag each. It looks at the headers, not at the signature.
void CheckImage(Agent& agent) {
  enum { kHeader = 0x11, kVerdict = 0x33, kAddress = 0x55, kType = 0x66, kExtensions = 0x77 };
  Host& host = agent.host;
  bool is_signed = false;
  for (host.Acknowledge();;) {
    const std::uint64_t tag = host.Take(1);
    if (!host.Acknowledge()) return;
    if (tag == kVerdict) break;
    const std::uint64_t number = host.Take(4);
    if (tag == kAddress || tag == kType) continue;
    const std::string bytes = host.TakeData(number);
    if (tag == kHeader) is_signed = bytes.starts_with("SSSS");
    if (tag == kExtensions) is_signed = is_signed && bytes.starts_with("EEEE");
  }
  host.Answer(is_signed ? 0x5555 : 0x4444, 4);
}

void KeepSecurityInfo(Agent& agent) {
  agent.host.Acknowledge();
  agent.host.Answer(S_DONE, 4);
}

void GetLoaderSecurityVersion(Agent& agent) { agent.host.Answer(Join({{kAck, 1}, {4, 4}})); }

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
      {Command::kAskBypass, AskBypass},
      {Command::kCheckImage, CheckImage},
      {Command::kKeepSecurityInfo, KeepSecurityInfo},
      {Command::kGetLoaderSecurityVersion, GetLoaderSecurityVersion},
      {Command::kUpdateRomInfo, UpdateRomInfo},
      {Command::kGetCustomerName, GetCustomerName},
  };
}

}  // namespace simulator::chip
