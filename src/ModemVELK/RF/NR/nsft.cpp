// The NR radio's final test without signalling, below 6 GHz.
#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/NR/nrf.h"
#include "messages/modem/rf_nr.h"

namespace {

using List = NRfTestCmd_Nsft_StartNsftTxRxList_ReqPdu;
using Report = NRfTestCmd_Nsft_StartNsftTxRxList_CnfPdu;

std::size_t NRF_GetNsftListLength(const List& list) {
  return offsetof(List, bandParam) + UpTo(list.bandParam, list.bandNum).size_bytes();
}

void PrintNrNsftListRxTxCmdV7(Exchange& exchange, const List* list) {
  const auto line = exchange.trace().Info();
  if (!line) return;
  line.Print("NRfTestCmd_Nsft_StartNsftTxRxList_ReqPdu");
  line.Print("opMode:%d", list->opMode);
  line.Print("phyCellId:%d", list->phyCellId);
  exchange.TraceStructure(&list->schdlSetting);
  line.Print("mprDisable:%d", list->mprEnable);
  line.Print("closeLoopDisable:%d", list->closeLoopDisable);
  line.Print("bandNum:%d", list->bandNum);
  for (int b = 0; const NRfNsftBand& band : UpTo(list->bandParam, list->bandNum)) {
    line.Print("bandParam[%d]:", b);
    line.Print("bandNo:%d", band.bandNo);
    line.Print("freqNum:%d", band.freqNum);
    for (int f = 0; const auto& frequency : UpTo(band.freqParam, band.freqNum)) {
      const auto& signal = frequency.rxTxFreqParam;
      line.Print("bandParam[%d].freqParam[%d]:", b, f++);
      line.Print("ulBandwidth:%u", signal.ulBandwidth);
      exchange.TraceStructure(
          &frequency, {.members = [&] { return UnionMembers{NRF_GetScsEnumName(signal.txScs)}; }});
    }
    ++b;
  }
}

void PrintNrNsftListRxTxCnfV7(Exchange& exchange, const Report* report) {
  const auto line = exchange.trace().Info();
  if (!line) return;
  line.Print("NRfTestCmd_Nsft_StartNsftTxRxList_CnfPdu");
  line.Print("bandNum:%d", report->bandNum);
  for (int b = 0; const auto& band : UpTo(report->bandReport, report->bandNum)) {
    line.Print("bandReport[%d]:", b);
    line.Print("bandNo:%d", band.bandNo);
    line.Print("freqNum:%d", band.freqNum);
    for (int f = 0; const auto& frequency : UpTo(band.freqReport, band.freqNum)) {
      line.Print("bandReport[%d].freqReport[%d]:", b, f++);
      exchange.TraceStructure(&frequency);
    }
    ++b;
  }
}

VELK_RESULT JudgeOffset(Exchange& exchange) {
  modem::NRfTestCmd_DefaultResult told;
  if (exchange.GetParam(&told) != VELK_SUCCESS || told.result == 0) return exchange;
  exchange.trace().Error().Print("%s(): Get failed cnf(%d).", exchange.function(),
                                 static_cast<int>(told.result));
  return VELK_FAILED;
}

}  // namespace

VELK_RESULT VELK_NRf_Start_TrxNsftV7_r(int handle,
                                       const NRfTestCmd_Nsft_StartNsftTxRxList_ReqPdu* req,
                                       uint32_t ms_timeout,
                                       NRfTestCmd_Nsft_StartNsftTxRxList_CnfPdu* cnf) {
  std::uint8_t bands = 0;  // also when no data come
  return Exchange(handle, __func__, VELK_NRF_TRANSACTION(NL1TST_VELK_CMD_LIST_NSFT))
      .Need(req, cnf)
      .Then(PrintNrNsftListRxTxCmdV7, req)
      .PutParam()
      .PutData([=](RequestData& data) {
        RawSource list(req);
        list.bytes = list.bytes.substr(0, NRF_GetNsftListLength(*req));
        data.AppendBytes(list);
      })
      .Wait(Effective(ms_timeout))
      .GetData([&](AnswerData& data) {
        if (data.size() != 0) bands = data.Peek<std::uint8_t>(0);
        data.Slice(offsetof(Report, bandReport), bands, cnf->bandReport);
      })
      .Then([&] { cnf->bandNum = bands; })
      .Then(PrintNrNsftListRxTxCnfV7, cnf);
}

VELK_RESULT VELK_NRf_GetNsftTxPowerOffset_r(int handle, uint32_t ms_timeout,
                                            const NRfTestCmdGetTxPowerOffsetAdjustmentReq* req,
                                            NRfTestCmdGetTxPowerOffsetAdjustmentCnf* cnf) {
  return AskNr({handle, __func__}, NL1TST_VELK_CMD_GET_TX_POWER_OFFSET, ms_timeout, req, cnf);
}

VELK_RESULT VELK_NRf_SetNsftTxPowerOffset_r(int handle, uint32_t ms_timeout,
                                            const NRfTestCmdSetTxPowerOffsetAdjustmentReq* req) {
  return Exchange(handle, __func__, VELK_NRF_TRANSACTION(NL1TST_VELK_CMD_SET_TX_POWER_OFFSET))
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .Then(JudgeOffset);
}
