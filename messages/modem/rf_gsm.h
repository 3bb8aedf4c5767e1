// Tests of the GSM radio.
#pragma once

#include "messages/modem/link.h"
#include "velk/rf_gsm.h"

namespace modem {

struct FT_RF_TEST_REQ {
  FT_H header;
  uint8_t type;
  union {
    RfPm_Req pm;
    RfAfc_Req afc;
    RfCnRx_Req contRx;
    RfSetAfcDacValue_Req setAfcDacValue;
    RfSetCrystalCfg_Req setCrystalCfg;
    struct {
      uint8_t is_sinwave;
    } setAfcSinWave;
  } param;
};
static_assert(offsetof(FT_RF_TEST_REQ, type) == 8 && offsetof(FT_RF_TEST_REQ, param) == 12);

struct FT_RF_TEST_CNF {
  FT_H header;
  uint8_t type;
  union {
    uint8_t ok;
    struct {
      int32_t power;
      int32_t deviation;
      int16_t usedGain;
      int32_t ok;
      int32_t iOffset;
      int32_t qOffset;
      int32_t validSamples;
    } pm;
    struct {
      int16_t fcb_ok_number;
      int32_t freqOffset;
      int32_t deviation;
      int32_t ok;
    } afc;
  } param;
};
static_assert(offsetof(FT_RF_TEST_CNF, type) == 8 && offsetof(FT_RF_TEST_CNF, param) == 12);

}  // namespace modem
