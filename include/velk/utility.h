// Small questions to the target and settings of its peripherals.
#ifndef VELK_UTILITY_H
#define VELK_UTILITY_H

#include "velk/types.h"

typedef struct VelkLocalTime {
  uint8_t second;
  uint8_t minute;
  uint8_t hour;
  uint8_t day;
  uint8_t month;
  uint8_t weekday;
  uint8_t year;
} VelkLocalTime;

typedef struct VelkLcdLightLevel {
  uint8_t main_lcd;
  uint8_t sub_lcd;
} VelkLcdLightLevel;

typedef struct VelkRequiredVersion_Req {
  uint32_t mode;  // 1: the library sends its own version and ignores the rest
  uint32_t major_version;
  uint32_t minor_version;
  uint32_t build;
} VelkRequiredVersion_Req;

typedef struct VelkRequiredVersion_Cnf {
  uint8_t fulfilled;
  uint32_t major_version;
  uint32_t minor_version;
  uint32_t build;
} VelkRequiredVersion_Cnf;

typedef struct VelkAssertCheckParas {
  uint8_t para[3];
} VelkAssertCheckParas;

typedef struct VelkVpaVoltageList {
  uint32_t count;
  uint32_t voltage[255] VELK_COUNTED_BY(count);  // in microvolts
  int32_t level[255] VELK_COUNTED_BY(count);
} VelkVpaVoltageList;

// All of these ask the target and wait for its answer. VELK_FAILED when it refuses.

