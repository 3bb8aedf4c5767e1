// Tests and calibration that the radios of a target share: LTE, NR and the crystal behind them all.
//
// All functions wait for the target, at least as long as VELK_SetAPITimoutValue says. They give
// VELK_NOT_IMPLEMENTED when the target doesn't know the command and VELK_FAILED when it refuses.
#ifndef VELK_RF_MMRF_H
#define VELK_RF_MMRF_H

#include "velk/rf_en.h"

// --- Crystal oscillator. An answer that lacks a member of the result gives VELK_FAILED; the others
// are filled then too.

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
  uint16_t afc_calibrated;
  uint16_t tms_calibrated;
  MMRfTestResultGetAfcSettingV2 xtal_cal_data;
  MMRfTmsCalData tms_cal_data;
} MMRfTestResultXtalTmsCalibrated;

// How the crystal changes with the temperature: coefficients of a polynomial.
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

// --- Continuous waves of LTE and NR

typedef enum MMTST_PWR_MODE_E VELK_ENUM {
  MMTST_RX_HPM = 0,
  MMTST_RX_LPM = 1,
} MMTST_PWR_MODE_E;

// Which member of a union holds the values of a receiver: "sc" for a single carrier, or "gbg", gain
// by gain.
typedef enum MMTST_RX_STRUCTURE_TYPE_E VELK_ENUM {
  MMTST_RX_STRUCTURE_TYPE_SC = 0,
  MMTST_RX_STRUCTURE_TYPE_GBG = 1,
} MMTST_RX_STRUCTURE_TYPE_E;

typedef enum MMTST_RX_PARTIAL_ON_PATH_E VELK_ENUM {
  MMTST_RX_PARTIAL_ON_PATH0 = 0,
  MMTST_RX_PARTIAL_ON_PATH1 = 1,
} MMTST_RX_PARTIAL_ON_PATH_E;

// In kHz, from -540 to 540 in steps of 90.
typedef enum MMTST_TTG_FERQ_OFFSET_E VELK_ENUM {
  MMTST_TTG_FERQ_OFFSET_ZERO = 0,
} MMTST_TTG_FERQ_OFFSET_E;

typedef enum MMTST_AFC_DATA_TYPE_E VELK_ENUM {
  MMTST_AFC_DATA_TYPE_USED_CAL_RESULT = 0,
  MMTST_AFC_DATA_TYPE_USED_UI_SETTING = 1,
} MMTST_AFC_DATA_TYPE_E;

typedef struct MMRfTestCmd_En_SartTxCwToneV7 {
  MMTST_RAT_E rat;
  uint16_t band;
  uint16_t routeidx;
  uint16_t afcdac;
  int16_t txPowerValue;
  uint32_t ul_freq_khz;
  uint32_t agg_bw_khz;
  MMTST_TTG_FERQ_OFFSET_E ul_freq_offset;
  MMTST_AFC_DATA_TYPE_E afcDataType;
} MMRfTestCmd_En_SartTxCwToneV7;

typedef struct MMRfRxLnaModesSc {
  uint8_t elna_mode[2];
  uint8_t ilna_mode[2];
} MMRfRxLnaModesSc;

typedef struct MMRfRxLnaModesGbg {
  uint8_t elna_mode[2];
  uint8_t ilna_mode[2][2];
} MMRfRxLnaModesGbg;

typedef struct MMRfRxGainsSc {
  int16_t rf_gain[2];
  int16_t digital_gain[2];
} MMRfRxGainsSc;

typedef struct MMRfRxGainsGbg {
  uint8_t rf_gain_idx[2][2];
  int16_t rf_gain[2][2];
  int16_t digital_gain[2][2];
} MMRfRxGainsGbg;

typedef union MMRfRxGains {
  MMRfRxGainsSc sc;
  MMRfRxGainsGbg gbg;
} MMRfRxGains;

typedef struct MMRfTestCmd_En_GetRxGainInfoV7 {
  MMTST_RAT_E rat;
  MMTST_PWR_MODE_E powermode;
  MMTST_RX_STRUCTURE_TYPE_E rxInfoType;
  union {
    MMRfRxLnaModesSc sc;
    MMRfRxLnaModesGbg gbg;
  } input;
} MMRfTestCmd_En_GetRxGainInfoV7;

