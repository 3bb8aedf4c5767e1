// Time, libraries and the machine, as the APIs' code asks for them.
#pragma once

#include <chrono>
#include <cstdint>
#include <string>

#include "System/system.h"
#include "System/text.h"

// The local time in units of 100 ns since 1601.
inline void PortableGetLocalFileTime(std::uint64_t* out) { *out = sys::LocalFileTime(); }
inline void PortableFileTimeToSystemTime(const std::uint64_t* value, sys::SystemTime* out) {
  *out = sys::FromFileTime(*value);
}
// Negative when `second` is the earlier one; 0 when one of them is no date.
inline std::int64_t PortableSystemTimeDiffMs(const sys::SystemTime& first,
                                             const sys::SystemTime& second) {
  std::uint64_t from = 0;
  std::uint64_t to = 0;
  if (!sys::ToFileTime(first, &from) || !sys::ToFileTime(second, &to)) return 0;
  return static_cast<std::int64_t>(to - from) / 10'000;
}
inline std::int64_t PortableQueryPerformanceCounter() {
  return std::chrono::steady_clock::now().time_since_epoch().count();
}

inline void* PortableLoadLibrary(const char* path) { return sys::LoadLibrary(path); }
inline void* PortableLoadLibraryW(const wchar_t* path) {
  return sys::LoadLibrary(sys::Narrow(path));
}
inline bool PortableFreeLibrary(void* module) { return sys::FreeLibrary(module); }
inline void* PortableGetProcAddress(void* module, const char* name) {
  return sys::FindSymbol(module, name);
}

// 0, or -1 with the name "Unknow".
inline int PortableGetComputerName(std::string* out) {
  *out = sys::ComputerName();
  if (!out->empty()) return 0;
  *out = "Unknow";
  return -1;
}

inline void PortableDebugPrint(const std::string& text) { sys::DebugOutput(text); }
