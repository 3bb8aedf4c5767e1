// The phone's environment and properties, its maker's own commands, and the echo.
#pragma once

#include "messages/ap/link.h"
#include "sp_velk/system.h"

namespace ap {

struct FT_SYSENV_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    SYSENV_SET_REQ sysenv_set_req;
    SYSENV_GET_REQ sysenv_get_req;
  } cmd;
};

struct FT_SYSENV_CNF {
  AP_FT_H header;
  uint32_t type;
  uint32_t status;
  union {
    SYSENV_GET_CNF sysenv_get_cnf;
  } result;
};

struct FT_APDB_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    QUERY_APDBPATH_REQ query_apdbpath_req;
  } cmd;
};

struct FT_APDB_CNF {
  AP_FT_H header;
  uint32_t type;
  uint32_t status;
  union {
    QUERY_APDBPATH_CNF query_apdbpath_cnf;
  } result;
};

struct FT_BUILD_PROP_REQ {
  AP_FT_H header;
  char tag[64];
};

struct FT_BUILD_PROP_CNF {
  AP_FT_H header;
  uint32_t status;
  char content[128];
};

// Data follow each of these four.
struct FT_CUSTOMER_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    uint8_t m_u1Dummy;
  } cmd;
};

struct FT_CUSTOMER_CNF {
  AP_FT_H header;
  uint32_t type;
  union {
    uint8_t m_u1Dummy;
  } result;
  uint8_t status;
};

struct FT_SPECIALTEST_REQ {
  AP_FT_H header;
  uint32_t type;
};

struct FT_SPECIALTEST_CNF {
  AP_FT_H header;
  uint32_t type;
  uint32_t status;
};

}  // namespace ap
