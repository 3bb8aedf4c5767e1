// Gives the thread its last error back at the end of a scope, so that a caller can log between a
// call that failed and its own look at the error.
#pragma once

#include <cstdint>

#include "System/system.h"

class KeepLastError {
 public:
  KeepLastError() = default;
  ~KeepLastError() { sys::SetLastError(error_); }
  KeepLastError(const KeepLastError&) = delete;
  KeepLastError& operator=(const KeepLastError&) = delete;

 private:
  const std::uint32_t error_ = sys::LastError();
};
