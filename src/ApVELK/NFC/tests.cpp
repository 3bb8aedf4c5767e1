// The tests that a phone runs on its controller.
#include <algorithm>

#include "ApVELK/NFC/nfc.h"

VELK_RESULT SP_VELK_NFC_TxAlwaysOn_r(int handle, unsigned ms_timeout, const NFC_TxAlwaysOnReq* req,
                                     NFC_ResultCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::NFC_OP_TX_ALWAYSON_TEST, "CWFNFCTxAlwaysOn"))
      .Need(req, cnf)
      .Put("cmd.m_txalways_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_script_cnf", cnf));
}

VELK_RESULT SP_VELK_NFC_TxAlwaysOnWOACK_r(int handle, unsigned ms_timeout,
                                          const NFC_TxAlwaysOnReq* req, NFC_ResultCnf* cnf) {
  return Exchange(handle, __func__,
                  NfcCommand(ap::NFC_OP_TX_ALWAYSON_WO_ACK_TEST, "CWFNFCTxAlwaysOnWOACK"))
      .Need(req, cnf)
      .Put("cmd.m_txalways_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_script_cnf", cnf));
}

VELK_RESULT SP_VELK_NFC_ReaderModeTest_r(int handle, unsigned ms_timeout, const NFC_ScriptReq* req,
                                         NFC_ResultCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::kNfcReaderModeTest, "CWFNFCReaderModeTest"))
      .Need(req, cnf)
      .Put("cmd.m_script_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_script_cnf", cnf));
}

VELK_RESULT SP_VELK_NFC_P2PModeTest_r(int handle, unsigned ms_timeout, const NFC_ScriptReq* req,
                                      NFC_ResultCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::kNfcP2pModeTest, "CWFNFCP2PModeTest"))
      .Need(req, cnf)
      .Put("cmd.m_script_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_script_cnf", cnf));
}

VELK_RESULT SP_VELK_NFC_SWPSelfTest_r(int handle, unsigned ms_timeout, const NFC_ScriptReq* req,
                                      NFC_ResultCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::kNfcSwpSelfTest, "CWFNFCSWPSelfTest"))
      .Need(req, cnf)
      .Put("cmd.m_script_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_script_cnf", cnf));
}

VELK_RESULT SP_VELK_NFC_AntennaSelfTest_r(int handle, unsigned ms_timeout, const NFC_ScriptReq* req,
                                          NFC_ResultCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::kNfcAntennaSelfTest, "CWFNFCAntennaSelfTest"))
      .Need(req, cnf)
      .Put("cmd.m_script_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_script_cnf", cnf));
}

VELK_RESULT SP_VELK_NFC_TagUidRW_r(int handle, unsigned ms_timeout, const NFC_TagUidReq* req,
                                   NFC_TagUidCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::kNfcTagUidRw, "CWFNFCTagUidRW"))
      .Need(req, cnf)
      .Put("cmd.m_script_uid_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_script_uid_cnf", cnf));
}

VELK_RESULT SP_VELK_NFC_CardModeTest_r(int handle, unsigned ms_timeout,
                                       const NFC_CardModeTestReq* req, NFC_ResultCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::kNfcCardModeTest, "CWFNFCCardModeTest"))
      .Need(req, cnf)
      .Put("cmd.m_cardmode_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_script_cnf", cnf));
}

VELK_RESULT SP_VELK_NFC_TX_Carrier_Signal_AlsOn_r(int handle, unsigned ms_timeout,
                                                  const NFC_ActionReq* req, NFC_ResultCnf* cnf) {
  return Exchange(handle, __func__,
                  NfcCommand(ap::NFC_OP_TX_CARRIER_ALS_ON, "CWFNFCTXCARRIERSIGNAL"))
      .Need(req, cnf)
      .Put("cmd.m_Nfc_tx_carr_als_on_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_Nfc_tx_carr_als_on_cnf", cnf));
}

VELK_RESULT SP_VELK_NFC_Virtural_Card_Func_r(int handle, unsigned ms_timeout,
                                             const NFC_VirtualCardReq* req, NFC_ResultCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::NFC_OP_VIRTUAL_CARD, "CWFNFCVIRTUALCARDFUNC"))
      .Need(req, cnf)
      .Put("cmd.m_Nfc_virtual_card_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_Nfc_virtual_card_cnf", cnf));
}

VELK_RESULT SP_VELK_NFC_Loopback_Test_r(int handle, unsigned ms_timeout, const NFC_LoopbackReq* req,
                                        NFC_ResultCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::NFC_OP_LOOPBACK_TEST, "CWFNFCLOOPBACKTEST"))
      .Need(req, cnf)
      .Put("cmd.m_Nfc_loopback_test_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_Nfc_loopback_test_cnf", cnf));
}

VELK_RESULT SP_VELK_NFC_SWP_Test_r(int handle, unsigned ms_timeout, const NFC_SwpTestReq* req,
                                   NFC_ResultCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::NFC_OP_SWP_TEST, "CWFNFCSWPTEST"))
      .Need(req, cnf)
      .Put("cmd.m_Nfc_swp_test_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_Nfc_swp_test_cnf", cnf));
}

VELK_RESULT SP_VELK_NFC_PNFC_COMMAND_r(int handle, unsigned ms_timeout, const NFC_PnfcReq* req,
                                       NFC_PnfcCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::NFC_OP_PNFC_CMD, "CWFNFCPNFCCOMMAND"))
      .Need(req, cnf)
      .Then([&](Exchange& exchange) {
        exchange.Put("cmd.m_Nfc_pnfc_req.pnfc_req", req,
                     {First("data", std::max(req->datalen, 0))});
      })
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_Nfc_pnfc_cnf", cnf));
}
