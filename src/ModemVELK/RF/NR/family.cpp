#include "VelkHandle/handle_state.h"

namespace {

constexpr ConfirmRoute kRoutes[] = {
    {.id = 102, .handler = "_NRF_Cnf", .operation = "type", .whole_peer = true}};

constexpr SupportRow kSupport[] = {{"VELK_NRf_TrxCfgUpdateCfg", 101, 14}};

}  // namespace

extern const Family kNrRf{.name = "NR radio", .modem = kRoutes, .support = kSupport};
