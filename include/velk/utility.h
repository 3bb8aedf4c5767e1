// Small questions to the target and settings of its peripherals.
#ifndef VELK_UTILITY_H
#define VELK_UTILITY_H

#include "velk/types.h"

typedef struct VelkLocalTime {
  uint8_t second;
  uint8_t minute;
  uint8_t hour;
  uint8_t day;
  uint8_t month;
  uint8_t weekday;
  uint8_t year;
} VelkLocalTime;

typedef struct VelkLcdLightLevel {
  uint8_t main_lcd;
  uint8_t sub_lcd;
} VelkLcdLightLevel;

typedef struct VelkRequiredVersion_Req {
  uint32_t mode;  // 1: the library sends its own version and ignores the rest
  uint32_t major_version;
  uint32_t minor_version;
  uint32_t build;
} VelkRequiredVersion_Req;

typedef struct VelkRequiredVersion_Cnf {
  uint8_t fulfilled;
  uint32_t major_version;
  uint32_t minor_version;
  uint32_t build;
} VelkRequiredVersion_Cnf;

typedef struct VelkAssertCheckParas {
  uint8_t para[3];
} VelkAssertCheckParas;

typedef struct VelkVpaVoltageList {
  uint32_t count;
  uint32_t voltage[255] VELK_COUNTED_BY(count);  // in microvolts
  int32_t level[255] VELK_COUNTED_BY(count);
} VelkVpaVoltageList;

#endif
