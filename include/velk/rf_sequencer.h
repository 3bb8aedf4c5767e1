// The sequencers of the LTE and the NR radio, which run a timed list of test commands.
//
// The caller packs a list into one block: a request unit for each step, then the steps' parameters.
// The report is such a block too: a confirm unit for each step, then their results. Offsets count
// bytes from the beginning of the block. Both pass through the library as they are.
#ifndef VELK_RF_SEQUENCER_H
#define VELK_RF_SEQUENCER_H

#include "velk/rf_en.h"

typedef struct RfSequencerList {
  uint16_t op_mode;
  uint16_t cmdline_req_cnt;  // the request units
} RfSequencerList;
typedef RfSequencerList EL1TST_SEQUENCER_CMD_LINE_REQ_PARAM_T;
typedef RfSequencerList NL1TST_SEQUENCER_CMD_LINE_REQ_PARAM_T;

typedef struct RfSequencerReport {
  uint16_t cmdline_rpt_cnt;  // the confirm units
} RfSequencerReport;
typedef RfSequencerReport EL1TST_SEQUENCER_CMD_LINE_CNF_PARAM_T;
typedef RfSequencerReport NL1TST_SEQUENCER_CMD_LINE_CNF_PARAM_T;

typedef struct RfSequencerRequestUnit {
  uint16_t Type;  // ERfStepType or NRfStepType
  uint16_t Time;
  uint16_t ParamMemOffset;
  uint16_t PduMemOffset;
} RfSequencerRequestUnit;
typedef RfSequencerRequestUnit EL1TST_SEQUENCER_CMD_LINE_REQ_PDU_UNIT_T;
typedef RfSequencerRequestUnit NL1TST_SEQUENCER_CMD_LINE_REQ_PDU_UNIT_T;

typedef struct RfSequencerConfirmUnit {
  uint16_t Index;
  uint16_t Result;
  uint16_t ParamMemOffset;
  uint16_t PduMemOffset;
} RfSequencerConfirmUnit;
typedef RfSequencerConfirmUnit EL1TST_SEQUENCER_CMD_LINE_CNF_PDU_UNIT_T;
typedef RfSequencerConfirmUnit NL1TST_SEQUENCER_CMD_LINE_CNF_PDU_UNIT_T;

// A list that begins when the target receives a signal.
typedef struct RfTriggeredList {
  MMRfTestCmd_EnRxTrigger_ReqParam rx_trigger_cmd;
  RfSequencerList cmdline_list_mode_cmd;
  uint8_t reserved[2];
} RfTriggeredList;
typedef RfTriggeredList ERfTestCmd_RxtriggerListMode_V9_ReqParam;
typedef RfTriggeredList NL1TSTCmd_RxtriggerListMode_V9_ReqParam;

// --- LTE

// With the parameters and the result that a step has.
typedef enum ERfStepType VELK_ENUM {
  ERF_STEP_MIX_RX = 99,                 // ERFTestCmd_StartMixRxCaV5_ReqParam
  ERF_STEP_MIX_RX_REPORT = 100,         // gives ERfTestResultGetMixRxRpt_CaMode_V5
  ERF_STEP_PUSCH_TX = 101,              // ERfTestCmd_StartPuschTxCaV5_ReqParam; a 32-bit status
  ERF_STEP_TX_CFG_UPDATE = 126,         // ERfTestCmdTxCfgUpdt
  ERF_STEP_RX_CFG_UPDATE = 136,         // ERfTestCmd_SetRxCfg_ReqParam
  ERF_STEP_SFFT_PUSCH_TX = 145,         // ERfTestCmd_StartSfftPuschTxV7_ReqParam; a 32-bit status
  ERF_STEP_SENSITIVITY = 146,           // as VELK_ERf_StartSensRxEx_V7_r
  ERF_STEP_CHANGE_FREQUENCY = 149,      // a bitmap of 32 bits
  ERF_STEP_SENSITIVITY_V4 = 150,        // the records below
  ERF_STEP_FETCH_TX_INDICATOR = 155,    // the records below
  ERF_STEP_RX_TRIGGER = 0x10E,          // MMRfTestCmd_EnRxTrigger_ReqParam and _CnfParam
  ERF_STEP_FORCE_TAS = 0x8082,          // MMRfTestCmdForceTasStateV7; a 16-bit index
  ERF_STEP_RX_TRIGGER_REPORT = 0x810E,  // gives MMRfTestCmd_EnRxTrigger_CnfParam
} ERfStepType;

typedef struct ERfTestCmd_SensitivityQueryV4_ReqParam {
  uint8_t reserved[48];
} ERfTestCmd_SensitivityQueryV4_ReqParam;

typedef struct ERfTestCmd_SensitivityQueryV4_CnfParam {
  uint8_t reserved[44];
} ERfTestCmd_SensitivityQueryV4_CnfParam;

typedef struct ERfTestCmd_FetchTxIndicator_ReqParam {
  uint8_t reserved[4];
} ERfTestCmd_FetchTxIndicator_ReqParam;

typedef struct ERfTestCmd_FetchTxIndicator_CnfParam {
  uint8_t reserved[20];
} ERfTestCmd_FetchTxIndicator_CnfParam;

