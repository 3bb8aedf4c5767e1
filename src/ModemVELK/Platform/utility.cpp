// The small questions and settings that share one message. Its operation code tells them apart.
#include "velk/utility.h"

#include <algorithm>

#include "ModemVELK/Platform/control_buffer.h"
#include "VelkHandle/exchange.h"
#include "VelkHandle/library_info.h"

namespace {

constexpr ConfirmRoute kRoutes[] = {
    {.id = 15, .handler = "FtTaskUtilCmd_Cnf", .operation = "type", .shortest = 24}};

constexpr SupportRow kSupport[] = {
    {"VELK_QueryIfFunctionSupportedByTarget", 14, 0},
    {"VELK_EnableWatchDogTimer", 14, 3},
    {"VELK_QueryIfTargetSupportAcoustic16level", 14, 4},
    {"VELK_QueryIfTargetSupportAudioParam45Tap", 14, 5},
    {"VELK_QueryIfTargetIsLowCostSingleBankFlash", 14, 6},
    {"VELK_QueryPMICID", 14, 7},
    {"VELK_SetLEDLightLevel", 14, 9},
    {"VELK_SetVibratorOnOff", 14, 10},
    {"VELK_QueryLocalTime", 14, 11},
    {"VELK_QueryIfTargetSupportWifiALC", 14, 12},
    {"VELK_QueryITC_PCL", 14, 13},
    {"VELK_QueryIfTargetSupportDRC", 14, 14},
    {"VELK_QueryIfBTPowerOn", 14, 15},
    {"VELK_SetMainSubLCDLightLevel", 14, 16},
    {"VELK_Check_ULC_support", 14, 17},
    {"VELK_Check_SmartPhoneModem_support", 14, 18},
    {"VELK_Util_CheckTargetRequiredVersion", 14, 19},
    {"VELK_Util_SetTargetAssertCheckParas", 14, 20},
    {"VELK_Util_CheckIfTargetNVSecOn", 14, 21},
    {"VELK_Util_RebootToNormalMode", 14, 22},
    {"VELK_Util_SetAntennaPathToBT", 14, 24},
    {"VELK_Util_SetAntennaPathToWiFi", 14, 25},
    {"VELK_Util_QueryTargetOptionInfo", 14, 26},
    {"VELK_Util_QueryTargetLimitedStateIndicator", 14, 27},
    {"VELK_Util_QueryVpaVoltageList", 14, 28},
    {"VELK_Util_QueryDriveAvailableForFileSize", 14, 29},
    {"VELK_Util_QueryMaxControlBuffer", 14, 30},
    {"VELK_Util_QueryAdcModuleSupport", 14, 31},
    {"VELK_Util_QueryRtcModuleSupport", 14, 32},
    {"VELK_Util_QueryTstVelkTraceMode", 14, 33},
    {"VELK_Util_EnableTstVelkTraceMode", 14, 34},
    {"VELK_Util_QueryCurrentModemMode", 14, 35},
};

constexpr Message Command(std::uint32_t operation) { return {14, 15, operation}; }

// --- The three forms that nearly all commands have. The answer's value is the caller's also when
// the target says no.

VELK_RESULT Do(int handle, const char* function, unsigned ms_timeout, std::uint32_t operation) {
  return Exchange(handle, function, Command(operation))
      .Wait(AtMostDebug(ms_timeout))
      .Expect("status", 0);
}

template <class Value>
VELK_RESULT Set(int handle, const char* function, unsigned ms_timeout, std::uint32_t operation,
                const char* member, const Value& value) {
  return Exchange(handle, function, Command(operation))
      .Put(member, value)
      .Wait(AtMostDebug(ms_timeout))
      .Expect("status", 0);
}

template <class Value>
VELK_RESULT Query(int handle, const char* function, unsigned ms_timeout, std::uint32_t operation,
                  const char* member, Value* value) {
  return Exchange(handle, function, Command(operation))
      .Need(value)
      .Wait(AtMostDebug(ms_timeout))
      .Get(member, value)
      .Expect("status", 0);
}

// Some targets say yes with other numbers than 1.
VELK_RESULT QueryFlag(int handle, const char* function, unsigned ms_timeout,
                      std::uint32_t operation, std::uint8_t* flag) {
  return Exchange(handle, function, Command(operation))
      .Need(flag)
      .Wait(AtMostDebug(ms_timeout))
      .Get("result.value8", flag)
      .Step([flag] {
        *flag = *flag != 0;
        return VELK_SUCCESS;
      })
      .Expect("status", 0);
}

// The target's clock ticks every 15.6 ms and counts to 65535.
std::uint32_t Ticks(std::uint32_t ms) {
  return static_cast<std::uint32_t>(std::min(ms / 15.6, 65535.0));
}

}  // namespace

