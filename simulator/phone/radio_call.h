// A request to a radio and its answer, whose records lie as in memory.
#pragma once

#include <algorithm>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "simulator/phone/front_end.h"
#include "simulator/phone/phone.h"

namespace simulator {

struct RadioCall {
  // What the bytes lack is 0.
  template <class Record>
  static Record From(std::string_view bytes, std::size_t offset = 0) {
    Record record{};
    bytes.copy(reinterpret_cast<char*>(&record), sizeof record, std::min(offset, bytes.size()));
    return record;
  }
  template <class Record>
  static std::string_view Bytes(const Record& record) {
    return {reinterpret_cast<const char*>(&record), sizeof record};
  }

  // The data after the request.
  template <class Record>
  Record Data(std::size_t offset = 0) const {
    return From<Record>(request.Payload(), offset);
  }
  // Makes the record the answer's "param".
  template <class Record>
  void Tell(const Record& record) const {
    answer->local.resize(FindPlace(*answer->Layout(), "param").offset);
    answer->local += Bytes(record);
  }
  // Adds to the data after the answer, and says where.
  std::uint16_t SendBytes(std::string_view bytes) const {
    const std::string before(answer->Payload());
    answer->SetPayload(before + std::string(bytes));
    return static_cast<std::uint16_t>(before.size());
  }
  template <class Record>
  std::uint16_t Send(const Record& record) const {
    return SendBytes(Bytes(record));
  }

  // Empty until it is written.
  std::string& Setting(const std::string& name, std::uint32_t index = 0) const {
    return phone.radio_settings[name][index];
  }
  void KeepData(const std::string& name, std::uint32_t index = 0) const {
    Setting(name, index) = request.Payload();
  }
  // Zeros until it is written.
  template <class Record>
  Record Kept(const std::string& name, std::uint32_t index = 0) const {
    return From<Record>(Setting(name, index));
  }

  Phone& phone;
  const Message& request;
  Message* answer;
};

// Indexes the entries that a host counts, as far as there are any.
template <class Entry, std::size_t kRoom>
std::size_t Within(const Entry (&)[kRoom], std::size_t count) {
  return std::min(count, kRoom);
}

// Gives every number of an array the level that the phone receives.
template <class Levels>
void Receive(Levels& levels) {
  if constexpr (std::is_array_v<Levels>) {
    for (auto& level : levels) Receive(level);
  } else {
    levels = kReceivedLevel;
  }
}

// The sequencer of both radios: it runs a list at once, or when a signal comes, which is at once
// too.
void RunList(const RadioCall& call, std::uint16_t steps);
void RunTriggeredList(const RadioCall& call, std::uint16_t steps);
void ReportTriggeredList(const RadioCall& call);

// The topics of the LTE radio. Each looks after its own commands, and leaves the others alone.
void AnswerLteSettings(const RadioCall& call);
void AnswerLteTables(const RadioCall& call);
void AnswerLteLists(const RadioCall& call);

}  // namespace simulator
