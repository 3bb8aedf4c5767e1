#include "Utilities/DutCommunication/velk_adaptation.h"

#include <utility>

#include "System/ports.h"
#include "Utilities/DutCommunication/dhl_comm_module.h"
#include "Utilities/DutCommunication/engine_log_scope.h"
#include "Utilities/DutCommunication/mipc_comm_module.h"
#include "Utilities/DutCommunication/tst_comm_module.h"
#include "Utilities/FrameCodec/tst_codec.h"

namespace {

constexpr std::size_t kShortestCompressed = 50;  // shorter data gain nothing
constexpr unsigned kPlainChannels = 0xD0;        // of the tunnel, one for each modem
constexpr unsigned kCompressedChannels = 0xF0;

bool IsTunnel(VELK_MODEM_CH channel_type) {
  return channel_type == VELK_MODEM_CH_TUNNEL || channel_type == VELK_MODEM_CH_TUNNEL_NO_CHECKSUM;
}

ChannelConfig PortConfig(const CVelkAdaptationConnectParam& parameters, std::uint32_t baud_rate) {
  ChannelConfig config;
  if (parameters.connection_kind == VELK_IO_CHANNEL_SHARED_MEMORY) {
    config.type = ChannelType::kSharedMemory;
  }
  config.com_port = parameters.com_port;
  config.port_name = parameters.port_name;
  config.baud_rate = baud_rate;
  config.limit_writes = parameters.connection_kind == VELK_IO_CHANNEL_SERIAL;
  config.port_monitor_folder = parameters.port_monitor_folder;
  return config;
}

}  // namespace

bool CVelkAdaptationConnectParam::is_tunnel() const { return IsTunnel(channel_type); }

std::string CVelkAdaptationConnectParam::device() const {
  return port_name.starts_with('/') ? port_name : sys::PortDevice(com_port);
}

bool CVelkAdaptationConnectParam::HasPortOf(const CVelkAdaptationConnectParam& other) const {
  const bool is_memory = connection_kind == VELK_IO_CHANNEL_SHARED_MEMORY;
  if (is_memory != (other.connection_kind == VELK_IO_CHANNEL_SHARED_MEMORY)) return false;
  if (com_port == other.com_port && port_name == other.port_name) return true;
  return !is_memory && !device().empty() && sys::IsSameDevice(device(), other.device());
}

CVelkAdaptation::CVelkAdaptation(const HandleTrace& trace, FrameReceiver* modem_receiver,
                                 FrameReceiver* ap_receiver)
    : trace_(trace),
      modem_receiver_(modem_receiver),
      ap_receiver_(ap_receiver),
      databases_(trace),
      mode_trace_(trace),
      callbacks_(trace),
      virtual_channels_(trace, &callbacks_) {}

CVelkAdaptation::~CVelkAdaptation() { Disconnect(); }

int CVelkAdaptation::Connect(const CVelkAdaptationConnectParam& parameters) {
  const std::lock_guard connecting(connect_lock_);
  const EngineLogScope log(trace_);
  trace_.Info().Print("%s: Configure connection handle", __func__);
  const bool is_ap_alone = parameters.protocol == VELK_MODEM_SRV{} && parameters.is_tunnel();
  if (databases_.GetPrimitive() == nullptr || (!is_ap_alone && !Close(&Modules::modem))) return -1;

  callbacks_.Open();
  if (is_ap_alone) return ConnectTunnel(parameters);
  const bool had_tunnel = IsTunnelConnected();
  int result = ConnectTunnel(parameters);
  if (result == 0) result = ConnectMdFrameComm(parameters);
  if (result != 0 && !had_tunnel) Close(&Modules::tunnel);
  return result;
}

