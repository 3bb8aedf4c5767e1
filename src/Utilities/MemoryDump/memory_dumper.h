// Copies a target's memory into a file, over a DHL link.
//
// The target says which memory it has, and then sends one range after the other. Its reports come
// on the thread that serves the link; the dump itself runs on the thread that asks for it. An
// object serves one dump.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "CommonUtility/HandleTrace.h"
#include "Utilities/DataLibraryWrapper/VelkDbParser.h"
#include "Utilities/MemoryDump/dump_commands.h"
#include "Utilities/MemoryDump/dump_file.h"
#include "Utilities/MemoryDump/ilm_queue.h"
#include "Utilities/MemoryDump/swla_memory_reader.h"

class MemoryDumper {
 public:
  using CommandSender = std::function<bool(std::string_view command)>;
  static constexpr std::uint32_t kTimeoutMs = 20000;  // for each report

  // `database` is the target's own.
  MemoryDumper(const HandleTrace& trace, CVelkDbParser::Pointer database, CommandSender sender,
               std::uint32_t timeout_ms = kTimeoutMs);

  // False when anything is missing in the file. What could be read is there all the same.
  bool DumpMemory(const std::string& path);
  void OnFrameNotification(std::string_view frame) { reports_.OnFrameNotification(frame); }
  void Cancel() { reports_.Close(); }  // the dump fails soon

 private:
  struct MemoryType {
    std::uint32_t id;
    std::string name;
    std::vector<MemoryRange> ranges;

    void Add(const MemoryRange& range);
    std::uint64_t Size() const;
  };

  bool IsBound() const;
  bool GetMemoryRange();
  bool AddRanges(std::string_view blocks, std::int32_t types);
  MemoryType& TypeOf(std::uint32_t id);

  bool ReadMemoryTypes();
  bool ReadSwlaHeader(const MemoryType& memory);
  // Into an entry of its own, or into that of the type.
  bool ReadMemory(const MemoryType& memory, std::size_t index, bool own_entry);

  // Nothing when the command can't be sent, or when no such report comes in time.
  std::optional<IlmStruct> Ask(const std::string& command, const char* report_name);
  std::optional<IlmStruct> NextReport(const char* name);
  // A member of a report; nothing when it has none of that name.
  std::optional<std::uint32_t> GetMember(const IlmStruct& report, const char* struct_name,
                                         const char* member) const;

  const HandleTrace trace_;
  const CVelkDbParser::Pointer database_;
  const CommandSender sender_;
  const std::uint32_t timeout_ms_;
  const CommandConstructor commands_;
  const SwlaMemoryReader swla_;
  IlmQueue reports_;
  std::vector<MemoryType> memory_;
  DumpFileWriter file_;
};
