// The GPS receiver. It goes on telling after the call that asked it.
#include "ApVELK/GPS/unexported.h"

#include "ApVELK/reports.h"
#include "ApVELK/workflow.h"
#include "VelkHandle/handle_table.h"
#include "messages/ap/codes/wireless.h"
#include "sp_velk/gps.h"

namespace {

constexpr char kDriverFailed[] = "m_Status != ZERO  m_Status(1). ";

struct Receiver {
  GPS_AckCallback callback = nullptr;
  void* user = nullptr;

  bool operator==(const Receiver&) const = default;
  void Tell(const GPS_ACK_BUF& ack, const Answer& answer) const {
    if (callback != nullptr && ack.len != 0) callback(&ack, answer.confirm().token, user);
  }
};

struct AP_GPS_ConfirmHolder final : IHandleState {
  void Reset() override { receiver.Clear(); }

  Registered<Receiver> receiver;
  Reports reports;
  std::uint32_t zero = 0;  // the user data of those who bring none
};

VELK_RESULT Order(int handle, const char* function, ap::ApGpsOperation operation, const char* leaf,
                  unsigned ms_timeout) {
  return Exchange(handle, function,
                  ApCommand(ap_id::FT_GPS_REQ, ap_id::FT_GPS_CNF, operation, leaf))
      .Wait(AtLeastMinimum(ms_timeout))
      .ExpectSet("gps_status", kDriverFailed);
}

bool ReadAck(const HandleTrace& trace, const Answer& answer, GPS_ACK_BUF* ack) {
  if (!IsGoodReport(trace, answer)) return false;
  bool has_driver_worked;
  if (!answer.Get("gps_status", &has_driver_worked) || !has_driver_worked) {
    trace.Error().Print("CWFGPSSendCommand(token=%d): %s", answer.confirm().token, kDriverFailed);
    return false;
  }
  if (answer.Get("result", ack)) return true;
  TraceUnreadableReport(trace, answer);
  return false;
}

VELK_RESULT SP_VELK_GPS_SendCommand_Internal_r(int handle, const char* function,
                                               unsigned ms_timeout, const GPS_CMD* req,
                                               GPS_ACK_BUF* cnf, GPS_AckCallback callback,
                                               std::optional<void*> user) {
  Exchange exchange(handle, function,
                    ApMessage(ap_id::FT_GPS_REQ, ap_id::FT_GPS_CNF, ap::GPS_OP_SEND_CMD));
  return exchange.Need(req, cnf).Put("cmd", req).Then([&] {
    auto& state = exchange.call().handle()->Get<AP_GPS_ConfirmHolder>();
    const Receiver receiver{callback, user.value_or(&state.zero)};
    const auto during_call = [&](const Answer& answer) {
      GPS_ACK_BUF ack;
      if (CheckOkStatus(exchange) != VELK_SUCCESS || !ReadAck(exchange.trace(), answer, &ack)) {
        return VELK_FAILED;
      }
      *cnf = ack;
      receiver.Tell(ack, answer);
      return VELK_SUCCESS;
    };
    // A sentence that waited for its turn while the next command took over is nobody's any more.
    const auto after_call = [&state, receiver, trace = exchange.trace()](const Answer& answer) {
      GPS_ACK_BUF ack;
      if (state.receiver.Get() == receiver && ReadAck(trace, answer, &ack)) {
        receiver.Tell(ack, answer);
      }
    };
    const auto take_over = [&] { state.receiver.Change([&](Receiver& kept) { kept = receiver; }); };
    return state.reports.Ask(exchange, AtLeastMinimum(ms_timeout),
                             {during_call, after_call, /*outlasts_timeout=*/true, take_over});
  });
}

constexpr ConfirmRoute kRoutes[] = {{ap_id::FT_GPS_CNF, "WmGPS_Cnf", "type"}};

}  // namespace

extern const Family kApGps{
    .name = "GPS", .ap = kRoutes, .make_state = [](VELK_HANDLE&) -> std::unique_ptr<IHandleState> {
      return std::make_unique<AP_GPS_ConfirmHolder>();
    }};

VELK_RESULT SP_VELK_GPS_Open_r(int handle, unsigned ms_timeout) {
  return Order(handle, __func__, ap::GPS_OP_OPEN, "CWFGPSOpen", ms_timeout);
}

VELK_RESULT SP_VELK_GPS_Close_r(int handle, unsigned ms_timeout) {
  return Order(handle, __func__, ap::GPS_OP_CLOSE, "CWFGPSClose", ms_timeout);
}

VELK_RESULT SP_VELK_GPS_Stop_r(int handle, unsigned ms_timeout) {
  return Order(handle, __func__, ap::GPS_OP_STOP, "CWFGPSStop", ms_timeout);
}

VELK_RESULT SP_VELK_GPS_Stop(unsigned ms_timeout) {
  return SP_VELK_GPS_Stop_r(g_DefaultHandle, ms_timeout);
}

VELK_RESULT SP_VELK_GPS_SendCommandMultiThread_r(int handle, unsigned ms_timeout,
                                                 const GPS_CMD* req, GPS_ACK_BUF* cnf,
                                                 GPS_AckCallback callback, void* user) {
  return SP_VELK_GPS_SendCommand_Internal_r(handle, __func__, ms_timeout, req, cnf, callback, user);
}

VELK_RESULT SP_VELK_GPS_SendCommand_r(int handle, unsigned ms_timeout, const GPS_CMD* req,
                                      GPS_ACK_BUF* cnf, GPS_AckCallback callback) {
  return SP_VELK_GPS_SendCommand_Internal_r(handle, __func__, ms_timeout, req, cnf, callback,
                                            std::nullopt);
}
