#include "ModemVELK/C2kAgent/crash_dump.h"

#include "ModemVELK/C2kAgent/c2k_trace.h"
#include "System/new_file.h"
#include "System/system.h"
#include "System/text.h"

namespace c2k {

void CrashDump::Append(std::string_view memory) {
  if (file_ == nullptr) {
    const std::string folder =
        log_path_.empty() ? sys::StateFolder() : log_path_.substr(0, log_path_.rfind('/') + 1);
    const sys::SystemTime now = sys::LocalTime();
    const std::string path = sys::MakeNewFile(
        sys::Format("%sC2K_crash_memory_dump_%u_%02u_%02u_%02u_%02u_%02u", folder.c_str(), now.year,
                    now.month, now.day, now.hour, now.minute, now.second),
        ".dat");
    file_.reset(sys::OpenFile(path, "wb"));
    log_.WriteLogText("Crash memory dump start");
    C2kTrace::Error(trace_).Print("Modem crash, start to dump memory");
  }
  if (file_ == nullptr ||
      std::fwrite(memory.data(), 1, memory.size(), file_.get()) != memory.size() ||
      std::fflush(file_.get()) != 0) {
    C2kTrace::Error(trace_).Print("%zu bytes of the crash memory dump are lost", memory.size());
  }
}

void CrashDump::End() {
  if (file_ == nullptr) return;
  file_.reset();
  log_.WriteLogText("Crash memory dump end");
  C2kTrace::Error(trace_).Print("Crash memory dump end");
}

}  // namespace c2k
