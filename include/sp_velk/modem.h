// What a phone's application processor knows of its modems, and does to them.
#ifndef SP_VELK_MODEM_H
#define SP_VELK_MODEM_H

#include "velk/types.h"

// Ids, types, modes, actions and codes are the phone's numbers.

typedef struct MODEM_RESERVED {
  uint8_t reserved;
} MODEM_RESERVED;

typedef struct MODEM_ID_REQ {
  uint32_t modem_id;
} MODEM_ID_REQ;

typedef struct MODEM_INDEX_REQ {
  uint8_t modem_index;
} MODEM_INDEX_REQ;

typedef struct MODEM_QUERY_INFO_CNF {
  uint32_t modem_number;
  uint32_t modem_id;
} MODEM_QUERY_INFO_CNF;

typedef struct MODEM_CAP {
  uint32_t md_service;
  uint32_t ch_type;
  uint32_t reserved VELK_UNUSED;  // stays as it is
} MODEM_CAP;

typedef struct MODEM_CAPABILITY_LIST_CNF {
  MODEM_CAP modem_cap[8];
} MODEM_CAPABILITY_LIST_CNF;

typedef struct MODEM_SET_MODEMTYPE_REQ {
  uint32_t modem_id;
  uint32_t modem_type;
} MODEM_SET_MODEMTYPE_REQ;

typedef struct MODEM_GET_CURRENTMODEMTYPE_CNF {
  uint32_t current_modem_type;
} MODEM_GET_CURRENTMODEMTYPE_CNF;

typedef struct MODEM_QUERY_MDIMGTYPE_CNF {
  uint32_t mdimg_type[16];
} MODEM_QUERY_MDIMGTYPE_CNF;

typedef struct MODEM_QUERY_DOWNLOAD_STATUS_CNF {
  uint32_t percentage;
  uint32_t status_code;
} MODEM_QUERY_DOWNLOAD_STATUS_CNF;

typedef struct MODEM_REBOOT_REQ {
  uint8_t modem_index;
  uint8_t mode;
} MODEM_REBOOT_REQ;

typedef struct MODEM_GET_MODEMMODE_CNF {
  uint8_t mode;
} MODEM_GET_MODEMMODE_CNF;

typedef struct MODEM_QUERY_MDDBPATH_CNF {
  char mddb_path[64];  // without a NUL when it is that long
} MODEM_QUERY_MDDBPATH_CNF;

typedef struct MODEM_SUPPORT_COMPRESS_REQ {
  uint32_t action;
} MODEM_SUPPORT_COMPRESS_REQ;

typedef struct MODEM_SUPPORT_COMPRESS_CNF {
  uint32_t result;
} MODEM_SUPPORT_COMPRESS_CNF;

typedef struct MODEM_GET_MODEMSTATE_REQ {
  uint32_t modem_index;
} MODEM_GET_MODEMSTATE_REQ;

// A phone may tell other states, up to 255.
typedef enum MODEM_STATE VELK_ENUM {
  MODEM_STATE_NORMAL_MODE = 0,  // it runs, but not for tests
  MODEM_STATE_BOOTING = 1,
  MODEM_STATE_READY = 2,
  MODEM_STATE_EXCEPTION = 3,
} MODEM_STATE;

typedef struct MODEM_GET_MODEMSTATE_CNF {
  MODEM_STATE state;
} MODEM_GET_MODEMSTATE_CNF;

typedef struct MODEM_GET_EEINFO_REQ {
  uint32_t modem_id;
} MODEM_GET_EEINFO_REQ;

typedef struct MODEM_GET_EEINFO_CNF {
  char buffer[1024];  // the text of the report; without a NUL when it is that long
} MODEM_GET_EEINFO_CNF;

