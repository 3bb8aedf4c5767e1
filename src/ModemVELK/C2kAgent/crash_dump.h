// The file with the memory of a CDMA2000 modem that has crashed. It grows as the pieces come, since
// even a part of it tells something.
#pragma once

#include <string>
#include <string_view>

#include "CommonUtility/handle_trace.h"
#include "ModemVELK/C2kAgent/binary_log.h"
#include "System/file.h"

namespace c2k {

class CrashDump {
 public:
  CrashDump(const HandleTrace& trace, BinaryLog* log) : trace_(trace), log_(*log) {}

  // Dumps go into the folder of that file, or into the state folder when the path is empty.
  void PlaceBeside(std::string_view log_path) { log_path_ = sys::NativePath(log_path); }
  // The first piece makes the file.
  void Append(std::string_view memory);
  void End();
  void Abandon() { file_.reset(); }

 private:
  const HandleTrace trace_;
  BinaryLog& log_;
  std::string log_path_;
  sys::Stream file_;
};

}  // namespace c2k
