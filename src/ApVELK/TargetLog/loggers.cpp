// Steers the phone's own loggers, and sets the clock that they write by.
#include "ApVELK/Files/transfer.h"
#include "VelkHandle/handle_table.h"
#include "messages/ap/codes/system.h"
#include "sp_velk/target_log.h"

namespace {

using ap_id::FT_TARGETLOG_CTRL_REQ;

constexpr std::uint32_t kFilterFromFile = 1;
constexpr char kFilterOnTarget[] = "/data/mdlog/mdfilter.bin";

constexpr Message LogCommand(ap::ApTargetLogOperation operation, const char* leaf = nullptr) {
  return ApCommand(FT_TARGETLOG_CTRL_REQ, ap_id::FT_TARGETLOG_CTRL_CNF, operation, leaf);
}
constexpr Message kSetClock = ApCommand(ap_id::FT_TARGETCLOCK_REQ, ap_id::FT_TARGETCLOCK_CNF,
                                        ap::FT_CLOCK_SET, "CWFSETTARGETCLOCK");

constexpr ConfirmRoute kRoutes[] = {
    {ap_id::FT_TARGETLOG_CTRL_CNF, "TargetLog_Ctrl_Cnf", "type"},
    {ap_id::FT_TARGETCLOCK_CNF, "TargetClock_Cnf", "type"},
};

constexpr SupportRow kSupport[] = {
    {"SP_VELK_Mdlogger_Switch_Mode", FT_TARGETLOG_CTRL_REQ, ap::FT_MDLOGGER_OP_SWITCH_TYPE},
    {"SP_VELK_Mdlogger_Query_status", FT_TARGETLOG_CTRL_REQ, ap::FT_MDLOGGER_OP_QUERY_STATUS},
    {"SP_VELK_Mdlogger_Query_NormalLog_Path", FT_TARGETLOG_CTRL_REQ,
     ap::FT_MDLOGGER_OP_QUERY_NORMALLOG_PATH},
    {"SP_VELK_Mdlogger_Query_EELog_Path", FT_TARGETLOG_CTRL_REQ,
     ap::FT_MDLOGGER_OP_QUERY_EELOG_PATH},
    {"SP_VELK_Mobilelog_Switch_Mode", FT_TARGETLOG_CTRL_REQ, ap::FT_MOBILELOG_OP_SWITCH_TYPE},
    {"SP_VELK_Mobilelog_Query_Log_Path", FT_TARGETLOG_CTRL_REQ, ap::FT_MOBILELOG_OP_QUERY_LOG_PATH},
    {"SP_VELK_Pull_Log", FT_TARGETLOG_CTRL_REQ, ap::FT_TARGETLOG_OP_PULL},
    {"SP_VELK_Query_Log_Pulling_Status", FT_TARGETLOG_CTRL_REQ, ap::FT_TARGETLOG_OP_PULLING_STATUS},
    {"SP_VELK_Set_Mdlogger_Filter", FT_TARGETLOG_CTRL_REQ, ap::FT_MDLOGGER_OP_SET_FILTER},
    {"SP_VELK_Connsyslog_Switch_Mode", FT_TARGETLOG_CTRL_REQ, ap::FT_CONNSYSLOG_OP_SWITCH_TYPE},
    {"SP_VELK_SET_CONNSYSLog_Level", FT_TARGETLOG_CTRL_REQ, ap::FT_TARGET_OP_CONNSYSLOG_LEVEL},
    {"SP_VELK_GPSlog_Switch_Mode", FT_TARGETLOG_CTRL_REQ, ap::FT_GPSLOGGER_OP_SWITCH_TYPE},
    {"SP_VELK_Set_TargetClock", ap_id::FT_TARGETCLOCK_REQ, ap::FT_CLOCK_SET},
};

}  // namespace

extern const Family kApTargetLog{.name = "the phone's logs", .ap = kRoutes, .support = kSupport};

