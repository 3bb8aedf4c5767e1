// Connecting a handle to the application processor of a phone in test mode.
#include "sp_velk/connect.h"

#include <algorithm>
#include <atomic>
#include <functional>
#include <span>
#include <string>
#include <vector>

#include "ApVELK/Connection/ap_link.h"
#include "CommonUtility/stop_word.h"
#include "ModemVELK/Platform/Connection/boot_wait.h"
#include "System/ports.h"
#include "System/serial.h"
#include "System/system.h"
#include "System/wait.h"
#include "VelkHandle/timeout.h"
#include "sp_velk/log.h"
#include "sp_velk/session.h"

namespace {

constexpr int kLastLocalPort = 511;  // those above are reached through a user's I/O library
constexpr std::uint32_t kAttemptMs = 200;

// One connect, on the thread that makes it.
class ApConnect {
 public:
  ApConnect(const CVELKFunLogSentry& call, const VELK_COMPORT_INFO& port, std::uint32_t timeout_ms,
            int* bootstop)
      : call_(call),
        handle_(*call.handle()),
        claim_(handle_.session()),
        link_(ApLinkTo(port)),
        name_(std::string(call.function()) + '(' + PortText(link_) + ')'),
        timeout_ms_(timeout_ms),
        bootstop_(bootstop) {
    handle_.trace().Info().Print("%s: Enter ...", name_.c_str());
  }

  VELK_RESULT ByUart(std::span<const VELK_COMM_BAUDRATE> rates, VELK_FLOWCTRL flow_control,
                     VELK_COMM_BAUDRATE* final_rate);
  VELK_RESULT ByUsb();

 private:
  bool is_local() const { return link_.com_port <= kLastLocalPort; }
  VELK_RESULT AwaitPort();
  bool IsPortThere(const std::string& device);
  VELK_RESULT Open(VELK_FLOWCTRL flow_control);
  std::vector<VELK_COMM_BAUDRATE> UsableRates(std::span<const VELK_COMM_BAUDRATE> wanted);
  VELK_RESULT ChangeRate(VELK_COMM_BAUDRATE rate);
  VELK_RESULT ScanRates(std::span<const VELK_COMM_BAUDRATE> wanted, VELK_COMM_BAUDRATE* final_rate);
  VELK_RESULT AskOnce();
  VELK_RESULT AskUntilAnswered(const std::function<void()>& before_attempt = nullptr);
  VELK_RESULT CheckStop() const;
  VELK_RESULT Pause(std::uint32_t ms) const;
  VELK_RESULT Finish(VELK_RESULT result);

