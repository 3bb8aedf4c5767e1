// The crystal oscillator behind all radios. An answer that lacks a member of the result gives
// VELK_FAILED; the others are filled then too.
#ifndef VELK_MMRF_CRYSTAL_H
#define VELK_MMRF_CRYSTAL_H

#include "velk/types.h"

typedef struct MMRfTestResultGetAfcSetting {
  uint16_t AfcDac;
  int32_t SlopeInv;
  uint32_t CapId;
} MMRfTestResultGetAfcSetting;

typedef struct MMRfTestResultGetAfcSettingV2 {
  uint16_t AfcDac;
  int32_t SlopeInv;
  uint32_t CapId;
  int32_t cload_freq_offset;
} MMRfTestResultGetAfcSettingV2;

typedef struct MMRfTestResultGetAfcSettingV3 {
  uint16_t AfcDac;
  int16_t aac;
  int32_t SlopeInv;
  uint32_t CapId;
  int32_t cload_freq_offset;
} MMRfTestResultGetAfcSettingV3;

typedef struct MMRfTestResultAfcAacCal {
  uint8_t Aac;
} MMRfTestResultAfcAacCal;

typedef struct MMRfTmsCalData {
  int32_t c0;
  int32_t c1;
  int32_t c2;
  int32_t c3;
} MMRfTmsCalData;

typedef struct MMRfTestResultXtalTmsCalibrated {
  uint16_t afc_calibrated;  // 0 when xtal_cal_data isn't calibrated
  uint16_t tms_calibrated;  // the same of tms_cal_data
  MMRfTestResultGetAfcSettingV2 xtal_cal_data;
  MMRfTmsCalData tms_cal_data;
} MMRfTestResultXtalTmsCalibrated;

// How the crystal changes with the temperature, as coefficients (CoTMS).
typedef struct MMRfTestResultGetCoTmsData {
  int32_t fixed_C0;
  int32_t fixed_C1;
} MMRfTestResultGetCoTmsData;

typedef struct MMRfTestResultGetCoTmsDataV3 {
  int32_t fixed_C0;
  int32_t fixed_C1;
  int32_t fixed_C2;
  int32_t fixed_C3;
} MMRfTestResultGetCoTmsDataV3;

typedef struct MMRfTestCmdSetCoTmsData {
  uint32_t floating_C0;
  uint32_t floating_C1;
  int32_t fixed_C0;
  int32_t fixed_C1;
} MMRfTestCmdSetCoTmsData;

typedef struct MMRfTestCmdSetCoTmsDataV3 {
  uint32_t floating_C0;
  uint32_t floating_C1;
  uint32_t floating_C2;
  uint32_t floating_C3;
  int32_t fixed_C0;
  int32_t fixed_C1;
  int32_t fixed_C2;
  int32_t fixed_C3;
} MMRfTestCmdSetCoTmsDataV3;

typedef struct MMRfTestCmdHeaterControl {
  uint8_t ctrl_bit;
} MMRfTestCmdHeaterControl;

VELK_API VELK_RESULT VELK_MMRf_GetAfcSetting(uint32_t ms_timeout,
                                             MMRfTestResultGetAfcSetting* result);
VELK_API VELK_RESULT VELK_MMRf_GetAfcSetting_r(int handle, uint32_t ms_timeout,
                                               MMRfTestResultGetAfcSetting* result);
VELK_API VELK_RESULT VELK_MMRf_SetAfcSetting(uint32_t ms_timeout,
                                             const MMRfTestResultGetAfcSetting* setting);
VELK_API VELK_RESULT VELK_MMRf_SetAfcSetting_r(int handle, uint32_t ms_timeout,
                                               const MMRfTestResultGetAfcSetting* setting);
VELK_API VELK_RESULT VELK_MMRf_GetAfcSettingV2(uint32_t ms_timeout,
                                               MMRfTestResultGetAfcSettingV2* result);