extern const Family kUtility{.name = "utility", .modem = kRoutes, .support = kSupport};

VELK_RESULT VELK_EnableWatchDogTimer_r(int handle, unsigned ms_timeout, const uint32_t* ms) {
  const std::uint32_t ticks = ms != nullptr ? Ticks(*ms) : 0;
  return Set(handle, __func__, ms_timeout, 3, "cmd.value32", ms != nullptr ? &ticks : nullptr);
}

VELK_RESULT VELK_QueryIfTargetSupportAcoustic16level_r(int handle, unsigned ms_timeout) {
  return Do(handle, __func__, ms_timeout, 4);
}

VELK_RESULT VELK_QueryIfTargetSupportAudioParam45Tap_r(int handle, unsigned ms_timeout) {
  return Do(handle, __func__, ms_timeout, 5);
}

VELK_RESULT VELK_QueryIfTargetIsLowCostSingleBankFlash_r(int handle, unsigned ms_timeout) {
  return Do(handle, __func__, ms_timeout, 6);
}

VELK_RESULT VELK_QueryPMICID_r(int handle, unsigned ms_timeout, uint8_t* id) {
  return Query(handle, __func__, ms_timeout, 7, "result.value8", id);
}

VELK_RESULT VELK_SetLEDLightLevel_r(int handle, unsigned ms_timeout, const uint8_t* level) {
  return Set(handle, __func__, ms_timeout, 9, "cmd.value8", level);
}

VELK_RESULT VELK_SetVibratorOnOff_r(int handle, unsigned ms_timeout, const uint8_t* is_on) {
  return Set(handle, __func__, ms_timeout, 10, "cmd.value8", is_on);
}

VELK_RESULT VELK_QueryLocalTime_r(int handle, unsigned ms_timeout, VelkLocalTime* time) {
  return Query(handle, __func__, ms_timeout, 11, "result.local_time", time);
}

VELK_RESULT VELK_QueryIfTargetSupportWifiALC_r(int handle, unsigned ms_timeout) {
  return Do(handle, __func__, ms_timeout, 12);
}

VELK_RESULT VELK_QueryITC_PCL_r(int handle, unsigned ms_timeout, uint32_t* pcl) {
  return Query(handle, __func__, ms_timeout, 13, "result.value32", pcl);
}

VELK_RESULT VELK_QueryIfTargetSupportDRC_r(int handle, unsigned ms_timeout) {
  return Do(handle, __func__, ms_timeout, 14);
}

VELK_RESULT VELK_QueryIfBTPowerOn_r(int handle, unsigned ms_timeout) {
  return Do(handle, __func__, ms_timeout, 15);
}

VELK_RESULT VELK_SetMainSubLCDLightLevel_r(int handle, unsigned ms_timeout,
                                           const VelkLcdLightLevel* level) {
  return Set(handle, __func__, ms_timeout, 16, "cmd.lcd_light_level", level);
}

VELK_RESULT VELK_Check_ULC_support_r(int handle, unsigned ms_timeout) {
  return Do(handle, __func__, ms_timeout, 17);
}

VELK_RESULT VELK_Check_SmartPhoneModem_support_r(int handle, unsigned ms_timeout) {
  return Do(handle, __func__, ms_timeout, 18);
}

VELK_RESULT VELK_Util_CheckTargetRequiredVersion_r(int handle, unsigned ms_timeout,
                                                   const VelkRequiredVersion_Req* req,
                                                   VelkRequiredVersion_Cnf* cnf) {
  Exchange exchange(handle, __func__, Command(19));
  return exchange.Need(req, cnf)
      .Step([&] {
        VelkRequiredVersion_Req version = *req;
        if (version.mode == 1) {
          version.major_version = kLibraryVersion.major;
          version.minor_version = kLibraryVersion.minor;
          version.build = kLibraryVersion.build;
        }
        exchange.Put("cmd.required_version", version);
        return static_cast<VELK_RESULT>(exchange);
      })
      .Wait(AtMostDebug(ms_timeout))
      .Step([&] {
        const Answer& answer = exchange.answer();
        const bool is_whole = answer.payload().size() >= sizeof *cnf;
        answer.GetPeer("VelkRequiredVersion_Cnf", {}, cnf);
        cnf->fulfilled = is_whole && cnf->fulfilled != 0;
        return cnf->fulfilled ? VELK_SUCCESS : VELK_REQUIRED_VERSION_MISMATCH;
      })
      .Expect("status", 0);
}

