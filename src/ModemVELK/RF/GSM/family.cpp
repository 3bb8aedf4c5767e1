#include "VelkHandle/handle_state.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/rf_gsm.h"

namespace {

constexpr ConfirmRoute kRoutes[] = {{modem_id::FT_RF_TEST_CNF, "ProcessRf_cnf", "type"}};

using modem_id::FT_RF_TEST_REQ;
constexpr SupportRow kSupport[] = {
    {"VELK_Rf_PM", FT_RF_TEST_REQ, RF_TEST_CMD_PM},
    {"VELK_Rf_AFC", FT_RF_TEST_REQ, RF_TEST_CMD_AFC},
    {"VELK_Rf_CONTINUE_RX", FT_RF_TEST_REQ, RF_TEST_CMD_CONTINUOUS_RX},
    {"VELK_Rf_SetAfcDacValue", FT_RF_TEST_REQ, RF_TEST_CMD_SET_AFCDACVALUE},
    {"VELK_Rf_SetCrystalCapId", FT_RF_TEST_REQ, RF_TEST_CMD_SET_CRYSTAL_CFG},
    {"VELK_Rf_SetAfcSinWaveDetection", FT_RF_TEST_REQ, RF_TEST_CMD_SET_AFC_SINWAVE_DETECTION},
};

}  // namespace

extern const Family kGsmRf{.name = "GSM radio", .modem = kRoutes, .support = kSupport};
