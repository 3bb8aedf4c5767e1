#include "BurnkitLib/agent/link.h"

#include "BurnkitLib/agent/agent_exchange.h"
#include "BurnkitLib/agent/command_codes.h"
#include "BurnkitLib/host/pause.h"

namespace burnkit {
namespace {

constexpr int kSyncAttempts = 50;
constexpr uint32_t kSyncTime = 100;

STATUS_E SwitchPort(com_sentry& com, const Burnkit_ChangeBaudrate_Arg& arg, uint32_t rate) {
  const FuncTrace error(TraceKind::kError);
  if (arg.m_cb_set_high_speed_baudrate && rate > 115200) {
    const int answer = arg.m_cb_set_high_speed_baudrate(com.hCOM(), arg.m_baudrate_id,
                                                        arg.m_cb_set_high_speed_baudrate_arg);
    if (answer != 0) {
      error.Print("CALLBACK_SET_HIGHSPEED_BAUDRATE: ERROR: ret(%d).", answer);
      return 5;
    }
    com.SyncDCB();  // or a port that is opened again would fall back to the old rate
  } else if (com.ChangeBaudRate(rate) != 0) {
    error.Print("com_sentry::ChangeBaudRate(): fail!, Err(%u), BaudrateId(%u)=%u.",
                com.last_error(), arg.m_baudrate_id, rate);
    return 6;
  }
  return S_DONE;
}

STATUS_E AwaitSyncChar(DA_cmd& da, uint32_t rate) {
  for (int attempt = 0; attempt < kSyncAttempts; ++attempt) {
    AgentExchange x(da);
    x.Write8(1, SYNC_CHAR);
    const uint8_t answer = x.Read8(2, kSyncTime);
    if (answer == SYNC_CHAR || x.result() == S_STOP) return x.result();
    if (x.ok()) {
      FuncTrace().Print("SYNC(%u): non-SYNC_CHAR(0x%02X) received, keep on sync.", rate, answer);
    } else {
      FuncTrace().Print("SYNC(%u): sync timeout, keep on sync.", rate);
    }
  }
  FuncTrace(TraceKind::kError)
      .Print("SYNC(%u): retry %d times and sync fail!", rate, kSyncAttempts);
  return 7;
}

// Both sides drop what the attempts have left on the line.
STATUS_E Synchronise(DA_cmd& da, uint32_t rate) {
  AgentExchange x(da);
  x.Fail(AwaitSyncChar(da, rate));
  if (!x.ok()) return x.result();
  Pause(50);
  if (uint32_t error = 0; !da.com().PurgeComm(&error)) {
    FuncTrace(TraceKind::kError).Print("SYNC(%u): PurgeCommData() fail! , Err(%u).", rate, error);
    return 8;
  }
  x.Write8(9, ACK);
  x.Ack(11, 10, 5000);
  if (x.ok()) FuncTrace().Print("SYNC(%u): ACK(0x%02X) received, sync ok!", rate, ACK);
  return x.result();
}

STATUS_E EchoAllValues(DA_cmd& da, uint32_t rate, uint8_t count) {
  if (count == 0) {
    FuncTrace(TraceKind::kWarn).Print("skip FULL_SYNC(%u) procedure after baudrate changed.", rate);
    return S_DONE;
  }
  AgentExchange x(da);
  for (unsigned i = 0; i < 256u * count; ++i) {
    const uint8_t value = static_cast<uint8_t>(i / count);
    x.Write8(12, value);
    const uint8_t echo = x.Read8(14);
    if (echo != value) x.Fail(13);
    if (x.ok()) continue;
    FuncTrace(TraceKind::kError)
        .Print(
            "FULL_SYNC(%u)[%u]: expect KEEP_SYNC_CHAR(0x%02X), but receive 0x%02X, full sync fail, "
            "baudrate is not stable!! ret(%d)",
            rate, i % count, value, echo, x.result());
    return x.result();
  }
  FuncTrace().Print("FULL_SYNC(%u): successful!", rate);
  return S_DONE;
}

}  // namespace

STATUS_E CMD_ChangeUartSpeed(DA_cmd& da, const Burnkit_ChangeBaudrate_Arg& arg) {
  const uint32_t rate = DA_cmd::BaudRateOf(arg.m_baudrate_id);
  if (rate == 0) {
    FuncTrace(TraceKind::kError).Print("BaudrateId(0x%02X) is invalid!", arg.m_baudrate_id);
    return 1;
  }
  const uint8_t count = static_cast<uint8_t>(arg.m_full_sync_count);
  const uint8_t frame[] = {DA_SPEED_CMD, static_cast<uint8_t>(arg.m_baudrate_id), count};
  FuncTrace().Print("send DA_SPEED_CMD(0x%02X) + BaudrateId(0x%02X) + FULL_SYNC_CNT(0x%02X).",
                    frame[0], frame[1], frame[2]);
  da.DropLateAnswers();
  AgentExchange x(da);
  x.Write(2, frame, sizeof(frame));
  x.Ack(3, 4);
  if (x.ok()) x.Fail(SwitchPort(da.com(), arg, rate));
  if (!x.ok()) return x.result();
  da.m_baudrate_id = arg.m_baudrate_id;
  FuncTrace().Print("Change PC side baudrate to BaudrateId(%u) successfully.", da.m_baudrate_id);
  Pause(100);

  const ComTimeoutSentry timeouts(da.com(), kSyncTime, kSyncTime);
  const STATUS_E result = Synchronise(da, rate);
  return result != S_DONE ? result : EchoAllValues(da, rate, count);
}

STATUS_E CMD_SetupUSB(DA_cmd& da, bool high_speed) {
  FuncTrace().Print("enable_hs = %d", high_speed);
  NamedSteps x(da);
  x.Next("fail to send command!!").Write8(S_BK_DA_INIT_SYNC_ERROR, DA_USB_SETUP_PORT_CMD);
  x.Next("fail to send argument!!").Write8(S_BK_DA_INIT_SYNC_ERROR, high_speed);
  x.Next("fail to read ACK!!").Read8(S_BK_DA_NO_RESPONSE, 5000);  // whatever it says
  return x.Finish();
}

STATUS_E CMD_SetupUSBCOMPort(DA_cmd& da, const USB_Setup_Info& info) {
  FuncTrace().Print("enable_hs = %d, pid=%d,vid=%d", info.enable_hs, info.pid, info.vid);
  NamedSteps x(da);
  x.Next("Send CMD failed!").Write8(S_DA_SEND_CMD_FAIL, DA_SETUP_USB_COM_PORT_CMD);
  x.Write8(S_DA_SEND_CMD_FAIL, info.enable_hs != 0);
  x.Next("Send PID failed!").Write16(S_DA_SEND_CMD_FAIL, info.pid);
  x.Next("Send VID failed!").Write16(S_DA_SEND_CMD_FAIL, info.vid);
  x.Supports(S_BK_DA_INIT_SYNC_ERROR);
  return x.Finish();
}

STATUS_E CMD_EnableWatchDog(DA_cmd& da, uint16_t timeout_ms, uint32_t flags) {
  const uint16_t interval = static_cast<uint16_t>(timeout_ms * 10 / 156);
  FuncTrace().Print(
      "send DA_ENABLE_WATCHDOG_CMD(0x%02X). send TIMEOUT_INTERVAL(0x%04X)=%u/15.6 ms. send "
      "flags(%x)",
      DA_ENABLE_WATCHDOG_CMD, interval, timeout_ms, flags);
  AgentExchange x(da);
  x.Write8(1, DA_ENABLE_WATCHDOG_CMD);
  x.Write16(2, interval);
  x.Write32(2, flags);
  x.Ack(3, 4);
  return x.result();
}

}  // namespace burnkit
