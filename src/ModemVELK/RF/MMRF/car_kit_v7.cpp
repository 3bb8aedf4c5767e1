// Which car kit each band and route uses, V7.
#include <algorithm>
#include <cstring>
#include <span>

#include "ModemVELK/RF/MMRF/car_kit_trace.h"
#include "ModemVELK/RF/MMRF/transaction.h"
#include "messages/modem/rf_mmrf_queries.h"

namespace {

using Told = modem::MMRfTestCmdQueryCarKitMappingInfoV7Cnf;
using Counts = MMRfTestCmdQueryCarKitMappingInfoCnfV7_DS_Cnt_T;
using Arrays = MMRfTestCmdQueryCarKitMappingInfoCnfV7_DS_DataPtr_T;

constexpr Message kQuery = VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_QUERY_CMR_INFO_V7);

VELK_RESULT Ask(Exchange& exchange, std::uint32_t ms_timeout,
                const MMRfTestCmdQueryCarKitMappingInfoReq& req, Told* told) {
  modem::MMRfTestCmdQueryCarKitMappingInfoReqV7 param;
  Clear(&param);
  param.query_mode = req.is_query_all_rat_default;
  param.rat_bitmap = req.rat_bitmap;
  param.forced_tas_state = req.forced_tas_state;
  return exchange.PutParam(&param).Wait(Effective(ms_timeout)).GetParam(told);
}

Counts CountsOf(const Told& told) {
  return {told.gl1d_cmr_indicator.count,    told.tl1d_cmr_indicator.count,
          told.cl1d_cmr_indicator.count,    told.ul1d_cmr_indicator.count,
          told.el1d_tx_cmr_indicator.count, told.el1d_rx_cmr_indicator.count,
          told.nl1d_tx_cmr_indicator.count, told.nl1d_rx_cmr_indicator.count};
}

VELK_RESULT Deliver(Exchange& exchange, const Told& told, const Arrays& to, const Counts& room) {
  const std::uint32_t car_kits = told.common_info.support_carkit_num;
  if (car_kits > std::size(told.common_info.carkit_info)) {
    exchange.trace().Error().Print("%s(): invalid support_carkit_num(%u)", exchange.function(),
                                   car_kits);
    return VELK_FAILED;
  }
  exchange.GetData([&](AnswerData& data) {
    const auto take = [&](modem::MMRfTestParamDynamicEntryElm_T table, auto* array, auto size) {
      data.Slice(table.offset, table.count, std::span(array, size));
    };
    take(told.gl1d_cmr_indicator, to.gsm, room.gsm);
    take(told.tl1d_cmr_indicator, to.tdscdma, room.tdscdma);
    take(told.cl1d_cmr_indicator, to.c2k, room.c2k);
    take(told.ul1d_cmr_indicator, to.wcdma, room.wcdma);
    take(told.el1d_tx_cmr_indicator, to.lte_tx, room.lte_tx);
    take(told.el1d_rx_cmr_indicator, to.lte_rx, room.lte_rx);
    take(told.nl1d_tx_cmr_indicator, to.nr_tx, room.nr_tx);
    take(told.nl1d_rx_cmr_indicator, to.nr_rx, room.nr_rx);
  });
  if (exchange != VELK_SUCCESS) return exchange;
  *to.status = told.status;
  to.common_info->support_carkit_num = car_kits;
  std::copy_n(told.common_info.carkit_info, car_kits, to.common_info->carkit_info);

  const Counts count = CountsOf(told);
  TraceCarKits(exchange.trace(), {{to.common_info->carkit_info, car_kits},
                                  {to.gsm, count.gsm},
                                  {to.tdscdma, count.tdscdma},
                                  {to.c2k, count.c2k},
                                  {to.wcdma, count.wcdma},
                                  {to.lte_tx, count.lte_tx},
                                  {to.lte_rx, count.lte_rx}});
  TraceNrCarKits(exchange.trace(), {to.nr_tx, count.nr_tx}, {to.nr_rx, count.nr_rx});
  return VELK_SUCCESS;
}

