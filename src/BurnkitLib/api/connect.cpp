// Connecting to a target, in one call or in stages.
#include <utility>

#include "BurnkitLib/agent/commands.h"
#include "BurnkitLib/api/burnkit_api_handle.h"
#include "BurnkitLib/host/copy_text.h"
#include "BurnkitLib/host/debugconf.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/stop.h"
#include "BurnkitLib/images/da_handle.h"
#include "BurnkitLib/storage/storage_checks.h"

namespace burnkit {
namespace {

// Keeps the agents as they are from their first stage to the second.
std::optional<rwlock_read_sentry> LockAgents(
    const Burnkit_Connect_Arg& arg, std::source_location where = std::source_location::current()) {
  const DA_HANDLE* const agents = arg.m_boot_arg.m_da_handle;
  if (!agents) return std::nullopt;
  return std::optional<rwlock_read_sentry>(std::in_place, agents->m_rwlock, where);
}

// --- The steps, in the order in which they go

STATUS_E OpenPort(const COM_PORT_SETTING& port, uint32_t baud_rate, com_sentry& com) {
  const auto& value = port.m_value;
  int result = 0;
  if (port.m_type == COM_PORT_BY_NUMBER) {
    result = com.Open(value.m_number, baud_rate);
  } else if (port.m_type == COM_PORT_BY_HANDLE) {
    result = com.Adopt(value.m_handle, baud_rate);
  } else if (port.m_type == COM_PORT_BY_NAME && value.m_name) {
    result = com.Open(std::string(value.m_name), baud_rate);
  } else {
    return S_INVALID_ARGUMENTS;
  }
  return result == 0 ? S_DONE : S_COM_PORT_OPEN_FAIL;
}

std::unique_ptr<BURNKIT_API_HANDLE> MakeConnection(std::shared_ptr<com_sentry> com,
                                                   const Burnkit_Connect_Arg& arg,
                                                   const int* p_stopflag) {
  auto ft = std::make_unique<BURNKIT_API_HANDLE>(std::move(com), p_stopflag);
  arg.m_dl_handle->SetConnection(ft->m_self);
  return ft;
}

STATUS_E Setup_Connect_Param(const COM_PORT_SETTING* p_com_port, const Burnkit_Connect_Arg* p_arg,
                             int* p_stopflag, std::unique_ptr<BURNKIT_API_HANDLE>* ft) {
  if (!p_com_port || !p_arg || !p_arg->m_dl_handle) return S_INVALID_ARGUMENTS;
  ClearStop(p_stopflag);
  auto com = std::make_shared<com_sentry>(100, 1500);
  const STATUS_E result = OpenPort(*p_com_port, p_arg->m_boot_arg.m_baud_rate, *com);
  if (result == S_DONE) *ft = MakeConnection(std::move(com), *p_arg, p_stopflag);
  return result;
}

// May wait for the target without end, so nobody's lock is held.
STATUS_E FindBootRom(BURNKIT_API_HANDLE& ft, const BOOT_BURNKIT_ARG& arg) {
  return CreateBromObject_Internal("Burnkit_Connect", arg.m_bbchip_type,
                                   BRomSettings::From(arg, ft.m_com, ft.m_p_stopflag),
                                   &ft.m_boot_result, &ft.m_brom);
}

// Whether the layout was made for the target.
STATUS_E CheckChip(BRom_Base& brom, const DL_HANDLE& dl) {
  const rwlock_read_sentry lock(dl.m_rwlock);
  if (!brom.IsChipTypeMatch(dl.m_bbchip_type)) return S_CHIP_TYPE_NOT_MATCH;
  const GeneralSetting& setting = dl.m_general_setting;
  if (!setting.ext_id_check) return S_DONE;
  uint32_t id = 0;
  Steps steps;
  steps.Do(S_BROM_CMD_WRITE32_REG_FAIL, [&] { return brom.SetReg_PowerOnDISPMFG(); });
  steps.Do(S_CHIP_TYPE_NOT_MATCH, [&] {
    return brom.BRom_ReadCmd32(setting.ext_id_reg, {&id, 1});
  });
  if (id != setting.ext_id_value) steps.Fail(S_CHIP_TYPE_NOT_MATCH);
  return steps.result();
}

STATUS_E ForceCharge(BRom_Base& brom, const Burnkit_Connect_Arg& arg) {
  const int mode = debugconf::instance().get_int("download.force_charge", arg.force_charge);
  return brom.ForceCharge(mode >= 0 && mode <= 2 ? mode : 0);
}

STATUS_E StartAgent(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg) {
  BOOT_RESULT& found = ft.m_boot_result;
  DA_REPORT& report = ft.m_da_report;
  const STATUS_E result = ft.m_brom->Boot_Burnkit(arg.m_boot_arg, &found);
  report.m_bbchip_type = found.m_bbchip_type;
  std::ranges::copy(found.m_bbchip_name, report.m_bbchip_name);
  report.m_bbchip_hw_ver = found.m_bbchip_hw_ver;
  report.m_bbchip_sw_ver = found.m_bbchip_sw_ver;
  report.m_bbchip_hw_code = found.m_bbchip_hw_code;
  report.m_ext_clock = found.m_ext_clock;
  report.m_brom_ver = found.m_brom_ver;
  report.m_bloader_ver = found.m_bloader_ver;
  report.m_brom_error_code = found.m_brom_error_code;
  report.m_fw_ver_len = found.m_fw_ver_len;
  std::ranges::copy(found.m_fw_ver, report.m_fw_ver);
  if (result != S_DONE) return result;

  ft.m_bbchip_id = ft.m_brom->bbchip_id();
  ft.m_is_connect_with_bootrom = ft.m_brom->brom_ver_valid();
  ft.m_sec_handle.SetSecConfig(ft.m_brom->m_sec_config);
  ft.m_brom.reset();
  return S_DONE;
}

// Somebody else has started the agent, in the chip that the caller's report names.
void TakeChip(const DA_REPORT& report, BURNKIT_API_HANDLE* ft) {
  ft->m_da_report.m_bbchip_type = report.m_bbchip_type;
  ft->m_da_report.m_bbchip_hw_ver = report.m_bbchip_hw_ver;
  ft->m_da_report.m_bbchip_sw_ver = report.m_bbchip_sw_ver;
  ft->m_da_report.m_bbchip_hw_code = report.m_bbchip_hw_code;
  ft->m_da_report.m_ext_clock = report.m_ext_clock;
  ft->m_bbchip_id = BBChipIDMap::Find(report.m_bbchip_hw_code);
  ft->m_bbchip_id.DigitalDie.hw_ver = report.m_bbchip_hw_ver;
}

STATUS_E BeginHandshake(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg) {
  const rwlock_read_sentry lock(arg.m_dl_handle->m_rwlock);
  ft.m_sec_handle.SetAuthHandle(arg.m_boot_arg.m_auth_handle);
  if (ft.m_com->SetTimeout(arg.m_com_ms_read_timeout, arg.m_com_ms_write_timeout) != 0) {
    return S_COM_PORT_SET_TIMEOUT_FAIL;
  }
  return ft.m_da_download_base.emplace().DA_Download_Init(arg, ft.m_da_cmd, &ft.m_da_report);
}

STATUS_E CheckTarget(BURNKIT_API_HANDLE& ft) {
  if (ft.m_da_report.m_bbchip_type == UNKNOWN_BBCHIP_TYPE) return S_UNKNOWN_TARGET_BBCHIP;
  if (ft.m_da_report.m_int_sram_ret != S_DONE) return S_DA_INT_RAM_ERROR;
  return MapStepResult(UpdateDSPVersion(ft.m_da_cmd, &ft.m_bbchip_id), S_BK_GET_DSP_VER_FAIL);
}

// The agent takes commands from here on.
STATUS_E FinishHandshake(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg) {
  DADownloadBase& handshake = *ft.m_da_download_base;
  STATUS_E result = S_DONE;
  {
    const rwlock_read_sentry lock(arg.m_dl_handle->m_rwlock);
    result = handshake.DA_Download_Loop(arg, ft.m_da_cmd, &ft.m_da_report);
  }
  if (result != S_DONE) return result;
  result = CheckTarget(ft);
  if (result != S_DONE) {
    CMD_Finish(ft.m_da_cmd, DISCONNECT_USB_AND_RELEASE_POWERKEY);
    return result;
  }
  handshake.UpdateBmtInfo(ft.m_da_report, arg.m_dl_handle);
  ft.m_da_download_base.reset();
  return S_DONE;
}

// --- In one call

STATUS_E CheckAgents(const DA_HANDLE& agents) {
  const rwlock_read_sentry lock(agents.m_rwlock);
  return agents.IsReady(nullptr, false);
}

STATUS_E BootTarget(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg, bool check_chip) {
  STATUS_E result = check_chip ? CheckChip(*ft.m_brom, *arg.m_dl_handle) : S_DONE;
  if (result == S_DONE) result = ForceCharge(*ft.m_brom, arg);
  if (result != S_DONE) return result;
  ft.m_brom->SetReg_DisableWatchDogTimer();  // without it the agent may still be fast enough
  return StartAgent(ft, arg);
}

STATUS_E Connect(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg, bool check_chip) {
  const BOOT_BURNKIT_ARG& boot_arg = arg.m_boot_arg;
  STATUS_E result = boot_arg.m_da_handle ? CheckAgents(*boot_arg.m_da_handle) : S_DONE;
  if (result == S_DONE && boot_arg.m_da_handle) result = FindBootRom(ft, boot_arg);
  const auto lock = LockAgents(arg);
  if (result == S_DONE && ft.m_brom) result = BootTarget(ft, arg, check_chip);
  if (result == S_DONE) result = BeginHandshake(ft, arg);
  if (result == S_DONE) result = FinishHandshake(ft, arg);
  return result;
}

// --- In stages

STATUS_E ConnectBootRom(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg) {
  const STATUS_E result = FindBootRom(ft, arg.m_boot_arg);
  if (result != S_DONE) return result;
  ft.m_brom->RefineBBChipType();
  BOOT_RESULT& found = ft.m_boot_result;
  found.m_bbchip_type = ft.m_brom->GetBBChipType();
  CopyText(ChipTypeToString(found.m_bbchip_type), found.m_bbchip_name);
  return S_DONE;
}

STATUS_E PrepareTarget(BRom_Base& brom, const Burnkit_Connect_Arg& arg) {
  const STATUS_E result = ForceCharge(brom, arg);
  if (result != S_DONE) return result;
  return MapFailure(brom.SetReg_DisableWatchDogTimer(), S_BROM_SET_WATCHDOG_FAIL);
}

STATUS_E InitAgent(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg, bool check_storage) {
  if (!ft.m_brom) return S_INVALID_ARGUMENTS;
  if (!ft.m_com->IsOpen()) return S_COM_PORT_OPEN_FAIL;
  if (!arg.m_boot_arg.m_da_handle) return S_UNDEFINED_ERROR;
  DA_REPORT& report = ft.m_da_report;
  for (STATUS_E* const storage :
       {&report.m_nor_ret, &report.m_nand_ret, &report.m_emmc_ret, &report.m_sdmmc_ret}) {
    *storage = S_UNDEFINED_ERROR;
  }
  const auto lock = LockAgents(arg);
  STATUS_E result = StartAgent(ft, arg);
  if (result == S_DONE) result = BeginHandshake(ft, arg);
  if (result == S_DONE && check_storage) {
    const rwlock_read_sentry layout_lock(arg.m_dl_handle->m_rwlock);
    result = IsStorageTypeMatch(*arg.m_dl_handle, report);
  }
  if (result != S_DONE) ft.m_da_download_base.reset();
  return result;
}

STATUS_E LoopAgent(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg) {
  if (!ft.m_da_download_base) return S_INVALID_ARGUMENTS;
  const auto lock = LockAgents(arg);
  return FinishHandshake(ft, arg);
}

// A stage that the agent takes part in.
template <class Work>
STATUS_E ExportStage(const Checkpoint& checkpoint, const Burnkit_Connect_Arg* p_arg,
                     BURNKIT_API_HANDLE** p_ft_handle, DA_REPORT* p_result, int* p_stopflag,
                     const Work& work) {
  return ExportOn(checkpoint, p_ft_handle ? *p_ft_handle : nullptr, [&](BURNKIT_API_HANDLE& ft) {
    if (!p_arg || !p_arg->m_dl_handle || !p_result) return STATUS_E{S_INVALID_ARGUMENTS};
    ClearStop(p_stopflag);
    const STATUS_E result = work(ft, *p_arg);
    *p_result = ft.m_da_report;
    return result;
  });
}

// The forms that take one kind of port.
template <class Connect, class... Arguments>
STATUS_E ExportFor(const Checkpoint& checkpoint, const COM_PORT_SETTING& port, Connect connect,
                   Arguments... arguments) {
  return Export(checkpoint, [&] { return connect(&port, arguments...); });
}
COM_PORT_SETTING ByNumber(uint16_t number) { return {COM_PORT_BY_NUMBER, {.m_number = number}}; }
COM_PORT_SETTING ByHandle(BURNKIT_HCOM handle) {
  return {COM_PORT_BY_HANDLE, {.m_handle = handle}};
}
COM_PORT_SETTING ByName(const char* name) { return {COM_PORT_BY_NAME, {.m_name = name}}; }

}  // namespace
}  // namespace burnkit

