#include "ApVELK/workflow.h"

namespace {

constexpr ConfirmRoute kRoutes[] = {{ap_id::FT_UTILITY_COMMAND_CNF, "FtTaskUtilCmd_Cnf", "type"}};

}  // namespace

// The small questions and settings that share one message (AP_FtTaskUtilCmd_Cnf,
// AP_UTILCMD_ConfirmHolder).
extern const Family kApUtility{.name = "the phone's utility commands", .ap = kRoutes};
