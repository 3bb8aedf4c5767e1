#include "VelkHandle/family.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/rf_nr.h"

namespace {

constexpr ConfirmRoute kRoutes[] = {{.id = modem_id::FT_NRF_TEST_CNF,
                                     .handler = "_NRF_Cnf",
                                     .operation = "type",
                                     .whole_peer = true}};

using modem_id::FT_NRF_TEST_REQ;
constexpr SupportRow kSupport[] = {
    {"VELK_NRf_GetRfCapability", FT_NRF_TEST_REQ, NL1TST_VELK_CMD_GET_RF_CAPABILITY},
    {"VELK_NRf_TrxCfgUpdateCfg", FT_NRF_TEST_REQ, NL1TST_VELK_CMD_TRX_UPDT},
    {"VELK_NRf_DumpSnrJudgement_V7", FT_NRF_TEST_REQ, NL1TST_VELK_CMD_DUMP_SNR_JUDGEMENT},
};

}  // namespace

extern const Family kNrRf{.name = "NR radio", .modem = kRoutes, .support = kSupport};