using namespace burnkit;

STATUS_E Burnkit_Connect_Ex(const COM_PORT_SETTING* p_com_port, const Burnkit_Connect_Arg* p_arg,
                            DA_REPORT* p_result, uint32_t, int* p_stopflag,
                            BURNKIT_API_HANDLE** p_ft_handle, int b_check_chip) {
  return Export(104, [&]() -> STATUS_E {
    if (!p_ft_handle) return S_INVALID_ARGUMENTS;
    *p_ft_handle = nullptr;
    if (!p_result) return S_INVALID_ARGUMENTS;
    std::unique_ptr<BURNKIT_API_HANDLE> ft;
    STATUS_E result = Setup_Connect_Param(p_com_port, p_arg, p_stopflag, &ft);
    if (result != S_DONE) return result;
    if (!p_arg->m_boot_arg.m_da_handle) TakeChip(*p_result, ft.get());
    result = Connect(*ft, *p_arg, b_check_chip != 0);
    *p_result = ft->m_da_report;
    if (result == S_DONE) *p_ft_handle = ft.release();
    return result;
  });
}

STATUS_E Burnkit_Connect(uint16_t com_port, const Burnkit_Connect_Arg* p_arg, DA_REPORT* p_result,
                         uint32_t reserved, int* p_stopflag, BURNKIT_API_HANDLE** p_ft_handle,
                         int b_check_chip) {
  return ExportFor(101, ByNumber(com_port), Burnkit_Connect_Ex, p_arg, p_result, reserved,
                   p_stopflag, p_ft_handle, b_check_chip);
}

