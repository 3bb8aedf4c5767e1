// What the messages of the modem begin with, and the headers that frames put before them.
//
// Names and widths are those of the modem's message database; the database that the library embeds
// is made from these headers.
#pragma once

#include "velk/types.h"

namespace modem {

// Begins each message.
struct FT_H {
  struct {
    uint8_t ref_count;
    uint8_t reserved;
    uint16_t msg_len;  // with this header
  } header;
  uint16_t token;  // the answer repeats it
  uint16_t id;
};
static_assert(sizeof(FT_H) == 8 && offsetof(FT_H, token) == 4);

// Begins the data that follow a message.
struct peer_buff_struct {
  uint16_t pdu_len;  // without this header
  uint8_t ref_count;
  uint16_t free_header_space;
  uint16_t free_tail_space;
};
static_assert(sizeof(peer_buff_struct) == 8);

struct tst_inject_primitive_header_struct {
  uint8_t src_mod_id;
  uint8_t dest_mod_id;
  uint8_t sap_id;
  uint16_t msg_id;
  uint16_t local_len;
  uint16_t peer_len;
};
static_assert(sizeof(tst_inject_primitive_header_struct) == 10);

struct tst_log_prim_header_struct {
  uint32_t frame_number;
  uint32_t time_stamp;
  uint8_t src_mod_id;
  uint8_t dest_mod_id;
  uint8_t sap_id;
  uint16_t msg_id;
  uint16_t local_len;
  uint16_t peer_len;
};
static_assert(sizeof(tst_log_prim_header_struct) == 20);

struct tst_sys_trace_header_struct {
  uint32_t frame_number;
  uint32_t time_stamp;
  uint16_t buf_length;
};
static_assert(sizeof(tst_sys_trace_header_struct) == 12);

// The same headers in the two message formats that a target may use.
using tst_log_prim_header_struct_2g = tst_log_prim_header_struct;
using tst_log_prim_header_struct_3g = tst_log_prim_header_struct;
using tst_sys_trace_header_struct_2g = tst_sys_trace_header_struct;
struct tst_sys_trace_header_struct_3g {
  uint32_t frame_number;
  uint32_t time_stamp;
  uint16_t cfn;
  uint16_t sfn;
  uint16_t buf_length;
};
static_assert(sizeof(tst_sys_trace_header_struct_3g) == 16);

struct dhl_cmd_velk_req_primitive_struct {
  uint32_t src_mod_id;
  uint32_t dest_mod_id;
  uint32_t sap_id;
  uint32_t msg_id;
  uint16_t local_len;
  uint16_t peer_len;
};
static_assert(sizeof(dhl_cmd_velk_req_primitive_struct) == 20);

using dhl_velk_cnf_primitive_header_struct = dhl_cmd_velk_req_primitive_struct;

// Single values, for text and data that are read and written element by element.
struct KAL_UINT8 {
  uint8_t uint8;
};
struct KAL_UINT16 {
  uint16_t uint16;
};
struct KAL_UINT32 {
  uint32_t uint32;
};
struct KAL_INT32 {
  int32_t int32;
};

}  // namespace modem
