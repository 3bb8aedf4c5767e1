#include "ApVELK/Utility/utility.h"

namespace {

using ap_id::FT_UTILITY_COMMAND_REQ;

constexpr ConfirmRoute kRoutes[] = {{ap_id::FT_UTILITY_COMMAND_CNF, "FtTaskUtilCmd_Cnf", "type"}};

constexpr SupportRow kSupport[] = {
    {"SP_VELK_SaveMobileLog", FT_UTILITY_COMMAND_REQ, ap::kSaveMobileLog},
    {"SP_VELK_SDIOAutoCalibration", FT_UTILITY_COMMAND_REQ, ap::kSdioAutoCalibration},
    {"SP_VELK_Query_WCNDriver_Ready", FT_UTILITY_COMMAND_REQ, ap::kQueryWcnDriverReady},
    {"SP_VELK_SDIOCheckCalibration", FT_UTILITY_COMMAND_REQ, ap::kSdioCheckCalibration},
    {"SP_VELK_Set_ATMFlag", FT_UTILITY_COMMAND_REQ, ap::kSetAtmFlag},
    {"SP_VELK_Set_ProductInfo", FT_UTILITY_COMMAND_REQ, ap::kSetProductInfo},
    {"SP_VELK_Print_CusLog", FT_UTILITY_COMMAND_REQ, ap::kPrintCustomLog},
};

}  // namespace

// The small questions and settings that share one message.
extern const Family kApUtility{
    .name = "the phone's utility commands", .ap = kRoutes, .support = kSupport};
