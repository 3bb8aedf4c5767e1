// C streams and paths with the results that the APIs' code tests for: true for success, or 0 and
// -1 where a line says so. Both kinds of slash are accepted.
#pragma once

#include <cstddef>
#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <string>

#include "System/file.h"
#include "System/text.h"

inline char PortablePathSeparator() { return '/'; }

inline std::FILE* PortableFsOpen(const char* path, const char* mode) {
  return sys::OpenFile(path, mode);
}
inline std::FILE* PortableWFsOpen(const wchar_t* path, const char* mode) {
  return sys::OpenFile(sys::Narrow(path), mode);
}

// True when all items were transferred; `transferred` tells how many.
bool PortableFRead(void* buffer, std::size_t item_size, std::size_t count, std::FILE* stream,
                   std::size_t* transferred = nullptr);
bool PortableFWrite(const void* buffer, std::size_t item_size, std::size_t count, std::FILE* stream,
                    std::size_t* transferred = nullptr);
[[gnu::format(printf, 2, 3)]] bool PortableFPrintf(std::FILE* stream, const char* format, ...);
inline bool PortableFSeek(std::FILE* stream, std::int64_t offset, int origin) {
  return std::fseek(stream, offset, origin) == 0;
}
// Stores -1 when the position can't be told.
bool PortableFTell(std::FILE* stream, std::int64_t* position);
inline bool PortableFFlush(std::FILE* stream) { return std::fflush(stream) == 0; }
inline bool PortableFClose(std::FILE* stream) { return std::fclose(stream) == 0; }

// False leaves `out` as it was.
bool PortableReadFileToString(const wchar_t* path, std::string* out);

inline int PortableRemoveFile(const char* path) { return sys::RemoveFile(path) ? 0 : -1; }
// mode: 0 exists, 2 can be written, 4 can be read, 6 both. 0 or -1.
inline int PortableAccess(const char* path, int mode) {
  return sys::CanAccess(path, (mode & 4) != 0, (mode & 2) != 0) ? 0 : -1;
}
inline bool PortableFileExists(const char* path) { return sys::FileExists(path); }
inline bool PortableFileExistsW(const wchar_t* path) { return sys::FileExists(sys::Narrow(path)); }
inline bool PortableIsDirectory(const char* path) { return sys::FolderExists(path); }
// One level; 0, or -1 when it can't be made or is there already.
inline int PortableMakeDirectory(const char* path) {
  std::error_code error;
  return std::filesystem::create_directory(sys::NativePath(path), error) ? 0 : -1;
}

// Both change the path in place.
void PortableStripPath(std::wstring* path);  // leaves the file's name
void PortableRemoveExtension(std::wstring* path);
