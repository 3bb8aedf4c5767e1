#include "Utilities/DutCommunication/mode_trace.h"

#include <utility>

#include "System/file.h"
#include "System/new_file.h"
#include "System/system.h"
#include "System/text.h"
#include "Utilities/DutCommunication/traffic_logs.h"

void ModeTrace::SetVelkModeTraceDumpPath(const std::string& folder) {
  trace_.Info().Print("%s(): path of dump file: %s.", __func__, folder.c_str());
  const std::lock_guard guard(lock_);
  m_VelkModeTraceDumpPath = WithSeparator(folder);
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
  const std::string last = std::exchange(dump_file_, {});
  if (parameters.mode == ModeTraceParameters::kDump && !parameters.dump_folder) {
    trace_.Error().Print("%s(): Dump mode but dump path = NULL.", __func__);
    return false;
  }
  trace_.Info().Print("%s(): connection mode: %s Mode, modem index: MD%u.", __func__,
                      parameters.mode == ModeTraceParameters::kGeneral ? "General"
                      : parameters.mode == ModeTraceParameters::kDump  ? "Dump"
                                                                       : "Relay",
                      parameters.modem + 1);
  if (parameters.mode == ModeTraceParameters::kDump) {
    dump_file_ = parameters.goes_on && !last.empty() ? last
                                                     : GenerateVelkModeLoggingDumpFilePathName(
                                                           *parameters.dump_folder, is_dhl, modem);
  }
  return true;
}

std::string ModeTrace::GenerateVelkModeLoggingDumpFilePathName(const std::string& folder,
                                                               bool is_dhl, unsigned modem) const {
  const auto line = trace_.Info();
  line.Print("%s(): path of dump file: %s.", __func__, folder.c_str());
  line.Print(m_VelkModeTraceDumpPath.empty() ? "m_VelkModeTraceDumpPath.empty."
                                             : "m_VelkModeTraceDumpPath not empty.");
  line.Print("path of dump name: %s.", name_.c_str());
  const std::string place =
      m_VelkModeTraceDumpPath.empty() ? WithSeparator(folder) : m_VelkModeTraceDumpPath;
  if (!name_.empty()) {
    const std::string path = place + name_;
    if (sys::RemoveFile(path)) {
      trace_.Warning().Print("%s: Remove existing raw data file (%s)", __func__, path.c_str());
    }
    return path;
  }
  const sys::SystemTime now = sys::LocalTime();
  return sys::MakeNewFile(
      place + sys::Format("%04d_%02d_%02d_%02d_%02d_%02dMD%u", now.year, now.month, now.day,
                          now.hour, now.minute, now.second, modem + 1),
      is_dhl ? ".muxraw" : ".dmp");
}

void ModeTrace::Reset() {
  mode_ = ModeTraceParameters::kGeneral;
  const std::lock_guard guard(lock_);
  dump_file_.clear();
}

void ModeTrace::ForgetPlace() {
  const std::lock_guard guard(lock_);
  m_VelkModeTraceDumpPath.clear();
  name_.clear();
}

std::string ModeTrace::dump_file() const {
  const std::lock_guard guard(lock_);
  return dump_file_;
}
