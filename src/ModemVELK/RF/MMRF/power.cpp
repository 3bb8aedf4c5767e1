// The control of the transmit power, its offsets and its limits.
#include <span>
#include <vector>

#include "ModemVELK/RF/MMRF/list_delivery.h"
#include "ModemVELK/RF/MMRF/transaction.h"
#include "messages/modem/rf_mmrf_lists.h"

namespace {

template <class Request, class Entries>
Exchange& PutOffsets(Exchange& exchange, const Request& req, const Entries& entries) {
  const modem::MMRfTestCmd_EnTPWO_ReqParam param{req.rat, req.tx_info_cnt, 0};
  return PutCounted(exchange.PutParam(&param), entries, req.tx_info_cnt);
}

VELK_RESULT GetOffsets(Exchange& exchange, std::uint32_t ms_timeout,
                       const MMRfTestCmd_EnGetTPWO* req, MMRfTestResult_EnGetTPWO* cnf) {
  if (PutOffsets(exchange, *req, req->query_info)
          .Wait(Effective(ms_timeout))
          .GetParam(&cnf->tx_info_cnt))
    return exchange;
  if (cnf->tx_info_cnt != req->tx_info_cnt) {
    exchange.trace().Error().Print(
        "%s() extract result fail: cnf->tx_info_cnt(%d) != req->tx_info_cnt(%d)",
        exchange.function(), cnf->tx_info_cnt, req->tx_info_cnt);
    return VELK_FAILED;
  }
  return GetCounted(exchange, cnf->wanted_offset_value, cnf->tx_info_cnt);
}

void TraceAdjustments(const HandleTrace& trace, std::uint32_t count, std::string_view requests,
                      std::string_view results) {
  const auto line = trace.Info();
  for (std::uint32_t i = 0; line && i < count; ++i) {
    const auto asked = RecordIn<MMTST_TX_POWER_OFFSET_REQ_T>(requests, i);
    const auto told = RecordIn<MMTST_TX_POWER_OFFSET_CNF_T>(results, i);
    line.Print(
        "Request[%u]:{ rat:%u, verify_idx:%u, band:%u, ulFrequency:%u, ulBandwidth:%u, "
        "vrbStart:%u, vrbLength:%u, txScs:%u, mcsMode:%u, txPowerValue:%d, ctrlBitmap:%u }",
        i, asked.rat, asked.verify_idx, asked.band, asked.ulFrequency, asked.ulBandwidth,
        asked.vrbStart, asked.vrbLength, asked.txScs, asked.mcsMode, asked.txPowerValue,
        asked.ctrlBitmap);
    line.Print(
        "Confirm[%u]:{ verify_idx:%u, err_index:%u, final_offset:%d, mpr:%d, "
        "wanted_power_offset:%d, pcmax_offset:%d }",
        i, told.verify_idx, told.err_index, told.final_offset, told.mpr, told.wanted_power_offset,
        told.pcmax_offset);
  }
}

VELK_RESULT ReadAdjustments(Exchange& exchange, std::uint32_t count, std::string_view requests,
                            MMRfTestCmd_EnQueryTxPowerOffsetInfo_CnfParam* cnf,
                            std::span<char> room) {
  if (exchange.GetParam(Padded(cnf, sizeof cnf->unit_cnt))) return exchange;
  const auto line = exchange.trace().Info();
  const std::string_view results = exchange.answer().payload();
  line.Print("Expected confirm result count:(%u), DUT return confirm result count:(%u)", count,
             cnf->unit_cnt);
  if (cnf->unit_cnt != count) {
    line.Print("Result count incorrect !! Number not matched !!");
    return VELK_FAILED;
  }
  if (results.size() != room.size()) {
    line.Print("Peer buffer size incorrect, expected size:(%zu), confirm size:(%zu)", room.size(),
               results.size());
    return VELK_FAILED;
  }
  return exchange.GetPeerBytes(Padded(room, count * sizeof(MMTST_TX_POWER_OFFSET_CNF_T))).Then([&] {
    TraceAdjustments(exchange.trace(), count, requests, results);
  });
}

VELK_RESULT VELK_MMRf_ReadPowerLimitInfo_r(Exchange& exchange, std::uint32_t ms_timeout,
                                           const MMRfTestCmd_ReadPowerLimit_ReqParam* req,
                                           std::vector<MMTST_PowerLimit_Data_Unit>* limits) {
  modem::MMRfTestCmd_ReadPowerLimit_CnfParam told;
  exchange.PutParam(req).Wait(Effective(ms_timeout)).GetParam(&told).GetData([&](AnswerData& data) {
    *limits = ListAt<MMTST_PowerLimit_Data_Unit>(data, 0, told.entry_cnt);
  });
  return exchange.TraceStructure(std::span(*limits));
}

}  // namespace

