// What several headers of the multi-mode radio share.
#ifndef VELK_MMRF_TYPES_H
#define VELK_MMRF_TYPES_H

#include "velk/rf_en.h"

// The most data that most commands carry, in bytes.
#define MMTST_MAX_PEER_BUF_SIZE 61440

// High and low power mode of a receiver.
typedef enum MMTST_PWR_MODE_E VELK_ENUM {
  MMTST_RX_HPM = 0,
  MMTST_RX_LPM = 1,
} MMTST_PWR_MODE_E;

// Subcarrier spacing.
typedef enum MMTST_SCS_E VELK_ENUM {
  MMTST_SCS_15KHZ = 0,
  MMTST_SCS_30KHZ = 1,
  MMTST_SCS_60KHZ = 2,
  MMTST_SCS_120KHZ = 3,
  MMTST_SCS_240KHZ = 4,
  MMTST_SCS_CNT = 5,
  MMTST_SCS_MAX = 2147483647,
} MMTST_SCS_E;

#endif
