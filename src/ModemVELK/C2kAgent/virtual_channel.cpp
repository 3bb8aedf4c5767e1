#include "ModemVELK/C2kAgent/virtual_channel.h"

#include <cstring>
#include <utility>

#include "ModemVELK/C2kAgent/c2k_trace.h"
#include "System/text.h"
#include "Utilities/Logger/traffic_relayer.h"
#include "VelkHandle/handle_table.h"
#include "messages/c2k/agent.h"

extern const Family kC2kAgent{
    .name = "CDMA2000 agent",
    .make_state = [](VELK_HANDLE& handle) -> std::unique_ptr<IHandleState> {
      return std::make_unique<c2k::CVirtualChannel>(handle);
    }};

namespace c2k {
namespace {

// All else that the modem sends is for a logging tool.
bool IsAccepted(std::uint16_t id) {
  switch (static_cast<MessageId>(id)) {
    case kStartUpRange:
    case kStartUp:
    case kAtMode:
      return false;
    case kLoopback:
    case kPsPowerPrepare:
    case kChipCapability:
    case kClearRfNvram:
    case kFlushNvram:
    case kReadSegment:
    case kWriteSegment:
    case kGetCalibrationFlag:
    case kSetCalibrationFlag:
    case kReadRecord:
    case kWriteRecord:
    case kNsftPowerUp:
    case kNsftTrafficChannel:
    case kNsftExitTestMode:
    case kNsftListMode:
    case kNsftRssi:
    case kNsftListRssi:
    case kNsftListPower:
    case kPsPower:
    case kNsftSetTestMode:
    case kWriteIdentity:
    case kBandCapability:
    case kIdentityMode:
    case kCalInitNvram:
    case kCalInitNvramEx:
    case kCurrentTemperature:
    case kWriteRegister:
    case kReadRegister:
    case kLogIq:
    case kTemperatureAdc:
    case kTransmitterCtrl:
    case kReceiverCtrl:
    case kAfcConfig:
    case kAfcGetParam:
    case kTxTone:
    case kTxCdma:
    case kTxAgcConfig:
    case kCurrentTxPower:
    case kRxAgcSetGain:
    case kFhcRequest:
    case kFhcConfirm:
    case kRxTxSpy:
    case kRssiReport:
    case kPocCalibration:
    case kCurrentTxPowerEx:
    case kTemperatureAdcEx:
    case kSimState:
    case kMpaTestRelease:
    case kReadIdentity:
    case kAtCommand:
      return true;
  }
  return false;
}

constexpr std::uint32_t kRelaySlotSize = 131070;

}  // namespace

CVirtualChannel& CVirtualChannel::Of(int index) {
  return MHA::Instance().GetHandle(index).Get<CVirtualChannel>();
}

CVirtualChannel::CVirtualChannel(VELK_HANDLE& handle)
    : handle_(handle), dump_(handle.trace(), &log_) {}

CVirtualChannel::~CVirtualChannel() = default;

void CVirtualChannel::InitializeVC(bool logs, std::string log_path) {
  const std::lock_guard guard(lock_);
  logs_ = logs;
  log_path_ = std::move(log_path);
  dump_.PlaceBeside(log_path_);
}

void CVirtualChannel::SetDebugLog(std::shared_ptr<BinaryLogFile> file) {
  const std::lock_guard guard(lock_);
  logs_ = true;
  debug_log_ = std::move(file);
}

// --- Connecting

VELK_RESULT CVirtualChannel::ConnectWithTarget(int channel) {
  if (!MHA::Instance().IsValidHandle(handle_.index())) return VELK_INVALID_HANDLE;
  const auto receiver = [this, channel](std::string_view bytes) { OnVcReceive(channel, bytes); };
  if (!handle_.link().virtual_channels().SetReceiver(channel, receiver)) {
    return VELK_INVALID_ARGUMENTS;
  }
  Close();
  std::unique_ptr<CTrafficRelayer> relay = relays ? StartRelay(channel) : nullptr;

  const std::lock_guard guard(lock_);
  relay_.swap(relay);
  if (debug_log_ != nullptr) dump_.PlaceBeside(debug_log_->path);
  if (debug_log_ != nullptr || logs_) {
    BinaryLogFile own{log_path_};
    BinaryLogFile& file = debug_log_ != nullptr ? *debug_log_ : own;
    if (!log_.OpenLogFile(file, logs_)) {
      C2kTrace::Error(handle_.trace()).Print("Cannot write the log file \"%s\"", file.path.c_str());
    }
  }
  parser_ = {};
  channel_ = channel;
  first_loopback = true;
  return VELK_SUCCESS;
}

std::unique_ptr<CTrafficRelayer> CVirtualChannel::StartRelay(int channel) {
  const auto send = [this, channel](std::string_view block) {
    return handle_.link().TxViaVirtualChannel(channel, block) == 0;
  };
  auto relay =
      CTrafficRelayer::StartEx(handle_.trace(), "VELK_HOV_0", "HOV_VELK_0", send, kRelaySlotSize);
  if (relay == nullptr) {
    handle_.trace().Error().Print("[VELK C2K] Failed in starting logging tool relayer!");
  }
  handle_.trace().Info().Print("[VELK C2K] Enable logging tool relayer.");
  return relay;
}

void CVirtualChannel::DisconnectWithTarget(const CVELKFunLogSentry& call) {
  constexpr int kMostSeconds = 20;
  const auto is_dumping = [this] {
    const std::lock_guard guard(lock_);
    return parser_.is_dumping();
  };
  for (int second = 0; second < kMostSeconds && is_dumping(); ++second) {
    log_.WriteLogText("Wait crash memory dump finished");
    if (!handle_.confirms().Pause(1000, call.cancel_mark())) break;
  }
  Close();
  const std::lock_guard guard(lock_);
  logs_ = false;
}

void CVirtualChannel::ResetState() {
  channel_ = -1;
  rf_id = 0;
  Close();
}

void CVirtualChannel::ForgetTarget() {
  ++connection_;
  // A tool that connects once more on an open port has asked for these, and won't again.
  if (handle_.session().IsApOpen()) return;
  rf_id = 0;
  responses_.Clear();
}

void CVirtualChannel::Close() {
  std::unique_ptr<CTrafficRelayer> relay;  // its threads are joined when the lock is free again
  const std::lock_guard guard(lock_);
  ++connection_;
  responses_.Clear();
  if (parser_.is_dumping()) parser_ = {};
  dump_.Abandon();
  log_.CloseLogFile();
  relay_.swap(relay);
}

// --- Receiving

void CVirtualChannel::OnVcReceive(int channel, std::string_view bytes) {
  const std::lock_guard guard(lock_);
  if (channel != channel_) return;  // of an earlier connect
  if (relay_ != nullptr) {
    if (relay_->Write(bytes)) {
      log_.WriteLogText("Relay to the logging tool(size:%zu)!", bytes.size());
    } else {
      log_.WriteLogText("Failed in relaying traffic to the logging tool(size:%zu)!", bytes.size());
    }
  }
  parser_.ParseRxData(bytes, *this);
}

void CVirtualChannel::Forget(std::uint16_t id, std::size_t kept) {
  const std::lock_guard guard(lock_);
  responses_.Drop(id, kept);
}

void CVirtualChannel::OnFrameComplete(std::string_view frame) {
  log_.WriteLogRecord(BinaryLog::kReceived, frame);
  std::uint16_t id;
  std::memcpy(&id, frame.data(), sizeof id);
  if (id != extra_accepted_id && !IsAccepted(id)) return;
  log_.WriteLogText("AddResponse()");
  responses_.AddResponse({id, std::string(frame.substr(sizeof id))});
}

void CVirtualChannel::OnWrongSync(const char* kind, std::size_t position, std::uint8_t expected,
                                  std::uint8_t found) {
  log_.WriteLogText("Expected %s byte %zu 0x%02X: 0x%02X", kind, position, expected, found);
}

void CVirtualChannel::OnWrongLength(std::size_t length) {
  const std::string text =
      sys::Format("Invalid frame length(%zu): %s", length, length > kLongestFrame ? ">1000" : "<2");
  log_.WriteLogText("%s", text.c_str());
  C2kTrace::Error(handle_.trace()).Print("%s", text.c_str());
}

}  // namespace c2k
