// The phone's lights, its vibrator and its clock (CWFBaseBand).
#include "ApVELK/Utility/unexported.h"
#include "ApVELK/Utility/utility.h"

namespace {

constexpr const char* kLeaf = "CWFBaseBand";

VELK_RESULT SwitchLed(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t operation,
                      const WM_NLED_REQ* req) {
  return Exchange(call, ApUtilityCommand(operation, kLeaf))
      .Put("cmd.m_NLEDReq", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .ExpectSet("result.m_NLEDCnf.ret", kDriverFailed);
}

}  // namespace

VELK_RESULT SP_VELK_SetLEDLightLevel_r(int handle, unsigned ms_timeout,
                                       const WM_KEYPAD_BK_REQ* req) {
  return Exchange(handle, __func__, ApUtilityCommand(FT_UTILCMD_LED_LIGHT_LEVEL, kLeaf))
      .Put("cmd.m_KeypadBKReq", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .ExpectSet("result.m_KeypadBKCnf.status", kDriverFailed);
}

VELK_RESULT SP_VELK_SetLEDLightLevelforQX2610_r(int handle, unsigned ms_timeout,
                                                const WM_NLED_REQ* req) {
  return SwitchLed({handle, __func__}, ms_timeout, FT_UTILCMD_LED_LIGHT_LEVEL, req);
}

VELK_RESULT SP_VELK_SetVibratorOnOff_r(int handle, unsigned ms_timeout, const WM_NLED_REQ* req) {
  return SwitchLed({handle, __func__}, ms_timeout, FT_UTILCMD_VIBRATOR_ONOFF, req);
}

VELK_RESULT SP_VELK_SetSignalIndicatorOnOff_r(int handle, unsigned ms_timeout,
                                              const WM_NLED_REQ* req) {
  return SwitchLed({handle, __func__}, ms_timeout, ap::kSignalIndicator, req);
}

VELK_RESULT SP_VELK_SetMainSubLCDLightLevel_r(int handle, unsigned ms_timeout,
                                              const WM_LCD_LEVEL_REQ* req) {
  return Exchange(handle, __func__, ApUtilityCommand(FT_UTILCMD_MAIN_SUB_LCD_LIGHT_LEVEL, kLeaf))
      .Put("cmd.m_LCDReq", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .ExpectSet("result.m_LCDCnf.status", kDriverFailed);
}

VELK_RESULT SP_VELK_QueryLocalTime_r(int handle, unsigned ms_timeout, WM_LOCAL_TIME_CNF* cnf) {
  return Exchange(handle, __func__, Unjudged(ApUtilityCommand(FT_UTILCMD_QUERY_LOCAL_TIME, kLeaf)))
      .Need(cnf)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then([=] { cnf->status = 0; })
      .Then(CheckOkStatus)
      .ExpectSet("result.m_WatchDogCnf.status", kDriverFailed)
      .Get("result.m_WatchDogCnf", cnf);
}
