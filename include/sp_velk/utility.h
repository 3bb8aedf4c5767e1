// Small questions to a phone's application processor, its lights and flags, and the time that its
// answers take.
#ifndef SP_VELK_UTILITY_H
#define SP_VELK_UTILITY_H

#include "velk/types.h"

// --- Lights, vibrator and clock

typedef struct WM_NLED_REQ {
  uint32_t LedNum;
  int32_t OFFON;
} WM_NLED_REQ;

typedef struct WM_LCD_LEVEL_REQ {
  uint8_t lcd_light_level;
} WM_LCD_LEVEL_REQ;

typedef struct WM_LOCAL_TIME_CNF {
  uint16_t rtc_sec;
  uint16_t rtc_min;
  uint16_t rtc_hour;
  uint16_t rtc_day;
  uint16_t rtc_mon;
  uint16_t rtc_wday;
  uint16_t rtc_year;
  uint16_t status;  // becomes 0 when the phone refuses
} WM_LOCAL_TIME_CNF;

VELK_API VELK_RESULT SP_VELK_SetVibratorOnOff(unsigned ms_timeout, const WM_NLED_REQ* req);
VELK_API VELK_RESULT SP_VELK_SetVibratorOnOff_r(int handle, unsigned ms_timeout,
                                                const WM_NLED_REQ* req);
VELK_API VELK_RESULT SP_VELK_SetSignalIndicatorOnOff(unsigned ms_timeout, const WM_NLED_REQ* req);
VELK_API VELK_RESULT SP_VELK_SetSignalIndicatorOnOff_r(int handle, unsigned ms_timeout,
                                                       const WM_NLED_REQ* req);
VELK_API VELK_RESULT SP_VELK_SetMainSubLCDLightLevel(unsigned ms_timeout,
                                                     const WM_LCD_LEVEL_REQ* req);
VELK_API VELK_RESULT SP_VELK_SetMainSubLCDLightLevel_r(int handle, unsigned ms_timeout,
                                                       const WM_LCD_LEVEL_REQ* req);
VELK_API VELK_RESULT SP_VELK_QueryLocalTime(unsigned ms_timeout, WM_LOCAL_TIME_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_QueryLocalTime_r(int handle, unsigned ms_timeout,
                                              WM_LOCAL_TIME_CNF* cnf);

// --- Flags and orders. Each `cnf` must be given, and none is written.

typedef struct SetCleanBootFlag_REQ {
  int32_t Notused;
  char BackupTime[64];  // gets the host's local time, as "2024-03-05 07:08:09.010"
} SetCleanBootFlag_REQ;

typedef struct SetCleanBootFlag_CNF {
  int32_t drv_status;
} SetCleanBootFlag_CNF;

typedef struct SetLogLevel_REQ {
  uint32_t level;
} SetLogLevel_REQ;

typedef struct SaveMobileLog_REQ {
  int32_t reserved VELK_UNUSED;
} SaveMobileLog_REQ;

typedef struct UTILITY_FLAG_REQ {
  uint32_t flag;
} UTILITY_FLAG_REQ;

typedef struct SetProductInfo_REQ {
  uint32_t type;
  uint32_t flag;
} SetProductInfo_REQ;

typedef struct UTILITY_CNF {
  uint32_t result;
} UTILITY_CNF;

VELK_API VELK_RESULT SP_VELK_SetCleanBootFlag(unsigned ms_timeout, SetCleanBootFlag_REQ* req,
                                              SetCleanBootFlag_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_SetCleanBootFlag_r(int handle, unsigned ms_timeout,
                                                SetCleanBootFlag_REQ* req,
                                                SetCleanBootFlag_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_SetLogLevel(unsigned ms_timeout, const SetLogLevel_REQ* req,
                                         UTILITY_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_SetLogLevel_r(int handle, unsigned ms_timeout,
                                           const SetLogLevel_REQ* req, UTILITY_CNF* cnf);
// Writes a line of at most 255 characters into the phone's log.
VELK_API VELK_RESULT SP_VELK_Print_CusLog(unsigned ms_timeout, const char* text, UTILITY_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_Print_CusLog_r(int handle, unsigned ms_timeout, const char* text,
                                            UTILITY_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_SaveMobileLog(unsigned ms_timeout, const SaveMobileLog_REQ* req,
                                           UTILITY_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_SaveMobileLog_r(int handle, unsigned ms_timeout,
                                             const SaveMobileLog_REQ* req, UTILITY_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_SDIOAutoCalibration(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_SDIOAutoCalibration_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_SDIOCheckCalibration(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_SDIOCheckCalibration_r(int handle, unsigned ms_timeout);
// *ready is 0 while the driver of the connectivity chip isn't, and when the phone refuses.
VELK_API VELK_RESULT SP_VELK_Query_WCNDriver_Ready(unsigned ms_timeout, uint32_t* ready);
VELK_API VELK_RESULT SP_VELK_Query_WCNDriver_Ready_r(int handle, unsigned ms_timeout,
                                                     uint32_t* ready);
VELK_API VELK_RESULT SP_VELK_Switch_WiFiUSB(unsigned ms_timeout, const UTILITY_FLAG_REQ* req,
                                            UTILITY_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_Switch_WiFiUSB_r(int handle, unsigned ms_timeout,
                                              const UTILITY_FLAG_REQ* req, UTILITY_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_Set_ATMFlag(unsigned ms_timeout, const UTILITY_FLAG_REQ* req,
                                         UTILITY_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_Set_ATMFlag_r(int handle, unsigned ms_timeout,
                                           const UTILITY_FLAG_REQ* req, UTILITY_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_Set_ProductInfo(unsigned ms_timeout, const SetProductInfo_REQ* req,
                                             UTILITY_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_Set_ProductInfo_r(int handle, unsigned ms_timeout,
                                               const SetProductInfo_REQ* req, UTILITY_CNF* cnf);

// --- These wait just as long as they are told. The result is all that they tell: no record is read
// or written.

// `cnf` must be given.
VELK_API VELK_RESULT SP_VELK_BT_QueryModuleID(unsigned ms_timeout, void* cnf);
VELK_API VELK_RESULT SP_VELK_BT_QueryModuleID_r(int handle, unsigned ms_timeout, void* cnf);
VELK_API VELK_RESULT SP_VELK_BTPowerOn(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_BTPowerOn_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_QueryIfTargetSupportWifiALC(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_QueryIfTargetSupportWifiALC_r(int handle, unsigned ms_timeout);
// Both pointers may be null.
VELK_API VELK_RESULT SP_VELK_LcdColorTest(unsigned ms_timeout, const void* req, void* cnf);
VELK_API VELK_RESULT SP_VELK_LcdColorTest_r(int handle, unsigned ms_timeout, const void* req,
                                            void* cnf);

// --- While the timer runs, the handle notes how long each answer takes. The time of a request that
// also brings notices runs to the last of them. A start forgets what was noted.

VELK_API VELK_RESULT SP_VELK_StartTimer(void);
VELK_API VELK_RESULT SP_VELK_StartTimer_r(int handle);
VELK_API VELK_RESULT SP_VELK_StopTimer(void);
VELK_API VELK_RESULT SP_VELK_StopTimer_r(int handle);
// The milliseconds of all answers, and the number of requests.
VELK_API VELK_RESULT SP_VELK_GetProcessTime(uint32_t* pProcessTime, uint16_t* pNumAPIs);
VELK_API VELK_RESULT SP_VELK_GetProcessTime_r(int handle, uint32_t* pProcessTime,
                                              uint16_t* pNumAPIs);

#endif
