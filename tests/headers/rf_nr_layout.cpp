// Where targets expect the members of what the NR radio is sent, and answers.
#include "velk/rf_nr.h"

static_assert(sizeof(NRfTestCmd_StartPuschTxCaV7) == 96);
static_assert(offsetof(NRfTestCmd_StartPuschTxCaV7, puschTxInput) == 4);
static_assert(offsetof(NRfTestCmd_StartPuschTxCaV7, puschTxInput.normalPuschTxReq.carrier) == 8);
static_assert(sizeof(NRfPuschCarrierV7) == 44);
static_assert(offsetof(NRfPuschCarrierV7, txScs) == 20);
static_assert(offsetof(NRfTestCmd_StartPuschTxCaV7, puschTxInput.forcePuschTxReq.txScs) == 24);
static_assert(offsetof(NRfTestCmd_StartPuschTxCaV7, puschTxInput.sfftPuschTxReq.txScs) == 24);

static_assert(sizeof(NRfTestCmd_StartPuschMultiClusterTxCa_ReqParam) == 104);
static_assert(offsetof(NRfTestCmd_StartPuschMultiClusterTxCa_ReqParam, puschTxInput) == 4);
static_assert(sizeof(NRfPuschMcCarrier) == 48);
static_assert(offsetof(NRfPuschMcCarrier, txScs) == 20);
static_assert(offsetof(NRfNormalPuschMcTx, carrier) == 4);
static_assert(offsetof(NRfForcePuschMcTx, txScs) == 20);

static_assert(sizeof(NRfTestCmd_GetDlFreqV7) == 12);
static_assert(sizeof(NRfTestResult_GetDlFreqV7) == 8);
static_assert(sizeof(NRfTestCmd_TRX_Updt_ReqParam) == 12);
static_assert(offsetof(NRfTestCmd_TRX_Updt_ReqParam, updtInput) == 2);

static_assert(sizeof(NRfTestResult_CommonStatus) == 16);
static_assert(sizeof(NRfTestCmd_StartMixRxCaV7) == 80);
static_assert(offsetof(NRfTestCmd_StartMixRxCaV7, mixRxInput) == 4);
static_assert(offsetof(NRfTestCmd_StartMixRxCaV7, mixRxInput.forceRsrpRsrqCmd.trxScs) == 12);
static_assert(sizeof(NRfTestResult_GetMixRxReportV7) == 172);
static_assert(offsetof(NRfTestResult_GetMixRxReportV7, crcOK_cnt) == 164);
static_assert(sizeof(NRfTestCmd_SensitivityQuery_ReqParam) == 24);
static_assert(offsetof(NRfTestCmd_SensitivityQuery_ReqParam, enableDebugMsg) == 14);
static_assert(sizeof(NRfTestCmd_SensitivityQueryEx_ReqParam) == 44);
static_assert(offsetof(NRfTestCmd_SensitivityQueryEx_ReqParam, enableDebugMsg) == 14);
static_assert(offsetof(NRfTestCmd_SensitivityQueryEx_ReqParam, bandwidth) == 16);
static_assert(offsetof(NRfTestCmd_SensitivityQueryEx_ReqParam, scs) == 20);
static_assert(sizeof(NRfTestCmd_SensitivityQuery_CnfParam) == 20);
static_assert(sizeof(NL1TSTCmd_DumpSnrJudgement_ReqParam) == 20);
static_assert(sizeof(NL1TSTCmd_DumpSnrJudgement_CnfParam) == 12);

static_assert(sizeof(NRfTestCmdRfCapabilityReq) == 8);
static_assert(sizeof(NRfTestCmdRfCapabilityCnf) == 136);
static_assert(offsetof(NRfTestCmdRfCapabilityCnf, calibrationItems) == 12);
static_assert(sizeof(NRfTestCmd_GetMimoBandCnfV7) == 102);
static_assert(offsetof(NRfTestCmd_GetMimoBandCnfV7, band) == 2);
static_assert(offsetof(NRfTestCmd_GetMimoBandCnfV7, tx_band_type) == 52);
static_assert(offsetof(NRfTestCmd_GetMimoBandCnfV7, rx_band_type) == 77);
static_assert(sizeof(NRfTestCmd_GetTxRouteByRxCnfV7) == 20402);
static_assert(sizeof(NRfTestCmd_GetTxRouteByRxCnfV7Ex) == 71402);

