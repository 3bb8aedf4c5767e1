// Levels that the LTE radio receives, the gains with which it does, and continuous reception.
//
// From the third generation on, gains and levels have two forms. They are told gain by gain
// (gbg_...) on a route from ERF_FIRST_GBG_ROUTE_V3 or ERF_FIRST_GBG_ROUTE_V5 on, unless the request
// is "partial on". Otherwise they are those of a single carrier (sc_...).
#ifndef VELK_LTE_RX_H
#define VELK_LTE_RX_H

#include "velk/lte/routes.h"

enum { ERF_FIRST_GBG_ROUTE_V3 = 96, ERF_FIRST_GBG_ROUTE_V5 = 512 };

// --- Levels

typedef struct ERfTestCmdRSSI {
  uint8_t duplexMode;
  uint8_t band;
  uint8_t num_freq;
  uint16_t dl_freq[36];
  uint8_t temperatureIndex;
  int16_t gain1;
  int16_t gain2;
} ERfTestCmdRSSI;

typedef struct ERfTestResultRSSI {
  uint8_t num_freq;
  int16_t dl_freq[36] VELK_COUNTED_BY(num_freq);
  int16_t rssi[36] VELK_COUNTED_BY(num_freq);
  uint8_t lna_mode[36] VELK_COUNTED_BY(num_freq);
  int16_t rssi_rxd[36] VELK_COUNTED_BY(num_freq);
  uint8_t lna_mode_rxd[36] VELK_COUNTED_BY(num_freq);
} ERfTestResultRSSI;

// The first index of an array is the carrier.
typedef struct ERfTestCmdRSSI_CaMode {
  uint8_t duplexMode;
  uint8_t ca_comb_tbl_idx;
  uint8_t num_freq;
  int16_t dl_freq[2][15];
  uint8_t temperatureIndex;
  int16_t gain1[2];
  int16_t gain2[2];
} ERfTestCmdRSSI_CaMode;

typedef struct ERfTestResultRSSI_CaMode {
  uint8_t num_freq;
  int16_t dl_freq[2][15] VELK_COUNTED_BY(num_freq);
  int16_t rssi[2][15] VELK_COUNTED_BY(num_freq);
  uint8_t lna_mode[2][15] VELK_COUNTED_BY(num_freq);
  int16_t rssi_rxd[2][15] VELK_COUNTED_BY(num_freq);
  uint8_t lna_mode_rxd[2][15] VELK_COUNTED_BY(num_freq);
} ERfTestResultRSSI_CaMode;

typedef struct ERfTestCmdRSSIV2 {
  uint8_t is_partialon;
  uint8_t num_freq;
  uint8_t temperatureIndex;
  uint8_t powermode;
  uint8_t partial_on_path;
  uint8_t ant_sel;
  uint16_t band;
  uint16_t dl_freq[15];
  uint16_t routeidx;
  int16_t gain0[2];
  int16_t gain1[2];
} ERfTestCmdRSSIV2;

typedef struct ERfTestResultRSSIV2CnfPdu {
  uint8_t num_freq;
  uint16_t dl_freq[15];
  int16_t rssi_path0[2][15];
  uint8_t lna_mode_path0[2];
  int16_t rssi_path1[2][15];
  uint8_t lna_mode_path1[2];
} ERfTestResultRSSIV2CnfPdu;

typedef struct ERfFrequency {
  uint16_t in_100khz;
} ERfFrequency;

typedef struct ERfTestCmd_StartRssiV3_ReqParam_T {
  int32_t powermode;
  ERfFrequency dl_freq[5];
  uint8_t is_partialon;
  uint8_t num_freq;
  uint8_t temperatureIndex;
  uint8_t partialon_path;
  uint8_t ant_sel;
  uint16_t band;
  uint16_t routeidx;
  union {
    struct {
      uint8_t elna_bypass[2][2];
      int16_t rf_gain[2][2];
      int16_t digital_gain[2][2];
    } gbg_rxinput;
    struct {
      uint8_t elna_bypass[2];
      int16_t rf_gain[2];
      int16_t digital_gain[2];
    } sc_rxinput;
  } rssi_start_input;
} ERfTestCmd_StartRssiV3_ReqParam_T;

