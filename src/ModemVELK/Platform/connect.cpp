// Connecting a handle to a modem, and disconnecting it.
#include "velk/connect.h"

#include <algorithm>
#include <cstring>
#include <iterator>
#include <optional>
#include <string>

#include "ModemVELK/Platform/alive_loop.h"
#include "ModemVELK/Platform/modem_connection.h"
#include "ModemVELK/Platform/platform_capability.h"
#include "Utilities/DutCommunication/baud_rates.h"
#include "Utilities/Others/com_port_info.h"
#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/handle_table.h"
#include "VelkHandle/mipc_service.h"
#include "velk/log.h"

namespace {

// What all connects come to.
struct ConnectRequest {
  VELK_ConnectModemRequest modem{};
  VELK_FLOWCTRL flow_control = VELK_NO_FLOWCTRL;
  bool escape = false;
};

// All records for serial ports name these alike.
template <class Request>
ConnectRequest FromSerial(const Request& req) {
  ConnectRequest request;
  request.modem.port.com_port = req.com_port;
  request.modem.baudrate = req.baudrate[0];
  request.modem.connectTimoutInMs = req.ms_connect_timeout;
  request.flow_control = req.flowctrl;
  return request;
}
ConnectRequest From(const VELK_Connect_Req& req) { return FromSerial(req); }
ConnectRequest From(const VELK_ConnectInVELK_Req& req) { return FromSerial(req); }
ConnectRequest From(const VELK_ConnectInVELK_Ex_Req& req) {
  ConnectRequest request = FromSerial(req.connect);
  request.escape = req.escape != 0;
  return request;
}

ConnectRequest From(const VELK_ConnectByUSB_Req& req) {
  ConnectRequest request;
  request.modem.port.com_port = req.com_port;
  request.modem.connection_kind = VELK_IO_CHANNEL_USB;
  request.modem.connectTimoutInMs = req.ms_connect_timeout;
  return request;
}

ConnectRequest From(const VELK_Connect_Ex_Req& req) {
  constexpr std::uint32_t kUsb = 1, kEscape = 4;
  ConnectRequest request = FromSerial(req.connect);
  request.modem.md_srv = static_cast<VELK_MODEM_SRV>(req.md_protocol_channel & 15);
  request.modem.md_ch_type = static_cast<VELK_MODEM_CH>(req.md_protocol_channel >> 4 & 15);
  request.modem.trace_para = req.trace_para;
  request.modem.comrEdede_para = req.comrEdede_para;
  if (req.connect_options & kUsb) request.modem.connection_kind = VELK_IO_CHANNEL_USB;
  request.escape = req.connect_options & kEscape;
  return request;
}

// From a caller whose record is shorter than ours. Half a member is none.
ConnectRequest From(const VELK_Connect_Ex_Req& req, unsigned length) {
  using Req = VELK_Connect_Ex_Req;
  constexpr std::size_t kEnds[] = {
      offsetof(Req, connect_options),
      offsetof(Req, connect_options) + sizeof req.connect_options,
      offsetof(Req, trace_para) + sizeof req.trace_para,
      offsetof(Req, md_protocol_channel) + sizeof req.md_protocol_channel,
      sizeof(Req),
  };
  const auto beyond = std::ranges::upper_bound(kEnds, length);
  const std::size_t whole = beyond == std::begin(kEnds) ? length : *std::prev(beyond);
  Req known{};
  std::memcpy(static_cast<void*>(&known), &req, whole);
  return From(known);
}

ConnectRequest From(const VELK_ConnectModemRequest& req) {
  ConnectRequest request{.modem = req};
  if (req.connection_kind != VELK_IO_CHANNEL_SERIAL) return request;
  const bool is_tunnel =
      req.md_ch_type == VELK_MODEM_CH_TUNNEL || req.md_ch_type == VELK_MODEM_CH_TUNNEL_NO_CHECKSUM;
  request.flow_control = is_tunnel ? VELK_AP_TST_SW_FLOWCTRL : VELK_SW_FLOWCTRL;
  request.escape = true;
  return request;
}

// Nothing for a caller without a record.
template <class Request, class... Options>
std::optional<ConnectRequest> Read(const Request* req, const Options&... options) {
  return req != nullptr ? std::optional(From(*req, options...)) : std::nullopt;
}

ModemConnectRequest Own(const ConnectRequest& request) {
  const VELK_ConnectModemRequest& modem = request.modem;
  ModemConnectRequest own;
  own.baud_rate = modem.baudrate;
  own.timeout_ms = modem.connectTimoutInMs;
  std::ranges::copy(modem.port.reserved, own.port_words.begin());
  own.start.escape = request.escape;
  if (request.escape) own.start.flow_control = request.flow_control;
  CVelkAdaptationConnectParam& link = own.start.link;
  link.com_port = modem.port.com_port;
  if (modem.port.port_name != nullptr) link.port_name = modem.port.port_name;
  if (modem.md_srv != VELK_MODEM_SRV{}) link.protocol = modem.md_srv;
  if (modem.md_ch_type != VELK_MODEM_CH{}) link.channel_type = modem.md_ch_type;
  link.connection_kind = modem.connection_kind;
  SetTraces(&modem.trace_para, &modem.comrEdede_para, &link);
  return own;
}

VELK_RESULT TryMipcPort(int handle, std::uint32_t /*timeout_ms*/) {
  return OpenMipcPort(MHA::Instance().GetHandle(handle));
}

// With the port open.
VELK_RESULT ReachModem(const CVELKFunLogSentry& call, const ModemConnectRequest& request,
                       const int* bootstop, VELK_Connect_Report* report) {
  VELK_HANDLE& handle = *call.handle();
  const CVelkAdaptationConnectParam& link = request.start.link;
  if (link.connection_kind == VELK_IO_CHANNEL_SWITCH_PROTOCOL) {
    return VELK_SwitchCurrentModemEx_r(handle.index(), 1000,
                                       handle.link().databases().GetActiveMdIndex(),
                                       VELK_MODEM_SRV_ETS, link.channel_type, nullptr, nullptr);
  }
  BootWait wait(call, request.timeout_ms, bootstop);
  if (link.protocol == VELK_MODEM_SRV_MIPC) {
    const VELK_RESULT result =
        wait.Repeat({.make = TryMipcPort, .timeout_ms = [](unsigned) { return kMipcTimeout; }});
    if (result != VELK_SUCCESS || wait.skipped()) return result;
  }
  return CheckAlive(handle, request, &wait, report);
}

VELK_RESULT Connect(const CVELKFunLogSentry& call, const ConnectRequest& given, const int* bootstop,
                    VELK_Connect_Report* report) {
  VELK_HANDLE& handle = *call.handle();
  const ModemConnectRequest request = Own(given);
  const CVelkAdaptationConnectParam& link = request.start.link;
  PlatformCapability& capability = handle.Get<PlatformCapability>();
  if (const VELK_RESULT result = capability.QueryPlatformMdCapability()) return result;
  if (const VELK_RESULT result =
          capability.SetPlatformInfoByQueryResult(link.protocol, link.channel_type)) {
    return result;
  }
  GetPortsDriverVersion_r(handle.trace(), link.com_port);
  // A serial port begins at this rate; the wait for the modem changes it.
  if (link.connection_kind == VELK_IO_CHANNEL_SERIAL) {
    VELK_COMM_Set_Baudrate_r(handle.index(), VELK_BAUD115200);
  }
  HandleSession& session = handle.session();
  const VELK_RESULT started = session.VELK_COMM_Start(request.start);
  if (started == VELK_ALREADY_STARTED) return started;
  VELK_RESULT result = VELK_COMMUNICATION_ERROR;
  if (started == VELK_SUCCESS) {
    handle.Get<ModemConnection>().SetRequest(request);
    if (report != nullptr) *report = {};
    result = call.Run([&] { return ReachModem(call, request, bootstop, report); });
  }
  if (result == VELK_SUCCESS || result == VELK_NVRAM_DB_INCONSISTENT) return result;
  handle.trace().Error().Print("%s(COM%d-%s): %s", call.function(), link.com_port,
                               link.port_name.c_str(), VELK_GetErrorString(result));
  return session.DisconnectVelkComm() == VELK_SUCCESS ? result : VELK_COMMUNICATION_ERROR;
}

VELK_RESULT VELK_InternalConnect_r(const char* function, int handle,
                                   const std::optional<ConnectRequest>& request,
                                   const int* bootstop, VELK_Connect_Report* report) {
  const CVELKFunLogSentry call(handle, function);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (!request || (request->modem.connection_kind == VELK_IO_CHANNEL_SERIAL &&
                   request->modem.baudrate == VELK_BAUD_END)) {
    call.handle()->trace().Error().Print("%s(): invalid arguments!", function);
    return VELK_INVALID_ARGUMENTS;
  }
  return call.Run([&] { return Connect(call, *request, bootstop, report); });
}

// Its callers insist on a report.
VELK_RESULT VELK_InternalConnectInVelkMode_r(const char* function, int handle,
                                             const std::optional<ConnectRequest>& request,
                                             const int* bootstop,
                                             VELK_ConnectInVELK_Report* report) {
  VELK_Connect_Report full{};
  const VELK_RESULT result = VELK_InternalConnect_r(
      function, handle, report != nullptr ? request : std::nullopt, bootstop, &full);
  if (report != nullptr) report->final_baudrate = full.final_baudrate;
  return result;
}

VELK_RESULT VELK_InternalDisconnect_r(const char* function, int handle_index) {
  const CVELKFunLogSentry call(handle_index, function);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (call.handle()->link().IsMdFrameCommConnected() &&
      call.handle()->link().GetProtocolType() == VELK_MODEM_SRV_MIPC) {
    CloseMipcPort(*call.handle());
  }
  return VELK_COMM_Stop_r(handle_index) == VELK_SUCCESS ? VELK_SUCCESS : VELK_FAILED;
}

}  // namespace

