#include "Utilities/Primitive/ft_names.h"

#include <algorithm>
#include <cstdint>
#include <span>

#include "messages/ap/codes/message_ids.h"
#include "messages/modem/codes/message_ids.h"

namespace {

struct CodeName {
  std::uint32_t code;
  const char* name;
};
using NameList = std::span<const CodeName>;  // sorted by code

// For each enumeration X in messages/*/codes/, the build writes the list kXNames.
#include "code_names.inc"

struct SubProtocol {
  std::uint16_t request;
  std::uint16_t confirm;
  NameList operations;
  const char* unnamed = "";  // for codes without a name, up to the last that has one
};

constexpr SubProtocol kModem[] = {
    {modem_id::FT_RF_TEST_REQ, modem_id::FT_RF_TEST_CNF, kGsmOperationNames},
    {modem_id::FT_UTILITY_COMMAND_REQ, modem_id::FT_UTILITY_COMMAND_CNF, kUtilityOperationNames},
    {modem_id::FT_FAT_OPERATION, modem_id::FT_FAT_OPERATION, kFT_FAT_OPNames, "N/A"},
    {modem_id::FT_URF_TEST_REQ, modem_id::FT_URF_TEST_CNF, kUrfOperationNames},
    {modem_id::FT_TDMB_REQ, modem_id::FT_TDMB_CNF, kTdmbOperationNames},
    {modem_id::FT_MISC_REQ, modem_id::FT_MISC_CNF, kMiscOperationNames},
    {modem_id::FT_CMMB_REQ, modem_id::FT_CMMB_CNF, kCmmbOperationNames},
    {modem_id::FT_CUSTOMER_REQ, modem_id::FT_CUSTOMER_CNF, kCustomerOperationNames},
    {modem_id::FT_MISC_EX_REQ, modem_id::FT_MISC_EX_CNF, kMiscExOperationNames},
    {modem_id::FT_AUX_REQ, modem_id::FT_AUX_CNF, kAuxOperationNames},
    {modem_id::FT_MATV_REQ, modem_id::FT_MATV_CNF, kMatvOperationNames},
    {modem_id::FT_L4AUD_EX_REQ, modem_id::FT_L4AUD_EX_CNF, kL4AudExOperationNames},
    {modem_id::FT_NFC_REQ_MSG_T, modem_id::FT_NFC_CNF_MSG_T, kNfcOperationNames},
    {modem_id::FT_GPS_REQ_MSG_T, modem_id::FT_GPS_CNF_MSG_T, kGpsOperationNames},
    {modem_id::FT_ERF_TEST_REQ, modem_id::FT_ERF_TEST_CNF, kErfOperationNames},
    {modem_id::FT_MMRF_TEST_REQ, modem_id::FT_MMRF_TEST_CNF, kMmrfOperationNames},
    {modem_id::FT_NRF_TEST_REQ, modem_id::FT_NRF_TEST_CNF, kNrfOperationNames, "NA"},
};

constexpr SubProtocol kAp[] = {
    {ap_id::FT_UTILITY_COMMAND_REQ, ap_id::FT_UTILITY_COMMAND_CNF, kUtilityOperationNames},
    {ap_id::FT_CUSTOMER_REQ, ap_id::FT_CUSTOMER_CNF, kCustomerOperationNames},
    {ap_id::FT_L4AUD_REQ, ap_id::FT_L4AUD_CNF, kApL4AudioOperationNames},
    {ap_id::FT_CCT_REQ, ap_id::FT_CCT_CNF, kApCameraOperationNames},
    {ap_id::FT_WM_WIFI_REQ, ap_id::FT_WM_WIFI_CNF, kApWifiOperationNames},
    {ap_id::AP_FT_BT_REQ, ap_id::AP_FT_BT_CNF, kApBluetoothOperationNames},
    {ap_id::AP_FT_FM_REQ, ap_id::AP_FT_FM_CNF, kApFmRadioOperationNames},
    {ap_id::FT_BATT_READ_INFO_REQ, ap_id::FT_BATT_READ_INFO_CNF, kApBatteryOperationNames},
    {ap_id::FT_GPS_REQ, ap_id::FT_GPS_CNF, kApGpsOperationNames},
    {ap_id::FT_GSENSOR_REQ, ap_id::FT_GSENSOR_CNF, kApGSensorOperationNames},
    {ap_id::FT_GYROSENSOR_REQ, ap_id::FT_GYROSENSOR_CNF, kApGyroscopeOperationNames},
    {ap_id::FT_NFC_REQ, ap_id::FT_NFC_CNF, kApNfcOperationNames},
    {ap_id::FT_ADC_REQ, ap_id::FT_ADC_CNF, kApAdcOperationNames},
    {ap_id::FT_EMMC_REQ, ap_id::FT_EMMC_CNF, kApEmmcOperationNames},
    {ap_id::FT_CRYPTFS_REQ, ap_id::FT_CRYPTFS_CNF, kApCryptfsOperationNames},
    {ap_id::FT_MODEM_REQ, ap_id::FT_MODEM_CNF, kApModemOperationNames},
    {ap_id::FT_GET_SIM_REQ, ap_id::FT_GET_SIM_CNF, kApSimCountOperationNames},
    {ap_id::FT_DRMKEY_INSTALL_REQ, ap_id::FT_DRMKEY_INSTALL_CNF, kApDrmKeyOperationNames},
    {ap_id::FT_HDCP_REQ, ap_id::FT_HDCP_CNF, kApHdcpOperationNames},
    {ap_id::FT_SPECIALTEST_REQ, ap_id::FT_SPECIALTEST_CNF, kApSpecialTestOperationNames},
    {ap_id::FT_SIM_DETECT_REQ, ap_id::FT_SIM_DETECT_CNF, kApSimDetectionOperationNames},
    {ap_id::FT_FILE_OPERATION_REQ, ap_id::FT_FILE_OPERATION_CNF, kApFileOperationOperationNames},
    {ap_id::FT_RATCONFIG_REQ, ap_id::FT_RATCONFIG_CNF, kApRatOperationNames},
    {ap_id::FT_MSIM_REQ, ap_id::FT_MSIM_CNF, kApMultiSimOperationNames},
    {ap_id::FT_TARGETLOG_CTRL_REQ, ap_id::FT_TARGETLOG_CTRL_CNF, kApTargetLogOperationNames},
    {ap_id::FT_APDB_REQ, ap_id::FT_APDB_CNF, kApDatabaseOperationNames},
    {ap_id::FT_ATTESTATIONKEY_INSTALL_REQ, ap_id::FT_ATTESTATIONKEY_INSTALL_CNF,
     kApAttestationKeyOperationNames},
    {ap_id::FT_SYSENV_REQ, ap_id::FT_SYSENV_CNF, kApSystemEnvironmentOperationNames},
    {ap_id::FT_TARGETCLOCK_REQ, ap_id::FT_TARGETCLOCK_CNF, kApClockOperationNames},
    {ap_id::FT_DISCONNECT_REQ, ap_id::FT_DISCONNECT_CNF, kApTargetControlOperationNames},
};

// Audio, camera, radio and wireless requests are left out of the modem's trace.
constexpr std::uint16_t kUntraced[] = {
    modem_id::FT_L4AUD_REQ,
    modem_id::FT_L4AUD_CNF,
    modem_id::FT_CCT_REQ,
    modem_id::FT_CCT_CNF,
    modem_id::FT_WIFI_WNDRV_SET_REQ,
    modem_id::FT_WIFI_WNDRV_SET_CNF,
    modem_id::FT_WIFI_WNDRV_QUERY_REQ,
    modem_id::FT_WIFI_WNDRV_QUERY_CNF,
    modem_id::FT_WIFI_REQ,
    modem_id::FT_WIFI_CNF,
    modem_id::FT_BT_REQ,
    modem_id::FT_BT_CNF,
    modem_id::FT_FM_REQ,
    modem_id::FT_FM_CNF,
};

const char* FindName(NameList names, unsigned code, const char* unnamed, const char* beyond) {
  const auto row = std::ranges::lower_bound(names, code, {}, &CodeName::code);
  if (row == names.end()) return beyond;
  return row->code == code ? row->name : unnamed;
}

const char* FindOperationName(std::span<const SubProtocol> all, unsigned id, unsigned operation) {
  const auto found = std::ranges::find_if(
      all, [id](const SubProtocol& one) { return one.request == id || one.confirm == id; });
  if (found == all.end()) return "NO_TYPE";
  return FindName(found->operations, operation, found->unnamed, "NO_TYPE");
}

}  // namespace

const char* GetFtMessageIdName(unsigned id) {
  return FindName(kModemMessageNames, id, "N/A", "PRIMITIVE_TYPE_ERROR");
}

const char* GetApMessageIdName(unsigned id) {
  return FindName(kApMessageNames, id, "N/A", nullptr);
}

const char* GetModemFtOpTypeName(unsigned message_id, unsigned operation) {
  if (std::ranges::find(kUntraced, message_id) != std::end(kUntraced)) return nullptr;
  return FindOperationName(kModem, message_id, operation);
}

const char* GetFtOpTypeName(unsigned ap_message_id, unsigned operation) {
  return FindOperationName(kAp, ap_message_id, operation);
}

const char* GetFtaCommandName(unsigned code) {
  constexpr const char* kUnknown = " *** Un-interpreted command *** ";
  return FindName(kFtaCommandNames, code, kUnknown, kUnknown);
}
