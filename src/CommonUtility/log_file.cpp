#include "CommonUtility/log_file.h"

#include "System/new_file.h"

std::shared_ptr<LogFile> LogFile::Open(std::string_view path, Readers readers) {
  const std::shared_ptr<LogFile> file(new LogFile(path, readers));
  return file->Ready() ? file : nullptr;
}

bool LogFile::Ready() {
  if (stream_ == nullptr) {
    if (readers_ == Readers::kUserAlone) sys::MakeOwnFile(path_);  // unless there is one
    stream_.reset(sys::OpenFile(path_, "a"));
  }
  return stream_ != nullptr;
}

bool LogFile::IsOpenOn(std::string_view path) const {
  const std::lock_guard lock(lock_);
  return stream_ != nullptr && path_ == path;
}

bool LogFile::Write(std::string_view text, bool flush) {
  const std::lock_guard lock(lock_);
  if (!Ready()) return false;
  const bool written = std::fwrite(text.data(), 1, text.size(), stream_.get()) == text.size() &&
                       (!flush || std::fflush(stream_.get()) == 0);
  if (!written) stream_.reset();
  return written;
}

void LogFile::Flush() {
  const std::lock_guard lock(lock_);
  if (stream_ != nullptr && std::fflush(stream_.get()) != 0) stream_.reset();
}

bool LogFile::Clear() {
  const std::lock_guard lock(lock_);
  stream_.reset();  // which first writes what it holds back
  const bool emptied = sys::Stream(sys::OpenFile(path_, "w")) != nullptr;
  return Ready() && emptied;
}
