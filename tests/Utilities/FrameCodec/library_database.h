// The database that lays out the library's own messages.
#pragma once

#include "Utilities/DataLibraryWrapper/velk_db_parser.h"
#include "Utilities/Records/library_resource.h"

inline const CVelkDbParser& LibraryDatabase() {
  static const CVelkDbParser::Pointer database =
      CVelkDbParser::LoadEmbedded(LibraryResource(kModemDatabaseXml));
  return *database;
}
