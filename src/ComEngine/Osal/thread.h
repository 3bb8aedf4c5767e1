// The engine's threads, locks and events, with the result codes that its code tests for: 0 for
// success and -1 for failure where a line says nothing else.
#pragma once

#include <condition_variable>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>

#include "System/wait.h"

// Learns of each thread that OsalCreateThread has started, on the creating thread and before the
// new one runs, so that log lines of engine threads find the connection they belong to. Null
// removes it.
using OsalThreadCreatedHook = void (*)(std::uint32_t creator_id, std::uint32_t new_id);
void OsalSetThreadCreatedHook(OsalThreadCreatedHook hook);

// Priority levels as sys::StartThread has them; kNoHandle when no thread could be started.
sys::Handle OsalCreateThread(std::function<void()> body, std::uint32_t priority_level,
                             std::uint32_t* thread_id = nullptr);

inline int OsalResult(bool success) { return success ? 0 : -1; }
inline int OsalResult(const sys::WaitResult& result) {
  return OsalResult(result.status == sys::WaitStatus::kSignalled);
}

// Once it has returned 0, the thread has left all of its code.
inline int OsalJoinThread(sys::Handle thread) {
  return OsalResult(sys::Wait(thread, sys::kForever));
}
inline int OsalCloseThread(sys::Handle thread) { return OsalResult(sys::CloseHandle(thread)); }
// A thread can't be stopped from outside without harm to the process: ask it to end.
inline int OsalTerminateThread(sys::Handle /*thread*/) { return -1; }
inline void OsalSleep(std::uint32_t ms) { sys::Sleep(ms); }
inline int OsalYield() {
  std::this_thread::yield();
  return 0;
}
inline bool OsalIsSameThread(std::uint32_t a, std::uint32_t b) { return a == b; }

// A recursive lock, null until it is created. The operations on a null lock report false.
using OsalLock = std::unique_ptr<std::recursive_mutex>;
inline void OsalCreateLock(OsalLock* lock) { *lock = std::make_unique<std::recursive_mutex>(); }
inline void OsalCreateSpinLock(OsalLock* lock) { OsalCreateLock(lock); }
inline void OsalDestroyLock(OsalLock* lock) { lock->reset(); }
inline bool OsalLockAcquire(const OsalLock& lock) {
  if (lock) lock->lock();
  return lock != nullptr;
}
inline bool OsalLockRelease(const OsalLock& lock) {
  if (lock) lock->unlock();
  return lock != nullptr;
}
inline bool OsalLockTryAcquire(const OsalLock& lock) { return lock && lock->try_lock(); }

inline std::recursive_mutex* OsalCreateCriticalSection() { return new std::recursive_mutex; }
inline void OsalEnterCriticalSection(std::recursive_mutex* section) { section->lock(); }
inline void OsalLeaveCriticalSection(std::recursive_mutex* section) { section->unlock(); }
inline bool OsalTryEnterCriticalSection(std::recursive_mutex* section) {
  return section->try_lock();
}
inline int OsalDeleteCriticalSection(std::recursive_mutex* section) {
  delete section;
  return 0;
}

using OsalCondition = std::unique_ptr<std::condition_variable_any>;
inline bool OsalConditionVariablesAvailable() { return true; }
inline void OsalInitConditionVariable(OsalCondition* condition) {
  *condition = std::make_unique<std::condition_variable_any>();
}
inline void OsalDestroyConditionVariable(OsalCondition* condition) { condition->reset(); }
inline void OsalSignalConditionVariable(const OsalCondition& condition) { condition->notify_one(); }
inline void OsalBroadcastConditionVariable(const OsalCondition& condition) {
  condition->notify_all();
}
// 0 when woken, which may be for nothing, else kErrorWaitTimeout. The caller holds the lock, once.
std::uint32_t OsalWaitConditionVariable(const OsalCondition& condition, const OsalLock& lock,
                                        std::uint32_t timeout_ms);

inline sys::Handle OsalCreateEvent() { return sys::CreateEvent(sys::Reset::kManual, false); }
inline sys::Handle OsalOpenEvent(const char* name) { return sys::OpenEvent(name); }
inline int OsalPollEvent(sys::Handle event) { return OsalResult(sys::Wait(event, 0)); }
inline int OsalSetEvent(sys::Handle event) { return OsalResult(sys::SetEvent(event)); }
inline int OsalResetEvent(sys::Handle event) { return OsalResult(sys::ResetEvent(event)); }
inline int OsalCloseEvent(sys::Handle event) { return OsalResult(sys::CloseHandle(event)); }
// 100 plus the index of the lowest signalled event, or -1, also when the time is up.
int OsalWaitForEvents(const sys::Handle* events, std::size_t count, bool wait_all,
                      std::uint32_t timeout_ms);

// The name may be null.
inline sys::Handle OsalCreateSemaphore(const char* name, std::int32_t initial_count,
                                       std::int32_t maximum_count) {
  return sys::CreateSemaphore(initial_count, maximum_count, name ? name : "");
}
inline int OsalReleaseSemaphore(sys::Handle semaphore) {
  return OsalResult(sys::ReleaseSemaphore(semaphore));
}
inline int OsalWaitSemaphore(sys::Handle semaphore, std::uint32_t timeout_ms) {
  return OsalResult(sys::Wait(semaphore, timeout_ms));
}
inline int OsalCloseSemaphore(sys::Handle semaphore) {
  return OsalResult(sys::CloseHandle(semaphore));
}
