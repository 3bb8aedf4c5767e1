// The small questions and settings that share one message. Its operation code tells them apart.
#include "velk/utility.h"

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <string_view>

#include "CommonUtility/library_info.h"
#include "ModemVELK/Platform/Connection/control_buffer.h"
#include "VelkHandle/exchange.h"
#include "VelkHandle/handle_table.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/utility.h"
#include "messages/modem/utility.h"

namespace {

constexpr ConfirmRoute kRoutes[] = {{modem_id::FT_UTILITY_COMMAND_CNF, "FtTaskUtilCmd_Cnf", "type",
                                     sizeof(modem::FT_UTILITY_COMMAND_CNF)}};

using modem_id::FT_UTILITY_COMMAND_REQ;
constexpr SupportRow kSupport[] = {
    {"VELK_QueryIfFunctionSupportedByTarget", FT_UTILITY_COMMAND_REQ,
     FT_UTILCMD_CHECK_IF_FUNC_EXIST},
    {"VELK_EnableWatchDogTimer", FT_UTILITY_COMMAND_REQ, FT_UTILCMD_ENABLE_WATCHDOG_TIMER},
    {"VELK_QueryIfTargetSupportAcoustic16level", FT_UTILITY_COMMAND_REQ,
     FT_UTILCMD_CHECK_IF_ACOUSTIC16_SUPPORT},
    {"VELK_QueryIfTargetSupportAudioParam45Tap", FT_UTILITY_COMMAND_REQ,
     FT_UTILCMD_CHECK_IF_AUDIOPARAM45_SUPPORT},
    {"VELK_QueryIfTargetIsLowCostSingleBankFlash", FT_UTILITY_COMMAND_REQ,
     FT_UTILCMD_CHECK_IF_LOW_COST_SINGLE_BANK_FLASH},
    {"VELK_QueryPMICID", FT_UTILITY_COMMAND_REQ, FT_UTILCMD_QUERY_PMIC_ID},
    {"VELK_SetLEDLightLevel", FT_UTILITY_COMMAND_REQ, FT_UTILCMD_LED_LIGHT_LEVEL},
    {"VELK_SetVibratorOnOff", FT_UTILITY_COMMAND_REQ, FT_UTILCMD_VIBRATOR_ONOFF},
    {"VELK_QueryLocalTime", FT_UTILITY_COMMAND_REQ, FT_UTILCMD_QUERY_LOCAL_TIME},
    {"VELK_QueryIfTargetSupportWifiALC", FT_UTILITY_COMMAND_REQ,
     FT_UTILCMD_CHECK_IF_WIFI_ALC_SUPPORT},
    {"VELK_QueryITC_PCL", FT_UTILITY_COMMAND_REQ, FT_UTILCMD_RF_ITC_PCL},
    {"VELK_QueryIfTargetSupportDRC", FT_UTILITY_COMMAND_REQ, FT_UTILCMD_CHECK_IF_DRC_SUPPORT},
    {"VELK_QueryIfBTPowerOn", FT_UTILITY_COMMAND_REQ, FT_UTILCMD_CHECK_IF_BT_POWERON},
    {"VELK_SetMainSubLCDLightLevel", FT_UTILITY_COMMAND_REQ, FT_UTILCMD_MAIN_SUB_LCD_LIGHT_LEVEL},
    {"VELK_Check_ULC_support", FT_UTILITY_COMMAND_REQ, FT_UTILCMD_CHECK_IF_ULC_FAT_SUPPORT},
    {"VELK_Check_SmartPhoneModem_support", FT_UTILITY_COMMAND_REQ,
     FT_UTILCMD_CHECK_IF_SMART_PHONE_MODEM_SUPPORT},
    {"VELK_Util_CheckTargetRequiredVersion", FT_UTILITY_COMMAND_REQ,
     FT_UTILCMD_CHECK_TARGET_VELK_REQUIRED_VERS},
    {"VELK_Util_SetTargetAssertCheckParas", FT_UTILITY_COMMAND_REQ,
     FT_UTILCMD_SET_TARGET_CHECK_PARAS},
    {"VELK_Util_CheckIfTargetNVSecOn", FT_UTILITY_COMMAND_REQ,
     FT_UTILCMD_CHECK_IF_TARGET_NV_SEC_ON},
    {"VELK_Util_RebootToNormalMode", FT_UTILITY_COMMAND_REQ, FT_UTILCMD_REBOOT_TO_NORMAL_MODE},
    {"VELK_Util_SetAntennaPathToBT", FT_UTILITY_COMMAND_REQ, FT_UTILCMD_SET_ANTENNA_PATH_TO_BT},
    {"VELK_Util_SetAntennaPathToWiFi", FT_UTILITY_COMMAND_REQ, FT_UTILCMD_SET_ANTENNA_PATH_TO_WIFI},
    {"VELK_Util_QueryTargetOptionInfo", FT_UTILITY_COMMAND_REQ,
     FT_UTILCMD_QUERY_TARGET_OPTION_INFO},
    {"VELK_Util_QueryTargetLimitedStateIndicator", FT_UTILITY_COMMAND_REQ,
     FT_UTILCMD_QUERY_LIMITED_STATE},
    {"VELK_Util_QueryVpaVoltageList", FT_UTILITY_COMMAND_REQ, FT_UTILCMD_QUERY_VPA_VOLTAGE_LIST},
    {"VELK_Util_QueryDriveAvailableForFileSize", FT_UTILITY_COMMAND_REQ,
     FT_UTILCMD_QUERY_DRIVE_AVAILABLE_FOR_FILE_SIZE},
    {"VELK_Util_QueryMaxControlBuffer", FT_UTILITY_COMMAND_REQ,
     FT_UTILCMD_QUERY_MAX_CTRL_BUFFER_SIZE},
    {"VELK_Util_QueryAdcModuleSupport", FT_UTILITY_COMMAND_REQ,
     FT_UTILCMD_QUERY_ADC_MODULE_SUPPORT},
    {"VELK_Util_QueryRtcModuleSupport", FT_UTILITY_COMMAND_REQ,
     FT_UTILCMD_QUERY_RTC_MODULE_SUPPORT},
    {"VELK_Util_QueryTstVelkTraceMode", FT_UTILITY_COMMAND_REQ, FT_UTILCMD_QUERY_VELK_MODE_TRACE},
    {"VELK_Util_EnableTstVelkTraceMode", FT_UTILITY_COMMAND_REQ, FT_UTILCMD_ENABLE_VELK_MODE_TRACE},
    {"VELK_Util_QueryCurrentModemMode", FT_UTILITY_COMMAND_REQ, FT_UTILCMD_QUERY_MODEM_MODE},
};

// What a caller passes to a command, or where it wants the result. Empty when there is none.
template <class Byte>
struct Argument {
  Argument() = default;
  template <class Value>
  Argument(Value* value) : data(reinterpret_cast<Byte*>(value)), size(sizeof *value) {}