// Runs a list. VELK_FAILED when the target reports another number of steps, or more bytes than
// there is room for; `cnf` is filled then, and `cnf_pdu` is not.
VELK_API VELK_RESULT VELK_ERf_SfftListModeStart_V8_r(
    int handle, uint32_t ms_timeout, const EL1TST_SEQUENCER_CMD_LINE_REQ_PARAM_T* req,
    const void* req_pdu, int req_pdu_len, EL1TST_SEQUENCER_CMD_LINE_CNF_PARAM_T* cnf, void* cnf_pdu,
    int cnf_pdu_len);
// Hands a list over that waits for a signal. VELK_FAILED when the window for it didn't open.
VELK_API VELK_RESULT VELK_ERf_RxTriggerSfftListModeStart_r(
    int handle, uint32_t ms_timeout, const ERfTestCmd_RxtriggerListMode_V9_ReqParam* req,
    const void* req_pdu, int req_pdu_len, MMRfTestCmd_EnRxTrigger_CnfParam* cnf);
// Fetches the report of such a list. The types of its steps are only for the trace.
VELK_API VELK_RESULT VELK_ERf_SfftListModeReportQuery_V9_r(
    int handle, uint32_t ms_timeout, uint16_t* step_types, uint32_t step_count,
    EL1TST_SEQUENCER_CMD_LINE_CNF_PARAM_T* cnf, void* cnf_pdu, int cnf_pdu_len);

// --- NR, in the same way

typedef enum NRfStepType VELK_ENUM {
  NRF_STEP_PUSCH_TX = 3,                // NRfTestCmd_StartPuschTxCaV7; NRfTestResult_CommonStatus
  NRF_STEP_SENSITIVITY = 43,            // as VELK_NRf_StartSensRxEx_V7_r
  NRF_STEP_CHANGE_FREQUENCY = 87,       // a bitmap of 32 bits
  NRF_STEP_TRX_UPDATE = 89,             // NL1TSTCmd_TRX_UPDT_V8_ReqParam
  NRF_STEP_MIX_RX = 92,                 // NRfTestCmd_StartMixRxCaV7; a 32-bit status and the report
  NRF_STEP_SENSITIVITY_V9 = 95,         // the records below
  NRF_STEP_FETCH_TX_INDICATOR = 98,     // the records below
  NRF_STEP_RX_TRIGGER = 0x10E,          // MMRfTestCmd_EnRxTrigger_ReqParam
  NRF_STEP_FORCE_TAS = 0x8082,          // MMRfTestCmdForceTasStateV7; a 16-bit index
  NRF_STEP_RX_TRIGGER_REPORT = 0x810E,  // gives MMRfTestCmd_EnRxTrigger_CnfParam
} NRfStepType;

typedef struct NL1TSTCmd_TRX_UPDT_V8_ReqParam {
  uint8_t OpMode;
  union {
    struct {
      uint8_t ChangeBit;
      uint8_t TddSlotConfig;
      uint16_t RBStart;
      uint16_t RBLength;
      int16_t TxPower;
      uint16_t TxRoute;
      uint32_t MCS;
    } tx;  // OpMode 0
    struct {
      uint16_t RxRoute;
    } rx;  // any other
  } update;
} NL1TSTCmd_TRX_UPDT_V8_ReqParam;

typedef struct NL1TSTCmd_SensitivityQuery_V9_ReqParam {
  uint8_t reserved1[20];
  uint32_t scs;  // one of NRfScs
  uint8_t reserved2[40];
} NL1TSTCmd_SensitivityQuery_V9_ReqParam;

typedef struct NL1TSTCmd_SensitivityQuery_V9_CnfParam {
  uint8_t reserved[44];
} NL1TSTCmd_SensitivityQuery_V9_CnfParam;

typedef struct NL1TSTCmd_FetchTxIndicator_ReqParam {
  uint8_t reserved[4];
} NL1TSTCmd_FetchTxIndicator_ReqParam;

typedef struct NL1TSTCmd_FetchTxIndicator_CnfParam {
  uint8_t reserved[20];
} NL1TSTCmd_FetchTxIndicator_CnfParam;

VELK_API VELK_RESULT VELK_NRf_Sfft_List_Mode_Start_V8_r(
    int handle, uint32_t ms_timeout, const NL1TST_SEQUENCER_CMD_LINE_REQ_PARAM_T* req,
    const void* req_pdu, int req_pdu_len, NL1TST_SEQUENCER_CMD_LINE_CNF_PARAM_T* cnf, void* cnf_pdu,
    int cnf_pdu_len);
VELK_API VELK_RESULT VELK_NRf_Rx_Trigger_Sfft_List_Mode_Start_r(
    int handle, uint32_t ms_timeout, const NL1TSTCmd_RxtriggerListMode_V9_ReqParam* req,
    const void* req_pdu, int req_pdu_len, MMRfTestCmd_EnRxTrigger_CnfParam* cnf);
VELK_API VELK_RESULT VELK_NRf_Sfft_List_Mode_Report_Query_V9_r(
    int handle, uint32_t ms_timeout, uint16_t* step_types, uint32_t step_count,
    NL1TST_SEQUENCER_CMD_LINE_CNF_PARAM_T* cnf, void* cnf_pdu, int cnf_pdu_len);

#endif
