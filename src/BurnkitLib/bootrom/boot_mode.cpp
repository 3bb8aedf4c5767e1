// The way from a chip's boot ROM into one of its modes.
#include "burnkit/boot_mode.h"

#include <cstring>

#include "BurnkitLib/bootrom/brom_qx2550.h"
#include "BurnkitLib/host/com_sentry.h"
#include "BurnkitLib/host/export.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/target_settings.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/security/secure_handle_brom.h"

namespace burnkit {

STATUS_E BRom_QX2550::BootMode(const BOOT_ARG& arg) {
  uint8_t version = 0;
  bool reboots = false;
  Steps steps;
  steps.Do(1, [&] { return MapFailure(SetReg_DisableWatchDogTimer(), S_BROM_SET_WATCHDOG_FAIL); });
  steps.Do(2, [&] { return MapFailure(BRom_GetVer(&version), S_BROM_SEC_VER_FAIL); });
  if (version > kNewestVersion) steps.Fail(S_UNSUPPORTED_VER_OF_BOOT_ROM);
  steps.Do(3, [&] { return SECURE_HANDLE_BROM(*this).onVelkModeWillBeEntered(arg, &reboots); });
  if (reboots && SOFTWARE_RESET_KEY == 0) steps.Fail(S_UNSUPPORTED_OPERATION);
  steps.Do(4,
           [&] { return MapFailure(SetReg_BootMode(arg.m_boot_mode), S_BROM_SET_VELK_REG_FAIL); });
  steps.Do(5, [&] {
    return reboots ? MapFailure(SetReg_EnableWatchDogTimer(), S_BROM_SET_WATCHDOG_FAIL)
                   : MapFailure(BRom_JumpBLCmd(), S_BROM_CMD_JUMP_BL_FAIL);
  });
  FuncTrace().Print("mode(%u), reboot(%d), ret(%d)", arg.m_boot_mode, reboots, steps.result());
  return steps.result();
}

namespace {

STATUS_E EnterBootMode(const BOOT_ARG& arg) {
  const auto com = std::make_shared<com_sentry>(20, 1000);
  const int opened =
      arg.m_symbolic_name_enable
          ? com->Open(std::string(arg.m_symbolic_name,
                                  strnlen(arg.m_symbolic_name, sizeof(arg.m_symbolic_name))),
                      arg.m_baud_rate)
          : com->Open(arg.m_port_number, arg.m_baud_rate);
  if (opened != 0) return S_COM_PORT_OPEN_FAIL;
  BOOT_RESULT found;
  std::unique_ptr<BRom_Base> brom;
  const STATUS_E result =
      CreateBromObject_Internal("BootROM_BootMode", arg.m_bbchip_type,
                                {.com = com,
                                 .ext_clock = arg.m_ext_clock,
                                 .baud_rate = arg.m_baud_rate,
                                 .ms_boot_timeout = arg.m_ms_boot_timeout,
                                 .max_start_cmd_retry_count = arg.m_max_start_cmd_retry_count,
                                 .p_bootstop = arg.m_p_bootstop},
                                &found, &brom);
  return result == S_DONE ? brom->BootMode(arg) : result;
}

}  // namespace
}  // namespace burnkit

STATUS_E BootROM_BootMode(const BOOT_ARG* arg) {
  return burnkit::Export(401,
                         [&] { return arg ? burnkit::EnterBootMode(*arg) : S_INVALID_ARGUMENTS; });
}
