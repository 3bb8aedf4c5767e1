#include "VelkHandle/handle_state.h"

namespace {

constexpr ConfirmRoute kRoutes[] = {
    {.id = 92, .handler = "_LTE_ERF_Cnf", .operation = "type", .whole_peer = true}};

constexpr SupportRow kSupport[] = {
    {"VELK_ERf_TxPusch", 91, 0},
    {"VELK_ERf_TxPucch", 91, 1},
    {"VELK_ERf_TxPrach", 91, 2},
    {"VELK_ERf_TxSrs", 91, 3},
    {"VELK_ERf_StartMixRx", 91, 4},
    {"VELK_ERf_GetMixRxReport", 91, 5},
    {"VELK_ERf_ResetCounter", 91, 6},
    {"VELK_ERf_StopTestMode", 91, 7},
    {"VELK_ERf_SetTpcSetting", 91, 8},
    {"VELK_ERf_GetTpcSetting", 91, 9},
    {"VELK_ERf_GetRfCapability", 91, 10},
    {"VELK_ERf_AfcSingleToneTx", 91, 11},
    {"VELK_ERf_SetAfcSetting", 91, 12},
    {"VELK_ERf_GetAfcSetting", 91, 13},
    {"VELK_ERf_ApcSingleToneTx", 91, 14},
    {"VELK_ERf_UpdateRunTimePaGains", 91, 15},
    {"VELK_ERf_GetPowerDectorValue", 91, 16},
    {"VELK_ERf_Rssi", 91, 17},
    {"VELK_ERf_SetPathLossSetting", 91, 19},
    {"VELK_ERf_GetTemperatureInfo", 91, 29},
    {"VELK_ERf_SetPathFlag", 91, 31},
    {"VELK_ERf_StartEtCal", 91, 32},
    {"VELK_ERf_GetCoTmsData", 91, 37},
    {"VELK_ERf_GetEtPathDelayCheckResult", 91, 39},
    {"VELK_ERf_Rssi_CaMode", 91, 42},
    {"VELK_ERf_StartMixRx_CaMode", 91, 46},
    {"VELK_ERf_GetMixRxReport_CaMode", 91, 47},
    {"VELK_ERf_SetHrmFlag", 91, 50},
    {"VELK_ERf_SetRxAntenna", 91, 74},
    {"VELK_ERf_GetDpdRfCapability_V5", 91, 108},
    {"VELK_ERf_GetEtRfCapability_V5", 91, 109},
    {"VELK_ERf_GetPaBiasBandInfo", 91, 125},
    {"VELK_ERf_GetHpueRouteInfo", 91, 130},
};

}  // namespace

extern const Family kLteRf{.name = "LTE radio", .modem = kRoutes, .support = kSupport};
