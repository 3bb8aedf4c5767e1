// Mixed reception of the LTE radio: it measures a cell's levels and counts its blocks, perhaps
// while it transmits. One function starts that, and gives VELK_FAILED also when layer 1 reports an
// error; another fetches the report.
#ifndef VELK_LTE_MIXED_RX_H
#define VELK_LTE_MIXED_RX_H

#include "velk/types.h"

typedef struct ERfTestCmdMixRx {
  uint8_t mode;
  uint8_t measCnt;
  uint8_t measBandwidth;
  int16_t afcdac;
  uint16_t dlFrequency;
  uint8_t band;
  uint8_t duplexMode;
  uint8_t tddConfig;
  uint8_t tddSfConfig;
  uint8_t bandwidth;
  uint8_t rxPath0Enbl;
  uint8_t rxPath1Enbl;
  uint16_t ulFrequency;
  int16_t txPowerValue;
  uint8_t vrbStart;
  uint8_t vrbLength;
  uint8_t mcsMode;
} ERfTestCmdMixRx;

typedef struct ERfTestCmdMixRx_CaMode {
  uint8_t mode;
  uint8_t measCnt[2];
  uint8_t measBandwidth[2];
  int16_t afcdac;
  uint16_t dlFrequency[2];
  uint8_t band[2];
  uint8_t duplexMode;
  uint8_t tddConfig[2];
  uint8_t tddSfConfig[2];
  uint8_t bandwidth;
  uint8_t rxPath0Enbl;
  uint8_t rxPath1Enbl;
  uint16_t ulFrequency;
  int16_t txPowerValue;
  uint8_t vrbStart;
  uint8_t vrbLength;
  uint8_t mcsMode;
} ERfTestCmdMixRx_CaMode;

typedef struct ERfTestCmdGetMixRxRpt {
  uint8_t measRptCnt;
  int16_t rssiPath0[10];
  int16_t rssiPath1[10];
  int16_t rsrpPath0[10];
  int16_t rsrpPath1[10];
  int16_t rsrqPath0[10];
  int16_t rsrqPath1[10];
  uint32_t crcOK_cnt;
  uint32_t crcNG_cnt;
} ERfTestCmdGetMixRxRpt;

typedef struct ERfTestCmdGetMixRxRpt_CaMode {
  uint8_t reserved[260];
} ERfTestCmdGetMixRxRpt_CaMode;

