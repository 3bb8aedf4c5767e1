// Reads, calibrates and tests the phone's sensors.
#include "sp_velk/sensors.h"

#include "ApVELK/workflow.h"
#include "messages/ap/codes/sensors.h"

namespace {

constexpr Message GSensorCommand(ap::ApGSensorOperation operation, const char* leaf = nullptr) {
  return ApCommand(ap_id::FT_GSENSOR_REQ, ap_id::FT_GSENSOR_CNF, operation, leaf);
}
constexpr Message GyroCommand(ap::ApGyroscopeOperation operation, const char* leaf = nullptr) {
  return ApCommand(ap_id::FT_GYROSENSOR_REQ, ap_id::FT_GYROSENSOR_CNF, operation, leaf);
}

constexpr ConfirmRoute kRoutes[] = {
    {ap_id::FT_GSENSOR_CNF, "WmGSensor_Cnf", "type"},
    {ap_id::FT_GYROSENSOR_CNF, "WmGYROSensor_Cnf", "type"},
    {ap_id::FT_MSENSOR_CNF, "Simple_Cmd_Cnf"},
    {ap_id::FT_CTP_CNF, "Simple_Cmd_Cnf"},
    {ap_id::FT_ALSPS_CNF, "Simple_Cmd_Cnf"},
};

void TraceAxes(Exchange& exchange, const char* label, const SENSOR_AXES* axes) {
  const HandleTrace::Line line = exchange.trace().Info();
  line.Print("%s x=%d", label, axes->x);
  line.Print("%s y=%d", label, axes->y);
  line.Print("%s z=%d", label, axes->z);
}

}  // namespace

extern const Family kApSensors{.name = "the phone's sensors", .ap = kRoutes};

VELK_RESULT SP_VELK_GS_Perform_Calibration_r(int handle, unsigned ms_timeout,
                                             const SENSOR_CALI_REQ* req, SENSOR_AXES* cnf) {
  return Exchange(handle, __func__, GSensorCommand(ap::GS_OP_CALI, "CWFGSPerformCalibration"))
      .Need(cnf)
      .Put("cmd.cali", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("ack.cali", cnf)
      .Then(TraceAxes, "GS_ACK_CALI", cnf);
}

VELK_RESULT SP_VELK_GS_Read_Raw_r(int handle, unsigned ms_timeout, const SENSOR_READ_RAW_REQ* req,
                                  SENSOR_AXES* cnf) {
  return Exchange(handle, __func__, GSensorCommand(ap::GS_OP_READ_RAW, "CWFGSReadRaw"))
      .Need(cnf)
      .Put("cmd.readraw", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("ack.readraw", cnf)
      .Then(TraceAxes, "GS_ACK_READ_RAW", cnf);
}

VELK_RESULT SP_VELK_GS_Write_NVRAM_r(int handle, unsigned ms_timeout, const SENSOR_AXES* req,
                                     void* cnf) {
  return Exchange(handle, __func__, GSensorCommand(ap::GS_OP_WRITE_NVRAM, "CWFGSWriteNvram"))
      .Need(cnf)
      .Put("cmd.writenv", req)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_GYRO_Perform_Calibration_r(int handle, unsigned ms_timeout,
                                               const SENSOR_CALI_REQ* req, SENSOR_AXES* cnf) {
  return Exchange(handle, __func__, GyroCommand(ap::GYRO_OP_CALI, "CWFGYROPerformCalibration"))
      .Need(cnf)
      .Put("cmd.cali", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("ack.cali", cnf)
      .Then(TraceAxes, "GYRO_ACK_CALI", cnf);
}

VELK_RESULT SP_VELK_GYRO_Read_Raw_r(int handle, unsigned ms_timeout, const SENSOR_READ_RAW_REQ* req,
                                    SENSOR_AXES* cnf) {
  return Exchange(handle, __func__, GyroCommand(ap::GYRO_OP_READ_RAW, "CWFGYROReadRaw"))
      .Need(cnf)
      .Put("cmd.readraw", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("ack.readraw", cnf)
      .Then(TraceAxes, "GYRO_ACK_READ_RAW", cnf);
}

VELK_RESULT SP_VELK_GYRO_Write_NVRAM_r(int handle, unsigned ms_timeout, const SENSOR_AXES* req,
                                       void* cnf) {
  return Exchange(handle, __func__, GyroCommand(ap::GYRO_OP_WRITE_NVRAM, "CWFGYROWriteNvram"))
      .Need(cnf)
      .Put("cmd.writenv", req)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_MSensorTest_r(int handle, unsigned ms_timeout) {
  return Exchange(handle, __func__, SimpleCommand(ap_id::FT_MSENSOR_REQ)).Wait(Exactly(ms_timeout));
}

VELK_RESULT SP_VELK_CTPTest_r(int handle, unsigned ms_timeout) {
  return Exchange(handle, __func__, SimpleCommand(ap_id::FT_CTP_REQ)).Wait(Exactly(ms_timeout));
}

VELK_RESULT SP_VELK_ALSPSTest_r(int handle, unsigned ms_timeout) {
  return Exchange(handle, __func__, SimpleCommand(ap_id::FT_ALSPS_REQ)).Wait(Exactly(ms_timeout));
}
