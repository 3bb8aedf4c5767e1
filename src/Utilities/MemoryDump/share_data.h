// What the steps of one memory dump have in common: the target, and the file.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "Utilities/DataLibraryWrapper/velk_db_parser.h"
#include "Utilities/MemoryDump/dump_commands.h"
#include "Utilities/MemoryDump/dump_file.h"
#include "Utilities/MemoryDump/dump_log.h"
#include "Utilities/MemoryDump/ilm_queue.h"
#include "Utilities/MemoryDump/swla_memory_reader.h"

// A kind of report, by the names of its message and its struct in the target's database.
struct DumpReport {
  const char* message;
  const char* layout;
};
inline constexpr DumpReport kRangeReport{"MSG_ID_DHL_IND_QUERY_MEMORY_RANGE",
                                         "dhl_ind_query_memory_range_struct"};
inline constexpr DumpReport kMemoryReport{"MSG_ID_DHL_IND_READ_MEMORY_REPORT",
                                          "dhl_ind_read_memory_report_struct"};
inline constexpr DumpReport kSwlaHeaderReport{"MSG_ID_DHL_IND_SWLA_QUERY_HEADER_REPORT",
                                              SwlaMemoryReader::kReport};

class ShareData {
 public:
  using CommandSender = std::function<bool(std::string_view command)>;

  ShareData(const HandleTrace& trace, CVelkDbParser::Pointer database, CommandSender sender,
            std::function<bool()> is_canceled, std::uint32_t timeout_ms);

  // By the caller, or with the connection. Nothing is sent from then on, and waits end.
  bool IsCanceled() { return reports_.IsClosed() || is_canceled_(); }

  // Begins the file. False also when the database lacks something that every dump needs; nothing
  // else may be asked of the target then.
  bool OnDumpBegin(const std::string& path);

  // What the target has reported before is no answer to it, and is forgotten.
  bool SendCommand(std::string_view command);
  // Nothing when none comes in time.
  std::optional<IlmStruct> NextReport(const DumpReport& kind);
  // Nothing when the report has no such member.
  std::optional<std::uint32_t> GetMember(const IlmStruct& report, const DumpReport& kind,
                                         const char* member) const;

  const DumpLog& log() const { return log_; }
  const CommandConstructor& commands() const { return commands_; }
  const SwlaMemoryReader& swla() const { return swla_; }
  IlmQueue& reports() { return reports_; }
  DumpFileWriter& file() { return file_; }

 private:
  using Names = std::initializer_list<const char*>;
  bool HasMembers(const char* struct_name, Names members) const;
  bool HasValues(const edb::EnumDef* values, const char* enum_name, Names names) const;

  const DumpLog log_;
  const CVelkDbParser::Pointer database_;
  const CommandSender sender_;
  const std::function<bool()> is_canceled_;
  const std::uint32_t timeout_ms_;
  const CommandConstructor commands_;
  const SwlaMemoryReader swla_;
  IlmQueue reports_;
  DumpFileWriter file_;
};
