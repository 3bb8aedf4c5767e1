// Copies of a connection's traffic. Each object serves one connection; its functions may be called
// from any thread.
#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <string_view>

#include "CommonUtility/handle_trace.h"
#include "CommonUtility/log_file.h"
#include "System/file.h"

// For a file's name to follow. An empty folder stays empty.
std::string WithSeparator(std::string folder);

// A file with all that a module receives, as it came, for a tool that reads such files.
class TrafficFile {
 public:
  // Goes on in a file that holds something. Null, with a line in the trace, when it can't be
  // written.
  static std::unique_ptr<TrafficFile> Open(const HandleTrace& trace, const std::string& path,
                                           std::string_view header);
  // A failed write ends the file.
  bool FlushToRawLogfile(std::string_view bytes);

 private:
  TrafficFile(const HandleTrace& trace, sys::Stream stream)
      : trace_(trace), stream_(std::move(stream)) {}

  const HandleTrace trace_;
  std::mutex lock_;
  sys::Stream stream_;
};

// A text of what was written to a port and read from it, with the time of each block.
class PortMonitor {
 public:
  // Null, with a line in the trace, when no file can be made in the folder.
  static std::unique_ptr<PortMonitor> Create(const HandleTrace& trace, const std::string& folder);
  void OnSent(std::string_view bytes) { Write("OUT", bytes); }
  void OnReceived(std::string_view bytes) { Write("IN", bytes); }

 private:
  PortMonitor(int handle, std::shared_ptr<LogFile> file)
      : handle_(handle), file_(std::move(file)) {}
  void Write(const char* direction, std::string_view bytes);

  const int handle_;
  const std::shared_ptr<LogFile> file_;
};
