// The operation codes of what the application processor knows of modems and SIM cards.
#pragma once

#include <cstdint>

namespace ap {

// In FT_MODEM_REQ.
enum ApModemOperation : std::uint32_t {
  FT_MODEM_OP_QUERY_INFO = 0,
  FT_MODEM_OP_CAPABILITY_LIST = 1,
  FT_MODEM_OP_SET_MODEMTYPE = 2,
  FT_MODEM_OP_GET_CURENTMODEMTYPE = 3,
  FT_MODEM_OP_QUERY_MDIMGTYPE = 4,
  FT_MODEM_OP_QUERY_MDDOWNLOADSTATUS = 5,
  FT_MODEM_OP_TRIGGER_NATIVE_DOWNLOAD = 6,
  FT_MODEM_OP_REBOOT_MODEM = 7,
  FT_MODEM_OP_GET_MODEMMODE = 8,
  FT_MODEM_OP_QUERY_MDDBPATH = 9,
  FT_MODEM_OP_SUPPORT_COMPRESS = 10,
  FT_MODEM_OP_GET_MODEMSTATE = 11,
  FT_MODEM_OP_GET_EEINFO = 12,
  FT_MODEM_END = 13,
};

// In FT_GET_SIM_REQ.
enum ApSimCountOperation : std::uint32_t {
  FT_GET_SIM_NUM = 0,
  FT_GET_SIM_END = 1,
};

// In FT_SIM_DETECT_REQ.
enum ApSimDetectionOperation : std::uint32_t {
  FT_SIM_DETECT_OP_EXTMOD = 0,
  FT_SIM_DETECT_OP_PRJTYPE = 1,
  FT_SIM_DETECT_OP_MDIDXSET = 2,
  FT_SIM_DETECT_OP_SWITCH = 3,
  FT_SIM_DETECT_OP_GETSSW = 4,
  FT_SIM_DETECT_END = 5,
};

// In FT_RATCONFIG_REQ.
enum ApRatOperation : std::uint32_t {
  FT_RAT_OP_READOPTR = 0,
  FT_RAT_OP_READOPTRSEG = 1,
  FT_RAT_OP_GETCURRENT_RAT = 2,
  FT_RAT_OP_SETNEWRAT = 3,
  FT_RAT_OP_END = 4,
};

// In FT_MSIM_REQ.
enum ApMultiSimOperation : std::uint32_t {
  FT_MSIM_OP_GETVALUE = 0,
  FT_MSIM_OP_SETVALUE = 1,
  FT_MSIM_OP_END = 2,
};

}  // namespace ap
