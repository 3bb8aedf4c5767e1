#include "VelkHandle/handle_state.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/rf_3g.h"

namespace {

constexpr ConfirmRoute kRoutes[] = {{modem_id::FT_URF_TEST_CNF, "_3Grf_Cnf", "type"}};

using modem_id::FT_URF_TEST_REQ;
constexpr SupportRow kSupport[] = {
    {"VELK_3Grf_TxAccess", FT_URF_TEST_REQ, URF_TEST_CMD_TXACCESS},
    {"VELK_3Grf_TestStop", FT_URF_TEST_REQ, URF_TEST_CMD_STOP},
    {"VELK_3Grf_TxDpch", FT_URF_TEST_REQ, URF_TEST_CMD_TX_DPCH},
    {"VELK_3Grf_RxDpch", FT_URF_TEST_REQ, URF_TEST_CMD_RX_DPCH},
    {"VELK_3Grf_Rssi", FT_URF_TEST_REQ, URF_TEST_CMD_RSSI},
    {"VELK_3Grf_Rscp", FT_URF_TEST_REQ, URF_TEST_CMD_RSCP},
    {"VELK_3Grf_AFC", FT_URF_TEST_REQ, URF_TEST_CMD_AFC},
    {"VELK_3Grf_Set_Tx_PaApc", FT_URF_TEST_REQ, URF_TEST_CMD_TX_PAAPC},
    {"VELK_3Grf_GetRFID", FT_URF_TEST_REQ, URF_TEST_CMD_GET_RFID},
    {"VELK_3Grf_GetPwrDtStep", FT_URF_TEST_REQ, URF_TEST_CMD_GET_PWR_DT_STEP},
    {"VELK_3Grf_GetPwrDtDac", FT_URF_TEST_REQ, URF_TEST_CMD_GET_PWR_DT_DAC},
    {"VELK_3Grf_GetPwrDtDefaultThr", FT_URF_TEST_REQ, URF_TEST_CMD_GET_PWR_DT_DEFAULT_THR},
    {"VELK_3Grf_SetImmediateBSI", FT_URF_TEST_REQ, URF_TEST_CMD_SET_IMMEDIATE_BSI},
    {"VELK_3Grf_GetImmediateBSI", FT_URF_TEST_REQ, URF_TEST_CMD_GET_IMMEDIATE_BSI},
    {"VELK_3Grf_ContinuousRX", FT_URF_TEST_REQ, URF_TEST_CMD_CONTINUOUS_RX},
    {"VELK_3Grf_GetPwrDtMeasureResult", FT_URF_TEST_REQ, URF_TEST_CMD_GET_PWR_DET_MEASURE_RES},
    {"VELK_3Grf_SetPowerControlMode", FT_URF_TEST_REQ, URF_TEST_CMD_SET_PWR_CTRL_MODE},
    {"VELK_3Grf_ReplaceGainTableforCal", FT_URF_TEST_REQ, URF_TEST_CMD_REPLACE_GAIN_TABLE_FOR_CAL},
    {"VELK_3Grf_QueryTargetCapability", FT_URF_TEST_REQ, URF_TEST_CMD_QUERY_TARGET_CAPABILITY},
    {"VELK_3Grf_QueryCurrentLnaMode", FT_URF_TEST_REQ, URF_TEST_CMD_GET_CURRENT_LNA_MODE},
    {"VELK_3Grf_SetCapId", FT_URF_TEST_REQ, URF_TEST_CMD_SET_CAPID},
    {"VELK_3Grf_GetMaxCapId", FT_URF_TEST_REQ, URF_TEST_CMD_GET_MAX_CAPID},
    {"VELK_3Grf_AFC_Ex", FT_URF_TEST_REQ, URF_TEST_CMD_AFC_EX},
    {"VELK_3Grf_QueryCurrentRxDLnaMode", FT_URF_TEST_REQ, URF_TEST_CMD_GET_CURRENT_RXD_LNA_MODE},
    {"VELK_3Grf_SetRxBandwidth", FT_URF_TEST_REQ, URF_TEST_CMD_SET_RX_BANDWIDTH},
    {"VELK_3Grf_SetRxAntenna", FT_URF_TEST_REQ, URF_TEST_CMD_SET_RX_ANTENNA},
    {"VELK_3Grf_SetTxPaDriftCompEnable", FT_URF_TEST_REQ,
     URF_TEST_CMD_SET_TX_PA_DRIFT_COMPENSATION},
    {"VELK_3Grf_Set_Initial_Cellpower", FT_URF_TEST_REQ, URF_TEST_CMD_SET_ICS_CELL_POWER},
    {"VELK_3Grf_GetTemperatureInfo", FT_URF_TEST_REQ, URF_TEST_CMD_GET_TEMPERATURE_INFO},
    {"VELK_3Grf_RxGainSweep", FT_URF_TEST_REQ, URF_TEST_CMD_RX_GAIN_SWEEP},
    {"VELK_3Grf_UbinModeSetup", FT_URF_TEST_REQ, URF_TEST_CMD_UBIN_MODE_SETUP},
    {"VELK_3Grf_ELNA_Rssi", FT_URF_TEST_REQ, URF_TEST_CMD_GET_RSSI_ELNA},
    {"VELK_3Grf_TxDpchFixGain", FT_URF_TEST_REQ, URF_TEST_CMD_TX_DPCH_FIX_PGA_GAIN},
    {"VELK_3Grf_RscpV3", FT_URF_TEST_REQ, URF_TEST_CMD_RSCP_V3},
    {"VELK_3Grf_AfcV3", FT_URF_TEST_REQ, URF_TEST_CMD_AFC_V3},
};

}  // namespace

extern const Family kWcdmaRf{.name = "WCDMA radio", .modem = kRoutes, .support = kSupport};
