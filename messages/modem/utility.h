// One message for many small questions and settings; `type` tells which.
#pragma once

#include "messages/modem/link.h"
#include "velk/utility.h"

namespace modem {

struct FT_UTILITY_COMMAND_REQ {
  FT_H header;
  uint32_t type;
  union {
    struct {
      uint32_t query_ft_msg_id;
      uint32_t query_op_code;
    } CheckIfFuncExist;
    VelkLcdLightLevel lcd_light_level;
    VelkRequiredVersion_Req required_version;
    VelkAssertCheckParas assert_check_paras;
    uint8_t value8;  // the settings that are a single number
    uint32_t value32;
  } cmd;
};
static_assert(offsetof(FT_UTILITY_COMMAND_REQ, type) == 8);
static_assert(offsetof(FT_UTILITY_COMMAND_REQ, cmd) == 12);
static_assert(sizeof(FT_UTILITY_COMMAND_REQ) == 28);

struct FT_UTILITY_COMMAND_CNF {
  FT_H header;
  uint8_t type;
  union {
    struct {
      uint32_t query_ft_msg_id;
      uint32_t query_op_code;
    } CheckIfFuncExist;
    VelkLocalTime local_time;
    uint8_t value8;  // the answers that are a single number
    uint16_t value16;
    uint32_t value32;
  } result;
  uint32_t status;  // 0 when the target did it
};
static_assert(offsetof(FT_UTILITY_COMMAND_CNF, result) == 12);
static_assert(offsetof(FT_UTILITY_COMMAND_CNF, status) == 20);
static_assert(sizeof(FT_UTILITY_COMMAND_CNF) == 24);

}  // namespace modem
