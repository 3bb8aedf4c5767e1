// What the commands up to V5 share: how they name a radio and a route.
#ifndef VELK_MMRF_RADIOS_H
#define VELK_MMRF_RADIOS_H

#include "velk/types.h"

// The values of `rat_idx`. Both of LTE are served alike.
typedef enum MMRfRat VELK_ENUM {
  MMRF_RAT_C2K = 4,
  MMRF_RAT_WCDMA = 8,
  MMRF_RAT_LTE = 16,
  MMRF_RAT_LTE_2 = 32,
} MMRfRat;

// The length of an array at the end of a request. Only the entries that are counted are read, so
// only they need exist. More of them than one frame holds give VELK_FAILED.
#define MMRF_ROOM_FOR(Entry) (65528 / sizeof(Entry))

typedef struct MMRfRoutePath {
  uint16_t route_idx;
  uint16_t path_select;
} MMRfRoutePath;

typedef struct MMRfCompRoutePath {
  uint16_t comp_route;
  uint16_t path_select;
} MMRfCompRoutePath;

#endif
