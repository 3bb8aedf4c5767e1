// Tests of the LTE radio.
#pragma once

#include "messages/modem/link.h"
#include "messages/modem/rf_lte_results.h"
#include "velk/rf_lte.h"

namespace modem {

// --- Requests in which targets have a byte for what callers have as an enumeration

struct ERfTpcSingleToneTxV2 {
  uint16_t band;
  uint16_t txRoute;
  uint16_t tx_path_sel_bitmap;
  uint8_t cc_num;
  uint16_t ulFrequency[2];
  int32_t ulFrequencyOffset;
  uint16_t afcdac;
  uint8_t tx_bw[2];
  uint8_t pga_mode;
  uint16_t txPowerValue;
  uint8_t afcDataType;
};

struct ERfContRxV2 {
  uint8_t is_forcedmode;
  union {
    struct {
      uint16_t routeidx;
      uint8_t is_partialon;
      uint8_t partial_on_path;
      uint16_t rx_freq;
      uint16_t rx_band;
      uint8_t rx_bw;
    } forcemode;
    struct {
      uint8_t rx_cc_num;
      uint16_t rx_freq[4];
      uint16_t rx_band[4];
      uint8_t rx_bw[4];
    } normalmode;
  } contrx_param;
};

struct ERfCarriers {
  uint8_t rx_cc_num;
  uint16_t rx_freq[4];
  uint16_t rx_band[4];
  uint8_t rx_bw[4];
  uint8_t tx_cc_num;
  uint16_t tx_freq[2];
  uint16_t tx_band[2];
  uint8_t tx_bw[2];
};

struct ERfCarriersV5 {
  uint8_t rx_cc_num;
  uint16_t rx_freq[4];
  uint16_t rx_band[4];
  uint8_t rx_bw[4];
  uint8_t rx_mimo_layer[4];
  uint8_t tx_cc_num;
  uint16_t tx_freq[3];
  uint16_t tx_band[3];
  uint8_t tx_bw[3];
};

struct ERfContRxV5 {
  uint8_t is_forcedmode;
  union {
    ERfContRxForcedModeV5 forcedmode;
    struct {
      int32_t rx_powermode;
      ERfCarriersV5 cont_rx_param;
    } normalmode;
  } contrx_param;
};

// --- Requests that tell what is in the data after them

struct ERfTestCmdSetRxTxSettingReqParam_T {
  uint16_t update_to_nvram;
  ERfTestParamDynamicEntryElm rx_type1_data;
  ERfTestParamDynamicEntryElm rx_type2_data;
  ERfTestParamDynamicEntryElm tx_type1_data;
};

struct ERfTestCmdStartFhcCaV3 {
  uint8_t control[2];
  ERfFhcV3BandInfo band_info;
  ERfTestParamDynamicEntryElm rx_type1;
  ERfTestParamDynamicEntryElm rx_type2;
  ERfTestParamDynamicEntryElm tx_type1;
  uint16_t tail_word;
};
static_assert(sizeof(ERfTestCmdStartFhcCaV3) == 114);
static_assert(offsetof(ERfTestCmdStartFhcCaV3, rx_type1) == 100);

struct FT_ERF_TEST_REQ {
  FT_H header;
  uint32_t type;
  union {
    // Transmission
    ERfTestCmdPuschTx puschTxParam;
    ERfTestCmdPucchTx pucchTxParam;
    ERfTestCmdPrachTx prachTxParam;
    ERfTestCmdSrsTx srsTxParam;
    ERfTestCmdAfcSingleToneTx afcSingleToneTxParam;
    ERfTestCmdTpcSingleToneTx tpcSingleToneTxParam;
    ERfTestCmdSetTpcPaGain tpcPaGainSetting;
    ERfTestCmdAfcSingleToneTxV2 afcSingleToneTxParamV2;
    ERfTpcSingleToneTxV2 tpcSingleToneTxParamV2;
    ERfTestCmdPuschTxV2 puschTxParamV2;
    ERfTestCmdPucchTxV2 pucchTxParamV2;
    ERfTestCmdPrachTxV2 prachTxParamV2;
    ERfTestCmdSrsTxV2 srsTxParamV2;
    ERfTestCmd_FhcAfcTxCal_ReqParam fhcAfcTxCal;
    ERfTestCmd_StartPuschTxCaV5_ReqParam puschTxParamV5;
    ERfTestCmd_StartSrsTxCaV5_ReqParam srsTxParamV5;
    ERfTestCmdTxCfgUpdt set_txc_cfg;

