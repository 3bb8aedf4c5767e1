// What the commands of the WCDMA radio have in common.
#pragma once

#include "VelkHandle/exchange.h"
#include "velk/rf_3g.h"

constexpr Message UrfCommand(std::uint32_t code) {
  return {.request = 67, .confirm = 68, .operation = code, .skip_unknown = true};
}
