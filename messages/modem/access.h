// What the modem allows: authentication of the host, the mode of its upper layer, and the notice
// that it refused a request.
#pragma once

#include "messages/modem/link.h"

namespace modem {

struct FT_L4_ATCMD_REQ {
  FT_H header;
  uint32_t mode;  // 0 normal, else test mode
};

struct FT_L4_ATCMD_CNF {
  FT_H header;
  uint32_t mode;
  uint32_t result;  // 0 done, 4 try again
};

struct FT_GET_SLA_STATUS_REQ {
  FT_H header;
};

struct FT_GET_SLA_STATUS_CNF {
  FT_H header;
  uint16_t sla_config;
  uint16_t sla_verified;
};

struct FT_CHECK_SLA_VER_REQ {
  FT_H header;
  uint32_t sla_ver_from_pc;
};

struct FT_CHECK_SLA_VER_CNF {
  FT_H header;
  uint32_t status;
};

struct FT_GET_SLA_PARA_REQ {
  FT_H header;
};

// The modem's challenge.
struct FT_GET_SLA_PARA_CNF {
  FT_H header;
  int32_t status;
  uint32_t rand_num_len;
  uint8_t rand_num[16] VELK_SECRET;
  uint8_t cust_para[256] VELK_SECRET;
};

// The host's answer, for the standard and for the customer's method.
struct FT_VERIFY_SLA_RND_REQ {
  FT_H header;
  uint8_t encrypted[256] VELK_SECRET;
  uint32_t encrypted_len;
};

struct FT_VERIFY_SLA_RND_CNF {
  FT_H header;
  int32_t status;
};

struct FT_VERIFY_SLA_CUSTOM_REQ {
  FT_H header;
  uint8_t encrypted[3072] VELK_SECRET;
  uint32_t encrypted_len;
};

using FT_VERIFY_SLA_CUSTOM_CNF = FT_VERIFY_SLA_RND_CNF;

// Comes unasked.
struct FT_DENIED_MSG_ID_CNF {
  FT_H header;
  uint16_t deniedMsgId;
  uint32_t status;
};

}  // namespace modem
