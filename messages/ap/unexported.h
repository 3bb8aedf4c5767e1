// What the library knows and doesn't export.
//
// The records that callers of such commands pass. Those of exported ones are in include/sp_velk/.
#pragma once

#include "velk/types.h"

// --- The camera, and the display's gamma

struct FT_CCT_SENSOR {
  uint32_t type;
  uint32_t device_id;
};

// Switches the blocks that improve the picture on or off.
struct GAMMA_PQ_ONOFF_REQ {
  uint8_t aalink;
  uint8_t aal;
  uint8_t color;
  uint8_t gamma;
  uint8_t ccorr;
};

struct GAMMA_PATTERN_REQ {
  uint32_t r, g, b;
};

struct GAMMA_LUT_SIZE_REQ {
  uint32_t size;
};

// A piece of the look-up table.
struct GAMMA_LUT_REQ {
  uint32_t rgbindex;
  uint8_t lut[2048];
};

struct GAMMA_LUT_FINISH_REQ {
  uint32_t save_index;
};

struct GAMMA_CHECKSUM_CNF {
  uint32_t checksum;
};

struct GAMMA_GAIN_REQ {
  uint32_t gain_index;
  uint32_t r, g, b;
};

// --- A BQ27500 fuel gauge. A Drv_Status of 0 is a failure.

struct WM_BAT_FW_READ_REQ {
  int32_t ibatteryinfo;
};

struct WM_BAT_FW_READ_CNF {
  uint16_t BQ27500_FW_Version;
  uint16_t BQ27500_Battery_Voltage;
  uint16_t BQ27500_DFI_Version;
  int32_t Drv_Status;
};

struct WM_BAT_SOC_READ_REQ {
  int32_t nReqReadSocType;  // 0 reads the threshold, 1 the one that clears
};

struct WM_BAT_SOC_READ_CNF {
  uint8_t BQ27500_SOC_Threshold;
  uint8_t BQ27500_SOC_ClearThreshold;
  int32_t Drv_Status;
};

struct WM_BAT_SOC_WRITE_REQ {
  uint8_t SocValue;
  uint8_t SocClearValue;
  int32_t nReqWriteSocType;
};

struct WM_BAT_SOC_WRITE_CNF {
  int32_t Drv_Status;
};

// --- The keypad's backlight

struct WM_KEYPAD_BK_REQ {
  int32_t onoff;
  uint8_t DIV;
  uint8_t DUTY;
};