STATUS_E Burnkit_Connect_ByhCOM(BURNKIT_HCOM hcom, const Burnkit_Connect_Arg* p_arg,
                                DA_REPORT* p_result, uint32_t reserved, int* p_stopflag,
                                BURNKIT_API_HANDLE** p_ft_handle, int b_check_chip) {
  return ExportFor(102, ByHandle(hcom), Burnkit_Connect_Ex, p_arg, p_result, reserved, p_stopflag,
                   p_ft_handle, b_check_chip);
}

STATUS_E Burnkit_Connect_ByName(const char* name, const Burnkit_Connect_Arg* p_arg,
                                DA_REPORT* p_result, uint32_t reserved, int* p_stopflag,
                                BURNKIT_API_HANDLE** p_ft_handle, int b_check_chip) {
  return ExportFor(103, ByName(name), Burnkit_Connect_Ex, p_arg, p_result, reserved, p_stopflag,
                   p_ft_handle, b_check_chip);
}

STATUS_E Burnkit_Setup_API_Handle(uint32_t, const Burnkit_Connect_Arg* p_arg,
                                  BURNKIT_API_HANDLE** p_ft_handle, int* p_stopflag) {
  return WithoutExceptions([&]() -> STATUS_E {
    if (!p_arg || !p_arg->m_dl_handle || !p_ft_handle) return S_INVALID_ARGUMENTS;
    *p_ft_handle = nullptr;
    ClearStop(p_stopflag);
    const auto com = std::make_shared<com_sentry>(100, 1500);
    *p_ft_handle = MakeConnection(com, *p_arg, p_stopflag).release();
    return S_DONE;
  });
}

