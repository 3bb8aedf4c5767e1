// The message databases that the library carries.
//
// Whoever knows the real layouts of a target puts them into the data folder, share/velk/ beside the
// library: "modem.db" or, without it, "modem.xml" takes the place of both forms, and so do "ap.db"
// and "ap.xml". So look at the content before loading it: a "container" may be XML. Containers of
// other makers need their key there too, the 256 bytes of "database.key".
#pragma once

#include <optional>
#include <string>
#include <string_view>

enum LibraryResourceId {
  kModemDatabase = 2031,
  kModemDatabaseXml = 2058,
  kApDatabase = 2063,
  kApDatabaseXml = 2064,
};

// The bytes stay where they are while the library is loaded. Empty for an unknown id, and when the
// file in its place can't be read.
std::string_view LibraryResource(int id);
// The same, whatever lies in the data folder.
std::string_view BuiltInResource(int id);

// The file in a data folder that takes a resource's place, if there is one. Empty when it can't be
// read: the built-in layouts would give wrong values for its target.
std::optional<std::string> ReadResourceFile(int id, std::string_view data_folder);
