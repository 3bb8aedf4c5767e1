// Questions to the application processor about its modems, and orders.
#pragma once

#include "messages/ap/link.h"
#include "sp_velk/modem.h"

namespace ap {

struct FT_MODEM_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    MODEM_GET_MODEMSTATE_REQ get_modem_state_req;
    MODEM_GET_EEINFO_REQ get_eeinfo_req;
  } cmd;
};

struct FT_MODEM_CNF {
  AP_FT_H header;
  uint32_t type;
  union {
    struct {
      uint8_t mode;
    } get_modem_mode_cnf;  // also the answer to the question for its state
    MODEM_GET_EEINFO_CNF get_eeinfo_cnf;
  } result;
  uint8_t status;
};

}  // namespace ap
