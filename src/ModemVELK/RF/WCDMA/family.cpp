#include "VelkHandle/handle_state.h"

namespace {

constexpr ConfirmRoute kRoutes[] = {{68, "_3Grf_Cnf", "type"}};

constexpr SupportRow kSupport[] = {
    {"VELK_3Grf_TxAccess", 67, 0},
    {"VELK_3Grf_TestStop", 67, 1},
    {"VELK_3Grf_TxDpch", 67, 2},
    {"VELK_3Grf_RxDpch", 67, 3},
    {"VELK_3Grf_Rssi", 67, 4},
    {"VELK_3Grf_Rscp", 67, 5},
    {"VELK_3Grf_AFC", 67, 6},
    {"VELK_3Grf_Set_Tx_PaApc", 67, 7},
    {"VELK_3Grf_GetRFID", 67, 8},
    {"VELK_3Grf_GetPwrDtStep", 67, 10},
    {"VELK_3Grf_GetPwrDtDac", 67, 11},
    {"VELK_3Grf_GetPwrDtDefaultThr", 67, 12},
    {"VELK_3Grf_SetImmediateBSI", 67, 13},
    {"VELK_3Grf_GetImmediateBSI", 67, 14},
    {"VELK_3Grf_ContinuousRX", 67, 15},
    {"VELK_3Grf_GetPwrDtMeasureResult", 67, 18},
    {"VELK_3Grf_SetPowerControlMode", 67, 19},
    {"VELK_3Grf_ReplaceGainTableforCal", 67, 20},
    {"VELK_3Grf_QueryTargetCapability", 67, 23},
    {"VELK_3Grf_QueryCurrentLnaMode", 67, 33},
    {"VELK_3Grf_SetCapId", 67, 34},
    {"VELK_3Grf_GetMaxCapId", 67, 35},
    {"VELK_3Grf_AFC_Ex", 67, 36},
    {"VELK_3Grf_QueryCurrentRxDLnaMode", 67, 38},
    {"VELK_3Grf_SetRxBandwidth", 67, 39},
    {"VELK_3Grf_SetRxAntenna", 67, 40},
    {"VELK_3Grf_SetTxPaDriftCompEnable", 67, 41},
    {"VELK_3Grf_Set_Initial_Cellpower", 67, 42},
    {"VELK_3Grf_GetTemperatureInfo", 67, 48},
    {"VELK_3Grf_RxGainSweep", 67, 49},
    {"VELK_3Grf_UbinModeSetup", 67, 52},
    {"VELK_3Grf_ELNA_Rssi", 67, 68},
    {"VELK_3Grf_TxDpchFixGain", 67, 70},
    {"VELK_3Grf_RscpV3", 67, 79},
    {"VELK_3Grf_AfcV3", 67, 80},
};

}  // namespace

extern const Family kWcdmaRf{.name = "WCDMA radio", .modem = kRoutes, .support = kSupport};
