#include "ModemVELK/Platform/alive_loop.h"

#include "ModemVELK/Platform/control_buffer.h"
#include "ModemVELK/Platform/modem_databases.h"
#include "ModemVELK/Platform/platform_capability.h"
#include "ModemVELK/Platform/target_versions.h"
#include "System/wait.h"
#include "Utilities/DutCommunication/baud_rates.h"

namespace {

VELK_RESULT AskOnce(int handle, std::uint32_t timeout_ms) {
  return VELK_WaitForTargetReady_r(handle, timeout_ms, 1);
}

// A host's own flow control would take the first answers for its characters, so it rests until the
// modem has answered.
VELK_RESULT CheckAliveLoopByUart(VELK_HANDLE& handle, const ModemConnectRequest& request,
                                 BootWait* wait, VELK_Connect_Report* report) {
  constexpr std::uint32_t kSettleMs = 200;
  CVelkAdaptation& link = handle.link();
  sys::Sleep(kSettleMs);
  sys::SerialState port;
  if (!handle.session().TurnOffHostFlowControl(&port)) return VELK_COMMUNICATION_ERROR;
  const std::uint32_t baud_rate = GetBaudRateByIndex(request.baud_rate);
  link.ChangeBaudrate(baud_rate);
  if (link.SendXonChar() != 0) return VELK_COMMUNICATION_ERROR;

  const VELK_RESULT result = wait->Repeat({.make = AskOnce,
                                           .timeout_ms = [](unsigned n) { return (n + 1) * 50; },
                                           .heeds_cancel = false});
  if (result != VELK_SUCCESS || wait->skipped()) return result;
  if (report != nullptr) report->final_baudrate = request.baud_rate;
  handle.trace().Info().Print("%s(): Final baud rate (%u) re-enable SW flow control ...", __func__,
                              baud_rate);
  port.baud_rate = baud_rate;
  return link.SetHostUartDcb(port) == 0 ? VELK_SUCCESS : VELK_COMMUNICATION_ERROR;
}

VELK_RESULT CheckAliveLoopByUsb(BootWait* wait) {
  return wait->Repeat({.make = AskOnce, .timeout_ms = [](unsigned) { return 500u; }});
}

VELK_RESULT CheckAliveLoopByCShare(BootWait* wait) {
  return wait->Repeat({.make = AskOnce, .timeout_ms = [](unsigned) { return 5000u; }});
}

// Set while the object lives.
class Waiting {
 public:
  explicit Waiting(std::atomic<bool>* flag) : flag_(flag) { *flag_ = true; }
  ~Waiting() { *flag_ = false; }

 private:
  std::atomic<bool>* const flag_;
};

VELK_RESULT AwaitAnswer(VELK_HANDLE& handle, const ModemConnectRequest& request, BootWait* wait,
                        VELK_Connect_Report* report) {
  ModemConnection& connection = handle.Get<ModemConnection>();
  const Waiting waiting(&connection.waits_for_modem);
  const bool is_3g = connection.tst_format == VELK_TST_MSG_FORMAT_3G;
  handle.trace().Info().Print("%s(): TST message is %s format. ", __func__, is_3g ? "3G" : "2G");
  const CVelkAdaptationConnectParam& link = request.start.link;
  if (link.connection_kind == VELK_IO_CHANNEL_SHARED_MEMORY) return CheckAliveLoopByCShare(wait);
  if (link.channel_type == VELK_MODEM_CH_TUNNEL && !wait->Watch(link.mode_trace.modem)) {
    return VELK_FAILED;
  }
  if (link.connection_kind == VELK_IO_CHANNEL_SERIAL) {
    return CheckAliveLoopByUart(handle, request, wait, report);
  }
  return CheckAliveLoopByUsb(wait);
}

void AskForVersions(VELK_HANDLE& handle) { GetActiveTargetVersionInfo(handle); }

void AskForKey(VELK_HANDLE& handle) {
  DatabaseKey& key = handle.Get<DatabaseKey>();
  if (key.IsNeeded()) key.RetrieveKey();
}

}  // namespace

VELK_RESULT CheckAlive(VELK_HANDLE& handle, const ModemConnectRequest& request, BootWait* wait,
                       VELK_Connect_Report* report) {
  const VELK_RESULT result = AwaitAnswer(handle, request, wait, report);
  if (result != VELK_SUCCESS || wait->skipped()) return result;
  // A modem that doesn't tell these things is connected all the same. But it may take its time to
  // say nothing, and the caller may have enough of that.
  const std::uint32_t cancel_mark = handle.confirms().cancel_mark();
  const bool is_simulator = request.start.link.connection_kind == VELK_IO_CHANNEL_SHARED_MEMORY;
  for (const auto ask : {AskForVersions, AskForKey, QueryMaxControlBuffer}) {
    if (is_simulator && ask == AskForKey) continue;
    ask(handle);
    if (handle.confirms().cancel_mark() != cancel_mark) return VELK_CANCELED;
  }
  return is_simulator ? VELK_SUCCESS : CheckActiveDbVersion(handle);
}

VELK_RESULT ModemConnectionHandover(const CVELKFunLogSentry& call, const ModemHandover& handover) {
  VELK_HANDLE& handle = *call.handle();
  ModemConnection& connection = handle.Get<ModemConnection>();
  PlatformCapability& capability = handle.Get<PlatformCapability>();
  if (handle.session().DisconnectVelkComm() != VELK_SUCCESS) return VELK_COMMUNICATION_ERROR;
  if (const VELK_RESULT result = capability.QueryPlatformMdCapability()) return result;
  if (const VELK_RESULT result = capability.SetPlatformInfoByIndex(
          handover.modem, handle.link().databases().GetMdTypeIndex(handover.modem),
          handover.protocol, handover.channel_type)) {
    return result;
  }
  ModemConnectRequest request = connection.request();
  request.timeout_ms = handover.timeout_ms;
  request.start.escape = false;
  CVelkAdaptationConnectParam& link = request.start.link;
  link.protocol = handover.protocol;
  link.channel_type = handover.channel_type;
  SetTraces(handover.mode_trace, handover.port_trace, &link);
  if (const VELK_RESULT result = handle.session().VELK_COMM_Start(request.start)) return result;
  connection.SetRequest(request);
  if (handover.protocol == VELK_MODEM_SRV_ETS) return VELK_SUCCESS;  // it knows no such question
  BootWait wait(call, handover.timeout_ms, nullptr);
  return CheckAlive(handle, request, &wait, nullptr);
}
