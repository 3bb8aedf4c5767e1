// Tests and calibration of the LTE radio.
//
// All functions wait for the target, at least as long as VELK_SetAPITimoutValue says. Unless said
// otherwise they give VELK_FAILED when the target refuses, and leave a result as it was when no
// answer comes. Records without members have those that the target's own description tells.
//
// Functions that take no more than a time-out and perhaps a result give VELK_FAILED for every
// failure: a time-out, a cancel and an invalid handle too. What the target leaves out of their
// result is 0, and the result may be null, but for VELK_ERf_GetMIMOBandInfo_V7_r.
#ifndef VELK_RF_LTE_H
#define VELK_RF_LTE_H

#include "velk/rf_types.h"

// --- Transmission

typedef struct ERfTestCmdPuschTx {
  uint8_t band;
  uint8_t duplexMode;
  uint8_t tddConfig;
  uint8_t tddSfConfig;
  uint16_t ulFrequency;
  uint16_t cellId;
  int16_t afcdac;
  uint8_t ulBandwidth;
  uint8_t vrbStart;
  uint8_t vrbLength;
  uint8_t mcsMode;
  int16_t txPowerValue;
  uint8_t networkSelection;
  uint8_t txPwrMode;
  uint8_t txCloseLoopDisbl;
  uint8_t amprEnbl;
  int16_t bbBackoff;
  uint8_t rfGain;
  uint8_t paMode;
  uint8_t paVcc;
  uint8_t vm0;
  uint8_t vm1;
  uint8_t enableCsr;
  uint16_t dlFrequency;
} ERfTestCmdPuschTx;

typedef struct ERfTestCmdPucchTx {
  uint8_t band;
  uint8_t duplexMode;
  uint8_t tddConfig;
  uint8_t tddSfConfig;
  uint16_t ulFrequency;
  uint16_t cellId;
  int16_t afcdac;
  uint8_t ulBandwidth;
  uint8_t format;
  int16_t txPowerValue;
  uint8_t networkSelection;
  uint8_t txCloseLoopDisbl;
  uint8_t amprEnbl;
} ERfTestCmdPucchTx;

typedef struct ERfTestCmdPrachTx {
  uint8_t band;
  uint16_t ulFrequency;
  uint16_t cellId;
  int16_t afcdac;
  uint8_t configIndex;
  int16_t txPowerValue;
  uint8_t networkSelection;
  uint8_t txCloseLoopDisbl;
  uint8_t amprEnbl;
} ERfTestCmdPrachTx;

typedef struct ERfTestCmdSrsTx {
  uint8_t band;
  uint8_t duplexMode;
  uint16_t ulFrequency;
  uint16_t cellId;
  int16_t afcdac;
  uint8_t tddCsSrsBwCfg;
  int16_t txPowerValue;
  uint8_t networkSelection;
  uint8_t txCloseLoopDisbl;
  uint8_t amprEnbl;
} ERfTestCmdSrsTx;

typedef struct ERfTestCmdAfcSingleToneTx {
  uint8_t duplexMode;
  uint8_t band;
  uint16_t ulFrequency;
  uint8_t capid;
  int16_t afcdac;
  uint8_t afcDataType;
  int16_t txPowerValue;
} ERfTestCmdAfcSingleToneTx;

typedef struct ERfTestCmdTpcSingleToneTx {
  uint8_t duplexMode;
  uint8_t band;
  uint16_t ulFrequency;
  uint8_t bandwidth;
  int16_t ulFrequencyOffset;
  int16_t afcdac;
  uint8_t afcDataType;
  int16_t txPowerValue;
  uint8_t txCloseLoopDisbl;
  uint8_t pa_mode;
} ERfTestCmdTpcSingleToneTx;

typedef struct ERfTestCmdSetTpcPaGain {
  uint8_t band;
  int16_t txPaGain[8];
} ERfTestCmdSetTpcPaGain;

