// The small questions and settings that share one message.
#pragma once

#include "messages/ap/link.h"

namespace ap {

struct FT_UTILITY_COMMAND_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    struct {
      uint32_t query_ft_msg_id;
      uint32_t query_op_code;
    } CheckIfFuncExist;
    uint8_t room[256];
  } cmd;
};
static_assert(offsetof(FT_UTILITY_COMMAND_REQ, cmd) == 8 && sizeof(FT_UTILITY_COMMAND_REQ) == 264);

struct FT_UTILITY_COMMAND_CNF {
  AP_FT_H header;
  uint32_t type;
  union {
    uint32_t room[4];
  } result;
  uint8_t status;
};
static_assert(offsetof(FT_UTILITY_COMMAND_CNF, status) == 24 &&
              sizeof(FT_UTILITY_COMMAND_CNF) == 28);

}  // namespace ap
