#include "CommonUtility/multi_thread_log.h"

#include <utility>

#include "System/wait.h"

MultiThreadLog& MultiThreadLog::Instance() {
  static MultiThreadLog& log = *new MultiThreadLog;  // receive threads may outlast the statics
  return log;
}

int MultiThreadLog::Open(std::string_view path, int key) {
  auto file = LogFile::Open(path);
  if (file == nullptr || !file->Clear()) return 98;
  const std::lock_guard lock(lock_);
  files_[key] = std::move(file);
  return 0;
}

int MultiThreadLog::Close(int key) {
  const std::lock_guard lock(lock_);
  files_.erase(key);
  return 0;
}

int MultiThreadLog::SetThreadId(int handle, int key) {
  const std::lock_guard lock(lock_);
  handle_keys_[handle] = key;
  return 0;
}

int MultiThreadLog::InsertConfirmThreadId(int handle) {
  const std::lock_guard lock(lock_);
  const auto key = handle_keys_.find(handle);
  if (key == handle_keys_.end()) return 0;
  const auto file = Find(key->second);
  if (file == files_.end()) return 0;
  confirm_thread_keys_[static_cast<int>(sys::CurrentThreadId())] = file->first;
  return 1;
}

std::shared_ptr<LogFile> MultiThreadLog::FileFor(int key) const {
  const std::lock_guard lock(lock_);
  const auto file = Find(key);
  return file != files_.end() ? file->second : nullptr;
}

MultiThreadLog::Files::const_iterator MultiThreadLog::Find(int key) const {
  const auto file = files_.find(key);
  const auto confirm_thread = confirm_thread_keys_.find(key);
  return file != files_.end() || confirm_thread == confirm_thread_keys_.end()
             ? file
             : files_.find(confirm_thread->second);
}
