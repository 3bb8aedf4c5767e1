#include <string>

#include "Utilities/DataLibraryWrapper/logging_struct_db.h"
#include "Utilities/Records/library_resource.h"
#include "VelkHandle/velk_handle.h"

bool VELK_HANDLE::TraceStructure(std::string_view struct_name, std::span<const std::byte> bytes,
                                 std::span<const std::string_view> union_members, bool array,
                                 const HandleTrace::Here& here) {
  TLogger::ILogger* const logger = trace_.logger();
  if (logger == nullptr || !logger->Wants(TLogger::kMessageLog)) return false;
  const auto log = [&](const std::string& text) {
    logger->Log(TLogger::kMessageLog, here.file_name(), here.function_name(),
                static_cast<int>(here.line()), "%s", text.c_str());
  };

  // Not the link's database: these are our own records, which a target may lay out otherwise.
  CVelkDbParser::Pointer database = structures_.Get();
  if (database == nullptr) {
    database = CVelkDbParser::LoadEmbedded(BuiltInResource(kModemDatabaseXml));
    if (database == nullptr) return false;
    structures_.Set(database);
  }

  const auto entries =
      LoggingStructDb(database).FindStructure(struct_name, bytes, union_members, array);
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
