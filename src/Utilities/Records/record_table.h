// The members of every record that callers pass, as their headers lay them out.
//
// The build writes the table from the headers (tools/record_reader), so a member that is added
// there is known here. It is constant data: nothing runs at start-up, and any thread may read it.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>

namespace records {

// Characters and enumerations are numbers, signed or not. A flag is a bool, stored as 0 or 1; a
// record is a struct or a union; a pointer may point to anything.
enum class Kind : std::uint8_t { kSigned, kUnsigned, kFlag, kFloat, kRecord, kPointer };

// VELK_CAPPED_BY, VELK_LOW_BYTES and VELK_UNUSED of velk/types.h.
enum Mark : std::uint8_t { kCapped = 1, kLowBytes = 2, kUnused = 4 };

struct Record;

struct Member {
  static constexpr std::size_t kMaxDimensions = 4;

  std::string_view name = {};
  std::uint32_t offset = 0;  // from the start of its record
  std::uint32_t size = 0;    // of one element
  Kind kind = Kind::kUnsigned;
  std::uint8_t dimensions = 0;                 // 0 for a single value
  std::uint32_t extents[kMaxDimensions] = {};  // outermost first
  const Record* record = nullptr;              // what each element is made of; null but for kRecord
  // The member of the same record that tells how many elements of the last dimension are valid.
  // Null when all are.
  const Member* count = nullptr;
  std::uint8_t marks = 0;

  constexpr bool Has(Mark mark) const { return (marks & mark) != 0; }
  constexpr std::span<const std::uint32_t> Extents() const { return {extents, dimensions}; }
};

struct Record {
  std::string_view name;
  std::uint32_t size;
  bool is_union;
  std::span<const Member> members;  // in the order of the header
};

// The record that a pointer points to: `RecordOf(request)`. The pointer itself is not read. A type
// that none of these headers declares fails to link.
template <class T>
const Record& RecordOf(const T* pointer);

// Null when none of these headers declares a record of that name.
const Record* FindRecord(std::string_view name);

// Sorted by name.
std::span<const Record* const> AllRecords();

}  // namespace records