// The module that owns the port of a tunnel.
int CVelkAdaptation::ConnectTunnel(const CVelkAdaptationConnectParam& parameters) {
  const auto line = trace_.Info();
  line.Print("%s: Configure tunnel handle", __func__);
  if (!IsTunnel(parameters.channel_type)) {
    line.Print("%s: Bypass tunnel connect clow for native or unhandled channels ", __func__);
    return 0;
  }
  if (TunnelLeadsElsewhere(parameters)) {
    trace_.Error().Print("%s: the tunnel is open on another port", __func__);
    return -2;
  }
  if (const auto tunnel = GetModules().tunnel) {
    line.Print("%s: Tunnel exist. Override active Comm File Handle as (%p)", __func__,
               static_cast<void*>(tunnel.get()));
    tunnel->ConfigIoPortRawDataHook(parameters.port_monitor_folder);
    return 0;
  }
  const auto tunnel = std::make_shared<CVelkTstFrameCommModule>(
      trace_, *databases_.GetPrimitiveDbParser(), ap_receiver_, &virtual_channels_);
  if (!tunnel->Connect(PortConfig(parameters, baud_rate_))) {
    trace_.Error().Print("%s: Connect failed ", __func__);
    return -2;
  }
  line.Print("%s: Override active Comm File Handle as (%p)", __func__,
             static_cast<void*>(tunnel.get()));
  const std::lock_guard guard(state_lock_);
  modules_.tunnel = tunnel;
  tunnel_parameters_ = parameters;
  return 0;
}

int CVelkAdaptation::ConnectMdFrameComm(const CVelkAdaptationConnectParam& parameters) {
  const VELK_MODEM_SRV protocol = parameters.protocol;
  trace_.Info().Print("%s: Configure FrameComm handle", __func__);
  const std::shared_ptr<IVelkFrameCommBase> modem = MakeModemModule(protocol);
  if (modem != nullptr) {
    if (!ConnectModemModule(parameters, modem) || !modem->EnableVelkFrameUtEngine(databases_)) {
      trace_.Error().Print("%s: Connect failed ", __func__);
      return -1;
    }
  } else if (!parameters.is_tunnel() || protocol != VELK_MODEM_SRV_ETS) {  // that needs no module
    trace_.Error().Print("%s: Not supported Protocol (%d) and Channel (%d) combination", __func__,
                         protocol, parameters.channel_type);
    return -3;
  }
  const std::lock_guard guard(state_lock_);
  modules_.modem = modem;
  ets_in_tunnel_ = protocol == VELK_MODEM_SRV_ETS;
  protocol_ = protocol;
  channel_type_ = parameters.channel_type;
  return 0;
}

bool CVelkAdaptation::ConnectModemModule(const CVelkAdaptationConnectParam& parameters,
                                         const std::shared_ptr<IVelkFrameCommBase>& modem) {
  const unsigned index = databases_.GetActiveMdIndex();
  ChannelConfig config = PortConfig(parameters, baud_rate_);
  if (parameters.protocol != VELK_MODEM_SRV_MIPC) {
    const bool is_dhl = parameters.protocol == VELK_MODEM_SRV_DHL;
    if (!mode_trace_.ConfigureVelkModeTrace(parameters.mode_trace, is_dhl, index)) return false;
    config.traffic_file = mode_trace_.dump_file();
  }
  if (!IsTunnel(parameters.channel_type)) {
    trace_.Info().Print("%s: Set active Comm File Handle as (%p)", __func__,
                        static_cast<void*>(modem.get()));
    return modem->Connect(config);
  }

  trace_.Info().Print("%s(): Configuring tunnel tx hook", __func__);
  config.type = ChannelType::kReplay;
  config.port_monitor_folder.clear();
  // Through this tunnel alone: the next one may lead to another phone.
  config.transmit = [this, tunnel = GetModules().tunnel](std::string_view frame) {
    return SendThrough(*tunnel, databases_.GetActiveMdIndex(), frame);
  };
  if (!modem->Connect(config)) return false;
  modem_in_tunnel_ = index;
  // Tied to this module: what the modem says after a switch mustn't cut into the next one's frames.
  virtual_channels_.SetReceiver(index,
                                [this, module = std::weak_ptr(modem)](std::string_view data) {
                                  DhlVirtualChannelFrameRxHandler(module.lock().get(), data);
                                });
  return true;
}

