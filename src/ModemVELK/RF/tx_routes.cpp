#include "ModemVELK/RF/tx_routes.h"

#include <algorithm>
#include <cstring>
#include <string>
#include <vector>

#include "CommonUtility/bounded.h"
#include "VelkHandle/trace_table.h"

namespace {

void TraceRoutes(const HandleTrace& trace, std::span<const RfTxRoutesOfRxRoute> routes) {
  TraceTable(trace,
             {"------------------------------TX route list by rx Route information "
              "table------------------------------",
              "Rx Route, Tx Route"},
             routes, routes.size(), [](const auto& line, const RfTxRoutesOfRxRoute& route) {
               std::string text = "[ ";
               for (const int tx : UpTo(route.tx_route, route.tx_route_num))
                 text += std::to_string(tx) + "  ";
               line.Print("%5d,%15s", route.rx_route, (text + "]").c_str());
             });
}

}  // namespace

VELK_RESULT ComposeTxRouteByRx(Exchange& exchange, const char* composer, std::string_view pairs,
                               std::uint32_t count, std::span<RfTxRoutesOfRxRoute> rx_routes,
                               std::uint16_t* rx_route_num) {
  const HandleTrace& trace = exchange.trace();
  NL1TSTCmd_GetTxRouteElement pair;
  if (count > pairs.size() / sizeof pair) {
    trace.Error().Print("%s(): %u pairs of routes in %zu bytes", composer, count, pairs.size());
    return VELK_FAILED;
  }
  if (exchange.NeedOurLayout({.name = "NL1TSTCmd_GetTxRouteElement", .count = count}))
    return exchange;
  std::vector<RfTxRoutesOfRxRoute> routes;
  for (std::size_t i = 0; i < count; ++i) {
    std::memcpy(&pair, pairs.data() + i * sizeof pair, sizeof pair);
    auto route = std::ranges::find(routes, pair.rx_route, &RfTxRoutesOfRxRoute::rx_route);
    if (route == routes.end()) {
      if (routes.size() == rx_routes.size()) continue;
      route = routes.insert(route, {pair.rx_route, 0, {}});
      if (routes.size() == rx_routes.size()) {
        trace.Info().Print("[Warning] totalCount:%u, rxRoute:%zu, rx_route_upper_bound:%zu", count,
                           routes.size(), rx_routes.size());
      }
    }
    if (route->tx_route_num == std::size(route->tx_route)) {
      trace.Error().Print("%s():[Error] Current:%d ,hit Tx upperbound:%d", composer,
                          route->tx_route_num + 1, route->tx_route_num);
      return VELK_FAILED;
    }
    route->tx_route[route->tx_route_num++] = pair.tx_route;
  }
  std::ranges::copy(routes, rx_routes.begin());
  *rx_route_num = static_cast<std::uint16_t>(routes.size());
  TraceRoutes(trace, routes);
  return VELK_SUCCESS;
}
