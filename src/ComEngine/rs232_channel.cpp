#include "ComEngine/rs232_channel.h"

#include <utility>

#include "ComEngine/Osal/error.h"
#include "ComEngine/Osal/serial.h"
#include "ComEngine/Osal/thread.h"
#include "ComEngine/com_engine.h"
#include "ComEngine/com_ports.h"
#include "ComEngine/engine_log.h"
#include "System/system.h"

namespace {

constexpr std::uint32_t kDefaultReadTimeout = 50;

constexpr int kMaxWriteRetries = 3;
constexpr std::uint32_t kWriteRetryPauseMs = 100;
constexpr int kMaxLoggedWriteTimeouts = 11;

// The places of failures in log lines.
enum ExtraCode : std::uint32_t {
  kBaudRateGetState = 110,
  kBaudRateSetState = 116,
  kConfigureGetState = 292,
  kConfigureSetState = 327,
  kConfigurePurge = 335,
  kConfigureTimeouts = 355,
  kOpen = 374,
  kQueues = 383,
  kWrite = 761,
};

bool LogFailure(ExtraCode place, const char* text = nullptr) {
  OsalLogSystemError(place, 0, true);
  if (text) EngineLogPrintf(1, "%s", text);
  return false;
}

std::uint32_t ValidFlowControl(std::uint32_t mode) {
  return mode <= kNumberedEscapesRawHeader ? mode : std::uint32_t{kNoFlowControl};
}

}  // namespace

Rs232Channel::Rs232Channel(std::atomic<std::uint64_t>* received_bytes,
                           const ComConnectionConfig& config, std::uint32_t baud_rate,
                           std::uint32_t flow_control, std::uint32_t read_timeout_ms)
    : CommChannel(received_bytes),
      flow_control_(ValidFlowControl(flow_control)),
      baud_rate_(baud_rate),
      config_(config),
      timeouts_{.read_interval = 1,
                .read_constant = read_timeout_ms != 0 ? read_timeout_ms : kDefaultReadTimeout,
                .write_constant = 1000} {
  EngineLogPrintf(1,
                  read_timeout_ms != 0
                      ? "[RS232 Channel] Optimised Tx thread sync with Rx read timeout=%ums"
                      : "[RS232 Channel] Tx thread is not using conditional variables. Rx read "
                        "timeout=%ums",
                  timeouts_.read_constant);
}

Rs232Channel::~Rs232Channel() { Close(); }

bool Rs232Channel::Start() {
  port_lost_ = false;
  if (receiver_ && OpenAndConfigure() && StartReceiveThread([this] { RxThreadProc(); })) {
    return true;
  }
  state_ = Rs232ChannelState::kStartFailed;
  return false;
}

void Rs232Channel::RequestStop() {
  CommChannel::RequestStop();
  sys::CancelSerial(port_);
}

void Rs232Channel::Close() {
  if (StopReceiveThread()) EngineLogPrintf(1, "[RS232] Stop RXThread");
  CloseOpenPort();
}

bool Rs232Channel::IsDown() const {
  return port_ == sys::kNoHandle || state_ != Rs232ChannelState::kHealthy;
}

ComConnectionConfig Rs232Channel::Config() const {
  std::lock_guard guard(settings_lock_);
  return config_;
}

std::string Rs232Channel::GetDescription() const {
  const ComConnectionConfig config = Config();
  std::string text = !config.display_name.empty() ? config.display_name
                     : !config.name.empty()       ? config.name
                                                  : "COM" + std::to_string(config.port_number);
  if (state_ == Rs232ChannelState::kReadFailed) text += " (disappeared)";
  if (state_ == Rs232ChannelState::kStartFailed) text += " (init failed)";
  return text;
}

// ---- Opening and settings

sys::Handle Rs232Channel::OpenPort(const ComConnectionConfig& config) {
  has_settings_ = true;  // or the system wouldn't open it
  return OsalOpenComPort(config);
}

bool Rs232Channel::OpenAndConfigure() {
  const ComConnectionConfig config = Config();
  std::lock_guard guard(write_lock_);
  port_ = OpenPort(config);
  if (port_ == sys::kNoHandle) {
    if (sys::LastError() == sys::kErrorBusy) {
      EngineLogStream("ERROR")
          << "Multiple KLV connect to the same port. Close one before connecting!";
    }
    return LogFailure(kOpen);
  }
  DumpComError();
  if (!SetupComm(65536, 8192)) {
    LogFailure(kQueues, "Error in changing TX/RX buffer\r\n");
    ClosePort(port_.exchange(sys::kNoHandle));
    return false;
  }
  // Some drivers refuse settings and work all the same.
  SetBaudRate(baud_rate_);
  ConfigurePort();
  if (!has_settings_) has_settings_ = TakesItsSettings();
  unescaper_.Reset();
  return true;
}

