// The database that lays out the library's own messages.
#pragma once

#include "Utilities/DataLibraryWrapper/VelkDbParser.h"
#include "Utilities/Records/LibraryResource.h"

inline const CVelkDbParser& LibraryDatabase() {
  static const CVelkDbParser::Pointer database =
      CVelkDbParser::LoadEmbedded(LibraryResource(kModemDatabaseXml));
  return *database;
}
