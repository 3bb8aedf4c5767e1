#include "Utilities/DutCommunication/frame_comm_base.h"

#include <exception>
#include <utility>

#include "System/serial.h"
#include "Utilities/DutCommunication/engine_log_scope.h"
#include "Utilities/FrameSimulator/frame_ut_engine.h"
#include "Utilities/Others/com_port_info.h"

namespace {

std::string_view Text(const std::uint8_t* data, std::size_t length) {
  return {reinterpret_cast<const char*>(data), length};
}
const std::uint8_t* Bytes(std::string_view text) {
  return reinterpret_cast<const std::uint8_t*>(text.data());
}

}  // namespace

IVelkFrameCommBase::IVelkFrameCommBase(const HandleTrace& trace, int engine_type,
                                       FrameReceiver* receiver,
                                       std::unique_ptr<const IVelkFrameEncoder> encoder,
                                       std::unique_ptr<const IVelkFrameDecoder> decoder)
    : trace_(trace),
      receiver_(receiver),
      engine_(CreateComEngine(engine_type), DeleteComEngine),
      encoder_(std::move(encoder)),
      decoder_(std::move(decoder)) {}

IVelkFrameCommBase::~IVelkFrameCommBase() { Disconnect(); }

bool IVelkFrameCommBase::Connect(const ChannelConfig& config) {
  if (!InitFrameCodec()) return false;
  config_ = config;
  if (!config.traffic_file.empty()) {
    traffic_file_ = TrafficFile::Open(trace_, config.traffic_file, TrafficFileHeader());
    if (traffic_file_ == nullptr) return false;
  }
  trace_.Info().Print("%s: Configure Target Channel", __func__);
  if (!ConfigTargetChannel()) {
    trace_.Error().Print("%s: Failed in creating ConfigTargetChannel", __func__);
    return false;
  }
  trace_.Info().Print("%s: Connect Target", __func__);
  if (engine_->Connect() != 0) {
    trace_.Error().Print("%s: Failed in connecting to the target", __func__);
    InitialGetPortsDriverVersion_r(trace_);
    return false;
  }
  return SetCommTimeouts();
}

bool IVelkFrameCommBase::EnableVelkFrameUtEngine(const LinkDatabases& databases) {
  if (!IsFrameUtEngineSupported()) return true;
  const FrameUtProtocol* const protocol = GetFrameUtProtocol();
  if (protocol == nullptr) {
    trace_.Info().Print("%s: none for this protocol", __func__);
    return true;
  }
  ut_engine_ = std::make_unique<IVelkFrameUtEngine>(
      trace_, databases, *protocol, [this](std::string_view bytes) { return InjectRxData(bytes); });
  return ut_engine_->StartWorker();
}

bool IVelkFrameCommBase::InitFrameCodec() const {
  const bool can_encode = encoder_->IsBound();
  if (can_encode && decoder_->IsBound()) return true;
  trace_.Error().Print(can_encode ? "The confirm message protocol is not defined in database"
                                  : "The request message protocol is not defined in database");
  return false;
}

bool IVelkFrameCommBase::ConfigTargetChannel() {
  if (!InitFrameCommConfig() || !ConfigRxHook() || !ConfigIoChannel()) return false;
  ConfigIoPortRawDataHook(config_.port_monitor_folder);
  return true;
}

bool IVelkFrameCommBase::InitFrameCommConfig() {
  trace_.Info().Print("%s: Channel Mode (%d)", __func__, static_cast<int>(config_.type));
  const auto receive = [](std::uint16_t type, const std::uint8_t* data, std::uint32_t size,
                          const FCRxExtraParam_s* extra, void* context) {
    auto* const module = static_cast<IVelkFrameCommBase*>(context);
    module->read_bytes_ += size;
    try {
      module->TargetFrameRxHandler(type, Text(data, size),
                                   extra != nullptr ? *extra : FCRxExtraParam_s{});
    } catch (const std::exception& error) {
      module->trace_.Error().Print("TargetFrameRxHandler(): %s", error.what());
    }
  };
  FrameCommConfig settings;
  settings.tst_callback = settings.mipc_callback = {receive, this};
  settings.dhl_callbacks.fill({receive, this});
  settings.channel_type = config_.type;
  settings.read_timeout_ms = 50;
  settings.queued = false;
  settings.shared_memory = config_.type == ChannelType::kSharedMemory;
  settings.mode = settings.shared_memory ? 0 : 1;
  if (IsSerial()) {
    settings.port.port_number = config_.com_port;
    settings.port.name = config_.port_name;
    settings.baud_rate = config_.baud_rate;
  }
  if (engine_->Configure(settings) == 0) return true;
  trace_.Error().Print("Failed in configuring target channel settings!");
  return false;
}

bool IVelkFrameCommBase::ConfigRxHook() {
  trace_.Info().Print("%s(): Configuring logging hook", __func__);
  ChannelReceiveHook hook{
      [](const std::uint8_t* data, std::uint32_t length, void* context) {
        static_cast<IVelkFrameCommBase*>(context)->RelayRxFromTarget(Text(data, length));
        return 1;
      },
      this};
  if (engine_->Ioctl(kSetReceiveHook, &hook, nullptr) == 0) return true;
  trace_.Error().Print("Failed in setting rx hook!");
  return false;
}

bool IVelkFrameCommBase::ConfigIoChannel() {
  if (ControlPort(kDisableXonTimer)) return true;
  trace_.Error().Print("Failed in disabling flow control timer");
  return false;
}

