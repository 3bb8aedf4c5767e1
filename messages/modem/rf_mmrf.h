// Tests that the radios share.
#pragma once

#include "messages/modem/link.h"
#include "messages/modem/rf_mmrf_blocks.h"
#include "messages/modem/rf_mmrf_dpd.h"
#include "messages/modem/rf_mmrf_et.h"
#include "messages/modem/rf_mmrf_front_end.h"
#include "messages/modem/rf_mmrf_lists.h"
#include "messages/modem/rf_mmrf_queries.h"
#include "velk/rf_mmrf.h"

namespace modem {

// Puts a test to the target and takes its verdict back: request and answer both begin with the
// header and `type`, and both end in a union of parameters. The union holds no tag, so sender and
// reader have to choose the member by `type`; reading another member takes the same bytes for
// something else. Several names declared on one type share one layout and differ only in the
// command they go with. The answer puts `result` ahead of its union, so it can be tested before
// any member is chosen. Bulk data, such as the gains, follows the answer outside the union.
struct FT_MMRF_TEST_REQ {
  FT_H header;
  uint32_t type;
  union {
    // The three AFC setters take the very types that the answer uses for getAfcSetting,
    // getAfcSettingV2 and getAfcSettingV3, so a record that was read can be changed and sent back
    // without conversion. A new field in one of them changes both directions.
    MMRfTestResultGetAfcSetting setAfcSetting;
    MMRfTestResultGetAfcSettingV2 setAfcSettingV2;
    MMRfTestResultGetAfcSettingV3 setAfcSettingV3;
    // Unlike AFC, these have types of their own, apart from those of getCoTmsData and
    // getCoTmsDataV3. What was read has to be carried over field by field.
    MMRfTestCmdSetCoTmsData setCoTmsData;
    MMRfTestCmdSetCoTmsDataV3 setCoTmsDataV3;
    MMRfTestCmdHeaterControl heaterControl;
    // For commands that need nothing but the radio. It takes the first four bytes of `param`.
    MMTST_RAT_E rat;
    MMRfTestCmd_En_SartTxCwToneV7 en_startTxCwTone;
    MMRfTestCmd_En_GetRxGainInfoV7 en_getRxGainInfo;
    MMRfTestCmd_En_RssiV7 en_cwRssi;
    MMRfTestCmd_En_RssiV8 en_cwRssiV8;
    MMRfTestCmd_En_SartCwContRxV7 en_startCwContRx;

    // Pre-distortion up to V5.
    MMRfTestCmdDpdFacStartReq dpd_fac_start_dim;
    MMRfTestDpdGetFacParamReq dpd_fac_set_get_dim;
    MMRfTestDpdFacEnDisReq dpd_fac_en_dis;
    MMRfTestCmdCim3FacStartReq cim3_fac_start_dim;
    MMRfTestCim3GetFacParamReq cim3_fac_set_get_dim;
    MMRfTestCim3FacEnDisReq cim3_fac_en_dis;
    MMRfTestCmdDpdPaProfileFacStartReq dpd_pa_profile_fac_start_dim;
    MMRfTestDpdGetPaProfileFacParamReq dpd_pa_profile_fac_set_get_dim;
    MMRfTestCmdGetLUTConfig getLutConfigParam;
    MMRfDpdPaStartReqV2 startDpdPaAndDpdFacCal;
    MMRfDpdPaStartReqV3 startDpdPaAndDpdFacCalV3;
    MMRfDpdPaStartReqV5 startDpdPaAndDpdFacCalV5;
    MMRfTestCmdGetDpdPaAndDpdFacCalAllReq getDpdPaAndDpdFacCalAll;
    MMRfTestCmdGetDpdPaAndDpdFacCalAllReqV3 getDpdPaAndDpdFacCalAllV3;
    MMRfTestCmdGetDpdPaAndDpdFacCalAllReqV5 getDpdPaAndDpdFacCalAllV5;
    // Setting everything and setting a part send the same record, so only `type` tells the target
    // which is meant. Their answers do have separate types, so the reader must keep the two apart
    // again.
    MMRfDpdPaSetReqV2 setDpdPaAndDpdFacCalAll, setDpdPaAndDpdFacCalPartial;
    MMRfDpdPaSetReqV3 setDpdPaAndDpdFacCalAllV3, setDpdPaAndDpdFacCalPartialV3;
    MMRfDpdPaSetReqV5 setDpdPaAndDpdFacCalAllV5, setDpdPaAndDpdFacCalPartialV5;
    // The same small record serves several ET requests below. A field added to it would change
    // those as well.
    MMRfRatDim dpd_path_delay_check_dim;
    MMRfTestCmdDpdPathDelayStartSetting dpd_path_delay_start_dim;
    MMRfDpdDelaySetReqV2 dpd_set_path_delay_start_dim_v2;
    MMRfTestCmdStartDpdPathDelayV2 dpd_start_path_delay_dim_v2;
    MMRfTestCmdGetDpdPathDelaySearchV2 dpd_get_path_delay_start_dim_v2;
    MMRfDpdDelaySetReqV3 set_dpd_delay_req;
    MMRfTestCmdStartDpdPathDelayV3 start_dpd_delay_req;
    MMRfTestCmdGetDpdPathDelaySearchV3 get_dpd_delay_req;

