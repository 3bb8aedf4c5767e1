// How the front end of the LTE radio aggregates carriers, in the tables of the third and the fifth
// generation. What the target leaves out of a table is 0, but it must tell something. Names of
// ports needn't end in a zero. Pairs of eLNA values are for the main and the diversity antenna.
#ifndef VELK_LTE_CA_TABLES_V3_H
#define VELK_LTE_CA_TABLES_V3_H

#include "velk/types.h"

// --- Third generation. An entry is a band, and its arrays have an element for each route.

typedef struct ERfTxCaInfoV3 {
  uint8_t total_route_num;
  uint16_t band;
  uint8_t reserved[4];
  uint16_t total_route_idx[4];
  uint16_t comp_route_idx[4];
  uint16_t FE_route_idx[4];
  char port[4][8];
  uint8_t stx[4];
} ERfTxCaInfoV3;

typedef struct ERfRxType1CaInfoV3 {
  uint8_t total_route_num;
  uint16_t band;
  uint16_t total_route_idx[4];
  uint16_t comp_route_idx[4];
  uint16_t FE_route_idx[4];
  char port[4][2][8];
  uint8_t elna[4][2];
  uint8_t srx[4];
} ERfRxType1CaInfoV3;

typedef struct ERfRxType2CaInfoV3 {
  uint8_t total_route_num;
  uint8_t reserved[3];
  uint16_t band;
  uint16_t total_route_idx[2];
  uint16_t comp_route_idx[2];
  uint8_t FE_route_idx[2];
  char port[2][2][8];
  uint8_t elna[2][2];
  uint8_t srx[2][2];  // for both paths
} ERfRxType2CaInfoV3;

typedef struct ERfRouteGroupV3 {
  uint8_t total_route_num;
  uint8_t reserved[3];
  uint16_t band;
  uint16_t route_idx[4];
} ERfRouteGroupV3;

typedef struct ERfTestElnaInfoT1V3_T {
  uint8_t reserved[4250];
} ERfTestElnaInfoT1V3_T;

typedef struct ERfTestElnaInfoT2V3_T {
  uint8_t reserved[2810];
} ERfTestElnaInfoT2V3_T;

typedef struct ERfTestCmdCaConfig_V3 {
  uint8_t reserved[128];
  ERfTxCaInfoV3 tx_ca_info[25];
  ERfRxType1CaInfoV3 rx_type1_ca_info[25];
  ERfRxType2CaInfoV3 rx_type2_ca_info[25];
  struct {
    uint8_t total_band_num;
    ERfRouteGroupV3 route_info[25];
  } tx_cca_info;
  struct {
    uint8_t total_band_num;
    ERfRouteGroupV3 route_info[5];
  } tx_filter_info;
  ERfTestElnaInfoT1V3_T elna_info_t1;
  ERfTestElnaInfoT2V3_T elna_info_t2;
} ERfTestCmdCaConfig_V3;

// The same with room for more routes.
typedef struct ERfTxCaInfoV3Ex {
  uint8_t total_route_num;
  uint16_t band;
  uint8_t reserved[32];
  uint16_t total_route_idx[32];
  uint16_t comp_route_idx[32];
  uint16_t FE_route_idx[32];
  char port[32][8];
  uint8_t stx[32];
} ERfTxCaInfoV3Ex;

typedef struct ERfRxType1CaInfoV3Ex {
  uint8_t total_route_num;
  uint16_t band;
  uint16_t total_route_idx[32];
  uint16_t comp_route_idx[32];
  uint16_t FE_route_idx[32];
  char port[32][2][8];
  uint8_t elna[32][2];
  uint8_t srx[32];
} ERfRxType1CaInfoV3Ex;

typedef struct ERfRxType2CaInfoV3Ex {
  uint8_t total_route_num;
  uint8_t reserved[9];
  uint16_t band;
  uint16_t total_route_idx[8];
  uint16_t comp_route_idx[8];
  uint8_t FE_route_idx[8];
  char port[8][2][8];
  uint8_t elna[8][2];
  uint8_t srx[8][2];
} ERfRxType2CaInfoV3Ex;

typedef struct ERfRouteGroupV3Ex {
  uint8_t total_route_num;
  uint8_t reserved[3];
  uint16_t band;
  uint16_t route_idx[32];
} ERfRouteGroupV3Ex;

typedef struct ERfTestCmdCaConfig_V3_EX {
  uint8_t reserved[128];
  ERfTxCaInfoV3Ex tx_ca_info[25];
  ERfRxType1CaInfoV3Ex rx_type1_ca_info[25];
  ERfRxType2CaInfoV3Ex rx_type2_ca_info[25];
  struct {
    uint8_t total_band_num;
    ERfRouteGroupV3Ex route_info[25];
  } tx_cca_info;
  struct {
    uint8_t total_band_num;
    ERfRouteGroupV3Ex route_info[5];
  } tx_filter_info;
  ERfTestElnaInfoT1V3_T elna_info_t1;
  ERfTestElnaInfoT2V3_T elna_info_t2;
} ERfTestCmdCaConfig_V3_EX;

// VELK_COMMUNICATION_ERROR when no answer comes, for whatever reason.
VELK_API VELK_RESULT VELK_ERf_QueryCaConfigTableV3(uint32_t ms_timeout,
                                                   ERfTestCmdCaConfig_V3* table);
VELK_API VELK_RESULT VELK_ERf_QueryCaConfigTableV3_r(int handle, uint32_t ms_timeout,
                                                     ERfTestCmdCaConfig_V3* table);
