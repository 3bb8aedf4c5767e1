// The calibration of the sounding reference signal.
#include <cstring>

#include "ModemVELK/RF/MMRF/transaction.h"
#include "messages/modem/rf_mmrf_lists.h"

namespace {

VELK_RESULT QueryRoutes(const CVELKFunLogSentry& call, std::uint32_t ms_timeout, std::uint32_t code,
                        MMTST_RAT_E rat, MMRfTestResultEnQuerySrsCalInfo* cnf) {
  modem::MMRfEnQuerySrsTxCalInfoCnf told;
  return Exchange(call, VELK_MMRF_TRANSACTION(code))
      .Need(cnf)
      .PutParam(&rat)
      .Wait(Effective(ms_timeout))
      .GetParam(Padded(&told, sizeof told.access_route_num))
      .Then([&](Exchange& exchange) {
        cnf->access_route_num = told.access_route_num;
        GetCounted(exchange, cnf->route_info, told.access_route_num);
      });
}

// The answer has the routes in the order of the request, without their indices.
VELK_RESULT GetResults(Exchange& exchange, std::uint32_t ms_timeout,
                       const MMRfTestCmdGetSrsCalReq* req, MMRfTestCmdSetGetSrsCalTpc* tpc) {
  using Told = modem::MMRfGetSrsCalTpcForRoute;
  std::vector<Told> routes;
  const auto head = RecordIn<MMRfTestCmdSetSrsCalReq>(BytesOf(*req));
  exchange.PutParam(&head);
  PutCounted(exchange, req->routes, req->access_route_num)
      .Wait(Effective(ms_timeout))
      .GetData([&](AnswerData& data) { routes = ListAt<Told>(data, 0, req->access_route_num); });
  if (exchange != VELK_SUCCESS) return exchange;
  Clear(tpc);
  for (std::size_t i = 0; i < routes.size(); ++i) {
    MMRfSetSrsCalTpcForRoute& route = tpc->routes[i];
    route.route_idx = req->routes[i].route_idx;
    std::memcpy(reinterpret_cast<char*>(&route) + offsetof(MMRfSetSrsCalTpcForRoute, band),
                &routes[i], sizeof(Told));
  }
  return exchange.TraceStructure(std::span(routes));
}

}  // namespace

VELK_RESULT VELK_MMRf_EnQuerySrsTxCalInfo_V7_r(int handle, uint32_t ms_timeout, MMTST_RAT_E rat,
                                               MMRfTestResultEnQuerySrsCalInfo* cnf) {
  return QueryRoutes({handle, __func__}, ms_timeout, MMRF_TEST_CMD_EN_QUERY_SRS_TX_CAL_INFO, rat,
                     cnf);
}

VELK_RESULT VELK_MMRf_EnQuerySrsTxCalInfo_V8_r(int handle, uint32_t ms_timeout, MMTST_RAT_E rat,
                                               MMRfTestResultEnQuerySrsCalInfo* cnf) {
  return QueryRoutes({handle, __func__}, ms_timeout, MMRF_TEST_CMD_EN_QUERY_SRS_TX_CAL_INFO_V8, rat,
                     cnf);
}

VELK_RESULT VELK_MMRf_EnSrsTxCal_V7_r(int handle, uint32_t ms_timeout,
                                      const MMRfTestCmdEnSrsTxCal* req) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_SRS_TX_CAL))
      .Need(req)
      .Then([&](Exchange& exchange) {
        PutCounted(exchange.PutParam(&req->common), req->routes, req->common.access_route_num);
      })
      .Wait(Effective(ms_timeout));
}

VELK_RESULT VELK_MMRf_EnSetSrsTxCal_V7_r(int handle, uint32_t ms_timeout,
                                         const MMRfTestCmdSetSrsCalReq* req,
                                         const MMRfTestCmdSetGetSrsCalTpc* tpc) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_SET_SRS_TX_CAL))
      .Need(tpc)
      .PutParam(req)
      .Then([&](Exchange& exchange) { PutCounted(exchange, tpc->routes, req->access_route_num); })
      .Wait(Effective(ms_timeout));
}

VELK_RESULT VELK_MMRf_EnSetSrsTxCal_V7_DQ_cnt_r(int handle, uint32_t ms_timeout,
                                                const MMRfTestCmdSetSrsCalReq* req,
                                                const MMRfTestCmdSetGetSrsCalTpc_DynSize* tpc) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_SET_SRS_TX_CAL))
      .Need(tpc)
      .PutParam(req)
      .Then([&](Exchange& exchange) { return PutList(exchange, tpc->routes, tpc->count); })
      .Wait(Effective(ms_timeout));
}

VELK_RESULT VELK_MMRf_EnGetSrsTxCal_V7_r(int handle, uint32_t ms_timeout,
                                         const MMRfTestCmdGetSrsCalReq* req,
                                         MMRfTestCmdSetGetSrsCalTpc* tpc) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_GET_SRS_TX_CAL))
      .Need(req, tpc)
      .Then(GetResults, ms_timeout, req, tpc);
}