    // Envelope tracking up to V5.
    MMRfRatDim et_cal_start_dim, et_path_delay_check_dim, et_path_delay_check_dim_v2;
    MMRfTestCmdGetEtCalSetting et_cal_set_get_dim;
    MMRfTestCmdEtPathDelayStartSetting et_path_delay_start_dim;
    MMRfEtModeReq et_mode_setting;
    MMRfTestCmdEtSetToolUsage set_tool_usage_to_l1_dim;
    MMRfEtStartDimV2 et_cal_start_dim_v2;
    MMRfEtGetDimV2 et_cal_get_dim_v2;
    MMRfEtSetDimV2 et_cal_set_dim_v2;
    MMRfTestCmdEtPathDelayStartSettingV2 et_path_delay_start_dim_v2;
    MMRfTestCmdPaGainAdjustReqParam et_pa_gain_adjuest;  // so the targets spell it
    MMRfEtStartReqV3 startEtFacCalV3;
    MMRfEtStartReqV5 startEtFacCalV5;
    MMRfEtGetReqV3 getEtFacCalResultV3;
    MMRfEtGetReqV5 getEtCalResultV5;
    // V3 and V5 share this record for setting, though they start and get with different ones and
    // their answers differ too.
    MMRfEtSetReq setEtFacCalResultV3, setEtCalResultV5;
    MMRfRatDim getEtPathDelayCheckResultV3, getEtLabTuningRouteTestInfoV5;
    MMRfEtDelayStartReqV3 startEtPathDelaySearchV3;
    MMRfTestCmdStartEtPaParameterSearch startPaParameterSearch;

    // Self-calibration, self-test and front end up to V5.
    MMRfTestCmdStartRfSelfKReq startRfSelfKparam;
    MMRfTestCmdGetRfSelfKReq getRfSelfKparam;
    // This is the type of getRfSelfKResult in the answer, so a self-calibration result that was
    // fetched can be handed back as it came.
    MMRfTestCmdGetRfSelfKDataLenCnf setRfSelfKparam;
    MMRfTestCmdGetRfSelfKStrReq getRfSelfKStr, getRfSelfKDbgInfo;
    MMRfTestCmdStartRfSelfKReqV2 startRfSelfKparamV2;
    MMRfTestCmdGetRfSelfKReqV2 getRfSelfKparamV2;
    MMRfSelfKSetReqV2 setRfSelfKparamV2;
    MMRfTestCmdGetRfSelfKStrReqV2 getRfSelfKStrV2, getRfSelfKDbgInfoV2;
    MMRfTestCmdStartRFSelfTestAnalyzer startRfSelfTestAnalyzer;
    MMRfTestCmdGetRfTemp getRfTempParam;
    MMRfTestCmdCfgTas cfg_tas;
    MMRfTestCmdFGetTasStateCfg getTasStateCfg;
    MMRfTradCalReq forceTradCalIntoAptMode;
    MMRfAptPaSettingReq setAptPaSettingV2;
    MMRfTestCmdQueryCarKitMappingInfoReq queryCmrInfo;

    // From V7 on these go by names.
    MMRfTestCmd_En_TrxRouteCalculatorV7 en_trxRouteCalculatorV7;
    // V8 uses this record too, under the alias MMRfTestCmd_EnSetTrxSetting_V8_ReqParam, so this
    // member serves both versions.
    MMRfTestCmd_EN_SetTRxSettingV7 en_setTRxSettingV7;
    // The type is V8's although the member is named for V7: the parameters are the same three
    // counts. The versions part ways in the data and in the answer, where V7 has room for 55, 3
    // and 135 routes and 64-byte texts, V8 for 43, 2 and 131 and 128-byte texts.
    MMRfTestCmd_EnGetTrxSetting_V8_ReqParam en_getTrxSettingV7;
    // Takes 528 bytes, so the request reaches at least byte 540. The V7_2 plan has a different
    // layout and must not be written through this member.
    MMRfTestCmd_EN_StartFHCV7 en_startFHCV7;
    // The others need only room, and this is the largest.
    MMRfTestCmd_EnQueryEtCandidateSetV8_ReqParam en_queryEtCandidateSetV8;
  } param;
};
// 8 bytes of header and 4 of `type`. It also guards alignment: a member that needs 8-byte
// alignment would push `param` to 16 and stop the build here.
static_assert(offsetof(FT_MMRF_TEST_REQ, param) == 12);

// Only the trace shows it, and what its values mean is the target's affair.
enum MMTST_GET_RX_GAIN_INFO_STATUS_E : int32_t {};

// Callers get it in one record with the data after the answer.
struct MMRfTestResult_En_GetRxGainInfoV7 {
  uint32_t rx_struct_type;
  // The enum lists no values but has a fixed underlying type, so it can hold any 32-bit number the
  // target sends, and its size is certain to be 4.
  MMTST_GET_RX_GAIN_INFO_STATUS_E get_status;
};
static_assert(sizeof(MMRfTestResult_En_GetRxGainInfoV7) == 8);

// Tells the outcome of a request. `result` has no counterpart in the request, so the parameters
// start 4 bytes later here, and a pointer to one message's `param` can't be reused for the
// other's.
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
    // A bare number with no record around it: only the first two bytes of `param` mean anything
    // for this answer.
    int16_t en_TxPdValue;
    MMRfTestResult_En_GetRxGainInfoV7 en_rxGainInfo;

