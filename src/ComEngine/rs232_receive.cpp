// What the receive thread of a serial channel does, and the timer that it runs beside itself.
#include <utility>

#include "ComEngine/Osal/error.h"
#include "ComEngine/Osal/thread.h"
#include "ComEngine/com_ports.h"
#include "ComEngine/engine_log.h"
#include "ComEngine/rs232_channel.h"
#include "System/system.h"

namespace {

using std::chrono::steady_clock;

constexpr std::uint32_t kReadSize = 512 * 1024;
constexpr std::uint32_t kXonIntervalMs = 300;
constexpr std::uint32_t kLostPortIntervalMs = 1000;
constexpr std::uint32_t kFailedReadPauseMs = 100;
// A device that was away for a moment has its port back, but not for the handle that we hold.
constexpr int kFailedReadsOfALostPort = 5;

constexpr std::uint32_t kReadExtraCode = 753;  // the place of a failure in log lines

// The synchronisation marker of the DHL protocol.
constexpr std::uint8_t kPattern[] = {0xAC, 0xDB, 0xCF, 0xE5};
constexpr int kMaxPatternTries = 20;
constexpr std::chrono::seconds kPatternInterval(4);

}  // namespace

void Rs232Channel::RxThreadProc() {
  std::vector<std::uint8_t> buffer(kReadSize);
  StartFlowControlTimer();
  Handshake(true);
  while (!StopRequested(0)) {
    if (port_lost_) {
      ReopenPort();
      continue;
    }
    std::uint32_t count = 0;
    const bool done = ReadFile(buffer.data(), kReadSize, &count);
    const std::uint32_t error = done ? sys::kErrorNone : sys::LastError();
    if (debug_ && count > 0) {
      EngineLogPrintf(1, "[RS232 Channel] ReadFile Size:%u Ret:%d", count, done);
    }
    if (count > 0) {
      HandleReceived({buffer.data(), count});
    } else if (done) {
      HandleEmptyRead();
    } else if (error != sys::kErrorCancelled) {  // each change of the baud rate cancels a read
      HandleFailedRead();
    }
  }
  if (flow_control_timer_ != sys::kNoHandle) {
    OsalJoinThread(flow_control_timer_);
    OsalCloseThread(std::exchange(flow_control_timer_, sys::kNoHandle));
  }
}

void Rs232Channel::HandleReceived(std::span<std::uint8_t> block) {
  CountReceived(static_cast<std::uint32_t>(block.size()));
  pattern_.stopped = true;
  failed_reads_ = 0;
  state_ = Rs232ChannelState::kHealthy;

  const std::uint32_t mode = flow_control_;
  if (mode != kNoFlowControl) block = block.first(unescaper_.Unescape(mode, block));
  const auto length = static_cast<std::uint32_t>(block.size());
  if (length == 0 || !receiver_->Feed(block.data(), length)) return;
  PassReceiveHook(block.data(), length);
  const ChannelReceiveHook monitor = receive_monitor_.Get();
  if (monitor.function) monitor.function(block.data(), length, monitor.context);
}

void Rs232Channel::HandleEmptyRead() {
  failed_reads_ = 0;
  if (state_ == Rs232ChannelState::kHealthy) state_ = Rs232ChannelState::kIdle;
  if (!CheckPortDisappeared()) Handshake(false);
}

// Without unplug detection a pulled cable fails every read until the channel is closed: only the
// first is reported.
void Rs232Channel::HandleFailedRead() {
  state_ = Rs232ChannelState::kReadFailed;
  if (++failed_reads_ == 1) {
    OsalLogSystemError(kReadExtraCode, 0, true);
    DumpComError("Error in reading COM > ");
    ReportStatus(kReadFailed);
  }
  if (!CheckPortDisappeared()) StopRequested(kFailedReadPauseMs);
}

bool Rs232Channel::CheckPortDisappeared() {
  if (!unplug_detection_) return false;
  const ComConnectionConfig config = Config();
  if (ComPortExists(config) && failed_reads_ < kFailedReadsOfALostPort) return false;
  EngineLogPrintf(1, "[RS232 Channel] Port COM%d disappeared! Close it! Wait to re-open it...\r\n",
                  config.port_number);
  receiver_->Reset(0);
  CloseOpenPort();
  port_lost_ = true;
  log_reopen_failure_ = true;
  StopRequested(kLostPortIntervalMs);
  return true;
}

void Rs232Channel::ReopenPort() {
  const ComConnectionConfig config = Config();
  const bool exists = ComPortExists(config);
  if (!exists || !OpenAndConfigure()) {
    if (exists && std::exchange(log_reopen_failure_, false)) {
      EngineLogPrintf(1, "[RS232 Channel] Port COM%d appeared! But failed to re-open it!\r\n",
                      config.port_number);
    }
    StopRequested(kLostPortIntervalMs);
    return;
  }
  ReportStatus(kPortOpen);
  EngineLogPrintf(1, "[RS232 Channel] Port COM%d appeared! Re-open it!\r\n", config.port_number);
  port_lost_ = false;
  failed_reads_ = 0;
  Handshake(true);
}

// With `force` a new connection begins. Otherwise the pattern goes out once in a while until the
// target has answered.
void Rs232Channel::Handshake(bool force) {
  if (pattern_disabled_) return;
  const auto now = steady_clock::now();
  if (force) {
    pattern_ = {};
    WriteIfPossible(kPattern);
    ReportStatus(kPortOpen);
  } else {
    if (pattern_.stopped || now - pattern_.sent < kPatternInterval) return;
    if (++pattern_.tries == kMaxPatternTries) {
      EngineLogPrintf(1, "Stop doing port connection handshaking( MAX_TRY: %d )", kMaxPatternTries);
      pattern_.stopped = true;
    }
  }
  pattern_.sent = now;
  WriteIfPossible(kPattern);
  EngineLogPrintf(1, "Doing port connection handshaking( %d ).", pattern_.tries);
}

// For the receive thread: a target may take nothing more until it is read.
void Rs232Channel::WriteIfPossible(std::span<const std::uint8_t> block) {
  constexpr int kPatienceMs = 100;
  std::unique_lock guard(write_lock_, std::defer_lock);
  for (int ms = 0; !guard.try_lock(); ++ms) {
    if (ms == kPatienceMs || StopRequested(1)) return;
  }
  if (AwaitRoom(kPatienceMs)) WriteRawLocked(block);
}

void Rs232Channel::StartFlowControlTimer() {
  if (!xon_timer_enabled_ || flow_control_ == kNoFlowControl) return;
  WriteIfPossible({&kXon, 1});
  flow_control_timer_ =
      OsalCreateThread([this] { FlowControlTimerProc(); }, sys::kPriorityInherited);
  if (flow_control_timer_ == sys::kNoHandle) {
    EngineLogPrintf(1,
                    "Failed in creating flow control timer thread!(SW flow control will not work "
                    "normally)\r\n");
  }
}

// A target that has lost an XON would stay silent for ever.
void Rs232Channel::FlowControlTimerProc() {
  while (!StopRequested(kXonIntervalMs)) SendXon();
}

void Rs232Channel::SendXon() {
  if (receiver_ && !receiver_->IsFull() && flow_control_ != kNoFlowControl) WriteRaw({&kXon, 1});
}
