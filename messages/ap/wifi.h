// The Wi-Fi test function. All that a request says or an answer tells follows it as data.
#pragma once

#include "messages/ap/link.h"

namespace ap {

struct FT_WM_WIFI_REQ {
  AP_FT_H header;
  uint32_t type;
};

struct FT_WM_WIFI_CNF {
  AP_FT_H header;
  uint32_t type;
  uint32_t status;
  uint32_t drv_status;  // 0 when the driver has failed
};

}  // namespace ap