    // Pre-distortion up to V5.
    MMRfDpdStartRpt dpd_start_fac_rpt;
    // Getting and setting answer with the same record. CIM3 and the PA profile follow the same
    // pattern below.
    MMRfDpdSetGetRpt dpd_get_fac_rpt, dpd_set_fac_rpt;
    MMRfDpdEnDisRpt dpd_en_dis_rpt;
    MMRfCim3StartRpt cim3_start_fac_rpt;
    MMRfCim3SetGetRpt cim3_get_fac_rpt, cim3_set_fac_rpt;
    MMRfCim3EnDisRpt cim3_en_dis_rpt;
    MMRfPaProfileStartRpt dpd_pa_profile_start_fac_rpt;
    MMRfPaProfileSetGetRpt dpd_pa_profile_get_fac_rpt, dpd_pa_profile_set_fac_rpt;
    MMRfLutConfigRpt get_lut_config_rpt;
    MMRfTestResultStartDpdPaAndDpdFacCalCnf startDpdPaAndDpdFacCal;
    MMRfTestResultStartDpdPaAndDpdFacCalCnfV3 startDpdPaAndDpdFacCalV3;
    MMRfDpdPaGetCnfV2 getDpdPaAndDpdFacCalAll;
    MMRfDpdPaGetCnfV3 getDpdPaAndDpdFacCalAllV3;
    MMRfDpdPaGetCnfV5 getDpdPaAndDpdFacCalAllV5;
    MMRfTestSetDpdPaAndDpdFacCalAllCnf setDpdPaAndDpdFacCalAll;
    MMRfTestSetDpdPaAndDpdFacCalAllCnfV3 setDpdPaAndDpdFacCalAllV3;
    MMRfTestResultSetDpdPaAndDpdFacCalAllCnfV5 setDpdPaAndDpdFacCalAllV5;
    // The partial answers have types apart from the full ones, although the requests share theirs,
    // so a reader can't treat both alike.
    MMRfTestResultSetDpdPaAndDpdFacCalPartialCnf setDpdPaAndDpdFacCalPartial;
    MMRfTestResultSetDpdPaAndDpdFacCalPartialCnfV3 setDpdPaAndDpdFacCalPartialV3;
    MMRfTestResultSetDpdPaAndDpdFacCalPartialCnfV5 setDpdPaAndDpdFacCalPartialV5;
    MMRfDpdDelayCheckRpt dpd_path_delay_check_rpt;
    MMRfDpdDelayStartRpt dpd_path_delay_start_rpt;
    MMRfDpdDelaySetCnfV2 setDpdPathDelaySearchRptV2;
    MMRfDpdDelayStartCnfV2 startDpdPathDelaySearchRptV2;
    MMRfDpdDelayGetCnfV2 getDpdPathDelaySearchRptV2;
    MMRfDpdDelaySetCnfV3 set_dpd_delay_cnf;
    MMRfDpdDelayStartCnfV3 start_dpd_delay_cnf;
    MMRfDpdDelayGetCnfV3 get_dpd_delay_cnf;

