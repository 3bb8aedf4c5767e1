#include "ComEngine/auto_connection_channel.h"

#include <algorithm>
#include <utility>

#include "ComEngine/com_engine.h"
#include "ComEngine/com_ports.h"
#include "ComEngine/engine_log.h"

namespace {

constexpr std::uint32_t kCheckIntervalMs = 200;
constexpr std::uint32_t kLongestStabilityIntervalMs = 5000;
constexpr std::uint32_t kBaudRate = 1500000;
// A device that was away for a moment has its port back, but not for the handle that we hold.
constexpr int kFailedChecksOfALostPort = 5;

// The port that any of these channels has opened last, or -1.
std::atomic<int> LastUsedComPort = -1;

std::uint32_t ValidInterval(std::uint32_t ms) {
  if (ms < kLongestStabilityIntervalMs) return ms;
  EngineLogPrintf(1,
                  "[Auto-Connection] Attempt to set invalid vaile port stability check "
                  "interval:%u, set as maxima value: %u.\n",
                  ms, kLongestStabilityIntervalMs);
  return kLongestStabilityIntervalMs;
}

}  // namespace

AutoConnectionChannel::AutoConnectionChannel(std::atomic<std::uint64_t>* received_bytes,
                                             std::uint32_t read_timeout_ms)
    : CommChannel(received_bytes), read_timeout_ms_(read_timeout_ms) {}

AutoConnectionChannel::~AutoConnectionChannel() { Close(); }

bool AutoConnectionChannel::Start() {
  return receiver_ && StartReceiveThread([this] { RxThreadProc(); });
}

void AutoConnectionChannel::Close() {
  StopReceiveThread();
  CloseInner();
}

std::shared_ptr<Rs232Channel> AutoConnectionChannel::Inner() const {
  std::lock_guard guard(lock_);
  return inner_;
}

bool AutoConnectionChannel::Write(const std::uint8_t* data, std::uint32_t length) {
  const auto inner = Inner();
  return inner && inner->Write(data, length);
}

bool AutoConnectionChannel::IsDown() const {
  const auto inner = Inner();
  return !inner || inner->IsDown();
}

std::string AutoConnectionChannel::GetDescription() const {
  const auto inner = Inner();
  return inner ? inner->GetDescription() : "Searching COM port";
}

// ---- The monitor thread

void AutoConnectionChannel::RxThreadProc() {
  while (!StopRequested(kCheckIntervalMs)) {
    const auto inner = Inner();
    if (!inner) {
      if (TryOpenPort()) ReportStatus(kPortOpen);
    } else if (IsPortLost(*inner)) {
      CloseInner();
      receiver_->Reset(0);
      ReportStatus(kPortClosing);
    }
  }
}

std::optional<ComConnectionConfig> AutoConnectionChannel::ChoosePort(
    const std::vector<ComConnectionConfig>& ports, const Settings& settings) {
  const int last = LastUsedComPort;
  const bool reuse = settings.reuse_last_port && last != -1;
  const int number = reuse ? last
                           : FindActivePort(ports, settings.hardware_ids, settings.location,
                                            settings.interface_order);
  const auto port = std::find_if(ports.begin(), ports.end(), [=](const ComConnectionConfig& p) {
    return p.port_number == number;
  });
  const bool found = port != ports.end();
  if (reuse && found) {
    EngineLogPrintf(1, "[Auto-Connection] Use the last used Port COM%d\r\n", last);
  } else if (reuse && std::exchange(log_missing_last_port_, false)) {
    EngineLogPrintf(1, "[Auto-Connection] The last used Port COM%d does not exist!\r\n", last);
  }
  return found ? std::optional(*port) : std::nullopt;
}

