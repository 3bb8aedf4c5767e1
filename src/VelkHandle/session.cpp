#include "VelkHandle/session.h"

#include "VelkHandle/mipc_service.h"
#include "VelkHandle/velk_handle.h"

namespace {

// What a port's lines and characters do to steer the other end.
constexpr std::uint32_t kHostFlowControl = sys::kSerialCtsOutput | sys::kSerialDsrOutput |
                                           sys::kSerialDsrSensitive | sys::kSerialXonXoffOutput |
                                           sys::kSerialXonXoffInput;

bool LeadToTheSame(const CVelkAdaptationConnectParam& one, const CVelkAdaptationConnectParam& two) {
  return one.com_port == two.com_port && one.port_name == two.port_name &&
         one.protocol == two.protocol && one.channel_type == two.channel_type;
}

}  // namespace

VELK_RESULT HandleSession::VELK_COMM_Start(const VELK_COMM_START_PARAM& parameters) {
  const CVelkAdaptationConnectParam& link = parameters.link;
  if (link.connection_kind != VELK_IO_CHANNEL_SHARED_MEMORY && link.com_port <= 0 &&
      link.port_name.empty()) {
    handle_.trace().Error().Print("%s(): invalid argument! ,com_port(%d).", __func__,
                                  link.com_port);
    return VELK_INVALID_ARGUMENTS;
  }
  const std::lock_guard guard(lock_);
  sys::SerialState state;
  const bool is_open = handle_.link().IsMdFrameCommConnected();
  // Only a port that is there takes its settings.
  const bool is_plugged_in = is_open && handle_.link().GetHostUartDcb(&state) == 0 &&
                             handle_.link().SetHostUartDcb(state) == 0;
  if (!is_plugged_in) {
    if (is_open && handle_.link().Disconnect() != 0) return VELK_COMMUNICATION_ERROR;
    kept_ = parameters;
    flow_control_ = parameters.flow_control;
    return Open(parameters);
  }
  handle_.trace().Info().Print("[INIT] Connection is already started");
  if (link.connection_kind != VELK_IO_CHANNEL_SWITCH_PROTOCOL &&
      !(kept_ && LeadToTheSame(link, kept_->link))) {
    return VELK_ALREADY_STARTED;
  }
  flow_control_ = parameters.flow_control;
  ApplyFlowCtrlSetting();
  return VELK_SUCCESS;
}

VELK_RESULT HandleSession::Open(const VELK_COMM_START_PARAM& parameters) {
  const HandleTrace& trace = handle_.trace();
  CVelkAdaptation& link = handle_.link();
  if (const auto line = trace.Info()) {
    const CVelkAdaptationConnectParam& to = parameters.link;
    line.Print("%s(): connect type (%d)", __func__, to.connection_kind);
    line.Print("Connection param: com_port(%d) %s", to.com_port, to.port_name.c_str());
    line.Print("Connection param: baudrate(%u)", link.GetCurrentCommBaudrate());
    line.Print("Conn Param: md_srv(%d), md_ch_type(%d), trace_para->mode(%u)", to.protocol,
               to.channel_type, to.mode_trace.mode);
  }
  const int result = link.Connect(parameters.link);
  if (result != 0) {
    trace.Error().Print("CONNECT_RESULT(%d)", result);
    return VELK_FAILED;
  }
  ApplyFlowCtrlSetting();
  if (parameters.escape) {
    trace.Info().Print("%s: Force to turn off flow control", __func__);
    if (!TurnOffHostFlowControl()) return VELK_COMMUNICATION_ERROR;
  }
  trace.Info().Print("%s(): OK.", __func__);
  return VELK_SUCCESS;
}

VELK_RESULT HandleSession::ResumeModemConnect() {
  if (handle_.link().IsMdFrameCommConnected()) return VELK_SUCCESS;
  const std::lock_guard guard(lock_);
  if (handle_.link().IsMdFrameCommConnected()) return VELK_SUCCESS;  // another thread was faster
  if (kept_ && Open(*kept_) == VELK_SUCCESS) {
    const bool is_mipc = kept_->link.protocol == VELK_MODEM_SRV_MIPC;
    if (!is_mipc || OpenMipcPort(handle_) == VELK_SUCCESS) return VELK_SUCCESS;
    handle_.link().Disconnect();
  }
  handle_.trace().Error().Print("%s(COM%d): fail!", __func__, kept_ ? kept_->link.com_port : 0);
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

int HandleSession::ApplyFlowCtrlSetting() { return handle_.link().SetFlowCtrl(flow_control_); }

bool HandleSession::TurnOffHostFlowControl(sys::SerialState* before) {
  sys::SerialState state;
  if (handle_.link().GetHostUartDcb(&state) != 0) return false;
  if (before != nullptr) *before = state;
  state.flags &= ~kHostFlowControl;
  return handle_.link().SetHostUartDcb(state) == 0;
}

void HandleSession::Reset() {
  const std::lock_guard guard(lock_);
  kept_.reset();
  flow_control_ = VELK_NO_FLOWCTRL;
}