VELK_RESULT VELK_ConnectModem_r(int handle, const VELK_ConnectModemRequest* req,
                                const int* bootstop) {
  return VELK_InternalConnect_r(__func__, handle, Read(req), bootstop, nullptr);
}

VELK_RESULT VELK_ConnectWithTarget_r(int handle, const VELK_Connect_Req* req, const int* bootstop,
                                     VELK_Connect_Report* report) {
  return VELK_InternalConnect_r(__func__, handle, Read(req), bootstop, report);
}

VELK_RESULT VELK_ConnectWithTargetEx(int /*unused*/, const VELK_Connect_Ex_Req* req,
                                     const int* bootstop, VELK_Connect_Report* report) {
  return VELK_ConnectWithTargetEx_r(g_DefaultHandle, req, bootstop, report);
}

VELK_RESULT VELK_ConnectWithTargetEx_r(int handle, const VELK_Connect_Ex_Req* req,
                                       const int* bootstop, VELK_Connect_Report* report) {
  return VELK_InternalConnect_r(__func__, handle, Read(req), bootstop, report);
}

VELK_RESULT VELK_ConnectWithMultiModeTarget_r(int handle, const VELK_Connect_Ex_Req* req,
                                              unsigned request_length, const int* bootstop,
                                              VELK_Connect_Report* report) {
  if (request_length < sizeof *req) {
    LibraryTrace(handle).Warning().Print(
        "%s(): The requestLength(%u) < VELK_Connect_Ex_Req structure size(%zu), reset additional "
        "parameter.",
        __func__, request_length, sizeof *req);
  }
  return VELK_InternalConnect_r(__func__, handle, Read(req, request_length), bootstop, report);
}

