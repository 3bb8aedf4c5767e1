#include "VelkHandle/handle_state.h"

namespace {

constexpr ConfirmRoute kRoutes[] = {
    {.id = 96, .handler = "_MMRF_Cnf", .operation = "type", .whole_peer = true}};

constexpr SupportRow kSupport[] = {
    {"VELK_MMRf_GetAfcSetting", 95, 56},
    {"VELK_MMRf_SetAfcSetting", 95, 57},
    {"VELK_MMRf_GetAfcSettingV2", 95, 75},
    {"VELK_MMRf_SetAfcSettingV2", 95, 76},
    {"VELK_MMRf_XtalTmsCalibrated", 95, 77},
    {"VELK_MMRf_GetCoTmsData", 95, 85},
    {"VELK_MMRf_SetCoTmsData", 95, 86},
    {"VELK_MMRf_AfcAacCal", 95, 88},
    {"VELK_MMRf_GetAfcSettingV3", 95, 89},
    {"VELK_MMRf_SetAfcSettingV3", 95, 90},
    {"VELK_MMRf_HeaterControl", 95, 92},
    {"VELK_MMRf_GetCoTmsDataV3", 95, 93},
    {"VELK_MMRf_SetCoTmsDataV3", 95, 94},
    {"VELK_MMRf_EN_TestStop_V7", 95, 103},
    {"VELK_MMRf_EN_StartSingleToneTx_V7", 95, 108},
    {"VELK_MMRf_EN_FetchTxPdValue_V7", 95, 109},
    {"VELK_MMRf_EN_GetRxGainInfo_V7", 95, 110},
    {"VELK_MMRf_EN_Rssi_V7", 95, 111},
    {"VELK_MMRf_EN_ContRx_V7", 95, 112},
};

}  // namespace

extern const Family kMultiModeRf{.name = "multi-mode radio", .modem = kRoutes, .support = kSupport};
