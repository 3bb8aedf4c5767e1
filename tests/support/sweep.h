// A sweep over the commands of a family, on either processor. Each command is called with another
// number in every member of what it sends, and answered with another number in every member of
// what it gets; both sides are then compared.
//
//   Sweep sweep(phone_, 91);
//   sweep({"VELK_ERf_Rssi", 17},
//         [](auto cmd, auto result) { return VELK_ERf_Rssi(cmd, kLong, result); },
//         Put<ERfTestCmdRSSI>("param.rssiRxParam"),
//         GetPeer<ERfTestResultRSSI>("ERfTestResultRSSI"));
//
// The call gets a pointer to each record, of which there may be any number. Each is named after the
// step that carries it. The phone's usual answer, or an empty one, is the ground for the records.
#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "simulator/target.h"
#include "support/record_values.h"
#include "velk/types.h"

// A record of a command, whatever its type.
struct SweptRecord {
  enum Way { kByNames, kPeerByNames, kParam, kPeerBytes };

  bool is_sent;
  Way way;
  std::size_t size;
  const records::Record* description = nullptr;  // by names only
  std::string struct_name = {};                  // of kPeerByNames
  std::string path = {};
  UnionArms arms = {};
  std::vector<std::string> ignored = {};
  std::function<void(char*)> adjust = {};

  std::vector<char> numbers = {};  // what travels
  std::vector<char> callers = {};  // what the call gets
};

template <class Record>
struct Swept : SweptRecord {
  // For what can't be any number: selectors, enumerators, counts without a mark.
  Swept With(void (*change)(Record&)) && {
    adjust = [change](char* data) { change(*reinterpret_cast<Record*>(data)); };
    return std::move(*this);
  }
  // Each arm of a union needs a row of its own. A record that is itself a union has no name.
  Swept Arm(std::string union_name, std::string arm) && {
    arms[std::move(union_name)] = std::move(arm);
    return std::move(*this);
  }
  // A member, with all that it holds, that travels elsewhere or not at all.
  Swept Without(std::string member_path) && {
    ignored.push_back(std::move(member_path));
    return std::move(*this);
  }
  Record* get() { return reinterpret_cast<Record*>(callers.data()); }
};

template <class Record>
Swept<Record> SweptByNames(bool is_sent, std::string struct_name, std::string path) {
  return {{is_sent, struct_name.empty() ? SweptRecord::kByNames : SweptRecord::kPeerByNames,
           sizeof(Record), &records::RecordOf(static_cast<const Record*>(nullptr)),
           std::move(struct_name), std::move(path)}};
}

template <class Record>
Swept<Record> Put(std::string path = "") {
  return SweptByNames<Record>(true, "", std::move(path));
}
template <class Record>
Swept<Record> Get(std::string path = "") {
  return SweptByNames<Record>(false, "", std::move(path));
}
template <class Record>
Swept<Record> PutPeer(std::string struct_name, std::string path = "") {
  return SweptByNames<Record>(true, std::move(struct_name), std::move(path));
}
template <class Record>
Swept<Record> GetPeer(std::string struct_name, std::string path = "") {
  return SweptByNames<Record>(false, std::move(struct_name), std::move(path));
}
template <class Record>
Swept<Record> PutParam() {
  return {{true, SweptRecord::kParam, sizeof(Record)}};
}
template <class Record>
Swept<Record> GetParam() {
  return {{false, SweptRecord::kParam, sizeof(Record)}};
}
template <class Record>
Swept<Record> PutPeerBytes() {
  return {{true, SweptRecord::kPeerBytes, sizeof(Record)}};
}
template <class Record>
Swept<Record> GetPeerBytes() {
  return {{false, SweptRecord::kPeerBytes, sizeof(Record)}};
}

// For a function that the support query doesn't know.
inline constexpr bool kNoSupportRow = false;

class Sweep {
 public:
  struct Command {
    std::string function;  // without "_r"
    std::uint32_t code = 0;
    bool has_support_row = true;
  };

  Sweep(simulator::Target& target, std::uint16_t request,
        simulator::Processor processor = simulator::Processor::kModem)
      : target_(target), request_(request), processor_(processor) {}

  // Answers the request that was sent, for what a row wants to see besides.
  template <class Call, class... Record>
  simulator::Message operator()(const Command& command, Call call, Swept<Record>... swept) const {
    return Run(command, {&swept...}, [&] { return call(swept.get()...); });
  }

  // The support query asks for that very request, or else doesn't know the function.
  void ExpectSupportRow(const Command& command) const;

 private:
  simulator::Message Run(const Command& command, const std::vector<SweptRecord*>& swept,
                         const std::function<VELK_RESULT()>& call) const;

  simulator::Target& target_;
  const std::uint16_t request_;
  const simulator::Processor processor_;
};