bool HasAllArrays(const Arrays& to, const Counts& count) {
  return to.status && to.common_info && (to.gsm || !count.gsm) && (to.tdscdma || !count.tdscdma) &&
         (to.c2k || !count.c2k) && (to.wcdma || !count.wcdma) && (to.lte_tx || !count.lte_tx) &&
         (to.lte_rx || !count.lte_rx) && (to.nr_tx || !count.nr_tx) && (to.nr_rx || !count.nr_rx);
}

}  // namespace

VELK_RESULT VELK_MMRf_QueryCarKitMappingInfoV7_r(int handle, uint32_t ms_timeout,
                                                 const MMRfTestCmdQueryCarKitMappingInfoReq* req,
                                                 MMRfTestCmdQueryCarKitMappingInfoCnfV7* cnf) {
  return Exchange(handle, __func__, kQuery).Need(req, cnf).Then([&](Exchange& exchange) {
    Told told;
    if (const VELK_RESULT result = Ask(exchange, ms_timeout, *req, &told)) return result;
    const auto room = [](const auto& array) { return std::uint32_t(std::size(array)); };
    const VELK_RESULT result =
        Deliver(exchange, told,
                {&cnf->status, &cnf->common_info, cnf->gsm, cnf->tdscdma, cnf->c2k, cnf->wcdma,
                 cnf->lte_tx, cnf->lte_rx, cnf->nr_tx, cnf->nr_rx},
                {room(cnf->gsm), room(cnf->tdscdma), room(cnf->c2k), room(cnf->wcdma),
                 room(cnf->lte_tx), room(cnf->lte_rx), room(cnf->nr_tx), room(cnf->nr_rx)});
    if (result != VELK_SUCCESS) return result;
    std::ranges::copy(told.common_info.carkit_info, cnf->common_info.carkit_info);
    cnf->gsm_count = told.gl1d_cmr_indicator.count;
    cnf->tdscdma_count = told.tl1d_cmr_indicator.count;
    cnf->c2k_count = told.cl1d_cmr_indicator.count;
    cnf->wcdma_count = told.ul1d_cmr_indicator.count;
    cnf->lte_tx_count = told.el1d_tx_cmr_indicator.count;
    cnf->lte_rx_count = told.el1d_rx_cmr_indicator.count;
    cnf->nr_tx_count = told.nl1d_tx_cmr_indicator.count;
    cnf->nr_rx_count = told.nl1d_rx_cmr_indicator.count;
    return VELK_SUCCESS;
  });
}

VELK_RESULT VELK_MMRf_QueryCarKitMappingInfoV7_DS_cnt_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdQueryCarKitMappingInfoReq* req,
    MMRfTestCmdQueryCarKitMappingInfoCnfV7_DS_Cnt_T* cnt) {
  Told told;
  return Exchange(handle, __func__, kQuery)
      .Need(req, cnt)
      .Then([&](Exchange& exchange) { return Ask(exchange, ms_timeout, *req, &told); })
      .Then([&] { *cnt = CountsOf(told); });
}

VELK_RESULT VELK_MMRf_QueryCarKitMappingInfoV7_DS_DataPtr_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdQueryCarKitMappingInfoReq_DS_T* req,
    MMRfTestCmdQueryCarKitMappingInfoCnfV7_DS_DataPtr_T* data) {
  return Exchange(handle, __func__, kQuery).Need(req, data).Then([&](Exchange& exchange) {
    exchange.Require(HasAllArrays(*data, req->cnt));
    Told told;
    if (const VELK_RESULT result = Ask(exchange, ms_timeout, req->req, &told)) return result;
    const Counts counts = CountsOf(told);
    if (std::memcmp(&counts, &req->cnt, sizeof counts) != 0) return VELK_FAILED;
    return Deliver(exchange, told, *data, counts);
  });
}
