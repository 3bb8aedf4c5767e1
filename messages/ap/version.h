// Who the application processor is.
#pragma once

#include "messages/ap/link.h"

namespace ap {

struct FT_VER_INFO_REQ {
  AP_FT_H header;
};
using FT_VER_INFO_V2_REQ = FT_VER_INFO_REQ;
using FT_VER_INFO_V2_Ex_REQ = FT_VER_INFO_REQ;
using FT_CHIP_INFO_REQ = FT_VER_INFO_REQ;

struct FT_VER_INFO_CNF {
  AP_FT_H header;
  char BB_CHIP[64];
  char ECO_VER[4];
  char SW_TIME[64];
  char DSP_FW[64];
  char DSP_PATCH[64];
  char SW_VER[64];
  char HW_VER[64];
  char MELODY_VER[64];
  uint8_t status;
};

struct FT_VER_INFO_V2_CNF {
  AP_FT_H header;
  char BB_CHIP[64];
  char ECO_VER[4];
  char SW_TIME[64];
  char DSP_FW[64];
  char DSP_PATCH[64];
  char SW_VER[64];
  char HW_VER[64];
  char MELODY_VER[64];
  char BUILD_DISP_ID[64];
  uint8_t status;
};

struct FT_VER_INFO_V2_Ex_CNF {
  AP_FT_H header;
  char BB_CHIP[128];
  char ECO_VER[4];
  char SW_TIME[128];
  char DSP_FW[128];
  char DSP_PATCH[128];
  char SW_VER[128];
  char HW_VER[128];
  char MELODY_VER[128];
  char BUILD_DISP_ID[128];
  uint8_t status;
};

struct FT_CHIP_INFO_CNF {
  AP_FT_H header;
  char code_func[64];
  char code_proj[64];
  char code_date[64];
  char code_fab[64];
  uint8_t status;
};

struct FT_CHECK_VELK_VER_REQ {
  AP_FT_H header;
  uint32_t velk_ver_from_pc;
};

struct FT_CHECK_VELK_VER_CNF {
  AP_FT_H header;
  uint32_t velk_ver_required_by_target;
};

}  // namespace ap
