// Tests of the NR radio with millimetre waves (FR2). A spacing of subcarriers (scs) is one of
// NRfScs.
#ifndef VELK_NR_FR2_H
#define VELK_NR_FR2_H

#include "velk/nr/rx.h"
#include "velk/nr/tx.h"

// --- Transmission and reception

typedef struct NRfFr2PuschTx {
  uint8_t reserved1[60];
  uint32_t scs;
  uint8_t reserved2[300];
} NRfFr2PuschTx;

typedef struct NL1TST_FR2_StartPuschTx_ReqParam_2 {
  uint8_t puschOpMode;
  union {
    NRfFr2PuschTx normalPuschTxReq;  // NRF_PUSCH_NORMAL
    NRfFr2PuschTx forcePuschTxReq;   // NRF_PUSCH_FORCE
  } puschTxInput;
} NL1TST_FR2_StartPuschTx_ReqParam_2;

typedef struct NRfTestCmd_FR2_StartMixRxCaV8 {
  uint8_t startMixRxOpMode;  // 7 in a list asks for the sensitivity
  union {
    struct {
      uint8_t reserved[560];
    } normalRsrpRsrqCmd;  // mode 0
    struct {
      uint8_t reserved1[336];
      uint32_t scs;
      uint8_t reserved2[220];
    } forceRsrpRsrqCmd;  // 1
  } mixRxInput;
} NRfTestCmd_FR2_StartMixRxCaV8;

// `status` gets that of layer 1. Unless it is 0 the result is VELK_FAILED.
VELK_API VELK_RESULT VELK_NRf_FR2_TxPusch_2_V8_r(int handle, uint32_t ms_timeout,
                                                 const NL1TST_FR2_StartPuschTx_ReqParam_2* req,
                                                 uint32_t* status);
VELK_API VELK_RESULT VELK_NRf_FR2_StartMixRx_V8_r(int handle, uint32_t ms_timeout,
                                                  const NRfTestCmd_FR2_StartMixRxCaV8* req,
                                                  uint32_t* status);

// --- Antenna heads and their beams

typedef struct NL1TST_FR2_AwvTraining_ReqParam {
  uint8_t reserved1[16];
  uint32_t scs;
  uint8_t reserved2[16];
} NL1TST_FR2_AwvTraining_ReqParam;

typedef struct NL1TST_FR2_AwvTraining_CnfParam {
  uint8_t result;        // 0 when the training failed
  uint8_t reserved[43];  // head and bank and beam book
} NL1TST_FR2_AwvTraining_CnfParam;

typedef struct NL1TST_FR2_HeadCheck_ReqParam {
  uint16_t head;
} NL1TST_FR2_HeadCheck_ReqParam;

typedef struct NL1TST_FR2_HeadCheck_CnfParam {
  uint8_t result;
} NL1TST_FR2_HeadCheck_CnfParam;

typedef struct NL1TST_FR2_GetChipTemperature_ReqParam {
  uint32_t head_idx;
} NL1TST_FR2_GetChipTemperature_ReqParam;

// An error flag, the head, a bitmap of its sensors, and what they read.
typedef struct NL1TST_FR2_GetChipTemperature_CnfParam {
  uint8_t reserved[104];
} NL1TST_FR2_GetChipTemperature_CnfParam;

typedef struct NL1TST_FR2_TxBeamIdxConvert_ReqParam {
  uint8_t reserved[8];
} NL1TST_FR2_TxBeamIdxConvert_ReqParam;

typedef struct NL1TST_FR2_TxBeamIdxConvert_CnfParam {
  int32_t result;
  int32_t beam_idx;
} NL1TST_FR2_TxBeamIdxConvert_CnfParam;

// Of the antennas in modules (AIM).
typedef struct NL1TST_FR2_AIMInfo_CnfParam {
  uint8_t reserved[4];  // the result of a check and the number of modules
  uint32_t version[10];
} NL1TST_FR2_AIMInfo_CnfParam;

// Trains the antennas' weight vectors. `cnf` is also filled when that fails.
VELK_API VELK_RESULT VELK_NRf_FR2_AwvTraining_V8_r(int handle, uint32_t ms_timeout,
                                                   const NL1TST_FR2_AwvTraining_ReqParam* req,
                                                   NL1TST_FR2_AwvTraining_CnfParam* cnf);
// These leave it to the caller to judge what `cnf` says.
VELK_API VELK_RESULT VELK_NRf_FR2_HeadCheck_V8_r(int handle, uint32_t ms_timeout,
                                                 const NL1TST_FR2_HeadCheck_ReqParam* req,
                                                 NL1TST_FR2_HeadCheck_CnfParam* cnf);
VELK_API VELK_RESULT VELK_NRf_FR2_GetChipTemperature_V8_r(
    int handle, uint32_t ms_timeout, const NL1TST_FR2_GetChipTemperature_ReqParam* req,
    NL1TST_FR2_GetChipTemperature_CnfParam* cnf);
VELK_API VELK_RESULT VELK_NRf_FR2_Convert_tx_beam_r(int handle, uint32_t ms_timeout,
                                                    const NL1TST_FR2_TxBeamIdxConvert_ReqParam* req,
                                                    NL1TST_FR2_TxBeamIdxConvert_CnfParam* cnf);
