#include "Utilities/DutCommunication/traffic_logs.h"

#include <cstdio>
#include <cstdlib>
#include <utility>

#include "CommonUtility/Portable/file.h"
#include "CommonUtility/hex_dump.h"
#include "System/new_file.h"
#include "System/system.h"
#include "System/text.h"

std::string WithSeparator(std::string folder) {
  if (!folder.empty() && folder.back() != '/' && folder.back() != '\\') {
    folder += PortablePathSeparator();
  }
  return folder;
}

std::unique_ptr<TrafficFile> TrafficFile::Open(const HandleTrace& trace, const std::string& path,
                                               std::string_view header) {
  const bool is_new = sys::FileSize(path).value_or(0) == 0;
  sys::MakeOwnFile(path);  // else it goes on in the one that is there
  sys::Stream stream(sys::OpenFile(path, "ab"));
  if (stream == nullptr) {
    trace.Error().Print("%s: Failed in creating the file for dumping logging traffic!", __func__);
    return nullptr;
  }
  trace.Info().Print("%s: Enable dumping logging traffic to %s", __func__, path.c_str());
  std::unique_ptr<TrafficFile> file(new TrafficFile(trace, std::move(stream)));
  if (!is_new || file->FlushToRawLogfile(header)) return file;
  trace.Warning().Print("%s: Failed in write the version for trawlix decode!", __func__);
  return nullptr;
}

// Nothing waits in a buffer: the last bytes before a crash are those that one wants to see.
bool TrafficFile::FlushToRawLogfile(std::string_view bytes) {
  const std::lock_guard guard(lock_);
  if (stream_ == nullptr) return false;
  if (bytes.empty() || (std::fwrite(bytes.data(), bytes.size(), 1, stream_.get()) == 1 &&
                        std::fflush(stream_.get()) == 0)) {
    return true;
  }
  trace_.Error().Print("Failed in flushing logging traffic to the file(size:%zu)!", bytes.size());
  stream_ = nullptr;
  return false;
}

std::unique_ptr<PortMonitor> PortMonitor::Create(const HandleTrace& trace,
                                                 const std::string& folder) {
  const sys::SystemTime now = sys::LocalTime();
  const std::string path = sys::MakeNewFile(
      WithSeparator(folder) + sys::Format("Velk_Comport_Dump_%04d_%02d%02d_%02d%02d%02d", now.year,
                                          now.month, now.day, now.hour, now.minute, now.second),
      ".txt");
  trace.Info().Print("%s(): COM port TX file done:%s.", __func__, path.c_str());
  std::shared_ptr<LogFile> file = LogFile::Open(path, LogFile::Readers::kUserAlone);
  if (file == nullptr) {
    trace.Warning().Print("%s(): Failed.", __func__);
    return nullptr;
  }
  return std::unique_ptr<PortMonitor>(new PortMonitor(trace.handle(), std::move(file)));
}

void PortMonitor::Write(const char* direction, std::string_view bytes) {
  const sys::SystemTime now = sys::LocalTime();
  const std::unique_ptr<char, decltype(&std::free)> dump(
      PortableHexDumpAlloc(bytes.data(), bytes.size(), true), std::free);
  file_->Write(sys::Format("%02d/%02d/%02d %02d:%02d:%02d.%03d: "
                           "<%d> [%s] ===== (data_size : %zu) \n%s\r\n",
                           now.month, now.day, now.year - 2000, now.hour, now.minute, now.second,
                           now.milliseconds, handle_, direction, bytes.size(),
                           dump != nullptr ? dump.get() : ""),
               true);
}
