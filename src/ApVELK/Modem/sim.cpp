// The phone's radio access technologies and SIM slots.
#include "sp_velk/sim.h"

#include "ApVELK/workflow.h"
#include "messages/ap/codes/modems.h"

namespace {

using ap_id::FT_SIM_DETECT_REQ;

VELK_RESULT CheckBothStatuses(const Exchange& exchange) {
  if (const VELK_RESULT result = CheckOkStatus(exchange)) return result;
  std::uint32_t status;
  exchange.answer().Get("drv_status", &status);
  if (status != 0) return VELK_SUCCESS;
  exchange.trace().Error().Print("%s(token=%d): m_drvStatus = ZERO  m_drvStatus(%d). ",
                                 exchange.function(), exchange.answer().confirm().token, status);
  return VELK_FAILED;
}

constexpr Message WithDriverStatus(Message message) {
  message.verdict = CheckBothStatuses;
  return message;
}

constexpr Message RatCommand(ap::ApRatOperation operation, const char* leaf = nullptr) {
  return WithDriverStatus(
      ApCommand(ap_id::FT_RATCONFIG_REQ, ap_id::FT_RATCONFIG_CNF, operation, leaf));
}
constexpr Message MultiSimCommand(ap::ApMultiSimOperation operation, const char* leaf = nullptr) {
  return WithDriverStatus(ApCommand(ap_id::FT_MSIM_REQ, ap_id::FT_MSIM_CNF, operation, leaf));
}
constexpr Message DetectCommand(ap::ApSimDetectionOperation operation, const char* leaf = nullptr) {
  return ApCommand(FT_SIM_DETECT_REQ, ap_id::FT_SIM_DETECT_CNF, operation, leaf);
}
constexpr Message kCountSlots =
    ApCommand(ap_id::FT_GET_SIM_REQ, ap_id::FT_GET_SIM_CNF, ap::FT_GET_SIM_NUM, "CWFGETSimCardNum");

constexpr ConfirmRoute kRoutes[] = {
    {ap_id::FT_GET_SIM_CNF, "SIM_Cnf", "type"},
    {ap_id::FT_SIM_DETECT_CNF, "SIM_Detect_Cnf", "type"},
    {ap_id::FT_RATCONFIG_CNF, "RATCONFIG_Cnf", "type"},
    {ap_id::FT_MSIM_CNF, "MSIM_Cnf", "type"},
};

constexpr SupportRow kSupport[] = {
    {"SP_VELK_RATConfig_ReadOptr", ap_id::FT_RATCONFIG_REQ, ap::FT_RAT_OP_READOPTR},
    {"SP_VELK_MSIM_GetValue", ap_id::FT_MSIM_REQ, ap::FT_MSIM_OP_GETVALUE},
    {"SP_VELK_SIM_Check_ExtMd", FT_SIM_DETECT_REQ, ap::FT_SIM_DETECT_OP_EXTMOD},
    {"SP_VELK_SIM_Query_PrjType", FT_SIM_DETECT_REQ, ap::FT_SIM_DETECT_OP_PRJTYPE},
    {"SP_VELK_SIM_Query_MdIdxSet", FT_SIM_DETECT_REQ, ap::FT_SIM_DETECT_OP_MDIDXSET},
    {"SP_VELK_SIM_Set_Switcher", FT_SIM_DETECT_REQ, ap::FT_SIM_DETECT_OP_SWITCH},
    {"SP_VELK_SIM_Query_SSW", FT_SIM_DETECT_REQ, ap::FT_SIM_DETECT_OP_GETSSW},
};

}  // namespace

extern const Family kApSim{.name = "the phone's SIM slots", .ap = kRoutes, .support = kSupport};

VELK_RESULT SP_VELK_RATConfig_ReadOptr_r(int handle, unsigned ms_timeout, RATCONFIG_OPTR_CNF* cnf) {
  return Exchange(handle, __func__, RatCommand(ap::FT_RAT_OP_READOPTR, "CWFRATCONFIGREADOPTR"))
      .Need(cnf)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.read_optr_cnf", cnf);
}

VELK_RESULT SP_VELK_RATConfig_ReadOptrSeg_r(int handle, unsigned ms_timeout,
                                            RATCONFIG_OPTRSEG_CNF* cnf) {
  return Exchange(handle, __func__,
                  RatCommand(ap::FT_RAT_OP_READOPTRSEG, "CWFRATCONFIGREADOPTRSEG"))
      .Need(cnf)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.read_optrseg_cnf", cnf);
}

