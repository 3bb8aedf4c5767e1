// Fast hopping calibration of the LTE radio. The target runs through a list of bands, frequencies
// and steps of power or gain, and reports what its power detector and its receiver measured at
// each.
//
// Up to the second generation a count above its array is sent as it is, with the entries that there
// are. What a report doesn't count is 0 in the first generation, and stays as it was in the later.
#ifndef VELK_LTE_FHC_H
#define VELK_LTE_FHC_H

#include "velk/types.h"

// --- One carrier

typedef struct ERfFhcTxFrequency {
  uint16_t ul_freq;
  uint8_t ul_bw;
  uint8_t pwr_step_num;
  int16_t pwr_step_value[27] VELK_CAPPED_BY(pwr_step_num);
  int16_t pwr_step_pa_gain[27] VELK_CAPPED_BY(pwr_step_num);
  uint8_t pwr_step_pa_gain_tbl_indx[27] VELK_CAPPED_BY(pwr_step_num);
  uint8_t pwr_step_pa_mode[27] VELK_CAPPED_BY(pwr_step_num);
} ERfFhcTxFrequency;

typedef struct ERfFhcTxBand {
  uint8_t band_index;
  uint8_t freq_num;
  ERfFhcTxFrequency freq_param[22] VELK_CAPPED_BY(freq_num);
} ERfFhcTxBand;

typedef struct ERfFhcRxFrequency {
  uint16_t dl_freq;
  uint8_t temperature_indx;
  uint8_t pwr_step_num;
  int16_t gain1[27] VELK_CAPPED_BY(pwr_step_num);
  int16_t gain2[27] VELK_CAPPED_BY(pwr_step_num);
} ERfFhcRxFrequency;

typedef struct ERfFhcRxBand {
  uint8_t band_index;
  uint8_t freq_num;
  ERfFhcRxFrequency freq_param[22] VELK_CAPPED_BY(freq_num);
} ERfFhcRxBand;

typedef struct ERf_FHC_Cmd {
  uint8_t phy_cell_id;
  uint8_t fdd_band_start_index;
  uint8_t fdd_band_end_index;
  uint8_t tdd_band_start_index;
  uint8_t tdd_band_end_index;
  uint8_t fdd_to_tdd_switch_time;
  uint8_t tdd_to_fdd_switch_time;
  uint8_t tdd_tx_rx_switch_time;
  uint8_t freq_switch_time;
  uint8_t band_switch_time;
  struct {
    uint8_t tx_step_width;
    uint8_t band_num;
    ERfFhcTxBand band_param[10] VELK_CAPPED_BY(band_num);
    int16_t freq_offst;
    int16_t afc_dac;
    uint8_t afc_data_type;
    uint8_t close_loop_disable;
  } txCmd;
  struct {
    uint8_t tx_to_rx_time;
    uint8_t band_num;
    ERfFhcRxBand band_param[10] VELK_CAPPED_BY(band_num);
  } rxCmd;
} ERf_FHC_Cmd;

typedef struct ERfFhcTxFrequencyReport {
  uint16_t ul_freq;
  int16_t txPowerDetectorValue[27] VELK_CAPPED_BY(pwr_step_num);
  uint8_t pwr_step_num;
} ERfFhcTxFrequencyReport;

typedef struct ERfFhcRxFrequencyReport {
  uint16_t dl_freq;
  int16_t rssi[27] VELK_CAPPED_BY(pwr_step_num);
  int16_t rssi_rxd[27] VELK_CAPPED_BY(pwr_step_num);
  uint8_t lna_mode[27] VELK_CAPPED_BY(pwr_step_num);
  uint8_t lna_mode_rxd[27] VELK_CAPPED_BY(pwr_step_num);
  uint8_t pwr_step_num;
} ERfFhcRxFrequencyReport;

typedef struct ERfFhcBandReport {
  uint8_t band_index;
  uint8_t tx_freq_num;
  uint8_t rx_freq_num;
  ERfFhcTxFrequencyReport tx_freq_rpt[22] VELK_CAPPED_BY(tx_freq_num);
  ERfFhcRxFrequencyReport rx_freq_rpt[22] VELK_CAPPED_BY(rx_freq_num);
} ERfFhcBandReport;

typedef struct ERf_FHC_TRx_Rpt {
  uint8_t band_num;
  ERfFhcBandReport band_rpt[10] VELK_CAPPED_BY(band_num);
} ERf_FHC_TRx_Rpt;

