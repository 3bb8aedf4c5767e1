// The phone's flash memory and its partitions.
#pragma once

#include "messages/ap/link.h"

namespace ap {

struct EMMC_REQ {
  uint8_t sign;  // '0'
};

struct EMMC_CNF {
  uint8_t status;
};

struct FT_EMMC_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    EMMC_REQ unmount_req;
  } cmd;
};

struct FT_EMMC_CNF {
  AP_FT_H header;
  uint32_t type;
  uint32_t status;
  union {
    EMMC_CNF unmount_cnf;
  } result;
};

}  // namespace ap
