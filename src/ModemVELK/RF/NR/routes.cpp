// The routes through the front end of the NR radio.
#include "ModemVELK/RF/NR/nrf.h"
#include "ModemVELK/RF/tx_routes.h"

namespace {

VELK_RESULT ReadTxRoutes(Exchange& exchange, std::span<RfTxRoutesOfRxRoute> rx_routes,
                         std::uint16_t* rx_route_num) {
  constexpr char kName[] = "VELK_NRf_ComposeTxRouteByRx_V7";
  constexpr std::size_t kPair = sizeof(NL1TSTCmd_GetTxRouteElement);
  std::uint32_t count;
  if (exchange.GetParam(&count, {"NRfTestResult_GetTxRouteCnfV7"}) != VELK_SUCCESS) return exchange;
  const HandleTrace& trace = exchange.trace();
  const std::string_view pairs = exchange.answer().payload();
  if (count != 0 && pairs.empty()) {
    trace.Error().Print("%s(): Peer buffer size should NOT be 0. peer_buf_data_len  = (0)", kName);
    return VELK_FAILED;
  }
  if (pairs.size() / kPair != count) {
    trace.Error().Print(
        "%s(): Peer buffer element count (peer_buf_data_len(%zu) / size_one_element(%zu)  ) != L1 "
        "report count (%u) ",
        kName, pairs.size(), kPair, count);
    return VELK_FAILED;
  }
  const VELK_RESULT result =
      ComposeTxRouteByRx(exchange, kName, pairs, count, rx_routes, rx_route_num);
  if (result == VELK_SUCCESS)
    trace.Info().Print(
        "------------------------------TX CA information table------------------------------");
  return result;
}

template <class Result>
VELK_RESULT GetTxRouteByRx(const CVELKFunLogSentry& call, std::uint32_t ms_timeout, Result* cnf) {
  return Exchange(call, VELK_NRF_TRANSACTION(NL1TST_VELK_CMD_GET_TX_ROUTE))
      .Need(cnf)
      .PutParam()
      .Wait(Effective(ms_timeout))
      .Then([=](Exchange& exchange) {
        return ReadTxRoutes(exchange, cnf->rx_routes, &cnf->rx_route_num);
      });
}

}  // namespace

VELK_RESULT VELK_NRf_GetTxRouteByRx_V7_r(int handle, uint32_t ms_timeout,
                                         NRfTestCmd_GetTxRouteByRxCnfV7* cnf) {
  return GetTxRouteByRx({handle, __func__}, ms_timeout, cnf);
}

VELK_RESULT VELK_NRf_GetTxRouteByRx_V7_Ex_r(int handle, uint32_t ms_timeout,
                                            NRfTestCmd_GetTxRouteByRxCnfV7Ex* cnf) {
  return GetTxRouteByRx({handle, __func__}, ms_timeout, cnf);
}
