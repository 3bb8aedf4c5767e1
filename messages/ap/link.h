// What the messages of the application processor begin with, and the headers that frames put before
// them.
#pragma once

#include "velk/types.h"

namespace ap {

// Begins each message.
struct AP_FT_H {
  uint16_t token;  // the answer repeats it
  uint16_t id;
};

// Begins the data that follow a message.
struct peer_buff_struct {
  uint16_t pdu_len;  // without this header
  uint8_t ref_count;
  uint16_t free_header_space;
  uint16_t free_tail_space;
};

// The headers in the two message formats that a target may use.
struct ap_tst_log_prim_header_struct_2g {
  uint16_t local_len;
  uint16_t peer_len;
};
static_assert(sizeof(ap_tst_log_prim_header_struct_2g) == 4);

struct ap_tst_log_prim_header_struct_3g {
  uint32_t frame_number;
  uint32_t time_stamp;
  uint16_t cfn;
  uint16_t sfn;
  uint32_t src_mod_id;
  uint32_t dest_mod_id;
  uint32_t sap_id;
  uint32_t msg_id;
  uint16_t local_len;
  uint16_t peer_len;
};
static_assert(sizeof(ap_tst_log_prim_header_struct_3g) == 32);

struct tst_sys_trace_header_struct_2g {
  uint32_t frame_number;
  uint32_t time_stamp;
  uint16_t buf_length;
};
static_assert(sizeof(tst_sys_trace_header_struct_2g) == 12);

struct tst_sys_trace_header_struct_3g {
  uint32_t frame_number;
  uint32_t time_stamp;
  uint16_t cfn;
  uint16_t sfn;
  uint16_t buf_length;
};
static_assert(sizeof(tst_sys_trace_header_struct_3g) == 16);

enum module_type : uint32_t {
  MOD_FT = 0,
  MOD_TST_READER = 3,
  TST_FT_SAP = 200,
};

struct FT_IS_ALIVE_REQ {
  AP_FT_H header;
  uint32_t dummy;
};
using FT_IS_ALIVE_CNF = FT_IS_ALIVE_REQ;

}  // namespace ap