// Clears the port's error state and logs it behind the prefix, if there is one.
void Rs232Channel::DumpComError(const char* prefix) {
  std::uint32_t errors = 0;
  sys::SerialStatus status;
  ClearCommError(&errors, &status);
  if (!prefix) return;
  const auto flag = [&](int index) { return static_cast<int>(status.flags >> index & 1); };
  EngineLogPrintf(0, "%s ", prefix);
  EngineLogPrintf(1, "ComError=0x%08X, ComState={ (%d,%d,%d,%d,%d,%d,%d), %u, %u }.\r\n", errors,
                  flag(0), flag(1), flag(2), flag(3), flag(4), flag(5), flag(6), status.in_queue,
                  status.out_queue);
}

void Rs232Channel::CloseOpenPort() {
  if (port_ == sys::kNoHandle) return;
  ReportStatus(kPortClosing);
  ClosePort(port_.exchange(sys::kNoHandle));
}

bool Rs232Channel::SetBaudRate(std::uint32_t baud_rate) {
  if (port_ == sys::kNoHandle) return false;
  sys::SerialState state;
  if (!GetCommState(&state)) return LogFailure(kBaudRateGetState);
  state.baud_rate = baud_rate;
  if (!SetCommState(state)) return LogFailure(kBaudRateSetState);
  PurgeComm(sys::kPurgeAll);
  baud_rate_ = baud_rate;
  return true;
}

bool Rs232Channel::ConfigurePort() {
  sys::SerialState state;
  DumpComError();
  if (!GetCommState(&state)) return LogFailure(kConfigureGetState);
  if (flow_control_ != kNoFlowControl) {
    constexpr std::uint32_t kDefinedFlags = 0x7FFF;
    const sys::SerialState defaults;
    state = {.baud_rate = baud_rate_,
             .flags = (state.flags & ~kDefinedFlags) | sys::kSerialBinary | sys::kSerialDtrEnable |
                      sys::kSerialRtsEnable | sys::kSerialXonXoffOutput | sys::kSerialXonXoffInput,
             .xon_limit = state.xon_limit,
             .xoff_limit = state.xoff_limit,
             .byte_size = defaults.byte_size,
             .xon_char = kXon,
             .xoff_char = kXoff};
    DumpComError();
    if (!SetCommState(state)) {
      return LogFailure(kConfigureSetState, "Error in enabling flow control\r\n");
    }
  }
  if (!PurgeComm(sys::kPurgeAll)) return LogFailure(kConfigurePurge);
  std::unique_lock guard(settings_lock_);
  const sys::SerialTimeouts timeouts{.read_interval = 1,
                                     .read_constant = timeouts_.read_constant,
                                     .write_constant = timeouts_.write_constant};
  guard.unlock();
  return SetCommTimeouts(timeouts) ||
         LogFailure(kConfigureTimeouts, "Error in enabling COM polling mode\r\n");
}

bool Rs232Channel::TakesItsSettings() {
  sys::SerialState state;
  return GetCommState(&state) && SetCommState(state);
}

