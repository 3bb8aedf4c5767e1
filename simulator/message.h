// A message between host and target, with access to its members.
#pragma once

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <type_traits>

#include "simulator/exchanges.h"
#include "simulator/members.h"

namespace simulator {

struct Message {
  Processor processor = Processor::kModem;
  unsigned modem = 0;  // which of several; only TST tells
  std::string local;   // the message itself, with its header
  std::string peer;    // data that follow it, with theirs

  std::uint16_t Id() const;
  std::uint16_t Token() const;
  void SetHeader(std::uint16_t id, std::uint16_t token);

  // What the message asks for, where one message serves many commands; else 0.
  std::uint32_t Code() const;

  std::string_view Name() const;          // empty for an unknown message
  const records::Record* Layout() const;  // null when no header describes it

  // A member by its path. Throws std::invalid_argument when there is none.
  std::int64_t Get(std::string_view path) const;
  void Set(std::string_view path, const Value& value);

  // The data without their header.
  std::string_view Payload() const;
  void SetPayload(std::string_view payload);
  std::int64_t GetPayload(std::string_view struct_name, std::string_view path) const;

  // The message as its struct; what it lacks is 0.
  template <class Struct>
  Struct As() const {
    static_assert(std::is_trivially_copyable_v<Struct>);
    Struct result{};
    std::memcpy(&result, local.data(), std::min(local.size(), sizeof result));
    return result;
  }
  template <class Struct>
  void Assign(const Struct& values) {
    static_assert(std::is_trivially_copyable_v<Struct>);
    local.assign(reinterpret_cast<const char*>(&values), sizeof values);
  }
};

// The answer to a request, of the size that its struct has, with nothing but a header and the code.
Message EmptyAnswer(const Message& request);

}  // namespace simulator