// How many modems there are, and which services and channels each has.
VELK_API VELK_RESULT SP_VELK_MODEM_Query_Info(unsigned ms_timeout, const MODEM_RESERVED* req,
                                              MODEM_QUERY_INFO_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_MODEM_Query_Info_r(int handle, unsigned ms_timeout,
                                                const MODEM_RESERVED* req,
                                                MODEM_QUERY_INFO_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_MODEM_Capability(unsigned ms_timeout, const MODEM_RESERVED* req,
                                              MODEM_CAPABILITY_LIST_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_MODEM_Capability_r(int handle, unsigned ms_timeout,
                                                const MODEM_RESERVED* req,
                                                MODEM_CAPABILITY_LIST_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_MODEM_Set_ModemType(unsigned ms_timeout,
                                                 const MODEM_SET_MODEMTYPE_REQ* req,
                                                 MODEM_RESERVED* cnf);
VELK_API VELK_RESULT SP_VELK_MODEM_Set_ModemType_r(int handle, unsigned ms_timeout,
                                                   const MODEM_SET_MODEMTYPE_REQ* req,
                                                   MODEM_RESERVED* cnf);
VELK_API VELK_RESULT SP_VELK_MODEM_Get_CurrentModemType(unsigned ms_timeout,
                                                        const MODEM_ID_REQ* req,
                                                        MODEM_GET_CURRENTMODEMTYPE_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_MODEM_Get_CurrentModemType_r(int handle, unsigned ms_timeout,
                                                          const MODEM_ID_REQ* req,
                                                          MODEM_GET_CURRENTMODEMTYPE_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_MODEM_Query_MDIMGType(unsigned ms_timeout, const MODEM_ID_REQ* req,
                                                   MODEM_QUERY_MDIMGTYPE_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_MODEM_Query_MDIMGType_r(int handle, unsigned ms_timeout,
                                                     const MODEM_ID_REQ* req,
                                                     MODEM_QUERY_MDIMGTYPE_CNF* cnf);
// Where the phone has a modem's message database.
VELK_API VELK_RESULT SP_VELK_MODEM_Query_MDDBPath(unsigned ms_timeout, const MODEM_ID_REQ* req,
                                                  MODEM_QUERY_MDDBPATH_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_MODEM_Query_MDDBPath_r(int handle, unsigned ms_timeout,
                                                    const MODEM_ID_REQ* req,
                                                    MODEM_QUERY_MDDBPATH_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_MODEM_Support_Compress(unsigned ms_timeout,
                                                    const MODEM_SUPPORT_COMPRESS_REQ* req,
                                                    MODEM_SUPPORT_COMPRESS_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_MODEM_Support_Compress_r(int handle, unsigned ms_timeout,
                                                      const MODEM_SUPPORT_COMPRESS_REQ* req,
                                                      MODEM_SUPPORT_COMPRESS_CNF* cnf);

// These two return when the phone has begun. `cnf` must be given, and isn't written.
VELK_API VELK_RESULT SP_VELK_MODEM_Reboot_Modem(unsigned ms_timeout, const MODEM_REBOOT_REQ* req,
                                                void* cnf);
VELK_API VELK_RESULT SP_VELK_MODEM_Reboot_Modem_r(int handle, unsigned ms_timeout,
                                                  const MODEM_REBOOT_REQ* req, void* cnf);
VELK_API VELK_RESULT SP_VELK_MODEM_TRIGGER_NATIVE_DOWNLOAD(unsigned ms_timeout,
                                                           const MODEM_INDEX_REQ* req, void* cnf);
VELK_API VELK_RESULT SP_VELK_MODEM_TRIGGER_NATIVE_DOWNLOAD_r(int handle, unsigned ms_timeout,
                                                             const MODEM_INDEX_REQ* req, void* cnf);
// How far that download has come.
VELK_API VELK_RESULT SP_VELK_MODEM_Query_Download_Status(unsigned ms_timeout,
                                                         const MODEM_RESERVED* req,
                                                         MODEM_QUERY_DOWNLOAD_STATUS_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_MODEM_Query_Download_Status_r(int handle, unsigned ms_timeout,
                                                           const MODEM_RESERVED* req,
                                                           MODEM_QUERY_DOWNLOAD_STATUS_CNF* cnf);

VELK_API VELK_RESULT SP_VELK_MODEM_Get_ModemMode(unsigned ms_timeout, const MODEM_INDEX_REQ* req,
                                                 MODEM_GET_MODEMMODE_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_MODEM_Get_ModemMode_r(int handle, unsigned ms_timeout,
                                                   const MODEM_INDEX_REQ* req,
                                                   MODEM_GET_MODEMMODE_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_MODEM_Get_ModemState(unsigned ms_timeout,
                                                  const MODEM_GET_MODEMSTATE_REQ* req,
                                                  MODEM_GET_MODEMSTATE_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_MODEM_Get_ModemState_r(int handle, unsigned ms_timeout,
                                                    const MODEM_GET_MODEMSTATE_REQ* req,
                                                    MODEM_GET_MODEMSTATE_CNF* cnf);
// What a modem has reported of its exception.
VELK_API VELK_RESULT SP_VELK_MODEM_Get_EEInfo(unsigned ms_timeout, const MODEM_GET_EEINFO_REQ* req,
                                              MODEM_GET_EEINFO_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_MODEM_Get_EEInfo_r(int handle, unsigned ms_timeout,
                                                const MODEM_GET_EEINFO_REQ* req,
                                                MODEM_GET_EEINFO_CNF* cnf);

#endif
