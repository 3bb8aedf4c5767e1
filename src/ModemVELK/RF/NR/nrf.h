// What the commands of the NR radio have in common: their requests and results are bytes as they
// are, and each answer tells first what became of the request.
#pragma once

#include "VelkHandle/exchange.h"

constexpr Message NrfCommand(std::uint32_t code) {
  return {.request = 101, .confirm = 102, .operation = code, .result = "result"};
}
