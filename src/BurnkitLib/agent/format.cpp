// Erasing a stretch of the target's storage.
#include "BurnkitLib/agent/agent_exchange.h"
#include "BurnkitLib/agent/command_codes.h"
#include "BurnkitLib/agent/commands.h"
#include "BurnkitLib/host/trace.h"
#include "CommonUtility/stop_word.h"

namespace burnkit {
namespace {

constexpr uint32_t kEraseTime = 60000;

// A value that the agent doesn't know must not reach it as one that it does.
uint8_t EraseFlag(const Burnkit_Format_Arg& arg) {
  return static_cast<uint8_t>(arg.m_erase_flag <= NUTL_MARK_BAD_BLOCK ? arg.m_erase_flag
                                                                      : uint32_t{NUTL_ERASE});
}

// The agent tells how far it is until it's done. A block that can't be erased ends the work, or
// doesn't: that's the agent's decision.
STATUS_E FollowErasing(DA_cmd& da, const Burnkit_Format_Arg& arg) {
  // A stop request is told to the agent between two steps, never in the middle of one.
  AgentExchange x(da, /*check_stop=*/false);
  uint8_t percent = 0;
  while (x.ok()) {
    const STATUS_E status = static_cast<STATUS_E>(x.Read32(10, kEraseTime));
    if (!x.ok()) break;
    if (status != S_DONE && status != S_DA_IN_PROGRESS) {
      const uint64_t address = x.Read64(12);
      const bool goes_on = x.Read8(13) == CONT_CHAR;
      FuncTrace(goes_on ? TraceKind::kWarn : TraceKind::kError)
          .Print("format(%u%%): \"%s\"(%d) error! Occur at erase_addr(0x%016lX), %s", percent,
                 StatusToString(status), status, address,
                 goes_on ? "ignore error and continue to next block." : "stop format!");
      if (!goes_on) x.Fail(status);
      continue;
    }
    const uint8_t reported = x.Read8(11);
    if (!x.ok()) break;
    if (reported <= 100) percent = reported;
    if (arg.m_cb_format_progress) arg.m_cb_format_progress(percent, arg.m_cb_format_progress_arg);
    const bool stop = HoldsStop(da.stopflag());
    x.Write8(14, stop ? STOP_CHAR : ACK);
    if (stop) x.Fail(S_STOP);
    if (status == S_DONE) break;
  }
  return x.result();
}

void ReadStatistics(AgentExchange& x, const Burnkit_Format_Arg& arg,
                    FormatStatisticsReport_T* report) {
  report->m_format_addr = x.Read64(16);
  report->m_format_length = x.Read64(17);
  report->m_total_blocks = x.Read32(18);
  report->m_bad_blocks = x.Read32(19);
  report->m_err_blocks = x.Read32(20);
  if (!x.ok()) return;
  FuncTrace().Print(
      "FormatStatisticsReport_T={ Range(0x%016lX~0x%016lX), m_total_blocks(%u), m_bad_blocks(%u), "
      "m_err_blocks(%u) }.",
      report->m_format_addr, report->m_format_addr + report->m_format_length,
      report->m_total_blocks, report->m_bad_blocks, report->m_err_blocks);
  if (arg.m_cb_format_statistics)
    arg.m_cb_format_statistics(report, arg.m_cb_format_statistics_arg);
}

}  // namespace

STATUS_E CMD_FormatFlash(DA_cmd& da, const Burnkit_Format_Arg& arg,
                         FormatStatisticsReport_T* report) {
  if (arg.m_format_length == 0) {
    FuncTrace(TraceKind::kError).Print("invalid arguments! format_length(0).");
    return S_DA_INVALID_RANGE;
  }
  *report = {};
  FuncTrace().Print(
      "send DA_FORMAT_CMD(0x%02X), send STORAGE_TYPE(0x%02X)=\"%s\", send "
      "ERASE_FLAG(0x%02X)=\"%s\", "
      "send bValidation(\"%s\"), send FORMAT_BEGIN_ADDR(0x%016lX). send FORMAT_LENGTH(0x%016lX).",
      DA_FORMAT_CMD, arg.m_storage_type, HWStorageTypeToString(arg.m_storage_type), EraseFlag(arg),
      EraseFlagToString(EraseFlag(arg)), arg.m_validation ? "TRUE" : "FALSE", arg.m_format_addr,
      arg.m_format_length);
  const uint8_t command[] = {DA_FORMAT_CMD, static_cast<uint8_t>(arg.m_storage_type),
                             EraseFlag(arg), arg.m_validation != 0};
  da.DropLateAnswers();
  AgentExchange x(da);
  x.Write(1, command, sizeof(command));
  x.Do(1, [&] { return SendPhoneInfo(da); });
  x.Write8(21, static_cast<uint8_t>(arg.m_addr_type));
  x.Write64(2, arg.m_format_addr);
  x.Write64(3, arg.m_format_length);
  x.Permission(4, 5);
  if (x.ok() && arg.m_cb_format_init) {
    arg.m_cb_format_init(arg.m_storage_type, arg.m_format_addr, arg.m_format_length,
                         arg.m_cb_format_init_arg);
  }
  x.Permission(8, 9);  // the range
  x.Do(10, [&] { return FollowErasing(da, arg); });
  if (x.Read8(15) != ACK) ReadStatistics(x, arg, report);
  if (x.ok()) FuncTrace().Print("wait for security post-process ... ");
  if (x.Read8(19, 15000) == NACK) {
    FuncTrace().Print("proceed 1st time download post-process ... (it takes about 10~15 seconds) ");
    x.Read8(20, 300000);
  }
  return x.result();
}

}  // namespace burnkit
