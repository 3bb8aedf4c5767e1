// The phone's flash memory: its partitions and their encryption.
#pragma once

#include "messages/ap/link.h"
#include "sp_velk/storage.h"

namespace ap {

struct SIGNED_REQ {
  uint8_t sign;  // '0'
};

struct EMMC_CNF {
  uint8_t status;
};

struct FT_EMMC_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    SIGNED_REQ clear_req;
    SIGNED_REQ format_tcard_req;
    SIGNED_REQ clear_without_tcard_req;
    SIGNED_REQ unmount_req;
  } cmd;
};

struct FT_EMMC_CNF {
  AP_FT_H header;
  uint32_t type;
  uint32_t status;
  union {
    EMMC_CNF clear_cnf;
    EMMC_CNF format_tcard_cnf;
    EMMC_CNF clear_without_tard_cnf;  // so phones spell it
    EMMC_CNF unmount_cnf;
  } result;
};

struct FT_CRYPTFS_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    SIGNED_REQ query_support_req;
    ENCRYPTED_PASSWORD vertifyt_req;
    struct {
      uint8_t cfg;
    } set_cfg_req;
    SIGNED_REQ get_cfg_req;
  } cmd;
};

struct FT_CRYPTFS_CNF {
  AP_FT_H header;
  uint32_t type;
  uint32_t status;
  union {
    struct {
      uint8_t support;
    } query_support_cnf;
    struct {
      uint8_t match_result;
    } vertify_cnf;
    struct {
      uint8_t set_cfg_result;
    } set_cfg_cnf;
    struct {
      uint8_t get_cfg_result;
    } get_cfg_cnf;
  } result;
};

}  // namespace ap
