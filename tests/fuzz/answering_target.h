// A simulated target inside the process, whose answers the fuzzer spoils. Each request is answered
// before the call that sends it returns, so no port, no thread and no time-out takes part.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "Utilities/Records/record_table.h"

namespace fuzz {

// What an input makes of the arguments and the answers of one call.
struct Change {
  enum Place : uint8_t {
    kNumber,   // of an argument
    kText,     // of an argument: one of a few words
    kRecord,   // bytes that an argument points to
    kMessage,  // bytes of an answer
    kData,     // bytes behind it
    kMessageSize,
    kDataSize,
    kRepeat,  // the answer comes so many times, or not at all
    kPlaces,
  };
  uint8_t place : 3;
  uint8_t index : 5;  // of the argument or answer; an answer's counts from 1, and 0 stands for all
  uint8_t width;
  uint16_t offset;
  uint32_t value;

  void Write(std::span<char> bytes) const;
};
static_assert(sizeof(Change) == 8);

union Argument {
  uint64_t number;
  void* pointer;
};

struct ArgumentType {
  enum Kind { kNumber, kText, kWideText, kBytes, kRecord, kOther } kind;
  const records::Record* record = nullptr;
};

// An exported function that works with a handle.
struct Export {
  std::string_view name;
  std::vector<ArgumentType> arguments;  // behind the handle
  void (*call)(const Argument* arguments);
};

// Those of a program, which defines nothing else. An input begins with the number of the function,
// a byte that fills its records, and one that switches the trace on. Changes follow.
const std::vector<Export>& Exports();

template <class Type>
ArgumentType TypeOf() {
  if constexpr (!std::is_pointer_v<Type>) {
    return {ArgumentType::kNumber};
  } else {
    using Pointee = std::remove_pointer_t<Type>;
    if constexpr (std::is_function_v<Pointee>) {
      return {ArgumentType::kOther};
    } else if constexpr (std::is_class_v<Pointee> || std::is_union_v<Pointee>) {
      if constexpr (requires { sizeof(Pointee); }) {
        return {ArgumentType::kRecord, &records::RecordOf(static_cast<const Pointee*>(nullptr))};
      } else {
        return {ArgumentType::kOther};
      }
    } else if constexpr (std::is_same_v<Pointee, const char>) {
      return {ArgumentType::kText};
    } else if constexpr (std::is_same_v<Pointee, const wchar_t>) {
      return {ArgumentType::kWideText};
    } else {
      return {ArgumentType::kBytes};
    }
  }
}

// A callback that takes anything.
template <class Result, class... Types>
Result Ignore(Types...) {
  return Result();
}
template <class Result, class... Types>
auto IgnoreAs(Result (*)(Types...)) {
  return Ignore<Result, Types...>;
}

template <class Type>
Type As(const Argument& argument) {
  if constexpr (std::is_function_v<std::remove_pointer_t<Type>>) {
    return IgnoreAs(Type());
  } else if constexpr (std::is_pointer_v<Type>) {
    return reinterpret_cast<Type>(argument.pointer);
  } else if constexpr (std::is_class_v<Type>) {
    return Type{};
  } else if constexpr (std::is_same_v<Type, bool>) {
    return argument.number % 2 != 0;
  } else {
    return static_cast<Type>(argument.number);
  }
}

template <auto function>
struct Caller;
template <class Result, class... Types, Result (*function)(int, Types...)>
struct Caller<function> {
  static std::vector<ArgumentType> Arguments() { return {TypeOf<Types>()...}; }
  static void Call(const Argument* arguments) {
    [&]<std::size_t... index>(std::index_sequence<index...>) {
      function(0, As<Types>(arguments[index])...);
    }
    (std::index_sequence_for<Types...>());
  }
};

template <auto function>
Export Exported(std::string_view name) {
  return {name, Caller<function>::Arguments(), Caller<function>::Call};
}

}  // namespace fuzz
