// What a running agent is asked and told beside images.
#include "BurnkitLib/agent/queries.h"
#include "BurnkitLib/agent/secure_area.h"
#include "BurnkitLib/api/burnkit_api_handle.h"
#include "BurnkitLib/api/command_result.h"
#include "BurnkitLib/host/chip_types.h"

using namespace burnkit;

namespace {

constexpr uint32_t kChipWithoutBatteryCheck = QX2610;

// For the exports whose one argument must not be null.
template <class Record, class Work>
STATUS_E ExportWith(const Checkpoint& checkpoint, BURNKIT_API_HANDLE* ft_handle, Record* record,
                    const Work& work) {
  return ExportOn(checkpoint, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (record) return work(ft);
    FuncTrace(TraceKind::kError, checkpoint.where).Print("invalid arguments!");
    return S_INVALID_ARGUMENTS;
  });
}

void TellWhatIsBlank(STATUS_E result, bool has_downloaded) {
  const FuncTrace error(TraceKind::kError);
  if ((result == S_DA_BLANK_FLASH || result == S_DA_CODE_AREA_IS_BLANK) && !has_downloaded) {
    error.Print("CODE AREA is blank, please download DL_HANDLE! ");
  }
  if (result == S_DA_BLANK_FLASH || result == S_DA_SEC_RO_AREA_IS_BLANK) {
    error.Print("SEC_RO area is blank, please download SECURE_RO! ");
  }
}

}  // namespace

STATUS_E Burnkit_GetDLHandle(BURNKIT_API_HANDLE* ft_handle, DL_HANDLE** p_dl_handle) {
  return ExportWith(129, ft_handle, p_dl_handle, [&](BURNKIT_API_HANDLE& ft) {
    *p_dl_handle = ft.m_dl_handle.lock().get();
    return S_DONE;
  });
}

STATUS_E Burnkit_GetProjectId(BURNKIT_API_HANDLE* ft_handle, char* output_buf,
                              uint32_t output_buf_len) {
  return ExportOn(127, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    using Id = std::span<char, MAX_ROM_PROJECT_ID_LENGTH>;
    if (!output_buf) return S_BUF_IS_NULL;
    if (output_buf_len < Id::extent) {
      FuncTrace(TraceKind::kError)
          .Print("invalid arguments! MAX_ROM_PROJECT_ID_LENGTH(%zu) > output_buf_len(%u). ",
                 Id::extent, output_buf_len);
      return S_BUF_SIZE_TOO_SMALL;
    }
    return CommandResult("da_cmd.CMD_GetProjectId()",
                         CMD_GetProjectId(ft.m_da_cmd, Id(output_buf, Id::extent)),
                         S_BK_GET_PROJECT_ID_FAIL);
  });
}

STATUS_E Burnkit_GetIMEI_PID_SWV_Info(BURNKIT_API_HANDLE* ft_handle,
                                      Burnkit_ProductInfo* pProductInfo) {
  return ExportWith(144, ft_handle, pProductInfo, [&](BURNKIT_API_HANDLE& ft) {
    return CMD_Read_IMEI_PID_SWV_Info(ft.m_da_cmd, pProductInfo);
  });
}

STATUS_E Burnkit_Check_Battery(BURNKIT_API_HANDLE* ft_handle, const void*,
                               Burnkit_Battery_Result* p_bat_result) {
  return ExportWith(152, ft_handle, p_bat_result, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (ft.m_boot_result.m_bbchip_type == kChipWithoutBatteryCheck) {
      FuncTrace(TraceKind::kError)
          .Print("BBChip(%s) is NOT supported to check battery!",
                 BBChipTypeToName(kChipWithoutBatteryCheck));
      return S_UNSUPPORTED_OPERATION;
    }
    const STATUS_E result = CMD_CheckBatteryInfo(ft.m_da_cmd, &p_bat_result->m_voltage);
    if (result == S_DONE) FuncTrace().Print("Battery: voltage(%u)mv.", p_bat_result->m_voltage);
    return result;
  });
}

STATUS_E Burnkit_ReadFlashInfo(BURNKIT_API_HANDLE* ft_handle,
                               Burnkit_FlashStatus_Result* p_flash_status_result) {
  return ExportWith(153, ft_handle, p_flash_status_result, [&](BURNKIT_API_HANDLE& ft) {
    return ReadFlashInfo(ft.m_da_cmd, ft.m_target_storage_type, p_flash_status_result);
  });
}

STATUS_E Burnkit_WriteCustFlashInfo(BURNKIT_API_HANDLE* ft_handle,
                                    const Burnkit_CustFlashInfo* p_dl_cust_info_arg) {
  return ExportWith(154, ft_handle, p_dl_cust_info_arg, [&](BURNKIT_API_HANDLE& ft) {
    return WriteCustFlashInfo(ft.m_da_cmd, ft.m_target_storage_type, *p_dl_cust_info_arg);
  });
}

STATUS_E Burnkit_DisableEMMCHWResetPin(BURNKIT_API_HANDLE* ft_handle) {
  return ExportOn(160, ft_handle, [](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (!ft.m_dl_handle.expired()) return CMD_SDMMC_Reset_Disable(ft.m_da_cmd);
    FuncTrace(TraceKind::kError).Print("invalid arguments => dl_handle is NULL");
    return 1;
  });
}

STATUS_E Burnkit_UpdateConfig(BURNKIT_API_HANDLE* ft_handle, const Burnkit_Config* p_ft_cfg) {
  return ExportWith(126, ft_handle, p_ft_cfg, [&](BURNKIT_API_HANDLE& ft) {
    return CommandResult("da_cmd.CMD_UpdateBurnkitCfg()",
                         CMD_UpdateBurnkitCfg(ft.m_da_cmd, p_ft_cfg->m_bit_ctrl),
                         S_BK_BKCFG_UPDATE_FAIL);
  });
}

STATUS_E Burnkit_PostProcess(BURNKIT_API_HANDLE* ft_handle, const Burnkit_PostProcess_Arg* p_arg) {
  return ExportWith(115, ft_handle, p_arg, [&](BURNKIT_API_HANDLE& ft) {
    const STATUS_E result = CommandResult(
        "da_cmd.CMD_PostProcess()", CMD_PostProcess(ft.m_da_cmd, *p_arg), S_BK_POST_PROCESS_FAIL);
    TellWhatIsBlank(result, ft.m_download_done);
    return result;
  });
}
