// A question without a parameter, whose answer is one number.
#pragma once

#include "VelkHandle/exchange.h"

// The number is the caller's also when the target refuses.
template <class Number>
VELK_RESULT Query(const CVELKFunLogSentry& call, const Message& command, unsigned ms_timeout,
                  const char* path, Number* value) {
  return Exchange(call, command)
      .Need(value)
      .Wait(Exactly(ms_timeout))
      .Get(path, value)
      .Expect("status", 0);
}
