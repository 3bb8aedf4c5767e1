// Tables about the routes of LTE and NR.
#include <algorithm>
#include <span>
#include <vector>

#include "ModemVELK/RF/MMRF/list_delivery.h"
#include "ModemVELK/RF/MMRF/transaction.h"
#include "messages/modem/rf_mmrf_lists.h"

namespace {

VELK_RESULT GetShareRouteInfo(Exchange& exchange, std::uint32_t ms_timeout,
                              MMRfTestCmd_EnShareRouteTable_CnfParam* cnf, std::span<char> buffer) {
  if (exchange.PutParam().Wait(Effective(ms_timeout)).GetParam(Padded(cnf))) return exchange;
  const std::string_view routes = exchange.answer().payload();
  if (routes.size() > buffer.size()) {
    exchange.trace().Error().Print(
        "%s(): Receive data length(%zu) from DUT is larger than expected(%zu)!",
        exchange.function(), routes.size(), buffer.size());
    return VELK_FAILED;
  }
  const std::size_t counted = std::max<int>(cnf->route_count, 0);
  return exchange.NeedOurLayout({.name = "MMRfShareRouteInfo", .count = counted})
      .GetPeerBytes(Padded(buffer, counted * sizeof(MMRfShareRouteInfo)), {"MMRfShareRouteInfo"});
}

// The target may count more relations than it sends.
VELK_RESULT QueryRelations(Exchange& exchange, std::uint32_t ms_timeout,
                           const MMRfTestCmd_EN_QueryNsftRouteRelation_Req* req,
                           std::uint16_t* total,
                           std::vector<MMTST_NSFT_ROUTE_RELATION_INFO_T>* relations) {
  modem::MMRfTestCmd_EnQueryNsftRouteRel_CnfParam told;
  exchange.PutParam(req, {"MMRfTestCmd_EnQueryNsftRouteRel_ReqParam"})
      .Wait(Effective(ms_timeout))
      .GetParam(&told)
      .GetData([&](AnswerData& data) {
        using Relation = MMTST_NSFT_ROUTE_RELATION_INFO_T;
        *total = told.total_route_num;
        *relations = ListAt<Relation>(
            data, 0, std::min<std::size_t>(*total, data.size() / sizeof(Relation)));
      });
  return exchange.TraceStructure(std::span(*relations));
}

VELK_RESULT ReadSyncFrequencies(Exchange& exchange,
                                MMRfTestCmd_EnQuerySfftSyncDlfreqCnfParam* cnf) {
  constexpr int kInvalidCount = 255;
  modem::MMRfTestCmd_EnQuerySfftSyncDlfreqCnfParamLocal told;
  if (exchange.GetParam(&told)) return exchange;
  cnf->band_num = told.band_num;
  if (told.band_num == kInvalidCount) {
    exchange.trace().Error().Print("%s(): invalid band num:%d.", exchange.function(),
                                   told.band_num);
    return VELK_FAILED;
  }
  return GetCounted(exchange, cnf->freq_info, told.band_num);
}

}  // namespace

VELK_RESULT VELK_MMRf_GetShareRouteInfo_r(int handle, uint32_t ms_timeout,
                                          MMRfTestCmd_EnShareRouteTable_CnfParam* cnf, void* buffer,
                                          uint32_t buffer_length) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_SHARE_ROUTE_TABLE))
      .Require(cnf && (buffer || buffer_length == 0))
      .Then(GetShareRouteInfo, ms_timeout, cnf, Room(buffer, buffer_length));
}

VELK_RESULT VELK_MMRf_GetShareRouteInfo_V7_r(int handle, uint32_t ms_timeout,
                                             MMRfTestResult_EnShareRouteTableV7* result) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_SHARE_ROUTE_TABLE))
      .NeedFirst(result)
      .Then([&](Exchange& exchange) {
        return GetShareRouteInfo(exchange, ms_timeout, &result->cnf,
                                 Room(result->routes, sizeof result->routes));
      });
}