VELK_API VELK_RESULT VELK_ERf_StartMixRx(const ERfTestCmdMixRx* cmd, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_StartMixRx_r(int handle, const ERfTestCmdMixRx* cmd,
                                           uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_GetMixRxReport(uint32_t ms_timeout, ERfTestCmdGetMixRxRpt* result);
VELK_API VELK_RESULT VELK_ERf_GetMixRxReport_r(int handle, uint32_t ms_timeout,
                                               ERfTestCmdGetMixRxRpt* result);
VELK_API VELK_RESULT VELK_ERf_StartMixRx_CaMode(const ERfTestCmdMixRx_CaMode* cmd,
                                                uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_StartMixRx_CaMode_r(int handle, const ERfTestCmdMixRx_CaMode* cmd,
                                                  uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_GetMixRxReport_CaMode(uint32_t ms_timeout,
                                                    ERfTestCmdGetMixRxRpt_CaMode* result);
VELK_API VELK_RESULT VELK_ERf_GetMixRxReport_CaMode_r(int handle, uint32_t ms_timeout,
                                                      ERfTestCmdGetMixRxRpt_CaMode* result);
VELK_API VELK_RESULT VELK_ERf_ResetCounter(uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_ResetCounter_r(int handle, uint32_t ms_timeout);

// --- Second and third generation

typedef struct ERfMixRxCarrier {
  uint8_t measCnt;
  uint8_t measBandwidth;
  uint16_t dlFrequency;
  uint8_t band;
  uint8_t duplexMode;
  uint8_t tddConfig;
  uint8_t tddSfConfig;
  uint8_t bandwidth;
  uint8_t reserved1[5] VELK_UNUSED;
  uint8_t hasUl;  // without an uplink the members below aren't sent
  uint16_t ulFrequency;
  uint16_t txPowerValue;
  uint8_t vrbStart;
  uint8_t vrbLength;
  uint8_t mcsMode;
  uint8_t reserved2[3] VELK_UNUSED;
} ERfMixRxCarrier;

typedef struct ERfMixRxNormalModeV2 {
  uint8_t mode;
  uint16_t afcdac;
  uint8_t rxPath0Enbl;
  uint8_t rxPath1Enbl;
  uint8_t numOfDlCC;  // 0 to 4
  uint8_t numOfUlCC;
  ERfMixRxCarrier mix_rx_dl_ul_ca_normal_mode_param[4] VELK_COUNTED_BY(numOfDlCC);
} ERfMixRxNormalModeV2;

typedef struct ERfMixRxForceMode {
  uint8_t mode;
  uint8_t measCnt;
  uint8_t measBandwidth;
  uint16_t dlFrequency;
  uint8_t band;
  uint8_t duplexMode;
  uint8_t tddConfig;
  uint8_t tddSfConfig;
  uint8_t bandwidth;
  uint8_t rxPath0Enbl;
  uint8_t rxPath1Enbl;
  uint8_t rxRoute;
  uint16_t routePathSel;
} ERfMixRxForceMode;

typedef struct ERfTestCmdMixRx_CaMode_V2 {
  uint8_t opMode;
  union {
    ERfMixRxNormalModeV2 mix_rx_dl_ul_ca_normal_mode;  // opMode 0
    ERfMixRxForceMode mix_rx_force_mode;               // any other
  } reqParam;
} ERfTestCmdMixRx_CaMode_V2;

typedef struct ERfMixRxNormalModeV3 {
  uint8_t mode;
  uint8_t rxPath0Enbl;
  uint8_t rxPath1Enbl;
  uint8_t numOfDlCC;  // 0 to 4
  uint8_t numOfUlCC;
  ERfMixRxCarrier mix_rx_dl_ul_ca_normal_mode_param[4] VELK_COUNTED_BY(numOfDlCC);
} ERfMixRxNormalModeV3;

typedef struct ERfMixRxTxForceModeV3 {
  uint8_t measCnt;
  uint8_t measBandwidth;
  uint16_t dlFrequency;
  uint8_t band;
  uint8_t duplexMode;
  uint8_t tddConfig;
  uint8_t tddSfConfig;
  uint8_t bandwidth;
  uint8_t rxPath0Enbl;
  uint8_t rxPath1Enbl;
  uint16_t rxRoute;
  uint16_t routePathSel;
  uint16_t lpmHpmConf;
  uint8_t hasUl;
  uint16_t ulFrequency;
  uint16_t txPowerValue;
  uint8_t vrbStart;
  uint8_t vrbLength;
  uint8_t mcsMode;
  uint16_t txRoute;
} ERfMixRxTxForceModeV3;

typedef struct ERfTestCmdMixRx_CaMode_V3 {
  uint8_t opMode;
  union {
    ERfMixRxNormalModeV3 mix_rx_dl_ul_ca_normal_mode;  // opMode 0
    ERfMixRxTxForceModeV3 mix_rx_tx_force_mode;        // 2
    ERfMixRxForceMode mix_rx_force_mode;               // any other
  } reqParam;
} ERfTestCmdMixRx_CaMode_V3;

typedef struct ERfTestCmdGetMixRxRpt_CaMode_V2 {
  uint8_t reserved[516];
} ERfTestCmdGetMixRxRpt_CaMode_V2;

VELK_API VELK_RESULT VELK_ERf_StartMixRx_CaMode_V2(uint32_t ms_timeout,
                                                   const ERfTestCmdMixRx_CaMode_V2* cmd);
VELK_API VELK_RESULT VELK_ERf_StartMixRx_CaMode_V2_r(int handle, uint32_t ms_timeout,
                                                     const ERfTestCmdMixRx_CaMode_V2* cmd);
VELK_API VELK_RESULT VELK_ERf_GetMixRxReport_CaMode_V2(uint32_t ms_timeout,
                                                       ERfTestCmdGetMixRxRpt_CaMode_V2* result);
VELK_API VELK_RESULT VELK_ERf_GetMixRxReport_CaMode_V2_r(int handle, uint32_t ms_timeout,
                                                         ERfTestCmdGetMixRxRpt_CaMode_V2* result);
VELK_API VELK_RESULT VELK_ERf_StartMixRx_CaMode_V3(uint32_t ms_timeout,
                                                   ERfTestCmdMixRx_CaMode_V3* cmd);
VELK_API VELK_RESULT VELK_ERf_StartMixRx_CaMode_V3_r(int handle, uint32_t ms_timeout,
                                                     ERfTestCmdMixRx_CaMode_V3* cmd);
VELK_API VELK_RESULT VELK_ERf_GetMixRxReport_CaMode_V3(uint32_t ms_timeout,
                                                       ERfTestCmdGetMixRxRpt_CaMode_V2* result);
VELK_API VELK_RESULT VELK_ERf_GetMixRxReport_CaMode_V3_r(int handle, uint32_t ms_timeout,
                                                         ERfTestCmdGetMixRxRpt_CaMode_V2* result);

// --- Fifth generation

typedef struct ERfMixRxCarrierV5 {
  uint8_t measCnt;
  uint16_t dlFrequency;
  uint8_t band;
  uint8_t duplexMode;
  uint8_t tddConfig;
  uint8_t tddSfConfig;
  uint8_t dlBandwidth;
  uint16_t ulFrequency;
  int16_t txPowerValue;
  uint8_t vrbStart;
  uint8_t vrbLength;
  uint8_t mcsMode;
} ERfMixRxCarrierV5;

typedef struct ERfMixRxNormalModeV5 {
  uint8_t mode;
  uint8_t rxLayer;
  ERfMixRxCarrierV5 mix_rx_dl_ul_ca_normal_mode_param;
} ERfMixRxNormalModeV5;

typedef struct ERfMixRxTxForceModeV5 {
  uint8_t mode;
  uint8_t measCnt;
  uint16_t dlFrequency;
  uint8_t band;
  uint8_t duplexMode;
  uint8_t tddConfig;
  uint8_t tddSfConfig;
  uint8_t dlBandwidth;
  uint16_t rxRoute;
  uint8_t lpmHpmConfig;
  uint16_t ulFrequency;
  int16_t txPowerValue;
  uint8_t vrbStart;
  uint8_t vrbLength;
  uint8_t mcsMode;
  uint16_t txRoute;
} ERfMixRxTxForceModeV5;

typedef struct ERFTestCmd_StartMixRxCaV5_ReqParam {
  uint8_t opMode;
  union {
    ERfMixRxNormalModeV5 mix_rx_dl_ul_ca_normal_mode;  // opMode 0
    ERfMixRxTxForceModeV5 mix_rx_tx_force_mode;        // any other
  } reqParam;
} ERFTestCmd_StartMixRxCaV5_ReqParam;

typedef struct ERfTestResultGetMixRxRpt_CaMode_V5 {
  uint8_t reserved[252];
} ERfTestResultGetMixRxRpt_CaMode_V5;

VELK_API VELK_RESULT VELK_ERf_StartMixRx_CaMode_V5(uint32_t ms_timeout,
                                                   const ERFTestCmd_StartMixRxCaV5_ReqParam* req);
VELK_API VELK_RESULT VELK_ERf_StartMixRx_CaMode_V5_r(int handle, uint32_t ms_timeout,
                                                     const ERFTestCmd_StartMixRxCaV5_ReqParam* req);
VELK_API VELK_RESULT VELK_ERf_GetMixRxReport_CaMode_V5(uint32_t ms_timeout,
                                                       ERfTestResultGetMixRxRpt_CaMode_V5* result);
VELK_API VELK_RESULT VELK_ERf_GetMixRxReport_CaMode_V5_r(
    int handle, uint32_t ms_timeout, ERfTestResultGetMixRxRpt_CaMode_V5* result);

// --- Seventh generation

typedef struct Mix_Rx_Ca_Normal_Mode_ParamV7 {
  uint8_t rxLayer;
  uint16_t dlFrequency;
  uint8_t band;
  uint8_t duplexMode;
  uint8_t tddConfig;
  uint8_t tddSfConfig;
  uint8_t dlBandwidth;
  uint16_t cellId;
  bool hasUl;
  uint16_t ulFrequency;
  int16_t txPowerValue;
  uint8_t vrbStart;
  uint8_t vrbLength;
  uint8_t mcsMode;
} Mix_Rx_Ca_Normal_Mode_ParamV7;

typedef struct ERfTestCmdStartMixRxNormalCaV7 {
  uint8_t mode;
  uint8_t CCNum;
  uint8_t measCnt;
  Mix_Rx_Ca_Normal_Mode_ParamV7 MixRxParam[5];
} ERfTestCmdStartMixRxNormalCaV7;
typedef ERfTestCmdStartMixRxNormalCaV7 ERfTestCmd_StartMixRxNormalCaV7_ReqParam;

typedef struct ERfTestCmdSetRxCfg {
  uint8_t chg_bitmap;
  uint8_t rxPath0Enbl;
  uint8_t rxPath1Enbl;
  uint16_t rxRoute;
} ERfTestCmdSetRxCfg;
typedef ERfTestCmdSetRxCfg ERfTestCmd_SetRxCfg_ReqParam;

VELK_API VELK_RESULT VELK_ERf_StartMixRxNormalCA_V7_r(
    int handle, uint32_t ms_timeout, const ERfTestCmd_StartMixRxNormalCaV7_ReqParam* req);
// Changes a reception that is running.
VELK_API VELK_RESULT VELK_ERf_TrxCfgUpdateRxCfg_r(int handle, uint32_t ms_timeout,
                                                  const ERfTestCmd_SetRxCfg_ReqParam* req);

#endif
