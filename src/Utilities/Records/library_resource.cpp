#include "Utilities/Records/library_resource.h"

#include <algorithm>
#include <map>
#include <mutex>

#include "System/file.h"
#include "System/system.h"
#include "Utilities/DataLibraryWrapper/data_folder.h"

// Defined in embedded.S.
extern "C" {
extern const char velk_modem_db[], velk_modem_db_end[];
extern const char velk_modem_xml[], velk_modem_xml_end[];
extern const char velk_ap_db[], velk_ap_db_end[];
extern const char velk_ap_xml[], velk_ap_xml_end[];
}

namespace {

struct Resource {
  int id;
  const char* begin;
  const char* end;
  std::string_view processor;
};

constexpr Resource kResources[] = {
    {kModemDatabase, velk_modem_db, velk_modem_db_end, "modem"},
    {kModemDatabaseXml, velk_modem_xml, velk_modem_xml_end, "modem"},
    {kApDatabase, velk_ap_db, velk_ap_db_end, "ap"},
    {kApDatabaseXml, velk_ap_xml, velk_ap_xml_end, "ap"},
};

const Resource* FindResource(int id) {
  const auto found = std::ranges::find(kResources, id, &Resource::id);
  return found == std::end(kResources) ? nullptr : found;
}

}  // namespace

std::string_view LibraryResource(int id) {
  const Resource* const resource = FindResource(id);
  if (!resource) return {};
  static std::mutex lock;
  // Never destroyed: databases that were read from these are in use while the program exits.
  static auto& files = *new std::map<std::string_view, std::optional<std::string>>;
  const std::lock_guard guard(lock);
  const auto [file, is_new] = files.try_emplace(resource->processor);
  if (is_new) file->second = ReadResourceFile(id, DataFolder());
  if (file->second == "") {  // perhaps it can be read the next time
    files.erase(file);
    return {};
  }
  return file->second ? std::string_view(*file->second) : BuiltInResource(id);
}

std::string_view BuiltInResource(int id) {
  const Resource* const resource = FindResource(id);
  if (!resource) return {};
  return {resource->begin, resource->end};
}

std::optional<std::string> ReadResourceFile(int id, std::string_view data_folder) {
  const Resource* const resource = FindResource(id);
  if (!resource) return std::nullopt;
  for (const char* extension : {".db", ".xml"}) {
    const std::string path =
        std::string(data_folder) + std::string(resource->processor) + extension;
    if (auto content = sys::ReadWholeFile(path)) {
      sys::DebugOutput("Message database: \"" + path + "\"\n");
      return content;
    }
    if (sys::LastError() != sys::kErrorNotFound && sys::FolderExists(data_folder)) {
      sys::DebugOutput("Message database: \"" + path +
                       "\" can't be read: " + sys::ErrorText(sys::LastError()) + '\n');
      return "";
    }
  }
  return std::nullopt;
}
