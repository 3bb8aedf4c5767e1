#include "BurnkitLib/host/last_error.h"

#include <atomic>
#include <mutex>

namespace burnkit {
namespace {

std::mutex lock;
std::atomic<uint64_t> count = 0;  // of the messages so far
thread_local uint64_t hidden = 0;

std::string& Message() {
  static std::string& message = *new std::string;
  return message;
}

}  // namespace

void SetLastErrorMessage(std::string_view text) {
  std::lock_guard guard(lock);
  Message() = text.substr(0, 511);
  ++count;
}

std::string GetLastErrorMessage() {
  std::lock_guard guard(lock);
  return count > hidden ? Message() : "";
}

uint64_t CountErrorMessages() { return count; }
void HideErrorMessages(uint64_t earlier) { hidden = earlier; }

}  // namespace burnkit
