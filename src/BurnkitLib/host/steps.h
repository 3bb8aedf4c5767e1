// An exchange with the target, step by step.
#pragma once

#include "burnkit/status.h"

namespace burnkit {

// Commands report the number of the step that failed. The first failure stays; no later step runs.
// A stop request is never mistaken for a failure: it gives S_STOP, whatever step it ended.
//
//   Steps steps;
//   steps.Do(1, [&] { return WriteData8(command); });
//   steps.Do(2, [&] { return WriteData32(address); });
//   return steps.result();
class Steps {
 public:
  // `transfer` gives 0 for success. True when the exchange goes on.
  template <class Transfer>
  bool Do(STATUS_E step, Transfer&& transfer) {
    if (m_result != S_DONE) return false;
    const STATUS_E result = transfer();
    if (result != S_DONE) m_result = result == S_STOP ? S_STOP : step;
    return m_result == S_DONE;
  }
  void Fail(STATUS_E result) {
    if (m_result == S_DONE) m_result = result;
  }
  STATUS_E result() const { return m_result; }
  bool ok() const { return m_result == S_DONE; }

 private:
  STATUS_E m_result = S_DONE;
};

// The status that a caller of the API sees: a step number becomes the code of the whole command.
inline STATUS_E MapStepResult(STATUS_E result, STATUS_E code) {
  return result > 0 && result < 1000 ? code : result;
}

}  // namespace burnkit
