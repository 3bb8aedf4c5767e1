// Whether the logical ids of a handle's modems have 2 or 4 bytes.
#pragma once

#include <array>
#include <atomic>

#include "ModemVELK/NVRAM/modem_slot.h"
#include "VelkHandle/family.h"

struct LidWidth final : IHandleState {
  // An old modem doesn't answer the question for it. The first silence may be a lost answer.
  enum Width { kUnknown, kSilentOnce, kTwoBytes, kFourBytes };

  void ForgetTarget() override {
    for (std::atomic<Width>& modem : widths) modem = kUnknown;
  }

  std::array<std::atomic<Width>, kModemSlots> widths{};
};
