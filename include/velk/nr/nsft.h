// The final test without signalling (NSFT) of the NR radio below 6 GHz. On each frequency of each
// band, the target transmits at some powers on the TX routes and measures on the RX routes.
#ifndef VELK_NR_NSFT_H
#define VELK_NR_NSFT_H

#include "velk/types.h"

typedef struct NRfTestCmd_Nsft_List_RxTx_scheduling_Setting {
  uint16_t dlSyncTime;
  uint8_t freqSwitchTime;
  uint16_t txStepWidth;
  uint8_t routeSwitchTime;
  uint16_t reserved1;
} NRfTestCmd_Nsft_List_RxTx_scheduling_Setting;

typedef struct NRfNsftPowerCommand {
  uint8_t pwrStepNum;
  int16_t pwrStepTxPower[8];
  uint16_t pwrStepVRB_Start[8];
  uint16_t pwrStepVRB_Len[8];
  uint32_t mcsMode[8];
} NRfNsftPowerCommand;

typedef struct NRfTestCmd_Nsft_List_RxTx_Freq {
  uint16_t txRouteNum;
  uint16_t txRouteIdx[8];
  uint16_t rxRouteNum;
  uint16_t rxRouteIdx[8];
  uint16_t rxStepNum;
  uint16_t rxStepWidth[5];
  struct {
    uint32_t ulFreq;
    uint32_t dlFreq;
    uint32_t ulBandwidth;
    uint32_t txScs;  // one of NRfScs
    NRfNsftPowerCommand specifyTxPwrCmd;
  } rxTxFreqParam;
} NRfTestCmd_Nsft_List_RxTx_Freq;

typedef struct NRfNsftBand {
  uint8_t bandNo;
  uint8_t freqNum;  // 0 to 8
  NRfTestCmd_Nsft_List_RxTx_Freq freqParam[8];
} NRfNsftBand;

typedef struct NL1TSTCmd_Nsft_RxTx_List_Cmd {
  uint8_t opMode;
  uint8_t phyCellId;
  NRfTestCmd_Nsft_List_RxTx_scheduling_Setting schdlSetting;
  uint8_t mprEnable;
  uint8_t closeLoopDisable;
  uint8_t bandNum;  // 0 to 8
  uint8_t reserved;
  NRfNsftBand bandParam[8];
} NL1TSTCmd_Nsft_RxTx_List_Cmd;
typedef NL1TSTCmd_Nsft_RxTx_List_Cmd NRfTestCmd_Nsft_StartNsftTxRxList_ReqPdu;

typedef struct NRfNsftStepReport {
  uint16_t reserved[4];
} NRfNsftStepReport;

typedef struct NRfNsftRouteReport {
  uint16_t routeIdx;
  uint8_t rxStepNum;
  NRfNsftStepReport rxStep[5];
} NRfNsftRouteReport;

typedef struct NRfTestCmd_NSFT_List_Rx_Freq_Rpt {
  uint32_t freq;
  uint8_t rxRouteNum;
  NRfNsftRouteReport rxRoute[8];
} NRfTestCmd_NSFT_List_Rx_Freq_Rpt;

typedef struct NRfTestCmd_NSFT_List_Rx_Band_Rpt {
  uint16_t bandNo;
  uint8_t freqNum;
  NRfTestCmd_NSFT_List_Rx_Freq_Rpt freqReport[8];
} NRfTestCmd_NSFT_List_Rx_Band_Rpt;

typedef struct NRfTestCmd_Nsft_StartNsftTxRxList_CnfPdu {
  uint8_t bandNum;  // 0 after a list that only transmits
  NRfTestCmd_NSFT_List_Rx_Band_Rpt bandReport[8] VELK_COUNTED_BY(bandNum);
} NRfTestCmd_Nsft_StartNsftTxRxList_CnfPdu;

// The reports of further bands stay as they were.
VELK_API VELK_RESULT VELK_NRf_Start_TrxNsftV7_r(int handle,
                                                const NRfTestCmd_Nsft_StartNsftTxRxList_ReqPdu* req,
                                                uint32_t ms_timeout,
                                                NRfTestCmd_Nsft_StartNsftTxRxList_CnfPdu* cnf);

// --- What the target adds to a route's power in these tests

typedef struct NRfTestCmdGetTxPowerOffsetAdjustmentReq {
  uint16_t routeNo;
} NRfTestCmdGetTxPowerOffsetAdjustmentReq;

typedef struct NRfTestCmdGetTxPowerOffsetAdjustmentCnf {
  uint16_t RouteNo;
  int16_t powerOffset;
} NRfTestCmdGetTxPowerOffsetAdjustmentCnf;

typedef struct NRSetTxPowerOffsetAdjustmentReq {
  uint16_t routeNo;
  int16_t powerOffset;
  uint8_t updateToNvram;
} NRSetTxPowerOffsetAdjustmentReq;
typedef NRSetTxPowerOffsetAdjustmentReq NRfTestCmdSetTxPowerOffsetAdjustmentReq;

VELK_API VELK_RESULT VELK_NRf_GetNsftTxPowerOffset_r(
    int handle, uint32_t ms_timeout, const NRfTestCmdGetTxPowerOffsetAdjustmentReq* req,
    NRfTestCmdGetTxPowerOffsetAdjustmentCnf* cnf);
VELK_API VELK_RESULT VELK_NRf_SetNsftTxPowerOffset_r(
    int handle, uint32_t ms_timeout, const NRfTestCmdSetTxPowerOffsetAdjustmentReq* req);

#endif
