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

std::span<const Command> BlockCommands();
std::span<const Command> ConfigCommands();
std::span<const Command> DpdCommands();
std::span<const Command> EtCommands();
std::span<const Command> FrontEndCommands();
std::span<const Command> HoppingCommands();
std::span<const Command> ReportCommands();

void Answer(Phone& phone, const Message& request, Message* answer);

// --- Records that travel as they are

template <class Record>
std::string Raw(const Record& record) {
  return {reinterpret_cast<const char*>(&record), sizeof record};
}

// Here and in RecordAt, what the bytes lack is 0.
inline std::string Part(std::string_view bytes, std::size_t offset, std::size_t size) {
  std::string part(bytes.substr(std::min(offset, bytes.size()), size));
  part.resize(size);
  return part;
}

template <class Record>
Record RecordAt(std::string_view bytes, std::size_t offset = 0) {
  Record record;
  std::memcpy(&record, Part(bytes, offset, sizeof record).data(), sizeof record);
  return record;
}

// So many entries, or all.
template <class Entry, std::size_t kRoom>
std::span<const Entry> First(const Entry (&entries)[kRoom], std::size_t count) {
  return {entries, std::min(count, kRoom)};
}

template <class Record>
Record ParamOf(const Message& request) {
  return RecordAt<Record>(request.local, offsetof(modem::FT_MMRF_TEST_REQ, param));
}

// It refuses a command whose answer no frame would hold.
void Tell(Message* answer, std::string_view param, std::string_view data = {});

// For an answer that begins with its status.
void GoodStatus(Phone& phone, const Message& request, Message* answer);

}  // namespace simulator::mmrf
