#include "ModemVELK/RF/rf_chips.h"
#include "VelkHandle/handle_state.h"
#include "VelkHandle/handle_table.h"
#include "velk/rf_lte.h"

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

constexpr RfChip kChips[] = {
    {1, "ERF_RF_ID_QX2200"},   {2, "ERF_RF_ID_QX2210"},   {3, "ERF_RF_ID_QX2230"},
    {4, "ERF_RF_ID_QX2220"},   {5, "ERF_RF_ID_QX2220M"},  {6, "ERF_RF_ID_QX2240"},
    {7, "ERF_RF_ID_QX2250E1"}, {8, "ERF_RF_ID_QX2240E2"}, {9, "ERF_RF_ID_QX2250"},
    {10, "ERF_RF_ID_QX2250M"}, {11, "ERF_RF_ID_QX2260"},  {12, "ERF_RF_ID_QX2260E2"},
    {13, "ERF_RF_ID_QX2260M"}, {14, "ERF_RF_ID_QX2270"},  {15, "ERF_RF_ID_QX2280"},
    {16, "ERF_RF_ID_QX2290"},  {17, "ERF_RF_ID_QX3020"},
};

}  // namespace

extern const Family kLteRf{.name = "LTE radio", .modem = kRoutes, .support = kSupport};

const char* VELK_ERf_GetRfChipIdName(uint32_t id) {
  return RfChipName(g_DefaultHandle, __func__, kChips, id);
}
