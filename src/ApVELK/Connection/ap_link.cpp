// Starting and stopping the port to the application processor, and its sign of life.
#include "ApVELK/Connection/ap_link.h"

#include "ApVELK/workflow.h"
#include "ModemVELK/Platform/Connection/modem_connection.h"
#include "Utilities/DutCommunication/baud_rates.h"
#include "sp_velk/connect.h"
#include "velk/log.h"

namespace {

// A phone that has just booted answers all attempts at once. That is no error of anybody's.
VELK_CNF_ERR_CODE AP_FtTaskTestAlive_Cnf(VELK_HANDLE& handle, const Confirm& confirm) {
  if (const auto pending = handle.confirms().Get_cb({confirm.key.id}, confirm.token)) {
    pending->Complete(confirm);
  } else {
    handle.trace().Warning().Print("FtTaskTestAlive_Cnf(token=%d): callback not found!",
                                   confirm.token);
  }
  return VELK_CNF_OK;
}

constexpr ConfirmRoute kRoutes[] = {{.id = ap_id::FT_IS_ALIVE_CNF,
                                     .handler = "FtTaskTestAlive_Cnf",
                                     .receive = AP_FtTaskTestAlive_Cnf}};

VELK_RESULT Start(const CVELKFunLogSentry& call, const VELK_COMPORT_INFO& port,
                  VELK_FLOWCTRL flow_control) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  return call.Run([&] {
    VELK_HANDLE& handle = *call.handle();
    const CVelkAdaptationConnectParam link = ApLinkTo(port);
    if (!CheckStartArguments(call, link, flow_control)) {
      if (!link.has_port() && !handle.session().IsApOpen()) handle.session().KeepApPort(link);
      return VELK_INVALID_ARGUMENTS;
    }
    return HandleSession::Claim(handle.session()).Run([&] {
      if (handle.session().IsApOpen()) {
        handle.trace().Warning().Print("%s(): VELK already start!", call.function());
        return VELK_SUCCESS;
      }
      if (handle.link().IsTunnelConnected()) handle.ResetState();  // after a pulled cable
      const VELK_RESULT result = handle.session().StartAp(link);
      handle.trace().Info().Print("%s(%s): TstFrameComm.Connect(): %s!, BaudRate(%u)",
                                  call.function(), PortText(link).c_str(),
                                  result == VELK_SUCCESS ? "OK" : "Failed",
                                  handle.link().GetCurrentCommBaudrate());
      return result;
    });
  });
}

}  // namespace

extern const Family kApConnection{.name = "the phone's connection",
                                  .ap = kRoutes,
                                  .make_state = [](VELK_HANDLE&) -> std::unique_ptr<IHandleState> {
                                    return std::make_unique<ApConnection>();
                                  }};

CVelkAdaptationConnectParam ApLinkTo(const VELK_COMPORT_INFO& port) {
  CVelkAdaptationConnectParam link;
  link.com_port = port.com_port;
  if (port.port_name != nullptr) link.port_name = port.port_name;
  link.connection_kind = VELK_IO_CHANNEL_USB;  // a UART too: no write is cut short
  return link;
}

bool CheckStartArguments(const CVELKFunLogSentry& call, const CVelkAdaptationConnectParam& link,
                         VELK_FLOWCTRL flow_control) {
  if (link.has_port() && flow_control >= VELK_NO_FLOWCTRL &&
      flow_control <= VELK_AP_TST_SW_FLOWCTRL) {
    return true;
  }
  call.handle()->trace().Error().Print("%s(): invalid argument! ,comm_port(%d), flowctrl(%d).",
                                       call.function(), link.com_port, flow_control);
  return false;
}

VELK_RESULT SP_VELK_COMM_Change_Baudrate_r(VELK_HANDLE& handle, VELK_COMM_BAUDRATE rate) {
  if (!IsApBaudRate(rate)) return VELK_INVALID_ARGUMENTS;
  if (handle.link().ChangeBaudrate(kBaudRates[rate], LinkSide::kAp) == 0) return VELK_SUCCESS;
  handle.trace().Error().Print("VELK_COMM_Change_Baudrate_r(): m_ct.ChangeBaudrate(%s(%d)) fail!",
                               VELK_BaudrateEnumToName(rate), rate);
  return VELK_FAILED;
}

