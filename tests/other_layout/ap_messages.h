// Messages of a smartphone that lays them out otherwise than the library's own database.
#pragma once

#include "messages/ap/link.h"

namespace smartphone {

struct FT_MODEM_REQ {
  ap::AP_FT_H header;
  uint32_t session;
  uint16_t type;
  union {
    struct {
      uint8_t modem_index;  // narrower
    } get_modem_state_req;
  } cmd;  // without the question for the report
};

struct FT_MODEM_CNF {
  ap::AP_FT_H header;
  uint32_t status;  // wider, and before the rest
  uint8_t type;
  union {
    struct {
      uint64_t mode;
    } get_modem_mode_cnf;
  } result;
};

struct FT_VER_INFO_V2_REQ {
  ap::AP_FT_H header;
  uint32_t dummy;
};

struct FT_VER_INFO_V2_CNF {  // with two of the texts
  ap::AP_FT_H header;
  uint16_t status;
  char SW_VER[100];  // longer
  char BB_CHIP[8];   // shorter
};

}  // namespace smartphone
