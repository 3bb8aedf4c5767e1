// Where targets expect the members of the records that travel as they are.
#include "velk/rf_lte.h"

static_assert(sizeof(ERfTestResultRSSI) == 290);
static_assert(sizeof(ERfTestResultRSSI_CaMode) == 242);
static_assert(sizeof(ERfFreqAdjustTable) == 8);
static_assert(offsetof(ERfFreqAdjustTable, afcdac) == 2);
static_assert(offsetof(ERfFreqAdjustTable, slopeInv) == 4);

static_assert(sizeof(ERfTestCmdGetSetTpcSetting) == 2154);
static_assert(offsetof(ERfTestCmdGetSetTpcSetting, calRoomTempIdx) == 1);
static_assert(offsetof(ERfTestCmdGetSetTpcSetting, paMode) == 10);
static_assert(offsetof(ERfTestCmdGetSetTpcSetting, pRf) == 18);
static_assert(offsetof(ERfTestCmdGetSetTpcSetting, paGain) == 34);
static_assert(offsetof(ERfTestCmdGetSetTpcSetting, dc2dcLevel) == 50);
static_assert(offsetof(ERfTestCmdGetSetTpcSetting, vBiasDac) == 58);
static_assert(offsetof(ERfTestCmdGetSetTpcSetting, vm0) == 74);
static_assert(offsetof(ERfTestCmdGetSetTpcSetting, vm1) == 82);
static_assert(offsetof(ERfTestCmdGetSetTpcSetting, ulFrequency) == 90);
static_assert(offsetof(ERfTestCmdGetSetTpcSetting, paGainHigh) == 132);
static_assert(offsetof(ERfTestCmdGetSetTpcSetting, paGainMiddle) == 468);
static_assert(offsetof(ERfTestCmdGetSetTpcSetting, paGainLow) == 804);
static_assert(offsetof(ERfTestCmdGetSetTpcSetting, couplerLossHigh) == 1140);
static_assert(offsetof(ERfTestCmdGetSetTpcSetting, couplerLossMiddle) == 1142);
static_assert(offsetof(ERfTestCmdGetSetTpcSetting, couplerLossLow) == 1144);
static_assert(offsetof(ERfTestCmdGetSetTpcSetting, powerDetectorHigh) == 1146);
static_assert(offsetof(ERfTestCmdGetSetTpcSetting, powerDetectorMiddle) == 1482);
static_assert(offsetof(ERfTestCmdGetSetTpcSetting, powerDetectorLow) == 1818);

static_assert(sizeof(ERfRSSIBandGainTable) == 2940);
static_assert(offsetof(ERfRSSIBandGainTable, dlDiversityFrequency) == 30);
static_assert(offsetof(ERfRSSIBandGainTable, pathlossMainData) == 60);
static_assert(offsetof(ERfRSSIBandGainTable, pathlossDiversityData) == 1500);

static_assert(sizeof(ERfTadcSetting) == 16);
static_assert(sizeof(ERfCoTmsData) == 16);
static_assert(sizeof(VELK_Rf_TemperatureInfo_T) == 8);
static_assert(sizeof(ERfTestCmdRfCapabilityReq) == 8);
static_assert(sizeof(ERfTestCmdRfCapabilityCnf) == 336);
static_assert(sizeof(ERfTestResultGetEtRfCapability) == 1404);
static_assert(sizeof(ERfTestCmd_GetMimoBandInfo_CnfParam) == 152);
static_assert(offsetof(ERfTestCmd_GetMimoBandInfo_CnfParam, band) == 2);
static_assert(offsetof(ERfTestCmd_GetMimoBandInfo_CnfParam, rx_type) == 102);