bool AutoConnectionChannel::TryOpenPort() {
  Settings settings;
  {
    std::lock_guard guard(lock_);
    settings = settings_;
  }
  const auto ports = EnumerateComPorts();
  const auto port = ChoosePort(ports, settings);
  // While ports still come and go, a device is not complete.
  if (!port || StopRequested(settings.stability_interval_ms)) return false;
  const std::size_t count = EnumerateComPorts().size();
  if (count != ports.size()) {
    EngineLogPrintf(1,
                    "[Auto-Connection] Port count changed [%zu-->%zu]! Should restart port "
                    "enumration!\r\n",
                    ports.size(), count);
    return false;
  }

  const auto inner = std::make_shared<Rs232Channel>(received_bytes_, *port, kBaudRate,
                                                    kNoFlowControl, read_timeout_ms_);
  ChannelReceiveHook relay{[](const std::uint8_t* data, std::uint32_t length, void* context) {
                             auto* const self = static_cast<AutoConnectionChannel*>(context);
                             return self->PassReceiveHook(data, length) ? 1 : 0;
                           },
                           this};
  inner->DispatchIoctl(kSetReceiveHook, &relay, nullptr);
  inner->SetReceiver(receiver_);
  EngineLogPrintf(1, "[Auto-Connection] Open port\r\n");
  if (!inner->Start()) {
    EngineLogPrintf(1, "[Auto-Connection] intial port fail\r\n");
    EngineLogPrintf(1, "[Auto-Connection] Close port\r\n");
    return false;
  }
  if (port->driver_version != 0) {
    EngineLogPrintf(1, "[Auto-Connection] Driver version (sys file): %s.\r\n",
                    DriverVersionText(port->driver_version).c_str());
  }
  port_ = *port;
  LastUsedComPort = port->port_number;
  log_missing_last_port_ = true;
  failed_checks_ = 0;
  std::lock_guard guard(lock_);
  inner_ = inner;
  if (settings_.timeouts) inner->DispatchIoctl(kSetTimeouts, &*settings_.timeouts, nullptr);
  return true;
}

bool AutoConnectionChannel::IsPortLost(const Rs232Channel& inner) {
  const int state = inner.GetState();
  const bool failed = state == static_cast<int>(Rs232ChannelState::kReadFailed);
  failed_checks_ = failed ? failed_checks_ + 1 : 0;
  if (state == static_cast<int>(Rs232ChannelState::kHealthy)) return false;
  if (!ComPortExists(port_)) {
    EngineLogPrintf(1, "[Auto-Connection] Port disappear!\r\n");
    return true;
  }
  if (state == static_cast<int>(Rs232ChannelState::kIdle) ||
      (failed && failed_checks_ < kFailedChecksOfALostPort)) {
    return false;
  }
  EngineLogPrintf(1, "[Auto-Connection] Port error (Code:%d)!\r\n", state);
  return true;
}

void AutoConnectionChannel::CloseInner() {
  std::shared_ptr<Rs232Channel> inner;
  {
    std::lock_guard guard(lock_);
    inner.swap(inner_);
  }
  if (!inner) return;
  inner->Close();
  *received_bytes_ = 0;
  EngineLogPrintf(1, "[Auto-Connection] Close port\r\n");
}

// ---- Control codes

int AutoConnectionChannel::Ioctl(std::uint32_t code, void* first, void* second) {
  std::unique_lock guard(lock_);
  const auto inner = inner_;
  const auto pass_on = [&] {
    guard.unlock();
    return inner ? inner->DispatchIoctl(code, first, second) : 0;
  };
  switch (code) {
    case kToggleDebug:
    case kSetTransmitMonitor:
    case kSetReceiveMonitor:
      return pass_on();
    case kForgetLastPort:
      LastUsedComPort = -1;
      return 0;
  }
  if (!first) return -1;
  const auto byte = [=] { return *static_cast<const std::uint8_t*>(first); };
  switch (code) {
    case kSetTimeouts:
      settings_.timeouts = *static_cast<const sys::SerialTimeouts*>(first);
      if (!inner) {
        EngineLogPrintf(1, "[Auto Connection] wait for Set timeout read:%u write:%u",
                        settings_.timeouts->read_constant, settings_.timeouts->write_constant);
      }
      return pass_on();
    case kGetTimeouts:
      *static_cast<sys::SerialTimeouts*>(first) =
          settings_.timeouts.value_or(sys::SerialTimeouts{});
      return pass_on();
    case kAddHardwareIdFilter:
      settings_.hardware_ids.emplace_back(static_cast<const char*>(first));
      return 0;
    case kReuseLastPort:
      settings_.reuse_last_port = byte() != 0;
      return 0;
    case kSetInterfaceOrder:
      settings_.interface_order = byte();
      return 0;
    case kSetStabilityInterval:
      settings_.stability_interval_ms = ValidInterval(*static_cast<const std::uint32_t*>(first));
      return 0;
    case kSetMultiHardwareId:
      EngineLogPrintf(1, "[Auto-Connection] Set ENABLE_MULTI_HW_ID: %d\n", byte());
      OsalSetMultiHardwareIdFlag(byte() != 0);
      return 0;
    case kSetLocationFilter:
      settings_.location = static_cast<const char*>(first);
      EngineLogPrintf(1, "[Auto-Connection] Set LOCATION_INFORMATION: %s\n",
                      settings_.location.c_str());
      return 0;
    default:
      return -1;
  }
}
