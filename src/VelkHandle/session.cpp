#include "VelkHandle/session.h"

#include "VelkHandle/handle_table.h"
#include "VelkHandle/mipc_service.h"
#include "VelkHandle/velk_handle.h"

namespace {

// What a port's lines and characters do to steer the other end.
constexpr std::uint32_t kHostFlowControl = sys::kSerialCtsOutput | sys::kSerialDsrOutput |
                                           sys::kSerialDsrSensitive | sys::kSerialXonXoffOutput |
                                           sys::kSerialXonXoffInput;

bool IsSharedMemory(const CVelkAdaptationConnectParam& link) {
  return link.connection_kind == VELK_IO_CHANNEL_SHARED_MEMORY;
}

bool LeadToTheSame(const CVelkAdaptationConnectParam& one, const CVelkAdaptationConnectParam& two) {
  return one.HasPortOf(two) && one.protocol == two.protocol && one.channel_type == two.channel_type;
}

void TraceStart(const HandleTrace::Line& line, const CVelkAdaptationConnectParam& to,
                std::uint32_t baud_rate, unsigned modem) {
  line.Print("CommEngineConnection(): connect type (%d)", to.connection_kind);
  line.Print("Connection param: com_port(%d) %s", to.com_port, to.port_name.c_str());
  line.Print("Connection param: baudrate(%u)", baud_rate);
  line.Print("Conn Param: md_idx(%u)", modem);
  line.Print("Conn Param: md_srv(%d)", to.protocol);
  line.Print("Conn Param: md_ch_type(%d)", to.channel_type);
  line.Print("Conn Param: connectParam.trace_para->mode(%u)", to.mode_trace.mode);
  line.Print("Conn Param: connectParam.comrEdede_para->enable(%d)",
             !to.port_monitor_folder.empty());
}

}  // namespace

// The number alone would let a claim hold that was made just after a release.
bool HandleSession::Claim::holds() const {
  return owner_ == session_.owner_ && MHA::Instance().IsValidHandle(session_.handle_.index());
}

bool HandleSession::IsOpen() {
  const std::lock_guard guard(lock_);
  if (!handle_.link().IsMdFrameCommConnected()) return false;
  return (kept_ && IsSharedMemory(kept_->link)) || handle_.link().HasCable(LinkSide::kModem);
}

bool HandleSession::HasModemOn(const CVelkAdaptationConnectParam& port) {
  const std::lock_guard guard(lock_);
  return handle_.link().IsMdFrameCommConnected() && kept_ && kept_->link.HasPortOf(port);
}

bool HandleSession::IsApOpen() {
  const std::lock_guard guard(lock_);
  return handle_.link().IsTunnelConnected() && handle_.link().HasCable(LinkSide::kAp);
}

VELK_RESULT HandleSession::CheckStart(const CVelkAdaptationConnectParam& link) {
  const std::lock_guard guard(lock_);
  if (!IsSharedMemory(link) && !link.has_port()) {
    handle_.trace().Error().Print("VELK_COMM_Start(): invalid argument! ,com_port(%d).",
                                  link.com_port);
    if (!IsOpen()) {
      kept_.reset();
      if (link.is_tunnel() && !IsApOpen()) KeepApPort(link);
    }
    return VELK_INVALID_ARGUMENTS;
  }
  if (link.connection_kind == VELK_IO_CHANNEL_SWITCH_PROTOCOL) return VELK_SUCCESS;
  const bool has_other_modem = !(kept_ && LeadToTheSame(link, kept_->link)) && IsOpen();
  const bool has_other_tunnel =
      link.is_tunnel() && handle_.link().TunnelLeadsElsewhere(link) && IsApOpen();
  if (!has_other_modem && !has_other_tunnel) return VELK_SUCCESS;
  handle_.trace().Error().Print("[INIT] Connection is already started");
  return VELK_ALREADY_STARTED;
}

