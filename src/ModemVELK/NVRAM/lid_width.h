// Whether the logical ids of a handle's modem have 2 or 4 bytes.
#pragma once

#include <atomic>

#include "VelkHandle/handle_state.h"

struct LidWidth final : IHandleState {
  void Forget() { bytes = 0; }
  void ResetState() override { Forget(); }

  std::atomic<int> bytes{0};  // 0 until the target was asked in this connection
};
