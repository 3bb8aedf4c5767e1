// The controller's settings and versions.
#include "ApVELK/NFC/nfc.h"

VELK_RESULT SP_VELK_NFC_Setting_r(int handle, unsigned ms_timeout, const NFC_SettingReq* req,
                                  NFC_SettingCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::NFC_OP_SETTING, "CWFNFCSettings"))
      .Need(req, cnf)
      .Put("cmd.m_setting_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_setting_cnf", cnf, {Called("feature_enable", "debug_enable")}));
}

VELK_RESULT SP_VELK_NFC_RegNotify_r(int handle, unsigned ms_timeout, const NFC_RegNotifyReq* req,
                                    NFC_RegNotifyCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::NFC_OP_REG_NOTIFY, "CWFNFCRegNotify"))
      .Need(req, cnf)
      .Put("cmd.m_reg_notify_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_reg_notify_cnf", cnf));
}

VELK_RESULT SP_VELK_NFC_SecureElement_r(int handle, unsigned ms_timeout, const NFC_SecureReq* req,
                                        NFC_StatusCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::NFC_OP_SECURE_ELEMENT, "CWFNFCSecure"))
      .Need(req, cnf)
      .Put("cmd.m_secure_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_secure_cnf", cnf));
}

VELK_RESULT SP_VELK_NFC_Option_r(int handle, unsigned ms_timeout, const NFC_OptionReq* req,
                                 NFC_ResultCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::NFC_OP_TESTMODE_SETTING, "CWFNFCOPTION"))
      .Need(req, cnf)
      .Put("cmd.m_Nfc_test_mode_Setting_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_Nfc_test_mode_Setting_cnf", cnf));
}

VELK_RESULT SP_VELK_NFC_VERSION_QUERY_r(int handle, unsigned ms_timeout, NFC_VersionCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::NFC_OP_SW_VERSION, "CWFNFCVERSIONQUERY"))
      .Need(cnf)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_Nfc_sw_Version_cnf", cnf));
}

VELK_RESULT SP_VELK_NFC_HW_Version_Test_r(int handle, unsigned ms_timeout,
                                          NFC_ChipVersionCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::NFC_OP_CHIP_VERSION, "CWFNFCHWVERTEST"))
      .Need(cnf)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_Nfc_chip_ver_cnf", cnf));
}
