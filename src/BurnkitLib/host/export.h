// What every exported function does around its work.
#pragma once

#include <new>
#include <source_location>

#include "BurnkitLib/host/last_error.h"
#include "BurnkitLib/host/memory_status.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {

// The number by which the log marks a failure of an exported function, and that function: a number
// becomes one where it is written. Failures without a number aren't marked.
struct Checkpoint {
  Checkpoint(int number, std::source_location where = std::source_location::current())
      : number(number), where(where) {}

  int number;  // 0 for none
  std::source_location where;
};

template <class Work>
STATUS_E WithoutExceptions(const Work& work) {
  const uint64_t earlier_messages = CountErrorMessages();
  STATUS_E result = S_UNDEFINED_ERROR;
  try {
    result = work();
  } catch (const std::bad_alloc&) {
    XMemoryStatus().Dump();
    result = S_NOT_ENOUGH_MEMORY;
  } catch (...) {  // a callback may throw anything
  }
  if (result != S_DONE) HideErrorMessages(earlier_messages);
  return result;
}

// Runs the work of an exported function. No exception leaves it, and a failure is marked in the
// log.
//
//   STATUS_E Burnkit_Download(...) {
//     return Export(121, [&] { ... });
//   }
template <class Work>
STATUS_E Export(const Checkpoint& checkpoint, const Work& work) {
  const STATUS_E result = WithoutExceptions(work);
  if (result != S_DONE && checkpoint.number != 0) {
    TraceErrorCheckpoint(checkpoint.number, result, checkpoint.where);
  }
  return result;
}

}  // namespace burnkit
