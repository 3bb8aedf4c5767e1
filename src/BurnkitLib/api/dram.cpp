// The target's DRAM, for callers who bring it up themselves.
#include "burnkit/dram.h"

#include "BurnkitLib/agent/enable_dram.h"
#include "BurnkitLib/api/burnkit_api_handle.h"
#include "BurnkitLib/api/command_result.h"
#include "BurnkitLib/api/handle_export.h"
#include "BurnkitLib/emi/dram_config_file.h"

using namespace burnkit;

STATUS_E DL_GetDRAMSetting(DL_HANDLE* handle, DRAM_SETTING* setting, DA_REPORT* report) {
  return Query(219, handle, [&](const DL_HANDLE& dl) -> STATUS_E {
    if (!setting || !report) return S_INVALID_ARGUMENTS;
    std::optional<EMISetting> emi = CreateEMISetting(dl, *report);
    return emi ? emi->GetDramEMISetting(setting) : S_DL_GET_DRAM_SETTING_FAIL;
  });
}

STATUS_E Burnkit_EnableDRAM(BURNKIT_API_HANDLE* ft_handle, DRAMSettingRecord setting) {
  return ExportOn(118, ft_handle, [&](BURNKIT_API_HANDLE& ft) {
    DA_REPORT& report = ft.m_da_report;
    const STATUS_E result = CommandResult(
        "H/W detection failure! EXT_DRAM detection",
        CMD_EnableDRAM(ft.m_da_cmd, setting.m_dram_setting, &report), S_BK_ENABLE_DRAM_FAIL);
    if (result == S_DONE && setting.m_p_result) {
      *setting.m_p_result = {report.m_ext_ram_ret, report.m_ext_ram_type,
                             report.m_ext_ram_chip_select, report.m_ext_ram_size};
    }
    return result;
  });
}

STATUS_E Burnkit_LoadConfigFile(ExternalMemorySetting* setting, const char* path) {
  return WithoutExceptions([&] {
    const STATUS_E result =
        setting && path ? LoadDramConfigFile(path, setting) : S_INVALID_ARGUMENTS;
    VelkTrace(TraceKind::kDebug)
        .Print(result == S_DONE ? "LoadConfigFile() is done" : "LoadConfigFile() failed");
    return result;
  });
}
