// Reading and erasing a connected target's storage.
#include "BurnkitLib/agent/commands.h"
#include "BurnkitLib/api/burnkit_api_handle.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/images/rb_handle.h"
#include "BurnkitLib/storage/storage_checks.h"
#include "burnkit/download.h"

namespace burnkit {
namespace {

STATUS_E ReadBack(BURNKIT_API_HANDLE& ft, RB_HANDLE& list, const Burnkit_Readback_Arg& arg) {
  const DA_REPORT& report = ft.m_da_report;
  Steps steps;
  steps.Do(S_BK_READBACK_FAIL, [&] { return ft.m_sec_handle.onReadbackWillBegin(); });
  steps.Do(S_BK_READBACK_FAIL, [&] { return DetectionResult(arg.m_storage_type, report); });
  if (!steps.ok()) return steps.result();

  if (report.m_nand_ret == S_DONE) {
    const rwlock_write_sentry lock(list.m_rwlock);
    list.m_nand_page_size = report.m_nand_pagesize;
    list.m_nand_spare_size = report.m_nand_sparesize;
  }
  const rwlock_read_sentry lock(list.m_rwlock);
  steps.Do(S_BK_READBACK_FAIL, [&] { return list.IsReady(nullptr); });
  for (const RB_ENTRY& entry : list.m_rb_list) {
    if (!entry.m_enable) continue;
    if (arg.m_storage_type == HW_STORAGE_EMMC) {
      steps.Do(S_BK_READBACK_FAIL,
               [&] { return CMD_SDMMC_SwitchPartition(ft.m_da_cmd, entry.m_readback_part); });
    }
    steps.Do(S_BK_READBACK_FAIL, [&] { return CMD_ReadBack(ft.m_da_cmd, list, entry, arg); });
  }
  return steps.result();
}

// Some parts that an eMMC may lack.
bool IsMissing(const DA_REPORT& report, uint32_t part) {
  return (part == EMMC_PART_BOOT1 && report.m_emmc_boot1_size == 0) ||
         (part == EMMC_PART_BOOT2 && report.m_emmc_boot2_size == 0) ||
         (part == EMMC_PART_RPMB && report.m_emmc_rpmb_size == 0) ||
         (part == EMMC_PART_USER && report.m_emmc_ua_size == 0);
}

STATUS_E Format(BURNKIT_API_HANDLE& ft, const Burnkit_Format_Arg& arg,
                FormatStatisticsReport_T* report) {
  const bool is_emmc = arg.m_storage_type == HW_STORAGE_EMMC;
  Steps steps;
  steps.Do(S_BK_FORMAT_FAIL, [&] { return ft.m_sec_handle.onFormatWillBegin(); });
  steps.Do(S_BK_FORMAT_FAIL, [&] { return DetectionResult(arg.m_storage_type, ft.m_da_report); });
  if (!steps.ok() || (is_emmc && IsMissing(ft.m_da_report, arg.m_part_id))) return steps.result();
  if (is_emmc) {
    steps.Do(S_BK_FORMAT_FAIL,
             [&] { return CMD_SDMMC_SwitchPartition(ft.m_da_cmd, arg.m_part_id); });
  }
  // Only for the log, before and after.
  const bool has_bad_blocks = arg.m_storage_type != HW_STORAGE_NOR;
  if (steps.ok() && has_bad_blocks) CMD_ReadBMT(ft.m_da_cmd, ft.m_da_report);
  steps.Do(S_BK_FORMAT_FAIL, [&] { return CMD_FormatFlash(ft.m_da_cmd, arg, report); });
  if (steps.ok() && has_bad_blocks) CMD_ReadBMT(ft.m_da_cmd, ft.m_da_report);
  return steps.result();
}

}  // namespace
}  // namespace burnkit

using namespace burnkit;

STATUS_E Burnkit_Readback(BURNKIT_API_HANDLE* ft_handle, const Burnkit_Readback_Arg* p_rb_arg,
                          Burnkit_Readback_Result* p_rb_result) {
  return ExportOn(122, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (!p_rb_arg || !p_rb_arg->m_rb_handle || !p_rb_result) return S_INVALID_ARGUMENTS;
    return ReadBack(ft, *p_rb_arg->m_rb_handle, *p_rb_arg);
  });
}

STATUS_E Burnkit_Format(BURNKIT_API_HANDLE* ft_handle, const Burnkit_Format_Arg* p_fmt_arg,
                        FormatStatisticsReport_T* p_fmt_result) {
  return ExportOn(123, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (!p_fmt_arg || !p_fmt_result) return S_INVALID_ARGUMENTS;
    *p_fmt_result = {};
    return Format(ft, *p_fmt_arg, p_fmt_result);
  });
}
