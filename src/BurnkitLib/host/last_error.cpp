#include "BurnkitLib/host/last_error.h"

#include <mutex>

namespace burnkit {
namespace {

std::mutex lock;

std::string& Message() {
  static std::string& message = *new std::string;
  return message;
}

}  // namespace

void SetLastErrorMessage(std::string_view text) {
  std::lock_guard guard(lock);
  Message() = text.substr(0, 511);
}

std::string GetLastErrorMessage() {
  std::lock_guard guard(lock);
  return Message();
}

}  // namespace burnkit
