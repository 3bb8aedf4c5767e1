// The first generations of the WCDMA radio's frequency-hopping calibration (FHC): a list of
// frequencies and powers that it runs by itself. The later ones are in bands.h.
#ifndef VELK_WCDMA_FHC_H
#define VELK_WCDMA_FHC_H

#include "velk/rf_types.h"

typedef struct UL1D_RF_FHC_REQ_T {
  uint8_t no_loop_ctrl;
  uint16_t afc_dac;
  uint8_t pwr_det;
  uint8_t power_ctrl_mode;
  uint8_t vm1[10][3];
  uint8_t vm2[10][3];
  uint16_t dc2dc_dac[10][3];
  uint16_t vbias_dac[10][3];
  uint8_t init_tx_onoff;
  uint8_t ready_tx_onoff;
  uint8_t init_pa_mode;
  uint8_t ready_pa_mode;
  uint16_t init_pa_gain;
  uint16_t ready_pa_gain;
  uint16_t init_vga_dac_tpc_idx;
  uint16_t ready_vga_dac_tpc_idx;
  uint8_t temperature;
  uint8_t hwAGC;
  int16_t gain_init;
  uint8_t init_condition;
  uint8_t step_duration;
  uint8_t ready_duration;
  uint8_t retune_duration;
  uint8_t gain_stable_time;
  uint16_t max_vga_dac;
  uint16_t min_vga_dac;
  uint16_t jump_vga_dac;
  uint8_t freq_count;
  uint8_t pwr_count;
  uint8_t freq_start_idx;
  uint8_t pwr_start_idx;
  uint8_t odd_record;
  uint8_t pa_gain_start_idx;
  uint8_t pd_gain_start_idx;
  uint8_t dl_band[40];
  uint8_t ul_band[40];
  uint16_t dl_freq[40];
  uint16_t ul_freq[40];
  uint8_t pa_mode[40];
  uint16_t vga_dac_tpc_idx[40];
  uint16_t pa_gain[40];
  uint8_t pd_gain[40];
} UL1D_RF_FHC_REQ_T;

// The record above, and two lists more.
typedef struct UL1D_RF_FHC_EX_REQ_T {
  uint8_t no_loop_ctrl;
  uint16_t afc_dac;
  uint8_t pwr_det;
  uint8_t power_ctrl_mode;
  uint8_t vm1[10][3];
  uint8_t vm2[10][3];
  uint16_t dc2dc_dac[10][3];
  uint16_t vbias_dac[10][3];
  uint8_t init_tx_onoff;
  uint8_t ready_tx_onoff;
  uint8_t init_pa_mode;
  uint8_t ready_pa_mode;
  uint16_t init_pa_gain;
  uint16_t ready_pa_gain;
  uint16_t init_vga_dac_tpc_idx;
  uint16_t ready_vga_dac_tpc_idx;
  uint8_t temperature;
  uint8_t hwAGC;
  int16_t gain_init;
  uint8_t init_condition;
  uint8_t step_duration;
  uint8_t ready_duration;
  uint8_t retune_duration;
  uint8_t gain_stable_time;
  uint16_t max_vga_dac;
  uint16_t min_vga_dac;
  uint16_t jump_vga_dac;
  uint8_t freq_count;
  uint8_t pwr_count;
  uint8_t freq_start_idx;
  uint8_t pwr_start_idx;
  uint8_t odd_record;
  uint8_t pa_gain_start_idx;
  uint8_t pd_gain_start_idx;
  uint8_t dl_band[40];
  uint8_t ul_band[40];
  uint16_t dl_freq[40];
  uint16_t ul_freq[40];
  uint8_t pa_mode[40];
  uint16_t vga_dac_tpc_idx[40];
  uint16_t pa_gain[40];
  uint8_t pd_gain[40];
  uint8_t pa_section[40];
  uint16_t lna_gain[40];
} UL1D_RF_FHC_EX_REQ_T;

