// The phone's own logs, and its clock.
#pragma once

#include "messages/ap/link.h"
#include "sp_velk/target_log.h"

namespace ap {

struct TARGETLOG_QUERY_REQ {
  uint32_t reserved;
};

struct FT_TARGETLOG_CTRL_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    TARGETLOG_SWITCH_REQ mdlogger_ctrl_req;
    TARGETLOG_QUERY_REQ mdlogger_status_req;
    TARGETLOG_QUERY_REQ mdlogger_logpath_req;
    TARGETLOG_SWITCH_REQ mobilelog_ctrl_req;
    TARGETLOG_QUERY_REQ mobilelog_logpath_req;
    TARGETLOG_PULL_REQ targetlog_pull_req;
    TARGETLOG_TYPE_REQ targetlog_pulling_status_req;
    TARGETLOG_TYPE_REQ mdlogger_setfilter_req;
    TARGETLOG_SWITCH_REQ connsyslog_ctrl_req;
    CONNSYSLOG_LEVEL_REQ connsyslog_set_level_req;
    TARGETLOG_SWITCH_REQ gpslog_ctrl_req;
  } cmd;
};

struct FT_TARGETLOG_CTRL_CNF {
  AP_FT_H header;
  uint32_t type;
  uint32_t status;
  union {
    TARGETLOG_STATUS_CNF mdlogger_status_cnf;
    TARGETLOG_PATH_CNF mdlogger_logpath_cnf;
    TARGETLOG_PATH_CNF mobilelog_logpath_cnf;
    TARGETLOG_STATUS_CNF targetlog_pulling_status_cnf;
  } result;
};

struct FT_TARGETCLOCK_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    SET_TARGET_CLOCK_REQ set_clock_req;
  } cmd;
};

struct FT_TARGETCLOCK_CNF {
  AP_FT_H header;
  uint32_t type;
  uint32_t status;
};

}  // namespace ap