static_assert(sizeof(NRfTestCmd_Nsft_List_RxTx_scheduling_Setting) == 10);
static_assert(offsetof(NRfTestCmd_Nsft_List_RxTx_scheduling_Setting, txStepWidth) == 4);
static_assert(offsetof(NRfTestCmd_Nsft_List_RxTx_scheduling_Setting, reserved1) == 8);
static_assert(sizeof(NRfNsftPowerCommand) == 84);
static_assert(offsetof(NRfNsftPowerCommand, pwrStepTxPower) == 2);
static_assert(offsetof(NRfNsftPowerCommand, pwrStepVRB_Len) == 34);
static_assert(offsetof(NRfNsftPowerCommand, mcsMode) == 52);
static_assert(sizeof(NRfTestCmd_Nsft_List_RxTx_Freq) == 148);
static_assert(offsetof(NRfTestCmd_Nsft_List_RxTx_Freq, rxRouteNum) == 18);
static_assert(offsetof(NRfTestCmd_Nsft_List_RxTx_Freq, rxStepNum) == 36);
static_assert(offsetof(NRfTestCmd_Nsft_List_RxTx_Freq, rxTxFreqParam) == 48);
static_assert(offsetof(NRfTestCmd_Nsft_List_RxTx_Freq, rxTxFreqParam.txScs) == 60);
static_assert(sizeof(NRfNsftBand) == 1188);
static_assert(offsetof(NRfNsftBand, freqParam) == 4);
static_assert(sizeof(NRfTestCmd_Nsft_StartNsftTxRxList_ReqPdu) == 9520);
static_assert(offsetof(NRfTestCmd_Nsft_StartNsftTxRxList_ReqPdu, mprEnable) == 12);
static_assert(offsetof(NRfTestCmd_Nsft_StartNsftTxRxList_ReqPdu, bandNum) == 14);
static_assert(offsetof(NRfTestCmd_Nsft_StartNsftTxRxList_ReqPdu, bandParam) == 16);
static_assert(sizeof(NRfNsftRouteReport) == 44);
static_assert(sizeof(NRfTestCmd_NSFT_List_Rx_Freq_Rpt) == 360);
static_assert(offsetof(NRfTestCmd_NSFT_List_Rx_Freq_Rpt, rxRoute) == 6);
static_assert(sizeof(NRfTestCmd_NSFT_List_Rx_Band_Rpt) == 2884);
static_assert(offsetof(NRfTestCmd_NSFT_List_Rx_Band_Rpt, freqReport) == 4);
static_assert(sizeof(NRfTestCmd_Nsft_StartNsftTxRxList_CnfPdu) == 23076);
static_assert(offsetof(NRfTestCmd_Nsft_StartNsftTxRxList_CnfPdu, bandReport) == 4);
static_assert(sizeof(NRfTestCmdGetTxPowerOffsetAdjustmentReq) == 2);
static_assert(sizeof(NRfTestCmdGetTxPowerOffsetAdjustmentCnf) == 4);
static_assert(sizeof(NRfTestCmdSetTxPowerOffsetAdjustmentReq) == 6);

static_assert(sizeof(NL1TSTCmd_TRX_UPDT_V8_ReqParam) == 20);
static_assert(offsetof(NL1TSTCmd_TRX_UPDT_V8_ReqParam, update) == 4);
static_assert(offsetof(NL1TSTCmd_TRX_UPDT_V8_ReqParam, update.tx.RBStart) == 6);
static_assert(offsetof(NL1TSTCmd_TRX_UPDT_V8_ReqParam, update.tx.TxRoute) == 12);
static_assert(offsetof(NL1TSTCmd_TRX_UPDT_V8_ReqParam, update.tx.MCS) == 16);
static_assert(sizeof(NL1TSTCmd_SensitivityQuery_V9_ReqParam) == 64);
static_assert(offsetof(NL1TSTCmd_SensitivityQuery_V9_ReqParam, scs) == 20);

static_assert(sizeof(NL1TST_FR2_StartPuschTx_ReqParam_2) == 368);
static_assert(offsetof(NL1TST_FR2_StartPuschTx_ReqParam_2, puschTxInput.forcePuschTxReq.scs) == 64);
static_assert(sizeof(NRfTestCmd_FR2_StartMixRxCaV8) == 564);
static_assert(offsetof(NRfTestCmd_FR2_StartMixRxCaV8, mixRxInput.forceRsrpRsrqCmd.scs) == 340);
static_assert(sizeof(NL1TST_FR2_AwvTraining_ReqParam) == 36);
static_assert(offsetof(NL1TST_FR2_AwvTraining_ReqParam, scs) == 16);
static_assert(sizeof(NL1TST_FR2_AwvTraining_CnfParam) == 44);
static_assert(sizeof(NL1TST_FR2_HeadCheck_ReqParam) == 2);
static_assert(sizeof(NL1TST_FR2_HeadCheck_CnfParam) == 1);
static_assert(sizeof(NL1TST_FR2_GetChipTemperature_ReqParam) == 4);
static_assert(sizeof(NL1TST_FR2_TxBeamIdxConvert_CnfParam) == 8);
static_assert(sizeof(NL1TST_FR2_AIMInfo_CnfParam) == 44);
static_assert(sizeof(NRfTestCmd_FR2_RfInfo) == 240);
static_assert(offsetof(NRfTestCmd_FR2_RfInfo, supported_info) == 6);
static_assert(offsetof(NRfTestCmd_FR2_RfInfo, rf_info) == 40);
static_assert(offsetof(NRfTestCmd_FR2_RfInfo, if_info) == 232);
static_assert(sizeof(NRfTestCmd_QueryIfFrequency_ReqParam) == 12);
static_assert(sizeof(NL1TST_FR2_SFFT_ReqPdu) == 568);
static_assert(offsetof(NL1TST_FR2_SFFT_ReqPdu, param) == 4);
static_assert(sizeof(NL1TST_FR2_FftCal_CnfParam) == 196);
static_assert(sizeof(NL1TST_FR2_SFFT_CnfPdu) == 200);
static_assert(offsetof(NL1TST_FR2_SFFT_CnfPdu, param) == 4);
static_assert(sizeof(NL1TST_FR2_Listmode_Timing) == 8);

static_assert(sizeof(NL1TST_FR2_StartSelfCal_CnfParam) == 260);
static_assert(sizeof(NL1TST_FR2_RfSelfCalItem_T) == 8);
static_assert(offsetof(NL1TST_FR2_RfSelfCalItem_T, item_size) == 6);
static_assert(sizeof(NL1TST_FR2_RfSelfCal_ResultInfo_T) == 10);
static_assert(sizeof(NL1TST_FR2_GetRfSelfCalResult_ReqParam) == 514);
static_assert(sizeof(NL1TST_FR2_SetRfSelfCalResult_ReqParam) == 642);
