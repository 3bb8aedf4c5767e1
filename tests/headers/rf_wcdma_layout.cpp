// Where tools that were built with older headers expect the members.
#include "velk/rf_3g.h"

static_assert(sizeof(URfTestCmdTxDpch) == 28);
static_assert(offsetof(URfTestResultRxDpch, ber) == 4);
static_assert(offsetof(URfTestResultAFC, freq_error) == 10);
static_assert(offsetof(URfTestResultAFCEx, freq_error) == 12);
static_assert(sizeof(VELK_Rf_TemperatureInfo_T) == 8);
static_assert(offsetof(URfTestResultRSCP, cpich_result) == 4);
static_assert(sizeof(URfCpichResult) == 16);
static_assert(offsetof(URfTestResultRfTemperature, sum) == 4);
static_assert(sizeof(URfTargetCapability) == 20);
static_assert(sizeof(URfTestCmdGetRfCapabilityReq) == 8);
static_assert(sizeof(URfTestResultGetRfCapabilityCnf) == 104);
static_assert(offsetof(URfTestResultGetRfCapabilityCnf, capabilityItems) == 8);
static_assert(offsetof(URfTestResultGetRfCapabilityCnf, calibrationItems) == 16);

static_assert(sizeof(URfHwtpcFrame) == 224);
static_assert(sizeof(UL1D_RF_FHC_CNF_T) == 886);
static_assert(sizeof(UL1D_RF_FHC_EX2_CNF_T) == 3446);
static_assert(sizeof(UL1D_RF_NSFT_REQ_T) == 32);
static_assert(offsetof(URfNsftListModeCnf, total_bits) == 2);
static_assert(offsetof(URfNsftListModeCnf, error_bits) == 202);
static_assert(offsetof(URfNsftListModeCnf, rssi) == 402);
static_assert(offsetof(URfNsftListModeCnf, rssi_rxd) == 702);
static_assert(sizeof(URfNsftListModeCnf) == 1002);
static_assert(sizeof(URfTestResultGetMIPICodeWord) == 1028);
static_assert(offsetof(URfTestResultGetMIPICodeWord, code_word) == 4);
static_assert(sizeof(URfTestCmdTxDPChV7) == 28);
static_assert(sizeof(URfTestResultParam) == 3448);
static_assert(sizeof(URfTestResultGetTxPowerOffsetV5) == 4);

static_assert(sizeof(URfTxPowerDac) == 148);
static_assert(sizeof(URfTestTXDataItem) == 812);
static_assert(sizeof(URfTestResultGetRxPathLoss) == 98);
static_assert(sizeof(URfTestPathlossItem) == 220);
static_assert(offsetof(URfTestCmdSetTxCalData, item) == 4);
static_assert(offsetof(URfTestCmdSetTxDacData_B, data) == 2);
static_assert(offsetof(URfTestCmdSetTxPaOctLevData, data) == 4);
static_assert(sizeof(URfPathlossV3) == 460);
static_assert(sizeof(URfPathlossV7) == 768);
static_assert(sizeof(URfTestCmdSetCalDataV7) == 18788);
static_assert(sizeof(URfTestResultGetCalDataV3) == 8664);
static_assert(sizeof(URfTestResultGetCalDataV5) == 13860);
static_assert(sizeof(URfTestResultGetCalDataV7) == 18788);

static_assert(sizeof(URfCalBandInfoV3) == 104);
static_assert(sizeof(URfCalBandInfoV5) == 190);
static_assert(sizeof(URfCalBandInfoV7) == 154);
static_assert(sizeof(URfTestResultGetCalInfoV3) == 522);
static_assert(sizeof(URfTestResultGetCalInfoV5) == 1522);
static_assert(sizeof(URfTestResultGetCalInfoV7) == 1234);
static_assert(sizeof(URfFhcBandParamV3) == 1956);
static_assert(sizeof(URfFhcBandParamV5) == 1956);
static_assert(sizeof(URfFhcBandParamV7) == 1036);
static_assert(sizeof(URfTestResultFhcV3) == 4212);
static_assert(sizeof(URfTestResultFhcV5) == 8178);
static_assert(sizeof(URfTestResultFhcV7) == 8178);

static_assert(sizeof(URfTestResultGetRssiV3) == 16);
static_assert(sizeof(URfTestResultGetRssiV7) == 14);
static_assert(sizeof(URfTestResultPowerToGain) == 10);
static_assert(sizeof(URfTestResultLnaToGain) == 12);
static_assert(sizeof(URfTestResultIqDumpV3) == 80002);