typedef struct UL1D_RF_FHC_ELNA_REQ_T {
  uint8_t no_loop_ctrl;
  uint16_t afc_dac;
  uint8_t pwr_det;
  uint8_t power_ctrl_mode;
  uint8_t vm1[10][3];
  uint8_t vm2[10][3];
  uint16_t dc2dc_dac[10][3];
  uint16_t vbias_dac[10][3];
  uint8_t temperature;
  uint8_t hwAGC;
  uint8_t step_duration;
  uint8_t freq_count;
  uint8_t pwr_count;
  uint8_t freq_start_idx;
  uint8_t pwr_start_idx;
  uint8_t pa_gain_start_idx;
  uint8_t pd_gain_start_idx;
  uint8_t lna_gain_start_idx;
  uint8_t dl_band[40];
  uint8_t ul_band[40];
  uint16_t dl_freq[40];
  uint16_t ul_freq[40];
  uint8_t pd_gain[40];
  uint8_t pa_mode[40];
  uint16_t vga_dac_tpc_idx[40];
  uint16_t pa_gain[40];
  uint8_t pa_section[40];
  uint16_t rx_lna_gain[40];
  uint16_t rxd_lna_gain[40];
  uint8_t fix_pga_gain[40];
  uint8_t is_lpm[40];
} UL1D_RF_FHC_ELNA_REQ_T;

typedef struct UL1D_RF_FHC_CNF_T {
  bool ok;
  uint8_t freq_count;
  uint8_t pwr_count;
  uint8_t freq_start_idx;
  uint8_t pwr_start_idx;
  int16_t rssi[400];
  int16_t pwr_det_value[40];
} UL1D_RF_FHC_CNF_T;

typedef struct UL1D_RF_FHC_EX2_CNF_T {
  bool ok;
  uint8_t freq_count;
  uint8_t pwr_count;
  uint8_t freq_start_idx;
  uint8_t pwr_start_idx;
  uint8_t rx_lna_mode[400];
  int16_t rssi[400];
  int16_t pwr_det_value[40][3];
  // These three are 0 from older targets.
  int16_t Gbb_Offset[400];
  uint8_t rxd_lna_mode[400];
  int16_t rxd_rssi[400];
} UL1D_RF_FHC_EX2_CNF_T;

// Returns when the list has run. A refusal is a result that is all 0.
VELK_API VELK_RESULT VELK_3Grf_FHC_Start(unsigned ms_timeout, const UL1D_RF_FHC_REQ_T* req,
                                         UL1D_RF_FHC_CNF_T* cnf);
VELK_API VELK_RESULT VELK_3Grf_FHC_Start_r(int handle, unsigned ms_timeout,
                                           const UL1D_RF_FHC_REQ_T* req, UL1D_RF_FHC_CNF_T* cnf);

// These return when the target has taken the list. Ask for the result until that no longer gives
// VELK_URF_NOT_FINISHED.
VELK_API VELK_RESULT VELK_3Grf_FHC_NoWaitResult(unsigned ms_timeout, const UL1D_RF_FHC_REQ_T* req);
VELK_API VELK_RESULT VELK_3Grf_FHC_NoWaitResult_r(int handle, unsigned ms_timeout,
                                                  const UL1D_RF_FHC_REQ_T* req);
VELK_API VELK_RESULT VELK_3Grf_QueryFHCResult(unsigned ms_timeout, UL1D_RF_FHC_CNF_T* cnf);
VELK_API VELK_RESULT VELK_3Grf_QueryFHCResult_r(int handle, unsigned ms_timeout,
                                                UL1D_RF_FHC_CNF_T* cnf);
VELK_API VELK_RESULT VELK_3Grf_FHC_StartEx(unsigned ms_timeout, const UL1D_RF_FHC_EX_REQ_T* req);
VELK_API VELK_RESULT VELK_3Grf_FHC_StartEx_r(int handle, unsigned ms_timeout,
                                             const UL1D_RF_FHC_EX_REQ_T* req);
VELK_API VELK_RESULT VELK_3Grf_FHC_ELNA(unsigned ms_timeout, const UL1D_RF_FHC_ELNA_REQ_T* req);
VELK_API VELK_RESULT VELK_3Grf_FHC_ELNA_r(int handle, unsigned ms_timeout,
                                          const UL1D_RF_FHC_ELNA_REQ_T* req);
VELK_API VELK_RESULT VELK_3Grf_QueryFHCExResult(unsigned ms_timeout, UL1D_RF_FHC_EX2_CNF_T* cnf);
VELK_API VELK_RESULT VELK_3Grf_QueryFHCExResult_r(int handle, unsigned ms_timeout,
                                                  UL1D_RF_FHC_EX2_CNF_T* cnf);

#endif
