#include "Utilities/DutCommunication/velk_adaptation.h"

#include <utility>

#include "Utilities/DutCommunication/dhl_comm_module.h"
#include "Utilities/DutCommunication/engine_log.h"
#include "Utilities/DutCommunication/mipc_comm_module.h"
#include "Utilities/DutCommunication/tst_comm_module.h"
#include "Utilities/FrameCodec/tst_codec.h"
#include "Utilities/Logger/traffic_relayer.h"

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
  if (databases_.GetPrimitive() == nullptr || !Close(&Modules::modem)) return -1;

  callbacks_.Open();
  const bool had_tunnel = IsTunnelConnected();
  int result = IsTunnel(parameters.channel_type) && !had_tunnel ? ConnectTunnel(parameters) : 0;
  if (result == 0) result = ConnectMdFrameComm(parameters);
  if (result != 0 && !had_tunnel) Close(&Modules::tunnel);
  return result;
}

// The module that owns the port of a tunnel.
int CVelkAdaptation::ConnectTunnel(const CVelkAdaptationConnectParam& parameters) {
  const auto tunnel = std::make_shared<CVelkTstFrameCommModule>(
      trace_, *databases_.GetPrimitiveDbParser(), ap_receiver_, &virtual_channels_);
  if (!tunnel->Connect(PortConfig(parameters, baud_rate_))) return -2;
  const std::lock_guard guard(state_lock_);
  modules_.tunnel = tunnel;
  return 0;
}

int CVelkAdaptation::ConnectMdFrameComm(const CVelkAdaptationConnectParam& parameters) {
  const bool in_tunnel = IsTunnel(parameters.channel_type);
  const bool is_dhl = parameters.protocol == VELK_MODEM_SRV_DHL;
  const bool can_trace = is_dhl || parameters.protocol == VELK_MODEM_SRV_TST;
  const std::shared_ptr<IVelkFrameCommBase> modem = MakeModemModule(parameters.protocol);
  // Over a tunnel, these work without a module of their own.
  const bool needs_none =
      parameters.protocol == VELK_MODEM_SRV{} || parameters.protocol == VELK_MODEM_SRV_ETS;
  if (in_tunnel ? modem == nullptr && !needs_none : modem == nullptr) {
    trace_.Error().Print("%s: Not supported Protocol (%d) and Channel (%d) combination", __func__,
                         parameters.protocol, parameters.channel_type);
    return -3;
  }
  if (modem != nullptr) {
    ChannelConfig config = PortConfig(parameters, baud_rate_);
    if (can_trace) {
      if (!mode_trace_.ConfigureVelkModeTrace(parameters.mode_trace, is_dhl,
                                              databases_.GetActiveMdIndex())) {
        return -1;
      }
      config.traffic_file = mode_trace_.dump_file();
    }
    if (in_tunnel) {
      config.type = ChannelType::kReplay;
      config.port_monitor_folder.clear();
      config.transmit = [this](std::string_view frame) {
        return TxViaVirtualChannel(databases_.GetActiveMdIndex(), frame) == 0;
      };
      virtual_channels_.SetReceiver(databases_.GetActiveMdIndex(), [this](std::string_view data) {
        VirtualChannelFrameRxHandler(data);
      });
    }
    if (!modem->Connect(config)) return -1;
  }
  const std::lock_guard guard(state_lock_);
  modules_.modem = modem;
  if (parameters.protocol != VELK_MODEM_SRV{}) {
    protocol_ = parameters.protocol;
    channel_type_ = parameters.channel_type;
  }
  return 0;
}

std::shared_ptr<IVelkFrameCommBase> CVelkAdaptation::MakeModemModule(VELK_MODEM_SRV protocol) {
  const CVelkDbParser& database = *databases_.GetPrimitiveDbParser();
  switch (protocol) {
    case VELK_MODEM_SRV_TST:
      return std::make_shared<CVelkTstFrameCommModule>(trace_, database, modem_receiver_);
    case VELK_MODEM_SRV_DHL:
      return std::make_shared<CVelkDhlFrameCommModule>(trace_, database, modem_receiver_);
    case VELK_MODEM_SRV_MIPC:
      return std::make_shared<CVelkMipcFrameCommModule>(trace_, modem_receiver_);
    default:
      return nullptr;
  }
}

// What a tunnel brings for the modem in operation.
void CVelkAdaptation::VirtualChannelFrameRxHandler(std::string_view data) {
  const std::shared_ptr<IVelkFrameCommBase> modem = GetModules().modem;
  if (modem == nullptr || !modem->InjectRxData(data)) {
    trace_.Error().Print("%s: inject upper layer failed", __func__);
  }
}

int CVelkAdaptation::Disconnect() {
  const std::lock_guard connecting(connect_lock_);
  const EngineLogScope log(trace_);
  callbacks_.Close();  // first, since the link may be waiting for a slow one
  if (!Close(&Modules::tunnel)) return -1;
  if (!Close(&Modules::modem)) return -2;
  ForgetEngineThreads(trace_.handle());
  return 0;
}

