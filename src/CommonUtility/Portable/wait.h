// Events, waits and threads with the result codes that the APIs' code tests for.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <utility>

#include "System/wait.h"

enum : int {
  kWaitSignalled = 100,  // plus the index of the lowest signalled handle
  kWaitTimeout = 111,
  kWaitFailed = -1,
};

inline int PortableWaitResult(const sys::WaitResult& result) {
  switch (result.status) {
    case sys::WaitStatus::kSignalled:
      return kWaitSignalled + static_cast<int>(result.index);
    case sys::WaitStatus::kTimeout:
      return kWaitTimeout;
    default:
      return kWaitFailed;
  }
}

inline int PortableWaitForObject(sys::Handle handle, std::uint32_t timeout_ms) {
  return PortableWaitResult(sys::Wait(handle, timeout_ms));
}

inline int PortableWaitForObjects(const sys::Handle* handles, std::size_t count, bool wait_all,
                                  std::uint32_t timeout_ms) {
  return PortableWaitResult(sys::WaitForMany({handles, count}, wait_all, timeout_ms));
}

// The name may be null.
inline sys::Handle PortableCreateEvent(bool manual_reset, bool initially_signalled,
                                       const char* name = nullptr) {
  return sys::CreateEvent(manual_reset ? sys::Reset::kManual : sys::Reset::kAutomatic,
                          initially_signalled, name ? name : "");
}

// 0 or -1.
inline int PortableSetEvent(sys::Handle event) { return sys::SetEvent(event) ? 0 : -1; }
inline int PortableResetEvent(sys::Handle event) { return sys::ResetEvent(event) ? 0 : -1; }
inline int PortableCloseHandle(sys::Handle handle) { return sys::CloseHandle(handle) ? 0 : -1; }

inline bool PortableIsEqual(std::uint32_t a, std::uint32_t b) { return a == b; }

// Priority levels as sys::StartThread has them. `thread_id` gets 0 when no thread could be started.
inline sys::Handle PortableStartThread(std::function<void()> body, std::uint32_t priority_level,
                                       std::uint32_t* thread_id = nullptr) {
  if (thread_id) *thread_id = 0;
  return sys::StartThread(std::move(body), priority_level, thread_id);
}

// A lock in a record that has no constructor of its own.
using CriticalSection = std::unique_ptr<std::recursive_mutex>;
inline void PortableInitCriticalSection(CriticalSection* section) {
  *section = std::make_unique<std::recursive_mutex>();
}
inline void PortableEnterCriticalSection(CriticalSection* section) { (*section)->lock(); }
inline void PortableLeaveCriticalSection(CriticalSection* section) { (*section)->unlock(); }
inline void PortableDeleteCriticalSection(CriticalSection* section) { section->reset(); }