  bool IsMissing() const { return size != 0 && data == nullptr; }

  Byte* data = nullptr;
  std::size_t size = 0;
};

// This one answer stands behind the message.
VELK_RESULT CopyRequiredVersion(const Exchange& exchange, VelkRequiredVersion_Cnf* cnf) {
  const std::string_view data = exchange.answer().payload();
  *cnf = {};
  if (data.size() >= sizeof *cnf) {
    std::memcpy(cnf, data.data(), sizeof *cnf);
  } else {
    exchange.trace().Error().Print(
        "FT_UTILCMD_CHECK_TARGET_VELK_REQUIRED_VERS() extract result fail: peer_data_len(%zu), "
        "struct_size(%zu)",
        data.size(), sizeof *cnf);
  }
  cnf->fulfilled = cnf->fulfilled != 0;
  if (cnf->fulfilled) return VELK_SUCCESS;
  exchange.trace().Error().Print("%s(token=%d): Check Version Fail. ", exchange.function(),
                                 exchange.answer().confirm().token);
  return VELK_REQUIRED_VERSION_MISMATCH;
}

// The result is the caller's also when the target says no.
VELK_RESULT TakeAnswer(const Exchange& exchange, std::uint32_t operation, Argument<char> cnf_arg) {
  const Confirm& confirm = exchange.answer().confirm();
  modem::FT_UTILITY_COMMAND_CNF cnf;
  std::memcpy(&cnf, confirm.local.data(), sizeof cnf);  // the route lets no shorter one through
  if (operation == FT_UTILCMD_CHECK_TARGET_VELK_REQUIRED_VERS) {
    const auto version = reinterpret_cast<VelkRequiredVersion_Cnf*>(cnf_arg.data);
    if (const VELK_RESULT result = CopyRequiredVersion(exchange, version)) return result;
  } else if (operation == FT_UTILCMD_CHECK_IF_TARGET_NV_SEC_ON ||
             operation == FT_UTILCMD_QUERY_BT_WIFI_SINGLE_ANTENNA_CAP) {
    *cnf_arg.data = cnf.result.value8 != 0;  // some targets say yes with other numbers than 1
  } else {
    std::copy_n(reinterpret_cast<const char*>(&cnf.result), cnf_arg.size, cnf_arg.data);
  }
  if (cnf.status == 0) return VELK_SUCCESS;
  exchange.trace().Error().Print("%s(token=%d): utilcmd_cnf.m_status(%u). ", exchange.function(),
                                 confirm.token, cnf.status);
  return VELK_FAILED;
}

// Parameters, result and status have the same places on all targets, whatever a database calls
// them.
VELK_RESULT VELK_UtilCmd_InternalGeneralFunction_r(int handle, unsigned ms_timeout,
                                                   Argument<const char> req_arg,
                                                   Argument<char> cnf_arg, const char* function,
                                                   std::uint32_t operation) {
  Exchange exchange(
      handle, function,
      {modem_id::FT_UTILITY_COMMAND_REQ, modem_id::FT_UTILITY_COMMAND_CNF, operation});
  return exchange.Require(!req_arg.IsMissing(), "invalid arguments! ,req_arg(0x00000000).")
      .Require(!cnf_arg.IsMissing(), "invalid arguments! ,cnf_arg(0x00000000).")
      .PutAt(offsetof(modem::FT_UTILITY_COMMAND_REQ, cmd),
             {req_arg.data, req_arg.IsMissing() ? 0 : req_arg.size})
      .Wait(AtMostDebug(ms_timeout))
      .Then([&] { return TakeAnswer(exchange, operation, cnf_arg); });
}

// The target's clock ticks every 15.6 ms and counts to 65535.
std::uint32_t Ticks(std::uint32_t ms) {
  return static_cast<std::uint32_t>(std::min(ms / 15.6, 65535.0));
}

}  // namespace