typedef struct MMRfTestResult_En_GetRxGainInfoV7 {
  int16_t dl_power;
  uint32_t rx_struct_type;  // one of MMTST_RX_STRUCTURE_TYPE_E
  MMRfRxGains output;
} MMRfTestResult_En_GetRxGainInfoV7;

typedef struct MMRfTestCmd_En_RssiV7 {
  MMTST_RAT_E rat;
  MMTST_PWR_MODE_E powermode;
  uint32_t dl_freq[5];
  uint16_t band;
  uint16_t routeidx;  // from 512 on, a whole route gives its gains one by one
  uint8_t is_partialon;
  uint8_t num_freq;
  MMTST_RX_PARTIAL_ON_PATH_E partialon_path;
  MMRfRxGains input;
} MMRfTestCmd_En_RssiV7;

typedef struct MMRfTestCmd_En_RssiV8 {
  MMTST_RAT_E rat;
  MMTST_PWR_MODE_E powermode;
  uint32_t dl_freq[5];
  uint16_t band;
  uint16_t routeidx;
  uint8_t is_partialon;
  uint8_t num_freq;
  MMTST_RX_PARTIAL_ON_PATH_E partialon_path;
  MMRfRxGains input;
  uint8_t is_ghl_using_flag[2];
  uint8_t is_bypass_pathloss_flag;
} MMRfTestCmd_En_RssiV8;

typedef struct MMRfRssiSc {
  int16_t rssi[5][2];
  uint8_t elna_mode[2];
  uint8_t ilna_mode[2];
} MMRfRssiSc;

typedef struct MMRfRssiGbg {
  int16_t rssi[5][2][2];
  uint8_t elna_mode[2];
  uint8_t ilna_mode[2][2];
} MMRfRssiGbg;

typedef struct MMRfTestResult_En_RssiV7 {
  uint8_t num_freq;
  uint32_t rx_struct_type;
  uint32_t dl_freq[5];
  union {
    MMRfRssiSc sc;
    MMRfRssiGbg gbg;
  } output;
} MMRfTestResult_En_RssiV7;
typedef MMRfTestResult_En_RssiV7 MMRfTestResult_En_RssiV8;

typedef struct MMRfTestCmd_En_SartCwContRxV7 {
  MMTST_RAT_E rat;
  MMTST_PWR_MODE_E powermode;
  uint32_t bw;
  uint16_t band;
  uint16_t routeidx;
  uint8_t is_partialon;
  MMTST_RX_PARTIAL_ON_PATH_E partialon_path;
  union {
    struct {
      int16_t rf_gain[2];
    } sc;
    struct {
      uint8_t rf_gain_idx[2][2];
      int16_t rf_gain[2][2];
    } gbg;
  } input;
  uint32_t dl_freq;
} MMRfTestCmd_En_SartCwContRxV7;

VELK_API VELK_RESULT VELK_MMRf_EN_TestStop_V7_r(int handle, uint32_t ms_timeout, MMTST_RAT_E rat);
VELK_API VELK_RESULT VELK_MMRf_EN_StartSingleToneTx_V7_r(int handle, uint32_t ms_timeout,
                                                         const MMRfTestCmd_En_SartTxCwToneV7* req);
VELK_API VELK_RESULT VELK_MMRf_EN_FetchTxPdValue_V7_r(int handle, uint32_t ms_timeout,
                                                      MMTST_RAT_E rat, int16_t* value);
VELK_API VELK_RESULT VELK_MMRf_EN_GetRxGainInfo_V7_r(int handle, uint32_t ms_timeout,
                                                     const MMRfTestCmd_En_GetRxGainInfoV7* req,
                                                     MMRfTestResult_En_GetRxGainInfoV7* result);
VELK_API VELK_RESULT VELK_MMRf_EN_Rssi_V7_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_En_RssiV7* req,
                                            MMRfTestResult_En_RssiV7* result);
VELK_API VELK_RESULT VELK_MMRf_EN_Rssi_V8_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_En_RssiV8* req,
                                            MMRfTestResult_En_RssiV8* result);
VELK_API VELK_RESULT VELK_MMRf_EN_ContRx_V7_r(int handle, uint32_t ms_timeout,
                                              const MMRfTestCmd_En_SartCwContRxV7* req);

#endif
