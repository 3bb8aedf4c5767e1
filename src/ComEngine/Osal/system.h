// Memory, libraries, devices without a driver, and messages for the person at the machine.
#pragma once

#include <cstddef>
#include <cstdlib>
#include <string>
#include <vector>

#include "System/system.h"

inline void* OsalMalloc(std::size_t size) { return std::malloc(size); }
inline void OsalFree(void* block) { std::free(block); }
// Whether the four bytes there can't be read.
inline bool OsalIsBadReadPtr(const void* address) {
  return !sys::IsReadable(address) || !sys::IsReadable(static_cast<const char*>(address) + 3);
}

inline void* OsalLoadLibrary(const char* name) { return sys::LoadLibrary(name); }
inline int OsalFreeLibrary(void* module) { return sys::FreeLibrary(module) ? 0 : -1; }
inline void* OsalGetProcAddress(void* module, const char* name) {
  return sys::FindSymbol(module, name);
}

struct OsalDevicePair {
  std::wstring description;
  std::wstring hardware_id;
};
bool OsalListDriverlessDevices(std::vector<OsalDevicePair>* devices);

// Level 1 is a warning, 2 an error, any other an information. Nobody is kept waiting: the text goes
// to the debug output and the standard error output.
void OsalMessageBox(int level, const char* text);
bool OsalSetMessageBoxSuppressed(bool on);  // answers `on`
bool OsalIsMessageBoxSuppressed();