extern const Family kUtility{.name = "utility", .modem = kRoutes, .support = kSupport};

VELK_RESULT VELK_EnableWatchDogTimer_r(int handle, unsigned ms_timeout, const uint32_t* ms) {
  const std::uint32_t ticks = ms != nullptr ? Ticks(*ms) : 0;
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout,
                                                ms != nullptr ? &ticks : nullptr, {}, __func__,
                                                FT_UTILCMD_ENABLE_WATCHDOG_TIMER);
}

VELK_RESULT VELK_QueryIfTargetSupportAcoustic16level_r(int handle, unsigned ms_timeout) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, {}, {}, __func__,
                                                FT_UTILCMD_CHECK_IF_ACOUSTIC16_SUPPORT);
}

VELK_RESULT VELK_QueryIfTargetSupportAudioParam45Tap_r(int handle, unsigned ms_timeout) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, {}, {}, __func__,
                                                FT_UTILCMD_CHECK_IF_AUDIOPARAM45_SUPPORT);
}

VELK_RESULT VELK_QueryIfTargetIsLowCostSingleBankFlash_r(int handle, unsigned ms_timeout) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, {}, {}, __func__,
                                                FT_UTILCMD_CHECK_IF_LOW_COST_SINGLE_BANK_FLASH);
}

VELK_RESULT VELK_QueryPMICID_r(int handle, unsigned ms_timeout, uint8_t* id) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, {}, id, __func__,
                                                FT_UTILCMD_QUERY_PMIC_ID);
}

VELK_RESULT VELK_SetLEDLightLevel_r(int handle, unsigned ms_timeout, const uint8_t* level) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, level, {}, __func__,
                                                FT_UTILCMD_LED_LIGHT_LEVEL);
}

