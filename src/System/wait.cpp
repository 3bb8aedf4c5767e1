#include "System/wait.h"

#include <pthread.h>
#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <csignal>
#include <future>
#include <mutex>
#include <optional>
#include <system_error>
#include <thread>
#include <utility>
#include <vector>

#include "System/callback.h"
#include "System/fork.h"
#include "System/object_table.h"

namespace sys {
namespace {

// Guards the state of all waitable objects. Whoever signals hands the signal to the waiters while
// holding it, so no signal is lost between threads, however short it is.
constinit std::mutex wait_lock;
[[maybe_unused]] const int held = HoldWhileForking([]() -> std::mutex& { return wait_lock; });

struct Waiter;

// Events, semaphores and threads differ in two numbers. Members are guarded by wait_lock.
class Waitable : public Object {
 public:
  Waitable(std::int32_t available, std::int32_t maximum, bool consumed)
      : available(available), maximum(maximum), consumed(consumed) {}

  void Close() override;
  void Serve();
  // After a successful wait, without the lock.
  virtual void Taken() {}

  std::int32_t available;
  const std::int32_t maximum;
  const bool consumed;  // a wait takes one
  bool closed = false;
  std::vector<Waiter*> waiters;  // the longest waiting first
};

using Waitables = std::vector<std::shared_ptr<Waitable>>;

// Lives on the stack of the thread that waits; touched by others only under wait_lock.
struct Waiter {
  const Waitables& objects;
  const bool all;
  std::optional<WaitResult> result;
  std::condition_variable wake;

  bool TryFinish() {
    const auto closed = [](const auto& object) { return object->closed; };
    const auto available = [](const auto& object) { return object->available > 0; };
    if (std::any_of(objects.begin(), objects.end(), closed)) {
      result = {WaitStatus::kFailed};
    } else if (all) {
      if (!std::all_of(objects.begin(), objects.end(), available)) return false;
      for (const auto& object : objects) object->available -= object->consumed;
      result = {WaitStatus::kSignalled};
    } else {
      const auto first = std::find_if(objects.begin(), objects.end(), available);
      if (first == objects.end()) return false;
      (*first)->available -= (*first)->consumed;
      result = {WaitStatus::kSignalled, static_cast<std::uint32_t>(first - objects.begin())};
    }
    return true;
  }
};

// Lets the waiters have what is available.
void Waitable::Serve() {
  for (Waiter* waiter : waiters) {
    if (!waiter->result && waiter->TryFinish()) waiter->wake.notify_one();
  }
}

void Waitable::Close() {
  std::lock_guard guard(wait_lock);
  closed = true;
  Serve();
}

class Event : public Waitable {
 public:
  Event(Reset reset, bool signalled) : Waitable(signalled, 1, reset == Reset::kAutomatic) {}
};

class Semaphore : public Waitable {
 public:
  Semaphore(std::int32_t initial, std::int32_t maximum) : Waitable(initial, maximum, true) {}
};

class Thread : public Waitable {
 public:
  // Tells that the thread has ended, also when its body ends it by itself (pthread_exit).
  struct Signal {
    ~Signal() {
      std::lock_guard guard(wait_lock);
      thread->available = 1;
      thread->Serve();
    }
    const std::shared_ptr<Thread>& thread;
  };

  Thread() : Waitable(0, 1, false) {}
  ~Thread() override {
    if (IsOfParent()) {
      new std::thread(std::move(thread));  // never destroyed
    } else if (thread.joinable()) {
      thread.detach();
    }
  }

  // The signal comes from the thread's last lines. Once a wait has returned, none of its code may
  // be left to run: the caller may unload a library next.
  void Taken() override {
    std::lock_guard guard(join_lock_);
    if (thread.joinable() && !IsOfParent()) thread.join();
  }

  std::thread thread;

 private:
  // A forked child has none of its parent's threads, but may have new ones in their places.
  bool IsOfParent() const { return process_ != CurrentProcessId(); }

