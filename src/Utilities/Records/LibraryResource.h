// The message databases that the library carries.
#pragma once

#include <string>
#include <string_view>

// In both forms, a container and XML, for the modem and for the application processor.
enum LibraryResourceId {
  kModemDatabase = 2031,
  kModemDatabaseXml = 2058,
  kApDatabase = 2063,
  kApDatabaseXml = 2064,
};

// The bytes of a resource; empty for an unknown id. Whoever knows the real layouts of a target puts
// them into the data folder, share/velk/ beside the library: "modem.db" and "ap.db" take the place
// of the containers, "modem.xml" and "ap.xml" that of both forms. So look at the content before
// loading it: a "container" may be XML.
std::string LibraryResource(int id);

// The same with another data folder.
std::string LibraryResource(int id, std::string_view data_folder);
