#include "ModemVELK/Platform/Connection/nvram_callbacks.h"

#include <new>

NvramCallbacks& NvramCallbacks::Instance() {
  static NvramCallbacks callbacks;
  return callbacks;
}

std::pair<NvramCallbacks::Source, NvramCallbacks::Source> NvramCallbacks::Set(
    const Source& database, const Source& key) {
  const std::lock_guard guard(lock_);
  return {std::exchange(database_, database), std::exchange(key_, key)};
}

std::optional<NvramCallbacks::Outcome> NvramCallbacks::Read(const Source& source,
                                                            std::string* content) {
  const std::lock_guard guard(lock_);
  if (!source.is_set()) return std::nullopt;
  const Source used = source;  // the callback may set others
  unsigned length = 0;
  int status = used.get_length(&length, used.get_length_argument);
  if (status != 0) return Outcome{Step::kLength, status};
  if (length == 0) return Outcome{Step::kBuffer};
  try {
    content->assign(length, '\0');
  } catch (const std::bad_alloc&) {
    return Outcome{Step::kBuffer, 0, length};
  }
  status = used.get(content->data(), length, used.get_argument);
  return Outcome{status == 0 ? Step::kNone : Step::kContent, status, length};
}
