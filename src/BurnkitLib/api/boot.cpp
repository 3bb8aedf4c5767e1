// Leading a target out of its boot ROM or its preloader, without a connection that lasts.
#include "BurnkitLib/bootrom/brom_autoboot.h"
#include "BurnkitLib/bootrom/preloader.h"
#include "BurnkitLib/host/export.h"
#include "BurnkitLib/host/ports/com_sentry.h"
#include "BurnkitLib/security/secure_handle_brom.h"
#include "CommonUtility/stop_word.h"

namespace burnkit {
namespace {

void DumpBootArg(const BOOT_ARG& arg) {
  constexpr char kFrame[] = "<<<<<<<<<<<<<<<<Boot arguments>>>>>>>>>>>>>>>>";
  const FuncTrace trace(TraceKind::kPlain);
  trace.Print(kFrame);
  trace.Print("BBChip type(%u)", arg.m_bbchip_type);
  trace.Print("Ext clock(%u)", arg.m_ext_clock);
  trace.Print("BROM timeout(0x%x)", arg.m_ms_boot_timeout);
  trace.Print("BROM retry count(%u)", arg.m_max_start_cmd_retry_count);
  trace.Print("Preloader timeout(%u)", arg.m_ms_pl_timeout);
  trace.Print("Preloader retry time(%u)", arg.m_pl_retry_time);
  trace.Print("Preloader retry interval(%u)", arg.m_ms_pl_retry_interval);
  trace.Print("UART port baudrate(%u)", arg.m_baud_rate);
  trace.Print("Stop flag addr(%p)", arg.m_p_bootstop);
  trace.Print("USB enable(%u)", arg.m_usb_enable);
  trace.Print("Symbolic name enable(%u)", arg.m_symbolic_name_enable);
  trace.Print("Composite device enable(%u)", arg.m_composite_device_enable);
  trace.Print("Modem logging device enable(%u)", arg.m_modem_log_enable);
  trace.Print("Mobile log service disable(%u)", arg.m_mobile_log_disable);
  trace.Print("Boot mode type(%u)", arg.m_boot_mode);
  trace.Print("MD mode (0x%x)", arg.m_md_mode);
  trace.Print("Port number(COM%u)", arg.m_port_number);
  trace.Print("Symbolic name(%.256s)", arg.m_symbolic_name);
  trace.Print("AUTH file handle(%p)", arg.m_auth_handle);
  trace.Print("SCERT file handle(%p)", arg.m_scert_handle);
  trace.Print("SLA challenge callback(%p)", reinterpret_cast<void*>(arg.m_cb_sla_challenge));
  trace.Print("SLA challenge callback arg(%p)", arg.m_cb_sla_challenge_arg);
  trace.Print("SLA challenge end callback(%p)",
              reinterpret_cast<void*>(arg.m_cb_sla_challenge_end));
  trace.Print("SLA challenge end callback arg(%p)", arg.m_cb_sla_challenge_end_arg);
  trace.Print(kFrame);
}

}  // namespace
}  // namespace burnkit

using namespace burnkit;

STATUS_E BootROM_BootMode(const BOOT_ARG* arg) {
  return Export(401, [&]() -> STATUS_E {
    const FuncTrace error(TraceKind::kError);
    if (!arg) {
      error.Print("invalid arguments!");
      return S_INVALID_ARGUMENTS;
    }
    DumpBootArg(*arg);
    const auto com = std::make_shared<com_sentry>(20, 1000);
    const int opened = com->Open(PortName(*arg), arg->m_baud_rate, arg->m_p_bootstop);
    if (opened == S_STOP) return S_STOP;
    if (opened != 0) {
      error.Print("Open COM port fail!, Str(%s), Err(%u).", com->name().c_str(), opened);
      return S_COM_PORT_OPEN_FAIL;
    }
    std::unique_ptr<BRom_Base> brom;
    STATUS_E result =
        CreateBromObject_Internal("BootROM_BootMode", arg->m_bbchip_type,
                                  {.com = com,
                                   .ext_clock = arg->m_ext_clock,
                                   .baud_rate = arg->m_baud_rate,
                                   .ms_boot_timeout = arg->m_ms_boot_timeout,
                                   .max_start_cmd_retry_count = arg->m_max_start_cmd_retry_count,
                                   .p_bootstop = arg->m_p_bootstop},
                                  nullptr, &brom);
    if (result != S_DONE) {
      error.Print("Create BROM object fail! Err(%u).", result);
      return result;
    }
    SECURE_HANDLE_BROM security(*brom);
    result = brom->BootMode(*arg, security);
    if (result != S_DONE) error.Print("Boot mode entry fail! Err(%u).", result);
    return result;
  });
}

STATUS_E Preloader_BootMode(const BOOT_ARG* arg) {
  const FuncTrace error(TraceKind::kError);
  return Export(402, [&]() -> STATUS_E {
    if (!arg) {
      error.Print("invalid arguments!");
      return S_INVALID_ARGUMENTS;
    }
    DumpBootArg(*arg);
    const STATUS_E result = PreloaderCmd(*arg).BootMode();
    if (result != S_DONE) error.Print("Boot mode entry fail! Err(%u).", result);
    return result;
  });
}

STATUS_E Boot_Burnkit(BURNKIT_HCOM hcom, const BOOT_BURNKIT_ARG* arg, BOOT_RESULT* result,
                      int* p_bootstop) {
  return Export(400, [&]() -> STATUS_E {
    const FuncTrace error(TraceKind::kError);
    ClearStopWord(p_bootstop);
    if (!arg || !result) {
      error.Print("invalid arguments! p_arg(%p), p_result(%p). ", arg, result);
      return S_INVALID_ARGUMENTS;
    }
    const auto com = std::make_shared<com_sentry>(100, 1500);
    if (com->Adopt(hcom, arg->m_baud_rate) != 0) return S_COM_PORT_OPEN_FAIL;
    std::unique_ptr<BRom_Base> brom;
    STATUS_E status =
        CreateBromObject_Internal("Boot_Burnkit", arg->m_bbchip_type,
                                  BRomSettings::From(*arg, com, p_bootstop), result, &brom);
    if (status != S_DONE) return status;
    SECURE_HANDLE_BROM security(*brom);
    status = brom->Boot_Burnkit(*arg, security, result);
    if (status != S_DONE) error.Print("fail!  \"%s\"(%d). ", StatusToString(status), status);
    return status;
  });
}