VELK_API VELK_RESULT VELK_ERf_FHC(const ERf_FHC_Cmd* cmd, uint32_t ms_timeout,
                                  ERf_FHC_TRx_Rpt* report);
VELK_API VELK_RESULT VELK_ERf_FHC_r(int handle, const ERf_FHC_Cmd* cmd, uint32_t ms_timeout,
                                    ERf_FHC_TRx_Rpt* report);

// --- With carrier aggregation. Of the bands, the first ten are sent.

typedef struct ERfFhcCaTxBand {
  uint8_t band_index;
  uint8_t freq_num;
  uint16_t ul_freq[15] VELK_CAPPED_BY(freq_num);
  uint8_t pwr_step_pa_mode[11];  // txCmd.pwr_step_num counts the steps
  int16_t pwr_step_value[11];
  int16_t pwr_step_pa_gain[11];
} ERfFhcCaTxBand;

typedef struct ERfFhcCaRxBand {
  uint8_t band_index;
  uint8_t ca_category;
  uint8_t freq_num;
  uint16_t dl_freq[15] VELK_CAPPED_BY(freq_num);
} ERfFhcCaRxBand;

typedef struct ERf_FHC_Cmd_CaMode {
  uint8_t fdd_to_tdd_switch_time;
  uint8_t fdd_tx_rx_switch_time;
  uint8_t tdd_tx_rx_switch_time;
  uint8_t freq_switch_time;
  uint8_t band_switch_time;
  uint8_t step_time;
  struct {
    uint8_t band_num;
    uint8_t pwr_step_num;
    ERfFhcCaTxBand band_param[21] VELK_CAPPED_BY(band_num);
  } txCmd;
  struct {
    uint8_t band_num;
    struct {
      int16_t gain_rxm[7];
      int16_t gain_rxd[7];
    } t1_band[3];
    struct {
      int16_t gain_rxm[2][6][6];
      int16_t gain_rxd[2][6][6];
    } t2_band;
    ERfFhcCaRxBand band_param[21] VELK_CAPPED_BY(band_num);
  } rxCmd;
} ERf_FHC_Cmd_CaMode;

typedef struct ERfFhcCaRxType1Report {
  uint8_t route_index;
  uint8_t band_index;
  uint8_t rx_freq_num;
  struct {
    uint16_t dl_freq;
    int16_t rssi_m[7];  // main antenna
    int16_t rssi_d[7];  // diversity
  } rx_freq_rpt[15] VELK_CAPPED_BY(rx_freq_num);
} ERfFhcCaRxType1Report;

typedef struct ERfFhcCaRxType2Report {
  uint8_t route_index;
  uint8_t band_index;
  uint8_t rx_freq_num;
  struct {
    uint16_t dl_freq;
    int16_t rssi_m[2][6][6];
    int16_t rssi_d[2][6][6];
  } rx_freq_rpt[15] VELK_CAPPED_BY(rx_freq_num);
} ERfFhcCaRxType2Report;

typedef struct ERfFhcCaTxReport {
  uint8_t route_index;
  uint8_t band_index;
  uint8_t tx_freq_num;
  struct {
    uint16_t ul_freq;
    int16_t txPowerDetectorValue[11];
  } tx_freq_rpt[15] VELK_CAPPED_BY(tx_freq_num);
} ERfFhcCaTxReport;

typedef struct ERf_FHC_TRx_CaMode_Rpt {
  uint8_t rx_type1_route_num;
  uint8_t rx_type2_route_num;
  uint8_t tx_type1_route_num;
  ERfFhcCaRxType1Report rx_type1_rpt[48] VELK_CAPPED_BY(rx_type1_route_num);
  ERfFhcCaRxType2Report rx_type2_rpt[8] VELK_CAPPED_BY(rx_type2_route_num);
  ERfFhcCaTxReport tx_type1_rpt[21] VELK_CAPPED_BY(tx_type1_route_num);
} ERf_FHC_TRx_CaMode_Rpt;
typedef ERf_FHC_TRx_CaMode_Rpt ERf_FHC_CaMode_Rpt;

VELK_API VELK_RESULT VELK_ERf_FHC_CaMode(const ERf_FHC_Cmd_CaMode* cmd, uint32_t ms_timeout,
                                         ERf_FHC_CaMode_Rpt* report);
