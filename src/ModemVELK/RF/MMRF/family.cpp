#include "VelkHandle/handle_state.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/rf_mmrf.h"

namespace {

constexpr ConfirmRoute kRoutes[] = {{.id = modem_id::FT_MMRF_TEST_CNF,
                                     .handler = "_MMRF_Cnf",
                                     .operation = "type",
                                     .whole_peer = true}};

using modem_id::FT_MMRF_TEST_REQ;
constexpr SupportRow kSupport[] = {
    {"VELK_MMRf_GetAfcSetting", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_GET_AFC_SETTING},
    {"VELK_MMRf_SetAfcSetting", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_SET_AFC_SETTING},
    {"VELK_MMRf_GetAfcSettingV2", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_GET_AFC_SETTING_V2},
    {"VELK_MMRf_SetAfcSettingV2", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_SET_AFC_SETTING_V2},
    {"VELK_MMRf_XtalTmsCalibrated", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_XTAL_TMS_CALIBRATED},
    {"VELK_MMRf_GetCoTmsData", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_GET_COTMS_DATA},
    {"VELK_MMRf_SetCoTmsData", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_SET_COTMS_DATA},
    {"VELK_MMRf_AfcAacCal", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_AFC_AAC_CAL},
    {"VELK_MMRf_GetAfcSettingV3", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_GET_AFC_SETTING_V3},
    {"VELK_MMRf_SetAfcSettingV3", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_SET_AFC_SETTING_V3},
    {"VELK_MMRf_HeaterControl", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_HEATER_CONTROL},
    {"VELK_MMRf_GetCoTmsDataV3", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_GET_COTMS_DATA_V3},
    {"VELK_MMRf_SetCoTmsDataV3", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_SET_COTMS_DATA_V3},
    {"VELK_MMRf_EN_TestStop_V7", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_EN_STOP},
    {"VELK_MMRf_EN_StartSingleToneTx_V7", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_EN_START_CW_TX_TONE},
    {"VELK_MMRf_EN_FetchTxPdValue_V7", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_EN_FETCH_CW_TX_PD_VALUE},
    {"VELK_MMRf_EN_GetRxGainInfo_V7", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_EN_GET_RX_GAIN_INFO},
    {"VELK_MMRf_EN_Rssi_V7", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_EN_CW_RSSI},
    {"VELK_MMRf_EN_ContRx_V7", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_EN_START_CW_CONT_RX},
    {"VELK_MMRf_GetRfCapability", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_GET_RF_CAPABILITY},
    {"VELK_MMRf_EN_QueryRunTimeBlkNumByRoute_V7", FT_MMRF_TEST_REQ,
     MMRF_TEST_CMD_EN_QUERY_BLK_NUM_BY_ROUTE},
    {"VELK_MMRf_QueryCarKitMappingInfoV7", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_QUERY_CMR_INFO_V7},
    {"VELK_MMRf_QueryCarKitMappingInfoV7_DS_DataPtr", FT_MMRF_TEST_REQ,
     MMRF_TEST_CMD_QUERY_CMR_INFO_V7},
    {"VELK_MMRf_QueryCarKitMappingInfoV7_DS_cnt", FT_MMRF_TEST_REQ,
     MMRF_TEST_CMD_QUERY_CMR_INFO_V7},
    {"VELK_MMRf_GetMaxPrfPerRoute_V7", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_QUERY_PER_ROUTE_MAX_PRF},
    {"VELK_MMRf_EN_QueryConfig_V7_2", FT_MMRF_TEST_REQ, MMRF_TEST_CMD_EN_QUERY_CONFIG_V7_2},
    {"VELK_MMRf_EN_QueryRunTimeBlkNumByRoute_V7_2", FT_MMRF_TEST_REQ,
     MMRF_TEST_CMD_EN_QUERY_BLK_NUM_BY_ROUTE_V7_2},
    {"VELK_MMRf_GetMaxPrfPerRoute_V7_2", FT_MMRF_TEST_REQ,
     MMRF_TEST_CMD_QUERY_PER_ROUTE_MAX_PRF_V7_2},
};

}  // namespace

extern const Family kMultiModeRf{.name = "multi-mode radio", .modem = kRoutes, .support = kSupport};