std::shared_ptr<IVelkFrameCommBase> CVelkAdaptation::MakeModemModule(VELK_MODEM_SRV protocol) {
  const CVelkDbParser& database = *databases_.GetPrimitiveDbParser();
  std::shared_ptr<IVelkFrameCommBase> module;
  const char* name;
  switch (protocol) {
    case VELK_MODEM_SRV_TST:
      module = std::make_shared<CVelkTstFrameCommModule>(trace_, database, modem_receiver_);
      name = "TST";
      break;
    case VELK_MODEM_SRV_DHL:
      module = std::make_shared<CVelkDhlFrameCommModule>(trace_, database, modem_receiver_);
      name = "DHL";
      break;
    case VELK_MODEM_SRV_MIPC:
      module = std::make_shared<CVelkMipcFrameCommModule>(trace_, modem_receiver_);
      name = "MIPC";
      break;
    default:
      trace_.Info().Print("%s: Skip protocol(%d) configuration", __func__, protocol);
      return nullptr;
  }
  trace_.Info().Print("%s: Configure FrameComm handle as %s(%p)", __func__, name,
                      static_cast<void*>(module.get()));
  return module;
}

// What a tunnel brings for a modem, in any protocol.
void CVelkAdaptation::DhlVirtualChannelFrameRxHandler(IVelkFrameCommBase* modem,
                                                      std::string_view data) const {
  if (modem == nullptr) {
    trace_.Error().Print("%s: upper layer handle is NULL", __func__);
  } else if (!modem->InjectRxData(data)) {
    trace_.Error().Print("%s: inject upper layer failed", __func__);
  }
}

int CVelkAdaptation::Disconnect() {
  const std::lock_guard connecting(connect_lock_);
  const EngineLogScope log(trace_);
  callbacks_.Close();  // first, since the link may be waiting for a slow one
  if (!Close(&Modules::tunnel)) {
    trace_.Error().Print("TunnelDisconnect failed");
    return -1;
  }
  if (!Close(&Modules::modem)) {
    trace_.Error().Print("Upper layer disconnect failed");
    return -2;
  }
  ForgetEngineThreads(trace_.handle());
  mode_trace_.Stop();
  return 0;
}

// Nobody finds the module any more while it is closed.
template <class Module>
bool CVelkAdaptation::Close(std::shared_ptr<Module> Modules::*which) {
  std::shared_ptr<Module> module;
  {
    const std::lock_guard guard(state_lock_);
    module.swap(modules_.*which);
    ets_in_tunnel_ = false;
  }
  if (module == nullptr || module->Disconnect()) return true;
  const std::lock_guard guard(state_lock_);
  modules_.*which = module;
  return false;
}

void CVelkAdaptation::Reset() {
  Disconnect();
  mode_trace_.Reset();
  virtual_channels_.Clear();
  baud_rate_ = kBaudRate;
  compression_ = false;
  databases_.Reset();
  const std::lock_guard guard(state_lock_);
  protocol_ = {};
  channel_type_ = VELK_MODEM_CH_NATIVE;
}

CVelkAdaptation::Modules CVelkAdaptation::GetModules() const {
  const std::lock_guard guard(state_lock_);
  return modules_;
}

std::shared_ptr<IVelkFrameCommBase> CVelkAdaptation::GetActiveModule(LinkSide side) const {
  const std::lock_guard guard(state_lock_);
  const bool is_native = modules_.modem != nullptr && !IsTunnel(channel_type_);
  return side == LinkSide::kModem && is_native ? modules_.modem : modules_.tunnel;
}

bool CVelkAdaptation::IsMdFrameCommConnected() const {
  const std::lock_guard guard(state_lock_);
  return modules_.modem != nullptr || ets_in_tunnel_;
}

