#include "System/library_file.h"

#include <dlfcn.h>
#include <link.h>

#include <filesystem>

namespace sys {

std::string LibraryFile(void* library) {
  link_map* map = nullptr;
  if (library == nullptr || dlinfo(library, RTLD_DI_LINKMAP, &map) != 0) return {};
  std::error_code unknown;
  return std::filesystem::canonical(map->l_name, unknown);
}

}  // namespace sys