VELK_API VELK_RESULT VELK_ERf_FHC_CaMode_r(int handle, const ERf_FHC_Cmd_CaMode* cmd,
                                           uint32_t ms_timeout, ERf_FHC_CaMode_Rpt* report);

// --- Second generation

// How many routes of each kind a band has in the lists, and how many frequencies.
typedef struct ERfFhcBandUsage {
  uint16_t band;
  uint8_t rx_type1_num;
  uint8_t rx_type2_num;
  uint8_t tx_type1_num;
  uint8_t rx_freq_num;
  uint8_t tx_freq_num;
  uint8_t padding;
} ERfFhcBandUsage;

typedef struct ERfFhcV2RxType1Route {
  uint16_t route_idx;
  uint16_t band;
  uint16_t dl_freq[15];
  int16_t temp_offset[8];
} ERfFhcV2RxType1Route;

typedef struct ERfFhcV2RxType2Route {
  uint16_t route_idx;
  uint16_t band;
  uint8_t ant_mask;
  uint16_t dl_freq[15];
  int16_t temp_offset[8];
} ERfFhcV2RxType2Route;

typedef struct ERfFhcV2TpcSettings {
  uint16_t bandIndex;
  uint16_t routeIndex;
  uint16_t path_select;
  uint8_t paControlLevel;
  uint8_t calRoomTempIdx;
  int16_t hysteresisStart0;
  int16_t hysteresisEnd0;
  int16_t hysteresisStart1;
  int16_t hysteresisEnd1;
  uint8_t paMode[8];
  int16_t pRf[8];
  uint16_t paGain[8];
  uint8_t dc2dcLevel[8];
  uint16_t vBiasDac[8];
  uint8_t vm0[8];
  uint8_t vm1[8];
  uint16_t pa_gain_g12a;
  uint16_t pa_gain_g12b;
  uint16_t ulFrequency[15];
  int16_t paGainSbWeight[3][8][15];
  int16_t couplerLoss[3];
  int16_t powerDetector[3][8][15];
} ERfFhcV2TpcSettings;

typedef struct ERfFhcV2TxRoute {
  uint16_t route_idx;
  uint16_t band;
  uint16_t tx_path_sel_bitmap;
  ERfFhcV2TpcSettings tpc_settings;
  uint8_t freq_pwr_step_num[15];
  uint8_t pwr_step_pa_mode[13];
  int16_t pwr_step_value[13];
  int16_t pwr_step_pa_gain[13];
} ERfFhcV2TxRoute;

// A list of routes ends before the first one of band 0.
typedef struct ERf_FHC_V2_CaMode_Cmd {
  uint8_t switch_time;
  uint8_t tx_rx_switch_time;
  int16_t gain_rxm[2][9];
  int16_t gain_rxd[2][9];
  struct {
    uint8_t band_num;
    uint8_t padding;
    ERfFhcBandUsage band_usage[16] VELK_CAPPED_BY(band_num);
  } band_info;
  ERfFhcV2RxType1Route rx_type1_route[16];
  ERfFhcV2RxType2Route rx_type2_route[8];
  ERfFhcV2TxRoute tx_type1_route[16];
} ERf_FHC_V2_CaMode_Cmd;

typedef struct ERfFhcV2RxType1Report {
  uint16_t route_idx;
  uint16_t band;
  uint8_t rx_freq_num;
  uint8_t padding;
  struct {
    int16_t rssi_m[9];
    int16_t rssi_d[9];
  } rx_freq_rpt[15] VELK_CAPPED_BY(rx_freq_num);
} ERfFhcV2RxType1Report;

typedef struct ERfFhcV2RxType2Levels {
  int16_t partialOn[2][9];
  int16_t lpm[2][3];
  int16_t gainbygain[2][6][6];
} ERfFhcV2RxType2Levels;

typedef struct ERfFhcV2RxType2Report {
  uint16_t route_idx;
  uint16_t band;
  uint8_t rx_freq_num;
  uint8_t padding;
  struct {
    ERfFhcV2RxType2Levels rssi_m;
    ERfFhcV2RxType2Levels rssi_d;
  } rx_freq_rpt[15] VELK_CAPPED_BY(rx_freq_num);
} ERfFhcV2RxType2Report;

typedef struct ERfFhcV2TxReport {
  uint16_t route_idx;
  uint16_t band;
  uint16_t tx_path_sel;
  uint8_t tx_freq_num;
  uint8_t padding;
  struct {
    int16_t txPowerDetectorValue[13];
  } tx_freq_rpt[15] VELK_CAPPED_BY(tx_freq_num);
} ERfFhcV2TxReport;

