#include "Utilities/DataLibraryWrapper/data_folder.h"

#include "System/file.h"

std::string& DataFolder() {
  // Never destroyed: a thread may still open a database while the program exits.
  static std::string& folder = *new std::string(sys::ModuleFolder() + VELK_DATA_FOLDER);
  return folder;
}