// --- Questions whose answer is the result: VELK_SUCCESS for yes, VELK_FAILED for no.
VELK_API VELK_RESULT VELK_QueryIfTargetSupportAcoustic16level(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_QueryIfTargetSupportAcoustic16level_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT VELK_QueryIfTargetSupportAudioParam45Tap(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_QueryIfTargetSupportAudioParam45Tap_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT VELK_QueryIfTargetIsLowCostSingleBankFlash(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_QueryIfTargetIsLowCostSingleBankFlash_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT VELK_QueryIfTargetSupportWifiALC(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_QueryIfTargetSupportWifiALC_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT VELK_QueryIfTargetSupportDRC(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_QueryIfTargetSupportDRC_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT VELK_QueryIfBTPowerOn(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_QueryIfBTPowerOn_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT VELK_Check_ULC_support(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_Check_ULC_support_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT VELK_Check_SmartPhoneModem_support(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_Check_SmartPhoneModem_support_r(int handle, unsigned ms_timeout);

// --- Questions with a value, which is written also when the target then refuses.
VELK_API VELK_RESULT VELK_QueryPMICID(unsigned ms_timeout, uint8_t* id);
VELK_API VELK_RESULT VELK_QueryPMICID_r(int handle, unsigned ms_timeout, uint8_t* id);
VELK_API VELK_RESULT VELK_QueryLocalTime(unsigned ms_timeout, VelkLocalTime* time);
VELK_API VELK_RESULT VELK_QueryLocalTime_r(int handle, unsigned ms_timeout, VelkLocalTime* time);
VELK_API VELK_RESULT VELK_QueryITC_PCL(unsigned ms_timeout, uint32_t* pcl);
VELK_API VELK_RESULT VELK_QueryITC_PCL_r(int handle, unsigned ms_timeout, uint32_t* pcl);
// Whether the modem's NVRAM records can only be read with the key of its database.
VELK_API VELK_RESULT VELK_Util_CheckIfTargetNVSecOn(unsigned ms_timeout, uint8_t* is_on);
VELK_API VELK_RESULT VELK_Util_CheckIfTargetNVSecOn_r(int handle, unsigned ms_timeout,
                                                      uint8_t* is_on);
VELK_API VELK_RESULT VELK_Util_QueryBTWiFiSingleAntennaCap(unsigned ms_timeout, uint8_t* is_single);
VELK_API VELK_RESULT VELK_Util_QueryBTWiFiSingleAntennaCap_r(int handle, unsigned ms_timeout,
                                                             uint8_t* is_single);
VELK_API VELK_RESULT VELK_Util_QueryTargetOptionInfo(unsigned ms_timeout, uint32_t* options);
VELK_API VELK_RESULT VELK_Util_QueryTargetOptionInfo_r(int handle, unsigned ms_timeout,
                                                       uint32_t* options);
VELK_API VELK_RESULT VELK_Util_QueryTargetLimitedStateIndicator(unsigned ms_timeout,
                                                                uint32_t* indicator);
VELK_API VELK_RESULT VELK_Util_QueryTargetLimitedStateIndicator_r(int handle, unsigned ms_timeout,
                                                                  uint32_t* indicator);
// The letter of a drive with room for a file of this size.
VELK_API VELK_RESULT VELK_Util_QueryDriveAvailableForFileSize(unsigned ms_timeout,
                                                              uint32_t file_size, uint16_t* drive);
VELK_API VELK_RESULT VELK_Util_QueryDriveAvailableForFileSize_r(int handle, unsigned ms_timeout,
                                                                uint32_t file_size,
                                                                uint16_t* drive);
// How long a message may be that the target takes. Transfers of files make use of it from then on.
VELK_API VELK_RESULT VELK_Util_QueryMaxControlBuffer(unsigned ms_timeout, uint32_t* size);
VELK_API VELK_RESULT VELK_Util_QueryMaxControlBuffer_r(int handle, unsigned ms_timeout,
                                                       uint32_t* size);
VELK_API VELK_RESULT VELK_Util_QueryAdcModuleSupport(unsigned ms_timeout, uint8_t* is_supported);
VELK_API VELK_RESULT VELK_Util_QueryAdcModuleSupport_r(int handle, unsigned ms_timeout,
                                                       uint8_t* is_supported);
VELK_API VELK_RESULT VELK_Util_QueryRtcModuleSupport(unsigned ms_timeout, uint8_t* is_supported);
VELK_API VELK_RESULT VELK_Util_QueryRtcModuleSupport_r(int handle, unsigned ms_timeout,
                                                       uint8_t* is_supported);
VELK_API VELK_RESULT VELK_Util_QueryTstVelkTraceMode(unsigned ms_timeout, uint8_t* mode);
VELK_API VELK_RESULT VELK_Util_QueryTstVelkTraceMode_r(int handle, unsigned ms_timeout,
                                                       uint8_t* mode);
VELK_API VELK_RESULT VELK_Util_QueryCurrentModemMode(int handle, unsigned ms_timeout,
                                                     uint8_t* mode);
// Whether this library is new enough for the target; VELK_REQUIRED_VERSION_MISMATCH when not.
VELK_API VELK_RESULT VELK_Util_CheckTargetRequiredVersion(unsigned ms_timeout,
                                                          const VelkRequiredVersion_Req* req,
                                                          VelkRequiredVersion_Cnf* cnf);
VELK_API VELK_RESULT VELK_Util_CheckTargetRequiredVersion_r(int handle, unsigned ms_timeout,
                                                            const VelkRequiredVersion_Req* req,
                                                            VelkRequiredVersion_Cnf* cnf);

// --- Settings
// After so many milliseconds without a sign of life the target restarts. It counts in steps of
// 15.6 ms, up to 17 minutes.
VELK_API VELK_RESULT VELK_EnableWatchDogTimer(unsigned ms_timeout, const uint32_t* ms);
VELK_API VELK_RESULT VELK_EnableWatchDogTimer_r(int handle, unsigned ms_timeout,
                                                const uint32_t* ms);
VELK_API VELK_RESULT VELK_SetLEDLightLevel(unsigned ms_timeout, const uint8_t* level);
VELK_API VELK_RESULT VELK_SetLEDLightLevel_r(int handle, unsigned ms_timeout, const uint8_t* level);
VELK_API VELK_RESULT VELK_SetVibratorOnOff(unsigned ms_timeout, const uint8_t* is_on);
VELK_API VELK_RESULT VELK_SetVibratorOnOff_r(int handle, unsigned ms_timeout, const uint8_t* is_on);
VELK_API VELK_RESULT VELK_SetMainSubLCDLightLevel(unsigned ms_timeout,
                                                  const VelkLcdLightLevel* level);
VELK_API VELK_RESULT VELK_SetMainSubLCDLightLevel_r(int handle, unsigned ms_timeout,
                                                    const VelkLcdLightLevel* level);
VELK_API VELK_RESULT VELK_Util_SetTargetAssertCheckParas(unsigned ms_timeout,
                                                         const VelkAssertCheckParas* paras);
VELK_API VELK_RESULT VELK_Util_SetTargetAssertCheckParas_r(int handle, unsigned ms_timeout,
                                                           const VelkAssertCheckParas* paras);
// The target leaves its test mode after so many milliseconds, in steps of 15.6 ms.
VELK_API VELK_RESULT VELK_Util_RebootToNormalMode(unsigned ms_timeout, uint16_t ms);
VELK_API VELK_RESULT VELK_Util_RebootToNormalMode_r(int handle, unsigned ms_timeout, uint16_t ms);
VELK_API VELK_RESULT VELK_Util_SetAntennaPathToBT(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_Util_SetAntennaPathToBT_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT VELK_Util_SetAntennaPathToWiFi(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_Util_SetAntennaPathToWiFi_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT VELK_Util_EnableTstVelkTraceMode(unsigned ms_timeout, uint8_t mode);
VELK_API VELK_RESULT VELK_Util_EnableTstVelkTraceMode_r(int handle, unsigned ms_timeout,
                                                        uint8_t mode);

// The same for all targets, which aren't asked.
VELK_API VELK_RESULT VELK_Util_QueryVpaVoltageList(unsigned ms_timeout, VelkVpaVoltageList* list);
VELK_API VELK_RESULT VELK_Util_QueryVpaVoltageList_r(int handle, unsigned ms_timeout,
                                                     VelkVpaVoltageList* list);

// Whether the target knows the command behind a function of this library: VELK_SUCCESS or
// VELK_NOT_IMPLEMENTED. VELK_INVALID_ARGUMENTS when there is no such function, or it has no
// command. A time-out below 1.5 seconds becomes 3.
VELK_API VELK_RESULT VELK_QueryIfFunctionSupportedByTarget(unsigned ms_timeout,
                                                           const char* function);
VELK_API VELK_RESULT VELK_QueryIfFunctionSupportedByTarget_r(int handle, unsigned ms_timeout,
                                                             const char* function);

// --- How long the target takes to answer. The timer notes every request from its start on.
VELK_API VELK_RESULT VELK_StartTimer(void);
VELK_API VELK_RESULT VELK_StartTimer_r(int handle);
VELK_API VELK_RESULT VELK_StopTimer(void);
VELK_API VELK_RESULT VELK_StopTimer_r(int handle);
// The times of all requests together, in milliseconds, and their number.
VELK_API VELK_RESULT VELK_GetProcessTime(uint32_t* pProcessTime, uint16_t* pNumAPIs);
VELK_API VELK_RESULT VELK_GetProcessTime_r(int handle, uint32_t* pProcessTime, uint16_t* pNumAPIs);
VELK_API VELK_RESULT VELK_GetLastTransactionTime(uint32_t* transactionTimeInMS);
VELK_API VELK_RESULT VELK_GetLastTransactionTime_r(int handle, uint32_t* transactionTimeInMS);

#endif
