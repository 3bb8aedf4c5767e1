// The commands by which a target's memory is dumped, as they go to the channel.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>

#include "Utilities/DataLibraryWrapper/velk_db_parser.h"
#include "Utilities/MemoryDump/dump_log.h"

// A stretch of the target's memory.
struct MemoryRange {
  std::uint32_t address = 0;
  std::uint32_t size = 0;
  bool operator==(const MemoryRange&) const = default;
};

class CommandConstructor {
 public:
  // The target's message database numbers the commands and lays them out. It outlives this.
  CommandConstructor(const DumpLog& log, const CVelkDbParser& database);
  bool IsBound() const;  // whether it has a number for each

  std::string GetQueryMemoryRangeCommand() const;
  std::string Get90QuerySwlaHeaderCommand() const;
  // These two give nothing when the database lacks their layout.
  std::optional<std::string> Get91QuerySwlaHeaderCommand(std::uint32_t memory_type) const;
  // The target answers with reports whose tokens count up from this one.
  std::optional<std::string> GetReadMemoryAddressCommand(std::uint32_t memory_type,
                                                         const MemoryRange& range,
                                                         std::uint8_t token) const;

 private:
  struct Value {
    const char* member;
    std::uint32_t value;
  };
  // What the command has no member for is left out: older targets know fewer.
  std::string GetCommand(const char* name, std::initializer_list<Value> values) const;

  const DumpLog log_;
  const CVelkDbParser& database_;
  const edb::EnumDef* const numbers_;
  const bool with_checksum_;
};
