// Connecting to a target in stages: its boot ROM, then the agent in one call or two.
#include "BurnkitLib/api/connect_steps.h"
#include "BurnkitLib/bootrom/supported_modem.h"
#include "BurnkitLib/host/copy_text.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/storage/storage_checks.h"
#include "CommonUtility/stop_word.h"

namespace burnkit {
namespace {

STATUS_E ConnectBootRom(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg) {
  STATUS_E result = FindBootRom("Burnkit_Connect_BROM_Ex", ft, arg.m_boot_arg);
  if (result == S_DONE) result = Traced(ft, "RefineBBChipType()", ft.m_brom->RefineBBChipType());
  if (result != S_DONE) return result;
  BOOT_RESULT& found = ft.m_boot_result;
  found.m_bbchip_type = ft.m_brom->GetBBChipType();
  CopyText(ChipTypeToString(found.m_bbchip_type), found.m_bbchip_name);
  return S_DONE;
}

// Both checks are made, so that the log tells all that differs.
STATUS_E CheckChip(BURNKIT_API_HANDLE& ft, const DL_HANDLE& dl) {
  const STATUS_E type = CheckChipType(ft, dl);
  const STATUS_E id = CheckExtId(ft, dl);
  return id != S_DONE ? id : type;
}

STATUS_E PrepareTarget(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg) {
  STATUS_E result = Traced(ft, "ForceCharge", ft.m_brom->ForceCharge(arg.force_charge));
  if (result != S_DONE) return result;
  result = Burnkit_GetSupportModemInternal(*ft.m_brom, &ft.m_modem_type);
  if (result == S_STOP) return result;
  if (result != S_DONE) FuncTrace(TraceKind::kWarning).Print("Get support Modem fail: %d", result);
  result = MapFailure(ft.m_brom->SetReg_DisableWatchDogTimer(), S_BROM_SET_WATCHDOG_FAIL);
  if (result == S_DONE) return S_DONE;
  FuncTrace(TraceKind::kError)
      .Print("disable watch dog fail,%s(%d)", StatusToString(result), result);
  return result;
}

STATUS_E pre_download_da(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg) {
  if (!ft.m_brom) {
    FuncTrace(TraceKind::kError).Print(" invalid arguments! p_brom_base(%p).", ft.m_brom.get());
    return S_INVALID_ARGUMENTS;
  }
  if (!ft.m_com->IsOpen()) return S_COM_PORT_OPEN_FAIL;
  const DA_HANDLE* const agents = arg.m_boot_arg.m_da_handle;
  STATUS_E result = agents ? CheckAgents(ft, *agents) : S_DONE;
  if (result == S_DONE && agents) result = StartAgent(ft, arg.m_boot_arg, &ft.m_boot_result);
  if (result == S_DONE) result = Burnkit_Pre_Connect_Internal(ft, arg);
  return result == S_DONE && !agents ? S_UNDEFINED_ERROR : result;
}

STATUS_E InitDA(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg, bool check_storage) {
  DADownloadBase handshake;
  STATUS_E result = pre_download_da(ft, arg);
  if (result == S_DONE) result = handshake.DA_Download_Init(ft.m_da_cmd, &ft.m_da_report);
  if (result == S_DONE && check_storage) {
    const rwlock_read_sentry lock(arg.m_dl_handle->m_rwlock);
    result = IsStorageTypeMatch(*arg.m_dl_handle, ft.m_da_report);
  }
  if (result != S_DONE) return Traced(ft, "Burnkit_Connect_Download_InitDA()", result);
  ft.m_da_download_base = handshake;
  UpdateStorageTypes(ft, arg);
  return S_DONE;
}

STATUS_E LoopDA(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg) {
  if (!ft.m_da_download_base) {
    FuncTrace(TraceKind::kError).Print(" invalid arguments! p_da_download_base(0x00000000).");
    return S_INVALID_ARGUMENTS;
  }
  const auto lock = LockAgents(arg);
  STATUS_E result = ft.m_da_download_base->DA_Download_Loop(arg, ft.m_da_cmd, &ft.m_da_report);
  if (result == S_DONE) result = Burnkit_Post_Connect_Internal(ft, arg, *ft.m_da_download_base);
  if (result == S_DONE) ft.m_da_download_base.reset();
  return Traced(ft, "Burnkit_Connect_Download_LoopDA()", result);
}

// A stage that the agent takes part in.
template <class Work>
STATUS_E ExportStage(const Checkpoint& checkpoint, const Burnkit_Connect_Arg* p_arg,
                     BURNKIT_API_HANDLE** p_ft_handle, DA_REPORT* p_result, int* p_stopflag,
                     const Work& work) {
  return ExportOn(checkpoint, p_ft_handle ? *p_ft_handle : nullptr, [&](BURNKIT_API_HANDLE& ft) {
    if (!p_arg || !p_arg->m_dl_handle || !p_result) return STATUS_E{S_INVALID_ARGUMENTS};
    ClearStopWord(p_stopflag);
    const STATUS_E result = work(ft, *p_arg);
    *p_result = ft.m_da_report;
    return result;
  });
}

}  // namespace
}  // namespace burnkit

using namespace burnkit;

STATUS_E Burnkit_Connect_BROM_Ex(const COM_PORT_SETTING* p_com_port,
                                 const Burnkit_Connect_Arg* p_arg, BURNKIT_API_HANDLE** p_ft_handle,
                                 int* p_stopflag, int b_check_chip) {
  return Export(146, [&]() -> STATUS_E {
    std::unique_ptr<BURNKIT_API_HANDLE> ft;
    STATUS_E result = Setup_Connect_Param(p_com_port, p_arg, p_ft_handle, p_stopflag, &ft);
    if (result == S_DONE) result = ConnectBootRom(*ft, *p_arg);
    if (result != S_DONE) return result;
    if (b_check_chip) result = CheckChip(*ft, *p_arg->m_dl_handle);
    if (result == S_STOP) return result;
    if (result != S_DONE) {
      VelkTrace(TraceKind::kError)
          .Print("Burnkit_Connect_BROM_Ex() fail, error %s(%d)", StatusToString(result), result);
      // The caller may look at the target that was found, but not go on with it: no agent will run.
      ft->m_brom.reset();
      ft->m_bDisableFinishCMD = true;
      *p_ft_handle = ft.release();
      return result;
    }
    result = PrepareTarget(*ft, *p_arg);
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
                       return InitDA(ft, arg, b_check_storage_type != 0);
                     });
}

STATUS_E Burnkit_Connect_Download_LoopDA(const Burnkit_Connect_Arg* p_arg,
                                         BURNKIT_API_HANDLE** p_ft_handle, DA_REPORT* p_result,
                                         int* p_stopflag) {
  return ExportStage(151, p_arg, p_ft_handle, p_result, p_stopflag, LoopDA);
}

STATUS_E Burnkit_Connect_Download_DA(const Burnkit_Connect_Arg* p_arg,
                                     BURNKIT_API_HANDLE** p_ft_handle, DA_REPORT* p_result,
                                     int* p_stopflag, int b_check_storage_type) {
  return Export(149, [&] {
    const STATUS_E result = Burnkit_Connect_Download_InitDA(p_arg, p_ft_handle, p_result,
                                                            p_stopflag, b_check_storage_type);
    if (result != S_DONE) return result;
    // Without the stop word, so that a request between the halves isn't wiped out.
    return Burnkit_Connect_Download_LoopDA(p_arg, p_ft_handle, p_result, nullptr);
  });
}