VELK_API VELK_RESULT VELK_NRf_FR2_QueryAIMInfo_V8_r(int handle, uint32_t ms_timeout,
                                                    NL1TST_FR2_AIMInfo_CnfParam* cnf);

// --- Bands and chips

typedef struct NL1TST_FR2_SupportedInfo_T {
  uint16_t band;
} NL1TST_FR2_SupportedInfo_T;

typedef struct NL1TST_FR2_RfInfo_T {
  uint16_t head_idx;
  uint16_t bank_idx;
  uint32_t chip_id[2];
} NL1TST_FR2_RfInfo_T;

typedef struct NL1TST_FR2_IfInfo_T {
  uint32_t chip_id[2];
} NL1TST_FR2_IfInfo_T;

typedef struct NRfTestCmd_FR2_RfInfo {
  uint16_t band_count;
  uint16_t rf_info_count;
  uint16_t if_info_count;
  NL1TST_FR2_SupportedInfo_T supported_info[16] VELK_COUNTED_BY(band_count);
  NL1TST_FR2_RfInfo_T rf_info[16] VELK_COUNTED_BY(rf_info_count);
  NL1TST_FR2_IfInfo_T if_info[1] VELK_COUNTED_BY(if_info_count);
} NRfTestCmd_FR2_RfInfo;

typedef struct NRfTestCmd_QueryIfFrequency_ReqParam {
  uint16_t band;
  uint16_t direction;
  uint32_t frequency;
  uint32_t bandwidth;
} NRfTestCmd_QueryIfFrequency_ReqParam;

typedef struct NRfTestCmd_QueryIfFrequency_CnfParam {
  uint32_t ifFrequency;
} NRfTestCmd_QueryIfFrequency_CnfParam;

// VELK_FAILED when a count is above its array. The counts and the entries that fit are filled then.
VELK_API VELK_RESULT VELK_NRf_FR2_GetRfInfo_V8_r(int handle, uint32_t ms_timeout,
                                                 NRfTestCmd_FR2_RfInfo* info);
// The intermediate frequency of a carrier.
VELK_API VELK_RESULT VELK_NRf_QueryAifFrequency_r(int handle, uint32_t ms_timeout,
                                                  const NRfTestCmd_QueryIfFrequency_ReqParam* req,
                                                  NRfTestCmd_QueryIfFrequency_CnfParam* cnf);

// --- Lists of steps

typedef enum NRfFr2StepType VELK_ENUM {
  NRF_FR2_STEP_MIX_RX = 34,
  NRF_FR2_STEP_TX_CFG_UPDATE = 66,  // doesn't report
  NRF_FR2_STEP_PUSCH_TX = 80,
} NRfFr2StepType;

typedef struct NL1TST_FR2_SFFT_ReqParam {
  int32_t step_count;
} NL1TST_FR2_SFFT_ReqParam;

typedef struct NL1TST_FR2_TX_CFG_UPDATE_ReqParam {
  uint8_t reserved[564];  // all the room that a step has
} NL1TST_FR2_TX_CFG_UPDATE_ReqParam;

typedef struct NL1TST_FR2_SFFT_ReqPdu {
  NRfFr2StepType type;
  union {
    NL1TST_FR2_StartPuschTx_ReqParam_2 fr2PuschTxReq;
    NRfTestCmd_FR2_StartMixRxCaV8 fr2MixRxReq;
    NL1TST_FR2_TX_CFG_UPDATE_ReqParam fr2TXcfgupdateReq;
  } param;
} NL1TST_FR2_SFFT_ReqPdu;

typedef struct NL1TST_FR2_FftCal_CnfParam {
  NRfTestResult_GetMixRxReportV7 report;
  int32_t freq_error[2];
  int32_t snr[2];
  int32_t sensitivity[2];
} NL1TST_FR2_FftCal_CnfParam;

typedef struct NL1TST_FR2_SFFT_CnfPdu {
  uint32_t test_result;
  union {
    NRfTestResult_CommonStatus Fr2PuschTxCnf;
    NRfTestResult_CommonStatus Fr2MixRxCnf;  // of a reception whose test_result isn't 1
    NRfTestResult_GetMixRxReportV7 Fr2MixRxRptCnf;
    NL1TST_FR2_FftCal_CnfParam Fr2SensQCnf;  // of one in mode 7
  } param;
} NL1TST_FR2_SFFT_CnfPdu;

typedef struct NL1TST_FR2_Listmode_Timing {
  uint32_t freq_tuning_time_ms;
  uint32_t tx_measure_time_ms;
} NL1TST_FR2_Listmode_Timing;

// `steps` are req->step_count NL1TST_FR2_SFFT_ReqPdu. VELK_FAILED unless the target has just as
// many reports as are expected, for which `reports` must have room.
VELK_API VELK_RESULT VELK_NRf_FR2_SFFT_List_mode_r(int handle, uint32_t ms_timeout,
                                                   const NL1TST_FR2_SFFT_ReqParam* req,
                                                   const void* steps, uint32_t expected_reports,
                                                   NL1TST_FR2_SFFT_CnfPdu* reports);
VELK_API VELK_RESULT VELK_NRf_FR2_SFFT_List_Mode_Set_timing_r(
    int handle, uint32_t ms_timeout, const NL1TST_FR2_Listmode_Timing* timing);

#endif
