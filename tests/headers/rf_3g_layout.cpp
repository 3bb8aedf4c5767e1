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
