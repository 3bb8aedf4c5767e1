// Tests that the radios share.
#pragma once

#include "messages/modem/link.h"
#include "messages/modem/rf_mmrf_blocks.h"
#include "messages/modem/rf_mmrf_lists.h"
#include "messages/modem/rf_mmrf_queries.h"
#include "velk/rf_mmrf.h"

namespace modem {

struct FT_MMRF_TEST_REQ {
  FT_H header;
  uint32_t type;
  union {
    MMRfTestResultGetAfcSetting setAfcSetting;
    MMRfTestResultGetAfcSettingV2 setAfcSettingV2;
    MMRfTestResultGetAfcSettingV3 setAfcSettingV3;
    MMRfTestCmdSetCoTmsData setCoTmsData;
    MMRfTestCmdSetCoTmsDataV3 setCoTmsDataV3;
    MMRfTestCmdHeaterControl heaterControl;
    MMTST_RAT_E rat;
    MMRfTestCmd_En_SartTxCwToneV7 en_startTxCwTone;
    MMRfTestCmd_En_GetRxGainInfoV7 en_getRxGainInfo;
    MMRfTestCmd_En_RssiV7 en_cwRssi;
    MMRfTestCmd_En_RssiV8 en_cwRssiV8;
    MMRfTestCmd_En_SartCwContRxV7 en_startCwContRx;

    // From V7 on these go by names.
    MMRfTestCmd_En_TrxRouteCalculatorV7 en_trxRouteCalculatorV7;
    MMRfTestCmd_EN_SetTRxSettingV7 en_setTRxSettingV7;
    MMRfTestCmd_EnGetTrxSetting_V8_ReqParam en_getTrxSettingV7;
    MMRfTestCmd_EN_StartFHCV7 en_startFHCV7;
    // The others need only room, and this is the largest.
    MMRfTestCmd_EnQueryEtCandidateSetV8_ReqParam en_queryEtCandidateSetV8;
  } param;
};
static_assert(offsetof(FT_MMRF_TEST_REQ, param) == 12);

// Only the trace shows it, and what its values mean is the target's affair.
enum MMTST_GET_RX_GAIN_INFO_STATUS_E : int32_t {};

// Callers get it in one record with the data after the answer.
struct MMRfTestResult_En_GetRxGainInfoV7 {
  uint32_t rx_struct_type;
  MMTST_GET_RX_GAIN_INFO_STATUS_E get_status;
};
static_assert(sizeof(MMRfTestResult_En_GetRxGainInfoV7) == 8);

struct FT_MMRF_TEST_CNF {
  FT_H header;
  uint32_t type;
  uint32_t result;  // 1 when the target did it, 2 when it doesn't know the command
  union {
    MMRfTestResultGetAfcSetting getAfcSetting;
    MMRfTestResultGetAfcSettingV2 getAfcSettingV2;
    MMRfTestResultGetAfcSettingV3 getAfcSettingV3;
    MMRfTestResultAfcAacCal afcAacCal;
    MMRfTestResultXtalTmsCalibrated xtalTmsCalibrated;
    MMRfTestResultGetCoTmsData getCoTmsData;
    MMRfTestResultGetCoTmsDataV3 getCoTmsDataV3;
    int16_t en_TxPdValue;
    MMRfTestResult_En_GetRxGainInfoV7 en_rxGainInfo;

    // From V7 on: those that go by names, and the largest.
    MMRfTestCmd_En_TrxRouteCalculatorCnf en_trxRouteCalculatorV7;
    MMRfTestCmd_EnQueryTrxHwSetting_CnfParam en_queryTRxHwSettingV7;
    MMRfTestResult_EN_StartFHCV7 en_startFHCV7;
    MMRfTestCmd_EnFhcAnchorCal_CnfParam en_fhcAnchorCal;
  } param;
};
static_assert(offsetof(FT_MMRF_TEST_CNF, param) == 16);

// Data after the answers.
using MMRfTestCmd_EnCwRssi_CnfPeerBuf = MMRfTestResult_En_RssiV7;
struct MMRfTestCmd_EnGetRxGainInfo_CnfPeerBuf {
  int16_t dl_power;
  MMRfRxGains output;
};
static_assert(sizeof(MMRfTestCmd_EnGetRxGainInfo_CnfPeerBuf) == 22);

}  // namespace modem