VELK_RESULT AskIfAlive(VELK_HANDLE& handle, unsigned ms_timeout) {
  const VELK_RESULT result = SP_VELK_WaitForTargetReady_r(handle.index(), ms_timeout, 1);
  if (result == VELK_TIMEOUT) {
    if (const auto module = handle.link().GetActiveModule(LinkSide::kAp)) module->Resynchronize();
  }
  return result;
}

VELK_RESULT StopAp(VELK_HANDLE& handle, const HandleSession::Claim& claim,
                   const CVelkAdaptationConnectParam* next) {
  bool was_open = false;
  const VELK_RESULT result = claim.Run([&] {
    was_open = handle.link().IsTunnelConnected() ||
               (next != nullptr && handle.session().HasModemOn(*next));
    if (!was_open) return VELK_SUCCESS;
    if (handle.session().DisconnectVelkComm() != VELK_SUCCESS) {
      handle.trace().Error().Print("SP_VELK_COMM_Stop_r: DisconnectVelkComm(): fail!");
      return VELK_COMMUNICATION_ERROR;
    }
    handle.ResetState();  // before anybody connects again
    return VELK_SUCCESS;
  });
  if (result == VELK_SUCCESS && was_open) handle.link().callbacks().WaitUntilIdle();
  return result;
}

VELK_RESULT SP_VELK_COMM_Start_r(int handle, int com_port, VELK_FLOWCTRL flowctrl) {
  return Start({handle, __func__}, {com_port, nullptr, {}}, flowctrl);
}

VELK_RESULT SP_VELK_COMM_Start_Ex_r(int handle, const VELK_COMPORT_INFO* port,
                                    VELK_FLOWCTRL flowctrl) {
  return Start({handle, __func__}, port != nullptr ? *port : VELK_COMPORT_INFO{}, flowctrl);
}

VELK_RESULT SP_VELK_COMM_Stop_r(int handle) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  VELK_HANDLE& owner = *call.handle();
  if (!owner.link().IsTunnelConnected()) {
    owner.trace().Error().Print("%s(): VELK already stop!", __func__);
  }
  return call.Run([&] { return StopAp(owner, HandleSession::Claim(owner.session())); });
}

VELK_RESULT SP_VELK_COMM_Set_Baudrate_r(int handle, VELK_COMM_BAUDRATE baudrate) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  return IsApBaudRate(baudrate) ? VELK_COMM_Set_Baudrate_r(handle, baudrate)
                                : VELK_INVALID_ARGUMENTS;
}

// The processor's frames are read in the same way whatever the format is.
VELK_RESULT SP_VELK_SetTstMsgFormat_r(int handle, VELK_TST_MSG_FORMAT format) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  VELK_HANDLE& owner = *call.handle();
  if (owner.link().IsTunnelConnected() && owner.Get<ApConnection>().rate_scans == 0) {
    owner.trace().Error().Print("%s(): TST message format can only be set before connect!",
                                __func__);
    return VELK_COMMUNICATION_ERROR;
  }
  const bool is_3g = format == VELK_TST_MSG_FORMAT_3G;
  const CVelkDbParser* const database = owner.link().databases().GetApPrimitiveDbParser();
  for (const char* const variant :
       {is_3g ? "ap_tst_log_prim_header_struct_3g" : "ap_tst_log_prim_header_struct_2g",
        is_3g ? "tst_sys_trace_header_struct_3g" : "tst_sys_trace_header_struct_2g"}) {
    if (owner.members().ReplaceStructDef(database, variant, database) != 0) {
      owner.trace().Error().Print("%s(): set TST message format failed", __func__);
      return VELK_FAILED;
    }
  }
  owner.Get<ModemConnection>().tst_format = format;
  owner.trace().Info().Print("%s(): set TST message format to %s mode!", __func__,
                             is_3g ? "3G" : "2G");
  return VELK_SUCCESS;
}

// All attempts have one token, so that a slow answer to an earlier one counts.
VELK_RESULT SP_VELK_WaitForTargetReady_r(int handle, unsigned ms_timeout, unsigned attempts) {
  if (ms_timeout == 0 || attempts == 0) {
    ms_timeout = 200;
    attempts = 150;
  }
  Exchange exchange(handle, __func__, ApMessage(ap_id::FT_IS_ALIVE_REQ, ap_id::FT_IS_ALIVE_CNF));
  while (exchange.Wait(Effective(ms_timeout)) == VELK_TIMEOUT && --attempts > 0) exchange.Retry();
  if (exchange == VELK_TIMEOUT) {
    exchange.trace().Info().Print("%s(): target had no responses!", __func__);
  }
  return exchange;
}
