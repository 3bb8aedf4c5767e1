// The logs that a phone keeps itself: of its modem (mdlogger), its applications (mobilelog), its
// connectivity chip (connsys) and GPS. Modes, actions, types, levels and states are the phone's
// numbers.
//
// To fetch them: SP_VELK_Pull_Log, SP_VELK_Query_Log_Pulling_Status until the phone is done,
// SP_VELK_File_Operation_ReceiveFile for its archive, extractLogFile_s.
#ifndef SP_VELK_TARGET_LOG_H
#define SP_VELK_TARGET_LOG_H

#include "velk/plain_forms.h"
#include "velk/types.h"

typedef struct TARGETLOG_SWITCH_REQ {
  uint32_t mode;
  uint32_t action;
} TARGETLOG_SWITCH_REQ;

typedef struct TARGETLOG_PULL_REQ {
  uint32_t type;
  uint32_t action;
} TARGETLOG_PULL_REQ;

typedef struct TARGETLOG_TYPE_REQ {
  uint32_t type;
} TARGETLOG_TYPE_REQ;

typedef struct CONNSYSLOG_LEVEL_REQ {
  int32_t type;
  uint32_t level;
} CONNSYSLOG_LEVEL_REQ;

typedef struct TARGETLOG_STATUS_CNF {
  uint32_t status;
} TARGETLOG_STATUS_CNF;

typedef struct TARGETLOG_PATH_CNF {
  char path[256];  // a folder of the phone; without a NUL when it is that long
} TARGETLOG_PATH_CNF;

// A `void* cnf` isn't written, and may be null.
VELK_API VELK_RESULT SP_VELK_Mdlogger_Switch_Mode(unsigned ms_timeout,
                                                  const TARGETLOG_SWITCH_REQ* req, void* cnf);
VELK_API VELK_RESULT SP_VELK_Mdlogger_Switch_Mode_r(int handle, unsigned ms_timeout,
                                                    const TARGETLOG_SWITCH_REQ* req, void* cnf);
VELK_API VELK_RESULT SP_VELK_Mdlogger_Query_status(unsigned ms_timeout,
                                                   TARGETLOG_STATUS_CNF* cnf) VELK_HAND_WRITTEN;
VELK_API VELK_RESULT SP_VELK_Mdlogger_Query_Status_r(int handle, unsigned ms_timeout,
                                                     TARGETLOG_STATUS_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_Mdlogger_Query_NormalLog_Path(unsigned ms_timeout,
                                                           TARGETLOG_PATH_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_Mdlogger_Query_NormalLog_Path_r(int handle, unsigned ms_timeout,
                                                             TARGETLOG_PATH_CNF* cnf);
// Where the reports of the modem's exceptions lie.
VELK_API VELK_RESULT SP_VELK_Mdlogger_Query_EELog_Path(unsigned ms_timeout,
                                                       TARGETLOG_PATH_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_Mdlogger_Query_EELog_Path_r(int handle, unsigned ms_timeout,
                                                         TARGETLOG_PATH_CNF* cnf);
// With the type 1, a `filter_file` that isn't null is sent to the phone first;
// VELK_MDLOGGER_WRITE_FILTER_FAILED when that fails.
VELK_API VELK_RESULT SP_VELK_Set_Mdlogger_Filter(unsigned ms_timeout, const TARGETLOG_TYPE_REQ* req,
                                                 const char* filter_file);
VELK_API VELK_RESULT SP_VELK_Set_Mdlogger_Filter_r(int handle, unsigned ms_timeout,
                                                   const TARGETLOG_TYPE_REQ* req,
                                                   const char* filter_file);
VELK_API VELK_RESULT SP_VELK_Mobilelog_Switch_Mode(unsigned ms_timeout,
                                                   const TARGETLOG_SWITCH_REQ* req, void* cnf);
VELK_API VELK_RESULT SP_VELK_Mobilelog_Switch_Mode_r(int handle, unsigned ms_timeout,
                                                     const TARGETLOG_SWITCH_REQ* req, void* cnf);
VELK_API VELK_RESULT SP_VELK_Mobilelog_Query_Log_Path(unsigned ms_timeout, TARGETLOG_PATH_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_Mobilelog_Query_Log_Path_r(int handle, unsigned ms_timeout,
                                                        TARGETLOG_PATH_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_Connsyslog_Switch_Mode(unsigned ms_timeout,
                                                    const TARGETLOG_SWITCH_REQ* req, void* cnf);
VELK_API VELK_RESULT SP_VELK_Connsyslog_Switch_Mode_r(int handle, unsigned ms_timeout,
                                                      const TARGETLOG_SWITCH_REQ* req, void* cnf);
VELK_API VELK_RESULT SP_VELK_SET_CONNSYSLog_Level(unsigned ms_timeout,
                                                  const CONNSYSLOG_LEVEL_REQ* req, void* cnf);
VELK_API VELK_RESULT SP_VELK_SET_CONNSYSLog_Level_r(int handle, unsigned ms_timeout,
                                                    const CONNSYSLOG_LEVEL_REQ* req, void* cnf);
VELK_API VELK_RESULT SP_VELK_GPSlog_Switch_Mode(unsigned ms_timeout,
                                                const TARGETLOG_SWITCH_REQ* req, void* cnf);
VELK_API VELK_RESULT SP_VELK_GPSlog_Switch_Mode_r(int handle, unsigned ms_timeout,
                                                  const TARGETLOG_SWITCH_REQ* req, void* cnf);

// Makes the phone pack its logs into an archive, and returns before it is done.
VELK_API VELK_RESULT SP_VELK_Pull_Log(unsigned ms_timeout, const TARGETLOG_PULL_REQ* req,
                                      void* cnf);
VELK_API VELK_RESULT SP_VELK_Pull_Log_r(int handle, unsigned ms_timeout,
                                        const TARGETLOG_PULL_REQ* req, void* cnf);
VELK_API VELK_RESULT SP_VELK_Query_Log_Pulling_Status(unsigned ms_timeout,
                                                      const TARGETLOG_TYPE_REQ* req,
                                                      TARGETLOG_STATUS_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_Query_Log_Pulling_Status_r(int handle, unsigned ms_timeout,
                                                        const TARGETLOG_TYPE_REQ* req,
                                                        TARGETLOG_STATUS_CNF* cnf);

// Splits such an archive on the host, and removes it. Each file goes directly into `folder`, as
// "<prefix>_<name>"; as "<name>" when the prefix is null or empty, or the name has "MDDB_" in it. A
// name that the archive has twice gets a number in front, as in "2_<name>". What an earlier archive
// left there is replaced: give each a folder of its own. A null folder is the current one.
// False when the archive is damaged or a file can't be written: the archive then stays, and so do
// the whole files before that.
VELK_API bool extractLogFile_s(const char* archive, const char* prefix, const char* folder);

typedef struct SET_TARGET_CLOCK_REQ {
  uint32_t year, mon, day;
  uint32_t hour, min, sec, ms;
} SET_TARGET_CLOCK_REQ;

// `cnf` must be given, and isn't written.
VELK_API VELK_RESULT SP_VELK_Set_TargetClock(unsigned ms_timeout, const SET_TARGET_CLOCK_REQ* req,
                                             void* cnf);
VELK_API VELK_RESULT SP_VELK_Set_TargetClock_r(int handle, unsigned ms_timeout,
                                               const SET_TARGET_CLOCK_REQ* req, void* cnf);

#endif
