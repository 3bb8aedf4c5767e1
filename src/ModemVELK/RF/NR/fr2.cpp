// Single tests of the NR radio with millimetre waves.
#include <algorithm>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/NR/nrf.h"
#include "messages/modem/rf_nr.h"

namespace {

// Those that there is room for.
template <class Entry, std::size_t kRoom>
void SliceList(AnswerData& data, const modem::NL1TST_FR2_List& list, Entry (&entries)[kRoom]) {
  data.Slice(list.mem_offset, std::min<std::size_t>(list.entry_count, kRoom), entries);
}

// Shows the entries, and says whether they are all.
template <class Entry, std::size_t kRoom>
bool ShowList(Exchange& exchange, const char* what, const Entry (&entries)[kRoom], int count) {
  constexpr std::string_view kName = StructNameOf<Entry>();
  for (int i = 0; const Entry& entry : UpTo(entries, count)) {
    exchange.trace().Info().Print("%.*s[%d]", static_cast<int>(kName.size()), kName.data(), i++);
    exchange.TraceStructure(&entry);
  }
  if (std::cmp_less_equal(count, kRoom)) return true;
  exchange.trace().Error().Print("%s count %d > %zu, not handled this case, failed", what, count,
                                 kRoom);
  return false;
}

VELK_RESULT ReadRfInfo(Exchange& exchange, NRfTestCmd_FR2_RfInfo* info) {
  modem::NL1TST_FR2_GetRfInfo_CnfParam told;
  exchange.GetParam(&told).GetData([&](AnswerData& data) {
    SliceList(data, told.supported_info, info->supported_info);
    SliceList(data, told.rf_info, info->rf_info);
    SliceList(data, told.if_info, info->if_info);
  });
  if (exchange != VELK_SUCCESS) return exchange;
  info->band_count = told.supported_info.entry_count;
  info->rf_info_count = told.rf_info.entry_count;
  info->if_info_count = told.if_info.entry_count;
  const bool is_whole = ShowList(exchange, "band", info->supported_info, info->band_count) &&
                        ShowList(exchange, " rfInfo", info->rf_info, info->rf_info_count) &&
                        ShowList(exchange, " ifInfo", info->if_info, info->if_info_count);
  return is_whole ? VELK_SUCCESS : VELK_FAILED;
}

}  // namespace

VELK_RESULT VELK_NRf_FR2_TxPusch_2_V8_r(int handle, uint32_t ms_timeout,
                                        const NL1TST_FR2_StartPuschTx_ReqParam_2* req,
                                        uint32_t* status) {
  const auto members = [=]() -> UnionMembers {
    if (req->puschOpMode > NRF_PUSCH_FORCE) return {};
    return {req->puschOpMode == NRF_PUSCH_NORMAL ? "normalPuschTxReq" : "forcePuschTxReq",
            NRF_GetFr2ScsEnumName(req->puschTxInput.forcePuschTxReq.scs)};
  };
  return Exchange(handle, __func__, VELK_NRF_TRANSACTION(NL1TST_FR2_PUSCH_TX_2))
      .Require(req != nullptr && status != nullptr, "req or pSyncStatus is null pointer, failed.")
      .PutParam(req, {.members = members})
      .Wait(Effective(ms_timeout))
      .Then(ReadSyncStatus, status);
}

VELK_RESULT VELK_NRf_FR2_StartMixRx_V8_r(int handle, uint32_t ms_timeout,
                                         const NRfTestCmd_FR2_StartMixRxCaV8* req,
                                         uint32_t* status) {
  const auto members = [=]() -> UnionMembers {
    if (req->startMixRxOpMode == 0) return {"normalRsrpRsrqCmd"};
    if (req->startMixRxOpMode != 1) return {};
    return {"forceRsrpRsrqCmd", NRF_GetFr2ScsEnumName(req->mixRxInput.forceRsrpRsrqCmd.scs)};
  };
  return Exchange(handle, __func__, VELK_NRF_TRANSACTION(NL1TST_FR2_START_MIX_RX_TX))
      .Need(status)
      .PutParam(req, {.members = members})
      .Wait(Effective(ms_timeout))
      .Then(ReadSyncStatus, status);
}

VELK_RESULT VELK_NRf_FR2_AwvTraining_V8_r(int handle, uint32_t ms_timeout,
                                          const NL1TST_FR2_AwvTraining_ReqParam* req,
                                          NL1TST_FR2_AwvTraining_CnfParam* cnf) {
  return Exchange(handle, __func__, VELK_NRF_TRANSACTION(NL1TST_FR2_AWV_TRAINING_2))
      .Require(req != nullptr && cnf != nullptr, "req or cnf is null pointer, failed.")
      .PutParam(req, {.members = [=] { return UnionMembers{NRF_GetFr2ScsEnumName(req->scs)}; }})
      .Wait(Effective(ms_timeout))
      .GetParam(cnf)
      .Then([=] { return cnf->result != 0 ? VELK_SUCCESS : VELK_FAILED; });
}

VELK_RESULT VELK_NRf_FR2_HeadCheck_V8_r(int handle, uint32_t ms_timeout,
                                        const NL1TST_FR2_HeadCheck_ReqParam* req,
                                        NL1TST_FR2_HeadCheck_CnfParam* cnf) {
  return AskNr({handle, __func__}, NL1TST_FR2_HEAD_CHECK, ms_timeout, req, cnf);
}

VELK_RESULT VELK_NRf_FR2_GetChipTemperature_V8_r(int handle, uint32_t ms_timeout,
                                                 const NL1TST_FR2_GetChipTemperature_ReqParam* req,
                                                 NL1TST_FR2_GetChipTemperature_CnfParam* cnf) {
  return AskNr({handle, __func__}, NL1TST_FR2_GET_CHIP_TEMPERATURE, ms_timeout, req, cnf);
}

VELK_RESULT VELK_NRf_FR2_Convert_tx_beam_r(int handle, uint32_t ms_timeout,
                                           const NL1TST_FR2_TxBeamIdxConvert_ReqParam* req,
                                           NL1TST_FR2_TxBeamIdxConvert_CnfParam* cnf) {
  return AskNr({handle, __func__}, NL1TST_FR2_TX_BEAM_IDX_CONVERT, ms_timeout, req, cnf);
}

VELK_RESULT VELK_NRf_FR2_QueryAIMInfo_V8_r(int handle, uint32_t ms_timeout,
                                           NL1TST_FR2_AIMInfo_CnfParam* cnf) {
  return AskNr({handle, __func__}, NL1TST_FR2_AIM_INFO_QUERY, ms_timeout, {}, cnf);
}

VELK_RESULT VELK_NRf_FR2_GetRfInfo_V8_r(int handle, uint32_t ms_timeout,
                                        NRfTestCmd_FR2_RfInfo* info) {
  return Exchange(handle, __func__, VELK_NRF_TRANSACTION(NL1TST_FR2_RF_INFO))
      .Require(info != nullptr, "cnf is null pointer, failed.")
      .PutParam()
      .Wait(Effective(ms_timeout))
      .Then(ReadRfInfo, info);
}

VELK_RESULT VELK_NRf_QueryAifFrequency_r(int handle, uint32_t ms_timeout,
                                         const NRfTestCmd_QueryIfFrequency_ReqParam* req,
                                         NRfTestCmd_QueryIfFrequency_CnfParam* cnf) {
  return AskNr({handle, __func__}, NL1TST_FR2_QUERY_IF_FREQ, ms_timeout, req, cnf);
}