  const CVELKFunLogSentry& call_;
  VELK_HANDLE& handle_;
  const HandleSession::Claim claim_;
  const CVelkAdaptationConnectParam link_;
  const std::string name_;  // in the trace
  const std::uint32_t timeout_ms_;
  int* const bootstop_;
  std::uint32_t start_ = 0;  // the tick from which the time runs
};

VELK_RESULT ApConnect::ByUart(std::span<const VELK_COMM_BAUDRATE> rates, VELK_FLOWCTRL flow_control,
                              VELK_COMM_BAUDRATE* final_rate) {
  ClearStopWord(bootstop_);
  SP_VELK_COMM_Set_Baudrate_r(handle_.index(), VELK_BAUD115200);
  if (const VELK_RESULT result = Open(flow_control)) return result;
  return Finish(call_.Run([&] { return is_local() ? ScanRates(rates, final_rate) : AskOnce(); }));
}

VELK_RESULT ApConnect::ByUsb() {
  if (bootstop_ != nullptr) {
    // A stop from before ends the wait for a local port, and one that comes just now isn't lost.
    int word = ReadBootStop(bootstop_);
    if (word != BOOT_STOP || !is_local()) {
      std::atomic_ref(*bootstop_).compare_exchange_strong(word, 0);
    }
  }
  const bool may_come = is_local() && !link_.device().empty();
  VELK_RESULT result = may_come ? AwaitPort() : Open(VELK_NO_FLOWCTRL);
  if (result == VELK_SUCCESS) result = call_.Run([&] { return AskUntilAnswered(); });
  return Finish(result);
}

// A phone that boots brings its port late, and may take away the one that was just there. When it
// doesn't come, the start has the last word.
VELK_RESULT ApConnect::AwaitPort() {
  constexpr int kTries = 60;
  const std::string device = link_.device();
  const auto keep_port = [&] {
    handle_.session().KeepApPort(link_);
    return VELK_SUCCESS;
  };
  if (const VELK_RESULT result = claim_.Run(keep_port)) return result;
  for (int tries = 0; tries < kTries; ++tries) {
    if (const VELK_RESULT result = CheckStop()) return result;
    if (const VELK_RESULT result = StopAp(handle_, claim_, &link_)) return result;
    if (IsPortThere(device)) {
      handle_.trace().Info().Print(
          "%s: CreateFile(\"%s\") success, retry time(%d), COM port is ready!", name_.c_str(),
          device.c_str(), tries);
      const VELK_RESULT result = Open(VELK_NO_FLOWCTRL);
      if (result != VELK_COMMUNICATION_ERROR || IsPortThere(device)) return result;
    }
    handle_.trace().Error().Print(
        "%s:CreateFile(\"%s\") fail! , Err(%u), retry time(%d), COM port is not ready.",
        name_.c_str(), device.c_str(), sys::LastError(), tries);
    if (const VELK_RESULT result = Pause(1000)) return result;
  }
  handle_.trace().Error().Print("%s: retry time(%d), COM port is not ready!!.", name_.c_str(),
                                kTries);
  return Open(VELK_NO_FLOWCTRL);
}

// A request of another thread may have opened it already, and then nobody else can.
bool ApConnect::IsPortThere(const std::string& device) {
  return claim_.Run([&] {
    if (handle_.session().IsApOpen() && !handle_.link().TunnelLeadsElsewhere(link_)) {
      return VELK_SUCCESS;
    }
    const sys::Handle port = sys::OpenSerial(device);
    if (port == sys::kNoHandle) return VELK_FAILED;
    sys::CloseHandle(port);
    return VELK_SUCCESS;
  }) == VELK_SUCCESS;
}

// When it fails, it has opened nothing. Without a port it fails at the start, which leaves the
// phone before like any port that isn't there.
VELK_RESULT ApConnect::Open(VELK_FLOWCTRL flow_control) {
  start_ = sys::TickCount();
  const bool is_valid = CheckStartArguments(call_, link_, flow_control) || !link_.has_port();
  VELK_RESULT result = is_valid ? StopAp(handle_, claim_, &link_) : VELK_INVALID_ARGUMENTS;
  if (result == VELK_SUCCESS) result = claim_.Run([&] { return handle_.session().StartAp(link_); });
  if (result == VELK_SUCCESS || result == VELK_INVALID_HANDLE) return result;
  handle_.trace().Error().Print("%s: SP_VELK_COMM_Start_r(): fail!", name_.c_str());
  return VELK_COMMUNICATION_ERROR;
}

VELK_RESULT ApConnect::ChangeRate(VELK_COMM_BAUDRATE rate) {
  return claim_.Run([&] { return SP_VELK_COMM_Change_Baudrate_r(handle_, rate); });
}

std::vector<VELK_COMM_BAUDRATE> ApConnect::UsableRates(std::span<const VELK_COMM_BAUDRATE> wanted) {
  std::vector<VELK_COMM_BAUDRATE> usable;
  const auto try_rate = [&](VELK_COMM_BAUDRATE rate) {
    if (ChangeRate(rate) == VELK_SUCCESS) usable.push_back(rate);
  };
  std::for_each(wanted.begin(), std::ranges::find_if_not(wanted, IsApBaudRate), try_rate);
  if (!usable.empty()) return usable;
  for (int rate = VELK_BAUD2400; rate <= VELK_BAUD921600; ++rate) {
    try_rate(static_cast<VELK_COMM_BAUDRATE>(rate));
  }
  return usable;
}

constexpr std::uint32_t kSettleMs = 800;  // a UART's first bytes after opening may be noise

VELK_RESULT ApConnect::ScanRates(std::span<const VELK_COMM_BAUDRATE> wanted,
                                 VELK_COMM_BAUDRATE* final_rate) {
  const std::vector<VELK_COMM_BAUDRATE> rates = UsableRates(wanted);
  if (rates.empty()) handle_.trace().Error().Print("nValidBaudrateCount is invalid!");
  if (const VELK_RESULT result = Pause(kSettleMs)) return result;
  handle_.trace().Info().Print("%s: disable SW flow control ... ", name_.c_str());
  VELK_RESULT result = claim_.Run([&] {
    if (handle_.session().TurnOffHostFlowControl(nullptr, LinkSide::kAp)) return VELK_SUCCESS;
    handle_.trace().Error().Print("%s: SetCommState() failed!, Err(%u).", name_.c_str(),
                                  sys::LastError());
    return VELK_COMMUNICATION_ERROR;
  });
  if (result != VELK_SUCCESS) return result;

  std::atomic<int>& scans = handle_.Get<ApConnection>().rate_scans;
  std::size_t next = 0;
  ++scans;
  result = call_.Run([&] {
    return AskUntilAnswered([&] {
      if (rates.empty()) return;
      next = (next == 0 ? rates.size() : next) - 1;
      ChangeRate(rates[next]);
    });
  });
  --scans;
  if (result == VELK_SUCCESS && !rates.empty()) *final_rate = rates[next];
  return result;
}

VELK_RESULT ApConnect::AskOnce() {
  constexpr std::uint32_t kOnlyAttemptMs = 8000;
  if (const VELK_RESULT result = Pause(kSettleMs)) return result;
  const VELK_RESULT result = AskIfAlive(handle_, kOnlyAttemptMs);
  if (result != VELK_SUCCESS) {
    handle_.trace().Error().Print("%s: SP_VELK_WaitForTargetReady_r fail mr=%d", name_.c_str(),
                                  result);
  }
  return result;
}

VELK_RESULT ApConnect::AskUntilAnswered(const std::function<void()>& before_attempt) {
  while (true) {
    if (const VELK_RESULT result = CheckStop()) return result;
    // The port of a phone that starts anew goes and comes back. Left to itself, the request would
    // open that of the connect before.
    VELK_RESULT result = claim_.Run([&] { return handle_.session().StartAp(link_); });
    if (result == VELK_SUCCESS) {
      if (before_attempt) before_attempt();
      result = AskIfAlive(handle_, kAttemptMs);
    }
    // Without a message database no phone can be asked, however long it has had to boot.
    if (result == VELK_SUCCESS || result == VELK_INTERNAL_DB_ERROR) return result;
    if (const std::uint32_t elapsed = sys::TickCount() - start_; elapsed > timeout_ms_) {
      handle_.trace().Error().Print(
          "%s: wait for target ready timeout! req->ms_connect_timeout(%u) < "
          "ms_total_bootup_time(%u)",
          name_.c_str(), timeout_ms_, elapsed);
      return VELK_BOOT_TIMEOUT;
    }
    // It failed at once, and so would the next one.
    if (result != VELK_TIMEOUT && result != VELK_CANCELED) Pause(kAttemptMs);
  }
}

VELK_RESULT ApConnect::CheckStop() const {
  if (!claim_.holds()) return VELK_INVALID_HANDLE;
  if (!HoldsStop(bootstop_)) return VELK_SUCCESS;
  handle_.trace().Error().Print("%s: p_bootstop(%p)=BOOT_STOP.", name_.c_str(), bootstop_);
  return VELK_BOOT_STOPPED;
}

// Nothing wakes a thread for the stop word, so it is looked at now and then.
VELK_RESULT ApConnect::Pause(std::uint32_t ms) const {
  constexpr std::uint32_t kSlice = 20;
  for (const std::uint32_t begin = sys::TickCount(); sys::TickCount() - begin < ms;) {
    if (const VELK_RESULT result = CheckStop()) return result;
    sys::Sleep(kSlice);
  }
  return CheckStop();
}

VELK_RESULT ApConnect::Finish(VELK_RESULT result) {
  if (result != VELK_SUCCESS) {
    return StopAp(handle_, claim_) == VELK_INVALID_HANDLE ? VELK_INVALID_HANDLE : result;
  }
  if (!claim_.holds()) return VELK_INVALID_HANDLE;
  handle_.trace().Info().Print("%s: OK!, ms_total_bootup_time(%u)", name_.c_str(),
                               sys::TickCount() - start_);
  return VELK_SUCCESS;
}

template <class Request, class Report>
VELK_RESULT CheckAndClear(const CVELKFunLogSentry& call, const Request* req, Report* report) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (req == nullptr || report == nullptr) {
    call.handle()->trace().Error().Print("%s(): invalid arguments! req(%p), p_report(%p).",
                                         call.function(), req, report);
    return VELK_INVALID_ARGUMENTS;
  }
  *report = {};
  return VELK_SUCCESS;
}