VELK_API VELK_RESULT VELK_ERf_TxPusch(const ERfTestCmdPuschTx* cmd, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_TxPusch_r(int handle, const ERfTestCmdPuschTx* cmd,
                                        uint32_t ms_timeout);
// The same with the status of layer 1, which may be null. It is 0 when all went well, and also
// given when the target refuses.
VELK_API VELK_RESULT VELK_ERf_StartTraditionalTxNSFT(const ERfTestCmdPuschTx* cmd,
                                                     uint32_t ms_timeout, uint32_t* l1_status);
VELK_API VELK_RESULT VELK_ERf_StartTraditionalTxNSFT_r(int handle, const ERfTestCmdPuschTx* cmd,
                                                       uint32_t ms_timeout, uint32_t* l1_status);
VELK_API VELK_RESULT VELK_ERf_TxPucch(const ERfTestCmdPucchTx* cmd, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_TxPucch_r(int handle, const ERfTestCmdPucchTx* cmd,
                                        uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_TxPrach(const ERfTestCmdPrachTx* cmd, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_TxPrach_r(int handle, const ERfTestCmdPrachTx* cmd,
                                        uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_TxSrs(const ERfTestCmdSrsTx* cmd, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_TxSrs_r(int handle, const ERfTestCmdSrsTx* cmd, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_AfcSingleToneTx(const ERfTestCmdAfcSingleToneTx* cmd,
                                              uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_AfcSingleToneTx_r(int handle, const ERfTestCmdAfcSingleToneTx* cmd,
                                                uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_ApcSingleToneTx(const ERfTestCmdTpcSingleToneTx* cmd,
                                              uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_ApcSingleToneTx_r(int handle, const ERfTestCmdTpcSingleToneTx* cmd,
                                                uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_UpdateRunTimePaGains(const ERfTestCmdSetTpcPaGain* gains,
                                                   uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_UpdateRunTimePaGains_r(int handle,
                                                     const ERfTestCmdSetTpcPaGain* gains,
                                                     uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_GetPowerDectorValue(uint32_t ms_timeout, int16_t* value);
VELK_API VELK_RESULT VELK_ERf_GetPowerDectorValue_r(int handle, uint32_t ms_timeout,
                                                    int16_t* value);

// --- Reception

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

typedef struct ERfTestAntSel {
  uint8_t rxAntSel;
} ERfTestAntSel;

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

typedef struct ERfTestCmdGetMixRxRpt {
  uint8_t reserved[132];
} ERfTestCmdGetMixRxRpt;

typedef struct ERfTestCmdGetMixRxRpt_CaMode {
  uint8_t reserved[260];
} ERfTestCmdGetMixRxRpt_CaMode;

typedef struct ERfTestCmdGetMixRxRpt_CaMode_V2 {
  uint8_t reserved[516];
} ERfTestCmdGetMixRxRpt_CaMode_V2;

typedef struct ERfTestResultGetMixRxRpt_CaMode_V5 {
  uint8_t reserved[252];
} ERfTestResultGetMixRxRpt_CaMode_V5;

VELK_API VELK_RESULT VELK_ERf_StartMixRx(const ERfTestCmdMixRx* cmd, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_StartMixRx_r(int handle, const ERfTestCmdMixRx* cmd,
                                           uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_StartMixRx_CaMode(const ERfTestCmdMixRx_CaMode* cmd,
                                                uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_StartMixRx_CaMode_r(int handle, const ERfTestCmdMixRx_CaMode* cmd,
                                                  uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_GetMixRxReport(uint32_t ms_timeout, ERfTestCmdGetMixRxRpt* result);
VELK_API VELK_RESULT VELK_ERf_GetMixRxReport_r(int handle, uint32_t ms_timeout,
                                               ERfTestCmdGetMixRxRpt* result);
VELK_API VELK_RESULT VELK_ERf_GetMixRxReport_CaMode(uint32_t ms_timeout,
                                                    ERfTestCmdGetMixRxRpt_CaMode* result);
VELK_API VELK_RESULT VELK_ERf_GetMixRxReport_CaMode_r(int handle, uint32_t ms_timeout,
                                                      ERfTestCmdGetMixRxRpt_CaMode* result);
VELK_API VELK_RESULT VELK_ERf_GetMixRxReport_CaMode_V2(uint32_t ms_timeout,
                                                       ERfTestCmdGetMixRxRpt_CaMode_V2* result);
VELK_API VELK_RESULT VELK_ERf_GetMixRxReport_CaMode_V2_r(int handle, uint32_t ms_timeout,
                                                         ERfTestCmdGetMixRxRpt_CaMode_V2* result);
VELK_API VELK_RESULT VELK_ERf_GetMixRxReport_CaMode_V3(uint32_t ms_timeout,
                                                       ERfTestCmdGetMixRxRpt_CaMode_V2* result);
VELK_API VELK_RESULT VELK_ERf_GetMixRxReport_CaMode_V3_r(int handle, uint32_t ms_timeout,
                                                         ERfTestCmdGetMixRxRpt_CaMode_V2* result);
VELK_API VELK_RESULT VELK_ERf_GetMixRxReport_CaMode_V5(uint32_t ms_timeout,
                                                       ERfTestResultGetMixRxRpt_CaMode_V5* result);
VELK_API VELK_RESULT VELK_ERf_GetMixRxReport_CaMode_V5_r(
    int handle, uint32_t ms_timeout, ERfTestResultGetMixRxRpt_CaMode_V5* result);
VELK_API VELK_RESULT VELK_ERf_SetRxAntenna(uint32_t ms_timeout, const ERfTestAntSel* selection);
VELK_API VELK_RESULT VELK_ERf_SetRxAntenna_r(int handle, uint32_t ms_timeout,
                                             const ERfTestAntSel* selection);
VELK_API VELK_RESULT VELK_ERf_Rssi(const ERfTestCmdRSSI* cmd, uint32_t ms_timeout,
                                   ERfTestResultRSSI* result);
VELK_API VELK_RESULT VELK_ERf_Rssi_r(int handle, const ERfTestCmdRSSI* cmd, uint32_t ms_timeout,
                                     ERfTestResultRSSI* result);
VELK_API VELK_RESULT VELK_ERf_Rssi_CaMode(const ERfTestCmdRSSI_CaMode* cmd, uint32_t ms_timeout,
                                          ERfTestResultRSSI_CaMode* result);
VELK_API VELK_RESULT VELK_ERf_Rssi_CaMode_r(int handle, const ERfTestCmdRSSI_CaMode* cmd,
                                            uint32_t ms_timeout, ERfTestResultRSSI_CaMode* result);

// --- Settings. Those that a band has are asked for by its index, which begins with 1 for the
// transmit power control.

// Tables have a row for each mode of the power amplifier or for each temperature, and a column for
// each frequency.
typedef struct ERfTestCmdGetSetTpcSetting {
  uint8_t paControlLevel;
  uint8_t calRoomTempIdx;
  int16_t hysteresisStart0;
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
  int16_t powerDetectorHigh[8][21];
  int16_t powerDetectorMiddle[8][21];
  int16_t powerDetectorLow[8][21];
} ERfTestCmdGetSetTpcSetting;

typedef struct ERfPathLossOfFrequency {
  int16_t lna_mode[6];
} ERfPathLossOfFrequency;

typedef struct ERfPathLossData {
  ERfPathLossOfFrequency gain_of_dl_freq[15];
} ERfPathLossData;

typedef struct ERfRSSIBandGainTable {
  uint16_t dlMainFrequency[15];
  uint16_t dlDiversityFrequency[15];
  ERfPathLossData pathlossMainData[8];
  ERfPathLossData pathlossDiversityData[8];
} ERfRSSIBandGainTable;

typedef struct ERfFreqAdjustTable {
  uint8_t capid;
  uint16_t afcdac;
  int32_t slopeInv;
} ERfFreqAdjustTable;

typedef struct ERfTadcSetting {
  uint16_t data[8];
} ERfTadcSetting;

typedef struct ERfCoTmsData {
  int32_t C0;
  int32_t C1;
  uint8_t reserved[8];
} ERfCoTmsData;

// Older targets have the power detector's values for the room's temperature only. They go into row
// 3, and the other rows stay as they were.
VELK_API VELK_RESULT VELK_ERf_GetTpcSetting(uint8_t band_index, uint32_t ms_timeout,
                                            ERfTestCmdGetSetTpcSetting* result);
VELK_API VELK_RESULT VELK_ERf_GetTpcSetting_r(int handle, uint8_t band_index, uint32_t ms_timeout,
                                              ERfTestCmdGetSetTpcSetting* result);
VELK_API VELK_RESULT VELK_ERf_SetTpcSetting(uint8_t band_index, ERfTestCmdGetSetTpcSetting* setting,
                                            uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetTpcSetting_r(int handle, uint8_t band_index,
                                              ERfTestCmdGetSetTpcSetting* setting,
                                              uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetPathLossSetting(uint8_t band_index,
                                                 const ERfRSSIBandGainTable* table,
                                                 uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetPathLossSetting_r(int handle, uint8_t band_index,
                                                   const ERfRSSIBandGainTable* table,
                                                   uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_GetAfcSetting(uint32_t ms_timeout, ERfFreqAdjustTable* result);
VELK_API VELK_RESULT VELK_ERf_GetAfcSetting_r(int handle, uint32_t ms_timeout,
                                              ERfFreqAdjustTable* result);
VELK_API VELK_RESULT VELK_ERf_SetAfcSetting(const ERfFreqAdjustTable* table, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetAfcSetting_r(int handle, const ERfFreqAdjustTable* table,
                                              uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_GetTadcSetting(uint32_t ms_timeout, ERfTadcSetting* result);
VELK_API VELK_RESULT VELK_ERf_GetTadcSetting_r(int handle, uint32_t ms_timeout,
                                               ERfTadcSetting* result);
VELK_API VELK_RESULT VELK_ERf_GetTemperatureInfo(uint32_t ms_timeout,
                                                 VELK_Rf_TemperatureInfo_T* result);
VELK_API VELK_RESULT VELK_ERf_GetTemperatureInfo_r(int handle, uint32_t ms_timeout,
                                                   VELK_Rf_TemperatureInfo_T* result);
VELK_API VELK_RESULT VELK_ERf_GetCoTmsData(uint32_t ms_timeout, ERfCoTmsData* result);
VELK_API VELK_RESULT VELK_ERf_GetCoTmsData_r(int handle, uint32_t ms_timeout, ERfCoTmsData* result);
VELK_API VELK_RESULT VELK_ERf_SetPathFlag(uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetPathFlag_r(int handle, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetHrmFlag(uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetHrmFlag_r(int handle, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_ResetCounter(uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_ResetCounter_r(int handle, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_StopTestMode(uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_StopTestMode_r(int handle, uint32_t ms_timeout);

// --- What the target can do

// How many bytes the caller's record has for each table.
typedef struct ERfTestCmdRfCapabilityReq {
  uint32_t capabilityItemsSize;
  uint32_t calibrationItemsSize;
} ERfTestCmdRfCapabilityReq;

typedef struct ERfTestCmdRfCapabilityCnf {
  uint32_t done;  // 1 when the target has answered
  // 1: the target has told more than there is room for; 2: the caller has room for less than the
  // library knows of; 4: for more.
  uint32_t sizeFlags;
  uint32_t rfId;  // VELK_ERf_GetRfChipIdName names it
  uint32_t capabilityItems[14];
  uint32_t calibrationItems[67];
} ERfTestCmdRfCapabilityCnf;

typedef struct ERfEtRouteInfo {
  uint16_t rf_band;
  uint16_t total_route_num;
  uint16_t comp_route[6];
  uint16_t et_switch_on[6];
} ERfEtRouteInfo;

typedef struct ERfTestResultGetEtRfCapability {
  uint16_t total_band_num;
  uint16_t total_cca_band_num;
  ERfEtRouteInfo et_info[25];
  ERfEtRouteInfo et_cca_info[25];
} ERfTestResultGetEtRfCapability;

typedef struct ERfTestCmd_GetMimoBandInfo_CnfParam {
  uint8_t band_num;
  uint16_t band[50];
  uint8_t rx_type[50];  // 0 for 2x2, 1 for 4x4
} ERfTestCmd_GetMimoBandInfo_CnfParam;

typedef struct ERfTestCmdEtPathDelayCheckResult {
  uint8_t reserved[308];
} ERfTestCmdEtPathDelayCheckResult;

typedef struct ERfTestResultGetDpdRfCapabilityV5 {
  uint8_t reserved[1458];
} ERfTestResultGetDpdRfCapabilityV5;

typedef struct ERfTestCmdGetPaBiasBandInfoCnf {
  uint8_t reserved[2802];
} ERfTestCmdGetPaBiasBandInfoCnf;

typedef struct ERfTestResultHpueRouteInfo {
  uint8_t reserved[130];
} ERfTestResultHpueRouteInfo;

// `request_length` is the size of the request. `response_length` is that of the caller's result:
// no more is written, and all of it is cleared first.
VELK_API VELK_RESULT VELK_ERf_GetRfCapability(uint32_t ms_timeout,
                                              const ERfTestCmdRfCapabilityReq* req,
                                              uint32_t request_length,
                                              ERfTestCmdRfCapabilityCnf* cnf,
                                              uint32_t response_length);
VELK_API VELK_RESULT VELK_ERf_GetRfCapability_r(int handle, uint32_t ms_timeout,
                                                const ERfTestCmdRfCapabilityReq* req,
                                                uint32_t request_length,
                                                ERfTestCmdRfCapabilityCnf* cnf,
                                                uint32_t response_length);
VELK_API VELK_RESULT VELK_ERf_GetEtRfCapability_V5(uint32_t ms_timeout,
                                                   ERfTestResultGetEtRfCapability* result);
VELK_API VELK_RESULT VELK_ERf_GetEtRfCapability_V5_r(int handle, uint32_t ms_timeout,
                                                     ERfTestResultGetEtRfCapability* result);
VELK_API VELK_RESULT VELK_ERf_GetDpdRfCapability_V5(uint32_t ms_timeout,
                                                    ERfTestResultGetDpdRfCapabilityV5* result);
VELK_API VELK_RESULT VELK_ERf_GetDpdRfCapability_V5_r(int handle, uint32_t ms_timeout,
                                                      ERfTestResultGetDpdRfCapabilityV5* result);
VELK_API VELK_RESULT VELK_ERf_GetPaBiasBandInfo(uint32_t ms_timeout,
                                                ERfTestCmdGetPaBiasBandInfoCnf* result);
VELK_API VELK_RESULT VELK_ERf_GetPaBiasBandInfo_r(int handle, uint32_t ms_timeout,
                                                  ERfTestCmdGetPaBiasBandInfoCnf* result);
VELK_API VELK_RESULT VELK_ERf_GetHpueRouteInfo(uint32_t ms_timeout,
                                               ERfTestResultHpueRouteInfo* result);
VELK_API VELK_RESULT VELK_ERf_GetHpueRouteInfo_r(int handle, uint32_t ms_timeout,
                                                 ERfTestResultHpueRouteInfo* result);
VELK_API VELK_RESULT VELK_ERf_GetMIMOBandInfo_V7_r(int handle, uint32_t ms_timeout,
                                                   ERfTestCmd_GetMimoBandInfo_CnfParam* result);
VELK_API VELK_RESULT VELK_ERf_StartEtCal(uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_StartEtCal_r(int handle, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_GetEtPathDelayCheckResult(uint32_t ms_timeout,
                                                        ERfTestCmdEtPathDelayCheckResult* result);
VELK_API VELK_RESULT VELK_ERf_GetEtPathDelayCheckResult_r(int handle, uint32_t ms_timeout,
                                                          ERfTestCmdEtPathDelayCheckResult* result);

// "Unknown ID" for an unknown one.
VELK_API const char* VELK_ERf_GetRfChipIdName(uint32_t id);

#endif