    // Reception
    ERfTestCmdMixRx mixRxParam;
    ERfTestCmdMixRx_CaMode mixRxParamCaMode;
    ERfTestCmdMixRx_CaMode_V2 startMixRxParamV2;
    ERfTestCmdMixRx_CaMode_V3 startMixRxParamV3;
    ERFTestCmd_StartMixRxCaV5_ReqParam startMixRxParamV5;
    ERfTestCmdRSSI rssiRxParam;
    ERfTestCmdRSSI_CaMode rssiRxParamCaMode;
    ERfTestCmdRSSIV2 rssiRxV2Param;
    ERfTestCmd_StartRssiV3_ReqParam_T startRssiV3;
    ERfTestCmd_GetRxGainInfoV3_ReqParam_T getRxGainInfoV3;
    ERfTestCmd_GetRxGainInfoV5_ReqParam getRxGainInfoV5;
    ERfTestCmdContRx contRxParam;
    ERfTestCmdContRx_CaMode contRxParamCaMode;
    ERfContRxV2 contRxParamV2;
    ERfTestCmd_StartContRxV3_ReqParam_T startContRxV3;
    ERfContRxV5 startContRxV5;
    ERfCarriers getTxRxRouteInfo;
    ERfCarriersV5 getTxRxRouteInfoV5;
    ERfTestCmdTasCfg tas_cfg;
    ERfTestCmdSetRxCommonCfg setRxCommonParam;
    uint8_t rxAntSel;

    // Settings
    uint8_t tpcSettingBandIndex;
    uint8_t rxRSSITableBandIndex;
    uint8_t routeIndex;
    uint8_t rssiTableType;
    uint16_t rf_band_idx;
    uint16_t measure_count;
    uint16_t tool_usage;
    struct {
      uint8_t ubin_activate;
    } ubinModeSetup;
    ERfCoTmsData coTmsData;
    ERfNVRAMInfoReq nvramInfo;
    ERfTestCmdGetRxTxSettingReqParam_T getRxTxSettingParam;
    ERfTestCmdSetRxTxSettingReqParam_T setRxTxSettingParam;
    ERfTestCmdSetTxPowerOffsetAdjustmentReq setTxPowerOffset;
    ERfTestCmdGetTxPowerOffsetAdjustmentReq getTxPowerOffset;
    struct {
      uint16_t rf_band_idx;
      uint16_t power_level_num;
      uint16_t code_word_num;
    } setMipiCwParam;
    ERfTestCmdGetPaMipiDataReq getPaMipiDataReq;
    ERfTestCmdGetPaMipiDataReq setPaMipiDataReq;
    ERfEtModeSetting etModeSetting;
    ERfTestCmdEtPathDelayStartSetting etPathDelayStartSetting;
    struct {
      uint16_t route_num;
    } setEtPaParamReqV5;

