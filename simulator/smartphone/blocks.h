// Files that travel in blocks.
#pragma once

#include <optional>
#include <string>
#include <utility>

#include "simulator/phone/phone.h"

namespace simulator {

// Takes the block of a request whose "stage" and "file_size" stand under `path`. With the last one
// it gives the file; the answer is a refusal when that hasn't its size.
inline std::optional<std::string> TakeBlock(Phone& phone, const Message& request,
                                            const std::string& path, Message* answer) {
  const std::int64_t stage = request.Get(path + ".stage");
  if (stage & 1) phone.ap.incoming.clear();
  phone.ap.incoming += request.Payload();
  if ((stage & 4) == 0) return std::nullopt;
  std::string file = std::exchange(phone.ap.incoming, {});
  if (std::ssize(file) == request.Get(path + ".file_size")) return file;
  answer->Set("status", 1);
  return std::nullopt;
}

// Lets the file follow the answer, in messages that are copies of `head`.
inline void GiveBlocks(Phone& phone, Message head, const std::string& path, std::string_view file,
                       std::size_t block_size) {
  std::size_t offset = 0;
  do {
    const bool is_first = offset == 0, is_last = file.size() - offset <= block_size;
    head.Set(path + ".stage", is_first && is_last ? 5 : 2 | is_first | is_last << 2);
    head.Set(path + ".file_size", is_last ? std::ssize(file) : 0);
    head.SetPayload(file.substr(offset, block_size));
    phone.further_answers.push_back(head);
    offset += block_size;
  } while (offset < file.size());
}

}  // namespace simulator
