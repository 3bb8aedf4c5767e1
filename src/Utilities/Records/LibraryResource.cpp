#include "Utilities/Records/LibraryResource.h"

#include "System/file.h"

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

}  // namespace

std::string LibraryResource(int id) {
  return LibraryResource(id, sys::ModuleFolder() + VELK_DATA_FOLDER);
}

std::string LibraryResource(int id, std::string_view data_folder) {
  for (const Resource& resource : kResources) {
    if (resource.id != id) continue;
    for (const char* file : resource.files) {
      if (!file) continue;
      auto content = sys::ReadWholeFile(std::string(data_folder) + file);
      if (content) return *std::move(content);
    }
    return {resource.begin, resource.end};
  }
  return {};
}
