#include "VelkHandle/handle_state.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/rf_nr.h"

namespace {

constexpr ConfirmRoute kRoutes[] = {{.id = modem_id::FT_NRF_TEST_CNF,
                                     .handler = "_NRF_Cnf",
                                     .operation = "type",
                                     .whole_peer = true}};

using modem_id::FT_NRF_TEST_REQ;
constexpr SupportRow kSupport[] = {
    {"VELK_NRf_TrxCfgUpdateCfg", FT_NRF_TEST_REQ, NL1TST_VELK_CMD_TRX_UPDT}};

}  // namespace

extern const Family kNrRf{.name = "NR radio", .modem = kRoutes, .support = kSupport};
