// The 32 handles by which callers name their connections.
//
// Any thread may call, a callback too. A forked child has the handles that weren't connected.
#pragma once

#include <array>
#include <atomic>
#include <condition_variable>
#include <memory>
#include <mutex>

#include "VelkHandle/velk_handle.h"

class MHA {
 public:
  static constexpr int kHandles = 32;

  // Never destroyed, nor are its handles: threads of the host program may still call while it
  // exits.
  static MHA& Instance();

  // Makes the object of a slot when it is first needed. `index` is below kHandles.
  VELK_HANDLE& GetHandle(int index);
  // Null unless the handle is occupied.
  VELK_HANDLE* FindHandle(int index);
  bool IsValidHandle(int index) { return FindHandle(index) != nullptr; }

  // Take a free handle, or one that the caller names; with `force` also from its present owner.
  // 0, kNoHandle when there is none, kOccupied, kNotInitialized when the library's databases or
  // families can't be used.
  enum Result { kDone = 0, kNoHandle = 1, kOccupied = 2, kNotInitialized = -1 };
  int GetAvailableHandle(int* index, DATA_LIBRARY_MODE mode);
  int OccupyHandle(int* index) { return GetAvailableHandle(index, DATA_LIBRARY_MODE_CONTAINER); }
  int OccupyHandleByIndex(int index, bool force);
  // kDone, and the index becomes -1; kNoHandle when nobody occupies it.
  int ReleaseHandle(int* index);
  // When the library ends: no port stays open, no thread runs on, and unused databases go.
  void ReleaseAllHandles();

 private:
  enum class Use { kFree, kChanging, kOccupied };
  struct Slot {
    std::atomic<Use> use{Use::kFree};
    std::atomic<VELK_HANDLE*> handle{nullptr};
    std::unique_ptr<VELK_HANDLE> owned;
    // While the process forks.
    std::unique_lock<std::recursive_mutex> session;
    bool stays_with_parent = false;
  };

  MHA();
  void BeforeFork();
  void AfterForkInParent();
  void AfterForkInChild();
  int Initial(int index, DATA_LIBRARY_MODE mode);
  bool AwaitChange(int index, std::unique_lock<std::mutex>* lock);
  void SetUse(int index, Use use);

  std::mutex lock_;  // never held while a handle connects or disconnects
  std::condition_variable changed_;
  std::array<Slot, kHandles> slots_;
};

// The handle of functions that take none; -1 once it is released.
extern std::atomic<int> g_DefaultHandle;