typedef struct ERfTestCmd_StartRssiV3_CnfPdu_T {
  uint8_t num_freq;
  uint16_t dl_freq[5];
  union {
    struct {
      int16_t rssi[5][2][2];  // the first index is the frequency
      uint8_t lna_mode[2][2];
    } gbg_rxoutput;
    struct {
      int16_t rssi[5][2];
      uint8_t lna_mode[2];
    } sc_rxoutput;
  } StartRssi_output;
} ERfTestCmd_StartRssiV3_CnfPdu_T;

VELK_API VELK_RESULT VELK_ERf_Rssi(const ERfTestCmdRSSI* cmd, uint32_t ms_timeout,
                                   ERfTestResultRSSI* result);
VELK_API VELK_RESULT VELK_ERf_Rssi_r(int handle, const ERfTestCmdRSSI* cmd, uint32_t ms_timeout,
                                     ERfTestResultRSSI* result);
VELK_API VELK_RESULT VELK_ERf_Rssi_CaMode(const ERfTestCmdRSSI_CaMode* cmd, uint32_t ms_timeout,
                                          ERfTestResultRSSI_CaMode* result);
VELK_API VELK_RESULT VELK_ERf_Rssi_CaMode_r(int handle, const ERfTestCmdRSSI_CaMode* cmd,
                                            uint32_t ms_timeout, ERfTestResultRSSI_CaMode* result);
VELK_API VELK_RESULT VELK_ERf_Rssi_V2(uint32_t ms_timeout, const ERfTestCmdRSSIV2* cmd,
                                      ERfTestResultRSSIV2CnfPdu* result);
VELK_API VELK_RESULT VELK_ERf_Rssi_V2_r(int handle, uint32_t ms_timeout,
                                        const ERfTestCmdRSSIV2* cmd,
                                        ERfTestResultRSSIV2CnfPdu* result);
VELK_API VELK_RESULT VELK_ERf_StartRssiV3(uint32_t ms_timeout,
                                          const ERfTestCmd_StartRssiV3_ReqParam_T* req,
                                          ERfTestCmd_StartRssiV3_CnfPdu_T* result);
VELK_API VELK_RESULT VELK_ERf_StartRssiV3_r(int handle, uint32_t ms_timeout,
                                            const ERfTestCmd_StartRssiV3_ReqParam_T* req,
                                            ERfTestCmd_StartRssiV3_CnfPdu_T* result);

// --- Gains

typedef struct ERfLnaSetting {
  uint8_t elna_bypass[2];
  uint8_t lna_mode[2];
} ERfLnaSetting;

typedef union ERfRxGainInput {
  ERfLnaSetting gbg_rxinput;
  ERfLnaSetting sc_rxinput;
} ERfRxGainInput;

typedef struct ERfGainByGainOutput {
  int16_t rf_gain[2][2];
  int16_t digital_gain[2][2];
} ERfGainByGainOutput;

typedef struct ERfSingleCarrierOutput {
  int16_t rf_gain[2];
  int16_t digital_gain[2];
} ERfSingleCarrierOutput;

typedef struct ERfTestCmd_GetRxGainInfoV3_ReqParam_T {
  int32_t powermode;
  uint8_t ant_sel;
  uint16_t routeidx;
  uint8_t is_partialon;
  ERfRxGainInput rxgaininfo_input;
} ERfTestCmd_GetRxGainInfoV3_ReqParam_T;

typedef struct ERfTestCmd_GetRxGainInfoV3_CnfPdu_T {
  int16_t dl_power;
  union {
    ERfGainByGainOutput gbg_rxoutput;
    ERfSingleCarrierOutput sc_rxoutput;
  } rxgaininfo_output;
} ERfTestCmd_GetRxGainInfoV3_CnfPdu_T;

typedef struct ERfTestCmd_GetRxGainInfoV5_ReqParam {
  int32_t powermode;
  uint8_t is_partialon;
  uint8_t elna_type[2];
  uint16_t routeidx;
  ERfRxGainInput rxgaininfo_input;
} ERfTestCmd_GetRxGainInfoV5_ReqParam;

// Each form has its own place. The other one is 0.
typedef struct ERfTestCmd_GetRxGainInfoV5_CnfPdu {
  int16_t dl_power;
  struct {
    ERfSingleCarrierOutput sc_rxoutput;
    ERfGainByGainOutput gbg_rxoutput;
  } rxgaininfo_output;
} ERfTestCmd_GetRxGainInfoV5_CnfPdu;

