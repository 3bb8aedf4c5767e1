#include <string>

#include "Utilities/DataLibraryWrapper/LoggingStructDb.h"
#include "VelkHandle/velk_handle.h"

bool VELK_HANDLE::TraceStructure(std::string_view struct_name, std::span<const std::byte> bytes,
                                 std::span<const std::string_view> union_members, bool array,
                                 const HandleTrace::Here& here) {
  const CVelkDbParser* const database = link_.databases().GetPrimitiveDbParser();
  if (database == nullptr) return false;
  const auto log = [&](const std::string& text) {
    trace_.logger()->Log(TLogger::kMessageLog, here.file_name(), here.function_name(),
                         static_cast<int>(here.line()), "%s", text.c_str());
  };
  if (trace_.logger() == nullptr || !trace_.logger()->Wants(TLogger::kMessageLog)) {
    return database->types().FindStruct(struct_name) != nullptr;
  }
  // The database lives as long as the link.
  const LoggingStructDb structures(CVelkDbParser::Pointer(CVelkDbParser::Pointer(), database));
  const auto entries = structures.FindStructure(struct_name, bytes, union_members, array);
  if (!entries) {
    log("Cannot find specified logging structure:" + std::string(struct_name));
    return false;
  }
  std::string text;
  for (const MsgLogEntry& entry : *entries) {
    if (!text.empty()) text += '\n';
    text += entry.ToString(1);
  }
  log(text);
  return true;
}