VELK_RESULT SP_VELK_Mdlogger_Switch_Mode_r(int handle, unsigned ms_timeout,
                                           const TARGETLOG_SWITCH_REQ* req, void* /*cnf*/) {
  return Exchange(handle, __func__,
                  LogCommand(ap::FT_MDLOGGER_OP_SWITCH_TYPE, "CWFMdloggerSwitchMode"))
      .Put("cmd.mdlogger_ctrl_req", req)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_Mdlogger_Query_Status_r(int handle, unsigned ms_timeout,
                                            TARGETLOG_STATUS_CNF* cnf) {
  return Exchange(handle, __func__,
                  LogCommand(ap::FT_MDLOGGER_OP_QUERY_STATUS, "CWFMdloggerQueryStatus"))
      .Need(cnf)
      .Put("cmd.mdlogger_status_req.reserved", 0)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.mdlogger_status_cnf", cnf);
}

VELK_RESULT SP_VELK_Mdlogger_Query_status(unsigned ms_timeout, TARGETLOG_STATUS_CNF* cnf) {
  return SP_VELK_Mdlogger_Query_Status_r(g_DefaultHandle, ms_timeout, cnf);
}

VELK_RESULT SP_VELK_Mdlogger_Query_NormalLog_Path_r(int handle, unsigned ms_timeout,
                                                    TARGETLOG_PATH_CNF* cnf) {
  return Exchange(handle, __func__,
                  LogCommand(ap::FT_MDLOGGER_OP_QUERY_NORMALLOG_PATH, "CWFMdloggerQueryLogPath"))
      .Need(cnf)
      .Put("cmd.mdlogger_logpath_req.reserved", 0)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.mdlogger_logpath_cnf", cnf);
}

VELK_RESULT SP_VELK_Mdlogger_Query_EELog_Path_r(int handle, unsigned ms_timeout,
                                                TARGETLOG_PATH_CNF* cnf) {
  return Exchange(handle, __func__,
                  LogCommand(ap::FT_MDLOGGER_OP_QUERY_EELOG_PATH, "CWFMdloggerQueryLogPath"))
      .Need(cnf)
      .Put("cmd.mdlogger_logpath_req.reserved", 0)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.mdlogger_logpath_cnf", cnf);
}

VELK_RESULT SP_VELK_Set_Mdlogger_Filter_r(int handle, unsigned ms_timeout,
                                          const TARGETLOG_TYPE_REQ* req, const char* filter_file) {
  const CVELKFunLogSentry call(handle, __func__);
  const bool has_file = req != nullptr && req->type == kFilterFromFile && filter_file != nullptr;
  if (has_file && AP_VELK_File_Operation_SendFile_r(call, ms_timeout, filter_file,
                                                    kFilterOnTarget) != VELK_SUCCESS) {
    return VELK_MDLOGGER_WRITE_FILTER_FAILED;
  }
  return Exchange(call, LogCommand(ap::FT_MDLOGGER_OP_SET_FILTER, "CWFMdloggerSetFilter"))
      .NeedFirst(req)
      .Put("cmd.mdlogger_setfilter_req", req)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_Mobilelog_Switch_Mode_r(int handle, unsigned ms_timeout,
                                            const TARGETLOG_SWITCH_REQ* req, void* /*cnf*/) {
  return Exchange(handle, __func__,
                  LogCommand(ap::FT_MOBILELOG_OP_SWITCH_TYPE, "CWFMobilelogSwitchMode"))
      .Put("cmd.mobilelog_ctrl_req", req)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_Mobilelog_Query_Log_Path_r(int handle, unsigned ms_timeout,
                                               TARGETLOG_PATH_CNF* cnf) {
  return Exchange(handle, __func__,
                  LogCommand(ap::FT_MOBILELOG_OP_QUERY_LOG_PATH, "CWMobilelogQueryLogPath"))
      .Need(cnf)
      .Put("cmd.mobilelog_logpath_req.reserved", '0')
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.mobilelog_logpath_cnf", cnf);
}

VELK_RESULT SP_VELK_Connsyslog_Switch_Mode_r(int handle, unsigned ms_timeout,
                                             const TARGETLOG_SWITCH_REQ* req, void* /*cnf*/) {
  return Exchange(handle, __func__,
                  LogCommand(ap::FT_CONNSYSLOG_OP_SWITCH_TYPE, "CWFConnsyslogSwitchMode"))
      .Put("cmd.connsyslog_ctrl_req", req)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_SET_CONNSYSLog_Level_r(int handle, unsigned ms_timeout,
                                           const CONNSYSLOG_LEVEL_REQ* req, void* /*cnf*/) {
  return Exchange(handle, __func__,
                  LogCommand(ap::FT_TARGET_OP_CONNSYSLOG_LEVEL, "CWFSetConnsysLogLevel"))
      .Put("cmd.connsyslog_set_level_req", req)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_GPSlog_Switch_Mode_r(int handle, unsigned ms_timeout,
                                         const TARGETLOG_SWITCH_REQ* req, void* /*cnf*/) {
  return Exchange(handle, __func__,
                  LogCommand(ap::FT_GPSLOGGER_OP_SWITCH_TYPE, "CWFGPSlogSwitchMode"))
      .Put("cmd.gpslog_ctrl_req", req)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_Pull_Log_r(int handle, unsigned ms_timeout, const TARGETLOG_PULL_REQ* req,
                               void* /*cnf*/) {
  return Exchange(handle, __func__, LogCommand(ap::FT_TARGETLOG_OP_PULL, "CWFTargetlogPulling"))
      .Put("cmd.targetlog_pull_req", req)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_Query_Log_Pulling_Status_r(int handle, unsigned ms_timeout,
                                               const TARGETLOG_TYPE_REQ* req,
                                               TARGETLOG_STATUS_CNF* cnf) {
  return Exchange(handle, __func__,
                  LogCommand(ap::FT_TARGETLOG_OP_PULLING_STATUS, "CWFQueryLogPullingStatus"))
      .Need(cnf)
      .Put("cmd.targetlog_pulling_status_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.targetlog_pulling_status_cnf", cnf);
}

VELK_RESULT SP_VELK_Set_TargetClock_r(int handle, unsigned ms_timeout,
                                      const SET_TARGET_CLOCK_REQ* req, void* cnf) {
  return Exchange(handle, __func__, kSetClock)
      .Need(cnf)
      .Put("cmd.set_clock_req", req)
      .Wait(AtLeastMinimum(ms_timeout));
}
