// The NFC controller. Detections are further answers to the request that has started a mode.
#pragma once

#include "messages/ap/link.h"
#include "sp_velk/nfc_types.h"

namespace ap {

struct NfcTagWrite {
  uint32_t write_type;
  union {
    NFC_Mifare1KData nfc_Mifare1K_data;
    NFC_Mifare4KData nfc_Mifare4K_data;
  } nfc_write_data;
  NFC_NdefData nfc_ndef_data;
};

struct NfcRawRequest {
  uint32_t action;
  uint32_t length;
  union {
    NFC_RawFrame req_data_typeA;
    NFC_RawFrame req_data_typeB;
    NFC_RawFrame req_data_typeFelica;
    NFC_RawFrame req_data_typeJewel;
  } req_data;
};

struct NfcRawResponse {
  uint32_t type;
  uint32_t status;
  union {
    NFC_RawFrame rsp_data_typeA;
    NFC_RawFrame rsp_data_typeB;
    NFC_RawFrame rsp_data_typeFelica;
    NFC_RawFrame rsp_data_typeJewel;
  } rsp_data;
};

struct NfcNdefWrite {
  uint32_t ndef_type;
  union {
    struct {
      uint16_t URLLength;
      uint8_t URLData[515];
    } URL_Data;
    struct {
      uint16_t DataLength;
      uint8_t data[515];
    } TX_Data;
  } ndef_data;
};

struct NfcSettings {
  uint32_t status;
  uint32_t debug_enable;
  uint32_t sw_protocol;
  uint32_t get_capabilities;
  uint32_t sw_ver;
  uint32_t hw_ver;
  uint32_t fw_ver;
  uint32_t reader_mode;
  uint32_t card_mode;
};

struct FT_NFC_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    NFC_SettingReq m_setting_req;
    NFC_RegNotifyReq m_reg_notify_req;
    NFC_SecureReq m_secure_req;
    NFC_DiscoveryReq m_discovery_req;
    NFC_TagReadReq m_tagread_req;
    NfcTagWrite m_tagwrite_req;
    NFC_ActionReq m_tagdisconnect_req;  // also of the order to format a tag
    NfcRawRequest m_tagrawcomm_req;
    NFC_CommReq m_p2pcomm_req;
    NFC_CommReq m_rdcomm_req;
    NFC_TxAlwaysOnReq m_txalways_req;
    NFC_ScriptReq m_script_req;
    NFC_TagUidReq m_script_uid_req;
    NFC_CardModeTestReq m_cardmode_req;
    NFC_ReaderModeReq m_Nfc_als_readerm_req;
    NFC_P2pModeReq m_Nfc_als_p2p_req;
    NFC_CardModeReq m_Nfc_als_cardm_req;
    NFC_PollingReq m_Nfc_polling_req;
    NFC_ActionReq m_Nfc_tx_carr_als_on_req;
    NFC_VirtualCardReq m_Nfc_virtual_card_req;
    struct {
      NFC_PnfcReq pnfc_req;
    } m_Nfc_pnfc_req;
    NFC_OptionReq m_Nfc_test_mode_Setting_req;
    NFC_LoopbackReq m_Nfc_loopback_test_req;
    NFC_SwpTestReq m_Nfc_swp_test_req;
    struct {
      int32_t action;
      NfcNdefWrite ndef_write;
    } m_Nfc_als_readerm_opt_req;
  } cmd;
};

struct FT_NFC_CNF {
  AP_FT_H header;
  uint32_t type;
  uint32_t status;
  union {
    NfcSettings m_setting_cnf;
    NFC_RegNotifyCnf m_reg_notify_cnf;
    NFC_StatusCnf m_secure_cnf;
    struct {
      uint32_t status;
      uint8_t type;
      NFC_DeviceInfo nfc_device_info;
    } m_discovery_cnf;
    NFC_TagReadCnf m_tagread_cnf;
    NFC_TagWriteCnf m_tagwrite_cnf;
    NFC_StatusCnf m_tagdisconnect_cnf;
    NFC_StatusCnf m_tagformat2ndef_cnf;
    NfcRawResponse m_tagrawcomm_cnf;
    NFC_CommCnf m_p2pcomm_cnf;
    NFC_CommCnf m_rdcomm_cnf;
    NFC_ResultCnf m_script_cnf;
    NFC_TagUidCnf m_script_uid_cnf;
    NFC_ResultCnf m_Nfc_als_readerm_cnf;
    NFC_ReaderNtf m_Nfc_als_readerm_ntf;
    NFC_ResultCnf m_Nfc_als_p2p_cnf;
    NFC_P2pNtf m_nNfc_als_p2p_ntf;
    NFC_ResultCnf m_Nfc_als_cardm_cnf;
    NFC_ResultCnf m_Nfc_polling_cnf;
    NFC_PollingNtf m_Nfc_polling_func_ntf;
    NFC_ResultCnf m_Nfc_tx_carr_als_on_cnf;
    NFC_ResultCnf m_Nfc_virtual_card_cnf;
    NFC_PnfcCnf m_Nfc_pnfc_cnf;
    NFC_VersionCnf m_Nfc_sw_Version_cnf;
    NFC_ResultCnf m_Nfc_test_mode_Setting_cnf;
    NFC_ResultCnf m_Nfc_loopback_test_cnf;
    NFC_ResultCnf m_Nfc_swp_test_cnf;
    NFC_ReaderOptCnf m_Nfc_als_readerm_opt_cnf;
    NFC_SeListCnf m_Nfc_als_se_get_list;
    NFC_ChipVersionCnf m_Nfc_chip_ver_cnf;
  } result;
};

}  // namespace ap
