#include "ModemVELK/Platform/Connection/modem_connection.h"

#include <algorithm>

extern const Family kConnection{
    .name = "connection",
    .make_state = [](VELK_HANDLE& /*handle*/) -> std::unique_ptr<IHandleState> {
      return std::make_unique<ModemConnection>();
    }};

void ModemConnection::SetRequest(const ModemConnectRequest& request) {
  const std::lock_guard guard(lock_);
  request_ = request;
}

ModemConnectRequest ModemConnection::request() const {
  const std::lock_guard guard(lock_);
  return request_;
}

VELK_COMPORT_INFO ModemConnection::GetPort() {
  const std::lock_guard guard(lock_);
  const CVelkAdaptationConnectParam& link = request_.start.link;
  VELK_COMPORT_INFO port{link.com_port, nullptr, {}};
  if (!link.port_name.empty()) port.port_name = port_names_.insert(link.port_name).first->c_str();
  std::ranges::copy(request_.port_words, port.reserved);
  return port;
}

void ModemConnection::Reset() {
  const std::lock_guard guard(lock_);
  request_ = {};
  request_.start.link.connection_kind = VELK_IO_CHANNEL_USB;
}

// Callers may still ask which port it was.
void ModemConnection::ResetState() {
  tst_format = VELK_TST_MSG_FORMAT_2G;
  const std::lock_guard guard(lock_);
  request_.start.link.connection_kind = VELK_IO_CHANNEL_USB;
}

std::string PortText(const CVelkAdaptationConnectParam& link) {
  if (link.connection_kind == VELK_IO_CHANNEL_SHARED_MEMORY) return "CShare";
  const std::string number = "COM" + std::to_string(link.com_port);
  return link.port_name.empty() ? number : number + '-' + link.port_name;
}

void SetProtocol(const HandleTrace& trace, VELK_MODEM_SRV protocol, VELK_MODEM_CH channel_type,
                 CVelkAdaptationConnectParam* link) {
  link->protocol = protocol != VELK_MODEM_SRV{} ? protocol : VELK_MODEM_SRV_TST;
  link->channel_type = channel_type != VELK_MODEM_CH{} ? channel_type : VELK_MODEM_CH_NATIVE;
  if (link->channel_type != channel_type) {
    trace.Warning().Print("Override MD Channel Type (%d)-->(%d)", channel_type, link->channel_type);
  }
}

void SetTraces(const VELK_MODE_TRACE_PARA_T* mode_trace, const VELK_COMM_TRACE_PARA_T* port_trace,
               CVelkAdaptationConnectParam* link) {
  link->mode_trace = {};
  if (mode_trace != nullptr) {
    link->mode_trace.mode = mode_trace->mode;
    link->mode_trace.modem = mode_trace->md_index;
    if (mode_trace->dump_folder != nullptr) link->mode_trace.dump_folder = mode_trace->dump_folder;
  }
  link->port_monitor_folder.clear();
  if (port_trace != nullptr && port_trace->enable && port_trace->dump_folder != nullptr) {
    link->port_monitor_folder = port_trace->dump_folder;
  }
}
