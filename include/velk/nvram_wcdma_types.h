// The calibration records of the TD-SCDMA and WCDMA radios, as callers hold them.
// velk/nvram_records.h and sp_velk/nvram_records.h turn them into the bytes of a target's NVRAM,
// and back.
#ifndef VELK_NVRAM_WCDMA_TYPES_H
#define VELK_NVRAM_WCDMA_TYPES_H

#include "velk/types.h"

// --- TD-SCDMA

typedef struct a_tl1cal_tempdacData_T {
  uint16_t tempdacData[8];
} a_tl1cal_tempdacData_T;

typedef struct a_tl1cal_afcData_T {
  uint16_t initDac;
  uint16_t slope;
} a_tl1cal_afcData_T;

typedef struct a_tl1cal_pathlossData_T {
  uint16_t freqTable[15];
  int16_t compByFreq[3][15];
  int16_t compByTemp[3][8];
} a_tl1cal_pathlossData_T;

typedef struct a_tl1cal_txdacData_T {
  uint16_t paData[3][4];
  int16_t paPower[3][4];
  uint16_t freqTable[15];
  int16_t compByFreq[3][15];
  int16_t compByTemp[3][8];
  uint16_t paSwitch[2][2];
  int16_t maxPaPower;  // older records have neither maximum
  uint16_t maxPaData;
} a_tl1cal_txdacData_T;

// The compensation of the power detector.
typedef struct a_tl1cal_txPdData_T {
  int16_t pdCompMidChannel[3];
  int16_t pdCompByFreq[15];
} a_tl1cal_txPdData_T;

// --- WCDMA reception

typedef struct ul1cal_tempdacData_T {
  uint16_t tempdacData[8];
} ul1cal_tempdacData_T;

typedef struct ul1cal_subbandLoss_T {
  uint16_t max_uarfcn;  // the highest channel of the sub-band
  int8_t path_loss_H;
  int8_t path_loss_M;
  int8_t path_loss_L;
} ul1cal_subbandLoss_T;

typedef struct ul1cal_pathlossData_T {
  struct {
    ul1cal_subbandLoss_T gain_of_uarfcn[15];
  } pathlossData[8];
} ul1cal_pathlossData_T;

// Of the diversity receiver.
typedef struct ul1cal_pathlossRxdData_T {
  struct {
    int8_t temper_offset[8];
    ul1cal_subbandLoss_T gain_of_uarfcn[15];
  } pathlossData;
} ul1cal_pathlossRxdData_T;

// --- WCDMA transmission

// Older records don't have it.
typedef struct ul1cal_paDc2Dc_T {
  uint16_t level_0;
  uint16_t level_1;
} ul1cal_paDc2Dc_T;

typedef struct ul1cal_paData_T {
  uint16_t dc2dc_dac;  // a level, in records that have pa_dc2dc
  uint16_t vbias_dac;
  uint8_t vm1;
  uint8_t vm2;
} ul1cal_paData_T;

typedef struct ul1cal_txHysteresis_T {
  uint16_t start;
  uint16_t end;
} ul1cal_txHysteresis_T;

typedef struct ul1cal_subbandComp_T {
  uint16_t max_uarfcn;
  int16_t pwr_offset;
  int16_t pwr_slope;
} ul1cal_subbandComp_T;

typedef struct ul1cal_txdacData_T {
  struct {
    ul1cal_paDc2Dc_T pa_dc2dc;
    struct {
      ul1cal_paData_T pa_data;
      uint16_t vga_dac[90];
      ul1cal_subbandComp_T vga_comp_by_subband[15];
      int16_t vga_comp_by_temperature[8][2];
    } power_dac[3];  // for each power level of the amplifier
    ul1cal_txHysteresis_T tx_hysteresis[2];
    struct {
      uint8_t pwr_dt_thr;
      uint8_t pwr_dt_section;
      uint16_t pwr_dt_dac[32];
      int16_t pwr_dt_value[32];
      ul1cal_subbandComp_T pwr_dt_comp_by_subband[15];
      int16_t pwr_dt_comp_by_temperature[8][2];
    } pwr_dt_data;  // of the power detector
  } txdacData;
} ul1cal_txdacData_T;

typedef struct ul1cal_subbandComp_T_B {
  uint16_t max_uarfcn;
  int16_t pwr_offset_dB;
  int16_t pwr_offset_txdac;
} ul1cal_subbandComp_T_B;

// The same record in later targets.
typedef struct ul1cal_txdacData_T_B {
  struct {
    ul1cal_paDc2Dc_T pa_dc2dc;
    struct {
      ul1cal_paData_T pa_data;
      uint16_t vga_dac[96];  // some records have only 10
      ul1cal_subbandComp_T_B vga_comp_by_subband[15];
      int16_t vga_comp_by_temperature[8][2];
    } power_dac[3];
    ul1cal_txHysteresis_T tx_hysteresis[2];
    struct {
      uint8_t pwr_dt_thr;
      uint8_t pwr_dt_section;
      uint16_t pwr_dt_dac[32];
      int16_t pwr_dt_value[32];
      ul1cal_subbandComp_T_B pwr_dt_comp_by_subband[15];
      int16_t pwr_dt_comp_by_temperature[8][2];
    } pwr_dt_data;
  } txdacData;
} ul1cal_txdacData_T_B;

typedef struct ul1cal_txPaOctLevData_T {
  struct {
    uint8_t octlev_num_section;
    uint32_t pa_phase_compensation[3];
    struct {
      uint8_t pa_mode;
      int8_t prf;
      uint8_t dc2dc_lvl;
      uint8_t vm1;
      uint8_t vm2;
      uint16_t vbias_dac;
      uint16_t pa_gain;
    } pmu_level_handle[8];
  } txPaOctLevData;
} ul1cal_txPaOctLevData_T;

typedef struct ul1Cal_txPaDriftCompData_T {
  struct {
    int16_t pa_drift_comp_w_table[6][2];
    int16_t pa_drift_comp_h_table[6][4];
  } txPaDriftCompData;
} ul1Cal_txPaDriftCompData_T;

typedef struct ul1cal_txPrachTmCompData_T {
  struct {
    struct {
      int16_t vga_comp_by_temperature[8][2];  // only column 0 is stored; column 1 becomes 0
    } power_dac[3];
  } txPrachTmCompData;
} ul1cal_txPrachTmCompData_T;

#endif
