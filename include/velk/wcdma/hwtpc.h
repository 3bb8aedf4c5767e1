// Transmit power control by the WCDMA radio's hardware (HWTPC).
#ifndef VELK_WCDMA_HWTPC_H
#define VELK_WCDMA_HWTPC_H

#include "velk/rf_types.h"

typedef struct URfHwtpcHsdpa {
  uint16_t h_dpch_offset;
  uint8_t h_cqi_cycle;
  uint8_t h_cqi_rep_factor;
  uint8_t h_delta_cqi;
  uint8_t h_delta_ack;
  uint8_t h_delta_nack;
  uint8_t h_acknack_repe_factor;
  uint8_t h_harq_pre_mode;
} URfHwtpcHsdpa;

typedef struct URfHwtpcHsupa {
  uint8_t e_tti;
  uint8_t e_ul_dpch_num;
  uint8_t e_beta_ec_idx;
  uint8_t e_ref_etfci_num;
  uint8_t e_etfci_table_idx;
  uint8_t e_pl_non_max;
  uint8_t e_ref_etfci[8];
  uint8_t e_ref_etfci_po[8];
} URfHwtpcHsupa;

typedef struct URfHwtpcExtra {
  int16_t max_pow;
  int16_t min_pow;
  uint8_t hsdpa;
  uint8_t hsupa;
  URfHwtpcHsdpa hwtpc_info_r5r6_hsdpa;
  URfHwtpcHsupa hwtpc_info_r5r6_hsupa;
} URfHwtpcExtra;

typedef struct URfHwtpcFrameInfo {
  uint8_t tpc_step;
  uint8_t itp;
  uint8_t rpp;
  uint8_t fmt_idx;
  uint8_t dl_frame_type;
  uint16_t slot_mask;
  int8_t tpc_cmd[15];
  uint8_t beta_c;
  uint8_t beta_d;
} URfHwtpcFrameInfo;

typedef struct URfHwtpcFrameCommon {
  uint32_t normcon;
  int16_t net_maxpow;
  int16_t net_minpow;
} URfHwtpcFrameCommon;

typedef struct URfHwtpcFrameHsdpa {
  uint8_t pseudo_hscch[5];
  uint8_t pseudo_hdsch[5];
  uint16_t beta_hs_p[15];
  uint16_t beta_hs_q[15];
} URfHwtpcFrameHsdpa;

typedef struct URfHwtpcFrameHsupa {
  uint8_t edch_enable[5];
  uint8_t is_new_tx[5];
  uint8_t etfci[5];
  uint8_t beta_ed_num[5];
  uint16_t beta_ed0_sf[5];
  uint16_t beta_ed1_sf[5];
  uint16_t beta_ed2_sf[5];
  uint16_t beta_ed3_sf[5];
  uint16_t beta_ec[5];
  uint16_t beta_ed_x_beta_c_0[5];
  uint16_t beta_ed_x_beta_c_1[5];
  uint16_t beta_ed_x_beta_c_2[5];
  uint16_t beta_ed_x_beta_c_3[5];
  uint8_t delta_harq[5];
} URfHwtpcFrameHsupa;

typedef struct URfHwtpcFrameHspa {
  URfHwtpcFrameHsdpa frame_info_r5r6_hsdpa;
  URfHwtpcFrameHsupa frame_info_r5r6_hsupa;
} URfHwtpcFrameHspa;

typedef struct URfHwtpcFrame {
  URfHwtpcFrameInfo frame_info;
  URfHwtpcFrameCommon frame_info_r5r6_common;
  URfHwtpcFrameHspa frame_info_r5r6;
} URfHwtpcFrame;

// All of it is sent, whatever its counts say.
typedef struct UL1D_RF_HWTPC_CONFIG_REQ_T {
  uint8_t pc_algo;
  uint8_t tpc_used_frame;
  int16_t p_ini;
  URfHwtpcExtra hw_tpc_r5r6_extra;
  URfHwtpcFrame frame[9];
} UL1D_RF_HWTPC_CONFIG_REQ_T;

VELK_API VELK_RESULT VELK_3Grf_ConfigHWTPC(unsigned ms_timeout,
                                           const UL1D_RF_HWTPC_CONFIG_REQ_T* req);
VELK_API VELK_RESULT VELK_3Grf_ConfigHWTPC_r(int handle, unsigned ms_timeout,
                                             const UL1D_RF_HWTPC_CONFIG_REQ_T* req);

#endif
