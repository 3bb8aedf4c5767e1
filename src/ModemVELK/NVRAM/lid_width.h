// Whether the logical ids of a handle's modem have 2 or 4 bytes.
#pragma once

#include <atomic>

#include "VelkHandle/handle_state.h"

struct LidWidth final : IHandleState {
  void ForgetTarget() override { bytes = 0; }

  std::atomic<int> bytes{0};  // 0 until the target was asked in this connection
};
