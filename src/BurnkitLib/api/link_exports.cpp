// The speed, the port and the end of the link to the agent.
#include "BurnkitLib/agent/commands.h"
#include "BurnkitLib/agent/link.h"
#include "BurnkitLib/api/burnkit_api_handle.h"
#include "BurnkitLib/api/command_result.h"
#include "BurnkitLib/host/deadline.h"
#include "BurnkitLib/host/debugconf.h"
#include "BurnkitLib/host/pause.h"

using namespace burnkit;

namespace {

constexpr uint32_t kBaudRate = 115200;  // of a new port
constexpr uint32_t kPortTime = 100000;

BURNKIT_API_HANDLE* Connection(BURNKIT_API_HANDLE** p_ft_handle) {
  return p_ft_handle ? *p_ft_handle : nullptr;
}

void PauseAsSet(const char* setting) {
  Pause(static_cast<uint32_t>(std::max(debugconf::instance().get_int(setting, 0), 0)));
}

STATUS_E ChangeSpeed(BURNKIT_API_HANDLE& ft, const Burnkit_ChangeBaudrate_Arg& arg) {
  return CommandResult("da_cmd.CMD_ChangeUartSpeed()", CMD_ChangeUartSpeed(ft.m_da_cmd, arg),
                       S_BK_CHANGE_BAUDRATE_FAIL);
}

// Gives what com_sentry::Open does.
int AwaitPort(com_sentry& com, const std::string& name, const int* stop) {
  const Deadline end(AnswerTime(kPortTime));
  while (true) {
    const int result = com.Open(name, kBaudRate, stop);
    if (!Steps::IsStepNumber(result) || end.IsOver()) return result;
    FuncTrace(TraceKind::kError).Print("Open COM(%s) fail!!", name.c_str());
    Pause(10);
  }
}

STATUS_E ChangePort(BURNKIT_API_HANDLE& ft, const COM_PORT_SETTING& port) {
  const FuncTrace error(TraceKind::kError);
  com_sentry& com = *ft.m_com;
  PauseAsSet("changecom.delay");
  if (com.IsOpen()) {
    error.Print("COM port should be closed in previous stage!!");
    return S_COM_PORT_OPEN_FAIL;
  }
  int result = S_INVALID_ARGUMENTS;
  if (port.m_type == COM_PORT_BY_NUMBER) {
    result = com.Open(port.m_value.m_number, kBaudRate, ft.m_p_stopflag);
  } else if (port.m_type == COM_PORT_BY_NAME && port.m_value.m_name) {
    result = AwaitPort(com, port.m_value.m_name, ft.m_p_stopflag);
  } else {
    error.Print("type = %u, invalid type!!", port.m_type);
  }
  if (result != 0) return MapStepResult(result, S_COM_PORT_OPEN_FAIL);
  if (com.SetTimeout(ft.m_com_ms_read_timeout, ft.m_com_ms_write_timeout) == 0) return S_DONE;
  error.Print("SetTimeout Fail!!");
  return S_COM_PORT_SET_TIMEOUT_FAIL;
}

}  // namespace

STATUS_E Burnkit_ChangeBaudrate(BURNKIT_API_HANDLE* ft_handle,
                                const Burnkit_ChangeBaudrate_Arg* p_arg) {
  return ExportOn(116, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    return p_arg ? ChangeSpeed(ft, *p_arg) : S_INVALID_ARGUMENTS;
  });
}

STATUS_E Burnkit_RelayDA(BURNKIT_API_HANDLE* ft_handle, uint32_t) {
  return ExportOn(138, ft_handle, [](BURNKIT_API_HANDLE& ft) {
    const STATUS_E result = ChangeSpeed(ft, {UART_BAUD_115200, 16, nullptr, nullptr});
    return result != S_DONE ? result : CMD_RelayDA();
  });
}

STATUS_E Burnkit_SetupUSBDL(BURNKIT_API_HANDLE** p_ft_handle, uint8_t enable_hs) {
  return ExportOn(112, Connection(p_ft_handle), [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    const STATUS_E result = CMD_SetupUSB(ft.m_da_cmd, enable_hs != 0);
    if (result != S_DONE) return result;
    ft.m_com->Close();
    PauseAsSet("setupusbdl.delay");
    FuncTrace().Print("Close COM done!!");
    return S_DONE;
  });
}

STATUS_E Burnkit_SetupUSBDL_EX(BURNKIT_API_HANDLE** p_ft_handle,
                               const USB_Setup_Info* p_usb_setup_info) {
  return ExportOn(113, Connection(p_ft_handle), [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (!p_usb_setup_info) return S_INVALID_ARGUMENTS;
    const STATUS_E result = CMD_SetupUSBCOMPort(ft.m_da_cmd, *p_usb_setup_info);
    ft.m_com->Close();
    return result;
  });
}

STATUS_E Burnkit_ChangeCOM_Ex(BURNKIT_API_HANDLE** p_ft_handle, const COM_PORT_SETTING* p_com) {
  return ExportOn(111, Connection(p_ft_handle), [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    return p_com ? ChangePort(ft, *p_com) : S_INVALID_ARGUMENTS;
  });
}

STATUS_E Burnkit_ChangeCOM(BURNKIT_API_HANDLE** p_ft_handle, uint16_t com_port) {
  const COM_PORT_SETTING port{COM_PORT_BY_NUMBER, {.m_number = com_port}};
  return Export(110, [&] { return Burnkit_ChangeCOM_Ex(p_ft_handle, &port); });
}

STATUS_E Burnkit_EnableDAFinishCMD(BURNKIT_API_HANDLE* ft_handle, int status) {
  return ExportOn(106, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (status == 0 || status == 1) ft.m_bDisableFinishCMD = status == 1;
    FuncTrace(TraceKind::kError)
        .Print("da_finish_cmd_status(%d), m_bDisableFinishCMD(%s).", status,
               ft.m_bDisableFinishCMD ? "true" : "false");
    return S_DONE;
  });
}

STATUS_E Burnkit_Rehabilitate(BURNKIT_API_HANDLE* ft_handle, uint32_t device_status) {
  return ExportOn(107, ft_handle, [&](BURNKIT_API_HANDLE& ft) {
    ft.m_bDisableFinishCMD = true;
    return CommandResult("CMD_Finish()", CMD_Finish(ft.m_da_cmd, device_status),
                         S_BK_FINISH_CMD_FAIL);
  });
}

STATUS_E Burnkit_EnableWatchDogTimeout(BURNKIT_API_HANDLE* ft_handle,
                                       const Burnkit_WatchDog_Arg* p_arg) {
  return ExportOn(117, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (!p_arg) return S_INVALID_ARGUMENTS;
    const int flags = (p_arg->m_reboot ? 1 : 0) | (p_arg->m_async ? 2 : 0) |
                      (p_arg->m_dlbit ? 4 : 0) | (p_arg->m_bNotResetRTCTime ? 8 : 0);
    FuncTrace().Print("enable watch dog, timeout interval is %u ms. flags(0x%x)",
                      p_arg->m_timeout_interval, flags);
    const STATUS_E result =
        CMD_EnableWatchDog(ft.m_da_cmd, static_cast<uint16_t>(p_arg->m_timeout_interval),
                           debugconf::instance().get_int("wdt.flags", flags));
    if (result == S_DONE) ft.m_bDisableFinishCMD = p_arg->m_async == 0;
    return CommandResult("da_cmd.CMD_EnableWatchDog()", result, S_BK_ENABLE_WATCHDOG_FAIL);
  });
}
