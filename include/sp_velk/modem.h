// What a phone's application processor knows of its modems, and does to them.
#ifndef SP_VELK_MODEM_H
#define SP_VELK_MODEM_H

#include "velk/types.h"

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
