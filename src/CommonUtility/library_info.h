// What the library tells about its own file.
#pragma once

#include <cstdint>
#include <string>

struct LibraryVersion {
  std::uint32_t major = 0, minor = 0, build = 0, revision = 0;
};
extern const LibraryVersion kLibraryVersion;
// Any output may be null.
void GetLibraryVersion(std::uint32_t* major, std::uint32_t* minor, std::uint32_t* build,
                       std::uint32_t* revision);

std::string LibraryVersionText(const char* name);  // "NAME_v1.0.00"
// When the file was written, in local time; empty when that can't be told. Builds are reproducible
// and hold no date, so this is the nearest there is.
std::string LibraryFileTime();

// What the modem API tells. Callers may keep these texts.
const char* GetDllVersionString();
const char* GetDllCommentsString();
const char* GetDllFileTimeString();
const wchar_t* GetDllFilePathW();