STATUS_E Burnkit_Connect_BROM_Ex(const COM_PORT_SETTING* p_com_port,
                                 const Burnkit_Connect_Arg* p_arg, BURNKIT_API_HANDLE** p_ft_handle,
                                 int* p_stopflag, int b_check_chip) {
  return Export(146, [&]() -> STATUS_E {
    if (!p_ft_handle) return S_INVALID_ARGUMENTS;
    *p_ft_handle = nullptr;
    std::unique_ptr<BURNKIT_API_HANDLE> ft;
    STATUS_E result = Setup_Connect_Param(p_com_port, p_arg, p_stopflag, &ft);
    if (result == S_DONE) result = ConnectBootRom(*ft, *p_arg);
    if (result != S_DONE) return result;
    if (b_check_chip) result = CheckChip(*ft->m_brom, *p_arg->m_dl_handle);
    if (result != S_DONE) {
      // The caller may look at the target that was found, but not go on with it.
      ft->m_brom.reset();
      *p_ft_handle = ft.release();
      return result;
    }
    result = PrepareTarget(*ft->m_brom, *p_arg);
    if (result == S_DONE) *p_ft_handle = ft.release();
    return result;
  });
}

STATUS_E Burnkit_Connect_BROM(uint16_t com_port, const Burnkit_Connect_Arg* p_arg,
                              BURNKIT_API_HANDLE** p_ft_handle, int* p_stopflag, int b_check_chip) {
  return ExportFor(145, ByNumber(com_port), Burnkit_Connect_BROM_Ex, p_arg, p_ft_handle, p_stopflag,
                   b_check_chip);
}

