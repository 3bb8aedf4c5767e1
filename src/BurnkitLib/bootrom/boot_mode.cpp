// The way from a chip's boot ROM into one of its modes.
#include "BurnkitLib/bootrom/brom_qx2550.h"
#include "BurnkitLib/bootrom/brom_security.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/target_settings.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {

STATUS_E BRom_QX2550::BootMode(const BOOT_ARG& arg, BRomSecurity& security) {
  STATUS_E status = S_DONE;
  // Whether a step has failed; `status` is then the code for it.
  const auto fails = [&](STATUS_E result, STATUS_E code, const char* text) {
    status = MapFailure(result, code);
    if (status != S_DONE) FuncTrace(TraceKind::kError).Print("%s", text);
    return status != S_DONE;
  };

  FuncTrace().Print(" Disable watchdog timeout...");
  if (fails(SetReg_DisableWatchDogTimer(), S_BROM_SET_WATCHDOG_FAIL,
            "Disable watchdog timer fail!")) {
    return status;
  }
  FuncTrace().Print("Check BootROM version...");
  uint8_t version = 0;
  if (fails(BRom_GetVer(&version), S_BROM_SEC_VER_FAIL, "Get BROM secured version fail!")) {
    return status;
  }
  if (version > kNewestVersion) {
    FuncTrace(TraceKind::kError)
        .Print("Unsupported BootROM version! BROM version(0x%02X). ", version);
    return S_UNSUPPORTED_VER_OF_BOOT_ROM;
  }

  bool reboots = false;
  status = security.onVelkModeWillBeEntered(arg, &reboots);
  FuncTrace().Print("BootMode after call onVelkModeWillBeEntered, nReboot = %d", reboots);
  if (status != S_DONE) return status;
  if (reboots && !TargetSettings::Current()->software_reset_key.Need())
    return S_UNSUPPORTED_OPERATION;

  if (fails(SetReg_BootMode(arg.m_boot_mode), S_BROM_SET_VELK_REG_FAIL,
            "Set mode register fail!")) {
    return status;
  }
  if (reboots) {
    FuncTrace().Print("Enable watchdog timeout...");
    fails(SetReg_EnableWatchDogTimer(), S_BROM_SET_WATCHDOG_FAIL, "Enable watchdog timer fail!");
  } else {
    FuncTrace().Print("Jump to Preloader...");
    fails(BRom_JumpBLCmd(), S_BROM_CMD_JUMP_BL_FAIL, "Jump to Preloader fail!");
  }
  return status;
}

}  // namespace burnkit
