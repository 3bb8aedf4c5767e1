#include "ApVELK/Platform/brom_log.h"

#include "System/wait.h"
#include "VelkHandle/handle_table.h"
#include "burnkit/debug.h"

namespace {

void LogBromInfo(void* context, std::uint32_t thread_id, const char* text) {
  const ThreadHandleMap& threads = ThreadHandleMap::Instance();
  const int handle = threads.IsEmpty() ? static_cast<int>(reinterpret_cast<std::intptr_t>(context))
                                       : threads.Find(thread_id);
  const bool exists = handle >= 0 && handle < MHA::kHandles;
  TLogger::ILogger* const logger = MHA::Instance().GetHandle(exists ? handle : 0).trace().logger();
  logger->Log(TLogger::kError, __FILE__, __func__, __LINE__, "[AP_VELK] BROM: <%d> %s", handle,
              text);
}

}  // namespace

ThreadHandleMap& ThreadHandleMap::Instance() {
  static ThreadHandleMap& map = *new ThreadHandleMap;
  return map;
}

bool ThreadHandleMap::Register(int handle) {
  const std::lock_guard guard(lock_);
  return handles_.try_emplace(sys::CurrentThreadId(), handle).second;
}

int ThreadHandleMap::Find(std::uint32_t thread_id) const {
  const std::lock_guard guard(lock_);
  const auto found = handles_.find(thread_id);
  return found != handles_.end() ? found->second : 0;
}

void ThreadHandleMap::RemoveHandle(int handle) {
  const std::lock_guard guard(lock_);
  std::erase_if(handles_, [handle](const auto& row) { return row.second == handle; });
}

bool ThreadHandleMap::IsEmpty() const {
  const std::lock_guard guard(lock_);
  return handles_.empty();
}

void AP_StartBromLogObserver(int handle) {
  Brom_DebugOn();
  Brom_Debug_SetVelkCoreLogObserver(reinterpret_cast<void*>(std::intptr_t{handle}), LogBromInfo);
}