// The last two lists are filled whole, unless their count is 0.
typedef struct ERf_FHC_V2_CaMode_Rpt {
  uint16_t rx_type1_route_num;
  uint16_t rx_type2_route_num;
  uint16_t tx_type1_route_num;
  ERfFhcV2RxType1Report rx_type1_rpt[16] VELK_CAPPED_BY(rx_type1_route_num);
  ERfFhcV2RxType2Report rx_type2_rpt[8];
  ERfFhcV2TxReport tx_type1_rpt[16];
} ERf_FHC_V2_CaMode_Rpt;

VELK_API VELK_RESULT VELK_ERf_FHC_CaModeV2(const ERf_FHC_V2_CaMode_Cmd* cmd, uint32_t ms_timeout,
                                           ERf_FHC_V2_CaMode_Rpt* report);
VELK_API VELK_RESULT VELK_ERf_FHC_CaModeV2_r(int handle, const ERf_FHC_V2_CaMode_Cmd* cmd,
                                             uint32_t ms_timeout, ERf_FHC_V2_CaMode_Rpt* report);

// --- Third generation

typedef struct FHC_V3_Rx_Type1_Cfg_T {
  uint8_t reserved[82];
} FHC_V3_Rx_Type1_Cfg_T;

typedef struct FHC_V3_Rx_Type2_Cfg_T {
  uint8_t reserved[156];
} FHC_V3_Rx_Type2_Cfg_T;

typedef struct FHC_V3_Tx_Type1_Cfg_T {
  uint8_t reserved[1646];
} FHC_V3_Tx_Type1_Cfg_T;

typedef struct FHC_V3_Rx_Type1_Rpt_T {
  uint8_t reserved[846];
} FHC_V3_Rx_Type1_Rpt_T;

typedef struct FHC_V3_Rx_Type2_Rpt_T {
  uint8_t reserved[6006];
} FHC_V3_Rx_Type2_Rpt_T;

typedef struct FHC_V3_Tx_Type1_Rpt_T {
  uint8_t reserved[398];
} FHC_V3_Tx_Type1_Rpt_T;

typedef struct ERfFhcV3BandInfo {
  uint8_t band_num;
  uint8_t padding;
  ERfFhcBandUsage band_usage[12] VELK_COUNTED_BY(band_num);
} ERfFhcV3BandInfo;

// Each list has as many routes as all bands together use of its kind.
typedef struct ERfTestCmd_StartFhcV3_Req_T {
  uint8_t control[2];
  uint16_t tail_word;
  ERfFhcV3BandInfo band_info;
  FHC_V3_Rx_Type1_Cfg_T rx_type1_cfg[12];
  FHC_V3_Rx_Type2_Cfg_T rx_type2_cfg[6];
  FHC_V3_Tx_Type1_Cfg_T tx_type1_cfg[32];
} ERfTestCmd_StartFhcV3_Req_T;

typedef struct ERfTestCmd_StartFhcV3_Cnf_T {
  uint16_t rx_type1_route_num;
  uint16_t rx_type2_route_num;
  uint16_t tx_type1_route_num;
  FHC_V3_Rx_Type1_Rpt_T rx_type1_rpt[12] VELK_COUNTED_BY(rx_type1_route_num);
  FHC_V3_Rx_Type2_Rpt_T rx_type2_rpt[6] VELK_COUNTED_BY(rx_type2_route_num);
  FHC_V3_Tx_Type1_Rpt_T tx_type1_rpt[32] VELK_COUNTED_BY(tx_type1_route_num);
} ERfTestCmd_StartFhcV3_Cnf_T;

// VELK_COMMUNICATION_ERROR when no answer comes, for whatever reason.
VELK_API VELK_RESULT VELK_ERf_FHC_CaModeV3(const ERfTestCmd_StartFhcV3_Req_T* req,
                                           uint32_t ms_timeout,
                                           ERfTestCmd_StartFhcV3_Cnf_T* result);
VELK_API VELK_RESULT VELK_ERf_FHC_CaModeV3_r(int handle, const ERfTestCmd_StartFhcV3_Req_T* req,
                                             uint32_t ms_timeout,
                                             ERfTestCmd_StartFhcV3_Cnf_T* result);

#endif
