#include "BurnkitLib/host/last_error.h"

#include <atomic>
#include <mutex>

namespace burnkit {
namespace {

std::mutex lock;
std::atomic<uint64_t> count = 0;   // of the messages so far
thread_local uint64_t own = 0;     // the last one of this thread
thread_local uint64_t hidden = 0;  // it sees those after this one

std::string& Message() {
  static std::string& message = *new std::string;
  return message;
}

}  // namespace

void SetLastErrorMessage(std::string_view text) {
  std::lock_guard guard(lock);
  Message() = text.substr(0, 511);
  own = ++count;
}

std::string GetLastErrorMessage() {
  std::lock_guard guard(lock);
  return count > hidden ? Message() : "";
}

uint64_t CountErrorMessages() { return count; }
void HideErrorMessages(uint64_t earlier) { hidden = own > earlier ? earlier : count.load(); }

}  // namespace burnkit
