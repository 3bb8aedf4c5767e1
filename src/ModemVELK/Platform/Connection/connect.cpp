// Connecting a handle to a modem, and disconnecting it.
#include "velk/connect.h"

#include <algorithm>
#include <cstring>
#include <iterator>
#include <optional>
#include <string>

#include "ModemVELK/Platform/Connection/alive_loop.h"
#include "ModemVELK/Platform/Connection/modem_connection.h"
#include "ModemVELK/Platform/Connection/platform_capability.h"
#include "Utilities/DutCommunication/baud_rates.h"
#include "Utilities/Others/com_port_info.h"
#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/handle_table.h"
#include "VelkHandle/mipc_service.h"
#include "velk/log.h"
#include "velk/modem_link.h"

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

ModemConnectRequest Own(const HandleTrace& trace, const ConnectRequest& request) {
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
  link.connection_kind = modem.connection_kind;
  SetProtocol(trace, modem.md_srv, modem.md_ch_type, &link);
  SetTraces(&modem.trace_para, &modem.comrEdede_para, &link);
  return own;
}

HandleTrace TraceOf(int index) {
  const VELK_HANDLE* const handle = MHA::Instance().FindHandle(index);
  return handle != nullptr ? handle->trace() : LibraryTrace(index);
}

const char* NameOf(VELK_FLOWCTRL flow_control) {
  constexpr const char* kNames[] = {"VELK_NO_FLOWCTRL", "VELK_SW_FLOWCTRL", "VELK_ADV_SW_FLOWCTRL",
                                    "VELK_AP_TST_SW_FLOWCTRL"};
  const auto index = static_cast<std::size_t>(flow_control);
  return index < std::size(kNames) ? kNames[index] : "?";
}

VELK_RESULT VELK_InternalCheckBaudrateSetting_r(const HandleTrace& trace,
                                                const VELK_ConnectModemRequest& req) {
  if (req.connection_kind != VELK_IO_CHANNEL_SERIAL ||
      static_cast<std::size_t>(req.baudrate) < kBaudRates.size()) {
    return VELK_SUCCESS;
  }
  trace.Error().Print("%s(): invalid arguments! req->baudrate is %s", __func__,
                      req.baudrate == VELK_BAUD_END ? "equal to VELK_BAUD_END" : "unknown");
  return VELK_INVALID_ARGUMENTS;
}

// When it fails, it has opened nothing, and a connection that was there is as it was.
VELK_RESULT VELK_InternalConnectCOMPort_r(VELK_HANDLE& handle, const HandleSession::Claim& claim,
                                          const ModemConnectRequest& request) {
  const CVelkAdaptationConnectParam& link = request.start.link;
  const std::string port = PortText(link);
  handle.trace().Info().Print("%s(%s): Enter ...", __func__, port.c_str());
  PlatformCapability& capability = handle.Get<PlatformCapability>();
  if (const VELK_RESULT result = capability.QueryPlatformMdCapability()) return result;
  GetPortsDriverVersion_r(handle.trace(), link.com_port);

  const auto not_started = [&, function = __func__](VELK_RESULT reason) {
    handle.trace().Error().Print("%s(%s): VELK_COMM_Start_r(): fail!", function, port.c_str());
    return reason == VELK_ALREADY_STARTED ? reason : VELK_COMMUNICATION_ERROR;
  };
  return claim.Run([&] {
    HandleSession& session = handle.session();
    const bool is_open = session.IsOpen();
    VELK_RESULT result = is_open || session.IsApOpen() ? session.CheckStart(link) : VELK_SUCCESS;
    if (result != VELK_SUCCESS) return not_started(result);
    result = capability.SetPlatformInfoByQueryResult(link.protocol, link.channel_type);
    if (result != VELK_SUCCESS) return result;
    handle.Get<ModemConnection>().SetRequest(request);
    // Also on an open port: an adapter keeps it while the phone behind it is changed.
    const bool is_same_phone = is_open && link.connection_kind == VELK_IO_CHANNEL_SWITCH_PROTOCOL;
    if (!is_same_phone) handle.ForgetTarget();
    // A serial port begins at this rate; the wait for the modem changes it.
    if (!is_open && link.connection_kind == VELK_IO_CHANNEL_SERIAL) {
      VELK_COMM_Set_Baudrate_r(handle.index(), VELK_BAUD115200);
    }
    result = session.VELK_COMM_Start(request.start);
    return result == VELK_SUCCESS ? result : not_started(result);
  });
}

