// The messages of the LTE radio of that target. Where callers have a union, the arms of its structs
// don't overlap, so each shows what is sent in it.
#pragma once

#include "messages/modem/link.h"

namespace target {

struct MixRx {
  struct {
    struct {
      uint32_t txRoute;
    } mix_rx_tx_force_mode;
    struct {
      uint32_t rxRoute;
    } mix_rx_force_mode;
    struct {
      struct {
        uint32_t band;
      } mix_rx_dl_ul_ca_normal_mode_param[2];
    } mix_rx_dl_ul_ca_normal_mode;
  } reqParam;
};

struct ForcedRx {
  struct {
    struct {
      int32_t rf_gain[2];
    } sc_rxinput;
    struct {
      int32_t rf_gain[2][2];
    } gbg_rxinput;
  } cont_rx_input;
};

struct FT_ERF_TEST_REQ {
  modem::FT_H header;
  uint32_t type;
  uint32_t session;
  union {
    struct {                 // without temperatureIndex
      int32_t gain2;         // wider
      int8_t gain1;          // narrower
      uint32_t dl_freq[20];  // fewer
      uint8_t num_freq;
      uint16_t band;
      int8_t duplexMode;
    } rssiRxParam;
    struct {  // the arms don't even overlap
      struct {
        struct {
          int32_t rf_gain[2];
        } sc_rxinput;
        struct {
          int32_t rf_gain[2][2];
        } gbg_rxinput;
      } rssi_start_input;
    } startRssiV3;
    struct {
      union {
        struct {
          uint16_t rx_bw;
          uint32_t routeidx;
        } forcemode;
        struct {
          uint32_t rx_band[4];
          uint8_t rx_bw[4];
        } normalmode;
      } contrx_param;
    } contRxParamV2;
    MixRx startMixRxParamV2, startMixRxParamV3;
    struct {
      struct {
        struct {
          uint32_t txRoute;
        } mix_rx_tx_force_mode;
        struct {
          struct {
            uint32_t band;
          } mix_rx_dl_ul_ca_normal_mode_param;
        } mix_rx_dl_ul_ca_normal_mode;
      } reqParam;
    } startMixRxParamV5;
    struct {
      struct {
        struct {
          uint32_t lna_mode[2];
        } sc_rxinput, gbg_rxinput;
      } rxgaininfo_input;
    } getRxGainInfoV3, getRxGainInfoV5;
    struct {
      struct {
        struct {
          uint32_t rx_cc_num;
        } normalmode;
        ForcedRx forcedmode;
      } contrx_param;
    } startContRxV3;
    struct {
      struct {
        struct {
          struct {
            uint32_t rx_cc_num;
          } cont_rx_param;
        } normalmode;
        ForcedRx forcedmode;
      } contrx_param;
    } startContRxV5;
    uint32_t tpcSettingBandIndex, rssiTableType, routeIndex;
    struct {
      uint8_t reserved[8];
      int32_t C1, C0;
    } coTmsData;
    struct {
      uint32_t feRouteCount, mipi_config;
    } getPaMipiDataReq, setPaMipiDataReq;
  } param;
};

struct FT_ERF_TEST_CNF {
  modem::FT_H header;
  uint32_t type;
  uint32_t session;
  union {
    uint8_t result;
    struct {
      uint8_t get_status;
    } getRxGainInfoV3Result;
    struct {
      uint8_t result, get_status;
    } getTxRxRouteInfoParam;
    struct {
      uint8_t result;
      uint16_t rssiTableType;
    } caPathlossResult;
    struct {
      uint8_t isOk;
      uint32_t feRouteCount, mipi_config;
    } getPaBiasDataResult;
  } param;
};

struct ERfTestCmd_StartRssiV3_CnfPdu_T {
  struct {
    struct {
      uint32_t lna_mode[2];
    } sc_rxoutput;
    struct {
      uint32_t lna_mode[2][2];
    } gbg_rxoutput;
  } StartRssi_output;
};

struct ERfTestResultRSSI {  // without the second antenna
  int32_t rssi[40];
  uint32_t lna_mode[40];
  uint16_t dl_freq[40];
  uint32_t num_freq;
};

struct ERfTestCmd_GetRxGainInfoV3_CnfPdu_T {
  struct {
    struct {
      int32_t rf_gain[2];
    } sc_rxoutput;
    struct {
      int32_t rf_gain[2][2];
    } gbg_rxoutput;
  } rxgaininfo_output;
};

struct ERfTestCmd_GetRxGainInfoV5_CnfPdu {
  decltype(ERfTestCmd_GetRxGainInfoV3_CnfPdu_T::rxgaininfo_output) rxgaininfo_output;
};

// --- Settings

struct ERfFreqAdjustTable {
  int32_t slopeInv;
  uint16_t afcdac;
  uint16_t capid;
};

struct ERfTadcSetting {
  uint32_t data[8];
};

struct ERfCoTmsData {
  uint8_t reserved[8];
  int32_t C1, C0;
};

struct ERfTestCmdGetSetTpcSetting {
  int32_t powerDetectorLow[8][21], hysteresisEnd1;
  uint8_t paMode[8];
};

struct ERfCARSSIBandGainTable {
  struct {
    struct {
      uint32_t subbandFrequency[15];
    } t2_tbl, t1_tbl;
  } ca_gain_tbl;
};

// Its units are larger than ours, which moves the second table.
struct ERfTestCmdCaConfig_V5 {
  uint8_t routes[51252];
  struct {
    uint8_t elna_info_t1[36][180], elna_info_t2[6][566];
  } elna_cal_info;
};

struct ERfTestCmdPaMipiData {
  struct {
    struct {
      uint32_t mipi_usid;
    } cca[5];
  } lte_mipi_tpc_sec_table[27];
};

struct ERfTestCmdEtPaMipiData {
  struct {
    struct {
      uint32_t mipi_usid;
    } cca[8];
  } lte_et_mipi_tpc_sec_table[27];
};

}  // namespace target
