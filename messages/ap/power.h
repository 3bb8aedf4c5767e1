// The requests with which a host takes leave of the application processor.
#pragma once

#include "messages/ap/link.h"
#include "sp_velk/connect.h"

namespace ap {

struct FT_POWER_OFF_REQ {
  AP_FT_H header;
  uint32_t dummy;  // the mode
};

struct FT_VELK_REBOOT_REQ {
  AP_FT_H header;
  uint32_t delay;
  uint32_t dummy;
};

struct TARGET_DISCONNECT_REQ {
  uint32_t delay;
  uint32_t reserved;
};

union FT_DISCONNECT_CMD {
  TARGET_DISCONNECT_REQ disconnect_req;
};

struct FT_DISCONNECT_REQ {
  AP_FT_H header;
  FT_DISCONN_TARGET_OP type;
  FT_DISCONNECT_CMD cmd;
};
static_assert(offsetof(FT_DISCONNECT_REQ, cmd) == 8 && sizeof(FT_DISCONNECT_REQ) == 16);

}  // namespace ap