VELK_RESULT VELK_SetVibratorOnOff_r(int handle, unsigned ms_timeout, const uint8_t* is_on) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, is_on, {}, __func__,
                                                FT_UTILCMD_VIBRATOR_ONOFF);
}

VELK_RESULT VELK_QueryLocalTime_r(int handle, unsigned ms_timeout, VelkLocalTime* time) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, {}, time, __func__,
                                                FT_UTILCMD_QUERY_LOCAL_TIME);
}

VELK_RESULT VELK_QueryIfTargetSupportWifiALC_r(int handle, unsigned ms_timeout) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, {}, {}, __func__,
                                                FT_UTILCMD_CHECK_IF_WIFI_ALC_SUPPORT);
}

VELK_RESULT VELK_QueryITC_PCL_r(int handle, unsigned ms_timeout, uint32_t* pcl) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, {}, pcl, __func__,
                                                FT_UTILCMD_RF_ITC_PCL);
}

VELK_RESULT VELK_QueryIfTargetSupportDRC_r(int handle, unsigned ms_timeout) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, {}, {}, __func__,
                                                FT_UTILCMD_CHECK_IF_DRC_SUPPORT);
}

VELK_RESULT VELK_QueryIfBTPowerOn_r(int handle, unsigned ms_timeout) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, {}, {}, __func__,
                                                FT_UTILCMD_CHECK_IF_BT_POWERON);
}

VELK_RESULT VELK_SetMainSubLCDLightLevel_r(int handle, unsigned ms_timeout,
                                           const VelkLcdLightLevel* level) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, level, {}, __func__,
                                                FT_UTILCMD_MAIN_SUB_LCD_LIGHT_LEVEL);
}

VELK_RESULT VELK_Check_ULC_support_r(int handle, unsigned ms_timeout) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, {}, {}, __func__,
                                                FT_UTILCMD_CHECK_IF_ULC_FAT_SUPPORT);
}

VELK_RESULT VELK_Check_SmartPhoneModem_support_r(int handle, unsigned ms_timeout) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, {}, {}, __func__,
                                                FT_UTILCMD_CHECK_IF_SMART_PHONE_MODEM_SUPPORT);
}

VELK_RESULT VELK_Util_CheckTargetRequiredVersion_r(int handle, unsigned ms_timeout,
                                                   const VelkRequiredVersion_Req* req,
                                                   VelkRequiredVersion_Cnf* cnf) {
  const VelkRequiredVersion_Req own{1, kLibraryVersion.major, kLibraryVersion.minor,
                                    kLibraryVersion.build};
  if (req != nullptr && req->mode == own.mode) req = &own;
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, req, cnf, __func__,
                                                FT_UTILCMD_CHECK_TARGET_VELK_REQUIRED_VERS);
}

VELK_RESULT VELK_Util_SetTargetAssertCheckParas_r(int handle, unsigned ms_timeout,
                                                  const VelkAssertCheckParas* paras) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, paras, {}, __func__,
                                                FT_UTILCMD_SET_TARGET_CHECK_PARAS);
}

VELK_RESULT VELK_Util_CheckIfTargetNVSecOn_r(int handle, unsigned ms_timeout, uint8_t* is_on) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, {}, is_on, __func__,
                                                FT_UTILCMD_CHECK_IF_TARGET_NV_SEC_ON);
}

VELK_RESULT VELK_Util_RebootToNormalMode_r(int handle, unsigned ms_timeout, uint16_t ms) {
  const std::uint32_t ticks = Ticks(ms);
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, &ticks, {}, __func__,
                                                FT_UTILCMD_REBOOT_TO_NORMAL_MODE);
}

VELK_RESULT VELK_Util_QueryBTWiFiSingleAntennaCap_r(int handle, unsigned ms_timeout,
                                                    uint8_t* is_single) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, {}, is_single, __func__,
                                                FT_UTILCMD_QUERY_BT_WIFI_SINGLE_ANTENNA_CAP);
}

