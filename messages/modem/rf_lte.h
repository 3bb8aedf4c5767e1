// Tests of the LTE radio.
#pragma once

#include "messages/modem/link.h"
#include "velk/rf_lte.h"

namespace modem {

struct FT_ERF_TEST_REQ {
  FT_H header;
  uint32_t type;
  union {
    ERfTestCmdPuschTx puschTxParam;
    ERfTestCmdPucchTx pucchTxParam;
    ERfTestCmdPrachTx prachTxParam;
    ERfTestCmdSrsTx srsTxParam;
    ERfTestCmdMixRx mixRxParam;
    ERfTestCmdMixRx_CaMode mixRxParamCaMode;
    ERfTestCmdAfcSingleToneTx afcSingleToneTxParam;
    ERfTestCmdTpcSingleToneTx tpcSingleToneTxParam;
    ERfTestCmdSetTpcPaGain tpcPaGainSetting;
    ERfTestCmdRSSI rssiRxParam;
    ERfTestCmdRSSI_CaMode rssiRxParamCaMode;
    uint8_t rxAntSel;
    uint8_t tpcSettingBandIndex;
    uint8_t rxRSSITableBandIndex;
  } param;
};
static_assert(offsetof(FT_ERF_TEST_REQ, param) == 12);

// Results without a parameter of their own stand at the beginning of "param" too.
struct FT_ERF_TEST_CNF {
  FT_H header;
  uint32_t type;
  union {
    uint32_t result;  // 1 when the target did it
    struct {
      uint32_t result;
      uint8_t l1cStatus;  // 0 when all went well
    } generalResult;
  } param;
};
static_assert(offsetof(FT_ERF_TEST_CNF, param) == 12);

// Results that travel as they are, by the names that targets have for them.
struct ERfTestResultPowerDetector {
  int16_t value;
};
using ERfTestResultRfTemperatureInfo = VELK_Rf_TemperatureInfo_T;
using ERfEtPathDelayCheckResult = ERfTestCmdEtPathDelayCheckResult;
using ERfTestResultGetEtRfCapabilityV5 = ERfTestResultGetEtRfCapability;
using ERfTestResultGetMimoBandInfoCnf = ERfTestCmd_GetMimoBandInfo_CnfParam;

// Begins the data after an answer about capabilities. Both tables stand behind it.
struct ERfTestResultRfCapability {
  uint32_t rfId;
  uint32_t capability_item_offset;
  uint32_t calibration_item_offset;
};

// What older targets send in place of ERfTestCmdGetSetTpcSetting.
struct ERfTestCmdGetSetTpcSetting_Bc {
  uint8_t paControlLevel;
  int16_t hysteresisStart0;  // in units of 32
  int16_t hysteresisEnd0;
  int16_t hysteresisStart1;
  int16_t hysteresisEnd1;
  uint8_t paMode[8];
  int16_t pRf[8];
  uint16_t paGain[8];
  uint8_t dc2dcLevel[8];
  uint16_t vBiasDac[8];
  uint8_t vm0[8];
  uint8_t vm1[8];
  uint16_t ulFrequency[21];
  int16_t paGainHigh[8][21];
  int16_t paGainMiddle[8][21];
  int16_t paGainLow[8][21];
  int16_t couplerLossHigh;
  int16_t couplerLossMiddle;
  int16_t couplerLossLow;
  int16_t powerDetectorHigh[21];  // at room temperature
  int16_t powerDetectorMiddle[21];
  int16_t powerDetectorLow[21];
};
static_assert(sizeof(ERfTestCmdGetSetTpcSetting_Bc) == 1272);

}  // namespace modem