VELK_API VELK_RESULT VELK_ERf_GetRxGainInfoV3(uint32_t ms_timeout,
                                              const ERfTestCmd_GetRxGainInfoV3_ReqParam_T* req,
                                              ERfTestCmd_GetRxGainInfoV3_CnfPdu_T* result);
VELK_API VELK_RESULT VELK_ERf_GetRxGainInfoV3_r(int handle, uint32_t ms_timeout,
                                                const ERfTestCmd_GetRxGainInfoV3_ReqParam_T* req,
                                                ERfTestCmd_GetRxGainInfoV3_CnfPdu_T* result);
VELK_API VELK_RESULT VELK_ERf_GetRxGainInfoV5(uint32_t ms_timeout,
                                              const ERfTestCmd_GetRxGainInfoV5_ReqParam* req,
                                              ERfTestCmd_GetRxGainInfoV5_CnfPdu* result);
VELK_API VELK_RESULT VELK_ERf_GetRxGainInfoV5_r(int handle, uint32_t ms_timeout,
                                                const ERfTestCmd_GetRxGainInfoV5_ReqParam* req,
                                                ERfTestCmd_GetRxGainInfoV5_CnfPdu* result);

// --- Continuous reception. With is_forcedmode the caller names the route, else the target finds
// it.

typedef struct ERfTestCmdContRx {
  uint8_t duplexMode;
  uint8_t band;
  uint16_t dl_freq;
  uint8_t bandwidth;
  int16_t gain1;
  int16_t gain2;
} ERfTestCmdContRx;

// The index of an array is the carrier.
typedef struct ERfTestCmdContRx_CaMode {
  uint8_t duplexMode;
  uint8_t ca_comb_tbl_idx;
  uint16_t dl_freq[2];
  uint8_t bandwidth[2];
  int16_t gain1[2];
  int16_t gain2[2];
} ERfTestCmdContRx_CaMode;

typedef struct ERfTestCmdContRxV2 {
  uint8_t is_forcedmode;
  union {
    struct {
      uint16_t routeidx;
      uint8_t is_partialon;
      uint8_t partial_on_path;
      uint16_t rx_freq;
      uint16_t rx_band;
      uint32_t rx_bw VELK_LOW_BYTES;
    } forcemode;
    struct {
      uint8_t rx_cc_num;
      uint16_t rx_freq[4];
      uint16_t rx_band[4];
      uint32_t rx_bw[4] VELK_LOW_BYTES;
    } normalmode;
  } contrx_param;
} ERfTestCmdContRxV2;

typedef union ERfContRxInput {
  struct {
    uint8_t elna_bypass[2][2];
    int16_t rf_gain[2][2];
  } gbg_rxinput;
  struct {
    uint8_t elna_bypass[2];
    int16_t rf_gain[2];
  } sc_rxinput;
} ERfContRxInput;

typedef struct ERfTestCmd_StartContRxV3_ReqParam_T {
  uint8_t is_forcedmode;
  union {
    struct {
      int32_t powermode;
      uint16_t routeidx;
      uint8_t is_partialon;
      uint8_t partialon_path;
      ERfContRxInput cont_rx_input;
      ERfFrequency rx_freq;
      uint16_t rx_band;
      int32_t rx_bw;
    } forcedmode;
    struct {
      int32_t powermode;
      uint8_t rx_cc_num;
      ERfFrequency rx_freq[2];
      uint16_t rx_band[2];
      int32_t rx_bw[2];
    } normalmode;
  } contrx_param;
} ERfTestCmd_StartContRxV3_ReqParam_T;

typedef struct ERfContRxForcedModeV5 {
  int32_t rx_powermode VELK_LOW_BYTES;
  uint16_t routeidx;
  uint8_t is_partialon;
  uint8_t partialon_path;
  ERfContRxInput cont_rx_input;
  ERfFrequency rx_freq;
  uint16_t rx_band;
  int32_t rx_bw VELK_LOW_BYTES;
} ERfContRxForcedModeV5;

