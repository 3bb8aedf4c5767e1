// What the phone's ADC measures of its battery.
#include "ApVELK/workflow.h"
#include "messages/ap/codes/sensors.h"
#include "sp_velk/power.h"

namespace {

constexpr Message AdcCommand(ap::ApAdcOperation operation, const char* leaf = nullptr) {
  return ApCommand(ap_id::FT_ADC_REQ, ap_id::FT_ADC_CNF, operation, leaf);
}

constexpr Message kMeasure = ApMessage(ap_id::FT_ADC_GETMEADATA, ap_id::FT_ADC_GETMEADATA_CNF);

constexpr ConfirmRoute kRoutes[] = {
    {ap_id::FT_ADC_GETMEADATA_CNF, "ADCGetMeaData_Cnf"},
    {ap_id::FT_BATT_READ_INFO_CNF, "Battery_Cnf", "type"},
    {ap_id::FT_ADC_CNF, "ADC_Cnf", "type"},
};

template <class Number>
VELK_RESULT ReadAdc(const CVELKFunLogSentry& call, unsigned ms_timeout, const Message& message,
                    const char* path, const char* label, Number* value) {
  return Exchange(call, Unjudged(message))
      .Need(value)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then([=] { *value = 0; })
      .Then(CheckOkStatus)
      .Get(path, value)
      .Then([&] { call.trace().Info().Print("%s: %d", label, *value); });
}

}  // namespace

extern const Family kApPower{.name = "the phone's battery", .ap = kRoutes};

VELK_RESULT SP_VELK_ADC_GetChannelNum_r(int handle, unsigned ms_timeout, uint32_t* num) {
  return ReadAdc({handle, __func__}, ms_timeout,
                 AdcCommand(ap::ADC_OP_GET_CHANNE_NUM, "CWFADCGetChannelNum"),
                 "cnf.m_channel_num.num", "Channel num", num);
}

VELK_RESULT SP_VELK_ADC_QueryEfuseCalExist_r(int handle, unsigned ms_timeout, uint32_t* exists) {
  return ReadAdc({handle, __func__}, ms_timeout,
                 AdcCommand(ap::ADC_OP_QUERY_EFUSE_CAL_EXIST, "CWFADCQueryEfuseCalExist"),
                 "cnf.m_efuse_cal.isExist", "Efuse cal exist", exists);
}

VELK_RESULT SP_VELK_ADC_GetBatVol_r(int handle, unsigned ms_timeout, int32_t* voltage) {
  return ReadAdc({handle, __func__}, ms_timeout, AdcCommand(ap::ADC_OP_BAT_VOL, "CWFADCGetBatVol"),
                 "cnf.m_bat_vol.vol", "BAT Vol", voltage);
}

VELK_RESULT SP_VELK_ADC_GetBatCapacity_r(int handle, unsigned ms_timeout, int32_t* capacity) {
  return ReadAdc({handle, __func__}, ms_timeout,
                 AdcCommand(ap::ADC_OP_BAT_CAPACITY, "CWFADCGetBatCapacity"),
                 "cnf.m_bat_capacity.capacity", "BAT Capacity", capacity);
}

VELK_RESULT SP_VELK_ADC_GetCarTuneVal_r(int handle, unsigned ms_timeout, int32_t* value) {
  return ReadAdc({handle, __func__}, ms_timeout,
                 AdcCommand(ap::ADC_OP_GET_CAR_TUNE_VALUE, "CWFADCGetCarTuneVal"),
                 "cnf.m_cartune_val.val", "CAR Tune value", value);
}

VELK_RESULT SP_VELK_ADC_SetCarTuneVal_r(int handle, unsigned ms_timeout, int32_t value) {
  return Exchange(handle, __func__,
                  AdcCommand(ap::ADC_OP_SET_CAR_TUNE_VALUE, "CWFADCSetCarTuneVal"))
      .Put("req.dummy", value)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_ADC_GetCurrent_r(int handle, unsigned ms_timeout, int32_t* current) {
  return ReadAdc({handle, __func__}, ms_timeout,
                 AdcCommand(ap::ADC_OP_GET_CURRENT, "CWFADCGetCurrent"), "cnf.m_current.current",
                 "BAT Current", current);
}

// The members of the answer share one word, and these two read it by the same name.
VELK_RESULT SP_VELK_ADC_GetCurrent_CIC1_r(int handle, unsigned ms_timeout, int32_t* current) {
  return ReadAdc({handle, __func__}, ms_timeout,
                 AdcCommand(ap::ADC_OP_GET_CURRENT_CIC1, "CWFADCGetCurrent_CIC1"),
                 "cnf.m_current.current", "ADC Current CIC1", current);
}

VELK_RESULT SP_VELK_ADC_GetCurrent_CIC2_r(int handle, unsigned ms_timeout, int32_t* current) {
  return ReadAdc({handle, __func__}, ms_timeout,
                 AdcCommand(ap::ADC_OP_GET_CURRENT_CIC2, "CWFADCGetCurrent_CIC2"),
                 "cnf.m_current.current", "ADC Current CIC2", current);
}

VELK_RESULT SP_VELK_BB_ADCGetMeaSumData_r(int handle, const ADCMeaData_Req* req,
                                          VELK_ADCMeaDataCallback callback, int16_t* token,
                                          void* user) {
  return Exchange(handle, __func__, kMeasure).Put(req).Post(callback, token, user);
}
