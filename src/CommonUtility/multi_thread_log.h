// Log files of a caller's own threads.
//
// A caller that drives several connections opens a file under a key, its thread's number, and says
// which handle works with which key. The thread that receives a handle's confirms is then bound to
// the same file, which is found by the key and by that thread's id. Nothing is written here. Any
// thread may call.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <string_view>

#include "CommonUtility/log_file.h"

class MultiThreadLog {
 public:
  static MultiThreadLog& Instance();

  // Begins the file anew. 98 when it can't be opened; the key keeps its file then.
  int Open(std::string_view path, int key);
  int Close(int key);
  int SetThreadId(int handle, int key);
  int InsertConfirmThreadId(int handle);  // binds the calling thread; 1 when there is a file
  std::shared_ptr<LogFile> FileFor(int key) const;

 private:
  using Files = std::map<int, std::shared_ptr<LogFile>>;
  Files::const_iterator Find(int key) const;  // with the lock held

  mutable std::mutex lock_;
  Files files_;  // by key
  std::map<int, int> handle_keys_;
  std::map<int, int> confirm_thread_keys_;
};
