// What the commands that the radios share have in common. The older ones carry their records by the
// names of their members, those from V7 on as bytes.
#pragma once

#include "VelkHandle/exchange.h"

constexpr Message MmrfCommand(std::uint32_t code) {
  return {.request = 95, .confirm = 96, .operation = code, .result = "result"};
}
