#include "VelkHandle/handle_state.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/rf_lte.h"

namespace {

constexpr ConfirmRoute kRoutes[] = {{.id = modem_id::FT_ERF_TEST_CNF,
                                     .handler = "_LTE_ERF_Cnf",
                                     .operation = "type",
                                     .whole_peer = true}};

using modem_id::FT_ERF_TEST_REQ;
constexpr SupportRow kSupport[] = {
    {"VELK_ERf_TxPusch", FT_ERF_TEST_REQ, ERF_TEST_CMD_START_PUSCH_TX},
    {"VELK_ERf_TxPucch", FT_ERF_TEST_REQ, ERF_TEST_CMD_START_PUCCH_TX},
    {"VELK_ERf_TxPrach", FT_ERF_TEST_REQ, ERF_TEST_CMD_START_PRACH_TX},
    {"VELK_ERf_TxSrs", FT_ERF_TEST_REQ, ERF_TEST_CMD_START_SRS_TX},
    {"VELK_ERf_StartMixRx", FT_ERF_TEST_REQ, ERF_TEST_CMD_START_MIX_RX},
    {"VELK_ERf_GetMixRxReport", FT_ERF_TEST_REQ, ERF_TEST_CMD_GET_MIX_RX_RPT},
    {"VELK_ERf_ResetCounter", FT_ERF_TEST_REQ, ERF_TEST_CMD_RESET_COUNTER},
    {"VELK_ERf_StopTestMode", FT_ERF_TEST_REQ, ERF_TEST_CMD_STOP_TEST_MODE},
    {"VELK_ERf_SetTpcSetting", FT_ERF_TEST_REQ, ERF_TEST_CMD_SET_TX_TPC_SETTING},
    {"VELK_ERf_GetTpcSetting", FT_ERF_TEST_REQ, ERF_TEST_CMD_GET_TX_TPC_SETTING},
    {"VELK_ERf_GetRfCapability", FT_ERF_TEST_REQ, ERF_TEST_CMD_GET_RF_CAPABILITY},
    {"VELK_ERf_AfcSingleToneTx", FT_ERF_TEST_REQ, ERF_TEST_CMD_START_AFC_SINGLE_TONE_TX},
    {"VELK_ERf_SetAfcSetting", FT_ERF_TEST_REQ, ERF_TEST_CMD_SET_AFC_SETTING},
    {"VELK_ERf_GetAfcSetting", FT_ERF_TEST_REQ, ERF_TEST_CMD_GET_AFC_SETTING},
    {"VELK_ERf_ApcSingleToneTx", FT_ERF_TEST_REQ, ERF_TEST_CMD_START_TPC_SINGLE_TONE_TX},
    {"VELK_ERf_UpdateRunTimePaGains", FT_ERF_TEST_REQ, ERF_TEST_CMD_SET_TPC_PA_GAIN},
    {"VELK_ERf_GetPowerDectorValue", FT_ERF_TEST_REQ, ERF_TEST_CMD_GET_POWER_DETECTOR_VALUE},
    {"VELK_ERf_Rssi", FT_ERF_TEST_REQ, ERF_TEST_CMD_START_RSSI},
    {"VELK_ERf_SetPathLossSetting", FT_ERF_TEST_REQ, ERF_TEST_CMD_SET_RSSI_SETTING},
    {"VELK_ERf_GetTemperatureInfo", FT_ERF_TEST_REQ, ERF_TEST_CMD_GET_TEMPERATURE_INFO},
    {"VELK_ERf_SetPathFlag", FT_ERF_TEST_REQ, ERF_TEST_CMD_SET_FILTER_PATH_FLAG},
    {"VELK_ERf_StartEtCal", FT_ERF_TEST_REQ, ERF_TEST_CMD_START_ETCAL},
    {"VELK_ERf_GetCoTmsData", FT_ERF_TEST_REQ, ERF_TEST_CMD_GET_GPS_CO_CLOCK_DATA},
    {"VELK_ERf_GetEtPathDelayCheckResult", FT_ERF_TEST_REQ,
     ERF_TEST_CMD_CHECK_ET_PATH_DELAY_SEARCH},
    {"VELK_ERf_Rssi_CaMode", FT_ERF_TEST_REQ, ERF_TEST_CMD_START_RSSI_CA_MODE},
    {"VELK_ERf_StartMixRx_CaMode", FT_ERF_TEST_REQ, ERF_TEST_CMD_START_MIX_RX_CA_Mode},
    {"VELK_ERf_GetMixRxReport_CaMode", FT_ERF_TEST_REQ, ERF_TEST_CMD_GET_MIX_RX_CA_MODE_RPT},
    {"VELK_ERf_SetHrmFlag", FT_ERF_TEST_REQ, ERF_TEST_CMD_SET_HRM_FLAG},
    {"VELK_ERf_SetRxAntenna", FT_ERF_TEST_REQ, ERF_TEST_CMD_RX_ANT_PATH_SEL},
    {"VELK_ERf_GetDpdRfCapability_V5", FT_ERF_TEST_REQ, ERF_TEST_CMD_GET_DPD_RF_CAPABILITY_V5},
    {"VELK_ERf_GetEtRfCapability_V5", FT_ERF_TEST_REQ, ERF_TEST_CMD_GET_ET_RF_CAPABILITY_V5},
    {"VELK_ERf_GetPaBiasBandInfo", FT_ERF_TEST_REQ, ERF_TEST_CMD_GET_PA_TUNNING_BAND_INFO},
    {"VELK_ERf_GetHpueRouteInfo", FT_ERF_TEST_REQ, ERF_TEST_CMD_GET_HPUE_ROUTE_INFO},
};

}  // namespace

extern const Family kLteRf{.name = "LTE radio", .modem = kRoutes, .support = kSupport};
