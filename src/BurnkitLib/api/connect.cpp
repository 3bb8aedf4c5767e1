// Connecting to a target in one call.
#include <algorithm>

#include "BurnkitLib/api/connect_steps.h"
#include "BurnkitLib/host/debugconf.h"

namespace burnkit {
namespace {

// Somebody else has started the agent, in the chip that the caller's report names.
void TakeChip(const DA_REPORT& known, BURNKIT_API_HANDLE* ft) {
  DA_REPORT& report = ft->m_da_report;
  report.m_bbchip_type = known.m_bbchip_type;
  std::copy_n(known.m_bbchip_name, sizeof(known.m_bbchip_name) - 1, report.m_bbchip_name);
  report.m_bbchip_hw_ver = known.m_bbchip_hw_ver;
  report.m_bbchip_sw_ver = known.m_bbchip_sw_ver;
  report.m_bbchip_hw_code = known.m_bbchip_hw_code;
  report.m_ext_clock = known.m_ext_clock;
  report.m_brom_ver = known.m_brom_ver;
  report.m_bloader_ver = known.m_bloader_ver;
  ft->m_bbchip_id = BBChipIDMap::Find(known.m_bbchip_hw_code);
  ft->m_bbchip_id.DigitalDie.hw_ver = known.m_bbchip_hw_ver;
}

STATUS_E ForceCharge(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg) {
  constexpr const char* kModes[] = {"off", "on", "auto"};
  uint32_t mode = debugconf::instance().get_int("download.force_charge", arg.force_charge);
  if (mode >= std::size(kModes)) mode = 0;
  FuncTrace(TraceKind::kError).Print("(%p): force charge %s!!", &ft, kModes[mode]);
  return mode == 0 ? S_DONE : Traced(ft, "ForceCharge", ft.m_brom->ForceCharge(mode));
}

STATUS_E BootTarget(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg, bool check_chip) {
  STATUS_E result = check_chip ? CheckChipType(ft, *arg.m_dl_handle) : S_DONE;
  if (result == S_DONE && check_chip) result = CheckExtId(ft, *arg.m_dl_handle);
  if (result == S_DONE) result = ForceCharge(ft, arg);
  if (result != S_DONE) return result;
  ft.m_brom->SetReg_DisableWatchDogTimer();  // without it the agent may still be fast enough
  BOOT_RESULT found = ft.m_boot_result;      // the rest is in the report alone
  return StartAgent(ft, arg.m_boot_arg, &found);
}

STATUS_E Burnkit_Connect_Internal(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg) {
  STATUS_E result = Burnkit_Pre_Connect_Internal(ft, arg);
  if (result != S_DONE) return result;
  DADownloadBase handshake;
  result = handshake.DA_Download_Init(ft.m_da_cmd, &ft.m_da_report);
  if (result == S_DONE) result = handshake.DA_Download_Loop(arg, ft.m_da_cmd, &ft.m_da_report);
  if (result != S_DONE) return Traced(ft, "SyncWithDA()", result);
  return Burnkit_Post_Connect_Internal(ft, arg, handshake);
}

STATUS_E Connect(BURNKIT_API_HANDLE& ft, const Burnkit_Connect_Arg& arg, bool check_chip) {
  const DA_HANDLE* const agents = arg.m_boot_arg.m_da_handle;
  if (!agents) return Burnkit_Connect_Internal(ft, arg);
  STATUS_E result = CheckAgents(ft, *agents);
  if (result == S_DONE) result = FindBootRom("Burnkit_Connect_Ex", ft, arg.m_boot_arg);
  if (result != S_DONE) return result;
  const auto lock = LockAgents(arg);
  result = BootTarget(ft, arg, check_chip);
  return result == S_DONE ? Burnkit_Connect_Internal(ft, arg) : result;
}

}  // namespace
}  // namespace burnkit

using namespace burnkit;

STATUS_E Burnkit_Connect_Ex(const COM_PORT_SETTING* p_com_port, const Burnkit_Connect_Arg* p_arg,
                            DA_REPORT* p_result, uint32_t, int* p_stopflag,
                            BURNKIT_API_HANDLE** p_ft_handle, int b_check_chip) {
  return Export(104, [&]() -> STATUS_E {
    if (!p_result) {
      if (p_ft_handle) *p_ft_handle = nullptr;
      FuncTrace(TraceKind::kError).Print("invalid arguments! p_result is NULL");
      return S_INVALID_ARGUMENTS;
    }
    std::unique_ptr<BURNKIT_API_HANDLE> ft;
    STATUS_E result = Setup_Connect_Param(p_com_port, p_arg, p_ft_handle, p_stopflag, &ft);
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
    if (!p_arg || !p_arg->m_dl_handle || !p_ft_handle) {
      FuncTrace(TraceKind::kError)
          .Print("invalid arguments! p_arg(%p), p_ft_handle(%p).", p_arg, p_ft_handle);
      return S_INVALID_ARGUMENTS;
    }
    *p_ft_handle = nullptr;
    auto ft = MakeConnection(*p_arg, p_stopflag);
    ft->Bind(*p_arg->m_dl_handle);
    *p_ft_handle = ft.release();
    return S_DONE;
  });
}
