#include "ComEngine/Osal/thread.h"

#include <atomic>
#include <chrono>
#include <utility>

#include "CommonUtility/Portable/wait.h"
#include "System/system.h"

namespace {
std::atomic<OsalThreadCreatedHook> g_thread_created_hook{nullptr};
}  // namespace

void OsalSetThreadCreatedHook(OsalThreadCreatedHook hook) { g_thread_created_hook = hook; }

sys::Handle OsalCreateThread(std::function<void()> body, std::uint32_t priority_level,
                             std::uint32_t* thread_id) {
  return sys::StartThread(std::move(body), priority_level, thread_id, [](std::uint32_t new_id) {
    const OsalThreadCreatedHook hook = g_thread_created_hook;
    if (hook) hook(sys::CurrentThreadId(), new_id);
  });
}

std::uint32_t OsalWaitConditionVariable(const OsalCondition& condition, const OsalLock& lock,
                                        std::uint32_t timeout_ms) {
  if (timeout_ms == sys::kForever) {
    condition->wait(*lock);
    return sys::kErrorNone;
  }
  const auto status = condition->wait_for(*lock, std::chrono::milliseconds(timeout_ms));
  return status == std::cv_status::timeout ? sys::kErrorWaitTimeout : sys::kErrorNone;
}

int OsalWaitForEvents(const sys::Handle* events, std::size_t count, bool wait_all,
                      std::uint32_t timeout_ms) {
  const int result = PortableWaitForObjects(events, count, wait_all, timeout_ms);
  return result == kWaitTimeout ? kWaitFailed : result;
}
