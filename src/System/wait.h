// Events, semaphores and threads that one call can wait for together.
//
// A handle is a number that is never used twice, so a stale one fails cleanly. Every function may
// be called from any thread. Locks and condition variables are those of the C++ library.
#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string_view>

namespace sys {

using Handle = std::uintptr_t;
inline constexpr Handle kNoHandle = 0;

inline constexpr std::uint32_t kForever = 0xFFFFFFFF;  // as a time-out in milliseconds

enum class Reset { kAutomatic, kManual };

// With a name, what this process has open under that name already, if anything; each handle is
// closed for itself.
Handle CreateEvent(Reset reset, bool signalled, std::string_view name = {});
Handle CreateSemaphore(std::int32_t initial, std::int32_t maximum, std::string_view name = {});
Handle OpenEvent(std::string_view name);  // kNoHandle when there is none

bool SetEvent(Handle event);
bool ResetEvent(Handle event);
// Releases the threads that wait at this moment (one, for an automatic event) and leaves the event
// clear.
bool PulseEvent(Handle event);
bool ReleaseSemaphore(Handle semaphore);

// Closes any handle of this layer. Threads that wait on it see a failure.
bool CloseHandle(Handle handle);

enum class WaitStatus { kSignalled, kTimeout, kFailed };
struct WaitResult {
  WaitStatus status;
  std::uint32_t index = 0;  // the lowest signalled handle; 0 when all were asked for
};

// An automatic event or a semaphore is taken by exactly one waiter; waiting for all takes all of
// them or none. A thread's handle is signalled once the thread has ended.
WaitResult Wait(Handle handle, std::uint32_t timeout_ms);
WaitResult WaitForMany(std::span<const Handle> handles, bool all, std::uint32_t timeout_ms);

// The levels that both thread layers use; any other number means normal.
enum : std::uint32_t {
  kPriorityLowest = 0,
  kPriorityInherited = 1,
  kPriorityAboveNormal = 2,
  kPriorityTimeCritical = 3,
};

// `announce`, when given, learns the new thread's id before the thread runs `body`; it is called
// on the creating thread. The handle is the caller's to close; kNoHandle means that no thread
// could be started.
Handle StartThread(std::function<void()> body, std::uint32_t priority,
                   std::uint32_t* thread_id = nullptr,
                   const std::function<void(std::uint32_t)>& announce = nullptr);

std::uint32_t CurrentThreadId();
std::uint32_t CurrentProcessId();
void Sleep(std::uint32_t ms);
std::uint32_t TickCount();  // milliseconds of a clock that never jumps; wraps at 32 bits

}  // namespace sys
