// The locks of the download library's objects, and the sentries that hold them to the end of a
// scope.
#pragma once

#include <condition_variable>
#include <memory>
#include <mutex>
#include <source_location>
#include <string>

#include "BurnkitLib/host/trace.h"

namespace burnkit {

// Many readers or one writer. A writer that waits doesn't stop new readers, so a thread that reads
// may ask to read again; no other nesting is allowed. A leaving writer lets all waiting readers in
// before the next writer.
class rwlock_class {
 public:
  explicit rwlock_class(std::string name) : m_name(std::move(name)) {}
  rwlock_class(const rwlock_class&) = delete;

  const std::string& name() const { return m_name; }

  void read_lock();
  void write_lock();
  // False when they would have to wait.
  bool read_trylock();
  bool write_trylock();
  // False, and nothing changes, when the lock isn't held that way.
  bool read_unlock();
  bool write_unlock();

 private:
  bool MayWrite() const { return !m_writer_active && !m_active_readers && !m_waiting_readers; }

  const std::string m_name;
  std::mutex m_guard;
  std::condition_variable m_readers, m_writers;
  int m_active_readers = 0;
  int m_waiting_readers = 0;
  bool m_writer_active = false;
};

// A connection's mutex: two calls on one connection never interleave.
using mutex_class = std::recursive_mutex;

// Holds a lock to the end of the scope, and traces that in the name of the function it stands in.
template <class Mode>
class lock_sentry {
 public:
  using Lock = typename Mode::Lock;

  explicit lock_sentry(Lock& lock, std::source_location where = std::source_location::current())
      : m_lock(lock), m_where(where) {
    Mode::Acquire(m_lock);
    Trace("LOCK ...");
  }
  // Doesn't wait: ask locked().
  lock_sentry(Lock& lock, std::try_to_lock_t,
              std::source_location where = std::source_location::current())
      : m_lock(lock), m_where(where), m_locked(Mode::TryAcquire(lock)) {
    Trace(m_locked ? "TRYLOCK, OK!" : "TRYLOCK, fail!");
  }
  ~lock_sentry() {
    if (!m_locked) return;
    Trace("UNLOCK.");
    Mode::Release(m_lock);
  }
  lock_sentry(const lock_sentry&) = delete;

  bool locked() const { return m_locked; }

 private:
  void Trace(const char* what) const {
    FuncTrace(TraceKind::kPlain, m_where)
        .Print("%s%s%s", Mode::LockName(m_lock), Mode::kName, what);
  }

  Lock& m_lock;
  const std::source_location m_where;
  const bool m_locked = true;
};

struct ReadMode {
  using Lock = rwlock_class;
  static constexpr char kName[] = "rwlock: READ_";
  static const char* LockName(const Lock& lock) { return lock.name().c_str(); }
  static void Acquire(Lock& lock) { lock.read_lock(); }
  static bool TryAcquire(Lock& lock) { return lock.read_trylock(); }
  static void Release(Lock& lock) { lock.read_unlock(); }
};
struct WriteMode {
  using Lock = rwlock_class;
  static constexpr char kName[] = "rwlock: WRITE_";
  static const char* LockName(const Lock& lock) { return lock.name().c_str(); }
  static void Acquire(Lock& lock) { lock.write_lock(); }
  static bool TryAcquire(Lock& lock) { return lock.write_trylock(); }
  static void Release(Lock& lock) { lock.write_unlock(); }
};
struct MutexMode {
  using Lock = mutex_class;
  static constexpr char kName[] = "mutex: ";
  static const char* LockName(const Lock&) { return ""; }
  static void Acquire(Lock& lock) { lock.lock(); }
  static bool TryAcquire(Lock& lock) { return lock.try_lock(); }
  static void Release(Lock& lock) { lock.unlock(); }
};
using rwlock_read_sentry = lock_sentry<ReadMode>;
using rwlock_write_sentry = lock_sentry<WriteMode>;
using mutex_sentry = lock_sentry<MutexMode>;

// A critical section that the copies of its owner share.
using CCSImpl = std::shared_ptr<std::recursive_mutex>;

// Traces what it does when it has a name.
class CCriticalSectionSentry {
 public:
  explicit CCriticalSectionSentry(CCSImpl lock, const char* name = nullptr)
      : m_lock(std::move(lock)), m_name(name) {
    m_lock->lock();
    if (m_name) VelkTrace().Print("CCriticalSectionSentry(%s): lock", m_name);
  }
  ~CCriticalSectionSentry() {
    m_lock->unlock();
    if (m_name) VelkTrace().Print("CCriticalSectionSentry(%s): unlock", m_name);
  }
  CCriticalSectionSentry(const CCriticalSectionSentry&) = delete;

 private:
  const CCSImpl m_lock;
  const char* const m_name;
};

}  // namespace burnkit
