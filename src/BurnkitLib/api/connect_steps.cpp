#include "BurnkitLib/api/connect_steps.h"

#include <algorithm>

#include "BurnkitLib/agent/commands.h"
#include "BurnkitLib/api/report_text.h"
#include "BurnkitLib/bootrom/brom_autoboot.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/images/da_handle.h"
#include "BurnkitLib/security/secure_handle_brom.h"
#include "BurnkitLib/storage/storage_checks.h"
#include "CommonUtility/stop_word.h"

namespace burnkit {
namespace {

STATUS_E OpenPort(const COM_PORT_SETTING& port, uint32_t baud_rate, const BURNKIT_API_HANDLE& ft) {
  com_sentry& com = *ft.m_com;
  const auto& value = port.m_value;
  int result = 0;
  if (port.m_type == COM_PORT_BY_NUMBER) {
    result = com.Open(value.m_number, baud_rate, ft.m_p_stopflag);
  } else if (port.m_type == COM_PORT_BY_HANDLE) {
    result = com.Adopt(value.m_handle, baud_rate);
  } else if (port.m_type == COM_PORT_BY_NAME && value.m_name) {
    result = com.Open(std::string(value.m_name), baud_rate, ft.m_p_stopflag);
  } else {
    FuncTrace(TraceKind::kError).Print("invalid arguments! com type(%u).", port.m_type);
    return S_INVALID_ARGUMENTS;
  }
  return MapFailure(result, S_COM_PORT_OPEN_FAIL);
}

STATUS_E CheckTarget(BURNKIT_API_HANDLE& ft) {
  const FuncTrace error(TraceKind::kError);
  if (ft.m_da_report.m_bbchip_type == UNKNOWN_BBCHIP_TYPE) {
    error.Print("(%p): H/W detection failure! Unknown baseband chip type! ", &ft);
    return S_UNKNOWN_TARGET_BBCHIP;
  }
  if (ft.m_da_report.m_int_sram_ret != S_DONE) {
    error.Print("(%p): H/W detection failure! INT_SRAM detection failure! ", &ft);
    return S_DA_INT_RAM_ERROR;
  }
  return Traced(ft, "da_cmd.UpdateDSPVersion()", UpdateDSPVersion(ft.m_da_cmd, &ft.m_bbchip_id));
}

}  // namespace

STATUS_E Traced(const BURNKIT_API_HANDLE& ft, const char* step, STATUS_E result,
                std::source_location where) {
  if (result == S_DONE) return S_DONE;
  FuncTrace(TraceKind::kError, where)
      .Print("(%p): %s: fail! \"%s\"(%d).", &ft, step, StatusToString(result), result);
  return result;
}

std::unique_ptr<BURNKIT_API_HANDLE> MakeConnection(const Burnkit_Connect_Arg& arg,
                                                   int* p_stopflag) {
  ClearStopWord(p_stopflag);
  auto ft =
      std::make_unique<BURNKIT_API_HANDLE>(std::make_shared<com_sentry>(100, 1500), p_stopflag);
  ft->m_local_storage_type = arg.m_storage_type;
  return ft;
}

STATUS_E Setup_Connect_Param(const COM_PORT_SETTING* p_com_port, const Burnkit_Connect_Arg* p_arg,
                             BURNKIT_API_HANDLE** p_ft_handle, int* p_stopflag,
                             std::unique_ptr<BURNKIT_API_HANDLE>* ft) {
  if (p_ft_handle) *p_ft_handle = nullptr;
  if (!p_com_port || !p_arg || !p_arg->m_dl_handle || !p_ft_handle) {
    FuncTrace(TraceKind::kError)
        .Print("invalid arguments! p_com_port(%p), p_arg(%p), p_ft_handle(%p), m_dl_handle(%p).",
               p_com_port, p_arg, p_ft_handle, p_arg ? p_arg->m_dl_handle : nullptr);
    return S_INVALID_ARGUMENTS;
  }
  *ft = MakeConnection(*p_arg, p_stopflag);
  const STATUS_E result = OpenPort(*p_com_port, p_arg->m_boot_arg.m_baud_rate, **ft);
  if (result == S_DONE) (*ft)->Bind(*p_arg->m_dl_handle);
  return result;
}

STATUS_E CheckAgents(const BURNKIT_API_HANDLE& ft, const DA_HANDLE& agents) {
  const rwlock_read_sentry lock(agents.m_rwlock);
  const STATUS_E result = agents.IsReady(nullptr, false);
  if (result == S_DONE) return S_DONE;
  FuncTrace(TraceKind::kError)
      .Print("(%p): DA(\"%s\") is not ready to download! \"%s\"(%d).", &ft,
             agents.m_flu.filepath().c_str(), StatusToString(result), result);
  return result;
}

STATUS_E FindBootRom(const char* caller, BURNKIT_API_HANDLE& ft, const BOOT_BURNKIT_ARG& arg) {
  return Traced(ft, "CreateBromObject_Internal()",
                CreateBromObject_Internal(caller, arg.m_bbchip_type,
                                          BRomSettings::From(arg, ft.m_com, ft.m_p_stopflag),
                                          &ft.m_boot_result, &ft.m_brom));
}

STATUS_E CheckChipType(BURNKIT_API_HANDLE& ft, const DL_HANDLE& dl) {
  uint32_t layout_chip_type = 0;
  {
    const rwlock_read_sentry lock(dl.m_rwlock);
    layout_chip_type = dl.m_bbchip_type;
  }
  if (ft.m_brom->IsChipTypeMatch(layout_chip_type)) return S_DONE;
  // Some chips must be asked for the answer.
  return HoldsStop(ft.m_p_stopflag) ? S_STOP : S_CHIP_TYPE_NOT_MATCH;
}

STATUS_E CheckExtId(BURNKIT_API_HANDLE& ft, const DL_HANDLE& dl) {
  GeneralSetting setting;
  {
    const rwlock_read_sentry lock(dl.m_rwlock);
    setting = dl.m_general_setting;
  }
  if (!setting.ext_id_check) return S_DONE;
  FuncTrace().Print("Compare ext id");
  STATUS_E result = ft.m_brom->SetReg_PowerOnDISPMFG();
  if (result != S_DONE) {
    FuncTrace(TraceKind::kError).Print("Power on DISP&MFG failed.");
    return MapFailure(result, S_BROM_CMD_WRITE32_REG_FAIL);
  }
  uint32_t id = 0;
  result = ft.m_brom->BRom_ReadCmd32(setting.ext_id_reg, {&id, 1});
  if (result == S_STOP || (result == S_DONE && id == setting.ext_id_value)) return result;
  return RefuseLayout(S_CHIP_TYPE_NOT_MATCH, "Ext id NOT match!!");
}

std::optional<rwlock_read_sentry> LockAgents(const Burnkit_Connect_Arg& arg,
                                             std::source_location where) {
  const DA_HANDLE* const agents = arg.m_boot_arg.m_da_handle;
  if (!agents) return std::nullopt;
  return std::optional<rwlock_read_sentry>(std::in_place, agents->m_rwlock, where);
}

STATUS_E StartAgent(BURNKIT_API_HANDLE& ft, const BOOT_BURNKIT_ARG& arg, BOOT_RESULT* found) {
  SECURE_HANDLE_BROM security(*ft.m_brom);
  const STATUS_E result = ft.m_brom->Boot_Burnkit(arg, security, found);
  DA_REPORT& report = ft.m_da_report;
  report.m_bbchip_type = found->m_bbchip_type;
  std::ranges::copy(found->m_bbchip_name, report.m_bbchip_name);
  report.m_bbchip_hw_ver = found->m_bbchip_hw_ver;
  report.m_bbchip_sw_ver = found->m_bbchip_sw_ver;
  report.m_bbchip_hw_code = found->m_bbchip_hw_code;
  report.m_ext_clock = found->m_ext_clock;
  report.m_brom_ver = found->m_brom_ver;
  report.m_bloader_ver = found->m_bloader_ver;
  report.m_brom_error_code = found->m_brom_error_code;
  report.m_fw_ver_len = found->m_fw_ver_len;
  std::ranges::copy(found->m_fw_ver, report.m_fw_ver);
  if (result != S_DONE) return Traced(ft, "Boot_Burnkit()", result);

  ft.m_bbchip_id = ft.m_brom->bbchip_id();
  ft.m_is_connect_with_bootrom = ft.m_brom->brom_ver_valid();
  ft.m_sec_handle.SetSecConfig(security.sec_config());
  ft.m_brom.reset();
  return S_DONE;
}

STATUS_E Burnkit_Pre_Connect_Internal(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg) {
  ft.m_sec_handle.SetAuthHandle(arg.m_boot_arg.m_auth_handle);
  ft.m_sec_handle.SetScertHandle(arg.m_boot_arg.m_scert_handle);
  ft.m_com_ms_read_timeout = arg.m_com_ms_read_timeout;
  ft.m_com_ms_write_timeout = arg.m_com_ms_write_timeout;
  const int result = ft.m_com->SetTimeout(arg.m_com_ms_read_timeout, arg.m_com_ms_write_timeout);
  return Traced(ft, "com.SetTimeout()", MapFailure(result, S_COM_PORT_SET_TIMEOUT_FAIL));
}

void UpdateStorageTypes(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg) {
  ft.m_local_storage_type = arg.m_storage_type;
  ft.m_target_storage_type = GetTargetStorageType(arg.m_storage_type, ft.m_da_report);
  FuncTrace().Print(
      "Update target storage type(%s), local storage type(%s) according to HW detection.",
      HWStorageTypeToString(ft.m_target_storage_type),
      HWStorageTypeToString(ft.m_local_storage_type));
}

STATUS_E Burnkit_Post_Connect_Internal(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg,
                                       const DADownloadBase& handshake) {
  DumpDevice(ft.m_da_report);
  UpdateStorageTypes(ft, arg);
  const STATUS_E result = CheckTarget(ft);
  if (result != S_DONE) {
    Traced(ft, "da_cmd.CMD_Finish()", CMD_Finish(ft.m_da_cmd, DISCONNECT_USB_AND_RELEASE_POWERKEY));
    return result;
  }
  ft.m_agent_runs = true;
  ft.m_handshake = handshake;
  handshake.UpdateBmtInfo(ft.m_da_report, arg.m_dl_handle);
  FuncTrace().Print("(%p): OK! ", &ft);
  return S_DONE;
}

}  // namespace burnkit