VELK_RESULT VELK_MMRf_EnQueryCaUsageByRoute_r(int handle, uint32_t ms_timeout,
                                              const MMRfTestCmd_QueryCompRouteCAUsage_ReqParam* req,
                                              MMRfTestCmd_QueryCompRouteCAUsage_CnfParam* cnf,
                                              MMRfTestCmd_QueryCompRouteCAUsage_CnfPdu* cnf_pdu) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_QUERY_CA_USAGE_BY_COMP))
      .Need(cnf, cnf_pdu)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .GetParam(cnf)
      .Then([&](Exchange& exchange) {
        GetTable(exchange, cnf_pdu, cnf_pdu->ca_usage, cnf->ca_usage_num_by_comp_route);
      });
}

VELK_RESULT VELK_MMRf_EN_QueryNsftRouteRelation_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryNsftRouteRelation_Req* req,
    MMRfTestCmd_EN_QueryNsftRouteRelation_Cnf* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(kMmrfQueryNsftRouteRelation))
      .Need(cnf)
      .Then([&](Exchange& exchange) {
        std::vector<MMTST_NSFT_ROUTE_RELATION_INFO_T> relations;
        const VELK_RESULT result =
            QueryRelations(exchange, ms_timeout, req, &cnf->total_route_num, &relations);
        if (result != VELK_SUCCESS) return result;
        cnf->entry_cnt = std::min(relations.size(), std::size(cnf->entries));
        std::copy_n(relations.begin(), cnf->entry_cnt, cnf->entries);
        return VELK_SUCCESS;
      });
}

VELK_RESULT VELK_MMRf_EN_QueryNsftRouteRelation_DQ_cnt_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryNsftRouteRelation_Req* req,
    uint16_t* cnt) {
  std::vector<MMTST_NSFT_ROUTE_RELATION_INFO_T> relations;
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(kMmrfQueryNsftRouteRelation))
      .Need(cnt)
      .Then(QueryRelations, ms_timeout, req, cnt, &relations)
      .Then([&](const Exchange& exchange) {
        const Delivery lists[] = {{*cnt, nullptr}};
        RememberCounts(exchange.call(), BytesOf(*req), lists);
      });
}

VELK_RESULT VELK_MMRf_EN_QueryNsftRouteRelation_DQ_data_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_QueryNsftRouteRelation_Req* req,
    MMRfTestCmd_EN_QueryNsftRouteRelation_DynSize_DataPtr_T* data) {
  std::uint16_t total;
  std::vector<MMTST_NSFT_ROUTE_RELATION_INFO_T> relations;
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(kMmrfQueryNsftRouteRelation))
      .Need(data)
      .Then(QueryRelations, ms_timeout, req, &total, &relations)
      .Then([&](const Exchange& exchange) {
        const Delivery lists[] = {{relations, data->entries}};
        VELK_RESULT result = CompareWithTold(exchange.call(), BytesOf(*req), lists);
        if (result == VELK_SUCCESS) result = DeliverAll(lists);
        if (result == VELK_SUCCESS) data->entry_cnt = relations.size();
        return result;
      });
}

VELK_RESULT VELK_MMRf_GetSfftSyncDlFreq_r(int handle, uint32_t ms_timeout, MMTST_RAT_E rat,
                                          uint32_t bypass_band_count, const uint32_t* bypass_bands,
                                          MMRfTestCmd_EnQuerySfftSyncDlfreqCnfParam* cnf) {
  const modem::MMRfTestCmd_EnQuerySfftSyncDlfreqReqParam param{rat, bypass_band_count};
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_QUERY_SFFT_SYNC_DLFREQ))
      .Need(cnf)
      .PutParam(&param)
      .Then(PutList<std::uint32_t>, bypass_bands, bypass_band_count)
      .Then([&](const Exchange& exchange) {
        for (const std::uint32_t band : std::span(bypass_bands, bypass_band_count)) {
          exchange.trace().Info().Print(
              "MMRfTestCmd_EnQuerySfftSyncDlfreqReqPeer:{\nbypassBand:%u\n}", band);
        }
      })
      .Wait(Effective(ms_timeout))
      .Then(ReadSyncFrequencies, cnf);
}
