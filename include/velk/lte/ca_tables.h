// How the front end of the LTE radio aggregates carriers, in the tables of the first two
// generations. What the target leaves out of a table is 0, but it must tell something. Names of
// ports needn't end in a zero.
#ifndef VELK_LTE_CA_TABLES_H
#define VELK_LTE_CA_TABLES_H

#include "velk/types.h"

// --- First generation

typedef struct ERfTestSupportVcoSrxLnaCfg {
  uint8_t reserved[16];
} ERfTestSupportVcoSrxLnaCfg;

typedef struct ERfTestSupportCaCombTblIdx {
  uint8_t reserved[16];
} ERfTestSupportCaCombTblIdx;

typedef struct ERfTestSupportRxUsageByBand {
  uint8_t reserved[16];
} ERfTestSupportRxUsageByBand;

typedef struct ERfTestSupportCaCalDim {
  uint8_t reserved[4];
} ERfTestSupportCaCalDim;

typedef struct ERfTestSupportRxGainModeMask {
  uint8_t reserved[4];
} ERfTestSupportRxGainModeMask;

typedef struct ERfTestSupportRxGain {
  uint8_t reserved[28];
} ERfTestSupportRxGain;

typedef struct ERfTestNccaGbgBypassCheck {
  uint8_t reserved[72];
} ERfTestNccaGbgBypassCheck;

typedef struct ERfCaCombination {
  struct {
    uint8_t band;
    uint8_t bw_class;
    uint8_t lna_port;
    uint8_t lna_group;
    uint8_t vco_cfg;
    uint8_t srx_cfg;
    uint8_t reserved[2];
  } cfg[2];
} ERfCaCombination;

typedef struct ERfCaUsage {
  uint8_t cc_num;
  uint8_t usg_band;
  struct {
    uint8_t cc_band;
    uint8_t cc_class;
  } cc[2];
} ERfCaUsage;

// Combinations and usages for which there is no room are left out.
typedef struct ERfTestCmdCaConfig {
  uint32_t support_route_map[4];
  uint32_t ltea_vco_srx_sel;
  ERfTestSupportVcoSrxLnaCfg support_vco_srx_lna_cfg[21];
  uint32_t ca_comb_num;
  ERfCaCombination ca_comb[128] VELK_COUNTED_BY(ca_comb_num);
  ERfTestSupportCaCombTblIdx support_ca_cfg_tbl_idx[21];
  uint16_t rx_usg_num;
  ERfCaUsage rx_usg[256] VELK_COUNTED_BY(rx_usg_num);
  ERfTestSupportRxUsageByBand support_rx_usage_by_band[21];
  ERfTestSupportCaCalDim ca_cal_dim[21];
  ERfTestSupportRxGainModeMask support_rx_gain_mode_mask;
  ERfTestSupportRxGain support_rx_gain_mode_setting;
  ERfTestNccaGbgBypassCheck ncca_gbg_bypass_check_setting;
  uint32_t band_mapping_table[64];
} ERfTestCmdCaConfig;

VELK_API VELK_RESULT VELK_ERf_QueryCaConfigTable(uint32_t ms_timeout, ERfTestCmdCaConfig* resp);
VELK_API VELK_RESULT VELK_ERf_QueryCaConfigTable_r(int handle, uint32_t ms_timeout,
                                                   ERfTestCmdCaConfig* resp);

// --- Second generation. An entry is a band, and its arrays have an element for each route.

typedef struct ERfTestTxType1CaInfo {
  uint8_t total_route_num;
  uint16_t band;
  uint16_t total_route_idx[16];
  uint16_t comp_route_idx[16];
  uint16_t FE_route_idx[16];
  uint8_t port[16];
  uint8_t stx[16];
} ERfTestTxType1CaInfo;

typedef struct ERfTestRxType1CaInfo {
  uint8_t total_route_num;
  uint16_t band;
  uint16_t total_route_idx[16];
  uint16_t comp_route_idx[16];
  uint16_t FE_route_idx[16];
  uint8_t port[16][2];
  uint8_t reserved1[16];
  uint8_t srx[16];
  uint8_t reserved2[16];
} ERfTestRxType1CaInfo;

typedef struct ERfTestRxType2CaInfo {
  uint8_t total_route_num;
  uint16_t band;
  uint16_t total_route_idx[8];
  uint16_t comp_route_idx[8];
  uint8_t FE_route_idx[8];
  uint8_t port[8][2];
  uint8_t reserved1[8];
  uint8_t srx[8][2];  // for both paths
  uint8_t reserved2[16];
} ERfTestRxType2CaInfo;

typedef struct ERfTestTxCCARouteInfo {
  uint8_t total_route_num;
  uint8_t reserved[3];
  uint16_t band;
  uint16_t route_idx[16];
} ERfTestTxCCARouteInfo;
typedef ERfTestTxCCARouteInfo ERfTestTxFilterRouteInfo;

typedef struct ERfRxUsageInfo {
  uint8_t normal_used_tbl[6];
  uint8_t lpm_used_tbl[6];
  uint8_t gbg_normal_used_tbl[6][6];
  uint8_t gbg_lpm_used_tbl[6][6];
  uint8_t partialon_normal_used_tbl[2][6];  // for both paths
  uint8_t partialon_lpm_used_tbl[2][6];
} ERfRxUsageInfo;

// Six gains, each for both antennas.
typedef struct ERfRxGainInfo {
  int16_t normalmode_gain[6][2];
  int16_t lpm_gain[6][2];
} ERfRxGainInfo;

typedef struct ERfTxPortNames {
  uint8_t reserved[68];
  char port[16][8];
} ERfTxPortNames;

typedef struct ERfRxType1PortNames {
  uint8_t reserved[68];
  char port[16][2][8];
} ERfRxType1PortNames;

typedef struct ERfRxType2PortNames {
  uint8_t reserved[36];
  char port[8][2][8];
} ERfRxType2PortNames;

typedef struct ERfTestCmdCaConfig_V2 {
  uint8_t eLNA_info[576];
  uint16_t band_mapping_info[64];
  struct {
    ERfTestTxType1CaInfo tx_type1_ca_info[35];
    ERfTestRxType1CaInfo rx_type1_ca_info[35];
    ERfTestRxType2CaInfo rx_type2_ca_info[35];
  } trx_ca_info;
  struct {
    uint8_t total_band_num;
    ERfTestTxCCARouteInfo route_info[35];
  } tx_cca_info;
  struct {
    uint8_t total_band_num;
    ERfTestTxFilterRouteInfo route_info[5];
  } tx_filter_info;
  ERfRxUsageInfo rx_usage_info;
  ERfRxGainInfo rx_gain_info;
  ERfTxPortNames tx_type1_ascii_port[35];  // of the entries in trx_ca_info
  ERfRxType1PortNames rx_type1_ascii_port[35];
  ERfRxType2PortNames rx_type2_ascii_port[35];
} ERfTestCmdCaConfig_V2;

VELK_API VELK_RESULT VELK_ERf_QueryCaConfigTableV2(uint32_t ms_timeout,
                                                   ERfTestCmdCaConfig_V2* resp);
VELK_API VELK_RESULT VELK_ERf_QueryCaConfigTableV2_r(int handle, uint32_t ms_timeout,
                                                     ERfTestCmdCaConfig_V2* resp);

#endif
