// The small questions and settings that share one message.
#pragma once

#include "messages/ap/link.h"
#include "messages/ap/unexported.h"
#include "sp_velk/utility.h"

namespace ap {

struct FT_UTILITY_COMMAND_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    struct {
      uint32_t query_ft_msg_id;
      uint32_t query_op_code;
    } CheckIfFuncExist;
    WM_KEYPAD_BK_REQ m_KeypadBKReq;
    WM_NLED_REQ m_NLEDReq;
    WM_LCD_LEVEL_REQ m_LCDReq;
    SetCleanBootFlag_REQ m_SetCleanBootFlagReq;
    SetLogLevel_REQ m_SetlogLevelReq;
    struct {
      char log[256];
    } m_PrintCusLogReq;
    UTILITY_FLAG_REQ m_SwitchWiFiUSBReq;
    UTILITY_FLAG_REQ m_SetATMFlagReq;
    SetProductInfo_REQ m_SetProductInfo;
  } cmd;
};
static_assert(offsetof(FT_UTILITY_COMMAND_REQ, cmd) == 8 && sizeof(FT_UTILITY_COMMAND_REQ) == 264);

struct FT_UTILITY_COMMAND_CNF {
  AP_FT_H header;
  uint32_t type;
  union {
    struct {
      int32_t status;
    } m_KeypadBKCnf;
    struct {
      int32_t ret;
    } m_NLEDCnf;
    struct {
      int32_t status;
    } m_LCDCnf;
    WM_LOCAL_TIME_CNF m_WatchDogCnf;
    SetCleanBootFlag_CNF m_SetCleanBootFlagCnf;
    struct {
      int32_t drv_status;
    } m_SaveMobileLogCnf;
    UTILITY_CNF m_QueryWCNDriverReadyCnf;
    UTILITY_CNF m_SwitchWiFiUSBCnf;
  } result;
  uint8_t status;
};
static_assert(offsetof(FT_UTILITY_COMMAND_CNF, status) == 24 &&
              sizeof(FT_UTILITY_COMMAND_CNF) == 28);
static_assert(offsetof(WM_KEYPAD_BK_REQ, DIV) == 4 && offsetof(WM_KEYPAD_BK_REQ, DUTY) == 5 &&
              offsetof(WM_NLED_REQ, OFFON) == 4 && offsetof(WM_LOCAL_TIME_CNF, status) == 14 &&
              offsetof(SetCleanBootFlag_REQ, BackupTime) == 4 &&
              offsetof(SetProductInfo_REQ, flag) == 4);

}  // namespace ap
