// An exchange with the target, step by step.
#pragma once

#include "burnkit/status.h"

namespace burnkit {

// Commands report the number of the step that failed, from 1 to 999. The first failure stays; no
// later step runs. A status of 1000 and more that ends a step stays what it is: a stop request
// (S_STOP) is never mistaken for a failure, and a refusal keeps its reason.
//
//   Steps steps;
//   steps.Do(1, [&] { return da.WriteNumber(command); });
//   steps.Do(2, [&] { return da.WriteNumber(address); });
//   return steps.result();
class Steps {
 public:
  // `transfer` gives 0 for success. True when the exchange goes on.
  template <class Transfer>
  bool Do(STATUS_E step, Transfer&& transfer) {
    if (m_result != S_DONE) return false;
    const STATUS_E result = transfer();
    if (result != S_DONE) m_result = IsStepNumber(result) ? step : result;
    return m_result == S_DONE;
  }
  void Fail(STATUS_E result) {
    if (m_result == S_DONE) m_result = result;
  }
  STATUS_E result() const { return m_result; }
  bool ok() const { return m_result == S_DONE; }

  static bool IsStepNumber(STATUS_E result) { return result > 0 && result < 1000; }

 private:
  STATUS_E m_result = S_DONE;
};

// The status that a caller of the API sees: a step number becomes the code of the whole command.
inline STATUS_E MapStepResult(STATUS_E result, STATUS_E code) {
  return Steps::IsStepNumber(result) ? code : result;
}

// Every failure becomes `code`, whatever the target said of it. Only a stop request stays.
inline STATUS_E MapFailure(STATUS_E result, STATUS_E code) {
  return result == S_DONE || result == S_STOP ? result : code;
}

}  // namespace burnkit