VELK_RESULT CheckRates(const CVELKFunLogSentry& call, std::span<const VELK_COMM_BAUDRATE> rates) {
  const auto end = std::ranges::find(rates, VELK_BAUD_END);
  if (end != rates.begin() && end != rates.end()) return VELK_SUCCESS;
  const auto line = call.handle()->trace().Error();
  line.Print(
      "%s(): invalid arguments! req->baudrate is without VELK_BAUD_END terminated or empty "
      "baudrate table",
      call.function());
  for (std::size_t i = 0; i < rates.size(); ++i) {
    const std::string name = IsApBaudRate(rates[i])
                                 ? std::string("VELK_BAUD") + SP_VELK_BaudrateEnumToName(rates[i])
                             : rates[i] == VELK_BAUD_END ? "VELK_BAUD_END"
                                                         : "INVALID_VALUE";
    line.Print("%s(): req->baudrate[%zu]=%s(0x%08X).", call.function(), i, name.c_str(), rates[i]);
  }
  return VELK_INVALID_ARGUMENTS;
}

VELK_RESULT SP_VELK_InternalConnectByUSB_r(const CVELKFunLogSentry& call,
                                           const VELK_ConnectByUSB_Req* req, int* bootstop,
                                           VELK_ConnectByUSB_Report* report,
                                           const VELK_COMPORT_INFO* port = nullptr) {
  if (const VELK_RESULT refusal = CheckAndClear(call, req, report)) return refusal;
  const VELK_COMPORT_INFO numbered{req->com_port, nullptr, {}};
  return call.Run([&] {
    return ApConnect(call, port != nullptr ? *port : numbered, req->ms_connect_timeout, bootstop)
        .ByUsb();
  });
}

}  // namespace