VELK_RESULT VELK_ConnectCOMChannelWithMultiTarget_r(int handle, const VELK_Connect_Ex_Req* req) {
  return VELK_InternalConnect_r(__func__, handle, Read(req), nullptr, nullptr);
}

VELK_RESULT VELK_ConnectWithMultiModeTargetXl1Sim_r(int handle, const VELK_Connect_Ex_Req* req,
                                                    unsigned /*unused1*/, const int* bootstop,
                                                    VELK_Connect_Report* /*unused2*/) {
  std::optional<ConnectRequest> request = Read(req);
  if (request) request->modem.connection_kind = VELK_IO_CHANNEL_SHARED_MEMORY;
  return VELK_InternalConnect_r(__func__, handle, request, bootstop, nullptr);
}

VELK_RESULT VELK_ConnectWithTargetByUSB_r(int handle, const VELK_ConnectByUSB_Req* req,
                                          const int* bootstop, VELK_ConnectByUSB_Report* report) {
  if (report != nullptr) *report = {};
  return VELK_InternalConnect_r(__func__, handle, Read(req), bootstop, nullptr);
}

VELK_RESULT VELK_ConnectWithTargetByUSBEx_r(int handle, const VELK_ConnectByUSB_Req* req,
                                            const int* bootstop, VELK_ConnectByUSB_Report* report,
                                            unsigned /*unused*/) {
  return VELK_ConnectWithTargetByUSB_r(handle, req, bootstop, report);
}

