// Messages built like those of the radio families: a command's parameters stand in a union, its
// results in the data after the confirm.
#pragma once

#include "messages/modem/link.h"

namespace modem {

struct RssiParam {
  uint8_t band;
  uint8_t num_freq;
  uint16_t dl_freq[4];
  int16_t gain[2][2];
  struct {
    uint8_t on;
    uint8_t key[4] VELK_SECRET;
  } path[2];
};

struct FT_ERF_TEST_REQ {
  FT_H header;
  uint32_t type;
  union {
    RssiParam rssiRxParam;
    struct {
      uint8_t mode;
      union {
        uint8_t power;
        int8_t gain[2];
      } value;
    } steps[2];
    uint8_t raw[64];
  } param;
};

struct FT_ERF_TEST_CNF {
  FT_H header;
  uint32_t type;
  union {
    uint32_t result;
    uint8_t raw[32];
  } param;
};

struct ERfTestResultRSSI {
  uint8_t num_freq;
  int32_t rssi[4];
};

}  // namespace modem