STATUS_E Burnkit_Connect_BROM_ByhCOM(BURNKIT_HCOM hcom, const Burnkit_Connect_Arg* p_arg,
                                     BURNKIT_API_HANDLE** p_ft_handle, int* p_stopflag,
                                     int b_check_chip) {
  return ExportFor(147, ByHandle(hcom), Burnkit_Connect_BROM_Ex, p_arg, p_ft_handle, p_stopflag,
                   b_check_chip);
}

STATUS_E Burnkit_Connect_BROM_ByName(const char* name, const Burnkit_Connect_Arg* p_arg,
                                     BURNKIT_API_HANDLE** p_ft_handle, int* p_stopflag,
                                     int b_check_chip) {
  return ExportFor(148, ByName(name), Burnkit_Connect_BROM_Ex, p_arg, p_ft_handle, p_stopflag,
                   b_check_chip);
}

STATUS_E Burnkit_Connect_Download_InitDA(const Burnkit_Connect_Arg* p_arg,
                                         BURNKIT_API_HANDLE** p_ft_handle, DA_REPORT* p_result,
                                         int* p_stopflag, int b_check_storage_type) {
  return ExportStage(150, p_arg, p_ft_handle, p_result, p_stopflag,
                     [&](BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg) {
                       return InitAgent(ft, arg, b_check_storage_type != 0);
                     });
}

STATUS_E Burnkit_Connect_Download_LoopDA(const Burnkit_Connect_Arg* p_arg,
                                         BURNKIT_API_HANDLE** p_ft_handle, DA_REPORT* p_result,
                                         int* p_stopflag) {
  return ExportStage(151, p_arg, p_ft_handle, p_result, p_stopflag, LoopAgent);
}

STATUS_E Burnkit_Connect_Download_DA(const Burnkit_Connect_Arg* p_arg,
                                     BURNKIT_API_HANDLE** p_ft_handle, DA_REPORT* p_result,
                                     int* p_stopflag, int b_check_storage_type) {
  return Export(149, [&] {
    const STATUS_E result = Burnkit_Connect_Download_InitDA(p_arg, p_ft_handle, p_result,
                                                            p_stopflag, b_check_storage_type);
    return result == S_DONE
               ? Burnkit_Connect_Download_LoopDA(p_arg, p_ft_handle, p_result, p_stopflag)
               : result;
  });
}
