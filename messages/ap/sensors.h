// The phone's sensors.
#pragma once

#include "messages/ap/link.h"
#include "sp_velk/sensors.h"

namespace ap {

struct FT_GSENSOR_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    SENSOR_CALI_REQ cali;
    SENSOR_READ_RAW_REQ readraw;
    SENSOR_AXES writenv;
  } cmd;
};
using FT_GYROSENSOR_REQ = FT_GSENSOR_REQ;

struct FT_GSENSOR_CNF {
  AP_FT_H header;
  uint32_t type;
  uint32_t status;
  union {
    SENSOR_AXES cali;
    SENSOR_AXES readraw;
  } ack;
};
using FT_GYROSENSOR_CNF = FT_GSENSOR_CNF;

struct FT_MSENSOR_REQ {
  AP_FT_H header;
};
using FT_CTP_REQ = FT_MSENSOR_REQ;
using FT_ALSPS_REQ = FT_MSENSOR_REQ;

struct FT_MSENSOR_CNF {
  AP_FT_H header;
  uint8_t status;
};
using FT_ALSPS_CNF = FT_MSENSOR_CNF;

struct FT_CTP_CNF {
  AP_FT_H header;
  uint32_t tpd_type;
  uint32_t status;
};

}  // namespace ap
