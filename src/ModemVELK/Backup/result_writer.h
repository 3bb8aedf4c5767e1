// Writes a backup's or restore's result file while it goes on.
#pragma once

#include <cstddef>
#include <initializer_list>
#include <string>
#include <string_view>

#include "ModemVELK/Backup/result_file.h"
#include "System/file.h"

// Takes a folder for a backup. False when another one has begun there since it was found empty:
// each leaves its file and looks then, so at most one of them goes on.
bool ClaimFolder(const std::string& folder, int handle);

// Whether a text would read back as one field.
bool IsField(std::string_view text);

// The head and the finished file are on the disk when their functions return. The lines between
// don't wait for it: when the host loses power amid a restore, the last ones may be missing or cut.
class ResultWriter {
 public:
  ResultWriter() = default;
  ~ResultWriter();
  ResultWriter(const ResultWriter&) = delete;
  ResultWriter& operator=(const ResultWriter&) = delete;

  [[nodiscard]] bool Begin(ResultKind kind, int handle, const ResultHead& head);
  // What no field can hold becomes "_".
  bool Add(std::initializer_list<std::string> fields);
  [[nodiscard]] bool Finish();

  int count() const { return count_; }
  const std::string& path() const { return path_; }

 private:
  bool Replace();

  std::string path_;
  std::string text_;
  sys::Stream file_;         // to append to; null where each line replaces the whole file
  std::size_t written_ = 0;  // of the text
  int count_ = 0;
};

// Whether this process is writing a file just now.
bool IsBeingWritten(const std::string& path);
