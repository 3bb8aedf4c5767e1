// The multi-mode radio's commands, of which each file has a table. One that none has succeeds, with
// zeros in its parameter.
#pragma once

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <span>
#include <string>
#include <string_view>

#include "messages/modem/codes/rf_mmrf.h"
#include "messages/modem/rf_mmrf.h"
#include "simulator/phone/phone.h"

namespace simulator::mmrf {

struct Command {
  std::uint32_t code;
  void (*fill)(Phone& phone, const Message& request, Message* answer);
};

std::span<const Command> ConfigCommands();

void Answer(Phone& phone, const Message& request, Message* answer);

// --- Records that travel as they are

template <class Record>
std::string Raw(const Record& record) {
  return {reinterpret_cast<const char*>(&record), sizeof record};
}

// What the bytes lack is 0.
template <class Record>
Record RecordAt(std::string_view bytes, std::size_t offset = 0) {
  Record record{};
  bytes.substr(std::min(offset, bytes.size()))
      .copy(reinterpret_cast<char*>(&record), sizeof record);
  return record;
}

template <class Record>
Record ParamOf(const Message& request) {
  return RecordAt<Record>(request.local, offsetof(modem::FT_MMRF_TEST_REQ, param));
}

inline void SetParam(Message* answer, std::string_view param) {
  answer->local.resize(offsetof(modem::FT_MMRF_TEST_CNF, param));
  answer->local += param;
}

}  // namespace simulator::mmrf