VELK_RESULT VELK_ConnectInVelkModeByUSB_r(int handle, const VELK_ConnectByUSB_Req* req,
                                          const int* bootstop, VELK_ConnectByUSB_Report* report) {
  return VELK_ConnectWithTargetByUSB_r(handle, req, bootstop, report);
}

VELK_RESULT VELK_ConnectInVelkMode_r(int handle, const VELK_ConnectInVELK_Req* req,
                                     const int* bootstop, VELK_ConnectInVELK_Report* report) {
  return VELK_InternalConnectInVelkMode_r(__func__, handle, Read(req), bootstop, report);
}

VELK_RESULT VELK_ConnectInVelkMode_Ex_r(int handle, const VELK_ConnectInVELK_Ex_Req* req,
                                        const int* bootstop, VELK_ConnectInVELK_Report* report) {
  return VELK_InternalConnectInVelkMode_r(__func__, handle, Read(req), bootstop, report);
}

VELK_RESULT VELK_DisconnectWithTarget_r(int handle) {
  VELK_ShutDownTarget_r(handle);
  return VELK_InternalDisconnect_r(__func__, handle);
}

VELK_RESULT VELK_DisconnectInVelkMode_r(int handle) {
  return VELK_InternalDisconnect_r(__func__, handle);
}

VELK_RESULT VELK_DisconnectCOMChannelWithMultiTarget_r(int handle) {
  return VELK_COMM_Stop_r(handle);
}

VELK_RESULT VELK_COMM_Set_Baudrate_r(int handle, VELK_COMM_BAUDRATE baudrate) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (static_cast<std::size_t>(baudrate) >= kBaudRates.size()) return VELK_INVALID_ARGUMENTS;
  call.handle()->link().SetCurrentCommBaudrate(kBaudRates[baudrate]);
  return VELK_SUCCESS;
}

VELK_RESULT VELK_COMM_Start_r(int handle, int com_port, int unused) {
  return VELK_COMM_StartCommModule_r(handle, com_port, unused, VELK_MODEM_SRV_TST,
                                     VELK_MODEM_CH_NATIVE, 0, 8);
}

VELK_RESULT VELK_COMM_StartCommModule_r(int handle, int com_port, int /*unused1*/,
                                        VELK_MODEM_SRV md_srv, VELK_MODEM_CH md_ch_type,
                                        int /*unused2*/, int /*unused3*/) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  ConnectRequest request;
  request.modem.port.com_port = com_port;
  request.modem.md_srv = md_srv;
  request.modem.md_ch_type = md_ch_type;
  return call.handle()->session().VELK_COMM_Start(Own(request).start);
}

VELK_RESULT VELK_COMM_Stop_r(int handle) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const VELK_RESULT result = call.handle()->session().DisconnectVelkComm();
  if (result == VELK_SUCCESS) call.handle()->ResetState();
  return result;
}
