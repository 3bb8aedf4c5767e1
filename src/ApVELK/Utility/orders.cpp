// Flags for the phone, and orders that it carries out once.
#include <cstring>

#include "ApVELK/Utility/unexported.h"
#include "ApVELK/Utility/utility.h"
#include "System/system.h"
#include "System/text.h"

namespace {

constexpr std::size_t kLongestLogLine = 255;

void StampBackupTime(Exchange& exchange, SetCleanBootFlag_REQ* req) {
  const sys::SystemTime now = sys::LocalTime();
  std::memset(req->BackupTime, 0, sizeof req->BackupTime);
  sys::Format("%04d-%02d-%02d %02d:%02d:%02d.%03d", now.year, now.month, now.day, now.hour,
              now.minute, now.second, now.milliseconds)
      .copy(req->BackupTime, sizeof req->BackupTime - 1);
  exchange.trace().Info().Print("<%s> %s()", req->BackupTime, exchange.function());
}

}  // namespace

VELK_RESULT SP_VELK_SetCleanBootFlag_r(int handle, unsigned ms_timeout, SetCleanBootFlag_REQ* req,
                                       SetCleanBootFlag_CNF* cnf) {
  return Exchange(handle, __func__, ApUtilityCommand(ap::kSetCleanBootFlag, "CWFSETCLEANBOOTFLAG"))
      .Need(req, cnf)
      .Then(StampBackupTime, req)
      .Put("cmd.m_SetCleanBootFlagReq", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .ExpectSet("result.m_SetCleanBootFlagCnf.drv_status", kDriverFailed);
}

VELK_RESULT SP_VELK_SetLogLevel_r(int handle, unsigned ms_timeout, const SetLogLevel_REQ* req,
                                  UTILITY_CNF* cnf) {
  return Exchange(handle, __func__, ApUtilityCommand(ap::kSetLogLevel, "CWFSETLOGLEVEl"))
      .Need(cnf)
      .Put("cmd.m_SetlogLevelReq", req)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_Print_CusLog_r(int handle, unsigned ms_timeout, const char* text,
                                   UTILITY_CNF* cnf) {
  const std::string_view line = text != nullptr ? text : "";
  return Exchange(handle, __func__, ApUtilityCommand(ap::kPrintCustomLog, "CWFPRINTFCUSLOG"))
      .Need(text, cnf)
      .Require(line.size() <= kLongestLogLine, "the line is too long!")
      .Put("cmd.m_PrintCusLogReq.log", line)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_SaveMobileLog_r(int handle, unsigned ms_timeout, const SaveMobileLog_REQ* req,
                                    UTILITY_CNF* cnf) {
  return Exchange(handle, __func__, ApUtilityCommand(ap::kSaveMobileLog, "CWFSAVEMOBILELOG"))
      .Need(req, cnf)
      .Wait(AtLeastMinimum(ms_timeout))
      .ExpectSet("result.m_SaveMobileLogCnf.drv_status", kDriverFailed);
}

VELK_RESULT SP_VELK_SDIOAutoCalibration_r(int handle, unsigned ms_timeout) {
  return Exchange(handle, __func__,
                  ApUtilityCommand(ap::kSdioAutoCalibration, "CWFSDIOAUTOCALIBRATION"))
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_SDIOCheckCalibration_r(int handle, unsigned ms_timeout) {
  return Exchange(handle, __func__,
                  ApUtilityCommand(ap::kSdioCheckCalibration, "CWFSDIOAUTOCALIBRATION"))
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_Query_WCNDriver_Ready_r(int handle, unsigned ms_timeout, uint32_t* ready) {
  return Exchange(handle, __func__,
                  Unjudged(ApUtilityCommand(ap::kQueryWcnDriverReady, "CWFQUERYWCNDriverReady")))
      .Need(ready)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then([=] { *ready = 0; })
      .Then(CheckOkStatus)
      .Get("result.m_QueryWCNDriverReadyCnf.result", ready);
}

VELK_RESULT SP_VELK_Switch_WiFiUSB_r(int handle, unsigned ms_timeout, const UTILITY_FLAG_REQ* req,
                                     UTILITY_CNF* cnf) {
  return Exchange(handle, __func__, ApUtilityCommand(ap::kSwitchWifiUsb, "CWFSWITCHWIFIUSB"))
      .Need(cnf)
      .Put("cmd.m_SwitchWiFiUSBReq", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .ExpectSet("result.m_SwitchWiFiUSBCnf.result", kDriverFailed);
}

VELK_RESULT SP_VELK_Set_ATMFlag_r(int handle, unsigned ms_timeout, const UTILITY_FLAG_REQ* req,
                                  UTILITY_CNF* cnf) {
  return Exchange(handle, __func__, ApUtilityCommand(ap::kSetAtmFlag, "CWFSETATMFLAG"))
      .Need(cnf)
      .Put("cmd.m_SetATMFlagReq", req)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_Set_ProductInfo_r(int handle, unsigned ms_timeout,
                                      const SetProductInfo_REQ* req, UTILITY_CNF* cnf) {
  return Exchange(handle, __func__, ApUtilityCommand(ap::kSetProductInfo, "CWFSETPRODUCTINFO"))
      .Need(cnf)
      .Put("cmd.m_SetProductInfo", req)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_GetExternalSDCardPath_r(int handle, unsigned ms_timeout, void* cnf) {
  return Exchange(handle, __func__, ApUtilityCommand(ap::kExternalSdCardPath))
      .Need(cnf)
      .Wait(AtLeastMinimum(ms_timeout));
}

// --- Those that carry nothing but their code

VELK_RESULT SP_VELK_BT_QueryModuleID_r(int handle, unsigned ms_timeout, void* cnf) {
  return Exchange(handle, __func__, ApUtilityCommand(FT_UTILCMD_QUERY_BT_MODULE_ID))
      .Need(cnf)
      .Wait(Exactly(ms_timeout));
}

VELK_RESULT SP_VELK_BTPowerOn_r(int handle, unsigned ms_timeout) {
  return Exchange(handle, __func__, ApUtilityCommand(FT_UTILCMD_BT_POWER_ON))
      .Wait(Exactly(ms_timeout));
}

VELK_RESULT SP_VELK_QueryIfTargetSupportWifiALC_r(int handle, unsigned ms_timeout) {
  return Exchange(handle, __func__, ApUtilityCommand(FT_UTILCMD_CHECK_IF_WIFI_ALC_SUPPORT))
      .Wait(Exactly(ms_timeout));
}

VELK_RESULT SP_VELK_LcdColorTest_r(int handle, unsigned ms_timeout, const void* /*req*/,
                                   void* /*cnf*/) {
  return Exchange(handle, __func__, ApUtilityCommand(ap::kLcdColorTest)).Wait(Exactly(ms_timeout));
}
