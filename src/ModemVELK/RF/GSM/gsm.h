// What the commands of the GSM radio have in common.
#pragma once

#include <functional>

#include "VelkHandle/exchange.h"
#include "velk/rf_gsm.h"

constexpr Message GsmCommand(std::uint32_t code) {
  return {.request = 0, .confirm = 1, .operation = code, .skip_unknown = true};
}

// What Exchange::Post does with the answer to call back; nothing when there is no callback.
std::function<void(const Answer&)> CallBack(VELK_RfPmCallback callback, void* user);
std::function<void(const Answer&)> CallBack(VELK_RfAfcCallback callback, void* user);
std::function<void(const Answer&)> CallBack(VELK_RfOkCallback callback, void* user);
