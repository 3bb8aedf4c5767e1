// The operation codes of the battery, the sensors and the ADC.
#pragma once

#include <cstdint>

#include "messages/traced_as.h"

namespace ap {

// In FT_BATT_READ_INFO_REQ.
enum ApBatteryOperation : std::uint32_t {
  WM_BAT_READ_FW_INFO = 0,
  WM_BAT_READ_SOC = 1,
  WM_BAT_WRITE_SOC = 2,
  WM_BAT_ENABLE_IT = 3,
};

// In FT_GSENSOR_REQ.
enum ApGSensorOperation : std::uint32_t {
  GS_OP_CALI = 0,
  GS_OP_READ_RAW = 1,
  GS_OP_WRITE_NVRAM = 2,
  GS_OP_READ_NVRAM = 3,
  GS_OP_END = 4,
};

// In FT_GYROSENSOR_REQ.
enum ApGyroscopeOperation : std::uint32_t {
  GYRO_OP_CALI = 0,
  GYRO_OP_READ_RAW = 1,
  GYRO_OP_WRITE_NVRAM = 2,
  GYRO_OP_READ_NVRAM = 3,
  GYRO_OP_END = 4,
};

// In FT_ADC_REQ.
enum ApAdcOperation : std::uint32_t {
  ADC_OP_GET_CHANNE_NUM VELK_TRACED_AS("ADC_OP_GET_CHANNE_NUM = 0") = 0,
  ADC_OP_QUERY_EFUSE_CAL_EXIST = 1,
  ADC_OP_BAT_VOL = 2,
  ADC_OP_BAT_CAPACITY = 3,
  ADC_OP_GET_CAR_TUNE_VALUE = 4,
  ADC_OP_SET_CAR_TUNE_VALUE = 5,
  ADC_OP_GET_CURRENT = 6,
  ADC_OP_GET_CURRENT_CIC1 = 7,
  ADC_OP_GET_CURRENT_CIC2 = 8,
  ADC_OP_END = 9,
};

}  // namespace ap
