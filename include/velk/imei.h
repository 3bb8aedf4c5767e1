// A phone's identity, as both the modem and the application processor keep it.
#ifndef VELK_IMEI_H
#define VELK_IMEI_H

#include "velk/types.h"

typedef struct IMEISV_struct_T {
  char imei[16];  // 14 digits, or 15 with the check digit, and a terminator
  uint8_t svn;    // software version number
  uint8_t pad;
} IMEISV_struct_T;

#endif