// VELK_InternalConnect_r, for a phone that is in test mode.
VELK_RESULT SP_VELK_ConnectInVelkMode_r(int handle, const WM_VELK_ConnectInVELK_Req* req,
                                        int* bootstop, WM_VELK_ConnectInVELK_Report* report) {
  const CVELKFunLogSentry call(handle, __func__);
  if (req == nullptr || report == nullptr) {  // before the handle
    LibraryTrace(handle).Error().Print("%s(): invalid arguments! req(%p), p_report(%p).", __func__,
                                       req, report);
    return VELK_INVALID_ARGUMENTS;
  }
  *report = {};
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  return call.Run([&] {
    if (const VELK_RESULT refusal = CheckRates(call, req->baudrate)) return refusal;
    return ApConnect(call, {req->com_port, nullptr, {}}, req->ms_connect_timeout, bootstop)
        .ByUart(req->baudrate, req->flowctrl, &report->final_baudrate);
  });
}

VELK_RESULT SP_VELK_ConnectWithTarget_r(int handle, const VELK_Connect_Req* req, int* /*bootstop*/,
                                        VELK_Connect_Report* report) {
  const CVELKFunLogSentry call(handle, __func__);
  return call.Run([&] {
    if (const VELK_RESULT refusal = CheckAndClear(call, req, report)) return refusal;
    if (const VELK_RESULT refusal = CheckRates(call, req->baudrate)) return refusal;
    call.handle()->trace().Error().Print(
        "%s(COM%d): MUST enter VELK mode before trying to connect! ", call.function(),
        req->com_port);
    return VELK_BOOTROM_COMMUNICATION_ERROR;
  });
}

VELK_RESULT SP_VELK_SwitchUsbChnl_r(int handle, int to_usb, const WM_VELK_ConnectInVELK_Req* req,
                                    int* bootstop, WM_VELK_ConnectInVELK_Report* report) {
  const char* const channel = to_usb != 0 ? "USB" : "UART";
  const HandleTrace trace = LibraryTrace(handle);
  trace.Info().Print("[AP_VELK] switching to %s...", channel);
  SP_VELK_CancelAllBlockingCall_r(handle);
  VELK_RESULT result = SP_VELK_DisconnectInVelkMode_r(handle);
  if (result == VELK_SUCCESS) result = SP_VELK_ConnectInVelkMode_r(handle, req, bootstop, report);
  if (result == VELK_SUCCESS) trace.Info().Print("[AP_VELK] switched to %s successfully!", channel);
  return result;
}

VELK_RESULT SP_VELK_ConnectInVelkModeByUSB_r(int handle, const VELK_ConnectByUSB_Req* req,
                                             int* bootstop, VELK_ConnectByUSB_Report* report) {
  return SP_VELK_InternalConnectByUSB_r({handle, __func__}, req, bootstop, report);
}

VELK_RESULT SP_VELK_ConnectInVelkModeByUSB_Ex_r(int handle, const VELK_ConnectByUSB_Req* req,
                                                int* bootstop, VELK_ConnectByUSB_Report* report,
                                                const VELK_COMPORT_INFO* port) {
  return SP_VELK_InternalConnectByUSB_r({handle, __func__}, req, bootstop, report, port);
}

VELK_RESULT SP_VELK_ConnectWithTargetByUSB_r(int handle, const VELK_ConnectByUSB_Req* req,
                                             int* bootstop, VELK_ConnectByUSB_Report* report) {
  return SP_VELK_InternalConnectByUSB_r({handle, __func__}, req, bootstop, report);
}
