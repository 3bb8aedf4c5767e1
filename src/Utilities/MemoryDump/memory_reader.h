// Brings a target's memory into the dump's file, one range at a time.
#pragma once

#include <cstddef>
#include <cstdint>

#include "Utilities/MemoryDump/range_reader.h"
#include "Utilities/MemoryDump/share_data.h"

class MemoryReader {
 public:
  explicit MemoryReader(ShareData* share) : share_(*share) {}

  // Begins the one entry that takes all ranges of such a type.
  bool ReadSwlaHeader(const MemoryType& memory);
  // Into an entry of its own, or into that of the type.
  bool ReadMemory(const MemoryType& memory, std::size_t index, bool own_entry);

 private:
  bool WriteFileHeader(const MemoryType& memory, const MemoryRange& range);
  // Whether the report is the next one, and holds the `length` bytes that it announces.
  bool Follows(const IlmStruct& report, std::uint8_t token, std::uint32_t length,
               std::uint32_t left) const;

  ShareData& share_;
};
