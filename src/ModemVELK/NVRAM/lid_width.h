// Whether the logical ids of a handle's modems have 2 or 4 bytes.
#pragma once

#include <array>
#include <atomic>

#include "ModemVELK/NVRAM/modem_slot.h"
#include "VelkHandle/handle_state.h"

struct LidWidth final : IHandleState {
  void ForgetTarget() override {
    for (std::atomic<int>& modem : bytes) modem = 0;
  }

  std::array<std::atomic<int>, kModemSlots> bytes{};  // 0 until the modem was asked
};
