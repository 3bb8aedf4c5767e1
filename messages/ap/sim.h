// The phone's radio access technologies and SIM slots.
#pragma once

#include "messages/ap/link.h"
#include "sp_velk/sim.h"

namespace ap {

struct FT_RATCONFIG_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    RATCONFIG_SET_RAT_REQ set_rat_req;
  } cmd;
};

struct FT_RATCONFIG_CNF {
  AP_FT_H header;
  uint32_t type;
  uint32_t status;
  uint32_t drv_status;  // 0 is a failure
  union {
    RATCONFIG_OPTR_CNF read_optr_cnf;
    RATCONFIG_OPTRSEG_CNF read_optrseg_cnf;
    RATCONFIG_CURRENT_RAT_CNF get_currentrat_cnf;
    SIM_SETTING_CNF set_newrat_cnf;
  } result;
};

struct FT_MSIM_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    MSIM_VALUE msim_setvalue_req;
  } cmd;
};

struct FT_MSIM_CNF {
  AP_FT_H header;
  uint32_t type;
  uint32_t status;
  uint32_t drv_status;  // 0 is a failure
  union {
    MSIM_VALUE msim_getvalue_cnf;
    SIM_SETTING_CNF msim_setvalue_cnf;
  } result;
};

struct FT_GET_SIM_REQ {
  AP_FT_H header;
  uint32_t type;
};

struct FT_GET_SIM_CNF {
  AP_FT_H header;
  uint32_t type;
  uint32_t status;
  uint32_t number;
};

struct FT_SIM_DETECT_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    SIM_QUERY_REQ sim_query_mdtype_req;
    SIM_QUERY_REQ sim_query_prjtype_req;
    SIM_QUERY_REQ sim_query_mdidxset_req;
    SIM_SET_SWITCHER_REQ sim_set_switcher_req;
    SIM_QUERY_REQ sim_query_ssw_req;
  } cmd;
};

struct FT_SIM_DETECT_CNF {
  AP_FT_H header;
  uint32_t type;
  uint32_t status;
  union {
    SIM_QUERY_MDTYPE_CNF sim_query_mdtype_cnf;
    SIM_QUERY_PRJTYPE_CNF sim_query_prjtype_cnf;
    SIM_QUERY_MDIDXSET_CNF sim_query_mdidxset_cnf;
    SIM_SET_SWITCHER_CNF sim_set_switcher_cnf;
    SIM_QUERY_SSW_CNF sim_query_ssw_cnf;
  } result;
};

}  // namespace ap
