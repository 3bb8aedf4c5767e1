// A phone's acceleration sensor (GS), gyroscope and other sensors. The units are the sensor's own.
#ifndef SP_VELK_SENSORS_H
#define SP_VELK_SENSORS_H

#include "velk/types.h"

typedef struct SENSOR_CALI_REQ {
  int32_t num;
  int32_t delay;
  int32_t tolerance;
} SENSOR_CALI_REQ;

typedef struct SENSOR_READ_RAW_REQ {
  int32_t dummy;
} SENSOR_READ_RAW_REQ;

typedef struct SENSOR_AXES {
  int32_t x, y, z;
} SENSOR_AXES;

// A calibration is kept only when it is written. The `cnf` of a write must be given, and stays as
// it is.
VELK_API VELK_RESULT SP_VELK_GS_Perform_Calibration(unsigned ms_timeout, const SENSOR_CALI_REQ* req,
                                                    SENSOR_AXES* cnf);
VELK_API VELK_RESULT SP_VELK_GS_Perform_Calibration_r(int handle, unsigned ms_timeout,
                                                      const SENSOR_CALI_REQ* req, SENSOR_AXES* cnf);
VELK_API VELK_RESULT SP_VELK_GS_Read_Raw(unsigned ms_timeout, const SENSOR_READ_RAW_REQ* req,
                                         SENSOR_AXES* cnf);
VELK_API VELK_RESULT SP_VELK_GS_Read_Raw_r(int handle, unsigned ms_timeout,
                                           const SENSOR_READ_RAW_REQ* req, SENSOR_AXES* cnf);
VELK_API VELK_RESULT SP_VELK_GS_Write_NVRAM(unsigned ms_timeout, const SENSOR_AXES* req, void* cnf);
VELK_API VELK_RESULT SP_VELK_GS_Write_NVRAM_r(int handle, unsigned ms_timeout,
                                              const SENSOR_AXES* req, void* cnf);
VELK_API VELK_RESULT SP_VELK_GYRO_Perform_Calibration(unsigned ms_timeout,
                                                      const SENSOR_CALI_REQ* req, SENSOR_AXES* cnf);
VELK_API VELK_RESULT SP_VELK_GYRO_Perform_Calibration_r(int handle, unsigned ms_timeout,
                                                        const SENSOR_CALI_REQ* req,
                                                        SENSOR_AXES* cnf);
VELK_API VELK_RESULT SP_VELK_GYRO_Read_Raw(unsigned ms_timeout, const SENSOR_READ_RAW_REQ* req,
                                           SENSOR_AXES* cnf);
VELK_API VELK_RESULT SP_VELK_GYRO_Read_Raw_r(int handle, unsigned ms_timeout,
                                             const SENSOR_READ_RAW_REQ* req, SENSOR_AXES* cnf);
VELK_API VELK_RESULT SP_VELK_GYRO_Write_NVRAM(unsigned ms_timeout, const SENSOR_AXES* req,
                                              void* cnf);
VELK_API VELK_RESULT SP_VELK_GYRO_Write_NVRAM_r(int handle, unsigned ms_timeout,
                                                const SENSOR_AXES* req, void* cnf);

// The phone tests its magnetic sensor, its touch panel, or the sensor of ambient light and
// proximity. These wait just as long as they are told.
VELK_API VELK_RESULT SP_VELK_MSensorTest(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_MSensorTest_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_CTPTest(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_CTPTest_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_ALSPSTest(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_ALSPSTest_r(int handle, unsigned ms_timeout);

#endif
