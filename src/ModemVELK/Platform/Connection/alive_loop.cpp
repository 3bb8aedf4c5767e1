#include "ModemVELK/Platform/Connection/alive_loop.h"

#include "ModemVELK/Platform/Connection/control_buffer.h"
#include "ModemVELK/Platform/Connection/database_key.h"
#include "ModemVELK/Platform/Connection/modem_databases.h"
#include "ModemVELK/Platform/Connection/version.h"
#include "Utilities/DutCommunication/baud_rates.h"
#include "VelkHandle/confirm_wait.h"
#include "VelkHandle/mipc_service.h"
#include "VelkHandle/velk_handle.h"
#include "velk/log.h"
#include "velk/utility.h"

namespace {

VELK_RESULT TryMipcPort(VELK_HANDLE& handle, std::uint32_t /*timeout_ms*/) {
  // A port that went away is opened again at both its ends.
  if (!handle.link().IsMdFrameCommConnected()) {
    return handle.session().ResumeModemConnect(handle.confirms().connection_mark());
  }
  return OpenMipcPort(handle);
}

VELK_RESULT AskOnce(VELK_HANDLE& handle, std::uint32_t timeout_ms) {
  const VELK_RESULT result = VELK_WaitForTargetReady_r(handle.index(), timeout_ms, 1);
  if (result == VELK_TIMEOUT) {
    if (const auto module = handle.link().GetActiveModule()) module->Resynchronize();
  }
  return result;
}

VELK_RESULT AwaitAnswer(BootWait* wait, const BootWait::Attempt& attempt) {
  const bool is_3g = wait->handle().Get<ModemConnection>().tst_format == VELK_TST_MSG_FORMAT_3G;
  wait->handle().trace().Info().Print("%s(%s): TST message is %s format. ", attempt.name,
                                      wait->port(), is_3g ? "3G" : "2G");
  return wait->Repeat(attempt);
}

// A host's own flow control would take the first answers for its characters, so it rests until the
// modem has answered.
VELK_RESULT CheckAliveLoopByUart(BootWait* wait, VELK_Connect_Report* report) {
  constexpr std::uint32_t kSettleMs = 200;
  VELK_HANDLE& handle = wait->handle();
  CVelkAdaptation& link = handle.link();
  const std::uint32_t baud_rate = GetBaudRateByIndex(wait->request().baud_rate);
  wait->Sleep(kSettleMs);
  handle.trace().Info().Print("%s(%s): disable SW flow control ... ", __func__, wait->port());
  sys::SerialState port;
  VELK_RESULT result = wait->claim().Run([&] {
    if (!handle.session().TurnOffHostFlowControl(&port)) return VELK_COMMUNICATION_ERROR;
    handle.session().VELK_COMM_Change_Baudrate(baud_rate);  // it is set once more at the end
    return link.SendXonChar() == 0 ? VELK_SUCCESS : VELK_COMMUNICATION_ERROR;
  });
  if (result != VELK_SUCCESS) return result;
  if (!wait->Watch()) return VELK_FAILED;

  result = AwaitAnswer(wait, {.name = __func__,
                              .make = AskOnce,
                              .timeout_ms = [](unsigned number) { return (number + 1) * 50; },
                              .heeds_cancel = false});
  if (result != VELK_SUCCESS || wait->skipped()) return result;
  if (report != nullptr) report->final_baudrate = wait->request().baud_rate;
  handle.trace().Info().Print("%s(%s): Final baud rate (%u) re-enable SW flow control ...",
                              __func__, wait->port(), baud_rate);
  port.baud_rate = baud_rate;
  return wait->claim().Run(
      [&] { return link.SetHostUartDcb(port) == 0 ? VELK_SUCCESS : VELK_COMMUNICATION_ERROR; });
}

VELK_RESULT CheckAliveLoopByUsb(BootWait* wait) {
  if (!wait->Watch()) return VELK_FAILED;
  return AwaitAnswer(wait, {__func__, AskOnce, [](unsigned) { return 500u; }});
}

VELK_RESULT CheckAliveLoopByCShare(BootWait* wait) {
  return AwaitAnswer(wait, {__func__, AskOnce, [](unsigned) { return 5000u; }});
}

VELK_RESULT RunAliveLoop(BootWait* wait, VELK_Connect_Report* report) {
  const ModemConnection::AliveLoop loop(&wait->handle().Get<ModemConnection>());
  switch (wait->request().start.link.connection_kind) {
    case VELK_IO_CHANNEL_SERIAL:
      return CheckAliveLoopByUart(wait, report);
    case VELK_IO_CHANNEL_SHARED_MEMORY:
      return CheckAliveLoopByCShare(wait);
    default:
      return CheckAliveLoopByUsb(wait);
  }
}

// --- Once it has answered. A modem that doesn't tell these things is connected all the same.

VELK_RESULT AskForVersions(VELK_HANDLE& handle) {
  GetActiveTargetVersionInfo(handle);
  return VELK_SUCCESS;
}

VELK_RESULT AskForKey(VELK_HANDLE& handle) {
  DatabaseKey& key = handle.Get<DatabaseKey>();
  if (!key.InternalConnectCheckNvSecurityFeature()) return VELK_SUCCESS;
  const VELK_RESULT result = key.RetrieveKey();
  if (result != VELK_SUCCESS) handle.trace().Warning().Print("%s: Retrieve key failed", __func__);
  handle.trace().Info().Print("%s: Retrieve key (Result: %s, key status: %d)", __func__,
                              VELK_GetErrorString(result), result == VELK_SUCCESS ? 0 : -1);
  return VELK_SUCCESS;
}

VELK_RESULT QueryMaxControlBuffer(VELK_HANDLE& handle) {
  constexpr unsigned kTimeout = 5000;
  std::uint32_t size;
  const bool is_told =
      VELK_QueryIfFunctionSupportedByTarget_r(
          handle.index(), kTimeout, "VELK_Util_QueryMaxControlBuffer_r") == VELK_SUCCESS &&
      VELK_Util_QueryMaxControlBuffer_r(handle.index(), kTimeout, &size) == VELK_SUCCESS;
  if (!is_told) handle.Get<ControlBuffer>().ForgetTarget();  // what another modem has told
  return VELK_SUCCESS;
}

using Question = VELK_RESULT (*)(VELK_HANDLE& handle);
// A modem that has told its versions isn't asked the second time.
constexpr Question kForTargets[] = {AskForVersions, AskForKey, AskForVersions,
                                    QueryMaxControlBuffer, CheckActiveDbVersion};
constexpr Question kForSimulators[] = {AskForVersions, QueryMaxControlBuffer};

// The modem may take its time to say nothing, and the caller may have enough of that.
VELK_RESULT Ask(const BootWait& wait, std::span<const Question> questions,
                std::uint32_t cancel_mark) {
  VELK_HANDLE& handle = wait.handle();
  const auto has_send_failed = [&, failed_sends = handle.link().failed_sends()] {
    return handle.link().failed_sends() != failed_sends;
  };
  const WaitsEndWhen end([&] { return wait.IsStopped() || has_send_failed(); });
  VELK_RESULT result = VELK_SUCCESS;
  for (auto ask = questions.begin(); ask != questions.end() && result == VELK_SUCCESS; ++ask) {
    result = (*ask)(handle);
    if (!wait.claim().holds()) return VELK_INVALID_HANDLE;
    if (handle.confirms().cancel_mark() != cancel_mark) return VELK_CANCELED;
    if (wait.IsStopped()) return VELK_BOOT_STOPPED;
    if (has_send_failed()) return VELK_COMMUNICATION_ERROR;
  }
  // No send shows a cable that was pulled during the last question.
  return handle.session().IsOpen() ? result : VELK_COMMUNICATION_ERROR;
}

}  // namespace

VELK_RESULT VELK_InternalInitCOMPort_r(BootWait* wait) {
  if (wait->request().start.link.protocol != VELK_MODEM_SRV_MIPC) return VELK_SUCCESS;
  return wait->Repeat({.name = __func__,
                       .make = TryMipcPort,
                       .timeout_ms = [](unsigned) { return kMipcTimeout; },
                       .is_needed = true});
}

VELK_RESULT CheckAlive(BootWait* wait, VELK_Connect_Report* report) {
  const VELK_RESULT result = RunAliveLoop(wait, report);
  if (result != VELK_SUCCESS || wait->skipped()) return result;
  switch (wait->request().start.link.connection_kind) {
    case VELK_IO_CHANNEL_SERIAL:  // whose loop has outlasted all cancels
      return Ask(*wait, kForTargets, wait->handle().confirms().cancel_mark());
    case VELK_IO_CHANNEL_SHARED_MEMORY:
      return Ask(*wait, kForSimulators, wait->call().cancel_mark());
    default:
      return Ask(*wait, kForTargets, wait->call().cancel_mark());
  }
}
