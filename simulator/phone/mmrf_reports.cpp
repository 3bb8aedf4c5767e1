// What the multi-mode radio answers to the other commands from V7 on: a good status, an echo of the
// request where the host looks for one, and zeros in every table.
#include <string>

#include "simulator/phone/mmrf.h"

namespace simulator::mmrf {
namespace {

template <class Table>
void Zeros(Phone&, const Message&, Message* answer) {
  answer->SetPayload(std::string(sizeof(Table), '\0'));
}

std::string ZeroEntries(std::size_t count, std::size_t size) {
  return std::string(std::min<std::size_t>(count * size, 0x10000), '\0');
}

void StartSelfCal(Phone&, const Message& request, Message* answer) {
  Tell(answer, Raw(MMRfTestResultStartRfSelfKCnfV7{ParamOf<std::uint16_t>(request), 1}));
}

// Both forms of the query have their counts in the data.
template <class Request, class RxType1, class RxType2, class Tx>
void TellHardware(Phone&, const Message& request, Message* answer) {
  const auto asked = RecordAt<Request>(request.Payload());
  const auto& [rat, rx_t1, rx_t2, tx, rx_t1_list, rx_t2_list, tx_list] = asked;
  const modem::MMRfTestCmd_EnQueryTrxHwSetting_CnfParam told{{rx_t1, 0}, {rx_t2, 0}, {tx, 0}};
  const std::size_t longest =
      std::max({rx_t1 * sizeof(RxType1), rx_t2 * sizeof(RxType2), tx * sizeof(Tx), sizeof(Tx)});
  Tell(answer, Raw(told), ZeroEntries(1, longest));
}

void CalculateRoutes(Phone& phone, const Message& request, Message* answer) {
  GoodStatus(phone, request, answer);
  Zeros<modem::MMRfTestCmd_En_TrxRouteCalculatorCnfPeerBuf>(phone, request, answer);
}

void TellSrsResults(Phone&, const Message& request, Message* answer) {
  answer->SetPayload(ZeroEntries(ParamOf<MMRfTestCmdSetSrsCalReq>(request).access_route_num,
                                 sizeof(modem::MMRfGetSrsCalTpcForRoute)));
}

void TellPowerOffsets(Phone&, const Message& request, Message* answer) {
  const std::uint16_t count = ParamOf<modem::MMRfTestCmd_EnTPWO_ReqParam>(request).tx_info_cnt;
  Tell(answer, Raw(count), ZeroEntries(count, sizeof(std::int16_t)));
}

void TellAdjustedPowers(Phone&, const Message& request, Message* answer) {
  const auto count = ParamOf<std::uint32_t>(request);
  Tell(answer, Raw(MMRfTestCmd_EnQueryTxPowerOffsetInfo_CnfParam{count, {}}),
       ZeroEntries(count, sizeof(MMTST_TX_POWER_OFFSET_CNF_T)));
}

void TellAntennas(Phone&, const Message& request, Message* answer) {
  const std::uint16_t count =
      ParamOf<modem::MMRfTestCmd_En_Query_Ant_Info_ReqParam>(request).unit_cnt;
  Tell(answer, Raw(modem::MMRfTestCmd_En_Query_Ant_Info_CnfParam{{}, count}),
       ZeroEntries(count, sizeof(MMTST_VELK_QUERY_CARKIT_DATA_CNF_U)));
}

// The requests and answers of both commands are laid out alike.
template <std::size_t kEntrySize>
void TellCids(Phone&, const Message& request, Message* answer) {
  const std::uint16_t count = ParamOf<MMRfTestCmd_EnGetTrxTempComp_ReqParam>(request).cid_num;
  Tell(answer, Raw(MMRfTestCmd_EnGetTrxTempComp_CnfParam{0, {}, count}),
       ZeroEntries(count, kEntrySize));
}

// A read gets the items of the last write.
void MoveMultiItems(Phone& phone, const Message& request, Message* answer) {
  const auto [rat, tx, rx, last] = ParamOf<MMRfTestCmd_En_Set_Get_Multi_CalData_ReqParam>(request);
  const bool is_write = request.Code() == MMRF_TEST_CMD_EN_SET_MULTI_TRX_CALDATA;
  std::string& items = phone.mmrf_data["multi" + Raw(rat)];
  if (is_write) items = request.Payload();
  Tell(answer, Raw(MMRfTestCmd_En_Set_Get_Multi_CalData_CnfParam{rat, "OK", tx, rx, last}),
       is_write || tx + rx == 0 ? "" : items);
}

void KeepPcmax(Phone& phone, const Message& request, Message* answer) {
  const auto asked = ParamOf<MMRfTestCmd_EnSetPcmaxCustomSetting_ReqParam>(request);
  phone.mmrf_data["pcmax" + Raw(asked.rat)] = request.Payload();
  Tell(answer, Raw(MMRfTestCmd_EnSetPcmaxCustomSetting_CnfParam{asked.set_num, {}}));
}

void ServePcmax(Phone& phone, const Message& request, Message* answer) {
  const auto asked = ParamOf<MMRfTestCmd_EnGetPcmaxCustomSetting_ReqParam>(request);
  const std::size_t size = First(asked.get_cid_ary, asked.get_num).size() *
                           sizeof(MMTST_ERF_TX_PCMAX_OFFSET_FORMAT_IDX0_T);
  Tell(answer,
       Raw(MMRfTestCmd_EnGetPcmaxCustomSetting_CnfParam{
           asked.rat, asked.format_idx, asked.get_num, {}, ""}),
       Part(phone.mmrf_data["pcmax" + Raw(asked.rat)], 0, size));
}

constexpr Command kCommands[] = {
    {kMmrfStartSelfCalV7, StartSelfCal},
    {MMRF_TEST_CMD_EN_TRX_ROUTE_CALCULATOR, CalculateRoutes},
    {MMRF_TEST_CMD_EN_QUERY_TRX_ROUTE_INFO,
     TellHardware<MMRfTestCmd_EnQueryTrxRouteHwSettingV7, MMTST_QUERY_RX_T1_ROUTE_INFO_T,
                  MMTST_QUERY_RX_T2_ROUTE_INFO_T, MMTST_QUERY_TX_ROUTE_INFO_T>},
    {MMRF_TEST_CMD_EN_QUERY_TRX_VERIFY_INFO_V8,
     TellHardware<MMRfTestCmd_EnQueryTrxVerifyIdxHwSettingV8, MMTST_QUERY_RX_T1_VERIFY_INFO_V8_T,
                  MMTST_QUERY_RX_T2_VERIFY_INFO_V8_T, MMTST_QUERY_TX_VERIFY_INFO_V8_T>},
    {MMRF_TEST_CMD_EN_GET_SRS_TX_CAL, TellSrsResults},
    {MMRF_TEST_CMD_EN_SET_ANCHOR_RX_SETTING_V8, GoodStatus},
    {MMRF_TEST_CMD_EN_QUERY_ATC_INFO_V2, GoodStatus},
    {MMRF_TEST_CMD_EN_GET_TPWO, TellPowerOffsets},
    {MMRF_TEST_CMD_EN_QUERY_TX_POWER_OFFSET_INFO, TellAdjustedPowers},
    {MMRF_TEST_CMD_EN_QUERY_ANT_INFO, TellAntennas},
    {MMRF_TEST_CMD_EN_GET_TRX_TEMPERATURE_COMPENSATE,
     TellCids<sizeof MMTST_TRX_TEMPERATURE_COMPENSATE_T::data>},
    {MMRF_TEST_CMD_EN_GET_TRX_RF_TUNING_DATA, TellCids<sizeof(MMTST_GET_RF_TUNING_DATA_U)>},
    {MMRF_TEST_CMD_EN_SET_MULTI_TRX_CALDATA, MoveMultiItems},
    {MMRF_TEST_CMD_EN_GET_MULTI_TRX_CALDATA, MoveMultiItems},
    {MMRF_TEST_CMD_EN_SET_PCMAX_CUSTOM_SETTING, KeepPcmax},
    {MMRF_TEST_CMD_EN_GET_PCMAX_CUSTOM_SETTING, ServePcmax},
    {MMRF_TEST_CMD_GET_TAS_STATE_CFG_V7, Zeros<MMRfTasStateConfigV7[32]>},
    {MMRF_TEST_CMD_GET_ET_LAB_TUNING_PARAMETER, Zeros<MMRfTestCmd_GetEtlabTuningParameter_peer>},
    {kMmrfGetPaPdTempComp, Zeros<MMTST_FHC_RPT_TX_SC_1X_PA_TEMP_COMP_INFO_BLK_T[64]>},
    {NRF_TEST_CMD_FR2_GET_DPD_FAC_CAL_V8, Zeros<NRfTestCmd_Fr2GetDpdFacCalV8_CnfPdu>},
    {MMRF_TEST_CMD_EN_MULTI_CPL_GET, Zeros<MMRfTestResult_EnGetMultiCPL>},
    {MMRF_TEST_CMD_EN_GET_RX_GAIN_INFO_V9, Zeros<MMRfTestCmd_EnGetRxGainInfoV9_CnfPdu>},
    {MMRF_TEST_CMD_GET_ET_RF_CAPABILITY_V7, Zeros<MMET_EtCapability_V7_PeerInfo>},
    {MMRF_TEST_CMD_GET_DPD_RF_CAPABILITY_V7, Zeros<MMRfTestCmd_GetDpdRfCapabilityV7_CnfPdu>},
    {MMRF_TEST_CMD_GET_PA_BIAS_TUNING_FREQUENCY, Zeros<MMRfTestCmd_GetPaBiasTuningFrequency_peer>},
    {MMRF_TEST_CMD_GET_ET_RF_CAPABILITY_V7_2, Zeros<MMET_EtCapability_V7_2_PeerInfo>},
    {MMRF_TEST_CMD_GET_ET_DELAYTUNING_RESULT, Zeros<MMRfTestCmd_GetEtDelayTuningResult_V7_CnfPdu>},
    {MMRF_TEST_CMD_GET_ET_DELAYTUNING_RPT, Zeros<MMRfTestCmd_GetEtDelayTuningRpt_V7_CnfPdu>},
    {MMRF_TEST_CMD_SET_ETM_BIAS_TUNING_RESULT, Zeros<MMRfTestCmd_SetEtmBiasTuningResult_V7_CnfPdu>},
    {MMRF_TEST_CMD_SET_ET_PA_BIAS_TUNING_RESULT,
     Zeros<MMRfTestCmd_SetEtPaBiasTuningResult_V7_CnfPdu>},
    {MMRF_TEST_CMD_START_ET_GC_TUNING, Zeros<MMRfTestCmd_StartEtGcTuning_V7_CnfPdu>},
    {MMRF_TEST_CMD_GET_ET_FULL_GC_OPT_RESULT, Zeros<MMRfTestCmd_GetEtFullGcOptResult_V7_CnfPdu>},
    {MMRF_TEST_EN_QUERY_ET_SMART_CHAR_DB, Zeros<MMRfTestCmd_EnQuerySmartCharDb_CnfPdu>},
    {MMRF_TEST_CMD_EN_QUERY_DPD_CONFIG, Zeros<MMDPD_DpdCapability_V7_2_PeerInfo>},
    {MMRF_TEST_CMD_GET_DPD_SMART_CHAR_PARAM, Zeros<MMRfTestCmd_GetEtlabTuningParameter_peer>},
    {MMRF_TEST_CMD_EN_QUERY_DPD_SMART_CHAR_DB, Zeros<MMRfTestCmd_EnQueryDpdSmartCharDb_CnfPeer>},
    {MMRF_TEST_CMD_SET_DPD_PA_BIAS_TUNING_RESULT,
     Zeros<MMRfTestCmd_SetDpdPaBiasTuningResult_CnfPeer>},
    {MMRF_TEST_CMD_GET_DPD_FULL_VPA_OPT_RESULT, Zeros<MMRfTestCmd_GetDpdFullVpaResult_CnfPeer>},
    {MMRF_TEST_CMD_EN_QUERY_ET_SMART_CHAR_DB_V8, Zeros<MMRfTestCmd_EnQueryEtSmartCharDb_V8_CnfPdu>},
    {MMRF_TEST_CMD_GET_ET_DELAYTUNING_RPT_V8, Zeros<MMRfTestCmd_GetEtDelayTuningRpt_V8_CnfPdu>},
    {MMRF_TEST_CMD_SET_ETM_BIAS_TUNING_RESULT_V8,
     Zeros<MMRfTestCmd_SetEtmBiasTuningResult_V8_CnfPdu>},
    {MMRF_TEST_CMD_SET_ET_PA_BIAS_TUNING_RESULT_V8,
     Zeros<MMRfTestCmd_SetEtPaBiasTuningResult_V8_CnfPdu>},
    {MMRF_TEST_CMD_GET_ET_FULL_GC_OPT_RESULT_V8, Zeros<MMRfTestCmd_GetEtFullGcOptResult_V8_CnfPdu>},
    {MMRF_TEST_CMD_EN_QUERY_ET_CANDIDATE_SET_V8, Zeros<MMRfTestCmd_EnQueryEtCandidateSetV8_CnfPdu>},
    {MMRF_TEST_CMD_EN_QUERY_ET_CANDIDATE_RESULT_V8,
     Zeros<MMRfTestCmd_EnQueryEtCandidateResultV8_CnfPdu>},
    {MMRF_TEST_CMD_GET_ET_CAL_LOG_V8, Zeros<MMRfTestCmd_GetEtCalLogV8_CnfPdu>},
    {MMRF_TEST_CMD_EN_QUERY_DPD_SMART_CHAR_DB_V8_2,
     Zeros<MMRfTestCmd_EnQueryDpdSmartCharDbV8_2_CnfPeer>},
    {MMRF_TEST_CMD_EN_QUERY_ET_SMART_CHAR_DB_V8_2,
     Zeros<MMRfTestCmd_EnQueryEtSmartCharDb_V8_2_CnfPdu>},
    {MMRF_TEST_CMD_EN_CW_RSSI_V9, Zeros<MMRfTestCmd_EnCwRssiV9_CnfPdu>},
    {MMRF_TEST_CMD_GET_ET_CAL_LOG_V9, Zeros<MMRfTestCmd_GetEtCalLogV9_CnfPdu>},
    {MMRF_TEST_CMD_EN_QUERY_SMART_CHAR_DB_V9, Zeros<MMRfTestCmd_EnQuerySmartCharDbV9_CnfPdu>},
    {MMRF_TEST_CMD_GET_PA_BIAS_CW_V9, Zeros<MMRfTestCmd_GetPaBiasCwInfoV9_CnfPdu>},
    {MMRF_TEST_CMD_GET_ET_DELAY_TUNING_RPT_V99R,
     Zeros<MMRfTestCmd_GetEtDelayTuningRpt_V99R_CnfPdu>},
};

}  // namespace

std::span<const Command> ReportCommands() { return kCommands; }

}  // namespace simulator::mmrf
