// A text file that several threads append to, one whole text at a time.
//
// After a failed write, on a full disk for example, the file is closed and the next write opens it
// again: a trace goes on as soon as it can.
#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <string_view>

#include "System/file.h"

class LogFile {
 public:
  enum class Readers { kAll, kUserAlone };

  // Creates the file when it is missing; null when it can't be opened. `readers` may read each file
  // that it creates.
  static std::shared_ptr<LogFile> Open(std::string_view path, Readers readers = Readers::kAll);

  bool IsOpenOn(std::string_view path) const;
  bool Write(std::string_view text, bool flush);
  void Flush();
  bool Clear();  // drops what the file holds and goes on in it
  std::unique_lock<std::mutex> Hold() const { return std::unique_lock(lock_); }  // nobody writes

 private:
  LogFile(std::string_view path, Readers readers) : path_(path), readers_(readers) {}
  bool Ready();  // with the lock held

  const std::string path_;
  const Readers readers_;
  mutable std::mutex lock_;
  sys::Stream stream_;
};
