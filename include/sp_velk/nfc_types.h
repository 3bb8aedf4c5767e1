// The records of sp_velk/nfc.h. Types, rates and results are numbered by the phone's controller.
#ifndef SP_VELK_NFC_TYPES_H
#define SP_VELK_NFC_TYPES_H

#include "velk/types.h"

// --- Shared by several commands

typedef struct NFC_ActionReq {
  uint32_t action;
} NFC_ActionReq;

typedef struct NFC_StatusCnf {
  uint32_t status;
} NFC_StatusCnf;

typedef struct NFC_ResultCnf {
  int32_t result;
} NFC_ResultCnf;

// --- Settings and discovery

typedef struct NFC_SettingReq {
  uint32_t nfc_enable;
  uint32_t debug_enable;
  uint32_t sw_protocol;
  uint32_t get_capabilities;
} NFC_SettingReq;

typedef struct NFC_SettingCnf {
  uint32_t status;
  uint32_t feature_enable;  // repeats the next
  uint32_t debug_enable;
  uint32_t sw_protocol;
  uint32_t get_capabilities;
  uint32_t sw_ver;
  uint32_t hw_ver;
  uint32_t fw_ver;
  uint32_t reader_mode;
  uint32_t card_mode;
} NFC_SettingCnf;

typedef struct NFC_RegNotifyReq {
  uint32_t reg_type;
} NFC_RegNotifyReq;

typedef struct NFC_RegNotifyCnf {
  uint32_t status;
  uint32_t se;  // secure element
  uint32_t se_status;
  uint32_t se_type;
  uint32_t length;
} NFC_RegNotifyCnf;

typedef struct NFC_SecureReq {
  uint32_t set_SEtype;
} NFC_SecureReq;

typedef struct NFC_DiscoveryReq {
  uint32_t dis_type;
  uint32_t duration;
} NFC_DiscoveryReq;

typedef struct NFC_P2pInfo {
  uint32_t p2p_type;
} NFC_P2pInfo;

typedef struct NFC_TagInfo {
  uint32_t tag_type;
  uint32_t card_type;
  uint32_t uid;
  uint32_t sak;
  uint32_t atag;
  uint32_t appdata;
  uint32_t maxdatarate;
} NFC_TagInfo;

typedef union NFC_DeviceInfo {
  NFC_P2pInfo nfc_p2p_info;
  NFC_TagInfo nfc_tag_info;
} NFC_DeviceInfo;

typedef struct NFC_DiscoveryCnf {
  uint32_t status;
  uint32_t type;  // 0 to 255
  NFC_DeviceInfo nfc_device_info;
} NFC_DiscoveryCnf;

// --- Tags and peers

typedef struct NFC_Mifare1KData {
  uint32_t address;
  uint16_t data[4];
} NFC_Mifare1KData;

typedef struct NFC_Mifare4KData {
  uint32_t sector;
  uint32_t block;
  uint16_t data[16];
} NFC_Mifare4KData;

typedef struct NFC_NdefData {
  uint32_t ndef_type;
  uint32_t length;
  uint16_t data[256];
} NFC_NdefData;

// Use the view that fits the tag. All of it travels, whatever the view.
typedef union NFC_TagData {
  NFC_Mifare1KData nfc_Mifare1K_data;
  NFC_Mifare4KData nfc_Mifare4K_data;
  NFC_NdefData nfc_ndef_data;
} NFC_TagData;

typedef struct NFC_TagReadReq {
  uint32_t read_type;
  uint32_t address;
  uint32_t sector;
  uint32_t block;
  uint8_t AuthentificationKey VELK_SECRET;  // the key's first byte; no more of it is sent
} NFC_TagReadReq;

typedef struct NFC_TagReadCnf {
  uint32_t status;
  uint32_t type;
  NFC_TagData nfc_read_data;
} NFC_TagReadCnf;

typedef struct NFC_TagWriteReq {
  uint32_t write_type;
  NFC_TagData nfc_write_data;
} NFC_TagWriteReq;

typedef struct NFC_TagWriteCnf {
  uint32_t status;
  uint32_t wrtie_type;  // so the phone spells it
} NFC_TagWriteCnf;

typedef struct NFC_RawFrame {
  uint32_t length;  // at most 256; all bytes travel all the same
  uint8_t data[256];
} NFC_RawFrame;

typedef struct NFC_RawCommReq {
  uint32_t action;
  uint32_t length;
  NFC_RawFrame req_data;
} NFC_RawCommReq;

typedef struct NFC_RawCommCnf {
  uint32_t type;
  uint32_t status;
  NFC_RawFrame rsp_data;
} NFC_RawCommCnf;

typedef struct NFC_CommReq {
  uint32_t action;
  uint32_t length;
} NFC_CommReq;

typedef struct NFC_CommCnf {
  uint32_t status;
  uint32_t length;
} NFC_CommCnf;

// --- Tests

typedef struct NFC_ScriptReq {
  uint32_t type;
  uint32_t action;
} NFC_ScriptReq;

typedef struct NFC_TxAlwaysOnReq {
  uint32_t type;
  uint32_t action;
  uint8_t modulation_type;
  uint8_t bitrate;
} NFC_TxAlwaysOnReq;

typedef struct NFC_CardModeTestReq {
  uint32_t type;
  uint32_t action;
  uint16_t technology;
  uint16_t protocols;
} NFC_CardModeTestReq;

typedef struct NFC_TagUidReq {
  uint32_t type;
  uint32_t action;
  uint32_t uid_type;
  uint16_t data[7];
} NFC_TagUidReq;

