// The caller's side of a copy of bytes as they are, for records that the target lays out as callers
// do. Commands never name these classes: what they pass to a step becomes one. They own nothing.
#pragma once

#include <algorithm>
#include <cstddef>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "VelkHandle/structure_trace.h"

struct RawBytes {
  std::string_view name = {};  // by which the trace shows it; empty for mere bytes
  bool is_array = false;
  bool is_null = false;
  std::size_t count = 1;  // of records
};

// A pointer to a record or a number, a span of them, or bytes. Pointers are taken by reference so
// that no array passes for its first element.
struct RawSource : RawBytes {
  RawSource() = default;
  RawSource(std::string_view bytes) : bytes(bytes) {}
  RawSource(const std::string& bytes) : bytes(bytes) {}
  template <class Record>
  RawSource(Record* const& record) : RawSource(std::span(record, record != nullptr)) {
    static_assert(!std::is_same_v<const Record, const char>, "a text is a std::string_view");
    is_array = false;
    is_null = record == nullptr;
  }
  template <class Record, std::size_t kExtent>
  RawSource(std::span<Record, kExtent> run)
      : RawBytes{StructNameOf<std::remove_const_t<Record>>(), true,
                 run.data() == nullptr && !run.empty(),
                 run.size_bytes() / sizeof(std::remove_all_extents_t<Record>)},
        bytes(reinterpret_cast<const char*>(run.data()), run.size_bytes()) {
    static_assert(std::is_trivially_copyable_v<Record>);
  }

  std::string_view bytes = {};
};

// A pointer to a record or a number, or a span of them. The answer must fill it, unless Padded says
// otherwise.
struct RawDestination : RawBytes {
  template <class Record>
  RawDestination(Record* const& record) : RawDestination(std::span(record, record != nullptr)) {
    is_array = false;
    is_null = record == nullptr;
  }
  template <class Record, std::size_t kExtent>
  RawDestination(std::span<Record, kExtent> run)
      : RawBytes{StructNameOf<Record>(), true, run.data() == nullptr && !run.empty(),
                 run.size_bytes() / sizeof(std::remove_all_extents_t<Record>)},
        room(reinterpret_cast<char*>(run.data()), run.size_bytes()) {
    static_assert(std::is_trivially_copyable_v<Record>);
  }

  // False, with nothing written, when the bytes are too few.
  bool Take(std::string_view bytes) const {
    if (bytes.size() < shortest) return false;
    std::ranges::fill(room.subspan(bytes.copy(room.data(), room.size())), '\0');
    return true;
  }

  std::span<char> room;
  std::size_t shortest = room.size();
};

// An answer may be shorter than this record, down to `shortest` bytes; the rest becomes zeros. One
// that tells nothing would pass for a record of zeros, so 0 is for what may well be empty.
inline RawDestination Padded(RawDestination record, std::size_t shortest = 1) {
  record.shortest = shortest;
  return record;
}
