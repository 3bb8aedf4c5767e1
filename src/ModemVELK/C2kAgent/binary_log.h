// The agent's log, in the format of the modem's logging tools. Any thread may write; nothing is
// written while no file is open.
#pragma once

#include <atomic>
#include <cstdint>
#include <mutex>
#include <string>
#include <string_view>

#include "System/file.h"

namespace c2k {

// Several agents may write to one file. The first that opens it begins it anew.
struct BinaryLogFile {
  std::string path;
  std::once_flag begun = {};
};

class BinaryLog {
 public:
  enum Kind : std::uint8_t { kReceived = 0, kSent = 1 };

  // Without messages it gets only the texts. False when there is no such file to be had.
  bool OpenLogFile(BinaryLogFile& file, bool with_messages);
  void CloseLogFile();

  void WriteLogRecord(Kind kind, std::string_view message);  // its id and data
  // Behind "[VELK C2K] ".
  [[gnu::format(printf, 2, 3)]] void WriteLogText(const char* format, ...);

 private:
  void Write(Kind kind, std::string_view bytes);

  std::mutex lock_;
  sys::Stream file_;
  std::atomic<bool> takes_texts_ = false, takes_messages_ = false;
};

}  // namespace c2k
