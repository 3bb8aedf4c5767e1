// The calibration records of the GSM radio, as callers hold them. velk/nvram_records.h and
// sp_velk/nvram_records.h turn them into the bytes of a target's NVRAM, and back.
#ifndef VELK_NVRAM_GSM_TYPES_H
#define VELK_NVRAM_GSM_TYPES_H

#include "velk/types.h"

// --- Reception

typedef struct l1cal_agcPathLoss_T {
  struct {
    int16_t max_arfcn;  // the highest channel that the entry covers
    int8_t gain_offset;
  } agcPathLoss[5][13];
} l1cal_agcPathLoss_T;

typedef struct l1cal_lnaPathLoss_T {
  struct {
    int8_t gain_offset_middle;
    int8_t gain_offset_low;
  } lnaPathLoss[5][13];
} l1cal_lnaPathLoss_T;

typedef struct l1cal_gainrf_T {
  // How many values of each row are used, at most 64. The record doesn't hold it: the caller sets
  // it for a decompose too.
  uint8_t gain_rf_count VELK_UNUSED;
  int16_t gain_rf[5][64] VELK_COUNTED_BY(gain_rf_count);
} l1cal_gainrf_T;

// --- Power ramps. The three ramp tables are views of one record; which of them fits is the
// target's affair. The record keeps tx_afc_offset in the mid_level of the last weight, so the
// caller's own value there is never stored. Older records have no battery_compensate.

typedef struct l1cal_ramp_T {
  uint8_t point[2][16];
} l1cal_ramp_T;

typedef struct l1cal_arfcnWeight_T {
  int16_t max_arfcn;
  uint16_t mid_level;
  uint16_t hi_weight;
  uint16_t low_weight;
} l1cal_arfcnWeight_T;

typedef struct l1cal_rampTable_T {
  int32_t lowest_power;
  uint16_t power[16];
  l1cal_ramp_T ramp[16];
  l1cal_arfcnWeight_T arfcn_weight[12];
  uint16_t battery_compensate[3][3];
  int16_t tx_afc_offset;
} l1cal_rampTable_T;

typedef struct l1cal_rampTable_T_Ex {
  int32_t lowest_power;
  uint16_t power[16];
  l1cal_ramp_T ramp[16];
  l1cal_arfcnWeight_T arfcn_weight[64];
  uint16_t battery_compensate[3][3];
  int16_t tx_afc_offset;
} l1cal_rampTable_T_Ex;

typedef struct l1cal_rampTable_T_Ex2 {
  int32_t lowest_power;
  uint16_t power[16];
  l1cal_ramp_T ramp[16];
  l1cal_arfcnWeight_T arfcn_weight[12];
  uint16_t battery_compensate[3][3];
  int16_t tx_afc_offset;
  uint8_t vbias[16];  // bias voltages of the power amplifier
} l1cal_rampTable_T_Ex2;

// The ramps between two slots.
typedef struct l1cal_interRampData_T {
  uint8_t interRampData[16];
} l1cal_interRampData_T;

typedef struct l1cal_EPSK_interRampData_T {
  uint8_t EPSK_interRampData[4][16];
} l1cal_EPSK_interRampData_T;

// --- Transmission

typedef struct l1cal_tx_power_rollback_T {
  struct {
    int8_t rollback_2t;
    int8_t rollback_3t;
    int8_t rollback_4t;
    int8_t rollback_5t;
  } rollback_data[5];
} l1cal_tx_power_rollback_T;

// Closed-loop power control.
typedef struct sTXPC_L1CAL {
  int8_t is_calibrated;
  struct {
    uint16_t data[16];
  } adc[5];
  int16_t temperature;
  struct {
    uint16_t data[8];
  } temp[5];
} sTXPC_L1CAL;

typedef struct sTEMPERATURE_ADC_L1CAL {
  uint16_t data[8];
} sTEMPERATURE_ADC_L1CAL;

// The baseband transmitter. Members that end in _h are its second set of settings.
typedef struct BBTXParameters_T {
  uint8_t bbtx_common_mode_voltage;
  uint8_t bbtx_gain;
  uint8_t bbtx_calrcsel;
  uint8_t bbtx_trimI;
  uint8_t bbtx_trimQ;
  uint8_t bbtx_dccoarseI;
  uint8_t bbtx_dccoarseQ;
  uint8_t bbtx_offsetI;
  uint8_t bbtx_offsetQ;
  uint8_t bbtx_isCalibrated;
  int32_t apc_bat_low_voltage;
  int32_t apc_bat_high_voltage;
  int32_t apc_bat_low_temperature;
  int32_t apc_bat_high_temperature;
  uint8_t bbtx_common_mode_voltage_h;
  uint8_t bbtx_gain_h;
  uint8_t bbtx_calrcsel_h;
  uint8_t bbtx_trimI_h;
  uint8_t bbtx_trimQ_h;
  uint8_t bbtx_dccoarseI_h;
  uint8_t bbtx_dccoarseQ_h;
  uint8_t bbtx_offsetI_h;
  uint8_t bbtx_offsetQ_h;
  uint8_t bbtx_phsel;
  uint8_t bbtx_phsel_h;
} BBTXParameters_T;

