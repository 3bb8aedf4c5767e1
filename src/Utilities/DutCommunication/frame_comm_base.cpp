#include "Utilities/DutCommunication/frame_comm_base.h"

#include <exception>
#include <utility>

#include "System/serial.h"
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
  if (engine_ == nullptr || !encoder_->IsBound() || !decoder_->IsBound()) {
    trace_.Error().Print("The message protocol is not defined in database");
    return false;
  }
  config_ = config;
  if (!config.port_monitor_folder.empty()) {
    port_monitor_ = PortMonitor::Create(trace_, config.port_monitor_folder);
  }
  if (!config.traffic_file.empty()) {
    auto file = TrafficFile::Create(trace_, config.traffic_file, TrafficFileHeader());
    if (file == nullptr) return false;
    AddTap(config.traffic_file, std::move(file));
  }
  trace_.Info().Print("%s: Configure Target Channel", __func__);
  if (!Configure() || !ConfigIoChannel()) {
    trace_.Error().Print("%s: Failed in configuring target channel settings!", __func__);
    return false;
  }
  trace_.Info().Print("%s: Connect Target", __func__);
  if (engine_->Connect() != 0) {
    trace_.Error().Print("%s: Failed in connecting to the target", __func__);
    InitialGetPortsDriverVersion_r(trace_);
    return false;
  }
  return SetTimeouts();
}

bool IVelkFrameCommBase::Configure() {
  FrameCommConfig settings;
  settings.tst_callback = {
      [](std::uint16_t type, const std::uint8_t* data, std::uint32_t size,
         const FCRxExtraParam_s* extra, void* context) {
        auto* const module = static_cast<IVelkFrameCommBase*>(context);
        try {
          module->TargetFrameRxHandler(type, Text(data, size),
                                       extra != nullptr ? *extra : FCRxExtraParam_s{});
        } catch (const std::exception& error) {
          module->trace_.Error().Print("TargetFrameRxHandler(): %s", error.what());
        }
      },
      this};
  settings.mipc_callback = settings.tst_callback;
  settings.dhl_callbacks.fill(settings.tst_callback);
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
  if (engine_->Configure(settings) != 0) return false;

  if (port_monitor_ != nullptr) {
    ChannelTransmitHook sent{[](const std::uint8_t* data, std::uint32_t length, void* context) {
                               static_cast<PortMonitor*>(context)->OnSent(Text(data, length));
                             },
                             port_monitor_.get()};
    ChannelReceiveHook received{
        [](const std::uint8_t* data, std::uint32_t length, void* context) {
          static_cast<PortMonitor*>(context)->OnReceived(Text(data, length));
          return 1;
        },
        port_monitor_.get()};
    if (!ControlPort(kSetTransmitMonitor, &sent) || !ControlPort(kSetReceiveMonitor, &received) ||
        !ControlPort(kToggleDebug)) {
      return false;
    }
  }
  ChannelReceiveHook tap{[](const std::uint8_t* data, std::uint32_t length, void* context) {
                           static_cast<IVelkFrameCommBase*>(context)->Tap(Text(data, length));
                           return 1;
                         },
                         this};
  if (engine_->Ioctl(kSetReceiveHook, &tap, nullptr) != 0) return false;
  if (config_.transmit == nullptr) return true;
  // For what the engine sends on its own.
  EngineTxHook transmit{[](const std::uint8_t* data, std::uint32_t length, void* context) {
                          static_cast<IVelkFrameCommBase*>(context)->ChannelTx(Text(data, length));
                          return 0;
                        },
                        this};
  return engine_->Ioctl(kSetTransmitHook, &transmit, nullptr) == 0;
}

// The engine's defaults would end a long write early.
bool IVelkFrameCommBase::SetTimeouts() {
  if (!config_.limit_writes || !IsSerial()) return true;
  sys::SerialTimeouts timeouts;
  if (!ControlPort(kGetTimeouts, &timeouts)) return false;
  timeouts.write_constant = 10000;
  return ControlPort(kSetTimeouts, &timeouts);
}

bool IVelkFrameCommBase::ConfigIoChannel() { return ControlPort(kDisableXonTimer); }

bool IVelkFrameCommBase::Disconnect() {
  if (engine_ == nullptr) return true;
  CancelWaits();
  trace_.Info().Print("%s: Stopping FrameCommModule", __func__);
  if (engine_->Disconnect() == -1) {
    trace_.Error().Print("%s: FrameCommModule stopped failed", __func__);
    return false;
  }
  trace_.Info().Print("%s: FrameCommModule stopped", __func__);
  Taps taps;  // they have seen all by now
  {
    const std::lock_guard guard(tap_lock_);
    taps.swap(taps_);
  }
  return true;
}

bool IVelkFrameCommBase::SendFtRequestMessage(std::uint8_t channel,
                                              const PrimitiveMessage& message) {
  std::string frame;
  return encoder_->Encode(channel, message, &frame) && ChannelTx(frame);
}

bool IVelkFrameCommBase::ChannelTx(std::string_view bytes) {
  const bool sent =
      config_.transmit != nullptr
          ? config_.transmit(bytes)
          : engine_->Write(Bytes(bytes), static_cast<std::uint32_t>(bytes.size())) == 0;
  if (!sent) {
    trace_.Error().Print("Failed in doing TX to the target");
    InitialGetPortsDriverVersion_r(trace_);
  }
  return sent;
}

bool IVelkFrameCommBase::InjectRxData(std::string_view bytes) {
  auto length = static_cast<std::uint32_t>(bytes.size());
  return engine_->Ioctl(kInjectReceived, const_cast<char*>(bytes.data()), &length) == 0;
}

bool IVelkFrameCommBase::ControlPort(EngineControl code, void* argument) {
  return !IsSerial() || engine_->Ioctl(code, argument, nullptr) == 0;
}

bool IVelkFrameCommBase::IsSerial() const {
  return config_.type == ChannelType::kSerial || config_.type == ChannelType::kSerialLibrary;
}

void IVelkFrameCommBase::ReceiveConfirm(std::string_view frame) {
  PrimitiveMessage message;
  if (decoder_->Decode(frame, &message)) receiver_->Internal_psCB(message);
}

void IVelkFrameCommBase::ReceiveSysTrace(std::string_view frame) {
  std::string text;
  if (decoder_->DecodeSysTrace(frame, &text)) receiver_->Internal_sysCB(text);
}

bool IVelkFrameCommBase::AddTap(const std::string& name, std::shared_ptr<TrafficTap> tap) {
  const std::lock_guard guard(tap_lock_);
  return taps_.emplace(name, std::move(tap)).second;
}

bool IVelkFrameCommBase::RemoveTap(const std::string& name) {
  Taps::node_type removed;
  {
    const std::lock_guard guard(tap_lock_);
    removed = taps_.extract(name);
  }
  return !removed.empty();
}

bool IVelkFrameCommBase::HasTap(const std::string& name) {
  const std::lock_guard guard(tap_lock_);
  return taps_.contains(name);
}

void IVelkFrameCommBase::Tap(std::string_view bytes) {
  const std::lock_guard guard(tap_lock_);
  for (const auto& [name, tap] : taps_) tap->OnReceived(bytes);
}
