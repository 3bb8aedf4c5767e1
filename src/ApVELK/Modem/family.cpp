#include "ApVELK/Modem/modem.h"
#include "ModemVELK/Platform/Connection/modem_state.h"
#include "sp_velk/version.h"

namespace {

using ap_id::FT_MODEM_REQ;

constexpr ConfirmRoute kRoutes[] = {{ap_id::FT_MODEM_CNF, "MODEM_Cnf", "type"}};

constexpr SupportRow kSupport[] = {
    {"SP_VELK_MODEM_Query_Info", FT_MODEM_REQ, ap::FT_MODEM_OP_QUERY_INFO},
    {"SP_VELK_MODEM_Capability", FT_MODEM_REQ, ap::FT_MODEM_OP_CAPABILITY_LIST},
    {"SP_VELK_MODEM_Set_ModemType", FT_MODEM_REQ, ap::FT_MODEM_OP_SET_MODEMTYPE},
    {"SP_VELK_MODEM_Get_CurrentModemType", FT_MODEM_REQ, ap::FT_MODEM_OP_GET_CURENTMODEMTYPE},
    {"SP_VELK_MODEM_Query_MDIMGType", FT_MODEM_REQ, ap::FT_MODEM_OP_QUERY_MDIMGTYPE},
    {"SP_VELK_MODEM_Query_Download_Status", FT_MODEM_REQ, ap::FT_MODEM_OP_QUERY_MDDOWNLOADSTATUS},
    {"SP_VELK_MODEM_Query_MDDBPath", FT_MODEM_REQ, ap::FT_MODEM_OP_QUERY_MDDBPATH},
    {"SP_VELK_MODEM_Support_Compress", FT_MODEM_REQ, ap::FT_MODEM_OP_SUPPORT_COMPRESS},
    {"SP_VELK_MODEM_Get_ModemState", FT_MODEM_REQ, ap::FT_MODEM_OP_GET_MODEMSTATE},
    {"SP_VELK_MODEM_Get_EEInfo", FT_MODEM_REQ, ap::FT_MODEM_OP_GET_EEINFO},
};

// --- What a connect to a modem asks while that doesn't answer.

bool AreSupported(int handle, std::uint32_t timeout_ms) {
  const auto is_supported = [=](const char* function) {
    return SP_VELK_QueryIfFunctionSupportedByTarget_r(handle, timeout_ms, function) == VELK_SUCCESS;
  };
  return is_supported("SP_VELK_MODEM_Get_ModemState_r") &&
         is_supported("SP_VELK_MODEM_Get_EEInfo_r");
}

VELK_RESULT GetState(int handle, std::uint32_t timeout_ms, std::uint32_t modem,
                     std::uint32_t* state) {
  const MODEM_GET_MODEMSTATE_REQ req{modem};
  MODEM_GET_MODEMSTATE_CNF cnf{};
  const VELK_RESULT result = SP_VELK_MODEM_Get_ModemState_r(handle, timeout_ms, &req, &cnf);
  *state = cnf.state;
  return result;
}

VELK_RESULT GetException(int handle, std::uint32_t timeout_ms, std::uint32_t modem,
                         std::string* report) {
  const MODEM_GET_EEINFO_REQ req{modem};
  MODEM_GET_EEINFO_CNF cnf{};
  const VELK_RESULT result = SP_VELK_MODEM_Get_EEInfo_r(handle, timeout_ms, &req, &cnf);
  *report = TextOf(cnf.buffer);
  return result;
}

// Here, and not in a static initialiser: a static library would lose that.
std::unique_ptr<IHandleState> OfferQueries(VELK_HANDLE& /*handle*/) {
  static constexpr ApModemQueries kQueries{AreSupported, GetState, GetException};
  g_ap_modem_queries = &kQueries;
  return std::make_unique<IHandleState>();
}

}  // namespace

extern const Family kApModem{
    .name = "the phone's modems", .ap = kRoutes, .make_state = OfferQueries, .support = kSupport};
