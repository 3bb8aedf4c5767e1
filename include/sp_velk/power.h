// A phone's battery, as its ADC sees it. The units are those of the phone's driver.
#ifndef SP_VELK_POWER_H
#define SP_VELK_POWER_H

#include "velk/baseband.h"
#include "velk/types.h"

// A reading that the phone refuses is 0.
VELK_API VELK_RESULT SP_VELK_ADC_GetChannelNum(unsigned ms_timeout, uint32_t* num);
VELK_API VELK_RESULT SP_VELK_ADC_GetChannelNum_r(int handle, unsigned ms_timeout, uint32_t* num);
// Whether the ADC's calibration stands in the eFuses.
VELK_API VELK_RESULT SP_VELK_ADC_QueryEfuseCalExist(unsigned ms_timeout, uint32_t* exists);
VELK_API VELK_RESULT SP_VELK_ADC_QueryEfuseCalExist_r(int handle, unsigned ms_timeout,
                                                      uint32_t* exists);
VELK_API VELK_RESULT SP_VELK_ADC_GetBatVol(unsigned ms_timeout, int32_t* voltage);
VELK_API VELK_RESULT SP_VELK_ADC_GetBatVol_r(int handle, unsigned ms_timeout, int32_t* voltage);
VELK_API VELK_RESULT SP_VELK_ADC_GetBatCapacity(unsigned ms_timeout, int32_t* capacity);
VELK_API VELK_RESULT SP_VELK_ADC_GetBatCapacity_r(int handle, unsigned ms_timeout,
                                                  int32_t* capacity);
VELK_API VELK_RESULT SP_VELK_ADC_GetCarTuneVal(unsigned ms_timeout, int32_t* value);
VELK_API VELK_RESULT SP_VELK_ADC_GetCarTuneVal_r(int handle, unsigned ms_timeout, int32_t* value);
VELK_API VELK_RESULT SP_VELK_ADC_SetCarTuneVal(unsigned ms_timeout, int32_t value);
VELK_API VELK_RESULT SP_VELK_ADC_SetCarTuneVal_r(int handle, unsigned ms_timeout, int32_t value);
VELK_API VELK_RESULT SP_VELK_ADC_GetCurrent(unsigned ms_timeout, int32_t* current);
VELK_API VELK_RESULT SP_VELK_ADC_GetCurrent_r(int handle, unsigned ms_timeout, int32_t* current);
VELK_API VELK_RESULT SP_VELK_ADC_GetCurrent_CIC1_r(int handle, unsigned ms_timeout,
                                                   int32_t* current);
VELK_API VELK_RESULT SP_VELK_ADC_GetCurrent_CIC2_r(int handle, unsigned ms_timeout,
                                                   int32_t* current);

// The sum of so many measurements of one channel. It returns once the request is sent; without a
// callback, nobody learns what became of it.
VELK_API VELK_RESULT SP_VELK_BB_ADCGetMeaSumData(const ADCMeaData_Req* req,
                                                 VELK_ADCMeaDataCallback callback, int16_t* token,
                                                 void* user);
VELK_API VELK_RESULT SP_VELK_BB_ADCGetMeaSumData_r(int handle, const ADCMeaData_Req* req,
                                                   VELK_ADCMeaDataCallback callback, int16_t* token,
                                                   void* user);

#endif