bool CVelkAdaptation::LeadsToActiveModem() const {
  const unsigned modem = databases_.GetActiveMdIndex();
  const std::lock_guard guard(state_lock_);
  return modules_.modem == nullptr || !IsTunnel(channel_type_) || modem_in_tunnel_ == modem;
}

bool CVelkAdaptation::IsTunnelConnected() const { return GetModules().tunnel != nullptr; }

bool CVelkAdaptation::HasThreads() {
  const std::unique_lock connecting(connect_lock_, std::try_to_lock);
  return !connecting || IsMdFrameCommConnected() || IsTunnelConnected() || callbacks_.HasThread();
}

bool CVelkAdaptation::TunnelLeadsElsewhere(const CVelkAdaptationConnectParam& parameters) const {
  // That kind means the tunnel that is open, whatever port it names.
  if (parameters.connection_kind == VELK_IO_CHANNEL_SWITCH_PROTOCOL) return false;
  std::unique_lock lock(state_lock_);
  if (modules_.tunnel == nullptr) return false;
  const CVelkAdaptationConnectParam open = tunnel_parameters_;
  lock.unlock();
  return !open.HasPortOf(parameters);
}

VELK_MODEM_SRV CVelkAdaptation::GetProtocolType() const {
  const std::lock_guard guard(state_lock_);
  return protocol_;
}

VELK_MODEM_CH CVelkAdaptation::GetChannelType() const {
  const std::lock_guard guard(state_lock_);
  return channel_type_;
}

void CVelkAdaptation::NoteMissedAnswer() {
  const auto modules = GetModules();
  if (modules.modem != nullptr) modules.modem->NoteMissedAnswer();
  if (modules.tunnel != nullptr) modules.tunnel->NoteMissedAnswer();
}

int CVelkAdaptation::SendVelkMessage(const PrimitiveMessage& message, const IsWanted& is_wanted) {
  const std::shared_ptr<IVelkFrameCommBase> modem = GetModules().modem;
  if (is_wanted && !is_wanted()) return -1;
  if (modem == nullptr) {
    trace_.Error().Print(
        "%s: SendVelkMessage through non-existent handle. Communication is not started", __func__);
    ++failed_sends_;
    return -1;
  }
  if (modem->SendFtRequestMessage(TstChannelOfModem(databases_.GetActiveMdIndex()), message)) {
    return 0;
  }
  trace_.Error().Print("%s: SendVelkMessage failed", __func__);
  // A stale request says nothing of the connection that a connect watches meanwhile.
  if (!is_wanted || is_wanted()) ++failed_sends_;
  return -1;
}

int CVelkAdaptation::SendApVelkMessage(const PrimitiveMessage& message, const IsWanted& is_wanted) {
  const auto tunnel = GetModules().tunnel;
  if (is_wanted && !is_wanted()) return -1;
  if (tunnel == nullptr) {
    trace_.Error().Print(
        "%s: SendApVelkMessage through non-existent handle. Communication is not started",
        __func__);
    return -1;
  }
  return tunnel->SendFtRequestMessage(kTstToAp, message) ? 0 : -1;
}

bool CVelkAdaptation::SendRawData(std::string_view bytes) {
  const auto modem = GetModules().modem;
  return modem != nullptr && modem->ChannelTx(bytes);
}

bool CVelkAdaptation::SendApRawData(std::string_view bytes) {
  const auto tunnel = GetModules().tunnel;
  return tunnel != nullptr && tunnel->ChannelTx(bytes);
}

int CVelkAdaptation::TxViaVirtualChannel(unsigned modem, std::string_view data) {
  const auto tunnel = GetModules().tunnel;
  if (tunnel == nullptr) {
    trace_.Error().Print("%s(), m_tunnelFrameCommHandle is NULL", __func__);
    return -1;
  }
  return SendThrough(*tunnel, modem, data) ? 0 : -1;
}

