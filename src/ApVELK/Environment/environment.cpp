// The variables of the phone's system environment, and what it tells of its build.
#include "ApVELK/workflow.h"
#include "messages/ap/codes/storage.h"
#include "messages/ap/codes/system.h"
#include "sp_velk/system.h"

namespace {

using ap_id::FT_SYSENV_REQ;

constexpr std::uint32_t kPropertyTimeoutMs = 3000;

constexpr Message SysenvCommand(ap::ApSystemEnvironmentOperation operation,
                                const char* leaf = nullptr) {
  return ApCommand(FT_SYSENV_REQ, ap_id::FT_SYSENV_CNF, operation, leaf);
}
constexpr Message kDatabasePath =
    ApCommand(ap_id::FT_APDB_REQ, ap_id::FT_APDB_CNF, ap::FT_APDB_OP_QUERYPATH, "CWFQUERYAPDBPATH");
constexpr Message kProperty =
    ApCommand(ap_id::FT_BUILD_PROP_REQ, ap_id::FT_BUILD_PROP_CNF, 0, "CWFCommonGetBuildProp");

constexpr ConfirmRoute kRoutes[] = {
    {ap_id::FT_BUILD_PROP_CNF, "CommonFunc_Cnf"},
    {ap_id::FT_APDB_CNF, "APDB_Cnf", "type"},
    {ap_id::FT_SYSENV_CNF, "Sysenv_Cnf", "type"},
};

constexpr SupportRow kSupport[] = {
    {"SP_VELK_Query_APDBPath", ap_id::FT_APDB_REQ, ap::FT_APDB_OP_QUERYPATH},
    {"SP_VELK_Disable_CCB_Buffer", FT_SYSENV_REQ, ap::FT_SYSENV_SET},
    {"SP_VELK_Sysenv_Set", FT_SYSENV_REQ, ap::FT_SYSENV_SET},
    {"SP_VELK_Sysenv_Get", FT_SYSENV_REQ, ap::FT_SYSENV_GET},
};

// Nothing of what stands behind its terminator, which it must have.
VELK_RESULT PutText(Exchange& exchange, const char* path, std::span<const char> array) {
  const std::string text = TextOf(array);
  return exchange.Require(text.size() < array.size(), "a text is too long!").Put(path, text);
}

}  // namespace

extern const Family kApSystem{.name = "the phone's system", .ap = kRoutes, .support = kSupport};

VELK_RESULT SP_VELK_Sysenv_Set_r(int handle, unsigned ms_timeout, const SYSENV_SET_REQ* req,
                                 void* /*cnf*/) {
  Exchange exchange(handle, __func__, SysenvCommand(ap::FT_SYSENV_SET, "CWFSYSENVSET"));
  return exchange.Need(req)
      .Then([&] { return PutText(exchange, "cmd.sysenv_set_req.name", req->name); })
      .Then([&] { return PutText(exchange, "cmd.sysenv_set_req.value", req->value); })
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_Sysenv_Get_r(int handle, unsigned ms_timeout, const SYSENV_GET_REQ* req,
                                 SYSENV_GET_CNF* cnf) {
  Exchange exchange(handle, __func__, SysenvCommand(ap::FT_SYSENV_GET, "CWFSYSENVGET"));
  return exchange.Need(req, cnf)
      .Then([&] { return PutText(exchange, "cmd.sysenv_get_req.name", req->name); })
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.sysenv_get_cnf", cnf);
}

VELK_RESULT SP_VELK_Disable_CCB_Buffer_r(int handle, unsigned ms_timeout) {
  const SYSENV_SET_REQ req{"md1_ccb_cap_gear", "2"};
  return SP_VELK_Sysenv_Set_r(handle, ms_timeout, &req, nullptr);
}

VELK_RESULT SP_VELK_Query_APDBPath_r(int handle, unsigned ms_timeout, const QUERY_APDBPATH_REQ* req,
                                     QUERY_APDBPATH_CNF* cnf) {
  return Exchange(handle, __func__, kDatabasePath)
      .Need(cnf)
      .Put("cmd.query_apdbpath_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.query_apdbpath_cnf", cnf);
}

VELK_RESULT SP_VELK_GetTargetBuildProp_r(int handle, const BUILD_PROP_REQ_S* req,
                                         BUILD_PROP_CNF_S* cnf) {
  Exchange exchange(handle, __func__, Unjudged(kProperty));
  const HandleTrace& trace = exchange.trace();
  return exchange.Need(req, cnf)
      .Then([&] { return PutText(exchange, "tag", req->tag); })
      .Then([&] { trace.Info().Print("[AP_VELK] Get build prop parameter: %s", req->tag); })
      .Wait(AtLeastMinimum(kPropertyTimeoutMs))
      .Then([&] { *cnf = {}; })
      .Then(CheckOkStatus)
      .Get(cnf)
      .Then([&] { trace.Info().Print("Build prop value: %s", TextOf(cnf->content).c_str()); });
}
