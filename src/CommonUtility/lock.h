// What the library knows and doesn't export.
//
// Locks that objects share by interface, their scoped guards, and an event as an object.
//
// All locks here are recursive: each Lock of one thread needs its own Unlock.
#pragma once

#include <atomic>
#include <mutex>

#include "System/wait.h"

class CLockableObject {
 public:
  virtual ~CLockableObject() = default;
  virtual void Lock() = 0;
  virtual void Unlock() = 0;
  virtual bool TryLock() = 0;  // without waiting
};

class PortableCriticalSection : public CLockableObject {
 public:
  void Lock() override { mutex_.lock(); }
  void Unlock() override { mutex_.unlock(); }
  bool TryLock() override { return mutex_.try_lock(); }

 private:
  std::recursive_mutex mutex_;
};

// Holds a lock while it lives; null holds nothing.
class CLockableSentry {
 public:
  explicit CLockableSentry(CLockableObject* lock = nullptr) : lock_(lock) {
    if (lock_) lock_->Lock();
  }
  ~CLockableSentry() {
    if (lock_) lock_->Unlock();
  }
  CLockableSentry(const CLockableSentry&) = delete;
  CLockableSentry& operator=(const CLockableSentry&) = delete;

 private:
  CLockableObject* const lock_;
};

// Tries once to take a lock and holds it, if it got it, while it lives.
class CLockableTrySentry {
 public:
  explicit CLockableTrySentry(CLockableObject* lock) : lock_(lock), locked_(lock->TryLock()) {}
  ~CLockableTrySentry() {
    if (locked_) lock_->Unlock();
  }
  CLockableTrySentry(const CLockableTrySentry&) = delete;
  CLockableTrySentry& operator=(const CLockableTrySentry&) = delete;

  bool locked() const { return locked_; }

 private:
  CLockableObject* const lock_;
  const bool locked_;
};

// Any thread may call; operations on a closed event fail.
class PortableEvent {
 public:
  PortableEvent(bool manual_reset, bool initially_signalled)
      : handle_(sys::CreateEvent(manual_reset ? sys::Reset::kManual : sys::Reset::kAutomatic,
                                 initially_signalled)) {}
  ~PortableEvent() { Close(); }
  PortableEvent(const PortableEvent&) = delete;
  PortableEvent& operator=(const PortableEvent&) = delete;

  bool Set() { return sys::SetEvent(handle_); }
  bool Reset() { return sys::ResetEvent(handle_); }
  bool Pulse() { return sys::PulseEvent(handle_); }
  // Ends the waits for it. The destructor does so too.
  bool Close() {
    const sys::Handle handle = handle_.exchange(sys::kNoHandle);
    return handle != sys::kNoHandle && sys::CloseHandle(handle);
  }
  sys::Handle handle() const { return handle_; }

 private:
  std::atomic<sys::Handle> handle_;
};

using OsEventObject = PortableEvent;