// The same record in targets with four thresholds of each kind.
typedef struct BBTXParametersWideTemp_T {
  uint8_t bbtx_common_mode_voltage;
  uint8_t bbtx_gain;
  uint8_t bbtx_calrcsel;
  uint8_t bbtx_trimI;
  uint8_t bbtx_trimQ;
  uint8_t bbtx_dccoarseI;
  uint8_t bbtx_dccoarseQ;
  uint8_t bbtx_offsetI;
  uint8_t bbtx_offsetQ;
  uint8_t bbtx_isCalibrated;
  int32_t apc_bat_voltage_threshold[4];
  int32_t apc_bat_temperature_threshold[4];
  uint8_t bbtx_common_mode_voltage_h;
  uint8_t bbtx_gain_h;
  uint8_t bbtx_calrcsel_h;
  uint8_t bbtx_trimI_h;
  uint8_t bbtx_trimQ_h;
  uint8_t bbtx_dccoarseI_h;
  uint8_t bbtx_dccoarseQ_h;
  uint8_t bbtx_offsetI_h;
  uint8_t bbtx_offsetQ_h;
  uint8_t bbtx_phsel;
  uint8_t bbtx_phsel_h;
} BBTXParametersWideTemp_T;

// --- The crystal

typedef struct l1cal_crystalAfcData_T {
  struct {
    int32_t min_freq;   // where the area begins
    int16_t min_dac;    // the AFC's DAC value there
    int32_t inv_slope;  // of the curve from DAC value to frequency
  } XO_SlopeAreaData[33];
} l1cal_crystalAfcData_T;

// --- The special coefficients: one record, with a part for each transceiver.

typedef struct RF_IqCorrection_T {
  uint32_t icorrection;
  uint32_t qcorrection;
} RF_IqCorrection_T;

typedef struct RF_SKY74045_Coef_T {
  RF_IqCorrection_T data[5];
} RF_SKY74045_Coef_T;

typedef struct RF_SKY74117_Coef_T {
  RF_IqCorrection_T data[5];
  struct {
    uint32_t ipol;
    uint32_t qpol;
  } pol[5];
} RF_SKY74117_Coef_T;

typedef struct RF_QX2090B_Coef_T {
  struct {
    uint32_t acode;
    uint32_t amcode;
  } data[5];
  uint32_t rxamcalmode;
} RF_QX2090B_Coef_T;

typedef struct RF_BRIGHT5P_Coef_T {
  uint32_t word6_4_0;
  uint32_t word6_5_0;
  uint32_t word6_6_0;
  uint32_t word6_7_0;
  uint32_t bvmode;
  uint32_t c3mode;
  uint32_t wordC3;
} RF_BRIGHT5P_Coef_T;

// The complex weights of the receivers QX2490 and QX2500.
typedef struct RF_AvgW_Coef_T {
  int16_t w_re[19];
  int16_t w_im[19];
} RF_AvgW_Coef_T;

typedef struct RF_PaVbias_T {
  int16_t pcl_index;  // the power control level
  uint8_t pa_vbias;
} RF_PaVbias_T;

typedef struct qx2100tx {
  RF_PaVbias_T GSM850_pa_vbias[8];
  RF_PaVbias_T GSM900_pa_vbias[8];
  RF_PaVbias_T DCS1800_pa_vbias[8];
  RF_PaVbias_T PCS1900_pa_vbias[8];
} qx2100tx;

typedef struct ad6546tx {
  struct {
    uint8_t REFDET_SLOPE_SKEW;
    uint8_t AM_FB_DAC;
  } CalData[4];
  uint32_t Reg8_default[4];
} ad6546tx;

typedef struct RF_EPSK_PaLevel_T {
  int16_t pcl_index;
  uint8_t pa_vbias;
  uint16_t pa_gain;
} RF_EPSK_PaLevel_T;

// The EPSK levels of the QX2560; older records have only 8. The pcl_index of the last level is -1,
// or 19 for GSM and 15 for DCS and PCS.
typedef struct RF_EPSK_8PA_SPECIAL_Coef_T {
  RF_EPSK_PaLevel_T GSM850_8pa_vbias[16];
  RF_EPSK_PaLevel_T GSM900_8pa_vbias[16];
  RF_EPSK_PaLevel_T DCS1800_8pa_vbias[16];
  RF_EPSK_PaLevel_T PCS1900_8pa_vbias[16];
} RF_EPSK_8PA_SPECIAL_Coef_T;

#endif
