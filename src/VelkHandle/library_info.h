// What the library tells about its own file. The texts live as long as the library.
#pragma once

#include <cstdint>

struct LibraryVersion {
  std::uint32_t major = 0, minor = 0, build = 0, revision = 0;
};
extern const LibraryVersion kLibraryVersion;

const char* GetDllVersionString();
const char* GetDllCommentsString();
const char* GetDllFileTimeString();  // in local time
const wchar_t* GetDllFilePathW();
