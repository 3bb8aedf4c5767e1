#include "ModemVELK/Platform/nvram_callbacks.h"

NvramCallbacks& NvramCallbacks::Instance() {
  static NvramCallbacks callbacks;
  return callbacks;
}

void NvramCallbacks::Set(const Source& database, const Source& key) {
  const std::lock_guard guard(lock_);
  database_ = database;
  key_ = key;
}

std::optional<NvramCallbacks::Failure> NvramCallbacks::Read(const Source& source,
                                                            std::string* content) {
  const std::lock_guard guard(lock_);
  if (!source.is_set()) return std::nullopt;
  const Source used = source;  // the callback may set others
  unsigned length = 0;
  if (used.get_length(&length, used.get_length_argument) != 0) return Failure::kLength;
  content->assign(length, '\0');
  const int result = used.get(content->data(), length, used.get_argument);
  return result == 0 ? Failure::kNone : Failure::kContent;
}
