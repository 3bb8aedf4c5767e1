// Tests of the phone's parts.
#pragma once

#include "messages/ap/link.h"
#include "messages/ap/unexported.h"
#include "sp_velk/device.h"

namespace ap {

struct FT_SDCARD_REQ {
  AP_FT_H header;
  uint32_t dwSDHCIndex;
};

struct FT_SDCARD_CNF {
  AP_FT_H header;
  uint8_t DatBusWidth;
  uint32_t IsSecuredMode;
  uint16_t CardTpye;
  uint32_t SizeOfProtectErea;
  uint8_t SpeedClass;
  uint8_t Performance_move;
  uint8_t AUSize;
  uint8_t status;
};

struct FT_GPIO_REQ {
  AP_FT_H header;
  uint32_t pin;
  uint32_t op;
};

struct FT_GPIO_CNF {
  AP_FT_H header;
  int32_t status;
  uint32_t data;
};

struct FT_GET_CHIPID_REQ {
  AP_FT_H header;
};

struct FT_GET_CHIPID_CNF {
  AP_FT_H header;
  uint8_t chipId[16];
  uint8_t status;
};

struct FT_L4AUD_REQ {
  AP_FT_H header;
  uint32_t l4aud_op;
  union {
    Audio_Receiver_Test receiver_test;
    Audio_LoudSpk_Test loudspk_test;
  } req;
};

struct FT_L4AUD_CNF {
  AP_FT_H header;
  uint32_t l4aud_op;
  uint8_t status;
};

struct FT_CCT_REQ {
  AP_FT_H header;
  uint32_t op;
  uint32_t type;  // of the sensor
  uint32_t device_id;
};

struct FT_CCT_CNF {
  AP_FT_H header;
  uint32_t op;
  uint8_t status;
};

struct FT_GAMMA_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    GAMMA_PQ_ONOFF_REQ pq_onoff_ctl;
    GAMMA_PATTERN_REQ ink_rgb;
    GAMMA_LUT_SIZE_REQ lut_size;
    struct {
      uint32_t rgbindex;
    } lut_rgb;  // the piece follows the message
    GAMMA_LUT_FINISH_REQ lut_save_index;
    GAMMA_GAIN_REQ gain_rgb;
  } cmd;
};

struct FT_GAMMA_CNF {
  AP_FT_H header;
  uint32_t type;
  uint32_t status;
  union {
    GAMMA_CHECKSUM_CNF status_return_checksum;
  } result;
};

}  // namespace ap
