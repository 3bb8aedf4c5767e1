// Reading and erasing a connected target's storage.
#include "BurnkitLib/agent/commands.h"
#include "BurnkitLib/agent/readback.h"
#include "BurnkitLib/api/burnkit_api_handle.h"
#include "BurnkitLib/api/command_result.h"
#include "BurnkitLib/storage/storage_checks.h"
#include "CommonUtility/stop_word.h"
#include "burnkit/download.h"

namespace burnkit {
namespace {

STATUS_E CheckDetection(uint32_t storage_type, const DA_REPORT& report, STATUS_E code) {
  constexpr const char* kNames[] = {"NOR", "NAND", "EMMC", "SDMMC"};
  if (storage_type >= std::size(kNames)) return S_DONE;  // agents tell of no other
  const STATUS_E result = DetectionResult(storage_type, report);
  if (result != S_DONE) {
    FuncTrace(TraceKind::kError).Print("%s flash detection failure! ", kNames[storage_type]);
  }
  return MapStepResult(result, code);
}

STATUS_E SwitchPartition(DA_cmd& da, uint32_t part, STATUS_E code) {
  return CommandResult("da_cmd.CMD_SDMMC_SwitchPartition()", CMD_SDMMC_SwitchPartition(da, part),
                       code);
}

STATUS_E ReadEntry(DA_cmd& da, const RB_HANDLE& list, const RB_ENTRY& entry,
                   const Burnkit_Readback_Arg& arg) {
  constexpr STATUS_E kFailed = S_BK_READBACK_FAIL;
  if (arg.m_storage_type > HW_STORAGE_SDMMC) {
    FuncTrace(TraceKind::kError).Print("Unsupported flash type (0x%x)", arg.m_storage_type);
    return S_UNSUPPORTED_OPERATION;
  }
  if (arg.m_storage_type == HW_STORAGE_NAND) {
    return CommandResult("da_cmd.CMD_NAND_ReadBack()", CMD_NAND_ReadBack(da, list, entry, arg),
                         kFailed);
  }
  if (arg.m_storage_type == HW_STORAGE_EMMC) {
    const STATUS_E result = SwitchPartition(da, entry.m_readback_part, kFailed);
    if (result != S_DONE) return result;
  }
  return CommandResult("da_cmd.CMD_ReadBack()", CMD_ReadBack(da, list, entry, arg), kFailed);
}

STATUS_E Burnkit_Readback_Internal(BURNKIT_API_HANDLE& ft, const Burnkit_Readback_Arg& arg) {
  const DA_REPORT& report = ft.m_da_report;
  STATUS_E result = MapStepResult(ft.m_sec_handle.onReadbackWillBegin(), S_BK_READBACK_FAIL);
  if (result == S_DONE) result = CheckDetection(arg.m_storage_type, report, S_BK_READBACK_FAIL);
  if (result != S_DONE) return result;

  RB_HANDLE& list = *arg.m_rb_handle;
  if (report.m_nand_ret == S_DONE) {
    const rwlock_write_sentry lock(list.m_rwlock);
    list.m_nand_page_size = report.m_nand_pagesize;
    list.m_nand_spare_size = report.m_nand_sparesize;
  }
  const rwlock_read_sentry lock(list.m_rwlock);
  result = list.IsReady(nullptr);
  if (result != S_DONE) {
    FuncTrace(TraceKind::kError)
        .Print("p_rb_arg->m_rb_handle(%p) is not ready to readback! ", &list);
  }
  for (const RB_ENTRY& entry : list.m_rb_list) {
    if (result == S_DONE && entry.m_enable) result = ReadEntry(ft.m_da_cmd, list, entry, arg);
  }
  if (result == S_DONE) FuncTrace().Print("OK.");
  return result;
}

// Some parts that an eMMC may lack.
bool IsMissing(const DA_REPORT& report, uint32_t part) {
  return (part == EMMC_PART_BOOT1 && report.m_emmc_boot1_size == 0) ||
         (part == EMMC_PART_BOOT2 && report.m_emmc_boot2_size == 0) ||
         (part == EMMC_PART_RPMB && report.m_emmc_rpmb_size == 0) ||
         (part == EMMC_PART_USER && report.m_emmc_ua_size == 0);
}

void TraceBadBlocks(BURNKIT_API_HANDLE& ft, uint32_t storage_type) {
  if (storage_type != HW_STORAGE_NOR) TraceBMT(ft.m_da_cmd, ft.m_da_report);
}

STATUS_E Burnkit_Format_Internal(BURNKIT_API_HANDLE& ft, const Burnkit_Format_Arg& arg,
                                 FormatStatisticsReport_T* statistics) {
  constexpr STATUS_E kFailed = S_BK_FORMAT_FAIL;
  STATUS_E result = MapStepResult(ft.m_sec_handle.onFormatWillBegin(), kFailed);
  if (result == S_DONE) result = CheckDetection(arg.m_storage_type, ft.m_da_report, kFailed);
  if (result == S_DONE && arg.m_storage_type == HW_STORAGE_EMMC) {
    if (IsMissing(ft.m_da_report, arg.m_part_id)) {
      FuncTrace(TraceKind::kWarning).Print("format_part_id: %u not exist.", arg.m_part_id);
      *statistics = {};
      return S_DONE;
    }
    result = SwitchPartition(ft.m_da_cmd, arg.m_part_id, kFailed);
  }
  if (result != S_DONE) return result;

  TraceBadBlocks(ft, arg.m_storage_type);
  result = CommandResult("da_cmd.CMD_FormatFlash()", CMD_FormatFlash(ft.m_da_cmd, arg, statistics),
                         kFailed);
  if (result != S_DONE) return result;
  TraceBadBlocks(ft, arg.m_storage_type);
  if (HoldsStop(ft.m_da_cmd.stopflag())) return S_STOP;
  FuncTrace().Print("OK.");
  return S_DONE;
}

}  // namespace
}  // namespace burnkit

using namespace burnkit;

STATUS_E Burnkit_Readback(BURNKIT_API_HANDLE* ft_handle, const Burnkit_Readback_Arg* p_rb_arg,
                          Burnkit_Readback_Result* p_rb_result) {
  return ExportOn(122, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (!p_rb_arg || !p_rb_arg->m_rb_handle || !p_rb_result) return S_INVALID_ARGUMENTS;
    return Burnkit_Readback_Internal(ft, *p_rb_arg);
  });
}

STATUS_E Burnkit_Format(BURNKIT_API_HANDLE* ft_handle, const Burnkit_Format_Arg* p_fmt_arg,
                        FormatStatisticsReport_T* p_fmt_result) {
  return ExportOn(123, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (!p_fmt_arg || !p_fmt_result) return S_INVALID_ARGUMENTS;
    return Burnkit_Format_Internal(ft, *p_fmt_arg, p_fmt_result);
  });
}
