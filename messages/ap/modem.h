// Questions to the application processor about its modems, and orders.
#pragma once

#include "messages/ap/link.h"
#include "sp_velk/modem.h"

namespace ap {

struct FT_MODEM_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    MODEM_RESERVED query_modem_info_req;
    MODEM_RESERVED query_modem_cap_req;
    MODEM_SET_MODEMTYPE_REQ set_modem_type_req;
    MODEM_ID_REQ get_currentmodem_type_req;
    MODEM_ID_REQ query_modem_imgtype_req;
    MODEM_RESERVED query_modem_download_status_req;
    MODEM_INDEX_REQ trigger_native_download_req;
    MODEM_REBOOT_REQ reboot_modem_req;
    MODEM_INDEX_REQ get_modem_mode_req;
    MODEM_ID_REQ query_mddbpath_req;
    MODEM_SUPPORT_COMPRESS_REQ set_compress_req;
    MODEM_GET_MODEMSTATE_REQ get_modem_state_req;
    MODEM_GET_EEINFO_REQ get_eeinfo_req;
  } cmd;
};

struct FT_MODEM_CNF {
  AP_FT_H header;
  uint32_t type;
  union {
    MODEM_QUERY_INFO_CNF query_modem_info_cnf;
    MODEM_CAPABILITY_LIST_CNF query_modem_cap_cnf;
    MODEM_RESERVED set_modem_type_cnf;
    MODEM_GET_CURRENTMODEMTYPE_CNF get_currentmodem_type_cnf;
    MODEM_QUERY_MDIMGTYPE_CNF query_modem_imgtype_cnf;
    MODEM_QUERY_DOWNLOAD_STATUS_CNF query_modem_download_status_cnf;
    MODEM_GET_MODEMMODE_CNF get_modem_mode_cnf;  // also the answer to the question for its state
    MODEM_QUERY_MDDBPATH_CNF query_mddbpath_cnf;
    MODEM_SUPPORT_COMPRESS_CNF set_compress_cnf;
    MODEM_GET_EEINFO_CNF get_eeinfo_cnf;
  } result;
  uint8_t status;
};

}  // namespace ap