VELK_API VELK_RESULT VELK_ERf_QueryCaConfigTableV3_EX(uint32_t ms_timeout,
                                                      ERfTestCmdCaConfig_V3_EX* table);
VELK_API VELK_RESULT VELK_ERf_QueryCaConfigTableV3_EX_r(int handle, uint32_t ms_timeout,
                                                        ERfTestCmdCaConfig_V3_EX* table);

// --- Fifth generation. An entry is a route, and the first one of band 0 ends its table.

typedef enum ERfElnaGain VELK_ENUM {
  ERF_ELNA_18_DB = 0,
  ERF_ELNA_13_DB = 1,
} ERfElnaGain;

typedef enum ERfElnaType VELK_ENUM {
  ERF_ELNA_OFF = 0,
  ERF_ELNA_BYPASS_LOW = 1,
  ERF_ELNA_BYPASS_HIGH = 2,
  ERF_ELNA_ALWAYS_ON_LOW = 3,
  ERF_ELNA_ALWAYS_ON_HIGH = 4,
  ERF_ELNA_BYPASS_LOW_R = 5,
} ERfElnaType;

typedef struct ERfTxCaInfoV5 {
  uint16_t band;
  uint16_t comp_route_idx;
  uint16_t FE_route_idx;
  char port[16];
  uint8_t stx;
} ERfTxCaInfoV5;

typedef struct ERfRxType1CaInfoV5 {
  uint16_t band;
  uint16_t comp_route_idx;
  uint16_t ant_mask;
  uint16_t FE_route_idx;
  char port[2][16];
  uint8_t elna_gain[2];  // ERfElnaGain as everywhere
  uint8_t elna_type[2];  // ERfElnaType
  uint8_t gain_table_idx;
  uint8_t srx;
  uint8_t mimo_type;
  uint8_t mimo_pair_route_num;
  uint16_t mimo_pair_route[5];
} ERfRxType1CaInfoV5;

typedef struct ERfRxType2CaInfoV5 {
  uint16_t band;
  uint16_t comp_route_idx;
  uint16_t ant_mask;
  uint8_t FE_route_idx;
  char port[2][16];
  uint8_t elna_gain[2];
  uint8_t elna_type[2];
  uint8_t gain_table_idx[2];
  uint8_t srx[2];        // for both paths
  uint8_t mimo_type[2];  // for both paths
  uint8_t mimo_pair_route_num;
  uint16_t mimo_pair_route[5];
} ERfRxType2CaInfoV5;

typedef struct ERfRouteGroupV5 {
  uint8_t total_route_num;
  uint8_t reserved[3];
  uint16_t band;
  uint16_t route_idx[6];
} ERfRouteGroupV5;

// At which downlink powers an external LNA is calibrated: two sequences of up to seven steps.
typedef struct ERfElnaInfoT1V5 {
  uint8_t elna_gain[2];
  uint8_t elna_type[2];
  uint8_t gain_table_idx;
  uint8_t seq_num[2];
  int16_t dlpow_default[2][7];
  int16_t dlpow_lbound[2][7];
  int16_t dlpow_hbound[2][7];
  uint8_t dlpow_lna_mode[2][2][7];
  uint8_t dlpow_elna_bypass[2][2][7];
  uint8_t nvram_idx[2][2][7];
} ERfElnaInfoT1V5;

// The same gain by gain, and for a single carrier.
typedef struct ERfElnaInfoT2V5 {
  uint8_t elna_gain;
  uint8_t elna_type;
  uint8_t gain_table_idx;
  uint8_t gbg_seq_num[2];
  int16_t gbg_dlpow_default[2][18];
  int16_t gbg_dlpow_lbound[2][18];
  int16_t gbg_dlpow_hbound[2][18];
  uint8_t gbg_dlpow_lna_mode[2][2][18];
  uint8_t gbg_dlpow_elna_bypass[2][2][18];
  uint8_t gbg_nvram_idx[2][2][18];
  uint8_t sc_seq_num[2];
  int16_t sc_dlpow_default[2][7];
  int16_t sc_dlpow_lbound[2][7];
  int16_t sc_dlpow_hbound[2][7];
  uint8_t sc_dlpow_lna_mode[2][7];
  uint8_t sc_dlpow_elna_bypass[2][7];
  uint8_t sc_nvram_idx[2][7];
} ERfElnaInfoT2V5;

typedef struct ERfTestCmdCaConfig_V5 {
  struct {
    uint16_t band;
    uint8_t reserved[2];
  } support_band_info[25];
  ERfTxCaInfoV5 tx_ca_info[150];
  ERfRxType1CaInfoV5 rx_type1_ca_info[450];
  ERfRxType2CaInfoV5 rx_type2_ca_info[350];
  struct {
    uint8_t band_num;
    ERfRouteGroupV5 route_info[25];
  } tx_cca_route_info;
  struct {
    ERfElnaInfoT1V5 elna_info_t1[36];  // those for which there is no room are left out
    ERfElnaInfoT2V5 elna_info_t2[6];
  } elna_cal_info;
} ERfTestCmdCaConfig_V5;

VELK_API VELK_RESULT VELK_ERf_QueryCaConfigTableV5(uint32_t ms_timeout,
                                                   ERfTestCmdCaConfig_V5* resp);
VELK_API VELK_RESULT VELK_ERf_QueryCaConfigTableV5_r(int handle, uint32_t ms_timeout,
                                                     ERfTestCmdCaConfig_V5* resp);

#endif