VELK_RESULT VELK_Util_SetAntennaPathToBT_r(int handle, unsigned ms_timeout) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, {}, {}, __func__,
                                                FT_UTILCMD_SET_ANTENNA_PATH_TO_BT);
}

VELK_RESULT VELK_Util_SetAntennaPathToWiFi_r(int handle, unsigned ms_timeout) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, {}, {}, __func__,
                                                FT_UTILCMD_SET_ANTENNA_PATH_TO_WIFI);
}

VELK_RESULT VELK_Util_QueryTargetOptionInfo_r(int handle, unsigned ms_timeout, uint32_t* options) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, {}, options, __func__,
                                                FT_UTILCMD_QUERY_TARGET_OPTION_INFO);
}

VELK_RESULT VELK_Util_QueryTargetLimitedStateIndicator_r(int handle, unsigned ms_timeout,
                                                         uint32_t* indicator) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, {}, indicator, __func__,
                                                FT_UTILCMD_QUERY_LIMITED_STATE);
}

VELK_RESULT VELK_Util_QueryVpaVoltageList_r(int handle, unsigned /*ms_timeout*/,
                                            VelkVpaVoltageList* list) {
  constexpr std::uint32_t kCount = 55;
  constexpr std::uint32_t kStep = 100000;
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (list == nullptr) return VELK_INVALID_ARGUMENTS;
  *list = {};
  for (; list->count < kCount; ++list->count) {
    const std::uint32_t voltage = kStep * (list->count + 1);
    list->voltage[list->count] = voltage;
    list->level[list->count] = static_cast<std::int32_t>(voltage / 1e6 * 20 - 10);
  }
  return VELK_SUCCESS;
}

VELK_RESULT VELK_Util_QueryDriveAvailableForFileSize_r(int handle, unsigned ms_timeout,
                                                       uint32_t file_size, uint16_t* drive) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, &file_size, drive, __func__,
                                                FT_UTILCMD_QUERY_DRIVE_AVAILABLE_FOR_FILE_SIZE);
}

VELK_RESULT VELK_Util_QueryMaxControlBuffer_r(int handle, unsigned ms_timeout, uint32_t* size) {
  const VELK_RESULT result = VELK_UtilCmd_InternalGeneralFunction_r(
      handle, ms_timeout, {}, size, __func__, FT_UTILCMD_QUERY_MAX_CTRL_BUFFER_SIZE);
  VELK_HANDLE* const owner = MHA::Instance().FindHandle(handle);
  if (owner == nullptr) return result;
  if (result == VELK_SUCCESS) {
    owner->Get<ControlBuffer>().SetMaxControlBuffer(*size);
  } else {
    owner->trace().Error().Print("%s: VELK_UtilCmd_InternalGeneralFunction_r() failed!, Err(%d).",
                                 __func__, result);
  }
  return result;
}

VELK_RESULT VELK_Util_QueryAdcModuleSupport_r(int handle, unsigned ms_timeout,
                                              uint8_t* is_supported) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, {}, is_supported, __func__,
                                                FT_UTILCMD_QUERY_ADC_MODULE_SUPPORT);
}

VELK_RESULT VELK_Util_QueryRtcModuleSupport_r(int handle, unsigned ms_timeout,
                                              uint8_t* is_supported) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, {}, is_supported, __func__,
                                                FT_UTILCMD_QUERY_RTC_MODULE_SUPPORT);
}

VELK_RESULT VELK_Util_QueryTstVelkTraceMode_r(int handle, unsigned ms_timeout, uint8_t* mode) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, {}, mode, __func__,
                                                FT_UTILCMD_QUERY_VELK_MODE_TRACE);
}

VELK_RESULT VELK_Util_EnableTstVelkTraceMode_r(int handle, unsigned ms_timeout, uint8_t mode) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, &mode, {}, __func__,
                                                FT_UTILCMD_ENABLE_VELK_MODE_TRACE);
}

VELK_RESULT VELK_Util_QueryCurrentModemMode(int handle, unsigned ms_timeout, uint8_t* mode) {
  return VELK_UtilCmd_InternalGeneralFunction_r(handle, ms_timeout, {}, mode, __func__,
                                                FT_UTILCMD_QUERY_MODEM_MODE);
}