typedef struct ERfTestCmd_StartContRxV5_ReqParam {
  uint8_t is_forcedmode;
  union {
    ERfContRxForcedModeV5 forcedmode;
    struct {
      int32_t rx_powermode VELK_LOW_BYTES;
      ERfTestCmd_GetTxRxRouteInfoV5_ReqParam cont_rx_param;
    } normalmode;
  } contrx_param;
} ERfTestCmd_StartContRxV5_ReqParam;

typedef struct ERfTestCmd_StartContRxV5_Cnf {
  uint8_t get_status;  // the target's; the library doesn't judge it
} ERfTestCmd_StartContRxV5_Cnf;

VELK_API VELK_RESULT VELK_ERf_ContRx(const ERfTestCmdContRx* cmd, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_ContRx_r(int handle, const ERfTestCmdContRx* cmd,
                                       uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_ContRx_CaMode(const ERfTestCmdContRx_CaMode* cmd,
                                            uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_ContRx_CaMode_r(int handle, const ERfTestCmdContRx_CaMode* cmd,
                                              uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_ContRx_V2(uint32_t ms_timeout, const ERfTestCmdContRxV2* cmd);
VELK_API VELK_RESULT VELK_ERf_ContRx_V2_r(int handle, uint32_t ms_timeout,
                                          const ERfTestCmdContRxV2* cmd);
VELK_API VELK_RESULT VELK_ERf_StartContRxV3(uint32_t ms_timeout,
                                            const ERfTestCmd_StartContRxV3_ReqParam_T* req);
VELK_API VELK_RESULT VELK_ERf_StartContRxV3_r(int handle, uint32_t ms_timeout,
                                              const ERfTestCmd_StartContRxV3_ReqParam_T* req);
VELK_API VELK_RESULT VELK_ERf_StartContRxV5(uint32_t ms_timeout,
                                            const ERfTestCmd_StartContRxV5_ReqParam* req,
                                            ERfTestCmd_StartContRxV5_Cnf* cnf);
VELK_API VELK_RESULT VELK_ERf_StartContRxV5_r(int handle, uint32_t ms_timeout,
                                              const ERfTestCmd_StartContRxV5_ReqParam* req,
                                              ERfTestCmd_StartContRxV5_Cnf* cnf);

// --- Antennas and amplifiers

typedef struct ERfTestAntSel {
  uint8_t rxAntSel;
} ERfTestAntSel;

typedef struct ERfTestCmdTasCfg {
  uint8_t tas_idx;  // the state of the switch between transmit antennas
} ERfTestCmdTasCfg;

typedef struct ERfTestCmdSetRxCommonCfg {
  uint8_t rf_band;
  uint8_t vco_lna_port_cfg_index;
  uint8_t is_lna_low_power_mode;
} ERfTestCmdSetRxCommonCfg;

typedef struct ERFTestCmd_DefaultRxAntMask_ReqParam {
  uint8_t rxAntMask;
} ERFTestCmd_DefaultRxAntMask_ReqParam;

typedef struct ERFTestCmd_DefaultCnfParam {
  uint32_t result;  // the target's; the library doesn't judge it
} ERFTestCmd_DefaultCnfParam;

VELK_API VELK_RESULT VELK_ERf_SetRxAntenna(uint32_t ms_timeout, const ERfTestAntSel* selection);
VELK_API VELK_RESULT VELK_ERf_SetRxAntenna_r(int handle, uint32_t ms_timeout,
                                             const ERfTestAntSel* selection);
VELK_API VELK_RESULT VELK_ERf_ForceTasSwitch(uint32_t ms_timeout, const ERfTestCmdTasCfg* cfg);
VELK_API VELK_RESULT VELK_ERf_ForceTasSwitch_r(int handle, uint32_t ms_timeout,
                                               const ERfTestCmdTasCfg* cfg);
VELK_API VELK_RESULT VELK_ERf_SetLnaSrx(const ERfTestCmdSetRxCommonCfg* cfg, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetLnaSrx_r(int handle, const ERfTestCmdSetRxCommonCfg* cfg,
                                          uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetRxDefaultAntMask_r(int handle, uint32_t ms_timeout,
                                                    ERFTestCmd_DefaultRxAntMask_ReqParam* req,
                                                    ERFTestCmd_DefaultCnfParam* cnf);

#endif
