// The log of the flash-download API on its way into the logs of the handles: a line belongs to the
// handle for which its thread works.
//
// Any thread may call.
#pragma once

#include <cstdint>
#include <map>
#include <mutex>

class ThreadHandleMap {
 public:
  static ThreadHandleMap& Instance();  // never destroyed: threads may write while a program exits

  // Binds the calling thread, unless it is bound already.
  bool Register(int handle);
  // 0 for a thread that isn't bound.
  int Find(std::uint32_t thread_id) const;
  void RemoveHandle(int handle);
  bool IsEmpty() const;

 private:
  mutable std::mutex lock_;
  std::map<std::uint32_t, int> handles_;  // by thread
};

// Switches that log on. While no thread is bound, its lines go to this handle.
void AP_StartBromLogObserver(int handle);
