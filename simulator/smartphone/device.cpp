// Its battery, sensors and other parts: a phone that lies flat and is charging.
#include "messages/ap/device.h"

#include "messages/ap/battery.h"
#include "messages/ap/codes/sensors.h"
#include "messages/ap/sensors.h"
#include "simulator/smartphone/behaviour.h"

namespace simulator {
namespace {

// Only the car tune value is state: what is set here is what the next query gets. The other
// answers are fixed.
void Adc(Phone& phone, const ap::FT_ADC_REQ& request, ap::FT_ADC_CNF& answer) {
  switch (request.type) {
    case ap::ADC_OP_GET_CHANNE_NUM:
      answer.cnf.m_channel_num.num = 16;
      break;
    case ap::ADC_OP_QUERY_EFUSE_CAL_EXIST:
      answer.cnf.m_efuse_cal.isExist = 1;
      break;
    case ap::ADC_OP_BAT_VOL:
      answer.cnf.m_bat_vol.vol = 3987;
      break;
    case ap::ADC_OP_BAT_CAPACITY:
      answer.cnf.m_bat_capacity.capacity = 76;
      break;
    case ap::ADC_OP_GET_CAR_TUNE_VALUE:
      answer.cnf.m_cartune_val.val = phone.ap.car_tune_value;
      break;
    case ap::ADC_OP_SET_CAR_TUNE_VALUE:
      phone.ap.car_tune_value = static_cast<std::int32_t>(request.req.dummy);
      break;
    default:
      // Each type without a case of its own is answered as a current.
      answer.cnf.m_current.current = 480;
  }
}

void Measure(Phone& phone, const ap::FT_ADC_GETMEADATA& request,
             ap::FT_ADC_GETMEADATA_CNF& answer) {
  // The sum of the measurements, not their mean: a channel at 400 with a count of 10 gives 4000,
  // and a count of 0 gives 0.
  answer.value = phone.adc[request.channel] * request.Meacount;
}

void FuelGauge(Phone&, const ap::FT_BATT_READ_INFO_REQ& request,
               ap::FT_BATT_READ_INFO_CNF& answer) {
  if (request.type == ap::WM_BAT_READ_FW_INFO) {
    // The 3987 is also what Adc tells for ADC_OP_BAT_VOL, so change both together.
    answer.result.m_rWmFwReadResult = {0x0130, 3987, 2, 1};
  } else if (request.type == ap::WM_BAT_READ_SOC) {
    answer.result.m_rWmSocReadResult = {15, 20, 1};
  } else {
    // Whatever is neither of the two reads is confirmed like a write.
    answer.result.m_rWmSocWriteResult = {1};
  }
}

void Acceleration(Phone&, const ap::FT_GSENSOR_REQ& request, ap::FT_GSENSOR_CNF& answer) {
  // Reading and calibration add up to a phone at rest: 12 - 12 and -7 + 7 are 0, and 9776 + 31 is
  // 9807, gravity in mm/s².
  answer.ack.readraw =
      request.type == ap::GS_OP_CALI ? SENSOR_AXES{-12, 7, 31} : SENSOR_AXES{12, -7, 9776};
}

void Rotation(Phone&, const ap::FT_GYROSENSOR_REQ& request, ap::FT_GYROSENSOR_CNF& answer) {
  // Here too the calibration cancels the reading, on all three axes, as nothing turns.
  answer.ack.readraw =
      request.type == ap::GYRO_OP_CALI ? SENSOR_AXES{-2, 1, -3} : SENSOR_AXES{2, -1, 3};
}

void Card(Phone&, const ap::FT_SDCARD_REQ&, ap::FT_SDCARD_CNF& answer) {
  answer.DatBusWidth = 4;
  answer.SpeedClass = 10;
}

void ChipId(Phone&, const ap::FT_GET_CHIPID_REQ&, ap::FT_GET_CHIPID_CNF& answer) {
  // Fills the whole array, so no zero need follow the text. The array may not be larger than the
  // literal, which has 17 bytes with its end.
  std::memcpy(answer.chipId, "0123456789ABCDEF", sizeof answer.chipId);
}

// The parts with Confirm send the answer as it was prepared, whatever the operation, and change no
// state.
constexpr ApBehaviour kBehaviours[] = {
    {ap_id::FT_ADC_REQ, {}, Structs<Adc>},
    {ap_id::FT_ADC_GETMEADATA, {}, Structs<Measure>},
    {ap_id::FT_BATT_READ_INFO_REQ, {}, Structs<FuelGauge>},
    {ap_id::FT_GSENSOR_REQ, {}, Structs<Acceleration>},
    {ap_id::FT_GYROSENSOR_REQ, {}, Structs<Rotation>},
    {ap_id::FT_SDCARD_REQ, {}, Structs<Card>},
    {ap_id::FT_GET_CHIPID_REQ, {}, Structs<ChipId>},
    {ap_id::FT_MSENSOR_REQ, {}, Confirm},
    {ap_id::FT_CTP_REQ, {}, Confirm},
    {ap_id::FT_ALSPS_REQ, {}, Confirm},
    {ap_id::FT_GPIO_REQ, {}, Confirm},
    {ap_id::FT_L4AUD_REQ, {}, Confirm},
    {ap_id::FT_CCT_REQ, {}, Confirm},
    {ap_id::FT_GAMMA_REQ, {}, Confirm},
};

}  // namespace

std::span<const ApBehaviour> ApDeviceBehaviours() { return kBehaviours; }

}  // namespace simulator
