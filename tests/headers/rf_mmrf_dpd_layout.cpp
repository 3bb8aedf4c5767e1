#include "velk/mmrf/dpd.h"

static_assert(sizeof(MMRfTestCmdDpdFacStartReq) == 4);
static_assert(sizeof(MMRfTestDpdGetFacParamReq) == 8);
static_assert(offsetof(MMRfTestDpdGetFacParamReq, am_pm_param_type) == 4);
static_assert(sizeof(MMRfTestDpdFacEnDisReq) == 4);
static_assert(sizeof(MMRfTestDpdGetFacParamCnf) == 7688);
static_assert(offsetof(MMRfTestDpdGetFacParamCnf, am_pm_param_type) == 4);
static_assert(offsetof(MMRfTestDpdGetFacParamCnf, signal_path) == 6);
static_assert(offsetof(MMRfTestDpdGetFacParamCnf, table) == 8);
static_assert(offsetof(MMRfTestDpdGetFacParamCnf, table.result.dpdImplicitArray) == 10);

static_assert(sizeof(MMRfTestCmdCim3FacStartReq) == 4);
static_assert(sizeof(MMRfTestCim3GetFacParamReq) == 8);
static_assert(offsetof(MMRfTestCim3GetFacParamReq, lut_param_type) == 4);
static_assert(sizeof(MMRfTestCim3FacEnDisReq) == 4);
static_assert(sizeof(MMRfTestCim3GetFacParamCnf) == 7208);
static_assert(offsetof(MMRfTestCim3GetFacParamCnf, lut_param_type) == 4);
static_assert(offsetof(MMRfTestCim3GetFacParamCnf, table) == 8);
static_assert(offsetof(MMRfTestCim3GetFacParamCnf, table.param_set.cim3_algo_param) == 38);

static_assert(sizeof(MMRfTestCmdDpdPaProfileFacStartReq) == 6);
static_assert(sizeof(MMRfTestDpdGetPaProfileFacParamReq) == 8);
static_assert(sizeof(MMRfTestDpdGetPaProfileFacParamCnf) == 1694);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, pa_param_type) == 4);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.result.dpdPaImplicitArray) == 10);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.calRoomTempIdx) == 9);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.hysteresisStart0) == 10);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.hysteresisEnd0) == 12);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.hysteresisStart1) == 14);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.hysteresisEnd1) == 16);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.paMode) == 18);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.pRf) == 26);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.paGain) == 42);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.dc2dcLevel) == 58);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.vBiasDac) == 66);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.vm0) == 82);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.vm1) == 90);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.ulFrequency) == 98);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.paGainHigh) == 128);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.paGainMiddle) == 368);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.paGainLow) == 608);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.couplerLossHigh) == 848);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.couplerLossMiddle) == 850);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.couplerLossLow) == 852);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.powerDetectorHigh) == 854);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.powerDetectorMiddle) ==
              1094);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.powerDetectorLow) == 1334);
static_assert(offsetof(MMRfTestDpdGetPaProfileFacParamCnf, table.profile.tr_absolute) == 1574);

static_assert(sizeof(MMRfTestCmdGetLUTConfig) == 4);
static_assert(sizeof(MMRfTestResultGetLUTConfig) == 352);
static_assert(offsetof(MMRfTestResultGetLUTConfig, config.dpd.supportGainNum) == 4);
static_assert(offsetof(MMRfTestResultGetLUTConfig, config.dpd.supportpaSettingNum) == 6);
static_assert(offsetof(MMRfTestResultGetLUTConfig, config.dpd.pgaMaxNumForEachPA) == 8);
static_assert(offsetof(MMRfTestResultGetLUTConfig, config.dpd.subBandInfo) == 24);
static_assert(offsetof(MMRfTestResultGetLUTConfig, config.dpd.valueRangeCheck) == 108);
static_assert(offsetof(MMRfTestResultGetLUTConfig, config.dpd.eachLutIdxInfo) == 116);
static_assert(offsetof(MMRfTestResultGetLUTConfig, config.cim3.subBandInfo) == 24);
static_assert(offsetof(MMRfTestResultGetLUTConfig, config.cim3.valueRangeCheck) == 108);
static_assert(offsetof(MMRfTestResultGetLUTConfig, config.cim3.eachLutIdxInfo) == 112);
