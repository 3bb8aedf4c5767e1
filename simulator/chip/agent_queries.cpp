// What the agent tells of its target.
#include "simulator/chip/agent.h"
#include "simulator/chip/file_fields.h"

namespace simulator::chip {
namespace {

void GetProductInfo(Agent& agent) {
  if (!agent.host.Acknowledge()) return;
  agent.host.Answer(Padded("490154203237518", 16) + Padded("Rocket", 64) + Padded("R1.0", 128));
}

void GetProjectId(Agent& agent) {
  if (agent.host.Answer(S_DONE, 4)) agent.host.Answer(Padded("ROCKET", 64));
}

void GetBattery(Agent& agent) {
  if (agent.host.Answer(kAck, 4)) agent.host.Answer(3850, 4);
}

// In the newer form, with one record.
void GetFlashInfo(Agent& agent) {
  agent.host.Take(1);  // the storage
  if (!agent.host.Acknowledge() || !agent.host.Answer(1, 1)) return;
  const std::string record = Number(1, 4) + Number(2, 4) + Number(3, 4) + "done";
  agent.host.Answer(Padded("DOWNLOAD INFORMATION", 24) + Padded("V1.0", 8) +
                    Padded(record, 128 * 20) + Padded("DL_DONE", 16) + Padded("CHECK_PASS", 16) +
                    Padded("boot", 128 * 16));
}

void WriteCustomerInfo(Agent& agent) {
  agent.host.Take(1);  // the storage
  if (agent.host.Acknowledge()) agent.hardware.customer_info.Set(agent.host.TakeData(128));
}

void DisableResetPin(Agent& agent) { agent.host.Acknowledge(); }

}  // namespace

AgentTopic QueryCommands() {
  return {
      {Command::kGetProductInfo, GetProductInfo},
      {Command::kGetProjectId, GetProjectId},
      {Command::kGetBattery, GetBattery},
      {Command::kGetFlashInfo, GetFlashInfo},
      {Command::kWriteCustomerInfo, WriteCustomerInfo},
      {Command::kDisableResetPin, DisableResetPin},
  };
}

}  // namespace simulator::chip
