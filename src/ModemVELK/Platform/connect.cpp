// Connecting a handle to a modem, and disconnecting it.
#include "velk/connect.h"

#include <chrono>
#include <string>

#include "VelkHandle/fun_log_sentry.h"

namespace {

std::string Text(const char* text) { return text != nullptr ? text : ""; }

VELK_COMM_START_PARAM StartParameters(const VELK_ConnectModemRequest& req) {
  VELK_COMM_START_PARAM parameters;
  CVelkAdaptationConnectParam& link = parameters.link;
  link.com_port = req.port.com_port;
  link.port_name = Text(req.port.port_name);
  if (req.md_srv != VELK_MODEM_SRV{}) link.protocol = req.md_srv;
  if (req.md_ch_type != VELK_MODEM_CH{}) link.channel_type = req.md_ch_type;
  link.connection_kind = req.connection_kind;
  link.mode_trace.mode = req.trace_para.mode;
  link.mode_trace.modem = req.trace_para.md_index;
  if (req.trace_para.dump_folder != nullptr)
    link.mode_trace.dump_folder = req.trace_para.dump_folder;
  if (req.comrEdede_para.enable) link.port_monitor_folder = Text(req.comrEdede_para.dump_folder);
  return parameters;
}

// The target may still boot.
VELK_RESULT AwaitTarget(int handle, std::uint32_t timeout_ms, const int* bootstop) {
  constexpr unsigned kAttemptMs = 500;
  using Clock = std::chrono::steady_clock;
  const Clock::time_point end = Clock::now() + std::chrono::milliseconds(timeout_ms);
  for (;;) {
    if (bootstop != nullptr && *bootstop == BOOT_STOP) return VELK_BOOT_STOPPED;
    const VELK_RESULT result = VELK_WaitForTargetReady_r(handle, kAttemptMs, 1);
    if (result != VELK_TIMEOUT) return result;
    if (Clock::now() > end) return VELK_BOOT_TIMEOUT;
  }
}

}  // namespace

VELK_RESULT VELK_ConnectModem_r(int handle, const VELK_ConnectModemRequest* req,
                                const int* bootstop) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (req == nullptr) return VELK_INVALID_ARGUMENTS;
  HandleSession& session = call.handle()->session();
  if (session.VELK_COMM_Start(StartParameters(*req)) != VELK_SUCCESS) {
    return VELK_COMMUNICATION_ERROR;
  }
  const VELK_RESULT result = AwaitTarget(handle, req->connectTimoutInMs, bootstop);
  if (result != VELK_SUCCESS) session.DisconnectVelkComm();
  return result;
}

VELK_RESULT VELK_DisconnectWithTarget_r(int handle) {
  VELK_ShutDownTarget_r(handle);
  return VELK_DisconnectInVelkMode_r(handle);
}

VELK_RESULT VELK_DisconnectInVelkMode_r(int handle) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const VELK_RESULT result = call.handle()->session().DisconnectVelkComm();
  if (result == VELK_SUCCESS) call.handle()->ResetState();
  return result;
}