    // Envelope tracking up to V5.
    MMRfEtStartRpt et_start_fac_rpt;
    MMRfEtGetRpt et_get_fac_rpt;
    MMRfEtSetRpt et_set_fac_rpt;
    MMRfEtDelayCheckRpt et_path_delay_check_rpt;
    MMRfEtDelayStartRpt et_path_delay_start_rpt;
    MMRfEtModeRpt et_mode_setting_rtp;  // so the targets spell it
    MMRfToolUsageRpt set_tool_usage_to_l1_rpt;
    MMRfEtStartRptV2 et_start_fac_rpt_v2;
    MMRfEtGetRptV2 et_get_fac_rpt_v2;
    MMRfEtSetRptV2 et_set_fac_rpt_v2;
    MMRfEtDelayCheckRptV2 et_path_delay_check_rpt_v2;
    MMRfEtDelayStartRptV2 et_path_delay_start_rpt_v2;
    MMRfEtPaGainAdjustRpt et_pa_gain_adjust_rpt;
    // One type for both versions, while the requests that lead here, startEtFacCalV3 and
    // startEtFacCalV5, have one each.
    MMRfEtStartCnf startEtFacCalV3, startEtCalV5;
    MMRfEtGetCnfV3 getEtFacCalResultV3;
    MMRfEtGetCnfV5 getEtCalResultV5;
    MMRfEtSetCnfV3 setEtFacCalResultV3;
    MMRfEtSetCnfV5 setEtCalResultV5;
    MMRfEtDelayCheckCnfV3 getEtPathDelayCheckResultV3;
    MMRfEtDelayStartCnfV3 startEtPathDelaySearchV3;
    MMRfEtLabTuningInfoCnfV5 getEtLabTuningRouteTestInfoV5;
    MMRfEtPaParameterSearchCnf startPaParameterSearch;

    // Self-calibration, self-test and front end up to V5.
    MMRfTestResultStartRfSelfKCnf rfSelfKStatus;
    // The result and its length come in the same record; which of the two was asked for shows only
    // in `type`.
    MMRfTestCmdGetRfSelfKDataLenCnf getRfSelfKResult, getRfSelfKResultLen;
    MMRfTestResultSetRfSelfKCnf setRfSelfKResult;
    MMRfSelfKKeysCnf getRfSelfKStr;
    MMRfSelfKDbgInfoCnf getRfSelfKDbgInfo;
    // In V2 the status and the string answer share a type. The first version has a separate one
    // for each, so code for it can't be carried over by renaming alone.
    MMRfSelfKStageCnfV2 rfSelfKStatusV2, getRfSelfKStrV2;
    MMRfSelfKGetCnfV2 getRfSelfKResultV2;
    MMRfTestResultSetRfSelfKCnfV2 setRfSelfKResultV2;
    MMRfSelfKDbgInfoCnfV2 getRfSelfKDbgInfoV2;
    MMRfSelfTestAnalyzerEcho startRfSelfTestAnalyzerResult;
    MMRfTestResultGetRfTemp getRfTemp;
    MMRfTestResultGetTemperatureInfo getTemperatureInfo;
    MMRfTestResultCalcCheckSumCal calc_check_sum;
    MMRfTestResulVerifyCheckSum verify_check_sum;
    MMRfTestCmd_SerdesTest_Cnf SerDesTest;
    MMRfTestResultCfgTas cfg_tas;
    MMRfTasStateCfgCnf getTasStateCfg;
    MMRfUtasStateCfgCnf getUtasStateCfg;
    MMRfTradCalCnf forceTradCalIntoAptMode;
    MMRfAptPaSettingCnf setAptPaSettingV2;
    MMRfCheckMipiComponentCnf check_mipi_component;
    MMRfQueryCmrCnf queryCmrCnf;

    // From V7 on: those that go by names, and the largest.
    MMRfTestCmd_En_TrxRouteCalculatorCnf en_trxRouteCalculatorV7;
    // Three counts with offsets, 12 bytes in all. The hardware settings they point to are not in
    // the union.
    MMRfTestCmd_EnQueryTrxHwSetting_CnfParam en_queryTRxHwSettingV7;
    MMRfTestResult_EN_StartFHCV7 en_startFHCV7;
    MMRfTestResultGetTasStateCfgV7 getTasStateCfgV7;
    // At 2842 bytes this sets how much room an answer needs: from offset 16 it reaches byte 2858.
    // Taking it out would shrink the message for the answers that have no member here.
    MMRfTestCmd_EnFhcAnchorCal_CnfParam en_fhcAnchorCal;
  } param;
};
// 8 bytes of header, 4 of `type` and 4 of `result`, which makes it 4 more than in the request.
static_assert(offsetof(FT_MMRF_TEST_CNF, param) == 16);

// Data after the answers.
using MMRfTestCmd_EnCwRssi_CnfPeerBuf = MMRfTestResult_En_RssiV7;
struct MMRfTestCmd_EnGetRxGainInfo_CnfPeerBuf {
  int16_t dl_power;
  MMRfRxGains output;
};
// 2 bytes of power and 20 of gains, with no gap between them. The size isn't a multiple of 4, so
// nothing inside may need 4-byte alignment.
static_assert(sizeof(MMRfTestCmd_EnGetRxGainInfo_CnfPeerBuf) == 22);

}  // namespace modem
