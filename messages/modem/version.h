// Whether the modem answers, which software it runs, and what it asks of this library.
#pragma once

#include "messages/modem/link.h"

namespace modem {

struct FT_IS_ALIVE_REQ {
  FT_H header;
};

struct FT_IS_ALIVE_CNF {
  FT_H header;
  uint32_t dummy;
};

// Has no answer.
struct FT_POWER_OFF_REQ {
  FT_H header;
};

// Versions are major << 24 | minor << 16 | build.
struct FT_CHECK_VELK_VER_REQ {
  FT_H header;
  uint32_t velk_ver_from_pc;
};

struct FT_CHECK_VELK_VER_CNF {
  FT_H header;
  uint32_t velk_ver_required_by_target;
};

struct FT_VER_INFO_REQ {
  FT_H header;
};

struct FT_VER_INFO_CNF {
  FT_H header;
  char BB_CHIP[64];
  char ECO_VER[4];
  char DSP_FW[64];
  char DSP_PATCH[64];
  char SW_VER[64];
  char HW_VER[64];
  char MELODY_VER[64];
  char SW_FLAVOR[64];  // older targets end before it
};
static_assert(sizeof(FT_VER_INFO_CNF) == 460 && offsetof(FT_VER_INFO_CNF, SW_FLAVOR) == 396);

struct FT_VER_INFO_V2_REQ {
  FT_H header;
};

// Six texts follow it, without terminators; the fourth is the software's version, the fifth the
// hardware's.
struct FT_VER_INFO_V2_CNF {
  FT_H header;
  uint16_t text_length[6];
};
static_assert(sizeof(FT_VER_INFO_V2_CNF) == 20);

struct FT_DB_SIG_REQ {
  FT_H header;
};

// The signature of the message database that the modem's software was built with.
struct FT_DB_SIG_CNF {
  FT_H header;
  uint32_t m_db_signature_len;
  uint8_t m_db_signature[64];
};
static_assert(offsetof(FT_DB_SIG_CNF, m_db_signature) == 12 && sizeof(FT_DB_SIG_CNF) == 76);

}  // namespace modem
