// Keys on their way into the phone.
#pragma once

#include "messages/ap/link.h"
#include "sp_velk/keys.h"

namespace ap {

// Its bytes follow the message.
struct KEY_BLOCK_REQ {
  uint32_t file_size;
  uint8_t stage;
};

struct FT_ATTESTATIONKEY_INSTALL_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    KEY_BLOCK_REQ set_req;
  } cmd;
};

struct FT_ATTESTATIONKEY_INSTALL_CNF {
  AP_FT_H header;
  uint32_t type;
  uint32_t status;
  union {
    ATTESTATIONKEY_INSTALL_SET_CNF set_cnf;
  } result;
};

struct FT_DRMKEY_INSTALL_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    KEY_BLOCK_REQ set_req;
    DRMKEY_QUERY_REQ query_req;
    DRMKEY_WRITE_MCID_REQ write_mcid_req;
    DRMKEY_QUERY_REQ read_mcid_req;
  } cmd;
};

struct FT_DRMKEY_INSTALL_CNF {
  AP_FT_H header;
  uint32_t type;
  uint32_t status;
  union {
    DRMKEY_INSTALL_SET_CNF set_cnf;
    DRMKEY_INSTALL_QUERY_CNF keyresult;
    DRMKEY_WRITE_MCID_CNF write_mcid_cnf;
    DRMKEY_READ_MCID_CNF read_mcid_cnf;
  } result;
};

struct HDCP_INSTALL_REQ {
  uint8_t data[572] VELK_SECRET;
  uint8_t cek_data[16] VELK_SECRET;
  uint32_t data_len;
  uint32_t cek_len;
};

struct FT_HDCP_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    HDCP_INSTALL_REQ hdcp_install_req;
  } cmd;
};

struct FT_HDCP_CNF {
  AP_FT_H header;
  uint32_t type;
  uint32_t status;
  union {
    HDCP_INSTALL_CNF hdcp_install_cnf;
  } result;
};

}  // namespace ap