VELK_RESULT VELK_InternalCheckAlive_r(BootWait* wait, VELK_Connect_Report* report) {
  VELK_HANDLE& handle = wait->handle();
  const CVelkAdaptationConnectParam& link = wait->request().start.link;
  if (link.connection_kind == VELK_IO_CHANNEL_SWITCH_PROTOCOL) {
    return VELK_SwitchCurrentModemEx_r(handle.index(), 1000,
                                       handle.link().databases().GetActiveMdIndex(),
                                       VELK_MODEM_SRV_ETS, link.channel_type, nullptr, nullptr);
  }
  if (report != nullptr) *report = {};
  if (const VELK_RESULT result = VELK_InternalInitCOMPort_r(wait)) return result;
  const bool has_loop = link.connection_kind == VELK_IO_CHANNEL_SERIAL ||
                        link.connection_kind == VELK_IO_CHANNEL_USB ||
                        link.connection_kind == VELK_IO_CHANNEL_SHARED_MEMORY;
  return has_loop ? CheckAlive(wait, report) : VELK_SUCCESS;
}

VELK_RESULT Connect(const CVELKFunLogSentry& call, const ConnectRequest& given, const int* bootstop,
                    VELK_Connect_Report* report) {
  VELK_HANDLE& handle = *call.handle();
  const HandleTrace& trace = handle.trace();
  const HandleSession::Claim claim(handle.session());
  VELK_RESULT result = VELK_InternalCheckBaudrateSetting_r(trace, given.modem);
  if (result != VELK_SUCCESS) return result;
  trace.Info().Print("%s(): flow control type = %s(%d), escape(%d).", call.function(),
                     NameOf(given.flow_control), given.flow_control, given.escape);
  const ModemConnectRequest request = Own(trace, given);
  result = VELK_InternalConnectCOMPort_r(handle, claim, request);
  if (result != VELK_SUCCESS) return result;

  result = call.Run([&] {
    BootWait wait(call, claim, request, bootstop);
    return VELK_InternalCheckAlive_r(&wait, report);
  });
  if (result == VELK_SUCCESS) return result;
  const bool is_left_open = result != VELK_NVRAM_DB_INCONSISTENT && claim.Run([&] {
    const VELK_RESULT closed = handle.session().DisconnectVelkComm();
    handle.ForgetTarget();
    return closed;
  }) == VELK_FAILED;
  trace.Error().Print("%s(%s): p_bootstop(%p)= %d. %s", call.function(),
                      PortText(request.start.link).c_str(), bootstop, ReadBootStop(bootstop),
                      VELK_GetErrorString(result));
  return is_left_open ? VELK_COMMUNICATION_ERROR : result;
}

VELK_RESULT VELK_InternalConnect_r(const char* function, int handle,
                                   const std::optional<ConnectRequest>& request,
                                   const int* bootstop, VELK_Connect_Report* report) {
  const CVELKFunLogSentry call(handle, function);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (!request) {
    call.handle()->trace().Error().Print("%s(): invalid arguments! req(0x00000000).", function);
    return VELK_INVALID_ARGUMENTS;
  }
  return call.Run([&] { return Connect(call, *request, bootstop, report); });
}

// Its callers insist on a report.
template <class Request>
VELK_RESULT VELK_InternalConnectInVelkMode_r(const char* function, int handle, const Request* req,
                                             const int* bootstop,
                                             VELK_ConnectInVELK_Report* report) {
  if (req == nullptr || report == nullptr) {
    TraceOf(handle).Error().Print("%s(): invalid arguments! req(%p), p_report(%p).", function, req,
                                  report);
    return VELK_INVALID_ARGUMENTS;
  }
  VELK_Connect_Report full{};
  const VELK_RESULT result = VELK_InternalConnect_r(function, handle, From(*req), bootstop, &full);
  report->final_baudrate = full.final_baudrate;
  return result;
}