VELK_RESULT HandleSession::VELK_COMM_Start(const VELK_COMM_START_PARAM& parameters) {
  const std::lock_guard guard(lock_);
  if (const VELK_RESULT refusal = CheckStart(parameters.link)) return refusal;
  flow_control_ = parameters.flow_control;
  const CVelkAdaptation& link = handle_.link();
  const bool is_open = IsOpen();
  const bool stays = parameters.link.connection_kind == VELK_IO_CHANNEL_SWITCH_PROTOCOL;
  if (is_open && (stays || link.LeadsToActiveModem())) {
    handle_.trace().Info().Print("[INIT] Connection is already started");
    ApplyFlowCtrlSetting();
    return VELK_SUCCESS;
  }
  const bool has_lost_cable =
      !is_open && (link.IsMdFrameCommConnected() || (link.IsTunnelConnected() && !IsApOpen()));
  if (has_lost_cable && CloseForNextTarget() != VELK_SUCCESS) return VELK_COMMUNICATION_ERROR;
  kept_ = parameters;
  kept_->link.mode_trace.goes_on = true;  // it is only used to open this connection again
  return CommEngineConnection(parameters);
}

VELK_RESULT HandleSession::CommEngineConnection(const VELK_COMM_START_PARAM& parameters) {
  const HandleTrace& trace = handle_.trace();
  CVelkAdaptation& link = handle_.link();
  if (const auto line = trace.Info()) {
    TraceStart(line, parameters.link, link.GetCurrentCommBaudrate(),
               link.databases().GetActiveMdIndex());
  }
  if (parameters.link.is_tunnel() && !link.IsTunnelConnected()) KeepApPort(parameters.link);
  if (const int result = link.Connect(parameters.link)) {
    trace.Error().Print("CONNECT_RESULT(%d)", result);
    return VELK_FAILED;
  }
  if (parameters.link.protocol == VELK_MODEM_SRV{}) return VELK_SUCCESS;  // the rest is the modem's
  ApplyFlowCtrlSetting();
  if (parameters.escape) {
    trace.Info().Print("%s: Force to turn off flow control", __func__);
    if (!TurnOffHostFlowControl()) {
      DisconnectVelkComm();
      return VELK_COMMUNICATION_ERROR;
    }
  }
  trace.Info().Print("%s(): OK.", __func__);
  return VELK_SUCCESS;
}

bool HandleSession::WasClosedSince(std::uint32_t connection) const {
  return handle_.confirms().connection_mark() != connection;
}

VELK_RESULT HandleSession::ResumeModemConnect(std::uint32_t connection) {
  const auto is_open = [&] {
    return !WasClosedSince(connection) && handle_.link().IsMdFrameCommConnected() &&
           handle_.link().LeadsToActiveModem();
  };
  if (is_open()) return VELK_SUCCESS;
  const std::lock_guard guard(lock_);
  if (is_open()) return VELK_SUCCESS;  // another thread was faster
  if (!WasClosedSince(connection) && kept_ && CommEngineConnection(*kept_) == VELK_SUCCESS) {
    const bool is_mipc = kept_->link.protocol == VELK_MODEM_SRV_MIPC;
    if (!is_mipc || OpenMipcPort(handle_) == VELK_SUCCESS) return VELK_SUCCESS;
    handle_.link().Disconnect();
  }
  handle_.trace().Error().Print("%s(COM%d): g_MHA.VELK_COMM_Start(): fail!", __func__,
                                kept_ ? kept_->link.com_port : 0);
  return VELK_COMMUNICATION_ERROR;
}

VELK_RESULT HandleSession::StartAp(const CVelkAdaptationConnectParam& link) {
  const std::lock_guard guard(lock_);
  if (handle_.link().IsTunnelConnected()) {
    if (!handle_.link().TunnelLeadsElsewhere(link) && IsApOpen()) return VELK_SUCCESS;
    if (const VELK_RESULT result = CloseForNextTarget()) return result;
  }
  VELK_COMM_START_PARAM start{link};
  start.link.protocol = {};
  start.link.channel_type = VELK_MODEM_CH_TUNNEL;
  start.link.port_monitor_folder = ap_monitor_folder_;
  return CommEngineConnection(start);
}

