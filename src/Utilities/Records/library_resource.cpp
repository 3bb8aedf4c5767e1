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
  const char* files[2];  // the first that exists takes its place
};

constexpr Resource kResources[] = {
    {kModemDatabase, velk_modem_db, velk_modem_db_end, {"modem.db", "modem.xml"}},
    {kModemDatabaseXml, velk_modem_xml, velk_modem_xml_end, {"modem.xml"}},
    {kApDatabase, velk_ap_db, velk_ap_db_end, {"ap.db", "ap.xml"}},
    {kApDatabaseXml, velk_ap_xml, velk_ap_xml_end, {"ap.xml"}},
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
  static auto& files = *new std::map<int, std::optional<std::string>>;
  const std::lock_guard guard(lock);
  const auto [file, is_new] = files.try_emplace(id);
  if (is_new) file->second = ReadResourceFile(id, DataFolder());
  if (file->second) return *file->second;
  return {resource->begin, resource->end};
}

std::optional<std::string> ReadResourceFile(int id, std::string_view data_folder) {
  const Resource* const resource = FindResource(id);
  if (!resource) return std::nullopt;
  for (const char* name : resource->files) {
    if (!name) break;
    const std::string path = std::string(data_folder) + name;
    if (auto content = sys::ReadWholeFile(path)) {
      sys::DebugOutput("Message database: \"" + path + "\"\n");
      return content;
    }
  }
  return std::nullopt;
}