// A connection works without its monitor.
void IVelkFrameCommBase::ConfigIoPortRawDataHook(const std::string& folder) {
  if (folder.empty() || port_monitor_ != nullptr) return;
  port_monitor_ = PortMonitor::Create(trace_, folder);
  if (port_monitor_ == nullptr) return;
  ChannelTransmitHook sent{[](const std::uint8_t* data, std::uint32_t length, void* context) {
                             static_cast<PortMonitor*>(context)->OnSent(Text(data, length));
                           },
                           port_monitor_.get()};
  ChannelReceiveHook received{[](const std::uint8_t* data, std::uint32_t length, void* context) {
                                static_cast<PortMonitor*>(context)->OnReceived(Text(data, length));
                                return 1;
                              },
                              port_monitor_.get()};
  if (ControlPort(kSetTransmitMonitor, &sent) && ControlPort(kSetReceiveMonitor, &received) &&
      ControlPort(kToggleDebug)) {
    trace_.Info().Print("Enable dump RS232 IO raw data.");
  }
}

// The engine's default would end a long write early. Its reads end as soon as bytes come, so a
// shorter time-out for them would only wake an idle link more often.
bool IVelkFrameCommBase::SetCommTimeouts() {
  if (!IsSerial()) return true;
  sys::SerialTimeouts timeouts;
  if (!ControlPort(kGetTimeouts, &timeouts)) {
    trace_.Error().Print("%s: GetCommTimeouts failed ", __func__);
    return false;
  }
  if (config_.limit_writes) timeouts.write_constant = 10000;
  trace_.Info().Print(
      "%s: SetCommTimeouts, ReadTotalTimeoutConstant(%u), WriteTotalTimeoutConstant(%u)", __func__,
      timeouts.read_constant, timeouts.write_constant);
  if (ControlPort(kSetTimeouts, &timeouts)) return true;
  trace_.Error().Print("%s: SetCommTimeouts failed ", __func__);
  return false;
}

bool IVelkFrameCommBase::Disconnect() {
  if (stopped_) return true;
  CancelWaits();
  trace_.Info().Print("%s: Stopping FrameCommModule", __func__);
  if (engine_->Disconnect() == -1) {
    trace_.Error().Print("%s: FrameCommModule stopped failed", __func__);
    return false;
  }
  trace_.Info().Print("%s: FrameCommModule stopped", __func__);
  if (ut_engine_ != nullptr) ut_engine_->StopWorker();
  Relayers ended;  // their threads are joined without the lock
  const std::lock_guard guard(relay_lock_);
  ended.swap(relayers_);
  stopped_ = true;
  return true;
}

bool IVelkFrameCommBase::SendFtRequestMessage(std::uint8_t channel,
                                              const PrimitiveMessage& message) {
  if (ut_engine_ != nullptr) return ut_engine_->TrapMessage(message);
  std::string frame;
  return encoder_->Encode(channel, message, &frame) && ChannelTx(frame);
}

// The engine's own transmit hook can't tell that it failed, so a tunnel's is called here.
bool IVelkFrameCommBase::ChannelTx(std::string_view bytes) {
  if (config_.transmit != nullptr) return config_.transmit(bytes);
  const EngineLogScope log(trace_);
  if (engine_->Write(Bytes(bytes), static_cast<std::uint32_t>(bytes.size())) == 0) return true;
  trace_.Error().Print("Failed in doing TX to the target");
  InitialGetPortsDriverVersion_r(trace_);
  return false;
}

bool IVelkFrameCommBase::InjectRxData(std::string_view bytes) {
  auto length = static_cast<std::uint32_t>(bytes.size());
  return engine_->Ioctl(kInjectReceived, const_cast<char*>(bytes.data()), &length) == 0;
}

bool IVelkFrameCommBase::ControlPort(EngineControl code, void* argument) {
  const EngineLogScope log(trace_);
  return !IsSerial() || engine_->Ioctl(code, argument, nullptr) == 0;
}

bool IVelkFrameCommBase::IsSerial() const {
  return config_.type == ChannelType::kSerial || config_.type == ChannelType::kSerialLibrary;
}

bool IVelkFrameCommBase::ReceiveConfirm(std::string_view frame) {
  PrimitiveMessage message;
  if (!decoder_->Decode(frame, &message)) return false;
  receiver_->Internal_psCB(message);
  return true;
}

void IVelkFrameCommBase::ReceiveSysTrace(std::string_view frame) {
  std::string text;
  if (decoder_->DecodeSysTrace(frame, &text)) receiver_->Internal_sysCB(text);
}

bool IVelkFrameCommBase::CreateRelayChannel(const std::string& name) {
  const std::lock_guard guard(relay_lock_);
  if (stopped_) return false;
  if (relayers_.contains(name)) return true;
  auto relayer =
      CTrafficRelayer::StartEx(trace_, name + "_PORT0", name + "_PORT1",
                               [this](std::string_view bytes) { return ChannelTx(bytes); });
  if (relayer == nullptr) {
    trace_.Error().Print("Failed to create relay channel: %s", name.c_str());
    return false;
  }
  relayers_.emplace(name, std::move(relayer));
  trace_.Info().Print("Create a relay channel: %s.", name.c_str());
  return true;
}

bool IVelkFrameCommBase::CloseRelayChannel(const std::string& name) {
  Relayers::node_type ended;  // its threads are joined without the lock
  const std::lock_guard guard(relay_lock_);
  ended = relayers_.extract(name);
  if (ended.empty()) return false;
  trace_.Info().Print("Close a relay channel: %s.", name.c_str());
  return true;
}

void IVelkFrameCommBase::RelayRxFromTarget(std::string_view bytes) {
  if (traffic_file_ != nullptr) traffic_file_->FlushToRawLogfile(bytes);
  const std::lock_guard guard(relay_lock_);
  for (const auto& [name, relayer] : relayers_) relayer->Write(bytes);
}
