// Where the modem's trace of its test mode goes, if it is dumped into a file.
#pragma once

#include <atomic>
#include <mutex>
#include <optional>
#include <string>

#include "CommonUtility/handle_trace.h"

// The modem's trace in test mode, as a connect asks for it.
struct ModeTraceParameters {
  enum : unsigned { kGeneral = 0, kRelay = 1, kDump = 2 };
  unsigned mode = kGeneral;
  unsigned modem = 0;  // from 0
  std::optional<std::string> dump_folder;
  bool goes_on = false;  // in the last dump, since a connection that was lost is opened again
};

// Any thread may call.
class ModeTrace {
 public:
  explicit ModeTrace(const HandleTrace& trace) : trace_(trace) {}

  // Both win over what a connect says; empty texts take them back. Without a name, a file has one
  // made of the time. They outlast Reset, since a tool may set them before it takes the handle.
  void SetVelkModeTraceDumpPath(const std::string& folder);
  void SetVelkModeTraceDumpName(const std::string& name);
  void ForgetPlace();

  // Takes the parameters of a connect over TST or DHL. False when a dump has nowhere to go.
  bool ConfigureVelkModeTrace(const ModeTraceParameters& parameters, bool is_dhl, unsigned modem);
  // The modem has gone. Its dump may go on with the next connection.
  void Stop() { mode_ = ModeTraceParameters::kGeneral; }
  void Reset();
  // While a modem traces, its answers take longer.
  bool IsConfigured() const { return mode_ != ModeTraceParameters::kGeneral; }
  // Empty when the last connect asked for no dump.
  std::string dump_file() const;

 private:
  std::string GenerateVelkModeLoggingDumpFilePathName(const std::string& folder, bool is_dhl,
                                                      unsigned modem) const;

  const HandleTrace trace_;
  std::atomic<unsigned> mode_{ModeTraceParameters::kGeneral};
  mutable std::mutex lock_;
  std::string m_VelkModeTraceDumpPath;
  std::string name_;
  std::string dump_file_;
};
