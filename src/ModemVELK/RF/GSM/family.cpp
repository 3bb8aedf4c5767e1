#include "VelkHandle/handle_state.h"

namespace {

constexpr ConfirmRoute kRoutes[] = {{1, "ProcessRf_cnf", "type"}};

constexpr SupportRow kSupport[] = {
    {"VELK_Rf_PM", 0, 0},
    {"VELK_Rf_AFC", 0, 1},
    {"VELK_Rf_CONTINUE_RX", 0, 3},
    {"VELK_Rf_SetAfcDacValue", 0, 10},
    {"VELK_Rf_SetCrystalCapId", 0, 13},
    {"VELK_Rf_SetAfcSinWaveDetection", 0, 17},
};

}  // namespace

extern const Family kGsmRf{.name = "GSM radio", .modem = kRoutes, .support = kSupport};
