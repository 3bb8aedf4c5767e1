// Which memory a target has, and how its generation dumps the kind that needs a header ("SWLA"):
// all ranges of such a type go into one entry, behind a header that the target gives.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "Utilities/DataLibraryWrapper/velk_db_parser.h"
#include "Utilities/MemoryDump/dump_commands.h"
#include "Utilities/MemoryDump/dump_log.h"

class SwlaMemoryReader {
 public:
  static constexpr char kReport[] = "dhl_ind_swla_query_header_report_struct";

  // The target's message database, which outlives it, tells the generation.
  SwlaMemoryReader(const DumpLog& log, const CVelkDbParser& database);

  // Empty for a type that the database doesn't know.
  std::string GetMemTypeString(std::uint32_t memory_type) const;
  bool IsSwla(const std::string& type_name) const;
  // Of the entry for such memory.
  std::string GetFileName(const std::string& type_name) const;
  // Nothing when the database lacks its layout.
  std::optional<std::string> GetQuerySwlaHeaderCommand(const CommandConstructor& commands,
                                                       std::uint32_t memory_type) const;
  // What the entry begins with, from the parts of the target's report. Nothing when the report
  // doesn't hold what it announces.
  std::optional<std::string> HandleSwlaHeaderReport(std::string_view local,
                                                    std::string_view peer) const;

 private:
  enum Generation { k90 = 90, k91, k92 };
  static Generation GetTargetGeneration(const edb::TypeEnvironment& types);
  std::optional<std::string> GetDescriptors(std::string_view local) const;

  const DumpLog log_;
  const CVelkDbParser& database_;
  const Generation generation_;
};