typedef struct NFC_TagUidCnf {
  int32_t result;
  uint32_t uid_type;
  uint16_t data[7];
} NFC_TagUidCnf;

typedef struct NFC_VirtualCardReq {
  uint32_t action;
  uint32_t supporttype;
  uint32_t typeF_datarate;
} NFC_VirtualCardReq;

typedef struct NFC_PnfcReq {
  uint32_t action;
  int32_t datalen;  // at most 256; below 0 no data are sent
  uint8_t data[256];
} NFC_PnfcReq;

typedef struct NFC_PnfcCnf {
  uint32_t result;
  uint32_t datalen;
  uint8_t data[256] VELK_COUNTED_BY(datalen);
} NFC_PnfcCnf;

typedef struct NFC_OptionReq {
  uint16_t forceDownLoad;
  uint16_t TagAutoPresenceChk;
} NFC_OptionReq;

typedef struct NFC_LoopbackReq {
  int8_t action;
} NFC_LoopbackReq;

typedef struct NFC_SwpTestReq {
  int32_t action;
  int32_t SEmap;
} NFC_SwpTestReq;

typedef struct NFC_VersionCnf {
  uint16_t fw_ver;
  uint16_t hw_ver;
  char mw_ver[19];  // the middleware's; without a NUL when it is that long
} NFC_VersionCnf;

typedef struct NFC_ChipVersionCnf {
  uint32_t chip_ver;
} NFC_ChipVersionCnf;

// --- Engineering modes

typedef enum NFC_MODE_ACTION VELK_ENUM {
  NFC_MODE_START = 0,
  NFC_MODE_STOP = 1,
} NFC_MODE_ACTION;

typedef struct NFC_ReaderModeReq {
  NFC_MODE_ACTION action;
  uint32_t supporttype;
  uint32_t typeA_datarate;
  uint32_t typeB_datarate;
  uint32_t typeV_datarate;
  uint32_t typeF_datarate;
  uint32_t typeV_subcarrier;
} NFC_ReaderModeReq;

typedef struct NFC_P2pModeReq {
  NFC_MODE_ACTION action;
  uint32_t supporttype;
  uint32_t typeA_datarate;
  uint32_t typeF_datarate;
  uint32_t mode;
  uint32_t role;
  uint32_t isDisableCardM;
} NFC_P2pModeReq;

typedef struct NFC_CardModeReq {
  NFC_MODE_ACTION action;
  uint32_t SWNum;
  uint32_t supporttype;
  uint32_t fgvirtualcard;
} NFC_CardModeReq;

typedef struct NFC_PollingReq {
  NFC_MODE_ACTION action;
  uint32_t phase;
  uint32_t Period;
  uint32_t enablefunc;
  NFC_P2pModeReq p2pM;
  NFC_CardModeReq cardM;
  NFC_ReaderModeReq readerM;
} NFC_PollingReq;

typedef struct NFC_ReaderNtf {
  int32_t result;
  uint32_t isNDEF;
  uint32_t UidLen;
  uint8_t Uid[552] VELK_COUNTED_BY(UidLen);
} NFC_ReaderNtf;

typedef struct NFC_P2pNtf {
  int32_t link_status;
} NFC_P2pNtf;

// With any other the union is empty.
typedef enum NFC_DETECT_TYPE VELK_ENUM {
  NFC_DETECT_READER = 1,
  NFC_DETECT_P2P = 2,
  NFC_DETECT_CARD = 4,
} NFC_DETECT_TYPE;

typedef struct NFC_PolledTag {
  int32_t result;
  uint32_t isNDEF;
  uint32_t UidLen;
  uint8_t Uid[548] VELK_COUNTED_BY(UidLen);
} NFC_PolledTag;

typedef union NFC_Detection {
  NFC_PolledTag reader;
  NFC_P2pNtf p2p;
  NFC_ResultCnf card;
} NFC_Detection;

typedef struct NFC_PollingNtf {
  NFC_DETECT_TYPE detecttype;
  NFC_Detection ntf;
} NFC_PollingNtf;

// With any other a write sends no data.
typedef enum NFC_NDEF_TYPE VELK_ENUM {
  NFC_NDEF_URL = 0,
  NFC_NDEF_PAYLOAD = 1,
} NFC_NDEF_TYPE;

typedef struct NFC_ReaderOptReq {
  int32_t action;  // 0 reads the tag's NDEF message; any other writes one
  uint32_t unused1;
  NFC_NDEF_TYPE ndef_type;
  uint32_t unused2;
  uint16_t length;  // at most 515
  uint8_t data[515];
} NFC_ReaderOptReq;

typedef struct NFC_NdefRead {
  uint32_t length;
  uint32_t ndef_type;
  uint8_t recordId[32];
  uint8_t lang[3];
  uint8_t recordFlags;
  uint8_t recordTnf;
  uint8_t data[515] VELK_COUNTED_BY(length);
} NFC_NdefRead;

typedef struct NFC_ReaderOptCnf {
  uint32_t result;
  NFC_NdefRead ndef_read;  // zeros after a write
} NFC_ReaderOptCnf;

typedef struct NFC_SeInfo {
  uint32_t seid;
  uint32_t unused[5] VELK_UNUSED;
} NFC_SeInfo;

typedef struct NFC_SeListCnf {
  uint32_t status;
  NFC_SeInfo SeInfor[3] VELK_COUNTED_BY(SeCount);
  uint8_t SeCount;
} NFC_SeListCnf;

#endif