bool CVelkAdaptation::SendThrough(CVelkTstFrameCommModule& tunnel, unsigned modem,
                                  std::string_view data) const {
  const bool compress = compression_ && data.size() >= kShortestCompressed;
  const unsigned channel = (compress ? kCompressedChannels : kPlainChannels) + modem;
  return tunnel.SendRequestMessageByTunneling(static_cast<std::uint8_t>(channel), data, compress);
}

void CVelkAdaptation::SetCompressionEnabled(bool enabled) {
  trace_.Info().Print("%s: %d", __func__, enabled);
  compression_ = enabled;
}

bool CVelkAdaptation::CreateRelayChannel(const std::string& name) {
  const std::shared_ptr<IVelkFrameCommBase> module = GetActiveModule();
  return module != nullptr && module->CreateRelayChannel(name);
}

bool CVelkAdaptation::CloseRelayChannel(const std::string& name) {
  const std::shared_ptr<IVelkFrameCommBase> module = GetActiveModule();
  return module != nullptr && module->CloseRelayChannel(name);
}

VELK_RESULT CVelkAdaptation::SetMemoryDumpChannelHandle(const std::string& path,
                                                        std::function<bool()> is_canceled) {
  trace_.Info().Print("CVelkAdaptation::%s()", __func__);
  const auto module = std::dynamic_pointer_cast<CVelkDhlFrameCommModule>(GetModules().modem);
  CVelkDbParser::Pointer database = databases_.GetNvramDbParser();
  if (module == nullptr || database == nullptr) {
    trace_.Error().Print("CVelkAdaptation::%s(): no %s", __func__,
                         module == nullptr ? "DHL connection" : "database of the modem");
    return VELK_FAILED;
  }
  trace_.Info().Print("m_activeCommFileHandle->m_RawdataRelayer->Start()");
  const VELK_RESULT result =
      module->StartMemoryDump(std::move(database), path, std::move(is_canceled));
  trace_.Info().Print("m_activeCommFileHandle->m_RawdataRelayer->Stop()");
  return result;
}

void CVelkAdaptation::SetCurrentCommBaudrate(std::uint32_t rate) {
  trace_.Info().Print("%s():Set Baudrate (%u)", __func__, rate);
  baud_rate_ = rate;
}

int CVelkAdaptation::ChangeBaudrate(std::uint32_t rate, LinkSide side) {
  trace_.Info().Print("%s(): Change COM Baudrate (%u)", __func__, rate);
  const int result = ControlPort(__func__, kSetBaudRate, &rate, side);
  if (result == 0) SetCurrentCommBaudrate(rate);
  return result;
}

int CVelkAdaptation::SetFlowCtrl(VELK_FLOWCTRL mode, LinkSide side) {
  auto value = static_cast<std::uint32_t>(mode);
  return ControlPort(__func__, kSetFlowControl, &value, side);
}

int CVelkAdaptation::SendXonChar() {
  return ControlPort(__func__, kSendXon, nullptr, LinkSide::kModem);
}

bool CVelkAdaptation::HasCable(LinkSide side) {
  return ControlPort(__func__, kCheckCable, nullptr, side) == 0;
}

int CVelkAdaptation::GetHostUartDcb(sys::SerialState* state, LinkSide side) {
  return ControlPort(__func__, kGetSerialState, state, side);
}

int CVelkAdaptation::SetHostUartDcb(sys::SerialState state, LinkSide side) {
  return ControlPort(__func__, kSetSerialState, &state, side);
}

int CVelkAdaptation::ControlPort(const char* function, EngineControl code, void* argument,
                                 LinkSide side) {
  const std::shared_ptr<IVelkFrameCommBase> module = GetActiveModule(side);
  if (module != nullptr && module->ControlPort(code, argument)) return 0;
  trace_.Error().Print("%s(): object(%p) Failed", function, static_cast<void*>(module.get()));
  return -1;
}

std::uint64_t CVelkAdaptation::GetReadBytes() const {
  const auto modem = GetModules().modem;
  return modem == nullptr ? 0 : modem->GetReadBytes();
}
