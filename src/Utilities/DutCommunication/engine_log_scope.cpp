#include "Utilities/DutCommunication/engine_log_scope.h"

#include <cstdint>
#include <map>
#include <mutex>

#include "ComEngine/Osal/thread.h"
#include "ComEngine/engine_log.h"
#include "System/fork.h"
#include "System/wait.h"

namespace {

thread_local const HandleTrace* scope = nullptr;

// Never destroyed: threads may outlive the static objects of a program that exits.
struct EngineThreads {
  std::mutex lock;
  std::map<std::uint32_t, HandleTrace> traces;
};
EngineThreads& Threads() {
  static EngineThreads& threads = *new EngineThreads;
  [[maybe_unused]] static const int held =
      sys::HoldWhileForking([]() -> std::mutex& { return threads.lock; });
  return threads;
}

HandleTrace TraceOf(std::uint32_t thread) {
  if (scope != nullptr) return *scope;
  EngineThreads& threads = Threads();
  const std::lock_guard guard(threads.lock);
  const auto found = threads.traces.find(thread);
  return found != threads.traces.end() ? found->second : LibraryTrace();
}

// Runs on the creating thread.
void OnThreadCreated(std::uint32_t creator, std::uint32_t created) {
  const HandleTrace trace = TraceOf(creator);
  EngineThreads& threads = Threads();
  const std::lock_guard guard(threads.lock);
  threads.traces.insert_or_assign(created, trace);
}

void DumpFrameCommLog(const char* text, std::int32_t kind, std::uint16_t /*flag*/) {
  const HandleTrace trace = TraceOf(sys::CurrentThreadId());
  const HandleTrace::Line line = kind == 0   ? trace.Info()
                                 : kind == 1 ? trace.Warning()
                                             : trace.Error();
  line.Print("FrameComm-> %s", text);
}

}  // namespace

EngineLogScope::EngineLogScope(const HandleTrace& trace) : outer_(scope) {
  static const bool installed = [] {
    OsalSetThreadCreatedHook(OnThreadCreated);
    EngineLogSetCallback(DumpFrameCommLog);
    return true;
  }();
  static_cast<void>(installed);
  scope = &trace;
}

EngineLogScope::~EngineLogScope() { scope = outer_; }

void ForgetEngineThreads(int handle) {
  EngineThreads& threads = Threads();
  const std::lock_guard guard(threads.lock);
  std::erase_if(threads.traces,
                [handle](const auto& row) { return row.second.handle() == handle; });
}