VELK_API VELK_RESULT VELK_MMRf_GetAfcSettingV2_r(int handle, uint32_t ms_timeout,
                                                 MMRfTestResultGetAfcSettingV2* result);
VELK_API VELK_RESULT VELK_MMRf_SetAfcSettingV2(uint32_t ms_timeout,
                                               const MMRfTestResultGetAfcSettingV2* setting);
VELK_API VELK_RESULT VELK_MMRf_SetAfcSettingV2_r(int handle, uint32_t ms_timeout,
                                                 const MMRfTestResultGetAfcSettingV2* setting);
VELK_API VELK_RESULT VELK_MMRf_GetAfcSettingV3(uint32_t ms_timeout,
                                               MMRfTestResultGetAfcSettingV3* result);
VELK_API VELK_RESULT VELK_MMRf_GetAfcSettingV3_r(int handle, uint32_t ms_timeout,
                                                 MMRfTestResultGetAfcSettingV3* result);
VELK_API VELK_RESULT VELK_MMRf_SetAfcSettingV3(uint32_t ms_timeout,
                                               const MMRfTestResultGetAfcSettingV3* setting);
VELK_API VELK_RESULT VELK_MMRf_SetAfcSettingV3_r(int handle, uint32_t ms_timeout,
                                                 const MMRfTestResultGetAfcSettingV3* setting);
VELK_API VELK_RESULT VELK_MMRf_AfcAacCal(uint32_t ms_timeout, MMRfTestResultAfcAacCal* result);
VELK_API VELK_RESULT VELK_MMRf_AfcAacCal_r(int handle, uint32_t ms_timeout,
                                           MMRfTestResultAfcAacCal* result);
VELK_API VELK_RESULT VELK_MMRf_XtalTmsCalibrated(uint32_t ms_timeout,
                                                 MMRfTestResultXtalTmsCalibrated* result);
VELK_API VELK_RESULT VELK_MMRf_XtalTmsCalibrated_r(int handle, uint32_t ms_timeout,
                                                   MMRfTestResultXtalTmsCalibrated* result);
VELK_API VELK_RESULT VELK_MMRf_GetCoTmsData(uint32_t ms_timeout,
                                            MMRfTestResultGetCoTmsData* result);
VELK_API VELK_RESULT VELK_MMRf_GetCoTmsData_r(int handle, uint32_t ms_timeout,
                                              MMRfTestResultGetCoTmsData* result);
VELK_API VELK_RESULT VELK_MMRf_SetCoTmsData(uint32_t ms_timeout,
                                            const MMRfTestCmdSetCoTmsData* data);
VELK_API VELK_RESULT VELK_MMRf_SetCoTmsData_r(int handle, uint32_t ms_timeout,
                                              const MMRfTestCmdSetCoTmsData* data);
VELK_API VELK_RESULT VELK_MMRf_GetCoTmsDataV3(uint32_t ms_timeout,
                                              MMRfTestResultGetCoTmsDataV3* result);
VELK_API VELK_RESULT VELK_MMRf_GetCoTmsDataV3_r(int handle, uint32_t ms_timeout,
                                                MMRfTestResultGetCoTmsDataV3* result);
VELK_API VELK_RESULT VELK_MMRf_SetCoTmsDataV3(uint32_t ms_timeout,
                                              const MMRfTestCmdSetCoTmsDataV3* data);
VELK_API VELK_RESULT VELK_MMRf_SetCoTmsDataV3_r(int handle, uint32_t ms_timeout,
                                                const MMRfTestCmdSetCoTmsDataV3* data);
VELK_API VELK_RESULT VELK_MMRf_HeaterControl(uint32_t ms_timeout,
                                             const MMRfTestCmdHeaterControl* control);
VELK_API VELK_RESULT VELK_MMRf_HeaterControl_r(int handle, uint32_t ms_timeout,
                                               const MMRfTestCmdHeaterControl* control);

#endif
