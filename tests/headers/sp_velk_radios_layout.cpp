// Where callers expect the members of the radios' records.
#include "sp_velk/bluetooth.h"
#include "sp_velk/fm.h"
#include "sp_velk/gps.h"
#include "sp_velk/nfc.h"
#include "sp_velk/wifi.h"
#include "sp_velk/wifi_chip.h"
#include "sp_velk/wifi_library.h"

static_assert(offsetof(BT_HCI_COMMAND, cmd) == 3 && offsetof(BT_HCI_EVENT, parms) == 5);
static_assert(sizeof(BT_HCI_BUFFER) == 1028 && sizeof(BT_HCI_PACKET) == 1028);
static_assert(offsetof(BT_NVRAM_READ_RESULT, len) == 64 &&
              offsetof(BT_NVRAM_READ_RESULT_V2, len) == 512);
static_assert(offsetof(BT_NVRAM_WRITE_CMD, len) == 68 &&
              offsetof(BT_NVRAM_WRITE_CMD_V2, len) == 516);
static_assert(sizeof(GPS_ACK_BUF) == 1028 && offsetof(GPS_CMD, buff) == 4);

static_assert(sizeof(FM_RDS_TX_REQ_T) == 22 && offsetof(FM_RDS_TX_REQ_T, pi_code) == 4);
static_assert(sizeof(FM_AutoScan_CNF_T) == 52 && sizeof(FM_RDS_Status_CNF_T) == 68);
static_assert(sizeof(FM_RDSGroupCounter) == 132 && sizeof(FM_RDSLogData) == 1504);

static_assert(sizeof(NFC_TagReadCnf) == 528 && sizeof(NFC_RawCommCnf) == 268);
static_assert(sizeof(NFC_ReaderOptCnf) == 564 && sizeof(NFC_SeListCnf) == 80);
static_assert(sizeof(NFC_VersionCnf) == 24 && sizeof(NFC_PollingReq) == 88);
static_assert(sizeof(NFC_ReaderNtf) == 564 && sizeof(NFC_PollingNtf) == 564);
static_assert(offsetof(NFC_ReaderOptReq, ndef_type) == 8 && offsetof(NFC_ReaderOptReq, data) == 18);

static_assert(sizeof(WIFI_QUERY_DEVICE) == 148 && sizeof(WIFI_C0C1_Calibration_CNF) == 108);
static_assert(sizeof(WIFI_PL_CALIBRATION_REQ) == 448 && sizeof(WIFI_PL_CALIBRATION_CNF) == 416);
static_assert(offsetof(WIFI_TX_PARAM_T, gain) == 24 && offsetof(WIFI_TX_PARAM_T, at_5) == 40);
static_assert(offsetof(CapBuffer, phy.phy_value.channel_band_dbdc) == 40);
static_assert(offsetof(CapBuffer, antSwap) == 88 && sizeof(WFMSTRoot) == 45 * sizeof(void*));
