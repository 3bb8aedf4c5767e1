#include "Utilities/DutCommunication/mode_trace.h"

#include "CommonUtility/PortableFile.h"
#include "System/system.h"
#include "System/text.h"

namespace {

std::string WithSeparator(std::string folder) {
  if (!folder.empty() && folder.back() != '/' && folder.back() != '\\') {
    folder += PortablePathSeparator();
  }
  return folder;
}

}  // namespace

void ModeTrace::SetVelkModeTraceDumpPath(const std::string& folder) {
  trace_.Info().Print("%s(): path of dump file: %s.", __func__, folder.c_str());
  const std::lock_guard guard(lock_);
  folder_ = WithSeparator(folder);
}

void ModeTrace::SetVelkModeTraceDumpName(const std::string& name) {
  trace_.Info().Print("%s(): path of dump file: %s.", __func__, name.c_str());
  const std::lock_guard guard(lock_);
  name_ = name;
}

bool ModeTrace::ConfigureVelkModeTrace(const ModeTraceParameters& parameters, bool is_dhl,
                                       unsigned modem) {
  mode_ = parameters.mode;
  const std::lock_guard guard(lock_);
  dump_file_.clear();
  if (parameters.mode == ModeTraceParameters::kDump && !parameters.dump_folder) {
    trace_.Error().Print("%s(): Dump mode but dump path = NULL.", __func__);
    return false;
  }
  trace_.Info().Print("%s(): connection mode: %s Mode, modem index: MD%u.", __func__,
                      parameters.mode == ModeTraceParameters::kGeneral ? "General"
                      : parameters.mode == ModeTraceParameters::kDump  ? "Dump"
                                                                       : "Relay",
                      parameters.modem + 1);
  if (parameters.mode != ModeTraceParameters::kDump) return true;
  dump_file_ = folder_.empty() ? WithSeparator(*parameters.dump_folder) : folder_;
  if (!name_.empty()) {
    dump_file_ += name_;
  } else {
    const sys::SystemTime now = sys::LocalTime();
    dump_file_ +=
        sys::Format("%04d_%02d_%02d_%02d_%02d_%02dMD%u.%s", now.year, now.month, now.day, now.hour,
                    now.minute, now.second, modem + 1, is_dhl ? "muxraw" : "dmp");
  }
  trace_.Info().Print("%s(): path of dump file: %s.", __func__, dump_file_.c_str());
  return true;
}

void ModeTrace::Reset() {
  mode_ = ModeTraceParameters::kGeneral;
  const std::lock_guard guard(lock_);
  folder_.clear();
  name_.clear();
  dump_file_.clear();
}

std::string ModeTrace::dump_file() const {
  const std::lock_guard guard(lock_);
  return dump_file_;
}
