// The part of the agent's handshake that depends on the chip.
#pragma once

#include "BurnkitLib/agent/da_cmd.h"
#include "burnkit/connection.h"

namespace burnkit {

// The one chip whose agent also wants the host's time and address.
inline constexpr uint16_t kHwCodeQX2680 = 0x2680;

// How one chip's agent is brought to the point where it reports: what it wants to know about the
// layout, then its command set's own exchange, which starts the second stage.
struct DACmdBase {
  using Decorator = STATUS_E (*)(const DL_HANDLE& dl, DA_cmd& da);
  using Sync = STATUS_E (*)(const Burnkit_Connect_Arg& arg, DA_cmd& da, DA_REPORT* report);

  uint16_t bbchip_hw_code;
  Sync command_set;
  Decorator decorators[2];  // first these, in order

  STATUS_E SyncWithDA(const Burnkit_Connect_Arg& arg, DA_cmd& da, DA_REPORT* report) const;
  // These agents begin without a first report of the storage.
  bool IsFirstGeneration() const;
};

namespace DACmdBaseFactory {
// Null for a chip whose agent speaks no known protocol. A chip without a row of its own is served
// like the first one of its type.
const DACmdBase* DACmdBaseCreator(uint16_t bbchip_hw_code);
}  // namespace DACmdBaseFactory

}  // namespace burnkit
