// The 32 handles by which callers name their connections.
//
// Any thread may call. Releasing or occupying a handle disconnects it, and so isn't possible on its
// own receive thread.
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

  // Disconnects all handles when the library is unloaded.
  static MHA& Instance();

  // Makes the object of a slot on first use. `index` is below kHandles.
  VELK_HANDLE& GetHandle(int index);
  // Null unless the handle is occupied.
  VELK_HANDLE* FindHandle(int index);
  bool IsValidHandle(int index) { return FindHandle(index) != nullptr; }

  // 0; 1 when all are occupied; -1 when the library's databases can't be used.
  int GetAvailableHandle(int* index, DATA_LIBRARY_MODE mode);
  // 0; 1 when there is no such handle; 2 when it is occupied and `force` isn't set, or on its own
  // receive thread; -1 as above.
  int OccupyHandleByIndex(int index, bool force);
  // 0, and the index becomes -1; 1 when it isn't occupied; 2 on its own receive thread.
  int ReleaseHandle(int* index);

  // The handle of functions that take none; -1 once it is released.
  std::atomic<int>& default_handle() { return default_handle_; }

 private:
  enum class Use { kFree, kChanging, kOccupied };
  struct Slot {
    std::atomic<VELK_HANDLE*> handle{nullptr};
    std::atomic<Use> use{Use::kFree};
  };

  MHA() = default;
  ~MHA();
  int Occupy(int index, std::optional<DATA_LIBRARY_MODE> mode);

  std::mutex lock_;
  std::condition_variable changed_;
  std::array<Slot, kHandles> slots_;
  std::atomic<int> default_handle_{0};
};
