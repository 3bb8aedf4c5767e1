// Tests of the NR radio.
#pragma once

#include "messages/modem/link.h"
#include "velk/rf_nr.h"

namespace modem {

struct NRfTestCmdDefaultAntMaskReqParam {
  uint8_t rxAntMask;
};

struct NL1TSTCmd_Ds_Endc_Trx_ReqParam {
  uint8_t reserved[236];
};

struct FT_NRF_TEST_REQ {
  FT_H header;
  uint32_t type;
  union {
    NRfTestCmd_StartPuschTxCaV7 startPuschTx;
    NRfTestCmd_StartPuschMultiClusterTxCa_ReqParam startPuschMcTx;
    NRfTestCmd_GetDlFreqV7 getDlFreq;
    NRfTestCmd_TRX_Updt_ReqParam trxUpdt;
    NRfTestCmd_StartMixRxCaV7 startMixRx;
    NRfTestCmdDefaultAntMaskReqParam defaultAntMask;
    NRfTestCmdSensitivityQueryReqParam sensitivity;
    NRfTestCmd_SensitivityQueryEx_ReqParam sensitivityEx;
    NL1TSTCmd_DumpSnrJudgement_ReqParam dumpSnr;
    NRfTestCmdGetTxPowerOffsetAdjustmentReq getTxPowerOffset;
    NRSetTxPowerOffsetAdjustmentReq setTxPowerOffset;
    RfSequencerList list;
    RfTriggeredList triggeredList;
    NL1TSTCmd_Ds_Endc_Trx_ReqParam endcScan;
    NL1TST_FR2_StartPuschTx_ReqParam_2 fr2PuschTx;
    NRfTestCmd_FR2_StartMixRxCaV8 fr2MixRx;
    NL1TST_FR2_AwvTraining_ReqParam awvTraining;
    NL1TST_FR2_HeadCheck_ReqParam headCheck;
    NL1TST_FR2_GetChipTemperature_ReqParam chipTemperature;
    NL1TST_FR2_TxBeamIdxConvert_ReqParam txBeam;
    NRfTestCmd_QueryIfFrequency_ReqParam ifFrequency;
    NL1TST_FR2_SFFT_ReqParam fr2List;
    NL1TST_FR2_Listmode_Timing fr2Timing;
    NL1TST_FR2_WriteProfile_ReqParam writeProfile;
    NL1TST_FR2_GetRfSelfCalResult_ReqParam getSelfCalResult;
    NL1TST_FR2_SetRfSelfCalResult_ReqParam setSelfCalResult;
  } param;
};
static_assert(offsetof(FT_NRF_TEST_REQ, param) == 12);

struct NRfTestResult_GetDLFreqV7 {
  NRfTestResult_CommonStatus status;
  uint16_t band;
  uint32_t dlFreq;
};
static_assert(offsetof(NRfTestResult_GetDLFreqV7, dlFreq) == 20);

struct NRfTestCmd_DefaultResult {
  uint32_t result;  // 0 when all went well
};

// The pairs follow the message.
struct NRfTestResult_GetTxRouteCnfV7 {
  uint32_t count;
};

struct NL1TST_FR2_List {
  uint16_t entry_count;
  uint16_t mem_offset;  // in the data after the message
};

struct NL1TST_FR2_GetRfInfo_CnfParam {
  NL1TST_FR2_List supported_info;
  NL1TST_FR2_List rf_info;
  NL1TST_FR2_List if_info;
};

struct NL1TSTCmd_Ds_Endc_Rssi_Rpt_CnfParam {
  uint8_t reserved[74];
};

// All other results stand at the beginning of "param" too.
struct FT_NRF_TEST_CNF {
  FT_H header;
  uint32_t type;
  uint32_t result;  // 1 when the target did it and 2 when it doesn't know the command
  union {
    NRfTestResult_CommonStatus status;
    NRfTestResult_GetDLFreqV7 getDlFreq;
  } param;
};
static_assert(offsetof(FT_NRF_TEST_CNF, param) == 16);

// Begins the data after an answer about capabilities. The items run from their offset to the end.
struct NRfTestResultRfCapability {
  uint32_t rfId;
  uint32_t calibration_item_offset;
};

// Callers' records by the names that targets have for them.
using NRfTestCmdSensitivityCnfPdu = RfIqDump;
using NL1TST_SEQUENCER_CMD_LINE_REQ_PARAM_T = RfSequencerList;
using NL1TSTCmd_RxtriggerListMode_V9_ReqParam = RfTriggeredList;

}  // namespace modem
