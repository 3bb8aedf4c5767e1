// The GPS receiver. A command may have many answers.
#pragma once

#include "messages/ap/link.h"
#include "sp_velk/gps.h"

namespace ap {

struct FT_GPS_REQ {
  AP_FT_H header;
  uint32_t type;
  GPS_CMD cmd;
};

struct FT_GPS_CNF {
  AP_FT_H header;
  uint32_t type;
  uint8_t status;
  uint32_t gps_status;  // 0 when the driver has failed
  GPS_ACK_BUF result;
};

}  // namespace ap