// Nobody finds the module any more while it is closed.
template <class Module>
bool CVelkAdaptation::Close(std::shared_ptr<Module> Modules::*which) {
  std::shared_ptr<Module> module;
  {
    const std::lock_guard guard(state_lock_);
    module.swap(modules_.*which);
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
}

CVelkAdaptation::Modules CVelkAdaptation::GetModules() const {
  const std::lock_guard guard(state_lock_);
  return modules_;
}

std::shared_ptr<IVelkFrameCommBase> CVelkAdaptation::GetActiveModule() const {
  const Modules modules = GetModules();
  return modules.tunnel != nullptr ? modules.tunnel : modules.modem;
}

bool CVelkAdaptation::IsMdFrameCommConnected() const {
  const std::lock_guard guard(state_lock_);
  return modules_.modem != nullptr ||
         (modules_.tunnel != nullptr && protocol_ == VELK_MODEM_SRV_ETS);
}

bool CVelkAdaptation::IsTunnelConnected() const { return GetModules().tunnel != nullptr; }

VELK_MODEM_SRV CVelkAdaptation::GetProtocolType() const {
  const std::lock_guard guard(state_lock_);
  return protocol_;
}

VELK_MODEM_CH CVelkAdaptation::GetChannelType() const {
  const std::lock_guard guard(state_lock_);
  return channel_type_;
}

int CVelkAdaptation::SendVelkMessage(const PrimitiveMessage& message) {
  const std::shared_ptr<IVelkFrameCommBase> modem = GetModules().modem;
  if (modem == nullptr) {
    trace_.Error().Print("%s through non-existent handle. Communication is not started", __func__);
    return -1;
  }
  return modem->SendFtRequestMessage(TstChannelOfModem(databases_.GetActiveMdIndex()), message)
             ? 0
             : -1;
}

int CVelkAdaptation::SendApVelkMessage(const PrimitiveMessage& message) {
  const auto tunnel = GetModules().tunnel;
  if (tunnel == nullptr) {
    trace_.Error().Print("%s through non-existent handle. Communication is not started", __func__);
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
  const bool compress = compression_ && data.size() >= kShortestCompressed;
  const unsigned channel = (compress ? kCompressedChannels : kPlainChannels) + modem;
  const bool sent =
      tunnel->SendRequestMessageByTunneling(static_cast<std::uint8_t>(channel), data, compress);
  return sent ? 0 : -1;
}

void CVelkAdaptation::SetCompressionEnabled(bool enabled) {
  trace_.Info().Print("%s: %d", __func__, enabled);
  compression_ = enabled;
}

bool CVelkAdaptation::CreateRelayChannel(const std::string& name) {
  const std::lock_guard guard(relay_lock_);
  const std::shared_ptr<IVelkFrameCommBase> module = GetActiveModule();
  if (module == nullptr) return false;
  if (module->HasTap(name)) return true;
  auto relayer = CTrafficRelayer::Start(
      trace_, name, [to = module.get()](std::string_view bytes) { return to->ChannelTx(bytes); });
  if (relayer == nullptr || !module->AddTap(name, std::move(relayer))) return false;
  trace_.Info().Print("Create a relay channel: %s.", name.c_str());
  return true;
}

bool CVelkAdaptation::CloseRelayChannel(const std::string& name) {
  const std::shared_ptr<IVelkFrameCommBase> module = GetActiveModule();
  if (module == nullptr || !module->RemoveTap(name)) return false;
  trace_.Info().Print("Close a relay channel: %s.", name.c_str());
  return true;
}

bool CVelkAdaptation::SetMemoryDumpChannelHandle(const std::string& path) {
  const auto module = std::dynamic_pointer_cast<CVelkDhlFrameCommModule>(GetModules().modem);
  CVelkDbParser::Pointer database = databases_.GetNvramDbParser();
  if (module != nullptr && database != nullptr) {
    return module->StartMemoryDump(std::move(database), path);
  }
  trace_.Error().Print("CVelkAdaptation::%s(): no %s", __func__,
                       module == nullptr ? "DHL connection" : "database of the modem");
  return false;
}

void CVelkAdaptation::SetCurrentCommBaudrate(std::uint32_t rate) {
  trace_.Info().Print("%s():Set Baudrate (%u)", __func__, rate);
  baud_rate_ = rate;
}

int CVelkAdaptation::ChangeBaudrate(std::uint32_t rate) {
  trace_.Info().Print("%s(): Change COM Baudrate (%u)", __func__, rate);
  const int result = ControlPort(__func__, kSetBaudRate, &rate);
  if (result == 0) SetCurrentCommBaudrate(rate);
  return result;
}

int CVelkAdaptation::SetFlowCtrl(VELK_FLOWCTRL mode) {
  auto value = static_cast<std::uint32_t>(mode);
  return ControlPort(__func__, kSetFlowControl, &value);
}

int CVelkAdaptation::SendXonChar() { return ControlPort(__func__, kSendXon, nullptr); }

int CVelkAdaptation::GetHostUartDcb(sys::SerialState* state) {
  return ControlPort(__func__, kGetSerialState, state);
}

int CVelkAdaptation::SetHostUartDcb(sys::SerialState state) {
  return ControlPort(__func__, kSetSerialState, &state);
}

int CVelkAdaptation::ControlPort(const char* function, EngineControl code, void* argument) {
  const std::shared_ptr<IVelkFrameCommBase> module = GetActiveModule();
  if (module != nullptr && module->ControlPort(code, argument)) return 0;
  trace_.Error().Print("%s(): object(%p) Failed", function, static_cast<void*>(module.get()));
  return -1;
}

std::uint64_t CVelkAdaptation::GetReadBytes() const {
  const auto modem = GetModules().modem;
  return modem == nullptr ? 0 : modem->GetReadBytes();
}