int Rs232Channel::Ioctl(std::uint32_t code, void* first, void* /*second*/) {
  switch (code) {
    case kSendXon:
      SendXon();
      return 0;
    case kToggleDebug:
      debug_ = !debug_;
      EngineLogPrintf(1, debug_ ? "[Rs232Channel] Turn on the channel debugging."
                                : "[Rs232Channel] Turn off the channel debugging.");
      return 0;
    case kDisableConnectPattern:
      pattern_disabled_ = true;
      return 0;
    case kDisableXonTimer:
      xon_timer_enabled_ = false;
      return 0;
    case kCheckCable: {
      std::lock_guard guard(write_lock_);
      return OsalResult(port_ != sys::kNoHandle && (!has_settings_ || TakesItsSettings()));
    }
  }
  if (!first) return -1;
  switch (code) {
    case kSetBaudRate: {
      std::lock_guard guard(write_lock_);
      return OsalResult(SetBaudRate(*static_cast<const std::uint32_t*>(first)));
    }
    case kSetFlowControl:
      flow_control_ = ValidFlowControl(*static_cast<const std::uint32_t*>(first));
      return 0;
    case kSetPortConfig: {
      std::lock_guard guard(settings_lock_);
      config_ = *static_cast<const ComConnectionConfig*>(first);
      return 0;
    }
    case kGetPortHandle:
      *static_cast<sys::Handle*>(first) = port_;
      return 0;
    case kSetUnplugDetection:
      unplug_detection_ = *static_cast<const std::uint8_t*>(first) != 0;
      return 0;
    case kSetSerialState: {
      std::lock_guard guard(write_lock_);
      return OsalResult(SetCommState(*static_cast<const sys::SerialState*>(first)));
    }
    case kGetSerialState:
      return OsalResult(GetCommState(static_cast<sys::SerialState*>(first)));
    case kSetTimeouts:
      return SetTimeouts(*static_cast<const sys::SerialTimeouts*>(first));
    case kGetTimeouts: {
      auto* const timeouts = static_cast<sys::SerialTimeouts*>(first);
      {
        std::lock_guard guard(settings_lock_);
        *timeouts = timeouts_;
      }
      return OsalResult(GetCommTimeouts(timeouts));
    }
    case kSetTransmitMonitor:
      return transmit_monitor_.Set(first);
    case kSetReceiveMonitor:
      return receive_monitor_.Set(first);
    case kMuteTransmit:
      transmit_muted_ = *static_cast<const std::uint8_t*>(first) != 0;
      return 0;
    default:
      return -1;
  }
}

int Rs232Channel::SetTimeouts(const sys::SerialTimeouts& timeouts) {
  {
    std::lock_guard guard(settings_lock_);
    timeouts_ = timeouts;
  }
  if (!SetCommTimeouts(timeouts)) return -1;
  EngineLogPrintf(1, "[RS232 Channel] Set timeout read:%u write:%u", timeouts.read_constant,
                  timeouts.write_constant);
  return 0;
}

// ---- Writing

bool Rs232Channel::Write(const std::uint8_t* data, std::uint32_t length) {
  const std::uint32_t mode = flow_control_;
  std::lock_guard guard(write_lock_);
  if (mode == kNoFlowControl) return WriteRawLocked({data, length});
  EscapeFlowControl(mode, {data, length}, &escaped_);
  return WriteRawLocked(escaped_);
}

bool Rs232Channel::WriteRaw(std::span<const std::uint8_t> block) {
  std::lock_guard guard(write_lock_);
  return WriteRawLocked(block);
}

bool Rs232Channel::WriteRawLocked(std::span<const std::uint8_t> block) {
  const std::size_t length = block.size();
  bool written = false;
  int retries = 0;
  while (port_ != sys::kNoHandle && !(written = block.empty())) {
    const auto size = static_cast<std::uint32_t>(block.size());
    std::uint32_t count = size;
    const bool done = transmit_muted_ || WriteFile(block.data(), size, &count);
    if (!done) LogFailure(kWrite);
    if (debug_) {
      EngineLogPrintf(1, "[RS232 Channel] WriteFile Written Size:%u Ret:%d", count, done);
    }
    if (done) state_ = Rs232ChannelState::kHealthy;
    if (count > 0) {
      const ChannelTransmitHook monitor = transmit_monitor_.Get();
      if (monitor.function) monitor.function(block.data(), count, monitor.context);
      block = block.subspan(count);
      retries = 0;
      continue;
    }
    if (done) DumpComError();
    if (retries == kMaxWriteRetries) {
      LogWriteTimeout();
      break;
    }
    ++retries;
    if (StopRequested(kWriteRetryPauseMs)) break;
  }
  if (debug_) EngineLogPrintf(1, "[RS232 Channel] write size :%zu(%d).", length, written);
  return written;
}

void Rs232Channel::LogWriteTimeout() {
  ++write_timeouts_;
  if (write_timeouts_ <= kMaxLoggedWriteTimeouts) {
    EngineLogPrintf(1, "[RS232 Channel] WriteFile timeout(Retry:%d)", kMaxWriteRetries);
  } else if (write_timeouts_ == kMaxLoggedWriteTimeouts + 1) {
    EngineLogPrintf(1, "[RS232 Channel] Reach MAX WriteFile timeout logging !");
  }
}