void HandleSession::SetApPortMonitor(std::string folder) {
  const std::lock_guard guard(lock_);
  ap_monitor_folder_ = std::move(folder);
}

void HandleSession::KeepApPort(const CVelkAdaptationConnectParam& link) {
  const std::lock_guard guard(lock_);
  ap_port_ = link;
  // Or a request to the modem would lead both back to the phone before.
  if (kept_ && kept_->link.is_tunnel() && !kept_->link.HasPortOf(link)) kept_.reset();
}

std::optional<CVelkAdaptationConnectParam> HandleSession::ap_port() {
  const std::lock_guard guard(lock_);
  return ap_port_;
}

VELK_RESULT HandleSession::ResumeApConnect(std::uint32_t connection) {
  const auto is_open = [&] {
    return !WasClosedSince(connection) && handle_.link().IsTunnelConnected();
  };
  if (is_open()) return VELK_SUCCESS;
  const std::lock_guard guard(lock_);
  if (is_open()) return VELK_SUCCESS;  // another thread was faster
  if (!WasClosedSince(connection) && ap_port_ && StartAp(*ap_port_) == VELK_SUCCESS) {
    return VELK_SUCCESS;
  }
  handle_.trace().Error().Print("%s(COM%d): SP_VELK_COMM_Start_r(): fail!", __func__,
                                ap_port_ ? ap_port_->com_port : 0);
  return VELK_COMMUNICATION_ERROR;
}

VELK_RESULT HandleSession::DisconnectVelkComm() {
  const std::lock_guard guard(lock_);
  handle_.trace().Info().Print("%s()", __func__);
  const int result = handle_.link().Disconnect();
  if (result == 0) return VELK_SUCCESS;
  handle_.trace().Error().Print("%s(): FrameComm Disconnect() fail. error(%d)!", __func__, result);
  return VELK_FAILED;
}

// Calls that still wait for the last one end, and don't go on with the next.
VELK_RESULT HandleSession::CloseForNextTarget() {
  const VELK_RESULT result = DisconnectVelkComm();
  if (result != VELK_SUCCESS) return result;
  handle_.confirms().Clear();
  handle_.ForgetTarget();
  return VELK_SUCCESS;
}

VELK_RESULT HandleSession::VELK_COMM_Change_Baudrate(std::uint32_t rate) {
  const HandleTrace& trace = handle_.trace();
  trace.Info().Print("%s(): Setting baudrate to %u", __func__, rate);
  if (!handle_.link().IsMdFrameCommConnected()) {
    trace.Error().Print("%s(): you didn't invoke VELK_COMM_Start() yet!", __func__);
    return VELK_FAILED;
  }
  if (handle_.link().ChangeBaudrate(rate) == 0) return VELK_SUCCESS;
  trace.Error().Print("%s(): Change baudrate failed!", __func__);
  return VELK_FAILED;
}

int HandleSession::ApplyFlowCtrlSetting() { return handle_.link().SetFlowCtrl(flow_control_); }

bool HandleSession::TurnOffHostFlowControl(sys::SerialState* before, LinkSide side) {
  sys::SerialState state;
  if (handle_.link().GetHostUartDcb(&state, side) != 0) return false;
  if (before != nullptr) *before = state;
  state.flags &= ~kHostFlowControl;
  return handle_.link().SetHostUartDcb(state, side) == 0;
}

void HandleSession::Reset() {
  const std::lock_guard guard(lock_);
  ++owner_;
  kept_.reset();
  ap_port_.reset();
  ap_monitor_folder_.clear();
  flow_control_ = VELK_NO_FLOWCTRL;
}
