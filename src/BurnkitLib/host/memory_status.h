// How much memory the machine has, for the log after an allocation has failed.
#pragma once

#include <cstdint>

namespace burnkit {

// A snapshot, in KiB.
struct XMemoryStatus {
  XMemoryStatus();
  void Dump() const;

  uint64_t total_physical, available_physical, total_virtual, available_virtual;
};

}  // namespace burnkit