  const std::uint32_t process_ = CurrentProcessId();
  std::mutex join_lock_;
};

bool ChangeEvent(Handle handle, std::int32_t during, std::int32_t after) {
  const auto event = Find<Event>(handle);
  if (!event) return false;
  std::lock_guard guard(wait_lock);
  event->available = during;
  event->Serve();
  event->available = std::min(event->available, after);
  return true;
}

struct OwnIds {
  std::uint32_t process = 0;
  std::uint32_t thread = 0;
};
thread_local OwnIds own_ids;

// Every trace line asks for them, so the kernel is asked once. A forked child has ids of its own.
const OwnIds& Ids() {
  if (own_ids.thread == 0) {
    [[maybe_unused]] static const int watched =
        pthread_atfork(nullptr, nullptr, [] { own_ids = {}; });
    own_ids = {.process = static_cast<std::uint32_t>(getpid()),
               .thread = static_cast<std::uint32_t>(gettid())};
  }
  return own_ids;
}

// Levels are relative to the program's own priority. Raising one needs a privilege; without it the
// thread runs as it is.
void ApplyPriority(std::uint32_t level) {
  if (level == kPriorityInherited) return;
  const int offset = level == kPriorityLowest         ? 10
                     : level == kPriorityAboveNormal  ? -5
                     : level == kPriorityTimeCritical ? -15
                                                      : 0;
  const int normal = getpriority(PRIO_PROCESS, static_cast<id_t>(getpid()));
  setpriority(PRIO_PROCESS, static_cast<id_t>(gettid()), normal + offset);
}

// Of the host's thread from which this one descends; empty on the host's own, and during callbacks.
thread_local std::optional<sigset_t> host_signals;

// While it lives, this thread takes only the signals of its own faults, and so do for good the
// threads that it starts: the others are the host program's, which may wait for them in one thread.
class SignalsBlocked {
 public:
  SignalsBlocked() {
    sigset_t blocked;
    sigfillset(&blocked);
    for (const int own : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGTRAP, SIGSYS, SIGABRT, SIGPIPE}) {
      sigdelset(&blocked, own);
    }
    pthread_sigmask(SIG_BLOCK, &blocked, &before_);
  }
  ~SignalsBlocked() { pthread_sigmask(SIG_SETMASK, &before_, nullptr); }
  const sigset_t& before() const { return before_; }
  SignalsBlocked(const SignalsBlocked&) = delete;
  SignalsBlocked& operator=(const SignalsBlocked&) = delete;

 private:
  sigset_t before_;
};

bool exiting = false;
bool unloading = false;

// Static objects are destroyed after this by dlclose. So they are at the exit of a program that is
// linked with the library, but for those made since its start, such as the one in StartThread.
[[gnu::destructor]] void NoteUnloading() { unloading = !exiting; }

}  // namespace

Handle CreateEvent(Reset reset, bool signalled, std::string_view name) {
  auto event = std::make_shared<Event>(reset, signalled);
  event->name = name;
  return AddObject(std::move(event));
}

Handle OpenEvent(std::string_view name) { return OpenObject(name); }

Handle CreateSemaphore(std::int32_t initial, std::int32_t maximum, std::string_view name) {
  if (initial < 0 || maximum < 1 || initial > maximum) {
    SetLastError(kErrorInvalidParameter);
    return kNoHandle;
  }
  auto semaphore = std::make_shared<Semaphore>(initial, maximum);
  semaphore->name = name;
  return AddObject(std::move(semaphore));
}

bool SetEvent(Handle event) { return ChangeEvent(event, 1, 1); }
bool ResetEvent(Handle event) { return ChangeEvent(event, 0, 0); }
bool PulseEvent(Handle event) { return ChangeEvent(event, 1, 0); }

bool ReleaseSemaphore(Handle handle) {
  const auto semaphore = Find<Semaphore>(handle);
  if (!semaphore) return false;
  std::lock_guard guard(wait_lock);
  if (semaphore->available == semaphore->maximum) {
    SetLastError(kErrorTooManyPosts);
    return false;
  }
  ++semaphore->available;
  semaphore->Serve();
  return true;
}