    // Those that travel as they are
    ERfTestCmd_StartSfftPuschTxV7_ReqParam sfftPuschTx;
    ERfTestCmdStartMixRxNormalCaV7 mixRxNormalCa;
    ERfTestCmdSetRxCfg setRxCfg;
    ERFTestCmd_DefaultRxAntMask_ReqParam defaultRxAntMask;
    ERfTestCmdSensitivityQueryReqParam sensitivity;
    ERfTestCmd_SensitivityQueryEx_ReqParam sensitivityEx;
    ERfTestCmd_DumpSnrJudgement_ReqParam dumpSnr;
    ERfTestCmdGetRxTxSettingV3ReqParam_T getRxTxSettingV3;
    ERFTestCmd_SetHLTempDc2dc_ReqParam setDc2dc;
    ERFTestCmd_GetHLTempDc2dc_ReqParam getDc2dc;
    ERfTestCmdStartFhcCaV3 fhcV3;
    ERfTestCmd_NsftRouteSwitchTime_ReqParam routeSwitchTime;
    RfSequencerList list;
    RfTriggeredList triggeredList;
  } param;
};
static_assert(offsetof(FT_ERF_TEST_REQ, param) == 12);

// Results that travel as they are stand at the beginning of "param" too. The large ones are no
// members: they would take the room of the data after every other answer.
struct FT_ERF_TEST_CNF {
  FT_H header;
  uint32_t type;
  union {
    uint32_t result;  // 1 when the target did it
    ERfTestCmdGeneralResult generalResult;
    struct {
      uint32_t result;
      uint8_t l1cStatus;
      uint8_t withParam;  // whether data follow
    } nsftResult;
    struct {
      uint32_t result;
      uint32_t rssiTableType;
    } caPathlossResult;
    struct {
      int32_t result;  // 0 when it failed
      uint8_t get_status;
    } getTxRxRouteInfoParam;
    ERfTestResultGetRxTxSettingCnfParam_T getTxRxSettingResult;
    struct {
      uint32_t result;
      uint16_t set_status;
      uint16_t rx_type1_result_count;
      uint16_t rx_type2_result_count;
      uint16_t tx_type1_result_count;
      uint8_t rx_type1_result[65];
      uint8_t rx_type2_result[5];
      uint8_t tx_type1_result[32];
    } setTxRxSettingResult, setTxRxSettingV3Result;
    ERfTestResultTempAuxAdc tempAuxAdc;

    // These have something else in the place of `result`.
    ERfTestCmdGetMixRxRpt mixRxRpt;
    ERfTestCmd_FhcAfcTxCal_CnfParam fhcAfcTxCal;
    ERfTestCmdGetTxPowerOffsetAdjustmentCnf txPowerOffsetResult;
    struct {
      int32_t get_status;  // 1 when there are gains
    } getRxGainInfoV3Result;
    struct {
      uint8_t ok;
      uint32_t sum;
    } rfTemperature;
    struct {
      uint8_t status;
      uint8_t lid_count;
    } nvramInfo;
    struct {
      uint8_t status;
      uint16_t power_level_num;
      uint16_t code_word_num;
    } getMipiCwParam;
    struct {
      int8_t isOk;
      uint16_t mipi_config;
      uint16_t feRouteCount;
    } getPaBiasDataResult;
    struct {
      uint32_t status;  // 1 when they are set
    } setEtPaParamResultV5;
  } param;
};
static_assert(offsetof(FT_ERF_TEST_CNF, param) == 12);

// --- Callers' records by the names that targets have for them

using ERfTestResultRfTemperatureInfo = VELK_Rf_TemperatureInfo_T;
using ERfEtPathDelayCheckResult = ERfTestCmdEtPathDelayCheckResult;
using ERfTestResultGetEtRfCapabilityV5 = ERfTestResultGetEtRfCapability;
using ERfTestResultGetMimoBandInfoCnf = ERfTestCmd_GetMimoBandInfo_CnfParam;
using ERfCARSSIBandGainTable = ERfRSSIBandGainTable_Ex;
using ERfTestCmdSensitivityCnfPdu = RfIqDump;
using ERfTestCmdSetTxCfg = ERfTestCmdTxCfgUpdt;
using ERfTestCmdStartMixRxCaV5 = ERFTestCmd_StartMixRxCaV5_ReqParam;
using EL1TST_SEQUENCER_CMD_LINE_REQ_PARAM_T = RfSequencerList;
using ERfTestCmd_RxtriggerListMode_V9_ReqParam = RfTriggeredList;

}  // namespace modem