VELK_RESULT VELK_Util_SetTargetAssertCheckParas_r(int handle, unsigned ms_timeout,
                                                  const VelkAssertCheckParas* paras) {
  return Set(handle, __func__, ms_timeout, 20, "cmd.assert_check_paras", paras);
}

VELK_RESULT VELK_Util_CheckIfTargetNVSecOn_r(int handle, unsigned ms_timeout, uint8_t* is_on) {
  return QueryFlag(handle, __func__, ms_timeout, 21, is_on);
}

VELK_RESULT VELK_Util_RebootToNormalMode_r(int handle, unsigned ms_timeout, uint16_t ms) {
  return Set(handle, __func__, ms_timeout, 22, "cmd.value32", Ticks(ms));
}

VELK_RESULT VELK_Util_QueryBTWiFiSingleAntennaCap_r(int handle, unsigned ms_timeout,
                                                    uint8_t* is_single) {
  return QueryFlag(handle, __func__, ms_timeout, 23, is_single);
}

VELK_RESULT VELK_Util_SetAntennaPathToBT_r(int handle, unsigned ms_timeout) {
  return Do(handle, __func__, ms_timeout, 24);
}

VELK_RESULT VELK_Util_SetAntennaPathToWiFi_r(int handle, unsigned ms_timeout) {
  return Do(handle, __func__, ms_timeout, 25);
}

VELK_RESULT VELK_Util_QueryTargetOptionInfo_r(int handle, unsigned ms_timeout, uint32_t* options) {
  return Query(handle, __func__, ms_timeout, 26, "result.value32", options);
}

VELK_RESULT VELK_Util_QueryTargetLimitedStateIndicator_r(int handle, unsigned ms_timeout,
                                                         uint32_t* indicator) {
  return Query(handle, __func__, ms_timeout, 27, "result.value32", indicator);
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
  return Exchange(handle, __func__, Command(29))
      .Need(drive)
      .Put("cmd.value32", file_size)
      .Wait(AtMostDebug(ms_timeout))
      .Get("result.value16", drive)
      .Expect("status", 0);
}

VELK_RESULT VELK_Util_QueryMaxControlBuffer_r(int handle, unsigned ms_timeout, uint32_t* size) {
  const CVELKFunLogSentry call(handle, __func__);
  return Exchange(call, Command(30))
      .Need(size)
      .Wait(AtMostDebug(ms_timeout))
      .Get("result.value32", size)
      .Expect("status", 0)
      .Step([&] {
        call.handle()->Get<ControlBuffer>().SetMaxControlBuffer(*size);
        return VELK_SUCCESS;
      });
}

VELK_RESULT VELK_Util_QueryAdcModuleSupport_r(int handle, unsigned ms_timeout,
                                              uint8_t* is_supported) {
  return Query(handle, __func__, ms_timeout, 31, "result.value8", is_supported);
}

VELK_RESULT VELK_Util_QueryRtcModuleSupport_r(int handle, unsigned ms_timeout,
                                              uint8_t* is_supported) {
  return Query(handle, __func__, ms_timeout, 32, "result.value8", is_supported);
}

VELK_RESULT VELK_Util_QueryTstVelkTraceMode_r(int handle, unsigned ms_timeout, uint8_t* mode) {
  return Query(handle, __func__, ms_timeout, 33, "result.value8", mode);
}

VELK_RESULT VELK_Util_EnableTstVelkTraceMode_r(int handle, unsigned ms_timeout, uint8_t mode) {
  return Set(handle, __func__, ms_timeout, 34, "cmd.value8", mode);
}

VELK_RESULT VELK_Util_QueryCurrentModemMode(int handle, unsigned ms_timeout, uint8_t* mode) {
  return Query(handle, __func__, ms_timeout, 35, "result.value8", mode);
}