WaitResult Wait(Handle handle, std::uint32_t timeout_ms) {
  return WaitForMany({&handle, 1}, false, timeout_ms);
}

WaitResult WaitForMany(std::span<const Handle> handles, bool all, std::uint32_t timeout_ms) {
  Waitables objects;
  objects.reserve(handles.size());
  for (const Handle handle : handles) {
    auto object = Find<Waitable>(handle);
    if (!object) return {WaitStatus::kFailed};
    // One object can't be taken twice at once.
    if (all && std::find(objects.begin(), objects.end(), object) != objects.end()) {
      SetLastError(kErrorInvalidParameter);
      return {WaitStatus::kFailed};
    }
    objects.push_back(std::move(object));
  }
  if (objects.empty()) {
    SetLastError(kErrorInvalidParameter);
    return {WaitStatus::kFailed};
  }

  Waiter waiter{.objects = objects, .all = all, .result = {}, .wake = {}};
  std::unique_lock lock(wait_lock);
  if (!waiter.TryFinish() && timeout_ms != 0) {
    for (const auto& object : objects) object->waiters.push_back(&waiter);
    const auto finished = [&] { return waiter.result.has_value(); };
    if (timeout_ms == kForever) {
      waiter.wake.wait(lock, finished);
    } else {
      waiter.wake.wait_for(lock, std::chrono::milliseconds(timeout_ms), finished);
    }
    for (const auto& object : objects) std::erase(object->waiters, &waiter);
  }
  lock.unlock();

  const WaitResult result = waiter.result.value_or(WaitResult{WaitStatus::kTimeout});
  if (result.status == WaitStatus::kFailed) SetLastError(kErrorInvalidHandle);
  if (result.status != WaitStatus::kSignalled) return result;
  if (!all) {
    objects[result.index]->Taken();
  } else {
    for (const auto& object : objects) object->Taken();
  }
  return result;
}

Handle StartThread(std::function<void()> body, std::uint32_t priority, std::uint32_t* thread_id,
                   const std::function<void(std::uint32_t)>& announce) {
  static const struct AtExit {
    ~AtExit() { exiting = true; }
  } at_exit;
  const auto object = std::make_shared<Thread>();
  std::promise<std::uint32_t> id;
  std::promise<void> gate;
  auto new_id = id.get_future();
  try {
    const SignalsBlocked for_thread;
    object->thread = std::thread([object, priority, body = std::move(body), id = std::move(id),
                                  opened = gate.get_future(),
                                  signals = host_signals.value_or(for_thread.before())]() mutable {
      host_signals = signals;
      id.set_value(CurrentThreadId());
      const Thread::Signal ended{object};
      opened.wait();
      ApplyPriority(priority);
      body();
    });
  } catch (const std::system_error& error) {
    SetLastErrorFromErrno(error.code().value());
    return kNoHandle;
  }
  const std::uint32_t started = new_id.get();
  if (thread_id) *thread_id = started;
  if (announce) announce(started);
  gate.set_value();
  return AddObject(object);
}

HostSignals::HostSignals() : host_(std::exchange(host_signals, std::nullopt)) {
  if (host_) pthread_sigmask(SIG_SETMASK, &*host_, &own_);
}

HostSignals::~HostSignals() {
  if (!host_) return;
  pthread_sigmask(SIG_SETMASK, &own_, nullptr);
  host_signals = host_;
}

std::uint32_t PatienceAtEnd() { return unloading ? kForever : 3000; }

std::uint32_t CurrentThreadId() { return Ids().thread; }

std::uint32_t CurrentProcessId() { return Ids().process; }

void Sleep(std::uint32_t ms) { std::this_thread::sleep_for(std::chrono::milliseconds(ms)); }

std::uint32_t TickCount() {
  return static_cast<std::uint32_t>(std::chrono::duration_cast<std::chrono::milliseconds>(
                                        std::chrono::steady_clock::now().time_since_epoch())
                                        .count());
}

}  // namespace sys