VELK_RESULT SP_VELK_RATConfig_GetCurrentRat_r(int handle, unsigned ms_timeout,
                                              RATCONFIG_CURRENT_RAT_CNF* cnf) {
  return Exchange(handle, __func__,
                  RatCommand(ap::FT_RAT_OP_GETCURRENT_RAT, "CWFRATCONFIGGETCURRENTRAT"))
      .Need(cnf)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.get_currentrat_cnf", cnf);
}

VELK_RESULT SP_VELK_RATConfig_SetNewRat_r(int handle, unsigned ms_timeout,
                                          const RATCONFIG_SET_RAT_REQ* req, SIM_SETTING_CNF* cnf) {
  return Exchange(handle, __func__, RatCommand(ap::FT_RAT_OP_SETNEWRAT, "CWFRATCONFIGSETNEWRAT"))
      .Need(cnf)
      .Put("cmd.set_rat_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.set_newrat_cnf", cnf);
}

VELK_RESULT SP_VELK_MSIM_GetValue_r(int handle, unsigned ms_timeout, MSIM_VALUE* cnf) {
  return Exchange(handle, __func__, MultiSimCommand(ap::FT_MSIM_OP_GETVALUE, "CWFMSIMGETVALUE"))
      .Need(cnf)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.msim_getvalue_cnf", cnf);
}

VELK_RESULT SP_VELK_MSIM_SetValue_r(int handle, unsigned ms_timeout, const MSIM_VALUE* req,
                                    SIM_SETTING_CNF* cnf) {
  return Exchange(handle, __func__, MultiSimCommand(ap::FT_MSIM_OP_SETVALUE, "CWFMSIMSETVALUE"))
      .Need(cnf)
      .Put("cmd.msim_setvalue_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.msim_setvalue_cnf", cnf);
}

VELK_RESULT SP_VELK_GetSimCardNum_r(int handle, unsigned ms_timeout, uint32_t* number) {
  Exchange exchange(handle, __func__, kCountSlots);
  return exchange.Need(number).Wait(AtLeastMinimum(ms_timeout)).Get("number", number).Then([&] {
    exchange.trace().Info().Print("The sim card number is: 0x%d", *number);
  });
}

VELK_RESULT SP_VELK_SIM_Check_ExtMd_r(int handle, unsigned ms_timeout, const SIM_QUERY_REQ* req,
                                      SIM_QUERY_MDTYPE_CNF* cnf) {
  return Exchange(handle, __func__, DetectCommand(ap::FT_SIM_DETECT_OP_EXTMOD, "CWFSIMCheckExMd"))
      .Need(cnf)
      .Put("cmd.sim_query_mdtype_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.sim_query_mdtype_cnf", cnf);
}

VELK_RESULT SP_VELK_SIM_Query_PrjType_r(int handle, unsigned ms_timeout, const SIM_QUERY_REQ* req,
                                        SIM_QUERY_PRJTYPE_CNF* cnf) {
  return Exchange(handle, __func__,
                  DetectCommand(ap::FT_SIM_DETECT_OP_PRJTYPE, "CWFSIMQueryPrjType"))
      .Need(cnf)
      .Put("cmd.sim_query_prjtype_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.sim_query_prjtype_cnf", cnf);
}

VELK_RESULT SP_VELK_SIM_Query_MdIdxSet_r(int handle, unsigned ms_timeout, const SIM_QUERY_REQ* req,
                                         SIM_QUERY_MDIDXSET_CNF* cnf) {
  return Exchange(handle, __func__,
                  DetectCommand(ap::FT_SIM_DETECT_OP_MDIDXSET, "CWFSIMQueryMdIdxSet"))
      .Need(cnf)
      .Put("cmd.sim_query_mdidxset_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.sim_query_mdidxset_cnf", cnf);
}

VELK_RESULT SP_VELK_SIM_Set_Switcher_r(int handle, unsigned ms_timeout,
                                       const SIM_SET_SWITCHER_REQ* req, SIM_SET_SWITCHER_CNF* cnf) {
  return Exchange(handle, __func__, DetectCommand(ap::FT_SIM_DETECT_OP_SWITCH, "CWFSIMSetSwitcher"))
      .Need(cnf)
      .Put("cmd.sim_set_switcher_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.sim_set_switcher_cnf", cnf);
}

VELK_RESULT SP_VELK_SIM_Query_SSW_r(int handle, unsigned ms_timeout, const SIM_QUERY_REQ* req,
                                    SIM_QUERY_SSW_CNF* cnf) {
  return Exchange(handle, __func__,
                  DetectCommand(ap::FT_SIM_DETECT_OP_GETSSW, "CWFSIMQuerySSWMode"))
      .Need(cnf)
      .Put("cmd.sim_query_ssw_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.sim_query_ssw_cnf", cnf);
}
