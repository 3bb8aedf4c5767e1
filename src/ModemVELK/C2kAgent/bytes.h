// Messages as bytes, and their members as those of a caller's record.
#pragma once

#include <cstddef>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "messages/c2k/numbers.h"

namespace c2k {

template <class Value>
concept Plain = std::is_trivially_copyable_v<Value> && !std::is_pointer_v<Value>;

// What is sent: a message, a number or mere bytes. It owns nothing.
struct Bytes : std::string_view {
  Bytes() = default;
  Bytes(std::string_view bytes) : std::string_view(bytes) {}
  Bytes(const std::string& bytes) : std::string_view(bytes) {}
  Bytes(const void* data, std::size_t size)
      : std::string_view(static_cast<const char*>(data), size) {}
  template <Plain Message>
  Bytes(const Message& message) : Bytes(&message, sizeof message) {}
};

// Where an answer goes.
struct Room : std::span<char> {
  Room() = default;
  Room(void* data, std::size_t size) : std::span<char>(static_cast<char*>(data), size) {}
  template <Plain Message>
  Room(Message* message) : Room(message, sizeof *message) {}
};

inline std::string Join(Bytes head, Bytes rest) { return std::string(head).append(rest); }

// The two directions of a conversion that is written once: `carry(wire.a, record.a)`, for numbers
// and for arrays of them. What is too wide for its place keeps its low bytes.
struct ToWire {
  template <class Wire, class Value>
  void operator()(Wire& wire, const Value& value) const {
    if constexpr (std::is_array_v<Wire>) {
      static_assert(std::extent_v<Wire> == std::extent_v<Value>);
      for (std::size_t i = 0; i < std::extent_v<Wire>; ++i) (*this)(wire[i], value[i]);
    } else {
      wire = value;
    }
  }
};
struct FromWire {
  template <class Wire, class Value>
  void operator()(const Wire& wire, Value& value) const {
    if constexpr (std::is_array_v<Wire>) {
      static_assert(std::extent_v<Wire> == std::extent_v<Value>);
      for (std::size_t i = 0; i < std::extent_v<Wire>; ++i) (*this)(wire[i], value[i]);
    } else if constexpr (std::is_same_v<Wire, Q5> && std::is_integral_v<Value>) {
      value = wire.Rounded();
    } else {
      value = wire;
    }
  }
};
inline constexpr ToWire kToWire;
inline constexpr FromWire kFromWire;

}  // namespace c2k