VELK_RESULT VELK_InternalDeinitCOMPort_r(VELK_HANDLE& handle) {
  const CVelkAdaptation& link = handle.link();
  const bool has_port =
      link.IsMdFrameCommConnected() && link.GetProtocolType() == VELK_MODEM_SRV_MIPC;
  return has_port ? CloseMipcPort(handle) : VELK_SUCCESS;
}

// What the target is told before its port closes.
enum class Farewell { kNone, kClosePort, kPowerOff };

VELK_RESULT VELK_InternalDisconnect_r(const char* function, int index, Farewell farewell) {
  const CVELKFunLogSentry call(index, function);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  return call.Run([&] {
    VELK_HANDLE& handle = *call.handle();
    const HandleSession::Claim claim(handle.session());
    if (farewell == Farewell::kPowerOff) VELK_ShutDownTarget_r(index);
    if (farewell != Farewell::kNone && VELK_InternalDeinitCOMPort_r(handle) != VELK_SUCCESS) {
      handle.trace().Error().Print("%s() Deinit com port fail", function);
    }
    const VELK_RESULT result = claim.Run([&] {
      const VELK_RESULT closed = handle.session().DisconnectVelkComm();
      if (closed == VELK_SUCCESS) handle.ResetState();  // before anybody connects again
      return closed;
    });
    if (result != VELK_SUCCESS) return result;
    handle.link().callbacks().WaitUntilIdle();
    handle.trace().Info().Print("%s(): OK.", function);
    return VELK_SUCCESS;
  });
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
    TraceOf(handle).Warning().Print(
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
  return VELK_InternalConnectInVelkMode_r(__func__, handle, req, bootstop, report);
}

VELK_RESULT VELK_ConnectInVelkMode_Ex_r(int handle, const VELK_ConnectInVELK_Ex_Req* req,
                                        const int* bootstop, VELK_ConnectInVELK_Report* report) {
  return VELK_InternalConnectInVelkMode_r(__func__, handle, req, bootstop, report);
}

VELK_RESULT VELK_DisconnectWithTarget_r(int handle) {
  return VELK_InternalDisconnect_r(__func__, handle, Farewell::kPowerOff);
}

VELK_RESULT VELK_DisconnectInVelkMode_r(int handle) {
  return VELK_InternalDisconnect_r(__func__, handle, Farewell::kClosePort);
}

VELK_RESULT VELK_DisconnectCOMChannelWithMultiTarget_r(int handle) {
  return VELK_InternalDisconnect_r(__func__, handle, Farewell::kNone);
}

VELK_RESULT VELK_COMM_Set_Baudrate_r(int handle, VELK_COMM_BAUDRATE baudrate) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (static_cast<std::size_t>(baudrate) >= kBaudRates.size()) return VELK_INVALID_ARGUMENTS;
  call.handle()->link().SetCurrentCommBaudrate(kBaudRates[baudrate]);
  call.handle()->trace().Info().Print("%s(): set baudrate to %u.", __func__, kBaudRates[baudrate]);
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
  return call.Run([&] {
    VELK_HANDLE& owner = *call.handle();
    const HandleSession::Claim claim(owner.session());
    VELK_COMM_START_PARAM start;
    start.link.com_port = com_port;
    SetProtocol(owner.trace(), md_srv, md_ch_type, &start.link);
    // The target on that port goes on escaping as the last connect has it.
    const VELK_COMM_START_PARAM last = owner.Get<ModemConnection>().request().start;
    if (last.link.HasPortOf(start.link)) start.flow_control = last.flow_control;
    return claim.Run([&] { return owner.session().VELK_COMM_Start(start); });
  });
}

VELK_RESULT VELK_COMM_Stop_r(int handle) {
  return VELK_InternalDisconnect_r(__func__, handle, Farewell::kNone);
}