VELK_RESULT VELK_MMRf_GetTpcInfo_r(int handle, uint32_t ms_timeout,
                                   const MMRfTestCmd_FetchTpcInfo_ReqParam* req,
                                   MMRfTestCmd_FetchTpcInfo_CnfParam* cnf) {
  return AskRaw({handle, __func__}, ms_timeout, MMRF_TEST_CMD_FETCH_TPC_INFO, {req}, cnf);
}

VELK_RESULT VELK_MMRf_GetTpcInfo_2_r(int handle, uint32_t ms_timeout,
                                     const MMRfTestCmd_FetchTpcInfo_ReqParam_2* req,
                                     MMRfTestCmd_FetchTpcInfo_CnfParam_2* cnf) {
  return AskRaw({handle, __func__}, ms_timeout, MMRF_TEST_CMD_FETCH_TPC_INFO_V8, {req}, cnf);
}

VELK_RESULT VELK_MMRf_EN_SetTPWO_r(int handle, uint32_t ms_timeout,
                                   const MMRfTestCmd_EnSetTPWO* req) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_SET_TPWO))
      .Need(req)
      .Then([&](Exchange& exchange) { PutOffsets(exchange, *req, req->tpwo); })
      .Wait(Effective(ms_timeout));
}

VELK_RESULT VELK_MMRf_EN_GetTPWO_r(int handle, uint32_t ms_timeout,
                                   const MMRfTestCmd_EnGetTPWO* req,
                                   MMRfTestResult_EnGetTPWO* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_GET_TPWO))
      .Need(req, cnf)
      .Then(GetOffsets, ms_timeout, req, cnf);
}

VELK_RESULT VELK_MMRf_QueryAdjustedTxPowerInfo_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnQueryTxPowerOffsetInfo_ReqParam* req,
    const void* req_units, int32_t req_length, MMRfTestCmd_EnQueryTxPowerOffsetInfo_CnfParam* cnf,
    void* cnf_units, int32_t cnf_length) {
  const std::string_view requests = Buffer(req_units, req_length);
  const std::span<char> room = Room(cnf_units, cnf_length);
  const std::uint32_t count = req ? req->unit_cnt : 0;
  return Exchange(handle, __func__,
                  VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_QUERY_TX_POWER_OFFSET_INFO))
      .Need(cnf)
      .Require(std::ssize(requests) == req_length && std::ssize(room) == cnf_length)
      .Require(count <= requests.size() / sizeof(MMTST_TX_POWER_OFFSET_REQ_T))
      .PutParam(req)
      .NeedOurLayout({.name = "MMTST_TX_POWER_OFFSET_REQ_T", .count = count})
      .NeedOurLayout({.name = "MMTST_TX_POWER_OFFSET_CNF_T", .count = count})
      .PutPeerBytes(requests)
      .Wait(Effective(ms_timeout))
      .Then(ReadAdjustments, count, requests, cnf, room);
}

VELK_RESULT VELK_MMRf_WritePowerLimitInfo_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_WritePowerLimit_ReqParam* req,
                                            const MMRfTestCmd_WritePowerLimit_ReqPdu* req_pdu,
                                            MMRfTestCmd_WritePowerLimit_CnfParam* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_WRITE_POWER_LIMIT_INFO))
      .Need(req_pdu, cnf)
      .PutParam(req)
      .Then([&](Exchange& exchange) { return PutList(exchange, req_pdu->entries, req->entry_cnt); })
      .Wait(Effective(ms_timeout))
      .GetParam(cnf);
}

VELK_RESULT VELK_MMRf_ReadPowerLimitInfo_DQ_cnt_r(int handle, uint32_t ms_timeout,
                                                  const MMRfTestCmd_ReadPowerLimit_ReqParam* req,
                                                  MMRfTestCmd_ReadPowerLimit_Cnt_T* cnt) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_READ_POWER_LIMIT_INFO))
      .Need(req, cnt)
      .Then([&](Exchange& exchange) {
        std::vector<MMTST_PowerLimit_Data_Unit> limits;
        const VELK_RESULT result =
            VELK_MMRf_ReadPowerLimitInfo_r(exchange, ms_timeout, req, &limits);
        cnt->entry_cnt = limits.size();
        return result;
      });
}

VELK_RESULT VELK_MMRf_ReadPowerLimitInfo_DQ_data_r(int handle, uint32_t ms_timeout,
                                                   const MMRfTestCmd_ReadPowerLimit_DynSize_T* req,
                                                   MMRfTestCmd_ReadPowerLimit_DataPtr_T* data) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_READ_POWER_LIMIT_INFO))
      .Need(req, data)
      .Then([&](Exchange& exchange) {
        std::vector<MMTST_PowerLimit_Data_Unit> limits;
        if (const VELK_RESULT result =
                VELK_MMRf_ReadPowerLimitInfo_r(exchange, ms_timeout, &req->req, &limits))
          return result;
        // A table that has shrunk is only mentioned.
        const Delivery lists[] = {{limits, data->entries, "entry_cnt", req->entry_cnt}};
        CompareCounts(exchange.trace(), lists);
        return limits.size() > req->entry_cnt ? VELK_FAILED : DeliverAll(lists);
      });
}
