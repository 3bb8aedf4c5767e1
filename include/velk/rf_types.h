// Records that the radio families share.
#ifndef VELK_RF_TYPES_H
#define VELK_RF_TYPES_H

#include "velk/types.h"

typedef struct VELK_Rf_TemperatureInfo_T {
  int16_t status;  // 0 when the target could measure it
  int16_t tadc_dac;
  int16_t temperature;
  int16_t temp_index;
} VELK_Rf_TemperatureInfo_T;

#endif
